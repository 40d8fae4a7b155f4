using System.Diagnostics;
using Kiv.Client.Match;
using Kiv.Simulation.Events;
using Kiv.Simulation.World;

namespace Kiv.Client.Launch;

/// <summary>
/// A warm-up: plays a short match at full speed, hidden and muted behind the loading screen. Code and shaders are slow on first use, which
/// would otherwise stall the user's first match.
/// </summary>
public static class Rehearsal
{
    private const double Step = 0.05;
    private const int MostFrames = 900, AirplaneFrame = 200, AirplaneItem = 3009;

    /// <summary>Anything new stays on screen for a while, so drawing only some frames is enough: fewer where drawing is slow.</summary>
    private const double DrawingShare = 0.4;

    /// <summary>Short enough to fit behind the splash together with the boot.</summary>
    private static readonly TimeSpan Longest = TimeSpan.FromSeconds(2);

    /// <param name="skip">Moves the host's clock on by so many seconds.</param>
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

    /// <summary>In a real match the airplane comes much later.</summary>
    private static void SendAirplane(GameCore core)
    {
        var middle = new StCellCoord(core.Width / 2, core.Height / 2);
        core.Events.SendEvent(new AirPlaneStartEventData(
            [new AirPlaneStartEventData.StItemDrop(AirplaneItem, middle, core.CurrentTime + 1)], core.CurrentTimestamp));
    }
}
