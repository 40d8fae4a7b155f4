using Kiv.Common;

namespace Kiv.Tables;

/// <summary>Loads every table of the game.</summary>
public static class GameTables
{
    public static void Load(ITextSource texts)
    {
        var loader = DataTableLoader.Instance;
        loader.Texts = texts;
        loader.AddSet(SystemTables.Set);
        loader.AddSet(MatchTables.Set);
        loader.AddSet(EconomyTables.Set);
        loader.AddSet(MonsterTables.Set);
        loader.Initialized();
    }
}
