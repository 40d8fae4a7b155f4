namespace Kiv.Client.Shops;

/// <summary>A section of the page with recommendations.</summary>
public sealed class ShopRowLayoutScrollItemData : JOVScrollItemData
{
    public enum EShopRowItemLayoutType { kHrizontal, kGrid, kPackage }

    public EShopRowItemLayoutType DisplayLayoutType { get; init; } = EShopRowItemLayoutType.kGrid;
    public bool IsUseBackground { get; init; } = true;
    public string LayoutTitle { get; init; } = "";

    /// <summary>The cards, with goods or packages according to the layout.</summary>
    public List<JOVScrollItemData> Cards { get; init; } = [];
}

public sealed class ShopRowLayoutScrollItem : JOVScrollItem<ShopRowLayoutScrollItemData>
{
    public SceneObject Background = null!;
    public JOVText Title = null!;

    /// <summary>The lists. The index is the layout's type.</summary>
    public JOVScrollView[] Layouts = [];

    protected override void Show(ShopRowLayoutScrollItemData section)
    {
        (Background.ActiveSelf, Title.Text) = (section.IsUseBackground, section.LayoutTitle);
        foreach (var (index, layout) in Layouts.Index())
            layout.Object.ActiveSelf = index == (int)section.DisplayLayoutType;
        var shown = Layouts[(int)section.DisplayLayoutType];
        shown.Init();
        shown.DataListField = new() { Value = section.Cards };
        // Keep the scroll position, because every purchase fills all sections again.
        var position = shown.ScrollPosition;
        shown.ReloadData();
        shown.ScrollPosition = position;
    }
}
