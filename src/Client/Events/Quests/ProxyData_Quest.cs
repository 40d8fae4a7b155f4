/*
 * Holds the fields that the quest window binds to: the list of quests, the point totals with their
 * slider, and the rewards for points. It has no logic of its own, so the code that opens the
 * window fills the values and sets the button actions. Rewards and tooltips lie in parallel arrays
 * that share an index enum, so a tooltip belongs to the reward in the same slot.
 */
namespace Kiv.Client.Events;

/// <summary>A window of quests, with rewards for the points that the player has collected in a day and in a week.</summary>
public sealed class ProxyData_Quest : ProxyData
{
    public readonly ItemDataListField QuestScrollData = new();
    public readonly ButtonField BtnQuestInfo = new(), BtnCloseWindow = new();
    public readonly BoolField ActiveBtnQuestInfo = new();
    public readonly StringField TextWeelypoint = new(), TextDailyPoint = new();
    public readonly SliderField SilderDailyActivePoint = new();

    [FieldIndexer(typeof(EWeeklyPointRewardIndex))]
    public readonly PointRewardSet[] WeeklyPointRewardSets = Populate<PointRewardSet, EWeeklyPointRewardIndex>();

    [FieldIndexer(typeof(EDailyPointRewardIndex))]
    public readonly PointRewardSet[] DailyPointRewardSets = Populate<PointRewardSet, EDailyPointRewardIndex>();

    [FieldIndexer(typeof(EDailyPointRewardIndex))]
    public readonly TooltipSet[] DailyPointRewardTooltip = Populate<TooltipSet, EDailyPointRewardIndex>();

    [FieldIndexer(typeof(EWeeklyPointRewardIndex))]
    public readonly TooltipSet[] WeeklyPointRewardTooltip = Populate<TooltipSet, EWeeklyPointRewardIndex>();

    /// <summary>
    /// Indexes both the weekly rewards and their tooltips, so a change of the slots affects the two
    /// arrays together.
    /// </summary>
    public enum EWeeklyPointRewardIndex { kSlot1, kSlot2 }

    public enum EDailyPointRewardIndex { kSlot1, kSlot2, kSlot3, kSlot4 }

    public enum ETooltipRewardSlot { kSlot1, kSlot2, kSlot3 }

    public sealed class PointRewardSet
    {
        /// <summary>
        /// Three separate flags, and nothing here ties them together, so a change of state has to
        /// set each of them.
        /// </summary>
        public readonly BoolField ActiveEnabledButton = new(), ActiveDisabledButton = new(), ActiveCompleteGroup = new();
        public readonly ButtonField EnabledButton = new(), DisabledButton = new();
        public readonly StringField Label = new();
    }

    public sealed class TooltipSet
    {
        public readonly BoolField Activation = new();

        [FieldIndexer(typeof(ETooltipRewardSlot))]
        public readonly TooltipRewardSet[] RewardLayouts = Populate<TooltipRewardSet, ETooltipRewardSlot>();
    }

    public sealed class TooltipRewardSet
    {
        public readonly BoolField Activation = new();
        public readonly StringField RewardNameLabel = new(), RewardQuantityLabel = new();
        public readonly SpriteField RewardSprite = new();
    }
}
