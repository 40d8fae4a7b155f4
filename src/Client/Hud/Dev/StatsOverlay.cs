/*
 * Measures frame times and writes a summary into a label about once a second. Create builds the
 * label under the first child of the UI camera and hands it over together with the player; Update
 * then collects one value a frame and reports when a second is full.
 */
using Kiv.Client.Ui.Framework.Root;
using Kiv.Client.Ui.Framework.Templates;
using Kiv.Engine.Scene;
using Kiv.Engine.Ui;
using Kiv.Simulation.Players;

namespace Kiv.Client.Hud.Dev;

/// <summary>For developers: frames a second, memory, and the values of one player, in a corner of the screen.</summary>
public sealed class StatsOverlay : Component, IUpdate
{
    private readonly Queue<float> _frames = new();
    private Label _label = null!;
    private Player? _player;
    private float _since;

    /// <summary>
    /// Without a player the lines about levels are left out.
    /// </summary>
    public static StatsOverlay Create(Player? player)
    {
        var canvas = KivUIs.Instance.UICamera.Object.Children[0];
        var top = UiTemplates.Current.CreateFromText("box fill\n  text #Stats at=top-left+8,60 300x120 wrapped white size=14 outline=2 outlinecolor=#000000",
            canvas);
        var overlay = top.Add<StatsOverlay>();
        (overlay._label, overlay._player) = (top.FindName("Stats")!.Get<Label>()!, player);
        return overlay;
    }

    public void Update()
    {
        // Unscaled time, so a changed game speed doesn't distort the numbers.
        _frames.Enqueue(Host.Clock.UnscaledDelta);
        _since += Host.Clock.UnscaledDelta;
        if (_since < 1)
            return;
        _since = 0;
        // Frame times averaging 0.02 with a longest of 0.05 read as 50 frames a second, slowest
        // 20. Passing false reads the memory without waiting for a collection.
        _label.Text = $"{1 / _frames.Average():0} frames a second, slowest {1 / _frames.Max():0}\n{GC.GetTotalMemory(false) / 1_000_000} MB";
        if (_player is { } player)
            _label.Text += $"\nBubble: {player.BubbleStatLevel} / {player.MaxBubbleLevel}\nPower: {player.PowerStatLevel} / {player.MaxPowerLevel}"
                + $"\nSpeed: {player.SpeedStatLevel} / {player.MaxSpeedLevel}";
        // Each report covers only the frames since the last one.
        _frames.Clear();
    }
}
