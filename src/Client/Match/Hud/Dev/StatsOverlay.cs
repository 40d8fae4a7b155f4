using Kiv.Engine.Ui;

namespace Kiv.Client.Match;

/// <summary>A text in an upper corner of the screen for developers. A double click hides or shows it.</summary>
public abstract class StatsOverlay : Component, IUpdate, IPointerDown
{
    private const double DoubleClick = 0.2;

    private Label _label = null!;
    private double _lastClick;
    private bool _isHidden;

    /// <param name="look">The place, size and colour of the text, as in a template.</param>
    protected static T Create<T>(string look) where T : StatsOverlay, new()
    {
        var canvas = KivUIs.Instance.UICamera.Object.Children[0];
        var box = UiTemplates.Current.CreateFromText($"box fill\n  text #Stats {look} size=25 hit=true", canvas);
        KivUIs.Instance.AttachObjectToSlot(UISlotType.kDebugUI, box);
        var text = box.FindName("Stats")!;
        var overlay = text.Add<T>();
        overlay._label = text.Get<Label>()!;
        return overlay;
    }

    public void OnPointerDown(PointerEvent pointer)
    {
        var now = Host.Clock.UnscaledTime;
        if (now - _lastClick < DoubleClick)
            _isHidden = !_isHidden;
        else
            Restart();
        _lastClick = now;
    }

    public void Update() => _label.Text = _isHidden ? "" : Describe();

    /// <summary>Called for a single click.</summary>
    protected virtual void Restart() { }

    /// <summary>Called once a frame while the text is shown.</summary>
    protected abstract string Describe();
}
