/*
 * Checks how sheets of a workbook become lists, arrays, dictionaries and objects with marked
 * properties. Book builds a small xlsx file in memory from rows of text, and the tests hand it to
 * the factory or, for marked properties, put it in a folder that the host reads. The expected
 * values show where reading stops, which faults throw and which give null.
 */
using System.IO.Compression;
using System.Security;
using Kiv.Client.Util;
using Kiv.Engine.Content;
using Xunit;

namespace Kiv.Client.Tests.Util;

public class SpreadsheetTests
{
    private static ExcelDataFactory Factory => ExcelDataFactory.Instance;

    public sealed class Toy
    {
        /// <summary>
        /// The defaults differ from what the sheet holds, so a field that was left alone can be
        /// told from one that was filled.
        /// </summary>
        public int Id = -1;
        public bool IsNew = true;
        public int[] Sizes = [7];
        public string[] Tags = [];
        public string Hidden = "";
    }

    public sealed class Catalogue
    {
        [ExcelData("book", "Toys")]
        public int[]? Numbers { get; set; }

        [ExcelData("book", "Missing")]
        public int[]? Others { get; set; }
    }

    [Fact]
    public void Records_are_filled_from_the_columns_up_to_the_first_empty_header_and_row()
    {
        // The empty fifth header ends the columns, so Hidden stays empty, and the row without a
        // first cell ends the records, so 4 is not read. Of the tags only those with both quotes
        // count, which drops c. Missing cells leave the default, as in the 7 of the second toy.
        var book = Book("Id|IsNew|Sizes|Tags||Hidden", "1|FALSE|1;2;3|\"a\" x \"b\" \"c||x", "2|yes", "|0", "4");
        var toys = Factory.ParseToContainer<List<Toy>>(book, "Toys")!;
        Assert.Equal(
            ["1 False 1;2;3 a,b ", "2 True 7  "],
            toys.Select(toy => $"{toy.Id} {toy.IsNew} {string.Join(';', toy.Sizes)} {string.Join(',', toy.Tags)} {toy.Hidden}"));
    }

    [Fact]
    public void Dictionaries_keep_the_first_of_two_texts_and_refuse_two_numbers()
    {
        var book = Book("key|Id", "1|10|11", "1|20");
        // A repeated text key keeps its first value, 10, and drops 20. The same rows with a number
        // as key throw.
        Assert.Equal(new() { ["1"] = 10 }, Factory.LoadExcelForContainer<Dictionary<string, int>>(book, "book", "Toys"));
        Assert.Throws<ArgumentException>(() => Factory.LoadExcelForContainer<Dictionary<int, Toy>>(book, "book", "Toys"));
        var sheet = Workbook.Read(book)["Toys"]!;
        // Here the values of a row are gathered cell by cell, including the 11 that stands under
        // no header.
        Assert.Equal([10, 11], Factory.ParseToContainerContainsArraySeparatedByCell<Dictionary<string, int[]>>(sheet, "book", "Toys")!["1"]);
    }

    [Fact]
    public void Cells_in_brackets_and_names_of_columns_are_read()
    {
        Assert.Equal(["1", "two", "", "3"], ExcelDataParser.UnpackStructure("(1,\"two\",,3)"));
        // Columns count from 0 in base 26 without a zero digit: ZZ is 26 * 26 + 25 = 701.
        Assert.Equal([0, 25, 26, 701], "A Z AA ZZ".Split(' ').Select(ExcelDataParser.ConvertColumn));
    }

    [Fact]
    public void Faults_name_their_cell_or_give_null()
    {
        // An array has no header row, so x in the third row is cell A3.
        var error = Assert.Throws<InvalidDataException>(() => Factory.ParseExcelToContainer(typeof(int[]), Book("1", "2", "x"), "Toys"));
        Assert.Equal("A3 in Toys is invalid value", error.Message);
        // Bytes that are no workbook give null, while an unsupported container type throws.
        Assert.Null(Factory.LoadExcelForContainer<int[]>([1, 2, 3], "book", "Toys"));
        Assert.Throws<NotSupportedException>(() => Factory.LoadExcelForContainer<string>(Book("1"), "book", "Toys"));
    }

    [Fact]
    public void An_object_keeps_what_was_filled_before_a_missing_sheet()
    {
        var folder = Directory.CreateTempSubdirectory("kiv-book");
        File.WriteAllBytes(Path.Combine(folder.FullName, "book.xlsx"), Book("1", "2"));
        using var program = new ClientHost(new Resources(folder.FullName));
        // The host is disposed at the end of the test, so the folder is removed only then.
        program.Ended += () => folder.Delete(recursive: true);
        // The missing sheet is reported as an error of the host and not thrown, so it has to be
        // announced before loading.
        program.ExpectError("'Missing' in 'book' is not found");
        var catalogue = new Catalogue();
        Factory.LoadExcel(catalogue, unload: true);
        Assert.Equal([1, 2], catalogue.Numbers!);
        Assert.Null(catalogue.Others);
    }

    /// <summary>Creates a workbook with one sheet, "Toys". Bars separate the cells of a row.</summary>
    private static byte[] Book(params string[] rows)
    {
        const string Main = "http://schemas.openxmlformats.org/spreadsheetml/2006/main";
        const string Links = "http://schemas.openxmlformats.org/officeDocument/2006/relationships";
        // Empty cells are left out of the XML, as the cell reference already tells the column. One
        // letter is used for it, so a row can have at most 26 cells.
        var cells = rows.Select((row, y) => $"<row r='{y + 1}'>" + string.Concat(row.Split('|').Select((cell, x) =>
            cell == "" ? "" : $"<c r='{(char)('A' + x)}{y + 1}' t='inlineStr'><is><t>{SecurityElement.Escape(cell)}</t></is></c>")) + "</row>");
        var bytes = new MemoryStream();
        // The archive writes its directory when it is disposed, so the bytes may be taken only
        // after this block.
        using (var zip = new ZipArchive(bytes, ZipArchiveMode.Create))
        {
            Add("xl/workbook.xml", $"<workbook xmlns='{Main}' xmlns:r='{Links}'><sheets><sheet name='Toys' sheetId='1' r:id='a'/></sheets></workbook>");
            Add("xl/_rels/workbook.xml.rels", "<Relationships xmlns='http://schemas.openxmlformats.org/package/2006/relationships'>"
                + $"<Relationship Id='a' Type='{Links}/worksheet' Target='sheet.xml'/></Relationships>");
            Add("xl/sheet.xml", $"<worksheet xmlns='{Main}'><sheetData>{string.Concat(cells)}</sheetData></worksheet>");

            void Add(string name, string xml)
            {
                // In Create mode an entry must be closed before the next one is made, which the
                // using does at the end of each call.
                using var writer = new StreamWriter(zip.CreateEntry(name).Open());
                writer.Write(xml);
            }
        }
        return bytes.ToArray();
    }
}
