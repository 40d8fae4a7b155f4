using System.Numerics;
using Kiv.Engine.Drawing;
using Kiv.Engine.Templates;
using Kiv.Engine.Text;
using Kiv.Engine.Ui;

namespace Kiv.Client.Ui;

/// <summary>
/// The body of a control. It has a picture for each state, and its content moves up and down with the state. The state's name ends the
/// picture's name. If a picture is missing, the normal one stays.
/// </summary>
[TemplateKind("look")]
public sealed class ControlLook : Component, IControlLook, IHasParts, ILayoutSource, IUpdate
{
    private const string Folder = "ui/kit/";
    private const float PressTime = 0.05f;
    private const float ReturnTime = 0.14f;
    private const float DisabledAlpha = 0.4f;

    private static readonly Color DisabledInk = Color.Parse("#666B90");
    private readonly List<(Label Label, Color Color, TextStyle Style)> _faded = [];
    private readonly List<(Image Image, Color Color)> _fadedImages = [];
    private StatePictures? _pictures;
    private SceneObject? _content;
    private SceneObject? _tick;
    private Image? _body;
    private ControlState _state;
    private float _shift;
    private float _targetShift;
    private float _speed;

    /// <summary>The name of the picture. By default it consists of <see cref="Tone"/> and <see cref="Cut"/>.</summary>
    [Authored("look")]
    public string Look { get; set; } = "";

    /// <summary>The colour family, which shows what the control is for: sun, foam, leaf or coral.</summary>
    [Authored]
    public string Tone
    {
        get;
        set
        {
            field = value;
            if (_pictures == null)
                return;
            _pictures = null;
            ShowBody(_state);
        }
    } = "foam";

    /// <summary>The size of the corners: play, l, m or s. It also selects the matching focus ring.</summary>
    [Authored]
    public string Cut { get; set; } = "m";

    /// <summary>The height of the edge below the control's face.</summary>
    [Authored]
    public float Lip { get; set; }

    /// <summary>Whether the control stays pressed down while it is selected.</summary>
    [Authored("sinks")]
    public bool SinksWhenChosen { get; set; } = true;

    /// <summary>Whether a tick in the corner marks the selected control.</summary>
    [Authored("ticks")]
    public bool HasTick { get; set; }

    /// <summary>Arranges the control's content as a <c>row</c> or a <c>column</c>.</summary>
    [Authored("lay")]
    public string Lay { get; set; } = "";

    [Authored("gap")]
    public float Gap { get; set; } = 6;

    [Authored("padding")]
    public Padding Padding { get; set; }

    public SceneObject Content => _content ??= MakeContent();

    public void MakeParts()
    {
        _body = Object.Get<Image>();
        if (_body == null)
        {
            _body = new Image();
            Object.Add(_body);
        }
        _body.IsHit = true;
        _ = Content;
        ShowBody(ControlState.Normal);
    }

    /// <summary>Returns the width of the content. The height isn't measured.</summary>
    public LayoutSize Measure(int axis)
    {
        if (axis == 1)
            return default;
        var width = 0f;
        if (Lay.Length > 0)
            width = UiLayout.Measure(Content.Get<UiRect>()!, axis).Preferred;
        else
            foreach (var child in Content.Children)
                if (child.ActiveSelf && child.Get<Label>() != null)
                    width = Math.Max(width, UiLayout.Measure(child.Get<UiRect>()!, axis).Preferred);
        return new LayoutSize(0, width + Padding.Total(axis), 0);
    }

    public void ShowState(ControlState state, bool instant)
    {
        var wasDisabled = _state == ControlState.Disabled;
        _state = state;
        ShowBody(state);
        if (HasTick)
            ShowTick(state == ControlState.Selected);
        if (wasDisabled != (state == ControlState.Disabled))
            ShowDisabled(!wasDisabled);
        // Moves the control's face up or down. Its lower edge stays in place.
        _targetShift = Lip == 0 ? 0 : state switch
        {
            ControlState.Hovered => 2,
            ControlState.Pressed => 1 - Lip,
            ControlState.Disabled => 2 - Lip,
            ControlState.Selected when SinksWhenChosen => 2 - Lip,
            _ => 0,
        };
        _speed = Math.Abs(_targetShift - _shift) / (state == ControlState.Pressed ? PressTime : ReturnTime);
        if (instant)
            Shift(_targetShift);
    }

    public void Update()
    {
        if (_shift == _targetShift)
            return;
        var step = _speed * Host.Clock.UnscaledDelta;
        Shift(Math.Abs(_targetShift - _shift) <= step ? _targetShift : _shift + Math.Sign(_targetShift - _shift) * step);
    }

    private void Shift(float shift)
    {
        _shift = shift;
        Content.Get<UiRect>()!.SetOffsets(new Vector2(Padding.Left, Lip + Padding.Bottom + shift), new Vector2(-Padding.Right, shift - Padding.Top));
    }

    private void ShowBody(ControlState state)
    {
        _pictures ??= new StatePictures(Host, Folder + (Look.Length > 0 ? Look : $"button_{Tone}_{Cut}"));
        _body!.Sprite = _pictures[state];
    }

    /// <summary>Makes the content of a disabled control pale, and removes the outlines of its letters.</summary>
    private void ShowDisabled(bool isDisabled)
    {
        if (!isDisabled)
        {
            // Keeps colours that the screen has changed in the meantime.
            foreach (var (label, color, style) in _faded)
            {
                if (label.Color == DisabledInk)
                    label.Color = color;
                label.Style = label.Style with { Outline = style.Outline, ShadowColor = style.ShadowColor, LowerColor = style.LowerColor };
            }
            foreach (var (image, color) in _fadedImages)
                if (image.Color == Pale(color))
                    image.Color = color;
            _faded.Clear();
            _fadedImages.Clear();
            return;
        }
        foreach (var label in Content.FindAll<Label>(includeInactive: true))
        {
            _faded.Add((label, label.Color, label.Style));
            (label.Color, label.Style) = (DisabledInk, label.Style with { Outline = 0, ShadowColor = Color.Clear, LowerColor = null });
        }
        foreach (var image in Content.FindAll<Image>(includeInactive: true))
        {
            _fadedImages.Add((image, image.Color));
            image.Color = Pale(image.Color);
        }
    }

    private static Color Pale(Color color) => color with { A = color.A * DisabledAlpha };

    private void ShowTick(bool isChosen)
    {
        if (_tick == null && isChosen)
        {
            _tick = UiRect.Create("Tick", Object).At(Vector2.One, new Vector2(7, 7), new Vector2(25)).Object;
            _tick.Add(new Image { Sprite = Host.Resources.Load<Sprite>(Folder + "tick") });
        }
        _tick?.ActiveSelf = isChosen;
    }

    private SceneObject MakeContent()
    {
        var content = UiRect.Create("Content", Object);
        content.Fill();
        _content = content.Object;
        Shift(0);
        if (Lay.Length > 0)
        {
            var stack = new StackLayout { IsColumn = Lay == "column", Gap = Gap, Align = LayoutAlign.Center };
            content.Object.Add(stack);
        }
        return content.Object;
    }
}
