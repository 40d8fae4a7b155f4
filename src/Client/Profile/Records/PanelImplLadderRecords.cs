/*
 * Requests the ladder history for LoginId and lists its entries by season in descending order.
 * Each entry becomes a ProfileLadderRecordItemData, and ProfileLadderRecordItem writes its tier,
 * season and ladder name. GetModeName also serves the game profile panel, which names its three
 * ladders with it.
 */
using Kiv.Client.Rankings;
using Kiv.Client.Widgets;

namespace Kiv.Client.Profile;

/// <summary>The player's tiers at the end of past seasons, the latest first.</summary>
public sealed class PanelImplLadderRecords() : ProfilePanelImplBase(UISlotType.kProfile_Panel_LadderRecords)
{
    protected override void Begin() => Life.Add(Server.SendCSSCLadderHistory(LoginId, reply => Open<ProxyData_Profile_List>().Show(
        reply.histories.OrderByDescending(entry => entry.season).Select(entry => new ProfileLadderRecordItemData(entry))), ShowError));
}

public sealed class ProfileLadderRecordItemData(SCLadderHistory.Entry entry) : JOVScrollItemData
{
    public SCLadderHistory.Entry Entry => entry;
    /// <summary>
    /// Marks the season just before the current one: in season 12, entries of season 11 are marked.
    /// If the player has none from that season, no row has the mark.
    /// </summary>
    public bool IsLatest => entry.season + 1 == DataManager.Season.ServerData.CurrentSeason;
}

public sealed class ProfileLadderRecordItem : JOVScrollItem<ProfileLadderRecordItemData>
{
    /// <summary>
    /// The first season whose entries name their ladder; Show leaves the name blank for season 9
    /// and earlier.
    /// </summary>
    private const int THE_SEASON_STARTED_SEPARATED_LADDER = 10;

    public SceneObject LatestMark = null!;
    public JOVText LadderTypeText = null!, SeasonText = null!, LadderName = null!;
    public JOVImage LadderMark = null!;

    /// <summary>
    /// Modes not listed here give an empty string instead of an error.
    /// </summary>
    public static string GetModeName(RankingMode mode) => mode switch
    {
        RankingMode.RM_LADDER => I18N.Get("GAMEMODE:WORD_SOLO"),
        RankingMode.RM_LADDER_TEAM => I18N.Get("GAMEMODE:WORD_TEAM"),
        RankingMode.RM_LADDER_REVIVAL => I18N.Get("RANKING:WORD_CATEGORY_REVIVAL"),
        RankingMode.RM_LADDER_SURVIVAL => I18N.Get("RANKING:WORD_CATEGORY_SURVIVAL"),
        RankingMode.RM_LADDER_CASUAL => I18N.Get("RANKING:WORD_CATEGORY_CASUAL"),
        _ => "",
    };

    protected override void Show(ProfileLadderRecordItemData data)
    {
        var (season, tier) = (data.Entry.season, (int)data.Entry.ladder_tier);
        LatestMark.ActiveSelf = data.IsLatest;
        LadderMark.Sprite = UIResourceWrapper.LoadLadderSprite(tier);
        LadderName.Text = RankingModes.TierName(tier);
        SeasonText.Text = I18N.Format("RANKED:WORD_SEASON_NUMBER", season);
        LadderTypeText.Text = season >= THE_SEASON_STARTED_SEPARATED_LADDER ? GetModeName(data.Entry.ranking_mode) : "";
    }
}
