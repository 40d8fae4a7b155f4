using Kiv.Client.WebImages;
using Kiv.Engine.Drawing;

namespace Kiv.Client.Widgets;

/// <summary>The source of a player's picture, and the frame around it.</summary>
public readonly record struct PlayerPicture(int Index, int Border, string PlatformUrl = "", string UploadedUrl = "")
{
    public static PlayerPicture Of(PlayerSlotData slot) => new(slot.ProfileImageIndex, slot.ProfileBorderIndex, slot.PlatformPicture, slot.UploadedPicture);
}

/// <summary>
/// A player's picture in its frame. If another player is shown in the meantime, the old download is ignored. Templates insert it with
/// <c>use UI/Widgets/Parts/portrait</c>.
/// </summary>
public sealed class Portrait : Component
{
    private IDisposable? _download;
    private PlayerPicture? _changedTo;

    public JOVRawImage Picture = null!;
    public JOVImage Sign = null!;

    /// <summary>The cards with a large picture have none.</summary>
    public JOVAnimatedImage Frame = null!;

    /// <summary>Everything within the frame.</summary>
    public SceneObject Inside = null!;

    /// <summary>For callers that redraw often. If the picture is the same, the animation of its frame isn't restarted.</summary>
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

    /// <summary>Shows a symbol instead of a picture. Messages from the game itself use this.</summary>
    public void Show(Sprite? sign, int border)
    {
        _download?.Dispose();
        Picture.Texture = UIResourceWrapper.LoadDefaultProfileImage();
        Picture.Object.ActiveSelf = sign == null;
        Sign.Sprite = sign;
        Frame?.LoadThenPlay(border);
    }

    protected override void OnDestroy() => _download?.Dispose();
}
