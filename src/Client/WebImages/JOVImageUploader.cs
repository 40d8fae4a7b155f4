using Kiv.Client.Widgets;
using Kiv.Engine.Drawing;

namespace Kiv.Client.WebImages;

/// <summary>Uploads a picture from the player's files to their profile or album. Callbacks receive null if the transfer failed.</summary>
public static class JOVImageUploader
{
    public const int CAPACITY_PERSONAL_ALBUM = 5;
    private const int JpegQuality = 75;

    /// <summary>Lets the player choose a picture. All sounds are off while the dialog is open.</summary>
    /// <param name="onCompleted">Receives null if the player cancelled or the file isn't a picture. Isn't called if the system can't show a
    /// dialog.</param>
    public static void LoadFromLocalStorage(Action<Texture?> onCompleted, int maxSize)
    {
        SoundClipController.GlobalVolume = 0;
        WebFileTransferManager.When(Host.Current.Platform.PickPicture(), picked =>
        {
            // If two dialogs are open, the sounds return when the first one closes.
            SoundClipController.GlobalVolume = 1;
            if (picked.IsCompletedSuccessfully)
                onCompleted.SafeInvoke(picked.Result is { } file && WebPictures.ReadFile(file) is { } picture ? new Texture(Limit(picture, maxSize)) : null);
            else
                Tell.Line("COMMON:MSG_NOT_AUTHORIZED", 1.5f);
        });
    }

    /// <summary>Cuts out the square in the middle of the picture, and resizes it.</summary>
    public static Texture CropImage(Texture source, int targetSize)
    {
        var side = Math.Min(source.Width, source.Height);
        var middle = new Rect((source.Width - side) / 2f, (source.Height - side) / 2f, side, side);
        return new Texture(source.Read().Resized(targetSize, targetSize, middle)) { IsAlone = true };
    }

    public static void UploadToProfileImage(Texture image, Action<SCFileUploadComplete?> onCompleted) =>
        Upload(FileUploadType.FUT_MAIN_PICTURE, image, onCompleted);

    public static void UploadToPersonalAlbum(Texture image, int zeroBasedIndex, Action<SCFileUploadComplete?> onCompleted)
    {
        if (zeroBasedIndex >= CAPACITY_PERSONAL_ALBUM)
            throw new ArgumentException($"{zeroBasedIndex} is out of range! (CAPACITY : {CAPACITY_PERSONAL_ALBUM}");
        Upload(FileUploadType.FUT_PICTURE, image, onCompleted);
    }

    private static Picture Limit(Picture picture, int maxSize) =>
        (float)maxSize / Math.Max(picture.Width, picture.Height) is < 1 and var scale
            ? picture.Resized(Math.Max(1, (int)MathF.Round(picture.Width * scale)), Math.Max(1, (int)MathF.Round(picture.Height * scale)))
            : picture;

    private static void Upload(FileUploadType type, Texture image, Action<SCFileUploadComplete?> onCompleted) =>
        WebFileTransferManager.Upload(type, image.Read().ToJpeg(JpegQuality), 0, (reply, _) => onCompleted.SafeInvoke(reply));
}
