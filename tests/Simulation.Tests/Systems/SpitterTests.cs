/*
 * Plays a small map with two tagged spitters for ten simulated seconds and logs each warning, spit
 * and burst with its game time. It sets up the core directly, because the text boards of TestMatch
 * can't express tags or waves.
 */
using System.Text.Json;
using Kiv.Common;
using Kiv.Simulation.Bubbles;
using Kiv.Simulation.Events;
using Kiv.Simulation.World;
using Xunit;

namespace Kiv.Simulation.Tests.Systems;

public class SpitterTests
{
    [Fact]
    public void A_spitter_warns_spits_and_its_bubble_bursts()
    {
        // The wave is due at 50 percent of the 10 second game, so the spit is expected at 5.0. Tag
        // "1" has to select spout_1 alone, not spout_10, and the tag "nobody" has no spitter, so
        // exactly one warning and one spit may be heard.
        var core = new SingleGameCore();
        core.LoadMap(JsonDocument.Parse("""
            {"rows":1,"cols":6,"theme":"test","tiles":[
                {"objects":[{"key":"spitter","tag":"spout_1"}]},{},{},{},{},{"objects":[{"key":"spitter","tag":"spout_10"}]}],
             "content":{"type":"spout","waves":[
                {"time_pct":50,"bubbles":[{"power":1,"col":3,"row":0,"delay":100,"tag":"1"},{"power":1,"col":4,"row":0,"delay":100,"tag":"nobody"}]}]}}
            """).RootElement, TestTables.Constants);
        core.Initialize(GameCore.StInitializerConfigure.Default with { GameDuration = 10 });
        core.Start(0);
        List<string> heard = [];
        core.Events.RegisterEventCallback<ReadySpitBubbleEventData>(_ => heard.Add($"ready {core.CurrentTime:0.0}"));
        core.Events.RegisterEventCallback<PlacedBubbleEventData>(placed => heard.Add($"spits {core.CurrentTime:0.0} {placed.PlacedDir}"));
        core.Events.RegisterEventCallback<InvokeBurstEventData>(_ => heard.Add($"bursts {core.CurrentTime:0.0}"));

        for (var tick = 0; tick < 600; tick++)
        {
            core.Update(TestMatch.Tick);
            // Whenever exactly one bubble is listed, its coordinate must already be the target
            // cell, column 3.
            if (core.GetAllBubbles() is [Bubble bubble])
                Assert.Equal(new StCellCoord(3, 0), bubble.Coordinate);
        }

        // The warning lasts one and a half seconds and the flight nearly one second. The bubble
        // bursts two and a half seconds after it has landed.
        Assert.Equal(["ready 3.5", "spits 5.0 kRight", "bursts 8.5"], heard);
    }
}
