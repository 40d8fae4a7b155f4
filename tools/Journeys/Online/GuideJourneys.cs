/*
 * Checks that each mode in the guide table has a page to show, then shows each loading page once,
 * after which GetTutorialIdToShow has none left for GM_STANDARD and gives 0.
 */
using Kiv.Client.Match;
using Kiv.Client.Ui;
using Kiv.Protocol;
using Kiv.Tables.Guides;

namespace Kiv.Journeys.Online;

internal static class GuideJourneys
{
    [Journey("LoadingGuides")]
    private static void Each_page_is_shown_once(Driver game)
    {
        game.ShootsNewScreens = false;
        game.Prepare();
        foreach (var guide in GameModeGuidePopupTable.Get()!.Rows)
            foreach (var mode in guide.GameMode)
                game.Check(LoadingUIWithTutorial.GetTutorialIdToShow((GameMode)mode) > 0, $"mode {mode} is explained to a player without a room, too");
        foreach (var row in LoadingTutorialsTable.Get()!.Rows)
        {
            var page = LoadingUIWithTutorial.Create(row.ID, minimumDuration: 2);
            // Loading counts as finished at once, so minimumDuration alone keeps the page open for
            // the check after one second.
            page.IsLoadingFinished = true;
            game.Run(1);
            game.See(row.Title);
            game.Shot($"{row.ID}");
            game.Until(() => !game.IsShown(UISlotType.kTutorial_GameStartLoading));
        }
        game.Equal(0, LoadingUIWithTutorial.GetTutorialIdToShow(GameMode.GM_STANDARD));
    }
}
