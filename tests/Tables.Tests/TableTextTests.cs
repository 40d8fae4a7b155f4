/*
 * Checks how tables read JSON text: order and keys of rows, names in other cases, records under a
 * name, and what stays after a fault. Each test makes its own tables, so none needs another to run
 * first. Load is for texts that must be good, while the tests of bad texts look at the result,
 * Rows and Faults themselves.
 */
using Kiv.Tables.Match;
using Kiv.Tables.Skills;
using Xunit;

namespace Kiv.Tables.Tests;

public class TableTextTests
{
    [Fact]
    public void Rows_come_in_file_order_and_the_first_of_a_key_wins()
    {
        // The second row writes its number as text and its names in another case. The last row
        // repeats 7, so it is dropped and "b" stays.
        var table = Load(new MapsTable(), """[{"ID":7,"jsonPath":"b"},{"id":"3","JSONPATH":"a","unknown":[1]},{"ID":7,"jsonPath":"c"}]""");

        Assert.Equal([7, 3], table.Keys);
        Assert.Equal("b", table.GetRow(7)?.JsonPath);
        Assert.Equal("a", table.Rows[1].JsonPath);
        Assert.Empty(table.Rows[1].EnableGameMode);
        Assert.Null(table.GetRow(8));
    }

    [Fact]
    public void A_list_keeps_repeated_rows()
    {
        var table = Load(new SkillSFXTable(), """[{"SkillID":1},{"SkillID":1}]""");

        Assert.Equal(2, table.Rows.Count);
        Assert.Null(table.GetRow(2));
        Assert.Null(table.GetRow(-1));
    }

    [Fact]
    public void A_record_stands_under_its_name()
    {
        var table = Load(new InGameConfigTable(),
            """{"other":{"user_speed":[1]},"in_game":{"user_speed":[3000,4000],"bubble_expire_in_ms":2400,"revive_diamond_cost":null}}""");

        Assert.Equal([3000, 4000], table.InGame.UserSpeed);
        Assert.Equal(2400, table.InGame.BubbleExpireInMs);
        Assert.Empty(table.InGame.ReviveDiamondCost);
    }

    [Theory]
    [InlineData("{}", 0, 1)]
    [InlineData("", 0, 1)]
    [InlineData("[{\"ID\":1},\n{\"ID\":2},\n{\"ID\":\n\"x\"},{\"ID\":4}]", 2, 4)]
    [InlineData("[{\"ID\":1},\nnull]", 1, 2)]
    [InlineData("[{\"ID\":1},\n{\"ID\":\n}]", 1, 3)]
    [InlineData("[{\"ID\":1}\n,{\"ID\":2}", 2, 2)]
    public void A_faulty_text_names_the_line_and_leaves_the_rows_before_it(string text, int rows, int line)
    {
        var table = new MapsTable();

        Assert.False(table.LoadDataFromText(text));
        Assert.Equal(rows, table.Rows.Count);
        Assert.Equal(line, Assert.Single(table.Faults).Line);
    }

    [Theory]
    [InlineData("[{\"ID\":2},{\"ID\":[]}]")]
    [InlineData("<html>not found</html>")]
    public void A_faulty_newer_text_leaves_the_old_rows(string newer)
    {
        var maps = Load(new MapsTable(), """[{"ID":1}]""");
        var config = Load(new InGameConfigTable(), """{"in_game":{"bubble_expire_in_ms":2400}}""");

        // After a good load, a table changes its rows only for a text without faults, so not even
        // the good row with ID 2 gets in.
        Assert.False(maps.LoadDataFromText(newer));
        Assert.False(config.LoadDataFromText(newer));
        Assert.Equal([1], maps.Keys);
        Assert.Equal(2400, config.InGame.BubbleExpireInMs);

        Assert.True(maps.LoadDataFromText("""[{"ID":3}]"""));
        Assert.Equal([3], maps.Keys);
    }

    private static T Load<T>(T table, string text) where T : TableDataBase
    {
        Assert.True(table.LoadDataFromText(text), string.Join("\n", table.Faults));
        return table;
    }
}
