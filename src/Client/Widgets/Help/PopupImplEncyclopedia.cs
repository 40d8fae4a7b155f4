/*
 * Runs the help popup: Open loads the view if it is not alive, shows it and selects the requested
 * page. Load fills the page list from the pages table, and SelectPage marks the chosen row, fills
 * the head and replaces the content list with that page's rows. Clicks in the list reach
 * SelectPage as well, through SelectAction, so they follow the same path as requests from outside.
 * The list field holds the same row objects as _pages, which is why a changed IsSelected needs no
 * new list but a refresh of the visible views.
 */
using Kiv.Engine.Ui;
using Kiv.Tables.Guides;

namespace Kiv.Client.Widgets;

/// <summary>Shows the list of help pages and the selected page. Closing the popup only hides it, so the page stays selected.</summary>
public sealed class PopupImplEncyclopedia() : PopupImpl<AllowBackBtn>(UISlotType.kGlobal_Encyclopedia)
{
    /// <summary>
    /// Must differ from 0, which is the title page, or the first request for that page would look
    /// like a repeat.
    /// </summary>
    private const int NoneYet = -1;

    private List<EncyclopediaPageScrollItemData> _pages = [];
    private int _selectedPage = NoneYet;

    private ProxyData_Encyclopedia View => (ProxyData_Encyclopedia)ProxyRef!;

    /// <param name="pageId">0 shows the title page.</param>
    public void Open(int pageId)
    {
        if (!ProxyRef.IsAlive())
            Load();
        Show();
        SelectPage(pageId, jumpToIndex: true);
        // The keyboard focus starts on the requested page, and not where it was when the popup was last closed.
        EventSystem.Current?.ForgetFocusIn(View.Object);
    }

    public override void Load()
    {
        base.Load();
        // The new view is still unfilled. If the old id stayed, SelectPage would return early for
        // that page and leave the view so.
        _selectedPage = NoneYet;
        _pages = [.. (EncyclopediaPagesTable.Get()?.Rows ?? [])
            .Select(page => new EncyclopediaPageScrollItemData { PageId = page.ID, PageName = I18N.Get(page.TitleText), SelectAction = SelectPage })];
        View.PageList.Value = [.. _pages];
        View.CloseButton.Value = Hide;
    }

    public override bool ClosePopup()
    {
        Hide();
        return true;
    }

    public void SelectPage(int pageId, bool jumpToIndex)
    {
        // This skips the jump as well, so opening the popup again on the same page leaves the
        // list's scroll position alone.
        if (pageId == _selectedPage)
            return;
        _selectedPage = pageId;
        View.EnableBeginningImage.Value = pageId == 0;
        View.EnableScrollGroup.Value = pageId != 0;
        foreach (var row in _pages)
            row.IsSelected = row.PageId == pageId;
        View.PageList.RefreshVisibleItemViews();
        // For an id without a row, the head and content fields keep their earlier values, while
        // the two flags and the row marks above have already changed.
        if (EncyclopediaPagesTable.GetTableRow(pageId) is not { } page)
            return;
        ShowHead(page);
        View.ContentList.Value = [.. EncyclopediaContentsTable.Get()!.Rows.Where(row => row.PageID == pageId).Select(EncyclopediaContentScrollItemData.Of)];
        // The index found in _pages also fits the list, because Load copied the rows in the same
        // order.
        if (jumpToIndex)
            View.PageList.JumpDataIndex(_pages.FindIndex(row => row.IsSelected));
    }

    private void ShowHead(EncyclopediaPagesTable.EncyclopediaPagesData page)
    {
        View.EnableTitle.Value = page.EnableTitle;
        View.TitleText.Value = Translate(page.TitleText);
        View.EnableLayout1.Value = page.EnableLayout1;
        View.EnableLayout2.Value = page.EnableLayout2;
        WrappedImage.Create(page.Layout1Image1, page.Layout1Image1ScaleX, page.Layout1Image1ScaleY).ShowIn(View.Layout1Images[0]);
        WrappedImage.Create(page.Layout1Image2, page.Layout1Image2ScaleX, page.Layout1Image2ScaleY).ShowIn(View.Layout1Images[1]);
        WrappedImage.Create(page.Layout1Image3, page.Layout1Image3ScaleX, page.Layout1Image3ScaleY).ShowIn(View.Layout1Images[2]);
        WrappedImage.Create(page.Layout2Image1, page.Layout2Image1ScaleX, page.Layout2Image1ScaleY).ShowIn(View.Layout2Image);
        View.Layout2Text.Value = Translate(page.Layout2Text);
        View.EnableAdditionalText.Value = page.EnableAdditionalText;
        View.AdditionalText.Value = Translate(page.AdditionalText);
    }

    /// <summary>
    /// The content rows use this too. An empty key gives an empty text without a lookup.
    /// </summary>
    internal static string Translate(string key) => key.Length == 0 ? "" : DeviceWords.Get(key);
}

public sealed class ProxyData_Encyclopedia : ProxyData
{
    public readonly BoolField EnableBeginningImage = new(), EnableScrollGroup = new(), EnableTitle = new(), EnableLayout1 = new(), EnableLayout2 = new(),
        EnableAdditionalText = new();
    public readonly StringField TitleText = new(), Layout2Text = new(), AdditionalText = new();
    public readonly ItemDataListField PageList = new(), ContentList = new();
    public readonly ButtonField CloseButton = new();
    /// <summary>
    /// Needs three entries before a page is shown, as ShowHead writes to indexes 0 to 2.
    /// </summary>
    public JOVImage[] Layout1Images = [];
    public JOVImage Layout2Image = null!;
}
