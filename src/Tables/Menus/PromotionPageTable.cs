namespace Kiv.Tables.Menus;

/// <summary>Pages that the game shows at the start and in the lobby, each on one occasion.</summary>
public sealed class PromotionPageTable()
    : KeyedTable<PromotionPageTable, string, PromotionPageTable.PromotionPageData>("PromotionPage", "vk_promotion_page.json", row => row.Occasion)
{
    public sealed class PromotionPageData
    {
        /// <summary>The name of the occasion. The launch or the lobby decides when it has come.</summary>
        public string Occasion { get; init; } = "";

        public int MinLevel { get; init; }

        /// <summary>
        /// After how many days the page can appear again. It doesn't appear on the same day as another such page. 0 for a page
        /// that belongs to a certain day.
        /// </summary>
        public int Days { get; init; }

        /// <summary>
        /// Whether the page is only for players who have had the game for some time. The days then count from the first start of the game.
        /// </summary>
        public bool IsForRegulars { get; init; }

        [TextKey] public string Title { get; init; } = "";

        [TextKey] public string Text { get; init; } = "";

        [ResourcePath] public string Picture { get; init; } = "";

        /// <summary>
        /// What the page opens: a lobby command, also with a number ("kOpenShop:1001" shows that set, if the shop recommends it), or
        /// nothing. Only pages in the lobby can have a link.
        /// </summary>
        public string Link { get; init; } = "";
    }
}
