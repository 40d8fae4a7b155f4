/*
 * Spreads a list of rewards over the icons found beneath this component and hides the icons left
 * over.
 */
using Kiv.Client.Widgets.Parts;
using Kiv.Engine.Scene;
using Kiv.Tables.Items;

namespace Kiv.Client.Quests;

/// <summary>Reward icons in a row: <c>use UI/Quests/Parts/rewards</c>. Rewards beyond its icons aren't shown.</summary>
public sealed class RewardIcons : Component
{
    /// <summary>
    /// Searched once and kept. Inactive icons are included because Show itself switches icons off.
    /// </summary>
    private List<RewardIcon> Icons => field ??= Object.FindAll<RewardIcon>(includeInactive: true);

    public void Show(IEnumerable<ItemCount> rewards, bool isLocked = false, bool isReceived = false, Action<ItemCount>? onClick = null)
    {
        // Filtered before places are given out, so an invalid reward leaves no gap.
        var shown = rewards.Where(reward => reward.ItemID > 0).ToList();
        foreach (var (place, icon) in Icons.Index())
        {
            if (!(icon.Object.ActiveSelf = place < shown.Count))
                continue;
            icon.Show(shown[place].ItemID, shown[place].Count, isLocked, isReceived);
            icon.OnClick = () => onClick?.Invoke(shown[place]);
        }
    }
}
