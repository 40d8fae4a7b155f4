using System.Text.Json;
using System.Text.Json.Serialization.Metadata;
using Kiv.Client.Platform;
using Kiv.Common;
using Kiv.Tables;
using Kiv.Tables.Match;
using Kiv.Tables.Texts;

namespace Kiv.Check;

/// <summary>
/// Checks the tables' texts: they must be readable and not empty, without repeated keys or unknown columns,
/// and all references must lead to existing rows.
/// </summary>
internal sealed class TableCheck(Findings findings)
{
    [Check("tables")]
    public static void Run(Findings findings)
    {
        var check = new TableCheck(findings);
        foreach (var table in DataTableLoader.Instance.Tables)
            check.Look(table);
        if (findings.IsForged)
            check.LookForEmptyTables();
    }

    private void LookForEmptyTables()
    {
        var classes = ReflectionHelper.GetSubclassTypeList<TableDataBase>().Where(type => type.GetConstructor([]) != null);
        foreach (var type in classes)
        {
            var table = DataTableLoader.Instance.Tables.FirstOrDefault(type.IsInstanceOfType);
            var (isEmpty, isExcused) = (table?.AllRows.Any() != true, type.IsDefined(typeof(MayBeEmptyAttribute), false));
            if (isEmpty && !isExcused)
                findings.Add((table ?? (TableDataBase)Activator.CreateInstance(type)!).GetLocalDataPath(), 1,
                    $"{type.Name} has no rows; write some, or say why not with [MayBeEmpty]");
        }
    }

    private void Look(TableDataBase table)
    {
        foreach (var fault in table.Faults)
            findings.Add(fault.Path, fault.Line, fault.Message);
        if (!table.IsWhole)
            return;

        var path = table.GetLocalDataPath();
        var paths = findings.Texts.FindFile(path) != null ? [path] : findings.Texts.PathsBelow(path + "/");
        var firstRow = 0;
        foreach (var part in paths)
        {
            var text = LocatedJson.Parse(findings.Texts.Read(part));
            if (text.Type == JsonTokenType.StartArray)
                LookAtRows(table, part, text.Items, firstRow);
            else
                LookAtRecord(table, part, text);
            firstRow += text.Items.Count;
        }
    }

    private void LookAtRows(TableDataBase table, string path, List<LocatedJson> rows, int firstRow)
    {
        foreach (var (index, row) in rows.Index())
        {
            if (table.RepeatedRows.Contains(firstRow + index))
                findings.Add(path, row.Line, "an earlier row has the same key, so this one is never read; give it a key of its own");
            LookAtColumns(path, row, table.RowType);
        }
    }

    private void LookAtRecord(TableDataBase table, string path, LocatedJson text)
    {
        // The record is either the whole text, or the only member of it.
        var record = text.Members is [(_, { Type: JsonTokenType.StartObject } only)] ? only : text;
        LookAtColumns(path, record, table.RowType);
    }

    private void LookAtColumns(string path, LocatedJson row, Type rowType)
    {
        var columns = TableJson.GetColumns(rowType).ToList();
        foreach (var (name, value) in row.Members)
        {
            if (columns.Find(column => column.Name.Equals(name, StringComparison.OrdinalIgnoreCase)) is { } column)
                LookAtValue(path, value, column);
            else
                findings.Add(path, value.Line, $"{rowType.Name} has no column \"{name}\"; nearest is \"{FindNearest(name, columns)}\"");
        }
    }

    private void LookAtValue(string path, LocatedJson value, JsonPropertyInfo column)
    {
        var values = value.Type == JsonTokenType.StartArray ? value.Items : [value];
        foreach (var row in values.Where(row => row.Type == JsonTokenType.StartObject))
            LookAtColumns(path, row, column.PropertyType.GetElementType() ?? column.PropertyType);

        if (Find<TextKeyAttribute>(column) != null)
            foreach (var key in values)
                if (key.Text != "" && !I18N.Contains(key.Text))
                    findings.Add(path, key.Line, $"{column.Name}: no text has the key {key.Text}");

        if (Find<ResourcePathAttribute>(column) is { } resource)
            foreach (var part in values)
                LookAtResource(path, part, column.Name, resource.Pattern);

        var reference = Find<RowOfAttribute>(column);
        // Skips references to tables that were only partly read or that the forge hasn't made yet.
        if (reference?.Table is not { IsWhole: true } table)
            return;
        foreach (var key in values)
            if (key.Type == JsonTokenType.String ? key.Text != "" && !table.HasKey(key.Text) : int.TryParse(key.Text, out var id) && id > 0
                && !table.HasKey(id))
                findings.Add(path, key.Line, $"{column.Name}: {reference.TableName} has no row {key.Text}");
    }

    private void LookAtResource(string path, LocatedJson part, string column, string pattern)
    {
        if (part.Text is "" or "NONE" || !findings.IsForged || Web.ParseAddress(part.Text) != null)
            return;
        var themes = pattern.Contains("{theme}") ? MapThemesTable.Get()?.Rows.Select(theme => theme.Symbol) ?? [] : [""];
        foreach (var theme in themes)
        {
            var resource = pattern.Replace("{theme}", theme).Replace("{0}", part.Text);
            if (!findings.Resources.Exists(resource))
                findings.Add(path, part.Line, $"{column}: there is no resource {resource}");
        }
    }

    private static TAttribute? Find<TAttribute>(JsonPropertyInfo column) where TAttribute : Attribute =>
        column.AttributeProvider?.GetCustomAttributes(typeof(TAttribute), true).OfType<TAttribute>().FirstOrDefault();

    private static string? FindNearest(string name, List<JsonPropertyInfo> columns) =>
        columns.MinBy(column => Distance(name.ToLowerInvariant(), column.Name.ToLowerInvariant()))?.Name;

    /// <summary>The edit distance between two words.</summary>
    private static int Distance(string from, string to)
    {
        var row = Enumerable.Range(0, to.Length + 1).ToArray();
        for (var i = 1; i <= from.Length; i++)
        {
            var diagonal = row[0];
            row[0] = i;
            for (var j = 1; j <= to.Length; j++)
            {
                var changed = diagonal + (from[i - 1] == to[j - 1] ? 0 : 1);
                diagonal = row[j];
                row[j] = Math.Min(changed, Math.Min(row[j], row[j - 1]) + 1);
            }
        }
        return row[^1];
    }
}
