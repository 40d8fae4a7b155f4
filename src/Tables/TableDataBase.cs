using System.Reflection;
using System.Text;
using Kiv.Common;

namespace Kiv.Tables;

/// <summary>
/// A table, whose rows come from a JSON text. New rows replace the old ones all at once, so other threads never see a mixture. A text with
/// a fault doesn't replace any rows.
/// </summary>
public abstract partial class TableDataBase(string sourceName, string serverFileName)
{
    private readonly List<TableFault> _faults = [];

    public string SourceName { get; } = sourceName;

    /// <summary>How the server sends this table; null if it doesn't.</summary>
    public ServedAttribute? Served => GetType().GetCustomAttribute<ServedAttribute>();

    /// <summary>The faults in the text that was loaded last.</summary>
    public IReadOnlyList<TableFault> Faults => _faults;

    /// <summary>Whether the last text could be read to its end.</summary>
    public bool IsWhole { get; private set; }

    /// <summary>All rows, for code that works with any table.</summary>
    public abstract IEnumerable<object> AllRows { get; }

    public abstract Type RowType { get; }

    /// <summary>The indices of rows that were left out, because an earlier row has the same key.</summary>
    public virtual IReadOnlyList<int> RepeatedRows => [];

    /// <summary>Whether the rows come from another text than the table's own.</summary>
    internal bool IsChanged { get; private set; }

    internal abstract bool HasRows { get; }

    private protected abstract string? Postfix { get; }

    /// <summary>Returns the path of the table's text, without the extension.</summary>
    public string GetLocalDataPath() => "Tables/Json/" + FileName;

    public string GetDefaultFileName() => FileName + ".json";

    /// <summary>Returns the name that the table has on the game server.</summary>
    public string GetServerFileName() => serverFileName;

    private string FileName => string.IsNullOrEmpty(Postfix) ? SourceName : $"{SourceName}_{Postfix}";

    /// <summary>
    /// Loads the copy in the cache if it can be read, and otherwise the built-in text. Returns false if there is neither.
    /// </summary>
    public bool LoadData()
    {
        _cachedText = ReadCacheCopy() is { } cached && LoadDataFromText(cached) ? cached : null;
        return IsCached || LoadBuiltInData();
    }

    /// <summary>Loads the built-in text. A large table can be a folder with several texts, so that many people can work on it.</summary>
    public bool LoadBuiltInData()
    {
        var texts = DataTableLoader.Instance.Texts;
        if (texts.Read(GetLocalDataPath()) is { } text)
        {
            LoadDataFromText(text);
            IsChanged = false;
            return true;
        }
        IsChanged = false;
        var isFound = false;
        foreach (var path in texts.PathsBelow(GetLocalDataPath() + "/"))
        {
            if (texts.Read(path) is not { } part)
                continue;
            if (!isFound)
                _faults.Clear();
            IsWhole = Read(part, path, isMore: isFound) && (IsWhole || !isFound);
            isFound = true;
        }
        TakeParsed();
        return isFound;
    }

    public bool LoadDataFromText(string text) => LoadDataFromText(Encoding.UTF8.GetBytes(text));

    /// <summary>
    /// Replaces the rows with those of the text. If the text has a fault, returns false. The table then keeps its old rows. If it had none,
    /// it gets the rows before the fault.
    /// </summary>
    public bool LoadDataFromText(ReadOnlySpan<byte> utf8)
    {
        _faults.Clear();
        IsChanged = true;
        IsWhole = Read(utf8, GetLocalDataPath(), isMore: false);
        TakeParsed();
        return IsWhole;
    }

    private bool Read(ReadOnlySpan<byte> utf8, string path, bool isMore)
    {
        try
        {
            Parse(utf8.StartsWith(Encoding.UTF8.Preamble) ? utf8[Encoding.UTF8.Preamble.Length..] : utf8, isMore);
            return true;
        }
        catch (TableException error)
        {
            AddFault(new TableFault(path, error.Line, error.Message));
            return false;
        }
    }

    internal void Fail(Exception error)
    {
        IsWhole = false;
        AddFault(new TableFault(GetLocalDataPath(), 1, error.Message));
    }

    private protected void AddFault(TableFault fault)
    {
        _faults.Add(fault);
        Debug.LogError(fault.ToString());
    }

    /// <param name="isMore">Whether to keep the present rows and add the new ones.</param>
    private protected abstract void Parse(ReadOnlySpan<byte> utf8, bool isMore);

    /// <summary>PERF: if a table has several texts, the list by key is made only once, when all of them are read.</summary>
    private protected virtual void TakeParsed()
    {
    }

    /// <summary>Whether there is a row with this key. It is always false for a table without keys.</summary>
    public abstract bool HasKey(object key);

    internal abstract void Register();

    internal abstract void Unregister();
}

/// <summary>A place in a table's text that couldn't be read. Lines are counted from 1.</summary>
public sealed record TableFault(string Path, int Line, string Message)
{
    public override string ToString() => $"{Path}:{Line}: {Message}";
}
