using System.Collections;
using System.Globalization;
using System.Reflection;

namespace Kiv.Client.Util;

/// <summary>
/// Converts a sheet to an array, list or dictionary. Its values are numbers, texts or records. The data ends at the first empty cell in
/// column A.
/// </summary>
public static class ExcelDataParser
{
    public static bool IsContainer(Type type) => typeof(IDictionary).IsAssignableFrom(type) || typeof(IList).IsAssignableFrom(type);

    public static bool IsStructure(Type type) => type != typeof(int) && type != typeof(float) && type != typeof(string);

    /// <param name="listOffset">The row of a list's first value. If the values are records, they begin one row later.</param>
    /// <param name="dictionaryOffset">The row of a dictionary's first entry.</param>
    public static object? ParseSingleContainer(Type type, Sheet? sheet, string keyField = "key", int dictionaryOffset = 1, int listOffset = 0)
    {
        if (typeof(IDictionary).IsAssignableFrom(type))
            return sheet == null ? null : ParseDictionary(type, sheet, keyField, dictionaryOffset);
        ArgumentNullException.ThrowIfNull(sheet);
        var (element, first) = type.IsArray ? (type.GetElementType()!, 0) : (type.GetGenericArguments()[0], listOffset);
        var values = IsStructure(element)
            ? ReadRecords(element, sheet, first + 1)
            : [.. DataRows(sheet, first).Select(row => ReadPlain(element, sheet.Rows[row][0], sheet, $"A{row + 1}"))];
        return type.IsArray ? ToArray(element, values) : ToList(type, values);
    }

    /// <summary>
    /// Reads a list or dictionary whose values are arrays. Each array fills the cells of one row. Returns null if the type itself is an
    /// array.
    /// </summary>
    public static object? ParseToSingleContainerContainsArraySeparatedByCell(Type type, Sheet? sheet)
    {
        if (type.IsArray || sheet == null)
            return null;
        var isDictionary = typeof(IDictionary).IsAssignableFrom(type);
        var element = type.GetGenericArguments()[^1].GetElementType()!;
        var keys = isDictionary ? KeyColumn(sheet, "key") : [];
        List<object> arrays = [.. DataRows(sheet, 1).Select(row =>
            ToArray(element, [.. sheet.Rows[row].Skip(isDictionary ? 1 : 0).Select(cell => ReadPlain(element, cell, sheet, $"B{row}"))]))];
        return isDictionary ? ToDictionary(type, keys[1..], arrays, keepsFirst: true) : ToList(type, arrays);
    }

    /// <summary>Returns the number of filled cells from this row to the next empty cell.</summary>
    public static int CountingValue(string[] columns, int offset) => columns.Skip(offset).TakeWhile(static cell => cell != "").Count();

    public static int CountingKey(string[] columns) => CountingValue(columns, 1);

    public static IList LoadDataFromSheetAsList(Sheet sheet, Type valueType) =>
        ToList(typeof(List<>).MakeGenericType(valueType), ReadRecords(valueType, sheet, 1));

    public static int ConvertAlphabetToInt(char alphabet) => alphabet - 'A';

    /// <summary>Returns the index of a column by its name: "A" is 0, and "AA" is 26.</summary>
    public static int ConvertColumn(string alphabet) => alphabet.Aggregate(0, static (sum, letter) => sum * 26 + ConvertAlphabetToInt(letter) + 1) - 1;

    /// <summary>Splits a cell such as <c>(1,"two",3)</c> into its values, without quotes.</summary>
    public static string[] UnpackStructure(string cell) =>
        cell.Length < 2 ? [] : [.. cell[1..^1].Split(',').Select(static piece => piece is ['"', _, ..] ? piece[1..^1] : piece)];

    /// <summary>Returns all texts that are enclosed in double quotes.</summary>
    public static string[] StringSeparation(string? cell) => [.. (cell ?? "").Split('"').SkipLast(1).Where(static (_, index) => index % 2 == 1)];

