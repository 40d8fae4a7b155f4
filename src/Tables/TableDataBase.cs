using System.Text;

namespace Kiv.Tables;

/// <summary>
/// A data table: rows read from one JSON text. Parsing works on the side and swaps the rows in at its end, so readers
/// on any thread see either all old or all new rows, and a faulty text never replaces rows that are there.
/// </summary>
public abstract class TableDataBase(string sourceName, string serverFileName)
{
    public string SourceName { get; } = sourceName;

    /// <summary>What was wrong with the text loaded last.</summary>
    public TableFault? Fault { get; private set; }

    /// <summary>All rows, for code that treats every table alike.</summary>
    public abstract IEnumerable<object> AllRows { get; }

    internal abstract bool HasRows { get; }

    private protected abstract string? Postfix { get; }

    /// <summary>The path of the table's text, without extension.</summary>
    public string GetLocalDataPath() => "Tables/Json/" + FileName;

    public string GetDefaultFileName() => FileName + ".json";

    /// <summary>The name under which the game server knows the table.</summary>
    public string GetServerFileName() => serverFileName;

    private string FileName => string.IsNullOrEmpty(Postfix) ? SourceName : $"{SourceName}_{Postfix}";

    /// <summary>Loads the table's own text. False when there is none.</summary>
    public bool LoadData()
    {
        if (DataTableLoader.Instance.Texts.Read(GetLocalDataPath()) is not { Length: > 0 } text)
            return false;
        LoadDataFromText(text);
        return true;
    }

    public bool LoadDataFromText(string text) => LoadDataFromText(Encoding.UTF8.GetBytes(text));

    /// <summary>
    /// Replaces the rows by those of the text. False when the text has a fault: then a table with rows keeps them all,
    /// and an empty one takes the rows before the fault.
    /// </summary>
    public bool LoadDataFromText(ReadOnlySpan<byte> utf8)
    {
        Fault = null;
        try
        {
            Parse(utf8.StartsWith(Encoding.UTF8.Preamble) ? utf8[Encoding.UTF8.Preamble.Length..] : utf8);
        }
        catch (TableException error)
        {
            Fault = new TableFault(GetLocalDataPath(), error.Line, error.Message);
            DataTableLoader.Instance.ReportFault(Fault);
        }
        return Fault == null;
    }

    private protected abstract void Parse(ReadOnlySpan<byte> utf8);

    internal abstract bool HasKey(object key);

    internal abstract void Register();

    internal abstract void Unregister();
}

/// <summary>A place in a table's text that could not be read; lines count from 1.</summary>
public sealed record TableFault(string Path, int Line, string Message)
{
    public override string ToString() => $"{Path}:{Line}: {Message}";
}
