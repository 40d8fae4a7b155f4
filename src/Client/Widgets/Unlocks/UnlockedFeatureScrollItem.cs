/*
 * Carries one unlockable feature from the table to a list row. Of turns a table entry into row
 * data, with its texts looked up and its sprite loaded; the row widget wires its buttons in Init,
 * and Show fills in the data. Skills are treated apart: their icon and tooltip come from the id,
 * while other content uses the loaded sprite and texts.
 */
using Kiv.Engine.Drawing;
using static Kiv.Tables.Economy.ContentsUnlockTable;

namespace Kiv.Client.Widgets;

public sealed class UnlockedFeatureScrollItemData : JOVScrollItemData
{
    public EContentType CategoryType { get; init; }
    public int DataId { get; init; }
    /// <summary>
    /// A tuple compares by value, so two data objects for the same category and id have equal
    /// subjects.
    /// </summary>
    public override object? Subject => (CategoryType, DataId);
    public int Layer { get; init; }
    public int VisualPriority { get; init; }
    public Sprite? MainSprite { get; init; }
    public string Name { get; init; } = "";
    public string Description { get; init; } = "";

    /// <summary>Opens the unlocked content. If null, the row has no button for this.</summary>
    public Action? QuickLink { get; set; }

    /// <summary>
    /// QuickLink stays null here, so Show hides the button unless a caller sets it.
    /// </summary>
    public static UnlockedFeatureScrollItemData Of(ContentsUnlockData content) => new()
    {
        CategoryType = (EContentType)content.Category,
        DataId = content.DataId,
        Layer = content.UnlockIconLayer,
        VisualPriority = content.VisualizationPriority,
        MainSprite = JOVResources.Load<Sprite>(content.Spritepath),
        Name = I18N.Get(content.Name),
        Description = I18N.Get(content.ContentsDescrption),
    };
}

public sealed class UnlockedFeatureScrollItem : JOVScrollItem<UnlockedFeatureScrollItemData>
{
    public JOVGameControlHolder HolderIcon = null!;
    /// <summary>
    /// These parts may be null and each use checks for that; HolderIcon is used unchecked, so it
    /// must be set before Show runs.
    /// </summary>
    public JOVText? NameLabel, DescriptionLabel;
    public JOVButton? QuickLinkButton;
    public JOVButtonEx? TooltipButton;

    public override void Init()
    {
        // Data is read at the click, not here, so the handler follows whichever row data is
        // current then.
        QuickLinkButton?.Clicked += () => Data.QuickLink.SafeInvoke();
        TooltipButton?.OnPointerHoldHandler = OpenTooltip;
        TooltipButton?.OnPointerReleaseHandler = SharedTooltip.CloseTooltip;
    }

    protected override void Show(UnlockedFeatureScrollItemData data)
    {
        HolderIcon.ClearedIcon().SetContent(data.CategoryType, data.DataId, data.MainSprite);
        NameLabel?.Text = data.Name;
        DescriptionLabel?.Text = data.Description;
        QuickLinkButton?.Object.ActiveSelf = data.QuickLink != null;
    }

    private void OpenTooltip()
    {
        if (Data.CategoryType == EContentType.kSkill)
            SharedTooltip.OpenGameItemTooltip(Data.DataId, canShowLockedReason: false);
        else
            SharedTooltip.OpenUnlockedContentsTooltip(Data.MainSprite, Data.Name, Data.Description);
    }
}

public static class ContentIconExtension
{
    /// <summary>Shows a skill with its usual icon, and any other content with the given picture.</summary>
    public static bool SetContent(this ProxyData_GameControl_CommonItem icon, EContentType type, int id, Sprite? sprite) =>
        type == EContentType.kSkill ? icon.SetGameItem(id, canShowLockedReason: false) : icon.SetUnlockContentsItem(sprite);
}
