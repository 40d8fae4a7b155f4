using Kiv.Tables.Items;

namespace Kiv.Client.Widgets;

/// <summary>The icon of an item, with a tooltip. Templates insert it with <c>use UI/Widgets/Parts/reward</c>.</summary>
public sealed class RewardIcon : Component
{
    private ItemCount _reward;

    public JOVGameControlHolder Holder = null!;

    public bool HasTooltip { get; set; } = true;
    public Action? OnClick { get; set; }

    /// <param name="count">For an item that expires, the number of minutes. 0 means that it never expires.</param>
    public void Show(int itemID, int count, bool isLocked = false, bool isReceived = false)
    {
        _reward = new ItemCount(itemID, count);
        Holder.ClearedIcon().SetItem(itemID, count, isLocked, isReceived);
    }

    /// <summary>Shows one reward in each icon. Hides icons without a reward, and ignores rewards without an icon.</summary>
    public static void ShowAll(
        IReadOnlyList<RewardIcon> icons, IReadOnlyList<ItemCount> rewards, bool isLocked = false, bool isReceived = false, Action<ItemCount>? onClick = null)
    {
        foreach (var (index, icon) in icons.Index())
        {
            icon.Object.ActiveSelf = index < rewards.Count;
            if (index >= rewards.Count)
                continue;
            icon.Show(rewards[index].ItemID, rewards[index].Count, isLocked, isReceived);
            icon.OnClick = () => onClick?.Invoke(rewards[index]);
        }
    }

    protected override void OnCreate()
    {
        // Where the icon only passes by, it has no button.
        if (Object.Get<JOVButtonEx>() is not { } button)
            return;
        button.Clicked += () => OnClick?.Invoke();
        button.OnPointerReleaseHandler = SharedTooltip.CloseTooltip;
        button.OnPointerHoldHandler = () =>
        {
            if (HasTooltip)
                SharedTooltip.OpenItemTooltip(_reward.ItemID, _reward.Count);
        };
    }
}
