using Kiv.Engine.Ui;
using Kiv.Simulation.Players;

namespace Kiv.Client.Match;

/// <summary>
/// A text in a corner of the screen for developers: frames per second, memory, processor load and the values of one player. A click restarts
/// the average, a double click hides or shows the text.
/// </summary>
public sealed class StatsOverlay : Component, IUpdate, IPointerDown
{
    private const double DoubleClick = 0.2;

    private Label _label = null!;
    private Player? _player;
    private (int Frames, float Seconds, float Longest) _second;
    private (int Frames, float Seconds) _all;
    private TimeSpan _busy = Environment.CpuUsage.TotalTime;
    private double _lastClick;
    private bool _isHidden;

    public static StatsOverlay Create(Player? player)
    {
        var canvas = KivUIs.Instance.UICamera.Object.Children[0];
        var top = UiTemplates.Current.CreateFromText(
            "box fill\n  text #Stats at=top-left+8,60 300x120 wrapped white size=14 outline=2 outlinecolor=#000000 hit=true", canvas);
        var overlay = top.FindName("Stats")!.Add<StatsOverlay>();
        (overlay._label, overlay._player) = (overlay.Object.Get<Label>()!, player);
        return overlay;
    }

    public void OnPointerDown(PointerEvent pointer)
    {
        var now = Host.Clock.UnscaledTime;
        _isHidden ^= now - _lastClick < DoubleClick;
        (_lastClick, _all) = (now, default);
        if (_isHidden)
            _label.Text = "";
    }

    public void Update()
    {
        var frame = Host.Clock.UnscaledDelta;
        _second = (_second.Frames + 1, _second.Seconds + frame, MathF.Max(_second.Longest, frame));
        if (_second.Seconds < 1)
            return;
        _all = (_all.Frames + _second.Frames, _all.Seconds + _second.Seconds);
        if (!_isHidden)
            _label.Text = Describe();
        _second = default;
    }

    private string Describe()
    {
        var (before, now) = (_busy, _busy = Environment.CpuUsage.TotalTime);
        var text = $"{_second.Frames / _second.Seconds:0} frames a second, slowest {1 / _second.Longest:0}, average {_all.Frames / _all.Seconds:0}"
            + $"\n{Environment.WorkingSet / 1_000_000} MB, {(now - before).TotalSeconds / _second.Seconds:P0} of a processor core";
        return _player is not { } player ? text : text
            + $"\nBubble: {player.BubbleStatLevel} / {player.MaxBubbleLevel}\nPower: {player.PowerStatLevel} / {player.MaxPowerLevel}"
            + $"\nSpeed: {player.SpeedStatLevel} / {player.MaxSpeedLevel}";
    }
}
