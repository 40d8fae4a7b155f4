/*
 * Shows one step of a package box: its condition, the player's progress and its rewards. The
 * creator of the row supplies the box, the index of the step and the claim action. Show derives
 * the state from these, and the button hands the press back to the action.
 */
using Kiv.Tables.Items;

namespace Kiv.Client.Shops;

public sealed class PackageShopQuestScrollItemData : JOVScrollItemData
{
    /// <summary>The data of the box. After the purchase, this is the player's own copy with their progress.</summary>
    public required PbPackageInfo Box { get; init; }

    /// <summary>
    /// Zero-based index into Box.reward_info. Step 0 gets the text of a reward for the purchase
    /// itself, whatever its goal_count is.
    /// </summary>
    public int Step { get; init; }
    public bool IsPurchased { get; init; }
    public Action? OnRewardButton { get; init; }
}

/// <summary>A step of a box, which is locked, ready to claim, or already claimed.</summary>
public sealed class PackageShopQuestScrollItem : JOVScrollItem<PackageShopQuestScrollItemData>
{
    public JOVText QuestText = null!, QuestGoalText = null!;
    public JOVButton ReceiveButton = null!;
    public ItemStrip Rewards = null!;
    public SceneObject FocusObject = null!, CompleteObject = null!, NormalObject = null!;

    /// <summary>
    /// Reads Data at the press, not at the subscription, so the action belongs to the row shown at
    /// that moment.
    /// </summary>
    public override void Init() => ReceiveButton.Clicked += () => Data.OnRewardButton.SafeInvoke();

    protected override void Show(PackageShopQuestScrollItemData row)
    {
        var step = row.Box.reward_info[row.Step];
        // max_count decides, while current_count only feeds the progress text. With goal_count 7,
        // max_count 7 and current_count 2, the step is reached. Without the purchase, no step is,
        // not even one with a goal of 0.
        var isReached = row.IsPurchased && row.Box.max_count >= step.goal_count;
        NormalObject.ActiveSelf = !isReached;
        FocusObject.ActiveSelf = isReached && !step.is_received;
        CompleteObject.ActiveSelf = isReached && step.is_received;
        QuestText.Text = row.Step == 0 || step.goal_count < 1 ? I18N.Get("PACKAGE:MSG_BUY_THEN_GAIN") : I18N.Format(row.Box.package_type switch
        {
            PackageQuestType.PQT_ATTEND_CUMULATIVE => "PACKAGE:MSG_ACCRUE_ACCESS_COMPENSATION",
            PackageQuestType.PQT_ATTEND_CONSECUTIVE => "PACKAGE:MSG_CHAIN_ACCESS_COMPENSATION",
            PackageQuestType.PQT_LEVEL => "PACKAGE:MSG_LEV_UP_COMPENSATION",
            _ => "PACKAGE:MSG_BUY_THEN_GAIN",
        }, step.goal_count);
        QuestGoalText.Text = isReached ? $"<color=#d5ff2f>{I18N.Get("COMMON:WORD_COMPLETE")}</color>" : step.goal_count < 1 ? ""
            : $"<color=#93c3e7>(<color=#d5ff2f>{row.Box.current_count}</color>/{step.goal_count})</color>";
        // The text is empty for an unreached step whose goal is below 1, so the parent is hidden
        // with it.
        QuestGoalText.Object.Parent!.ActiveSelf = QuestGoalText.Text != "";
        Rewards.Show(step.reward_items.ConvertAll(item => new ItemCount(item.item_id, item.amount)));
    }
}
