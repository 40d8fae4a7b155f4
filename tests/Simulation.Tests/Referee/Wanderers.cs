/*
 * Drives a match by sending random input events for its players and updating it tick by tick until
 * it is over. The draws come from a seeded generator.
 */
using Kiv.Simulation.Events;
using Kiv.Simulation.Referee;
using Kiv.Simulation.World;

namespace Kiv.Simulation.Tests.Referee;

/// <summary>Plays a match to its end with players who walk and place bubbles at random.</summary>
internal static class Wanderers
{
    private const float Tick = 1 / 60f;

    public static LocalMatch Play(LocalMatch match, ulong seed = 1)
    {
        var random = new SimRandom(seed);
        while (!match.IsOver)
        {
            foreach (var player in match.Core.Players)
            {
                // One draw per player and tick: 0 to 3 walk at 0, 90, 180 or 270 degrees, 4
                // presses the bubble button, and higher numbers send nothing.
                var choice = random.Next(60);
                if (choice < 4)
                    match.Core.Events.SendEvent(new UserMoveInputEventData(player.UID, true, choice * 90));
                else if (choice == 4)
                    match.Core.Events.SendEvent(new UserBubbleButtonDownEventData(player.UID));
            }
            match.Update(Tick);
        }
        return match;
    }
}
