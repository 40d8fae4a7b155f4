using System.Numerics;
using Kiv.Simulation.Bots;
using Command = Kiv.Client.Ui.ProxyData.JOVRectTransformField.ERectTransformCommand;
using EValue = Kiv.Client.Match.ProxyData_PadEditor.EValue;

namespace Kiv.Client.Match;

/// <summary>
/// A tool for developers that changes the stick on the screen during a match and switches the computer players on or off. The changes are
/// not saved.
/// </summary>
public sealed class GamePadEditor : IDisposable
{
    private const float RrValue = 1;

    private readonly Host _host;
    private readonly GamePadView _pad;
    private readonly ProxyData_PadEditor _model;
    private bool _toggleAI;

    public GamePadEditor(Host host, GamePadView pad)
    {
        (_host, _pad) = (host, pad);
        _model = KivUIs.Instance.Open<ProxyData_PadEditor>(UISlotType.kDebugUI);
        _model.PadSetting.Value = () => _model.ShowSettingUI.Value = !_model.ShowSettingUI;
        _model.ToggleGuide.Value = () => _model.ShowGuideUI.Value = !_model.ShowGuideUI;
        _model.ApplyDefault.Value = () => Apply(StickDescription.Default);
        _model.ToggleAI.Value = () => SetAIActive(!_toggleAI);
        _model.ShowGuideUI.Value = true;
        foreach (var value in Enum.GetValues<EValue>())
            _model.Rows[(int)value].Slider.OnChangeNotify = to => Apply(Change(Stick.Desc, value, to));
        Stick.TakesMouse = true;
        Apply(Stick.Desc);
        SetAIActive(false);
        host.Screen.Resized += DrawGuides;
    }

    private PadJoystick Stick => _pad.PadController.Joystick;

    public void SetAIActive(bool isActive)
    {
        _toggleAI = isActive;
        _model.AILabel.Value = I18N.Get(isActive ? "PAD_EDITOR:WORD_AI_OFF" : "PAD_EDITOR:WORD_AI_ON");
        foreach (var bot in _pad.Input.Core.AIViews.OfType<AIView>())
            bot.IsActive = isActive;
    }

    public void Dispose()
    {
        _host.Screen.Resized -= DrawGuides;
        KivUIs.Instance.UnloadUI(UISlotType.kDebugUI);
    }

    /// <summary>Ignores a value that would make one circle of the stick larger than the next one.</summary>
    private static StickDescription Change(StickDescription stick, EValue value, float to) => value switch
    {
        EValue.kCenterX => stick with { AnchorPoint = stick.AnchorPoint with { X = to } },
        EValue.kCenterY => stick with { AnchorPoint = stick.AnchorPoint with { Y = to } },
        EValue.kCr => stick with { Cr = to },
        EValue.kGr when to < stick.Br => stick with { Gr = to },
        EValue.kBr when to > stick.Gr && to < RrValue => stick with { Br = to },
        EValue.kScale => stick with { Scale = to },
        _ => stick,
    };

    private void Apply(StickDescription stick)
    {
        Stick.Desc = stick;
        Stick.Release();
        float[] values = [stick.AnchorPoint.X, stick.AnchorPoint.Y, stick.Cr, stick.Gr, stick.Br, stick.Scale];
        foreach (var (row, value) in _model.Rows.Zip(values))
            (row.Slider.Value, row.Text.Value) = (value, value.ToString("0.00", I18N.Culture));
        DrawGuides();
    }

    private void DrawGuides()
    {
        foreach (var (circle, radius) in _model.Guides.Zip([Stick.Free, Stick.Roam, Stick.Reach]))
        {
            circle.SetValue(Command.kSizeDelta, new Vector2(2 * radius / _host.Screen.CanvasScale));
            circle.SetValue(Command.kAnchorPosition, InputHelper.ToCanvas(Stick.Anchor));
        }
    }
}

public sealed class ProxyData_PadEditor : ProxyData
{
    public readonly ButtonField PadSetting = new();
    public readonly ButtonField ToggleGuide = new();
    public readonly ButtonField ApplyDefault = new();
    public readonly ButtonField ToggleAI = new();
    public readonly StringField AILabel = new();
    public readonly BoolField ShowSettingUI = new();
    public readonly BoolField ShowGuideUI = new();

    [FieldCapacity(3)]
    public readonly JOVRectTransformField[] Guides = Populate<JOVRectTransformField>(3);

    [FieldIndexer(typeof(EValue))]
    public readonly Row[] Rows = Populate<Row, EValue>();

    public enum EValue { kCenterX, kCenterY, kCr, kGr, kBr, kScale }

    public sealed class Row
    {
        public readonly SliderField Slider = new();
        public readonly StringField Text = new();
    }
}
