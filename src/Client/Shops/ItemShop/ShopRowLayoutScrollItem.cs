namespace Kiv.Client.Shops;

/// <summary>One section of the recommendations.</summary>
public sealed class ShopRowLayoutScrollItemData : JOVScrollItemData
{
    public enum EShopRowItemLayoutType { kHrizontal, kGrid, kPackage }

    public EShopRowItemLayoutType DisplayLayoutType { get; init; } = EShopRowItemLayoutType.kGrid;
    public bool IsUseBackground { get; init; } = true;
    public string LayoutTitle { get; init; } = "";

    /// <summary>Goods or packages, as the layout says.</summary>
    public List<JOVScrollItemData> Cards { get; init; } = [];
}

public sealed class ShopRowLayoutScrollItem : JOVScrollItem<ShopRowLayoutScrollItemData>
{
    public SceneObject Background = null!;
    public JOVText Title = null!;

    /// <summary>In the order of the layout types.</summary>
    public JOVScrollView[] Layouts = [];

    protected override void Show(ShopRowLayoutScrollItemData section)
    {
        (Background.ActiveSelf, Title.Text) = (section.IsUseBackground, section.LayoutTitle);
        foreach (var (index, layout) in Layouts.Index())
            layout.Object.ActiveSelf = index == (int)section.DisplayLayoutType;
        var shown = Layouts[(int)section.DisplayLayoutType];
        shown.Init();
        shown.DataListField = new() { Value = section.Cards };
        // A purchase renews all sections, and shall not scroll any of them.
        var position = shown.ScrollPosition;
        shown.ReloadData();
        shown.ScrollPosition = position;
    }
}
