/*
 * Shows a club as a row that several kinds of list can use. The data decides what the row offers:
 * Init ties each button to an optional action, and Show hides or disables the buttons whose action
 * is null. With ranking info the row shows the club's place and score, and without it the club's
 * experience.
 */
namespace Kiv.Client.Social;

/// <summary>A club in a list. Buttons without an action are hidden.</summary>
public sealed class ClubScrollItemData(PbClubInfo info) : JOVScrollItemData
{
    public PbClubInfo Info => info;

    /// <summary>The club's place in the ranking; null in other lists.</summary>
    public SCClubRanking.Entry? RankingInfo { get; init; }

    /// <summary>
    /// A function and not a value, so that redrawing the row is enough after the selection has
    /// changed.
    /// </summary>
    public required Func<bool> IsSelected { get; init; }
    public Action<PbClubInfo>? SelectedClub { get; init; }
    public Action<PbClubInfo>? ClickedCancelButton { get; init; }
    public Action<PbClubInfo>? ShowClubInfo { get; init; }
}

public sealed class ClubScrollItem : JOVScrollItem<ClubScrollItemData>
{
    public JOVButton Row = null!, ButtonCancel = null!, ButtonShowClubInfo = null!;
    public JOVText TextRank = null!, TextClubName = null!, TextClubPoint = null!, TextMemberCount = null!, TextPolicy = null!;
    public JOVImage ImageRank = null!, ImagePolicy = null!;
    public SceneObject ObjectRankingView = null!;

    public override void Init()
    {
        Row.Clicked += () => Data.SelectedClub?.Invoke(Data.Info);
        ButtonCancel.Clicked += () => Data.ClickedCancelButton?.Invoke(Data.Info);
        ButtonShowClubInfo.Clicked += () => Data.ShowClubInfo?.Invoke(Data.Info);
    }

    protected override void Show(ClubScrollItemData data)
    {
        // Rank 0 stands for a club without a place, and also for a missing entry.
        var (club, rank) = (data.Info, data.RankingInfo?.rank ?? 0);
        TextClubName.Text = ClubDataWrapper.GetClubNameString(club.name);
        TextClubPoint.Text = $"{data.RankingInfo?.score ?? club.club_exp}";
        TextMemberCount.Text = ClubDataWrapper.GetMemberCountString(club.member_count, club.max_member_count);
        // Without an action the row is only disabled, not hidden like the other buttons.
        Row.Enabled = data.SelectedClub != null;
        Row.IsChosen = Row.IsDefault = data.IsSelected();
        (TextPolicy.Text, ImagePolicy.Sprite) = ClubDataWrapper.TagOf(club.open_type);
        ButtonCancel.Object.ActiveSelf = data.ClickedCancelButton != null;
        ButtonShowClubInfo.Object.ActiveSelf = data.ShowClubInfo != null;
        ObjectRankingView.ActiveSelf = data.RankingInfo != null;
        ImageRank.Sprite = ClubDataWrapper.PodiumSprite(rank);
        // Rank 2 shows only its picture, rank 15 shows "15", and rank 0 shows "-".
        TextRank.Text = ClubDataWrapper.IsPodiumRanker(rank) ? "" : rank > 0 ? $"{rank}" : "-";
    }
}
