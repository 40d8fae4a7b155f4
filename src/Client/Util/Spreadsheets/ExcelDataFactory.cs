/*
 * Turns sheets of workbooks into collections and leaves the conversion of the cells to
 * ExcelDataParser. The LoadExcel overload that takes an object follows the marks on its
 * properties: it groups them by file, and Fill reads each workbook and sets the properties. The
 * other paths start from a file name, bytes, an open workbook or a sheet, check the requested type
 * and hand the sheet to the parser. They differ in how they fail, since some throw for an
 * unsupported type and others return null. ExcelSheetBundle holds one open workbook and passes its
 * sheets to the shared factory instance.
 */
using System.Reflection;
using Kiv.Engine.Content;

namespace Kiv.Client.Util;

/// <summary>Names the workbook and the sheet from which a property is filled.</summary>
[AttributeUsage(AttributeTargets.Property)]
public sealed class ExcelDataAttribute(string fileName = "", string sheetName = "") : Attribute
{
    public string FileName { get; } = fileName;
    public string SheetName { get; } = sheetName;
}

/// <summary>Loads sheets of workbooks into collections.</summary>
public sealed class ExcelDataFactory : Singleton<ExcelDataFactory>
{
    private const string Unsupported = "(containerType) that you require is not implemented. currently support inherited from 'IDictionary','IList','Array'";

    /// <summary>An open workbook, for callers that read several of its sheets.</summary>
    public sealed record ExcelSheetBundle(string FileName, TextResource Asset, Workbook WorkBook) : IDisposable
    {
        /// <summary>
        /// The inner overload names the bundle "noname", so the real name is put in afterwards.
        /// Dispose unloads the asset by this name, and error messages quote it.
        /// </summary>
        public static ExcelSheetBundle? Create(string filename) =>
            Create(Instance.LoadAsset(filename)) is { } bundle ? bundle with { FileName = filename } : null;

        public static ExcelSheetBundle? Create(TextResource? asset) => Workbook.TryRead(asset?.Bytes) is { } book ? new("noname", asset!, book) : null;

        /// <summary>
        /// Returns null if the sheet is missing, but throws if the sheet exists and T isn't a
        /// supported collection.
        /// </summary>
        public T? LoadExcel<T>(string sheetname) where T : class => Instance.ParseToContainer<T>(WorkBook, sheetname);

        public T? ParseToContainerContainsArraySeparatedByCell<T>(string sheetname) where T : class =>
            WorkBook[sheetname] is { } sheet ? Instance.ParseToContainerContainsArraySeparatedByCell<T>(sheet, FileName, sheetname) : null;

        public void Dispose() => JOVResources.UnloadAsset<TextResource>(FileName);
    }

    public TextResource? LoadAsset(string filename) => JOVResources.Load<TextResource>(filename);

    /// <summary>
    /// Fills the properties marked with <see cref="ExcelDataAttribute"/>. An error is logged and ends the loading, but properties that are
    /// already filled keep their values.
    /// </summary>
    public void LoadExcel(object obj, bool unload)
    {
        // Grouping by file means that each workbook is read once per call: two properties from
        // file A and one from file B give two groups. Properties without the mark drop out.
        var files = from property in obj.GetType().GetProperties()
                    let mark = property.GetCustomAttribute<ExcelDataAttribute>(inherit: true)
                    where mark != null
                    group (property, mark.SheetName) by mark.FileName;
        try
        {
            foreach (var file in files)
            {
                Fill(obj, file.Key, file);
                if (unload)
                    JOVResources.UnloadAsset<TextResource>(file.Key);
            }
        }
        catch (Exception error)
        {
            Debug.LogException(error);
        }
    }

    /// <summary>Returns null if the bytes aren't a workbook. The key field and the offset only apply to dictionaries.</summary>
    public object? LoadExcel(Type containerType, byte[]? src, string fileName, string sheetName, string keyfield, int valueOffset) =>
        Workbook.TryRead(src) is { } book
            ? ExcelDataParser.ParseSingleContainer(Supported(containerType, $"{fileName}.{sheetName}"), book[sheetName], keyfield, valueOffset) : null;

    /// <summary>Returns null if the bytes aren't a workbook. The offset only applies to lists.</summary>
    public object? LoadExcel(Type containerType, byte[]? src, string fileName, string sheetName, int valueoffset) =>
        Workbook.TryRead(src) is { } book
            ? ExcelDataParser.ParseSingleContainer(Supported(containerType, $"{fileName}.{sheetName}"), book[sheetName], listOffset: valueoffset) : null;

