/*
 * Holds the data of the two lists in the training menu and the scroll items that draw them. The
 * menu creates the data objects with their click actions; an item copies them into its widgets in
 * Show and hands clicks back through the action. Progress, locks and rewards of a training are
 * looked up at each read, but the selection and the category counts are fixed at creation, so the
 * menu has to refill the lists when they change.
 */
using Kiv.Client.Lobby;
using Kiv.Client.Widgets;
using Kiv.Engine.Drawing;
using Kiv.Tables.Economy;
using Kiv.Tables.Menus;
using static Kiv.Tables.Economy.ContentsUnlockTable;

namespace Kiv.Client.Growth;

/// <summary>A row for a training, with the player's progress. The row's id is the training's id.</summary>
public sealed class TrainingEntryScrollItemData : JOVScrollItemData
{
    public TrainingEntryScrollItemData(TrainingMenuTable.TrainingMenuData row) => (Row, ContentsItemId) = (row, row.ID);

    public TrainingMenuTable.TrainingMenuData Row { get; }
    public bool IsSelected { get; init; }
    public Action? OnClickAction { get; init; }

    public bool IsCleared => StageImplTrainingMenu.IsCleared(Row);
    /// <summary>
    /// Locks are kept under the training's ID, unlike progress and rewards, which go by TutorialID.
    /// </summary>
    public bool IsLocked => !ContentsUnlockTable.GetDefault().IsUnlock(EContentType.kTraining, Row.ID);
    /// <summary>
    /// Empty if the table has no condition for this training.
    /// </summary>
    public string LockText => ContentsUnlockTable.GetDefault().GetContentsUnlock(EContentType.kTraining, Row.ID)?.GetLockConditionText() ?? "";
    public Sprite? Icon => UIResourceWrapper.Load<Sprite>(Row.IconPath);
    /// <summary>
    /// A training without a row in the tutorial table counts as having a reward of 0, which makes
    /// HasReward false.
    /// </summary>
    public int RewardAmount => TutorialTable.GetTableRow(Row.TutorialID)?.RewardAmount ?? 0;
    public Sprite? RewardIcon => UIResourceWrapper.LoadItemSprite(TutorialTable.GetTableRow(Row.TutorialID)?.RewardItemID ?? 0);
    /// <summary>
    /// A reward of 50 shows until the training is cleared; the amount itself stays 50 after that.
    /// </summary>
    public bool HasReward => !IsCleared && RewardAmount > 0;
}

public sealed class TrainingEntryScrollItem : JOVScrollItem<TrainingEntryScrollItemData>
{
    public JOVButton Button = null!;
    public JOVImage IconType1 = null!, IconType2 = null!, RewardIcon = null!;
    public JOVText NameLabel = null!, LockedMessageLabel = null!, RewardAmountLabel = null!;
    public SceneObject IconType1Object = null!, IconType2Object = null!, LockedObject = null!, ClearedObject = null!, RewardObjectGroup = null!,
        Selected = null!;

    /// <summary>
    /// Subscribed once, but Data is read at the click, so the action belongs to the data that the
    /// item holds then.
    /// </summary>
    public override void Init() => Button.Clicked += () => Data.OnClickAction.SafeInvoke();

    protected override void Show(TrainingEntryScrollItemData data)
    {
        NameLabel.Text = I18N.Get(data.Row.NameKey);
        Selected.ActiveSelf = Button.IsChosen = data.IsSelected;
        ClearedObject.ActiveSelf = data.IsCleared;
        // The message sits on its own object, so it is switched together with the lock.
        LockedObject.ActiveSelf = LockedMessageLabel.Object.ActiveSelf = data.IsLocked;
        LockedMessageLabel.Text = data.LockText;
        RewardObjectGroup.ActiveSelf = data.HasReward;
        RewardIcon.Sprite = data.RewardIcon;
        RewardAmountLabel.Text = $"{data.RewardAmount}";
        IconType1Object.ActiveSelf = data.Row.IconVisualType == 1;
        IconType2Object.ActiveSelf = data.Row.IconVisualType == 2;
        // Both get the sprite, as only the one switched on above can be seen.
        IconType1.Sprite = IconType2.Sprite = data.Icon;
    }
}

/// <summary>
/// Counts taken when the menu builds its list; they don't follow later progress by themselves.
/// </summary>
public sealed class TrainingCategoryScrollItemData : JOVScrollItemData
{
    public string CategoryName { get; init; } = "";
    public int TrainingCount { get; init; }
    public int ClearedTrainingCount { get; init; }
    public bool IsSelected { get; init; }
    public Action? OnSelected { get; init; }
}

public sealed class TrainingCategoryScrollItem : JOVScrollItem<TrainingCategoryScrollItemData>
{
    public JOVButton Button = null!;
    public JOVText NameLabel = null!, ProgressLabel = null!;

    public override void Init() => Button.Clicked += () => Data.OnSelected.SafeInvoke();

    protected override void Show(TrainingCategoryScrollItemData data)
    {
        Button.IsChosen = data.IsSelected;
        NameLabel.Text = data.CategoryName;
        // Cleared first, then all: 3 of 8 reads "3/8".
        ProgressLabel.Text = $"{data.ClearedTrainingCount}/{data.TrainingCount}";
    }
}
