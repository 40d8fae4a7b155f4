using Kiv.Engine.Drawing;

namespace Kiv.Client.Widgets;

public sealed class EmojiListScrollItemData : JOVScrollItemData
{
    public Sprite? EmojiSprite { get; set; }
    public Action? OnClick { get; set; }
}

public sealed class EmojiListScrollItem : JOVScrollItem<EmojiListScrollItemData>
{
    public JOVImage Picture = null!;
    public JOVButton Button = null!;

    public override void Init() => Button.Clicked += () => Data.OnClick?.Invoke();

    protected override void Show(EmojiListScrollItemData data) => Picture.Sprite = data.EmojiSprite;
}

public sealed class MacroListScrollItemData : JOVScrollItemData
{
    /// <summary>The text of the line. Emoji are written as codes, such as %12.</summary>
    public string ChatText { get; set; } = "";

    /// <summary>Whether emoji codes are shown as text instead of pictures.</summary>
    public bool ShowsCodes { get; init; }
    public Action? OnClick { get; set; }
}

public sealed class MacroListScrollItem : JOVScrollItem<MacroListScrollItemData>
{
    public JOVButton Button = null!;
    public JOVEmojiText Line = null!;

    public override void Init()
    {
        Button.Clicked += () => Data.OnClick?.Invoke();
        Line.Rect.SizeChanged += () => Show(Data);
    }

    protected override void Show(MacroListScrollItemData? data)
    {
        Line.Text = data?.ShowsCodes == true ? TypedText.Plain(data.ChatText) : TypedText.WithEmoji(data?.ChatText ?? "");
        Line.TrimTextByComponentWidth(I18N.Get("CHATTING:ELLIPSIS"));
    }
}

/// <summary>
/// One entry of a list from which the player selects one. Its value is the <c>ContentsItemId</c>. The owner of the list deselects the other
/// entries.
/// </summary>
public sealed class SimpleFilterScrollItemData : JOVScrollItemData
{
    public string NameText { get; set; } = "";
    public bool Selected { get; set; }
    public Action<JOVScrollItemData>? OnSelected { get; set; }
}

public sealed class SimpleFilterScrollItem : JOVScrollItem<SimpleFilterScrollItemData>
{
    public JOVButton SelectButton = null!;
    public JOVText NameText = null!;
    public SceneObject Tick = null!;

    public override void Init() => SelectButton.Clicked += () =>
    {
        if (Data.Selected)
            return;
        Data.Selected = true;
        Data.OnSelected?.Invoke(Data);
    };

    protected override void Show(SimpleFilterScrollItemData data)
    {
        NameText.Text = data.NameText;
        SelectButton.IsChosen = Tick.ActiveSelf = data.Selected;
    }
}
