using Kiv.Tables.Economy.Growth;
using Kiv.Tables.Economy.Passes;
using Kiv.Tables.Items;

namespace Kiv.Client.Events;

/// <summary>The tab that shows how many coins the player has earned in matches today, and where they can earn more.</summary>
public sealed class PanelImplVirirGuide() : TabPanel(UISlotType.kGrowthGuide_Panel_VirirGuide)
{
    private ProxyDataGrowthGuide_VirirGuide View => (ProxyDataGrowthGuide_VirirGuide)ProxyRef!;

    protected override void OnShown()
    {
        RememberScrollOf(View.GuideScrollItemList);
        View.GuideScrollItemList.Value = [.. GrowthGuideVirirTable.Get()!.Rows.Select(static row => new JOVScrollItemData { ContentsItemId = row.ID })];
        ShowGain();
    }

    protected override void EachSecond() => View.ResetTime.Value = DateTimeUtility.DailyResetLeftTimeToString();

    private void ShowGain()
    {
        var (me, inventory) = (DataManager.User.ServerData, DataManager.Inventory);
        var limit = me.DailyVirirLimit + ConfigBubblePassTable.Get()!.GetVirirLimitRaise(
            inventory.HasBubblePassToken(EBubblePassIds.kVirirLimitToken1), inventory.HasBubblePassToken(EBubblePassIds.kVirirLimitToken2));
        View.VirirGain.Value = $"{me.DailyVirirEarned.Value}/{limit}";
        View.MaxVirirSlider.Value = (float)me.DailyVirirEarned / Math.Max(1, limit);
    }
}

public sealed class ProxyDataGrowthGuide_VirirGuide : ProxyData
{
    public readonly SliderField MaxVirirSlider = new();
    public readonly StringField VirirGain = new(), ResetTime = new();
    public readonly ItemDataListField GuideScrollItemList = new();
}

public sealed class VirirGuideScrollItem : JOVScrollItem<JOVScrollItemData>
{
    private Action? _shortcut;

    /// <summary>The index is the guide's id.</summary>
    public SceneObject[] Icons = [];
    public JOVText Title = null!, Content = null!;
    public JOVButton ShortcutButton = null!;

    public override void Init() => ShortcutButton.Clicked += () => _shortcut.SafeInvoke();

    protected override void Show(JOVScrollItemData data)
    {
        var row = GrowthGuideVirirTable.GetTableRow(data.ContentsItemId)!;
        Title.Text = I18N.Get(row.Title);
        Content.Text = I18N.Get(row.Content);
        _shortcut = QuestScreens.Shortcut(row.QuickLink);
        ShortcutButton.Object.ActiveSelf = _shortcut != null;
        foreach (var (id, icon) in Icons.Index())
            icon.ActiveSelf = id == row.ID;
    }
}
