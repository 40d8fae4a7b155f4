using Kiv.Client.Widgets;

namespace Kiv.Client.Lobby;

/// <summary>One member of a found match.</summary>
public sealed class MatchConfirmProfileScrollItemData : JOVScrollItemData
{
    public MatchConfirmProfileScrollItemData(SCMatchConfirm.MatchConfirmInfo info, bool isLadderMatch = false)
    {
        LoginID = info.open_id;
        IsMe = DataManager.User.IsMe(info.open_id);
        IsConfirmed = info.confirmed;
        IsLadderMatch = isLadderMatch;
        Picture = new PlayerPicture(info.profile_image_index, info.profile_border, info.platform_picture, info.uploaded_picture_url);
    }

    public string LoginID { get; }
    public bool IsMe { get; }
    public bool IsConfirmed { get; set; }

    /// <summary>Nobody is to be recognised before a ladder match.</summary>
    public bool IsLadderMatch { get; }

    public PlayerPicture Picture { get; }
}

public sealed class MatchConfirmProfileScrollItem : JOVScrollItem<MatchConfirmProfileScrollItemData>
{
    public const int DEFAULT_PROFILE_BORDER_ID = 7000000;

    private (PlayerPicture Picture, bool IsHidden)? _shown;

    public Portrait Icon = null!;
    public SceneObject MeTag = null!, RimObject = null!, DimObject = null!;

    protected override void Show(MatchConfirmProfileScrollItemData member)
    {
        MeTag.ActiveSelf = member.IsMe;
        RimObject.ActiveSelf = member.IsConfirmed;
        DimObject.ActiveSelf = !member.IsConfirmed;
        // Each confirmation redraws all rows, which must not start their downloads again.
        if (_shown == (member.Picture, member.IsLadderMatch))
            return;
        _shown = (member.Picture, member.IsLadderMatch);
        if (!member.IsLadderMatch)
        {
            Icon.Show(member.Picture);
            return;
        }

        Icon.Show(null, DEFAULT_PROFILE_BORDER_ID);
        Icon.Picture.Texture = UIResourceWrapper.UnknownProfileTexture;
    }
}
