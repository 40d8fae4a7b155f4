/*
 * Describes the minigame behind a bingo cell: its level, its texts and images, and the items it
 * pays. The rewards are stored as two parallel lists, which GetRewards joins into pairs.
 */
namespace Kiv.Tables.Economy.Events;

/// <summary>The minigames for the cells of a bingo board.</summary>
public sealed class BingoGameTable()
    : KeyedTable<BingoGameTable, int, BingoGameTable.BingoGameData>("BingoGame", "vk_bingo_game.json", row => row.ID)
{
    public sealed class BingoGameData
    {
        public int ID { get; init; }
        public int Level { get; init; }
        [RowOf<MinigameLoadingTutorialTable>] public int Minigame { get; init; }
        [RowOf<ItemTable>] public int[] RewardIds { get; init; } = [];
        /// <summary>The count of each item in the list above.</summary>
        [AsLongAs(nameof(RewardIds))] public int[] RewardValues { get; init; } = [];
        public int CellColorId { get; init; }
        [TextKey] public string Title { get; init; } = "";
        [TextKey] public string PopupTitle { get; init; } = "";
        [TextKey] public string PopupDesc { get; init; } = "";
        public string LoadingTitle { get; init; } = "";
        public string LoadingDesc { get; init; } = "";
        [ResourcePath] public string PopupImage { get; init; } = "";

        /// <summary>
        /// Pairs the two lists by position: ids [5, 7] with counts [1, 20] give one of item 5 and
        /// twenty of item 7. Zip stops at the shorter list, so an id without a count would be
        /// dropped silently.
        /// </summary>
        public IEnumerable<ItemCount> GetRewards() => RewardIds.Zip(RewardValues, (id, count) => new ItemCount(id, count));
    }
}
