/*
 * Checks how tables are read and shared by the loader, and the small lookup rules of chat,
 * address, path, texture and price tables. Load parses rows into a table and hands it back without
 * sharing it. Tests of static lookups therefore pass the table on with SetTableData, while the
 * others ask the table directly.
 */
using System.Text;
using Kiv.Common;
using Kiv.Tables.Chat;
using Kiv.Tables.Config;
using Kiv.Tables.Guides;
using Kiv.Tables.Match;
using Kiv.Tables.Paths;
using Kiv.Tables.Texts;
using Xunit;

namespace Kiv.Tables.Tests;

[Collection("Loaded tables")]
public class SystemTablesTests
{
    [Fact]
    public void A_table_may_be_split_over_the_files_of_a_folder()
    {
        // The loader is shared by the whole collection, so its source is put back in the finally
        // block even when an assertion fails.
        var source = DataTableLoader.Instance.Texts;
        DataTableLoader.Instance.Texts = new Texts
        {
            ["Tables/Json/I18N_All/common"] = """[{"Key":"A","English":"a"}]""",
            ["Tables/Json/I18N_All/match"] = """[{"Key":"B","English":"b"},{"Key":"A","English":"late"},3]""",
            ["Tables/Json/I18N_All/shop"] = """[{"Key":"C","English":"c"}]""",
        };
        try
        {
            var table = new I18NAllTable();
            Assert.True(table.LoadData());
            // The files are read in order of path and the first row of a key wins, so A keeps the
            // text from common.
            Assert.Equal(["A", "B", "C"], table.Keys);
            Assert.Equal("a", table.GetRow("A")?.English);
            // The 3 in match is not a row. It costs neither the good rows of that file nor those
            // of shop; the load still succeeds, but the table is no longer whole.
            Assert.Equal("Tables/Json/I18N_All/match", Assert.Single(table.Faults).Path);
            Assert.False(table.IsWhole);
        }
        finally
        {
            DataTableLoader.Instance.Texts = source;
        }
    }

    [Fact]
    public void Members_with_odd_names_are_read()
    {
        var clips = Load(new ResourcePathSoundClipsTable(), """[{"_clipName":"pop","_filePath":"a","_packages":["GLOBAL"],"_time":"1/번"}]""");
        Assert.Equal(["GLOBAL"], clips.GetRow("pop")!.Packages);
        Assert.NotNull(Load(new SpeechTableTable(), """[{"I18N_KEY":"A:B"}]""").GetRow("A:B"));
        Assert.Equal("x", Load(new EncyclopediaPagesTable(), """[{"ID":1,"layout2_Image1":"x"}]""").Rows[0].Layout2Image1);
    }

    [Fact]
    public void A_null_among_the_rows_of_a_language_is_left_out()
    {
        var commands = Load(new ChatSettingsCommandTable(), """{"English":[{"Command":"a"},null,{"Command":"b"}]}""");
        // The null is dropped while reading, so code that walks the list can use each row without
        // a check.
        Assert.Equal(["a", "b"], commands.Row.English.Select(static row => row.Command));
    }

    [Fact]
    public void Rows_given_before_the_tables_load_stay()
    {
        ProjectTables.Load();
        var loader = DataTableLoader.Instance;
        var given = new URLsTable();
        given.LoadDataFromText("""[{"ID":1,"URL":"https://kiv.example/own"}]""");
        // A pushed table can be found at once and takes the place of the file for one run of
        // Initialized. The next run loads the project's own rows again.
        loader.PushPreLoadedTable(given);
        Assert.Same(given, loader.GetDataTable<URLsTable>());
        loader.Initialized();
        Assert.Same(given, URLsTable.Get());
        Assert.True(loader.IsLoadedDataTable(typeof(MapsTable)));
        loader.Initialized();
        Assert.NotSame(given, URLsTable.Get());
    }

    [Fact]
    public void Lists_by_language_fall_back_to_English()
    {
        var table = Load(new ChatSettingsCommandTable(),
            """{"English":[{"Command":"hi"},{"Command":""}],"Korean":[{"Command":"안녕"}],"Spanish":[{"Command":"hola"}]}""");
        Assert.Equal("안녕", table.FindIn("티코 안녕!")?.Command);
        I18N.Locale = I18N.Localization.kSpanish;
        // Spanish has a list of its own, yet the English one is used. "hola" therefore finds only
        // the empty command, which fits any text that no other command does.
        Assert.Equal("hi", table.FindIn("oh, hi there")?.Command);
        Assert.Equal("", table.FindIn("hola")?.Command);
        // The locale is shared by all tests, and the first assertion above depends on Korean.
        I18N.Locale = I18N.Localization.kKorean;
    }

