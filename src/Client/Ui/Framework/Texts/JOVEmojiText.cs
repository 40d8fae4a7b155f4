using System.Globalization;
using System.Numerics;
using System.Text;
using System.Text.RegularExpressions;
using Kiv.Engine.Templates;
using Kiv.Engine.Text;
using Kiv.Engine.Ui;

namespace Kiv.Client.Ui;

/// <summary>
/// A text with small pictures, written as <c>&lt;quad name=ID /&gt;</c>, and links, written as <c>&lt;a href=NAME&gt;text&lt;/a&gt;</c>.
/// </summary>
[TemplateKind("emoji")]
public sealed partial class JOVEmojiText : JOVText, IPointerClick
{
    private readonly List<(int Start, int End, string Name)> _links = [];
    private string _source = "";

    [Authored("link")]
    public string HyperlinkColor { get; set; } = "blue";

    /// <summary>The height of pictures, as a factor of the letters' size.</summary>
    [Authored]
    public float ImageScalingFactor { get => PictureScale; set => PictureScale = value; }

    /// <summary>How much lower pictures stand.</summary>
    [Authored]
    public float ImageBaseline { get => PictureBaseline; set => PictureBaseline = value; }

    /// <summary>Raised with the link's name when the player clicks a link.</summary>
    public event Action<string>? OnHrefClick;

    public override string Text
    {
        get => _source;
        set
        {
            _source = value ?? "";
            base.Text = ReplaceLinks(_source);
        }
    }

    /// <summary>Converts emoticon codes from chat messages, such as %12, to pictures.</summary>
    public static string FromCodes(string text) => Codes().Replace(text, "<quad name=$1 />");

    public void OnPointerClick(PointerEvent pointer)
    {
        var layout = GetLayout();
        var character = layout.CharacterAt(Rect.ToLocal(pointer.Position) - layout.PlaceIn(Rect.Rect));
        foreach (var (start, end, name) in _links)
            if (character >= start && character < end)
                OnHrefClick.SafeInvoke(name);
    }

    /// <summary>
    /// Shortens the text to the width of the component and adds an ellipsis. A picture is either kept or removed as a whole.
    /// </summary>
    /// <returns>The number of characters that were kept, or 0 if the text wasn't shortened.</returns>
    public int TrimTextByComponentWidth(string ellipsis)
    {
        var measure = new TextLayout { Style = Style, Pictures = Pictures, PictureScale = PictureScale };
        var text = Text;
        measure.Text = text;
        if (measure.Size.X <= Rect.Width)
            return 0;
        var kept = 0;
        for (var next = 0; next < text.Length; kept = next)
        {
            var picture = PictureHere().Match(text, next);
            next += picture.Success ? picture.Length : StringInfo.GetNextTextElementLength(text, next);
            measure.Text = text[..next] + ellipsis;
            if (measure.Size.X > Rect.Width)
                break;
        }
        if (kept > 0)
            Text = text[..kept] + ellipsis;
        return kept;
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        Pictures = JOVEmojiSpriteProvider.Find;
    }

    private string ReplaceLinks(string text)
    {
        _links.Clear();
        if (!text.Contains("<a "))
            return text;
        var output = new StringBuilder();
        var end = 0;
        var plain = new TextLayout();
        foreach (System.Text.RegularExpressions.Match link in Links().Matches(text))
        {
            output.Append(text, end, link.Index - end);
            plain.Text = output.ToString();
            var start = plain.PlainText.Length;
            output.Append($"<color={HyperlinkColor}>{link.Groups[2].Value}</color>");
            plain.Text = output.ToString();
            _links.Add((start, plain.PlainText.Length, link.Groups[1].Value));
            end = link.Index + link.Length;
        }
        return output.Append(text, end, text.Length - end).ToString();
    }

    [GeneratedRegex(@"%(1000|\d{1,2})")]
    private static partial Regex Codes();

    [GeneratedRegex(@"\G(<quad name=.+? />|%(1000|\d{1,2}))", RegexOptions.Singleline)]
    private static partial Regex PictureHere();

    [GeneratedRegex(@"<a href=([^>\n\s]+)>(.*?)(</a>)", RegexOptions.Singleline)]
    private static partial Regex Links();
}

/// <summary>A speech bubble that shows a text for three seconds.</summary>
[TemplateKind("bubble")]
public sealed class JOVChatBubbleControl : Component, IJOVControl, IUpdate
{
    public const float CHAT_DURATION = 3;

    private const float TopBarHeight = 62;

    private JOVEmojiText? _emojiText;
    private float _shownFor;

    [FieldPath(typeof(ProxyData.ChatBubbleField)), Authored("field")]
    public string ProxyFieldName = "";

    public void Init()
    {
        _emojiText = Object.Find<JOVEmojiText>(includeInactive: true);
        if (_emojiText == null)
            return;
        UpdateBindingProxy();
        Hide();
    }

    public bool UpdateBindingProxy()
    {
        if (JOVDefaultControls.GetProxyDataInParent(this) is not { } model)
            return false;
        if (!string.IsNullOrEmpty(ProxyFieldName) && model.Resolve<ProxyData.ChatBubbleField>(ProxyFieldName, this) is { } field)
            field.OnSetTextEvent = OnSetText;
        return true;
    }

    /// <summary>An empty text hides the bubble at once.</summary>
    public void OnSetText(string? text)
    {
        if (_emojiText == null)
            return;
        if (string.IsNullOrEmpty(text))
        {
            Hide();
            return;
        }
        _emojiText.Text = text;
        _shownFor = 0;
        Object.ActiveSelf = true;
        SortingOrders.BringToFront(Object);
        StayInView(Object.Get<UiRect>()!);
    }

    public void Hide() => Object.ActiveSelf = false;

    public void Update()
    {
        _shownFor += Host.Clock.Delta;
        if (_shownFor >= CHAT_DURATION)
            Hide();
    }

    /// <summary>Moves the bubble so that a long text stays inside the view.</summary>
    private void StayInView(UiRect bubble)
    {
        bubble.Shift = Vector2.Zero;
        UiLayout.Rebuild(bubble);
        var min = Vector2.Transform(bubble.Rect.Min, Object.Transform.World);
        var max = Vector2.Transform(bubble.Rect.Max, Object.Transform.World);
        var (scale, half) = ((max.Y - min.Y) / bubble.Height, Host.Screen.CanvasSize / 2);
        var end = half - new Vector2(0, TopBarHeight);
        if (scale > 0)
            bubble.Shift = (Vector2.Max(-half - min, Vector2.Zero) + Vector2.Min(end - max, Vector2.Zero)) / scale;
    }
}