    /// <summary>Returns a new collection of the same type, or null after any error.</summary>
    public object? LoadExcelForContainer(object collection, byte[]? src, string filename, string sheetname) =>
        OrNull(() => LoadExcel(collection.GetType(), src, filename, sheetname, "key", 1));

    public T? LoadExcelForContainer<T>(byte[]? src, string fileName, string sheetName, string key = "key", int valueOffset = 1) where T : class =>
        (T?)LoadExcel(typeof(T), src, fileName, sheetName, key, valueOffset);

    /// <summary>
    /// An int as the fourth argument selects this overload. A string there, or no fourth argument,
    /// selects the one with the key field.
    /// </summary>
    public T? LoadExcelForContainer<T>(byte[]? src, string filename, string sheetname, int valueoffset) where T : class =>
        (T?)LoadExcel(typeof(T), src, filename, sheetname, valueoffset);

    /// <summary>
    /// The type is checked before the bytes are read, so an unsupported type throws whatever the
    /// bytes contain.
    /// </summary>
    public object? ParseExcelToContainer(Type containerType, byte[] bytes, string sheetName) =>
        ExcelDataParser.ParseSingleContainer(Supported(containerType, $"bytes[].{sheetName}"), Workbook.Read(bytes)[sheetName]);

    /// <summary>Returns null after any error.</summary>
    public T? ParseToContainer<T>(byte[] bytes, string sheetName) where T : class => (T?)OrNull(() => ParseExcelToContainer(typeof(T), bytes, sheetName));

    /// <summary>
    /// No file name is known here, so for a sheet "Items" the error about an unsupported type gives
    /// the source as ".Items".
    /// </summary>
    public T? ParseToContainer<T>(Workbook workbook, string sheetname) where T : class =>
        workbook[sheetname] is { } sheet ? ParseExcelFromSheet<T>(sheet, "", sheetname) : null;

    /// <summary>
    /// The two names only appear in the error message. They don't select the sheet.
    /// </summary>
    public T? ParseExcelFromSheet<T>(Sheet sheet, string fileName, string sheetName) where T : class =>
        (T?)ExcelDataParser.ParseSingleContainer(Supported(typeof(T), $"{fileName}.{sheetName}", "the generic type"), sheet);

    /// <summary>
    /// An unsupported type gives null before the file is loaded, while the overload that takes a
    /// sheet throws for it.
    /// </summary>
    public T? ParseToContainerContainsArraySeparatedByCell<T>(string filename, string sheetname) where T : class =>
        ExcelDataParser.IsContainer(typeof(T)) ? ExcelSheetBundle.Create(filename)?.ParseToContainerContainsArraySeparatedByCell<T>(sheetname) : null;

    public T? ParseToContainerContainsArraySeparatedByCell<T>(Sheet sheet, string fileName, string sheetName) where T : class =>
        (T?)ExcelDataParser.ParseToSingleContainerContainsArraySeparatedByCell(Supported(typeof(T), $"{fileName}.{sheetName}", "the generic type"), sheet);

    private void Fill(object obj, string file, IEnumerable<(PropertyInfo Property, string SheetName)> properties)
    {
        var book = Workbook.Read(LoadAsset(file)?.Bytes ?? throw new FileNotFoundException($"{file} is not found"));
        foreach (var (property, sheetName) in properties)
        {
            // The sheet is looked up before the type of the property is checked. So a missing
            // sheet throws even for a property that would otherwise be skipped because its type
            // isn't a supported collection.
            var sheet = book[sheetName] ?? throw new InvalidDataException($"'{sheetName}' in '{file}' is not found");
            if (ExcelDataParser.IsContainer(property.PropertyType))
                property.SetValue(obj, ExcelDataParser.ParseSingleContainer(property.PropertyType, sheet));
        }
    }

    /// <summary>
    /// Returns the type unchanged, so that the check can stand inside the argument list of a parser
    /// call.
    /// </summary>
    private static Type Supported(Type type, string source, string what = "first argument") =>
        ExcelDataParser.IsContainer(type) ? type : throw new NotSupportedException($"[ExcelDataFactory] : {source}. {what}{Unsupported}");

    /// <summary>
    /// Takes a function so that the work runs inside the try block. The exception isn't logged, so
    /// the caller only sees null.
    /// </summary>
    private static object? OrNull(Func<object?> load)
    {
        try
        {
            return load();
        }
        catch (Exception)
        {
            return null;
        }
    }
}
