using Kiv.Client.Ui.Framework.Controls;
using Kiv.Client.Util;
using Kiv.Engine.Drawing;
using Kiv.Engine.Scene;
using Kiv.Tables.Paths;

namespace Kiv.Client.Widgets.Parts;

/// <summary>Where a player's picture comes from, and the frame around it.</summary>
public readonly record struct PlayerPicture(int Index, int Border, string PlatformUrl = "", string UploadedUrl = "");

/// <summary>A player's picture in its frame: <c>use UI/Widgets/Parts/portrait</c>.</summary>
public sealed class Portrait : Component
{
    public JOVRawImage Picture = null!;
    public JOVImage Sign = null!;
    public JOVAnimatedImage Frame = null!;

    public void Show(PlayerPicture picture)
    {
        Show(null, picture.Border);
        Picture.Texture = JOVResources.Load<Texture>(ResourcePathProfileImagesTable.GetTableRow(picture.Index)?.Path) ?? Picture.Texture;
    }

    /// <summary>A sign in place of a face, for what the game itself sends.</summary>
    public void Show(Sprite? sign, int border)
    {
        (Picture.Texture, Picture.Object.ActiveSelf, Sign.Sprite) = (UIResourceWrapper.LoadDefaultProfileImage(), sign == null, sign);
        Frame.LoadThenPlay(border);
    }
}
