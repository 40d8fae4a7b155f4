using Kiv.Client.Stages;
using Kiv.Client.Ui.Framework.Root;
using Kiv.Client.Util;
using Kiv.Client.Util.Sound;
using Kiv.Common;
using Kiv.Engine.Scene;
using Kiv.Simulation.Events;
using Kiv.Simulation.World;

namespace Kiv.Client.App;

/// <summary>
/// Plays a short match at once, unseen and unheard behind the loading screen: all that a program does for the first time takes
/// long, and would else hold up the user's first bubbles.
/// </summary>
public static class Rehearsal
{
    private const float Step = 1 / 20f;
    private const int MostFrames = 900;
    private const int AirplaneFrame = 200, AirplaneItem = 3009;

    /// <summary>What is new stays for a few frames, so some of them are enough to have drawn it.</summary>
    private const int DrawnFrames = 6;

    /// <param name="advance">Moves the clock on by so many seconds, where it doesn't run by itself.</param>
    public static void Run(Host host, Action<double>? advance = null)
    {
        var (sounds, settings) = (SoundClipController.Instance, DevicePreferences.Instance);
        (sounds.EffectEnabled, sounds.BgmEnabled) = (false, false);
        KivUIs.Instance.LoadUI<ProxyData_Loading>(UISlotType.kInGame_MatchingInfo_Front);
        host.RunFrame();
        using (var stage = new LocalMatchStage(host, MatchPlan.Default with { Seed = 7, Duration = 24 }))
        {
            for (var frame = 0; frame < MostFrames && !stage.IsResultShown; frame++)
            {
                advance?.Invoke(Step);
                host.Clock.Scale = advance != null ? 1 : Step / Math.Max(host.Clock.UnscaledDelta, 0.0002f);
                host.Graphics.IsDrawing = frame % DrawnFrames == 0;
                host.RunFrame();
                if (frame == AirplaneFrame)
                    SendAirplane(stage.Match.Core);
            }
        }
        KivUIs.Instance.UnloadUI(UISlotType.kInGame_MatchingInfo_Front);
        host.Graphics.IsDrawing = true;
        host.Clock.Scale = 1;
        (sounds.EffectEnabled, sounds.BgmEnabled) = (settings.SoundIsEffectOn, settings.SoundIsBgmOn);
    }

    /// <summary>In a match it comes much later.</summary>
    private static void SendAirplane(GameCore core)
    {
        var middle = new StCellCoord(core.Width / 2, core.Height / 2);
        core.Events.SendEvent(new AirPlaneStartEventData(
            [new AirPlaneStartEventData.StItemDrop(AirplaneItem, middle, core.CurrentTime + 1)], core.CurrentTimestamp));
    }
}