    private static IEnumerable<int> DataRows(Sheet sheet, int first) => Enumerable.Range(first, CountingValue(sheet.Column(0), first));

    private static IDictionary ParseDictionary(Type type, Sheet sheet, string keyField, int first)
    {
        var (keys, value) = (KeyColumn(sheet, keyField), type.GetGenericArguments()[1]);
        var values = IsStructure(value)
            ? ReadRecords(value, sheet, first)
            : [.. DataRows(sheet, first).Select(row => ReadPlain(value, sheet.Rows[row].ElementAtOrDefault(1) ?? "", sheet, $"B{row - first + 1}"))];
        return ToDictionary(type, [.. keys.Skip(first)], values, keepsFirst: !IsStructure(value));
    }

    private static string[] KeyColumn(Sheet sheet, string keyField) =>
        sheet.ColumnsByHeader().GetValueOrDefault(keyField) ?? throw new InvalidDataException($"'{sheet.Name}' doesn't contain key.");

    /// <param name="keepsFirst">Whether to ignore a text key that appears again. A number that appears again is always an error.</param>
    private static IDictionary ToDictionary(Type type, string[] keys, List<object> values, bool keepsFirst)
    {
        var dictionary = (IDictionary)Activator.CreateInstance(type)!;
        var keyType = type.GetGenericArguments()[0];
        foreach (var (key, value) in keys.Zip(values))
        {
            if (keyType == typeof(int))
                dictionary.Add(Number<int>(key), value);
            else if (keyType == typeof(string) && !(keepsFirst && dictionary.Contains(key)))
                dictionary.Add(key, value);
        }
        return dictionary;
    }

    private static IList ToList(Type type, List<object> values)
    {
        var list = (IList)Activator.CreateInstance(type)!;
        values.ForEach(value => list.Add(value));
        return list;
    }

    private static Array ToArray(Type element, List<object> values)
    {
        var array = Array.CreateInstance(element, values.Count);
        ((IList)values).CopyTo(array, 0);
        return array;
    }

    private static object ReadPlain(Type type, string text, Sheet sheet, string cell) =>
        type == typeof(string) ? text
        : type == typeof(int) && int.TryParse(text, CultureInfo.InvariantCulture, out var whole) ? whole
        : type == typeof(float) && float.TryParse(text, CultureInfo.InvariantCulture, out var number) ? (object)number
        : throw new InvalidDataException($"{cell} in {sheet.Name} is invalid value");

    private static List<object> ReadRecords(Type type, Sheet sheet, int first)
    {
        var columns = sheet.ColumnsByHeader();
        return [.. DataRows(sheet, first).Select(row =>
        {
            var record = Activator.CreateInstance(type)!;
            foreach (var field in type.GetFields(BindingFlags.Instance | BindingFlags.Public))
                if (columns.TryGetValue(field.Name, out var column) && ReadField(field.FieldType, column[row]) is { } value)
                    field.SetValue(record, value);
            return record;
        })];
    }

    /// <summary>If the result is null, the field keeps its value.</summary>
    private static object? ReadField(Type type, string text) =>
        type == typeof(int) ? Number<int>(text)
        : type == typeof(float) ? Number<float>(text)
        : type == typeof(double) ? Number<double>(text)
        : type == typeof(string) ? text
        : type == typeof(bool) ? text.ToLowerInvariant() switch { "1" or "true" => true, "0" or "false" => false, _ => (object?)null }
        : type == typeof(int[]) ? text == "" ? null : Numbers<int>(text)
        : type == typeof(float[]) ? Numbers<float>(text)
        : type == typeof(double[]) ? Numbers<double>(text)
        : type == typeof(string[]) ? StringSeparation(text)
        : null;

    private static object Number<T>(string text) where T : IParsable<T> => T.Parse(text, CultureInfo.InvariantCulture);

    private static T[] Numbers<T>(string text) where T : IParsable<T> => [.. text.Split(';').Select(Number<T>).Cast<T>()];
}
