/*
 * Turns the player's statistics into one row per mode, split over two tabs. Begin opens the view
 * and selects a tab by the current season; its local Show rebuilds the rows through RowsOf for the
 * chosen tab. StatisticsCard decides which figures a mode has and how they are written, and
 * ProfileBattleInfoScrollItem lays them out in a grid.
 */
using Kiv.Client.Widgets;
using Kiv.Engine.Drawing;
using Kiv.Engine.Ui;
using Kiv.Tables.Match;
using static Kiv.Protocol.GameMode;

namespace Kiv.Client.Profile;

/// <summary>Shows the player's statistics for each mode. One tab has the modes of the first seasons, the other one all others.</summary>
public sealed class PanelImplMatchStatistics() : ProfilePanelImplBase(UISlotType.kProfile_Panel_MatchStatistics)
{
    /// <summary>
    /// The last season covered by tab 0. The labels read up to season 9 and from season 10, and the
    /// panel opens on tab 1 from season 10 on.
    /// </summary>
    private const int LastOldSeason = 9;

    private static readonly GameMode[] NewModes =
    [
        GM_21_BOUNTY_3V3, GM_21_BOUNTY_4V4, GM_21_TEAM_EAT_DUMPLING, GM_21_TEAM_MOVE_DUMPLING, GM_21_TEAM_RUGBY_4V4, GM_21_INDIV_EAT_DUMPLING,
        GM_21_STANDARD_3V3, GM_21_STANDARD_2V2, GM_21_TEAM_ELIMINATION_3V3, GM_21_TEAM_SURVIVAL, GM_21_INDIV_SURVIVAL_16, GM_21_CLASSIC_3V3, GM_21_CLASSIC_4V4,
    ];

    protected override void Begin() => WithGameData(play =>
    {
        var view = Open<ProxyData_Profile_MatchStatistics>();
        (view.SeasonLabels[0].Value, view.SeasonLabels[1].Value) = ($"~{Name(LastOldSeason)}", $"{Name(LastOldSeason + 1)}~");
        var current = DataManager.Season.ServerData.CurrentSeason > LastOldSeason ? 1 : 0;
        view.Seasons.Bind(current, Show);
        Show(current);

        static string Name(int season) => I18N.Format("RANKED:WORD_SEASON_NUMBER", season);

        // OfType drops the nulls that RowsOf yields for modes absent from the table.
        void Show(int tab) => view.MatchHistoryItemDataList.Value = [.. RowsOf(play, isOld: tab == 0).OfType<ProfileBattleInfoScrollItemData>()];
    });

    /// <summary>
    /// Tab 0 takes its records from the named fields of the standard and arcade statistics, tab 1
    /// from a list that is searched by mode id. A mode with a fixed place keeps its row even
    /// without a record, then with a null stat.
    /// </summary>
    private static IEnumerable<ProfileBattleInfoScrollItemData?> RowsOf(PbUserProfile.GameData play, bool isOld)
    {
        var (standard, arcade, recent) = (play.standard_stat, play.arcade_stat, play.new_match_stat?.stats ?? []);
        (GameMode Mode, PbStatMatchMode? Stat)[] old =
        [
            (GM_STANDARD, standard?.normal_stat), (GM_STANDARD_1V1, standard?.normal_1v1_stat), (GM_STANDARD_LADDER, standard?.ladder_stat),
            (GM_CLOVER, arcade?.clover_stat), (GM_FLAG, arcade?.flag_stat), (GM_SURVIVAL_INDIV, arcade?.survival_indiv_stat),
            (GM_SURVIVAL_TEAM, arcade?.survival_team_stat), (GM_ZOREVURO_COOP, arcade?.zorevuro_coop_stat),
        ];
        // The modes without a fixed place appear once the player has a record in them.
        var others = recent.Select(stat => (GameMode)stat.game_mode_id).Except(NewModes).Except(old.Select(row => row.Mode)).Order();
        // The fixed modes come first in the order of NewModes, then the others by ascending mode
        // number. Except also removes duplicates, so a mode gets one row even if its id occurs
        // twice; Find then takes the first record.
        return isOld ? old.Select(row => Of(row.Mode, row.Stat))
            : NewModes.Concat(others).Select(mode => Of(mode, recent.Find(stat => stat.game_mode_id == (int)mode)));

        static ProfileBattleInfoScrollItemData? Of(GameMode mode, PbStatMatchMode? stat) => GameModesTable.GetTableRow((int)mode) is not { } row ? null
            : new(row.DisplayMatchName, row.MatchingImagePath, StatisticsCard.For(row), stat);
    }
}

public sealed class ProxyData_Profile_MatchStatistics : ProxyData
{
    public readonly ToggleGroupField Seasons = new();
    public readonly ItemDataListField MatchHistoryItemDataList = new();

    [FieldCapacity(2)]
    public readonly StringField[] SeasonLabels = Populate<StringField>(2);
}

public sealed class ProfileBattleInfoScrollItemData(string nameKey, string picture, StatisticsCard.EFigure[] figures, PbStatMatchMode? stat) : JOVScrollItemData
{
    public string MatchName => I18N.Get(nameKey);
    public Sprite? MatchSprite => JOVResources.Load<Sprite>(picture);
    public StatisticsCard.EFigure[] Figures => figures;
    /// <summary>
    /// Without a record an empty one is used, so that StatisticsCard.Write needs no null checks and
    /// writes zeros.
    /// </summary>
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
        // Half the number of figures, rounded up, gives two rows: 7 figures need (7 + 1) / 2 = 4
        // columns of 137.5, and 10 need 5 columns of 110.
        Figures.Columns = (data.Figures.Length + 1) / 2;
        Figures.Cell = new(Width / Figures.Columns, Height);
        // Names and Values are paired by index, so Values must be at least as long as Names.
        // Figures beyond the length of Names aren't shown.
        for (var i = 0; i < Names.Length; i++)
        {
            // Assigns and tests at once. Hiding the parent of an unused name keeps figures of a
            // mode with a longer list from staying visible.
            if (Names[i].Object.Parent!.ActiveSelf = i < data.Figures.Length)
            {
                Names[i].Text = I18N.Get($"STATISTICS:{data.Figures[i]}");
                Values[i].Text = StatisticsCard.Write(data.Figures[i], data.Stat);
            }
        }
    }
}
