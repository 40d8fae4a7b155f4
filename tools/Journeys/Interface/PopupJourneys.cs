/*
 * Plays a local match in which Escape brings up the same popup three times, answered by click,
 * Return key and pad button in turn.
 */
using Kiv.Client.Match;
using Kiv.Engine.Input;

namespace Kiv.Journeys.Interface;

internal static class PopupJourneys
{
    [Journey("Interface")]
    private static void A_popup_is_answered_by_mouse_keys_and_pad_in_turn(Driver game)
    {
        game.Prepare();
        new LocalGame(game.Host, MatchPlan.Default with { Seed = 7 }).Start();
        game.Run(5);
        foreach (var answer in new Action[] { () => game.Click("Play on"), () => game.Key(Key.Return), () => game.Pad(PadButton.South) })
        {
            game.Key(Key.Escape);
            game.See("Play on");
            answer();
            // The popup has to be gone before the next Escape opens it anew.
            game.Until(() => !game.ShownSlots.Any(static slot => slot.IsPopup), atMost: 3.5f);
        }
    }
}
