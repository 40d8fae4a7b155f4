/*
 * Runs the first profile panel, from the partner popup to the album previews. Begin leads to
 * Present, directly or through that popup, and Present opens the view, creates the downloader,
 * binds the identity card and fills the rest through OnProfileChanged. Later profile changes enter
 * at OnProfileChanged as well. The previews and the album popup share the downloader and the
 * profile's picture_list, which an upload refills in place.
 */
using Kiv.Client.Social;
using Kiv.Client.WebImages;
using Kiv.Client.Widgets;
using Kiv.Engine.Drawing;

namespace Kiv.Client.Profile;

/// <summary>
/// The first panel of the profile. It shows the player's identity, friends, charm and album, and the players who have sent the most
/// flowers.
/// </summary>
public sealed class PanelImplSocialProfile() : ProfilePanelImplBase(UISlotType.kProfile_Panel_SocialProfile)
{
    /// <summary>
    /// Null until Present has run.
    /// </summary>
    private ProxyData_Profile_SocialProfile? _view;
    private WebImageDownloader _downloader = null!;
    private PopupImplPersonalAlbum? _album;

    private PbUserProfile.SocialData Social => Window.Profile.social_data;

    public override void OnProfileChanged()
    {
        // The profile can change while the partner popup is still in front. Nothing is lost by
        // returning, because Present calls this method itself.
        if (_view == null)
            return;
        _view.Card.Show(Window.Profile);
        _view.FriendsCount.Value = $"{Social.friend_count}";
        _view.FansCount.Value = $"{Social.fan_count}";
        _view.CharmPoint.Value = $"{Social.charisma}";
        _view.EnableEmptyTopFlowerSenderText.Value = Social.flower_sender_list.Count == 0;
        _view.TopFlowerSenderList.Value =
            [.. Social.flower_sender_list.Select(sender => new TopFlowerSenderScrollItemData(sender) { OpenProfilePopup = Window.OpenOtherProfile })];
        RefreshAlbumPreviews();
        // There is no album until a preview with a picture has been clicked.
        _album?.Follow(Window.Profile);
    }

    protected override void Begin()
    {
        // The popup is tried only if the viewer is one of the two partners. Present is handed over
        // as the step that follows, so the panel isn't opened here in that case.
        if (Window.Profile.partner_profile is { } partner && (IsMyProfile || DataManager.User.IsMe(partner.open_id)))
            PopupImplBecamePartner.TryShowBecamePartner(DataManager.User.ServerData.LoginID, Life, null, Present);
        else
            Present();
    }

    private void Present()
    {
        _view = Open<ProxyData_Profile_SocialProfile>();
        // Must exist before OnProfileChanged below, which passes it to the previews.
        Life.Add(_downloader = WebImageDownloader.Create()!);
        _view.Card.Bind(Window, Life);
        _view.OpenCharmInfoPopup.OnPointerRelease = SharedTooltip.CloseTooltip;
        _view.OpenCharmInfoPopup.OnPointerHold = static () =>
            SharedTooltip.OpenContentsTooltip(JOVResources.Load<Sprite>("UI/Goods/flower"), I18N.Get("PROFILE:WORD_CHARM"),
                I18N.Get("PROFILE:MSG_ABOUT_CHARM"));
        OnProfileChanged();
    }

    private void RefreshAlbumPreviews()
    {
        // The newest picture comes first.
        Social.picture_list.Sort(static (one, other) => other.timestamp.CompareTo(one.timestamp));
        foreach (var (index, preview) in _view!.GalleryPreviewSets.Index())
        {
            // Previews beyond the last picture get null: with 2 pictures, indexes 0 and 1 show
            // them and the rest are empty.
            var picture = Social.picture_list.ElementAtOrDefault(index);
            preview.Show(picture, _downloader, canAdd: IsMyProfile);
            // Comes after preview.Show so that it replaces the text set there.
            if (picture is { is_banned: true })
                preview.ReviewMark.Text = "";
            // An empty preview can be clicked only by the owner, for whom it starts an upload.
            preview.Button.Enabled = picture != null || IsMyProfile;
            preview.OnClicked = picture != null ? () => OpenPersonalAlbum(index) : OnAddPhotoClicked;
        }
    }

    /// <summary>
    /// The popup gets the upload and the preview refresh as callbacks, so changes made in the album
    /// also reach the panel behind it.
    /// </summary>
    private void OpenPersonalAlbum(int index) =>
        (_album = Life.Own(new PopupImplPersonalAlbum(Window.Profile, _downloader, OnAddPhotoClicked, Life.Guard(RefreshAlbumPreviews)))).Open(index);

    private void OnAddPhotoClicked() => PhotoUpload.Start(FileUploadType.FUT_PICTURE, "PROFILE:MSG_PHOTO_UPLOAD_INFO", Life, reply =>
    {
        // The list is refilled and not replaced, so code that holds the same list sees the new
        // pictures.
        Social.picture_list.Clear();
        Social.picture_list.AddRange(reply.picture_list);
        RefreshAlbumPreviews();
        // Follows the preview refresh, which sorts the list, so index 0 is the newest picture.
        _album?.RefreshWindow(0);
    });
}

public sealed class ProxyData_Profile_SocialProfile : ProxyData
{
    public readonly StringField FriendsCount = new(), FansCount = new(), CharmPoint = new();
    public readonly ButtonField OpenCharmInfoPopup = new();
    public readonly BoolField EnableEmptyTopFlowerSenderText = new();
    public readonly ItemDataListField TopFlowerSenderList = new();
    public IdentityCard Card = null!;
    public AlbumPreview[] GalleryPreviewSets = [];
}
