using Kiv.Common;

namespace Kiv.Tables;

/// <summary>Loads every table of the game.</summary>
public static class GameTables
{
    public static void Load(ITextSource texts)
    {
        DataTableLoader.Instance.Texts = texts;
        DataTableLoader.Instance.Initialized();
    }

    /// <summary>Leaves loaded tables alone: a server in this process may be reading them.</summary>
    public static void LoadOnce(ITextSource texts)
    {
        if (!DataTableLoader.Instance.IsLoaded)
            Load(texts);
    }
}
