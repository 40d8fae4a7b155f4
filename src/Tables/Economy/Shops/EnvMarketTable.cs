/*
 * Finds a name and a text of define symbols by a numeric ID, in a table that is allowed to have no
 * rows.
 */
namespace Kiv.Tables.Economy.Shops;

[MayBeEmpty("No store sells the game.")]
public sealed class EnvMarketTable()
    : KeyedTable<EnvMarketTable, int, EnvMarketTable.EnvMarketData>("EnvMarket", "vk_env_market.json", row => row.ID)
{
    public sealed class EnvMarketData
    {
        public int ID { get; init; }
        public string Name { get; init; } = "";
        public string DefineSymbols { get; init; } = "";
    }
}
