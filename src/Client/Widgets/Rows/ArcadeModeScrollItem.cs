/*
 * Draws one game mode as a list row, from a record that the owner of the list fills. Show copies
 * the record to the widgets, and a click hands the mode's id back through the record's
 * ClickAction.
 */
using Kiv.Engine.Drawing;

namespace Kiv.Client.Widgets;

public sealed class ArcadeModeScrollItemData : JOVScrollItemData
{
    public int ModeID { get; init; }

    /// <summary>Called when the player clicks the row. If null, the row can't be clicked.</summary>
    public Action<int>? ClickAction { get; init; }
    public string Name { get; init; } = "";
    public Sprite? ModeSprite { get; init; }
    public string PeriodMessage { get; init; } = "";
    public bool EnableTag { get; init; }
    public Color TagColor { get; init; } = Color.White;
    public string TagText { get; init; } = "";

    /// <summary>Whether the player's level is too low for this mode.</summary>
    public bool IsLock { get; init; }
    public bool IsOpen { get; init; }
    public int UnlockValue { get; init; }
}

public sealed class ArcadeModeScrollItem : JOVScrollItem<ArcadeModeScrollItemData>
{
    public JOVButton MainButton = null!;
    public JOVImage ModeImage = null!, TagImage = null!;
    public JOVText NameLabel = null!, PeriodLabel = null!, TagLabel = null!, UnlockValueLabel = null!;
    public SceneObject ContentLock = null!;

    /// <summary>
    /// Subscribed in Init and not in Show, so that handlers don't pile up. Data is read at the
    /// click, which therefore reports the record shown at that time.
    /// </summary>
    public override void Init() => MainButton.Clicked += () => Data.ClickAction?.Invoke(Data.ModeID);

    protected override void Show(ArcadeModeScrollItemData mode)
    {
        MainButton.SetEnable(mode.ClickAction != null);
        NameLabel.Text = mode.Name;
        ModeImage.Sprite = mode.ModeSprite;
        PeriodLabel.Text = mode.PeriodMessage;
        TagImage.Object.ActiveSelf = mode.EnableTag;
        TagImage.Color = mode.TagColor;
        TagLabel.Text = mode.TagText;
        // Two conditions share this overlay, but only the level lock explains itself: a mode with
        // IsLock false and IsOpen false is covered and has an empty unlock text.
        ContentLock.ActiveSelf = mode.IsLock || !mode.IsOpen;
        UnlockValueLabel.Text = mode.IsLock ? I18N.Format("SHOP:WORD_LIMIT_LEVEL_{0}", mode.UnlockValue) : "";
    }
}
