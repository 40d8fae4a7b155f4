using Kiv.Client.WebImages;
using Kiv.Engine.Drawing;

namespace Kiv.Client.Widgets;

/// <summary>Where a player's picture comes from, and the frame around it.</summary>
public readonly record struct PlayerPicture(int Index, int Border, string PlatformUrl = "", string UploadedUrl = "")
{
    public static PlayerPicture Of(PlayerSlotData slot) => new(slot.ProfileImageIndex, slot.ProfileBorderIndex, slot.PlatformPicture, slot.UploadedPicture);
}

/// <summary>A player's picture in its frame: <c>use UI/Widgets/Parts/portrait</c>. A download that ends after it shows somebody else is dropped.</summary>
public sealed class Portrait : Component
{
    private IDisposable? _download;
    private PlayerPicture? _changedTo;

    public JOVRawImage Picture = null!;
    public JOVImage Sign = null!;
    public JOVAnimatedImage Frame = null!;

    /// <summary>For callers that redraw often: the same picture again doesn't restart its frame's animation.</summary>
    public void Change(PlayerPicture picture)
    {
        if (_changedTo != picture)
            Show(picture);
        _changedTo = picture;
    }

    public void Show(PlayerPicture picture)
    {
        Show(null, picture.Border);
        _download = ProfileImageManager.Instance.GetProfileImage(picture.Index, picture.PlatformUrl, picture.UploadedUrl,
            texture => Picture.Texture = texture ?? Picture.Texture);
    }

    /// <summary>A sign in place of a face, for what the game itself sends.</summary>
    public void Show(Sprite? sign, int border)
    {
        _download?.Dispose();
        Picture.Texture = UIResourceWrapper.LoadDefaultProfileImage();
        Picture.Object.ActiveSelf = sign == null;
        Sign.Sprite = sign;
        Frame.LoadThenPlay(border);
    }

    protected override void OnDestroy() => _download?.Dispose();
}
