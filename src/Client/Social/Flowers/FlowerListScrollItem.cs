/*
 * Holds one row of the history of flowers and presents and draws it. PopupImplFlowerList builds
 * the data and sorts it by TimeStamp; Show then fills the widgets, with Player deciding the
 * layout. With a player, the row shows their portrait and profile button; without one, it shows
 * the item and the age of the present.
 */
using Kiv.Client.Widgets;

namespace Kiv.Client.Social;

/// <summary>A row for flowers with the other player, who may have a rank, or for a present with its item.</summary>
public sealed class FlowerListScrollItemData(string bodyText, long timeStamp) : JOVScrollItemData
{
    public string BodyText => bodyText;
    public long TimeStamp => timeStamp;
    public PbHistorySlot? Player { get; init; }
    public int ItemID { get; init; }
    public bool IsNew { get; init; }
    public Action<string, string>? OpenProfilePopup { get; init; }
}

public sealed class FlowerListScrollItem : JOVScrollItem<FlowerListScrollItemData>
{
    public Portrait Portrait = null!;
    public JOVButton ProfileButton = null!;
    public JOVGameControlHolder Holder = null!;
    public JOVText BodyText = null!, DateText = null!, RankText = null!;
    public JOVImage RankImage = null!, GenderMark = null!;
    public SceneObject NewTag = null!, ComputerMark = null!;

    /// <summary>
    /// Show hides this button on rows without a player, so a click finds Player set. Data is read
    /// at the click, not when the handler is added.
    /// </summary>
    public override void Init() => ProfileButton.Clicked += () => Data.OpenProfilePopup?.Invoke(Data.Player!.open_id, Data.Player.nickname);

    protected override void Show(FlowerListScrollItemData data)
    {
        var rank = data.Player?.rank ?? 0;
        BodyText.Text = data.BodyText;
        DateText.Text = data.Player == null ? PlayerCards.Age(data.TimeStamp) : "";
        NewTag.ActiveSelf = data.IsNew;
        // A rank of 0 means no player or no rank, and hides the parent of the image.
        RankImage.Object.Parent!.ActiveSelf = rank > 0;
        RankImage.Sprite = ClubDataWrapper.PodiumSprite(rank);
        RankText.Text = $"{rank}";
        ProfileButton.Object.ActiveSelf = data.Player != null;
        Holder.Object.ActiveSelf = data.Player == null;
        GenderMark.Sprite = PlayerCard.LoadGenderMark(data.Player?.gender);
        if (data.Player is not { } player)
        {
            Holder.ClearedIcon().SetItem(data.ItemID, 0, showIconOnly: true);
            return;
        }
        Portrait.Show(new PlayerPicture(player.profile_image_idx, player.profile_border, player.platform_picture ?? "", player.uploaded_picture_url ?? ""));
        ComputerMark.ActiveSelf = ComputerAccount.Is(player.open_id);
    }
}
