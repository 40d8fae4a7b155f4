using System.Text;
using Kiv.Common;

namespace Kiv.Tables;

/// <summary>
/// A data table: rows read from one JSON text. Parsing builds a separate collection and swaps it in at the end, so readers on any thread see
/// either all old or all new rows, and a faulty text never replaces existing rows.
/// </summary>
public abstract partial class TableDataBase(string sourceName, string serverFileName)
{
    private readonly List<TableFault> _faults = [];

    public string SourceName { get; } = sourceName;

    /// <summary>What was wrong with the texts loaded last.</summary>
    public IReadOnlyList<TableFault> Faults => _faults;

    /// <summary>Whether the text loaded last was read to its end.</summary>
    public bool IsWhole { get; private set; }

    /// <summary>All rows, for code that treats every table alike.</summary>
    public abstract IEnumerable<object> AllRows { get; }

    public abstract Type RowType { get; }

    /// <summary>Places, in file order, of rows that were left out because an earlier row has their key.</summary>
    public virtual IReadOnlyList<int> RepeatedRows => [];

    /// <summary>Whether rows were read from a text that is not the table's own.</summary>
    internal bool IsChanged { get; private set; }

    internal abstract bool HasRows { get; }

    private protected abstract string? Postfix { get; }

    /// <summary>The path of the table's text, without extension.</summary>
    public string GetLocalDataPath() => "Tables/Json/" + FileName;

    public string GetDefaultFileName() => FileName + ".json";

    /// <summary>The table's name on the game server.</summary>
    public string GetServerFileName() => serverFileName;

    private string FileName => string.IsNullOrEmpty(Postfix) ? SourceName : $"{SourceName}_{Postfix}";

    /// <summary>Loads the cache copy if there is a sound one, else the built-in text. False when there is neither.</summary>
    public bool LoadData()
    {
        _cachedText = ReadCacheCopy() is { } cached && LoadDataFromText(cached) ? cached : null;
        return IsCached || LoadBuiltInData();
    }

    /// <summary>Loads the table's own text, or the texts of the folder of that name: a table that many people write is split.</summary>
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
    /// Replaces the rows by those of the text. False when the text has a fault: then a table with rows keeps them all,
    /// and an empty one takes the rows before the fault.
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

    /// <param name="isMore">Whether the rows are added to those there are.</param>
    private protected abstract void Parse(ReadOnlySpan<byte> utf8, bool isMore);

    /// <summary>PERF: a table of many texts finds its rows by key only once all are parsed.</summary>
    private protected virtual void TakeParsed()
    {
    }

    /// <summary>Whether a row has the key; always false for tables without keys.</summary>
    public abstract bool HasKey(object key);

    internal abstract void Register();

    internal abstract void Unregister();
}

/// <summary>A place in a table's text that could not be read; lines count from 1.</summary>
public sealed record TableFault(string Path, int Line, string Message)
{
    public override string ToString() => $"{Path}:{Line}: {Message}";
}