    /// <summary>
    /// With a second type of 5, the third is the id of the emoji row itself. Otherwise the second
    /// is a character and the third its emoji, so 20 and 3 give row 41. A first type other than 12
    /// is no emoji.
    /// </summary>
    [Theory]
    [InlineData(12, 5, 40, 40)]
    [InlineData(12, 20, 3, 41)]
    [InlineData(12, 20, 40, null)]
    [InlineData(11, 5, 40, null)]
    public void An_item_gives_one_emoji(int type1, int type2, int type3, int? expected)
    {
        var table = Load(new ChatBubbleEmojisTable(), """[{"ID":40,"CharacterID":1,"EmojiID":1},{"ID":41,"CharacterID":20,"EmojiID":3}]""");
        Assert.Equal(expected, table.FindOfItem(type1, type2, type3)?.ID);
    }

    [Fact]
    public void Only_web_pages_are_opened()
    {
        DataTableLoader.Instance.SetTableData(
            Load(new URLsTable(), """[{"ID":1,"URL":"https://kiv.example/odds"},{"ID":2,"URL":"file:///etc/passwd"},{"ID":3}]"""));
        // A file address, a row without an address and an id without a row all give null, so
        // callers have one case to handle.
        Assert.Equal([true, false, false, false], new[] { 1, 2, 3, 4 }.Select(id => URLsTable.GetPage(id) != null));
    }

    [Fact]
    public void Bubbles_without_a_look_of_their_own_take_the_usual_one()
    {
        DataTableLoader.Instance.SetTableData(
            Load(new ResourcePathBubblesTable(), """[{"ItemID":0,"ResPath":"usual"},{"ItemID":5},{"ItemID":6,"ResPath":"star","SpritePath":"s"}]"""));
        // Item 0 holds the usual look. It serves both item 4, which has no row, and item 5, whose
        // row has no path.
        Assert.Equal(["usual", "usual", "star"], new[] { 4, 5, 6 }.Select(ResourcePathBubblesTable.Get().GetResPath));
        Assert.Equal(["Ingame/game/ballon_00", "s"], new[] { 5, 6 }.Select(BubbleResPathTableExtension.GetBubbleSpritePath));
    }

    /// <summary>
    /// This is not a plain match of the whole path: "*.png" also accepts what follows the ending,
    /// and "r*" accepts "Art", yet a folder in front of "Art/Maps/" is refused. An empty pattern
    /// does not match "Art", while a star matches even an empty path.
    /// </summary>
    [Theory]
    [InlineData("Art/Maps/*", "Art/Maps/forest/tile.png", true)]
    [InlineData("Art/Maps/*", "New/Art/Maps/tile.png", false)]
    [InlineData("*.png", "Art/tile.png.old", true)]
    [InlineData("*.png", "Art/tile.jpg", false)]
    [InlineData("r*", "Art", true)]
    [InlineData("*", "", true)]
    [InlineData("", "Art", false)]
    public void A_pattern_chooses_the_settings_of_a_texture(string pattern, string path, bool expected) =>
        Assert.Equal(expected, ConfigTextureImportSettingsTableExtension.TestWildcardMatch(pattern, path));

    [Fact]
    public void Profile_edits_get_dearer_until_the_last_price()
    {
        var table = Load(new ConfigPriceProfileEditTable(), """[{"ID":1},{"ID":2},{"ID":3,"Price":100}]""");
        // The number of edits made so far is the index of the row, so the third edit costs 100,
        // and later ones stay at the last row.
        Assert.Equal([0, 0, 100, 100], new[] { 0, 1, 2, 5 }.Select(count => table.GetNext(count)!.Price));
        Assert.Null(new ConfigPriceProfileEditTable().GetNext(0));
    }

    private static T Load<T>(T table, string text) where T : TableDataBase
    {
        // The faults become the message of the assertion, so a typing error in a test's JSON shows
        // up by itself and not as a wrong result later.
        Assert.True(table.LoadDataFromText(text), string.Join('\n', table.Faults));
        return table;
    }

    /// <summary>
    /// Serves files from memory by path. An unknown path reads as null, and the paths below a
    /// folder come sorted, which settles which of two equal keys is read first.
    /// </summary>
    private sealed class Texts : Dictionary<string, string>, ITextSource
    {
        public byte[]? Read(string path) => TryGetValue(path, out var text) ? Encoding.UTF8.GetBytes(text) : null;

        public IEnumerable<string> PathsBelow(string folder) => Keys.Where(path => path.StartsWith(folder)).Order();
    }
}
