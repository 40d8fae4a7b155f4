namespace Kiv.Tables.Menus;

/// <summary>The pages that the platform of this computer shows at the launch and in the lobby, one for each occasion.</summary>
public sealed class PromotionPageTable()
    : KeyedTable<PromotionPageTable, string, PromotionPageTable.PromotionPageData>("PromotionPage", "vk_promotion_page.json", row => row.Occasion)
{
    public sealed class PromotionPageData
    {
        /// <summary>The launch or the lobby decides when it has come.</summary>
        public string Occasion { get; init; } = "";

        public int MinLevel { get; init; }

        /// <summary>Not shown again for so many days, and not on the same day as another such page. 0 for a page that belongs to its day.</summary>
        public int Days { get; init; }

        /// <summary>Its days begin with the first launch, so that newcomers don't see it. Before the login nobody has a level.</summary>
        public bool IsForRegulars { get; init; }

        [TextKey] public string Title { get; init; } = "";

        [TextKey] public string Text { get; init; } = "";

        [ResourcePath] public string Picture { get; init; } = "";

        /// <summary>Only in the lobby: a lobby command, also with a number ("kOpenShop:1001" shows that offer), or nothing.</summary>
        public string Link { get; init; } = "";
    }
}
