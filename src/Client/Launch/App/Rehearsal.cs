using System.Diagnostics;
using Kiv.Client.Match;
using Kiv.Simulation.Events;
using Kiv.Simulation.World;

namespace Kiv.Client.Launch;

/// <summary>
/// Plays a short match at full speed, hidden and silent behind the loading screen. Code and shaders are slow when first used, and would
/// otherwise make the player's first match stutter.
/// </summary>
public static class Rehearsal
{
    private const double Step = 0.05;
    private const int MostFrames = 900, AirplaneFrame = 200, AirplaneItem = 3009;

    /// <summary>
    /// The share of the time that is spent on drawing. Not every frame needs to be drawn, because each new thing is visible for many
    /// frames.
    /// </summary>
    private const double DrawingShare = 0.4;

    /// <summary>The longest time that the rehearsal may take. It must end before the splash does.</summary>
    private static readonly TimeSpan Longest = TimeSpan.FromSeconds(2);

    /// <param name="skip">Moves the host's clock forward by a number of seconds.</param>
    public static void Run(Host host, Action<double> skip)
    {
        var (sounds, settings) = (SoundClipController.Instance, DevicePreferences.Instance);
        (sounds.EffectEnabled, sounds.BgmEnabled) = (false, false);
        KivUIs.Instance.LoadUI<ProxyData_Loading>(UISlotType.kInGame_Rehearsal);
        try
        {
            host.RunFrame();
            Play(host, skip);
        }
        finally
        {
            KivUIs.Instance.UnloadUI(UISlotType.kInGame_Rehearsal);
            host.Graphics.IsDrawing = true;
            sounds.EffectEnabled = settings.SoundIsEffectOn;
            sounds.BgmEnabled = settings.SoundIsBgmOn;
        }
    }

    private static void Play(Host host, Action<double> skip)
    {
        var (start, drawing) = (Stopwatch.GetTimestamp(), TimeSpan.Zero);
        using var stage = new LocalMatchStage(host, MatchPlan.Default with { Seed = 7, Duration = 24 });
        for (var frame = 0; frame < MostFrames && !stage.IsResultShown && !host.IsQuitting; frame++)
        {
            var passed = Stopwatch.GetElapsedTime(start);
            if (passed > Longest)
                break;
            host.Graphics.IsDrawing = drawing <= passed * DrawingShare;
            skip(Step);
            var before = Stopwatch.GetTimestamp();
            host.RunFrame();
            if (host.Graphics.IsDrawing)
                drawing += Stopwatch.GetElapsedTime(before);
            if (frame == AirplaneFrame)
                SendAirplane(stage.Match.Core);
        }
    }

    /// <summary>Sends the airplane at once. In a real match it comes much later.</summary>
    private static void SendAirplane(GameCore core)
    {
        var middle = new StCellCoord(core.Width / 2, core.Height / 2);
        core.Events.SendEvent(new AirPlaneStartEventData(
            [new AirPlaneStartEventData.StItemDrop(AirplaneItem, middle, core.CurrentTime + 1)], core.CurrentTimestamp));
    }
}
