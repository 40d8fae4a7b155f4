using Kiv.Client.Widgets;
using Kiv.Engine.Drawing;
using Kiv.Engine.Ui;
using Kiv.Tables.Match;
using static Kiv.Protocol.GameMode;
using static Kiv.Protocol.ScoringMatchType;

namespace Kiv.Client.Profile;

/// <summary>Shows the player's statistics for each mode. The seasons are divided into three groups.</summary>
public sealed class PanelImplMatchStatistics() : ProfilePanelImplBase(UISlotType.kProfile_Panel_MatchStatistics)
{
    private const int LastOldSeason = 9, ScoringSeason = 10, FirstNewSeason = 11;

    private static readonly GameMode[] NewModes =
    [
        GM_21_BOUNTY_3V3, GM_21_BOUNTY_4V4, GM_21_TEAM_EAT_DUMPLING, GM_21_TEAM_MOVE_DUMPLING, GM_21_TEAM_RUGBY_4V4, GM_21_INDIV_EAT_DUMPLING,
        GM_21_STANDARD_3V3, GM_21_STANDARD_2V2, GM_21_TEAM_ELIMINATION_3V3, GM_21_TEAM_SURVIVAL, GM_21_INDIV_SURVIVAL_16, GM_21_CLASSIC_3V3, GM_21_CLASSIC_4V4,
    ];

    protected override void Begin() => WithGameData(play =>
    {
        var view = Open<ProxyData_Profile_MatchStatistics>();
        foreach (var (label, text) in view.SeasonLabels.Zip([$"~{Name(LastOldSeason)}", Name(ScoringSeason), $"{Name(FirstNewSeason)}~"]))
            label.Value = text;
        var current = Math.Clamp(DataManager.Season.ServerData.CurrentSeason, LastOldSeason, FirstNewSeason) - LastOldSeason;
        view.Seasons.Bind(current, Show);
        Show(current);

        static string Name(int season) => I18N.Format("RANKED:WORD_SEASON_NUMBER", season);

        void Show(int group) => view.MatchHistoryItemDataList.Value = [.. RowsOf(play, LastOldSeason + group).OfType<ProfileBattleInfoScrollItemData>()];
    });

    private static IEnumerable<ProfileBattleInfoScrollItemData?> RowsOf(PbUserProfile.GameData play, int season)
    {
        var standard = play.standard_stat;
        var arcade = play.arcade_stat;
        var alone = play.scoring_indiv_stat;
        var team = play.scoring_team_stat;
        var recent = play.new_match_stat?.stats ?? [];
        return season switch
        {
            LastOldSeason =>
            [
                Of(GM_STANDARD, standard?.normal_stat), Of(GM_STANDARD_1V1, standard?.normal_1v1_stat), Of(GM_STANDARD_LADDER, standard?.ladder_stat),
                Of(GM_CLOVER, arcade?.clover_stat), Of(GM_FLAG, arcade?.flag_stat), Of(GM_SURVIVAL_INDIV, arcade?.survival_indiv_stat),
                Of(GM_SURVIVAL_TEAM, arcade?.survival_team_stat), Of(GM_ZOREVURO_COOP, arcade?.zorevuro_coop_stat),
            ],
            ScoringSeason =>
            [
                OfType(SMT_INDIV_SURVIVAL, alone?.survival_stat), OfType(SMT_INDIV_EAT_DUMPLING, alone?.eat_dumpling_stat),
                OfType(SMT_TEAM_BOUNTY, team?.bounty_stat),
                OfType(SMT_TEAM_EAT_DUMPLING, team?.eat_dumpling_stat), OfType(SMT_TEAM_MOVE_DUMPLING, team?.move_dumpling_stat),
            ],
            _ => NewModes.Select(mode => Of(mode, recent.Find(stat => stat.game_mode_id == (int)mode))),
        };

        ProfileBattleInfoScrollItemData? Of(GameMode mode, PbStatMatchMode? stat) => GameModesTable.GetTableRow((int)mode) is not { } row ? null
            : new(row.DisplayMatchName, row.MatchingImagePath, StatisticsCard.For(row), stat);

        static ProfileBattleInfoScrollItemData? OfType(ScoringMatchType type, PbStatMatchMode? stat) =>
            ScoringMatchTypesTable.GetTableRow((int)type) is not { } row
            ? null : new(row.DisplayMajorMatchName, row.MatchTypeIconPath, StatisticsCard.For(type), stat);
    }
}

public sealed class ProxyData_Profile_MatchStatistics : ProxyData
{
    public readonly ToggleGroupField Seasons = new();
    public readonly ItemDataListField MatchHistoryItemDataList = new();

    [FieldCapacity(3)]
    public readonly StringField[] SeasonLabels = Populate<StringField>(3);
}

public sealed class ProfileBattleInfoScrollItemData(string nameKey, string picture, StatisticsCard.EFigure[] figures, PbStatMatchMode? stat) : JOVScrollItemData
{
    public string MatchName => I18N.Get(nameKey);
    public Sprite? MatchSprite => JOVResources.Load<Sprite>(picture);
    public StatisticsCard.EFigure[] Figures => figures;
    public PbStatMatchMode Stat { get; } = stat ?? new();
}

public sealed class ProfileBattleInfoScrollItem : JOVScrollItem<ProfileBattleInfoScrollItemData>
{
    private const float Width = 550, Height = 54;

    public JOVText MatchName = null!;
    public JOVImage MatchImage = null!;
    public JOVText[] Names = [], Values = [];
    public GridLayout Figures = null!;

    protected override void Show(ProfileBattleInfoScrollItemData data)
    {
        (MatchName.Text, MatchImage.Sprite) = (data.MatchName, data.MatchSprite);
        Figures.Columns = (data.Figures.Length + 1) / 2;
        Figures.Cell = new(Width / Figures.Columns, Height);
        for (var i = 0; i < Names.Length; i++)
        {
            if (Names[i].Object.Parent!.ActiveSelf = i < data.Figures.Length)
            {
                Names[i].Text = I18N.Get($"STATISTICS:{data.Figures[i]}");
                Values[i].Text = StatisticsCard.Write(data.Figures[i], data.Stat);
            }
        }
    }
}
