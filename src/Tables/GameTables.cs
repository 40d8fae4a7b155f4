using Kiv.Common;

namespace Kiv.Tables;

/// <summary>Loads all tables of the game.</summary>
public static class GameTables
{
    public static void Load(ITextSource texts)
    {
        DataTableLoader.Instance.Texts = texts;
        DataTableLoader.Instance.Initialized();
    }

    /// <summary>Loads the tables only if that hasn't happened yet. A server in the same process may be reading them.</summary>
    public static void LoadOnce(ITextSource texts)
    {
        if (!DataTableLoader.Instance.IsLoaded)
            Load(texts);
    }
}
