/*
 * Lists the matches in the player's history and opens the details of one on request. Begin wraps
 * each match together with the panel's Lifetime, Show fills the row, and the details button opens
 * a popup with texts built from the same match. The static score and result methods work from
 * their arguments and the translations alone, so they can be called without a row.
 */
using Kiv.Client.Results;
using Kiv.Client.Social;
using Kiv.Client.Widgets;
using Kiv.Simulation.Referee;
using Kiv.Tables.Match;
using static Kiv.Protocol.MatchResult.MatchResultCategory;
using static Kiv.Protocol.ScoringMatchType;

namespace Kiv.Client.Profile;

/// <summary>Shows the player's recent matches, each with a link to its details.</summary>
public sealed class PanelImplMatchRecords() : ProfilePanelImplBase(UISlotType.kProfile_Panel_MatchRecords)
{
    protected override void Begin() =>
        WithGameData(play => Open<ProxyData_Profile_List>().Show(play.new_match_history.Select(past => new MatchStatisticScrollItemData(past, Life))));
}

public sealed class MatchStatisticScrollItemData(PbMatchHistory history, Lifetime panel) : JOVScrollItemData
{
    public PbMatchHistory History => history;
    public Lifetime Panel => panel;
}

public sealed class MatchStatisticScrollItem : JOVScrollItem<MatchStatisticScrollItemData>
{
    /// <summary>
    /// Passed to LoadSkillSlotSprite in place of the match's super skill whenever Style isn't
    /// kShow.
    /// </summary>
    private const int UnknownSuperSkill = 100;

    public JOVImage CharacterSprite = null!, SuperSkillSprite = null!, Skill1Sprite = null!, Skill2Sprite = null!;
    public JOVText MatchResultText = null!, MatchTimeText = null!, GameModeText = null!, PlayHistoryText = null!;
    public JOVButton DetailInfoButton = null!;

    /// <summary>
    /// A mode absent from the table gives kUndefined. The details popup receives the same style as
    /// the row uses.
    /// </summary>
    private ESuperSkillStyle Style => GameModesTable.GetTableRow((int)Data.History.game_mode) is not { } mode ? ESuperSkillStyle.kUndefined
        : mode.IsSuperSkillFarmingGame ? ESuperSkillStyle.kCollectInTheGame : ESuperSkillStyle.kShow;

    /// <summary>
    /// The two survival types score by kills, the others by mode_score. A null snapshot counts as
    /// 0, so StringifyMatchScore can also add up a history without the player's own snapshot.
    /// </summary>
    public static int GetScore(ScoringMatchType type, PbMatchHistory.PbSnapshot? player) =>
        (type is SMT_INDIV_SURVIVAL or SMT_TEAM_SURVIVAL ? player?.kill : player?.mode_score) ?? 0;

    /// <summary>
    /// The player's own snapshot is added to those of the team: mates with 3 and 4 and a player
    /// with 5 give 12 as the first number.
    /// </summary>
    public static string StringifyMatchScore(ScoringMatchType type, PbMatchHistory past) => I18N.Format("COMMON:WORD_SCORE_VS_SCORE",
        past.team_snapshots.Append(past.my_snapshot).Sum(player => GetScore(type, player)), past.enemy_snapshots.Sum(player => GetScore(type, player)));

    /// <summary>
    /// The order of the cases matters. Quitting comes first, whatever the match type; after that,
    /// the two individual types show the rank even if the category is a win or a loss. A category
    /// without a case gives an empty string.
    /// </summary>
    public static string StringifyMatchResult(PbMatchHistory past) => past.result_category switch
    {
        MRC_QUIT => I18N.Get("COMMON:WORD_QUIT"),
        _ when past.scoring_match_type is SMT_INDIV_SURVIVAL or SMT_INDIV_EAT_DUMPLING => I18N.Format("PROFILE:WORD_RANK", past.rank),
        MRC_WIN_SWEEP => I18N.Get("RESULT:WORD_PERFECT_WIN"),
        MRC_WIN_COME_FROM_BEHIND => I18N.Get("RESULT:WORD_COME_FROM_BEHIND_WIN"),
        MRC_WIN => I18N.Get("COMMON:WORD_WIN"),
        MRC_LOSE_REGRETTABLE => I18N.Get("RESUTL:WORD_DISAPPOINTING_DEFEAT"),
        MRC_LOSE => I18N.Get("COMMON:WORD_LOSE"),
        MRC_DRAW => I18N.Get("COMMON:WORD_DRAW"),
        MRC_TIMEOUT_WIN => I18N.Get("COMMON:WORD_TIMEOUT_WIN"),
        MRC_TIMEOUT_LOSE => I18N.Get("COMMON:WORD_TIMEOUT_LOSE"),
        _ => "",
    };

    /// <summary>
    /// Data is read at the click, so the handler added once serves whichever match the item shows
    /// then.
    /// </summary>
    public override void Init() => DetailInfoButton.Clicked += () =>
    {
        var past = Data.History;
        // Without a number of points to reach, lives or seconds decide, and the history doesn't contain them.
        var hasScore = past.team_snapshots.Count > 0 && ModeRules.Get(past.game_mode, past.game_mode.PlayerCount()).GoalScore > 0;
        var result = StringifyMatchResult(past) + (hasScore ? $" {StringifyMatchScore(past.scoring_match_type, past)}" : "");
        // The popup is owned through the panel's Lifetime that the row carries, not by the list
        // item. The mode's name is taken from the text that Show has set.
        Data.Panel.Own(new PopupImplBattleDetailInfo()).Show(past, GameModeText.Text, result, Style);
    };

    protected override void Show(MatchStatisticScrollItemData data)
    {
        var past = data.History;
        CharacterSprite.Sprite = UIResourceWrapper.LoadCharacterSprite(past.char_id);
        SuperSkillSprite.Sprite = UIResourceWrapper.LoadSkillSlotSprite(Style == ESuperSkillStyle.kShow ? past.super_skill : UnknownSuperSkill);
        // An id of 0 or less clears the image, so no icon of a previously shown match remains.
        Skill1Sprite.Sprite = past.skill1 > 0 ? UIResourceWrapper.LoadSkillSlotSprite(past.skill1) : null;
        Skill2Sprite.Sprite = past.skill2 > 0 ? UIResourceWrapper.LoadSkillSlotSprite(past.skill2) : null;
        MatchResultText.Text = StringifyMatchResult(past);
        MatchTimeText.Text = PlayerCards.Age(past.match_timestamp);
        GameModeText.Text = GameModesTable.GetTableRow((int)past.game_mode) is { } mode ? I18N.Get(mode.DisplayMatchName) : "";
        PlayHistoryText.Text = $"{GetScore(past.scoring_match_type, past.my_snapshot)}";
        // The button needs at least one snapshot, be it the player's, a mate's or an opponent's.
        DetailInfoButton.Object.ActiveSelf = past.my_snapshot != null || past.team_snapshots.Count + past.enemy_snapshots.Count > 0;
    }
}
