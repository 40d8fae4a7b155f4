using System.Globalization;
using System.Text;
using ExcelDataReader;

namespace Kiv.Client.Util;

/// <summary>The texts in the cells of a workbook in the Office Open XML format.</summary>
public sealed class Workbook(IReadOnlyList<Sheet> sheets)
{
    // The library that reads workbooks requires an old code page for every file.
    static Workbook() => Encoding.RegisterProvider(CodePagesEncodingProvider.Instance);

    public Sheet? this[string name] => sheets.FirstOrDefault(sheet => sheet.Name == name);

    /// <exception cref="InvalidDataException">The bytes aren't a workbook.</exception>
    public static Workbook Read(byte[] bytes)
    {
        try
        {
            using var reader = ExcelReaderFactory.CreateOpenXmlReader(new MemoryStream(bytes));
            var sheets = new List<Sheet>();
            do
                sheets.Add(ReadSheet(reader));
            while (reader.NextResult());
            return new Workbook(sheets);
        }
        catch (Exception error) when (error is not InvalidDataException)
        {
            throw new InvalidDataException(error.Message, error);
        }
    }

    public static Workbook? TryRead(byte[]? bytes)
    {
        try
        {
            return bytes == null ? null : Read(bytes);
        }
        catch (InvalidDataException)
        {
            return null;
        }
    }

    private static Sheet ReadSheet(IExcelDataReader reader)
    {
        var rows = new List<string[]>();
        while (reader.Read())
        {
            var cells = Enumerable.Range(0, reader.FieldCount).Select(i => Convert.ToString(reader.GetValue(i), CultureInfo.InvariantCulture) ?? "").ToArray();
            rows.Add(cells[..(Array.FindLastIndex(cells, static cell => cell != "") + 1)]);
        }
        return new Sheet(reader.Name, rows);
    }
}

/// <param name="Rows">Each row ends with its last filled cell.</param>
public sealed record Sheet(string Name, IReadOnlyList<string[]> Rows)
{
    public string[] Column(int index) => [.. Rows.Select(row => index < row.Length ? row[index] : "")];

    /// <summary>Returns the columns by their header in the first row. Stops at the first column without a header.</summary>
    public Dictionary<string, string[]> ColumnsByHeader() =>
        (Rows.Count == 0 ? [] : Rows[0]).TakeWhile(static header => header != "").Index().ToDictionary(header => header.Item, header => Column(header.Index));
}
