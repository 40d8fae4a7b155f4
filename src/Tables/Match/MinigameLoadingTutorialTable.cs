/*
 * Holds the tutorial pages for loading a minigame, keyed by ID; title and description are text
 * keys rather than the words shown, and the picture is a resource path.
 */
namespace Kiv.Tables.Match;

public sealed class MinigameLoadingTutorialTable()
    : KeyedTable<MinigameLoadingTutorialTable, int,
        MinigameLoadingTutorialTable.MinigameLoadingTutorialData>("MinigameLoadingTutorial", "vk_minigame_loading_tutorial.json", row => row.ID)
{
    public sealed class MinigameLoadingTutorialData
    {
        public int ID { get; init; }
        [TextKey] public string Title { get; init; } = "";
        [TextKey] public string Description { get; init; } = "";
        [ResourcePath] public string ImagePath { get; init; } = "";
    }
}
