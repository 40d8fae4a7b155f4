using Kiv.Client.Widgets;
using Kiv.Tables.Items;

namespace Kiv.Client.Events;

/// <summary>
/// A row of reward icons: <c>use UI/Quests/Parts/rewards</c>. If there are more rewards than icons, the last ones aren't shown.
/// </summary>
public sealed class RewardIcons : Component
{
    private List<RewardIcon> Icons => field ??= Object.FindAll<RewardIcon>(includeInactive: true);

    public void Show(IEnumerable<ItemCount> rewards, bool isLocked = false, bool isReceived = false, Action<ItemCount>? onClick = null)
    {
        RewardIcon.ShowAll(Icons, rewards.ToList().FindAll(static reward => reward.ItemID > 0), isLocked, isReceived, onClick);
        // Arrow keys pass what the player already has.
        foreach (var icon in Icons)
            icon.Object.Get<JOVButtonEx>()?.TakesFocus = !isReceived || onClick != null;
    }
}
