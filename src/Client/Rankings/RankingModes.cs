/*
 * Decides which rankings a season offers and supplies the texts and icons for modes, seasons,
 * places and tiers. LaddersOf is the base: CategoriesOf extends its result for the current season,
 * and the reward popup starts from its first entry. HasTiers separates modes scored by tier from
 * the rest, which ScoreName and the ranking lines depend on. The order of the arrays matters,
 * because the first ladder is the default choice.
 */
using Kiv.Client.Widgets;
using Kiv.Engine.Drawing;
using Kiv.Tables.Economy.Rankings;
using static Kiv.Protocol.RankingMode;

namespace Kiv.Client.Rankings;

/// <summary>The rankings of each season, and their names.</summary>
public static class RankingModes
{
    /// <summary>
    /// The one season with a total ladder; earlier seasons have a single ladder and later ones are
    /// split by rule.
    /// </summary>
    private const int SeasonOfTotals = 10;

    public static int CurrentSeason => DataManager.Season.ServerData.CurrentSeason;

    /// <summary>
    /// RM_LADDER_TOTAL is left out although it is a ladder: it is scored in points, so its lines
    /// show no tier plate.
    /// </summary>
    public static bool HasTiers(this RankingMode mode) => mode is RM_LADDER or RM_LADDER_TEAM or RM_LADDER_REVIVAL or RM_LADDER_SURVIVAL or RM_LADDER_CASUAL;

    /// <summary>The ladders of a season. The ranking screen first shows the first of them.</summary>
    public static RankingMode[] LaddersOf(int season) => season switch
    {
        < SeasonOfTotals => [RM_LADDER],
        SeasonOfTotals => [RM_LADDER_TOTAL, RM_LADDER, RM_LADDER_TEAM],
        _ => [RM_LADDER_CASUAL, RM_LADDER_REVIVAL, RM_LADDER_SURVIVAL],
    };

    /// <summary>
    /// Past seasons offer their ladders only. If the current season is 12, season 11 gives three
    /// rankings and season 12 gives five; a current season 10 would give four, without the weekly
    /// one.
    /// </summary>
    public static RankingMode[] CategoriesOf(int season) => season != CurrentSeason ? LaddersOf(season)
        : season > SeasonOfTotals ? [.. LaddersOf(season), RM_CHARISMA, RM_WEEKLY_RANKING] : [.. LaddersOf(season), RM_CHARISMA];

    /// <summary>
    /// The weekly ranking has no arm of its own and takes the default text, as would a newly added
    /// mode.
    /// </summary>
    public static string Name(this RankingMode mode) => I18N.Get(mode switch
    {
        RM_LADDER => "RANKING:WORD_CATEGORY_SOLO_RANK",
        RM_CHARISMA => "RANKING:WORD_CATEGORY_CHARM",
        RM_LADDER_TEAM => "RANKING:WORD_CATEGORY_TEAM_RANK",
        RM_LADDER_TOTAL => "RANKING:WORD_CATEGORY_TOTAL_RANK",
        RM_LADDER_REVIVAL => "RANKING:WORD_CATEGORY_REVIVAL",
        RM_LADDER_SURVIVAL => "RANKING:WORD_CATEGORY_SURVIVAL",
        RM_LADDER_CASUAL => "RANKING:WORD_CATEGORY_CASUAL",
        _ => "RANKING:WORD_RANKING_SAVES",
    });

    public static string ScoreName(this RankingMode mode) => mode switch
    {
        RM_LADDER_TOTAL => I18N.Get("RANKING:COMMON_TOTAL_POINTS"),
        RM_WEEKLY_RANKING => I18N.Get("RANKING:WORD_WEEKEND_RANKING_POINTS"),
        RM_CHARISMA => I18N.Get("COMMON:WORD_SOCIAL_POINT"),
        _ => mode.HasTiers() ? I18N.Get("COMMON:WORD_LADDER_RANK") : "",
    };

    /// <summary>
    /// The solo, team and total ladders share the default picture.
    /// </summary>
    public static Sprite? Sign(this RankingMode mode) => JOVResources.Load<Sprite>(mode switch
    {
        RM_LADDER_REVIVAL => "UI/Commons/Modes/image/slice/rule_splash",
        RM_LADDER_SURVIVAL => "UI/Commons/Modes/image/slice/rule_dry",
        RM_LADDER_CASUAL => "UI/Commons/Modes/image/slice/rule_ball",
        RM_CHARISMA => UIResourceWrapper.CommonImagsPath + "10010001",
        RM_WEEKLY_RANKING => "UI/Mark/calendar",
        _ => "UI/JOVScenes/Lobby/SeasonImages/image/slice/rank_season_01_btn",
    });

    public static string SeasonName(int season) => season < 1 ? "" : I18N.Format("RANKED:WORD_SEASON_NUMBER", season);

    /// <summary>
    /// RangeOf calls this for both ends of a range of places. The upper bound of a band is
    /// exclusive, so a band from 4 to 11 is written with the places 4 and 10.
    /// </summary>
    public static string PlaceName(long place) => I18N.Format("COMMON:WORD_RESULT_ORDER", place);

    /// <summary>
    /// A tier id without a table row gives an empty text instead of failing.
    /// </summary>
    public static string TierName(int tier) => LadderTable.GetTableRow(tier) is { } row ? I18N.Get(row.Name) : "";

    /// <summary>A range of places as text, or the share of all players that it contains.</summary>
    public static string RangeOf(RankBand band, string between) => (ERankType)band.RankType switch
    {
        ERankType.kPointRanking when band.RankValueMax > band.RankValueMin + 1 => PlaceName(band.RankValueMin) + between + PlaceName(band.RankValueMax - 1),
        ERankType.kLadderRankByStarPoint =>
            band.RankValueMax > band.RankValueMin + 1 ? $"{band.RankValueMin}{between}{band.RankValueMax}" : $"{band.RankValueMin}",
        _ => band.GetText(),
    };
}
