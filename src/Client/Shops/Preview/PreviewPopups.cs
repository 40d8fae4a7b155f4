/*
 * Two popups that let the player look at something first: an item worn by a character, or a chosen
 * picture. Both fill their view right after loading, because they need ProxyRef. The first passes
 * its item to ProxyData_ShopPreview, which picks the character; the second only displays the
 * picture and reports an OK.
 */
using Kiv.Engine.Drawing;
using Kiv.Tables.Items;

namespace Kiv.Client.Shops;

/// <summary>Shows one item, such as a reward, on a character.</summary>
public sealed class PopupImplPreviewCharacterCostumePopup() : PopupImpl<AllowBackBtn>(UISlotType.kCostume_PreviewPopup)
{
    public required ItemTable.ItemData CurrentPreviewItemData { get; init; }

    public override void Show()
    {
        if (IsShowing)
            return;
        Load();
        base.Show();
        var view = (ProxyData_Preview_CharacterCostumePopup)ProxyRef!;
        view.ButtonClose.Value = Unload;
        var preview = view.Preview.GetProxyData<ProxyData_ShopPreview>()!;
        // Without strolls, the character walks only to show a trail or something for the back.
        preview.Strolls = false;
        preview.Decoration.PictureSideKey = ProxyData_ShopPreview.CostumePictureSide;
        // With 0, an item made for one character selects that character; otherwise the player's
        // current one wears it.
        preview.Show(0, [CurrentPreviewItemData.ID]);
    }
}

public sealed class ProxyData_Preview_CharacterCostumePopup : ProxyData
{
    public readonly ButtonField ButtonClose = new();
    public readonly GameControlHolderField Preview = new();
}

/// <summary>Shows a picture that the player has chosen, before it is used. The action runs only if the player clicks OK.</summary>
public sealed class PopupImplPicturePreview(Texture? picture = null, Action? onOk = null) : PopupImpl<AllowBackBtn>(UISlotType.kProfile_PicUploadPopup)
{
    public override void Load()
    {
        base.Load();
        var view = (ProxyData_PicUploadPopup)ProxyRef!;
        (view.Picture.Value, view.CloseButton.Value) = (picture, Unload);
        // The action runs before the popup closes. CloseButton only unloads, so it skips the
        // action.
        view.OKButton.Value = () =>
        {
            onOk.SafeInvoke();
            ClosePopup();
        };
    }
}

public sealed class ProxyData_PicUploadPopup : ProxyData
{
    public readonly TextureField Picture = new();
    public readonly ButtonField OKButton = new(), CloseButton = new();
}
