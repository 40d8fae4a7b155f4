/*
 * Checks that Rehearsal.Run leaves no additional slot shown, by comparing the slots before and
 * after it, while the driver's clock is advanced instead of waiting.
 */
using Kiv.Client.Launch;

namespace Kiv.Journeys.Launch;

internal static class RehearsalJourneys
{
    [Journey("Launch")]
    private static void The_rehearsal_leaves_nothing_on_the_screen(Driver game)
    {
        game.Prepare();
        game.Run();
        var before = game.ShownSlots.ToList();
        Rehearsal.Run(game.Host, seconds => game.Time.Advance(TimeSpan.FromSeconds(seconds)));
        game.Run();
        game.Equal("", string.Join(", ", game.ShownSlots.Except(before).Select(static slot => slot.SlotType)));
    }
}
