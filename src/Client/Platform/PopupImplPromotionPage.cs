/*
 * Fills a page with the title, text and picture of one table row and reports how the player left
 * it. Both buttons and the back action go through Close, which unloads the page and then passes on
 * a string: the row's link, or an empty one if the page was just closed.
 */
using Kiv.Engine.Drawing;
using Kiv.Tables.Menus;

namespace Kiv.Client.Platform;

/// <summary>A page of the platform. It can have a button that opens a screen of the game.</summary>
internal sealed class PopupImplPromotionPage(PromotionPageTable.PromotionPageData row, Action<string> onClosed)
    : PopupImpl<AllowBackBtn>(UISlotType.kGuxPromotionPage)
{
    public void Open()
    {
        var view = Open<ProxyData_PromotionPage>();
        (view.Title.Value, view.Text.Value) = (I18N.Get(row.Title), I18N.Get(row.Text));
        view.Picture.Value = JOVResources.Load<Sprite>(row.Picture);
        // An empty link hides nothing but the button's flag; onClosed couldn't tell such a link
        // from a plain close.
        view.HasLink.Value = row.Link != "";
        view.CloseButton.Value = () => Close("");
        view.LinkButton.Value = () => Close(row.Link);
    }

    public override bool ClosePopup()
    {
        Close("");
        return true;
    }

    private void Close(string chosen)
    {
        Unload();
        onClosed(chosen);
    }
}

public sealed class ProxyData_PromotionPage : ProxyData
{
    public readonly StringField Title = new(), Text = new();
    public readonly SpriteField Picture = new();
    public readonly BoolField HasLink = new();
    public readonly ButtonField LinkButton = new(), CloseButton = new();
}
