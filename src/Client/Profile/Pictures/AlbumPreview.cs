/*
 * Draws one place of an album from a picture record, and passes clicks to whoever set OnClicked.
 * Show sets every mark anew, so one instance can be reused for another picture.
 */
using Kiv.Client.WebImages;

namespace Kiv.Client.Profile;

/// <summary>A place in an album, with a picture, a hidden picture, or none: <c>use UI/Profile/Pictures/preview</c>.</summary>
public sealed class AlbumPreview : Component
{
    public JOVButton Button = null!;
    public JOVRawImage Image = null!;
    public SceneObject AddMark = null!, EmptyMark = null!, BlockMask = null!, SelectedMark = null!;
    public JOVText ReviewMark = null!;

    public Action? OnClicked { get; set; }

    public void Show(PbUserProfile.SocialData.PictureInfo? picture, WebImageDownloader downloader, bool canAdd = false, bool isSelected = false)
    {
        // At most one of four states shows: no picture with or without the add mark, a banned
        // picture behind the mask, or the image.
        AddMark.ActiveSelf = picture == null && canAdd;
        EmptyMark.ActiveSelf = picture == null && !canAdd;
        BlockMask.ActiveSelf = picture is { is_banned: true };
        SelectedMark.ActiveSelf = isSelected;
        Image.Object.ActiveSelf = picture is { is_banned: false };
        // A banned picture isn't requested from the downloader.
        if (picture is { is_banned: false })
            Image.Texture = downloader.GetTexture(picture.picture_url, PhotoUpload.PICTURE_SIZE, PhotoUpload.PICTURE_SIZE);
        // Without a picture the state is null, which falls to the last case and clears the text.
        ReviewMark.Text = picture?.state switch
        {
            PictureInspectionType.PIT_INSPECTION => I18N.Get("PROFILE:WORD_IN_REVIEW"),
            PictureInspectionType.PIT_REJECT => I18N.Get("PROFILE:WORD_REJECTED"),
            _ => "",
        };
    }

    public void OnClick() => OnClicked?.Invoke();
}
