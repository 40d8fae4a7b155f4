/*
 * Shows one player's picture in a popup, through a downloader that is added to the popup's
 * lifetime, and offers a report of that picture by way of the abuse report popup.
 */
using Kiv.Client.Reports;
using Kiv.Client.WebImages;
using Kiv.Client.Widgets;

namespace Kiv.Client.Profile;

/// <summary>Shows a profile's photo in full size. The player can report another player's photo.</summary>
public sealed class PopupImplEnlargedProfileImage() : OwningPopup(UISlotType.kProfile_Popup_EnlargedProfileImage)
{
    public void Open(PbUserProfile player)
    {
        var view = Open<ProxyData_Profile_EnlargedImagePopup>();
        var downloader = WebImageDownloader.Create()!;
        Life.Add(downloader);
        view.ProfileImage.Value = downloader.GetTexture(player.GetProfileImageUrl()!, PhotoUpload.PICTURE_SIZE, PhotoUpload.PICTURE_SIZE);
        // Only a picture that somebody else has uploaded can be reported. The player's own
        // picture, a platform picture and the game's own pictures all leave the button hidden.
        view.ReportButtonActive.Value = !DataManager.User.IsMe(player.openid) && player.profile_image_idx == ProfileImageManager.UploadedPictureIndex;
        view.CloseButton.Value = Unload;
        view.ReportButton.Value = () => Life.Own(PopupImplReportAbuse.Open(new(EReportAbuseType.kProfileImage, player.openid, player.nickname)
        {
            OnSubmitted = static _ => Tell.Line("REPORT:MSG_REPORT_SUCCESSFUL"),
        }));
    }
}

public sealed class ProxyData_Profile_EnlargedImagePopup : ProxyData
{
    public readonly TextureField ProfileImage = new();
    public readonly BoolField ReportButtonActive = new();
    public readonly ButtonField ReportButton = new(), CloseButton = new();
}
