using Kiv.Client.Widgets;

namespace Kiv.Client.Social;

/// <summary>A player in the list of those who have sent the most flowers to another player.</summary>
public sealed class TopFlowerSenderScrollItemData(PbUserProfile.SocialData.FlowerSenderInfo sender) : JOVScrollItemData
{
    public PbUserProfile.SocialData.FlowerSenderInfo Sender => sender;
    public override object? Subject => sender.open_id;

    /// <summary>Opens the sender's profile. Gets their login id and an empty nickname, because the nickname isn't loaded here.</summary>
    public Action<string, string>? OpenProfilePopup { get; init; }
}

public sealed class TopFlowerSenderScrollItem : JOVScrollItem<TopFlowerSenderScrollItemData>
{
    public Portrait Portrait = null!;
    public JOVButton ProfileButton = null!;

    public override void Init() => ProfileButton.Clicked += () => Data.OpenProfilePopup?.Invoke(Data.Sender.open_id, "");

    protected override void Show(TopFlowerSenderScrollItemData data) => Portrait.Show(
        new PlayerPicture(data.Sender.profile_image_idx, data.Sender.profile_border, data.Sender.platform_picture
            ?? "", data.Sender.uploaded_picture_url ?? ""));
}
