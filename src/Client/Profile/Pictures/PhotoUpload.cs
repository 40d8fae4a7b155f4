using Kiv.Client.Shops;
using Kiv.Client.WebImages;
using Kiv.Client.Widgets;
using Kiv.Engine.Drawing;

namespace Kiv.Client.Profile;

/// <summary>Lets the player choose a picture, shows the square that will be used, and uploads it.</summary>
public static class PhotoUpload
{
    public const int PICTURE_SIZE = 512;
    private const int LargestSide = 1024;

    public static void Start(FileUploadType type, string warningKey, Lifetime opener, Action<SCFileUploadComplete> onUploaded)
    {
        var isAlbum = type == FileUploadType.FUT_PICTURE;
        if (isAlbum && !CheckIsFree())
            return;
        opener.Confirm("COMMON:WORD_UPLOAD_PHOTO", I18N.Get(warningKey), () =>
        {
            if (isAlbum || CheckIsFree())
                JOVImageUploader.LoadFromLocalStorage(opener.Guard<Texture?>(Preview), LargestSide);
        });

        void Preview(Texture? picked)
        {
            if (picked == null)
                return;
            var square = JOVImageUploader.CropImage(picked, PICTURE_SIZE);
            opener.Own(new PopupImplPicturePreview(square, () => Upload(square))).Open<ProxyData_PicUploadPopup>();
        }

        void Upload(Texture square)
        {
            // The opener owns the popup, so it closes if the player accepts an invitation to a room during the upload.
            var progress = new UploadInProgressPopup();
            opener.Add(progress);
            if (isAlbum)
                JOVImageUploader.UploadToPersonalAlbum(square, 0, OnEnded);
            else
                JOVImageUploader.UploadToProfileImage(square, OnEnded);

            void OnEnded(SCFileUploadComplete? reply)
            {
                progress.Dispose();
                if (reply?.result == ErrorCode.EC_OK)
                    opener.Guard(onUploaded)(reply);
                else if (reply == null || !isAlbum)
                    Tell.Line("COMMON:WORD_UPLOAD_FAIL", 1.5f);
                else if (reply.result == ErrorCode.EC_CONTENT_MAINTENANCE)
                    Tell.Line("COMMON:MSG_INSPECT_CONTENTS", 1.5f);
                else
                    Tell.Line(reply.result, 1.5f);
            }
        }
    }

    /// <summary>Returns false, and tells the player, if a match has begun or is being searched for.</summary>
    private static bool CheckIsFree()
    {
        var match = DataManager.Match.CustomData;
        var isFree = match.State.Value == MatchData.EStageID.kNotInGame
            && match.MatchingStateInLobby.Value is not (EMatchingStateType.kSearchRoom or EMatchingStateType.kJoinConfirm);
        if (!isFree)
            Tell.Line("PROFILE:MSG_PHOTO_UPLOAD_CANT", 1.5f);
        return isFree;
    }
}
