using Kiv.Client.Widgets;
using Kiv.Engine.Drawing;

namespace Kiv.Client.WebImages;

/// <summary>Uploads a picture from the player's files for the profile or album. A callback with null means that the transfer failed.</summary>
public static class JOVImageUploader
{
    public const int CAPACITY_PERSONAL_ALBUM = 5;
    private const int JpegQuality = 75;

    /// <summary>The game is silent while the dialog is open.</summary>
    /// <param name="onCompleted">Called with null when the player cancelled or the file is no picture; not called when there is no dialog.</param>
    public static void LoadFromLocalStorage(Action<Texture?> onCompleted, int maxSize)
    {
        SoundClipController.GlobalVolume = 0;
        WebFileTransferManager.When(Host.Current.Platform.PickPicture(), picked =>
        {
            // The first of two dialogs to close counts.
            SoundClipController.GlobalVolume = 1;
            if (picked.IsCompletedSuccessfully)
                onCompleted.SafeInvoke(picked.Result is { } file && WebPictures.ReadFile(file) is { } picture ? new Texture(Limit(picture, maxSize)) : null);
            else
                Tell.Line("COMMON:MSG_NOT_AUTHORIZED", 1.5f);
        });
    }

    /// <summary>The square in its middle, at that size.</summary>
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
