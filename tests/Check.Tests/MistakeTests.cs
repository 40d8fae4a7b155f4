/*
 * Puts deliberate mistakes into copies of the project's content and asserts which messages the
 * content checks report. Change writes an altered table below a temporary folder; Check then loads
 * the content with that folder ahead of the project's own and runs one check on it. So a test
 * makes its changes first and checks afterwards. xUnit creates an instance for each test case,
 * which gives each case a folder of its own, and Dispose deletes it. The project's files are only
 * read, but the tests depend on the rows and numbers in them.
 */
using System.Text;
using System.Text.Json.Nodes;
using Kiv.Common;
using Xunit;

namespace Kiv.Check.Tests;

public sealed class MistakeTests : IDisposable
{
    private readonly string _folder = Directory.CreateTempSubdirectory("kiv-check").FullName;
    /// <summary>
    /// A Findings is created here just to ask for its Root, the folder from which Change and Check
    /// read the project's content.
    /// </summary>
    private readonly string _root = new Findings().Root;

    public void Dispose() => Directory.Delete(_folder, recursive: true);

    /// <summary>
    /// Each entry breaks one cell. The expected text may be only a part of the message, as in "the
    /// column can have 1 to".
    /// </summary>
    [Fact]
    public void Each_wrong_value_in_a_table_is_named_with_its_row_and_what_is_allowed()
    {
        (string Table, string Row, string Column, JsonNode Value, string Expected)[] mistakes =
        [
            ("gamemodes", "2302", "ResultUIType", 99, "EResultType has no value 99; it has 0 kNone, 1 kNormal"),
            ("gamemodes", "2101", "ModeName", "GAMEMODE:NAME_TGA", "no text has the key GAMEMODE:NAME_TGA"),
            ("gamemodes", "2102", "GamePlayUIs", new JsonArray(9999), "GamePlayUITable has no row 9999"),
            ("gamemodes", "2103", "ImagePath", "UI/Nowhere", "there is no resource UI/Nowhere"),
            ("skillbuff", "10201", "BuffType", 9999, "EBuffType has no value 9999"),
            ("skillbuff", "10401", "IconSpriteName", "wrong_wya", "there is no resource UI/Icons/Skills/image/slice/wrong_wya"),
            ("skillbuff", "10601", "SoundClip", "sprnit", "ResourcePathSoundClipsTable has no row sprnit"),
            ("ingameitem", "3009", "ItemTakenEffect", 16, "EItemTakenEffect has no value 16"),
            ("chatbubbleemojis", "101", "AnimationState", "kHapy", "JOVMeshCharacter.EState has no value kHapy; it has"),
            ("trainingmenu", "49", "IconVisualType", 7, "7 means nothing here; the column can have 0, 1, 2"),
            ("gamemodes", "2104", "Duration", 60, "60 makes no sense here; the column can have 10000 to 3600000"),
            ("gamemodes", "2201", "TeamCount", 52, "52 makes no sense here; the column can have -1 to 8"),
            ("gamemodes", "2202", "PlayerCount", -12, "-12 makes no sense here; the column can have 2 to 16"),
            ("quests", "1104", "RewardCount1", -100, "-100 makes no sense here; it can't be negative"),
            ("quests", "1105", "RewardCount1", -1, "-1 makes no sense here; it can't be negative"),
            ("quests", "1104", "MaxLevel", 5, "5 is below MinLevel 6"),
            ("gamemodehours", "2", "To", 2, "2 is below From 10"),
            ("dailyshop", "4", "Weight", -5, "-5 makes no sense here; it can't be negative"),
            ("honor", "101", "Grade", "D", "EHonorGrade has no value D; it has kNone, S, A, B, C"),
            ("boxcenter", "1", "GetValue", 0, "0 makes no sense here; the column can have 1 to"),
            ("pet", "1", "VirirPrice", new JsonArray(0, 500), "it has 2 entries, but PieceCount has 10"),
            ("resourcepathprofileimages", "7000006", "Path", "UI/Nowhere", "there is no resource UI/Nowhere"),
        ];
        // Change starts from the project's file each time and overwrites the copy, so all mistakes
        // of a table must go in with one call. A call for each of the seven in gamemodes would
        // leave only the last one, in row 2202.
        foreach (var table in mistakes.GroupBy(mistake => mistake.Table))
            Change(table.Key, rows =>
            {
                // The key is spelled ID or Id, depending on the table, and is compared as text, so
                // that numbers match too. First throws if the row is gone, so no mistake is
                // skipped unnoticed. A JsonNode can have only one parent, so each entry needs a
                // value of its own.
                foreach (var mistake in table)
                    rows.First(row => $"{row!["ID"] ?? row["Id"]}" == mistake.Row)![mistake.Column] = mistake.Value;
            });

        var messages = Check(TableCheck.Run);
        foreach (var (table, row, column, _, expected) in mistakes)
            Assert.Contains(messages, message => message.Contains($"{table}.json:") && message.Contains($" {row}, {column}: {expected}"));
        // This fails if a mistake sets off a second message, or if the unchanged tables have one.
        Assert.Equal(mistakes.Length, messages.Count);
    }

    [Fact]
    public void Missing_levels_and_wrong_sums_of_experience_are_reported()
    {
        // The message is about level 3, the row that has lost its predecessor, and not about the
        // removed row itself.
        Change("skilllevel", rows => rows.Remove(rows.First(row => $"{row!["ID"]}" == "100101102")));
        Change("userexp", rows => rows[3]!["accrue_exp"] = 241);
        // Sorting makes the result independent of the order in which the check reports.
        // Assert.Collection also demands exactly two messages.
        Assert.Collection(
            Check(TableCheck.Run).Order(),
            message => Assert.EndsWith("Level 3: there is no row for level 2", message),
            message => Assert.EndsWith("Level 4: the whole experience is 241, but the levels up to here need 240", message));
    }

    /// <summary>The maps of mode 2301 give each player a number of lives. Mode 2003 ends with the last team, and mode 2202 at a score.</summary>
    [Theory]
    [InlineData(2003, false)]
    [InlineData(2202, true)]
    public void Only_modes_without_a_final_score_can_share_a_map_with_lives(int mode, bool isWrong)
    {
        // The map is found by its list of modes, which must be exactly [2301]. With mode 2003
        // added the message must stay away, with 2202 it must appear.
        Change("maps", rows => rows.First(row => row!["EnableGameMode"]!.ToJsonString() == "[2301]")!["EnableGameMode"]!.AsArray().Add(mode));
        Assert.Equal(isWrong, Check(MapCheck.Run).Exists(message => message.Contains($"so mode {mode}, which ends at a score, can't use it")));
    }

    [Fact]
    public void A_text_is_written_without_the_languages_that_have_none_and_an_empty_one_is_reported()
    {
        var file = Path.Combine(_folder, "content", "tables", "json", "i18n_all", "events.json");
        Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        // The second text is empty. Its language must be missing from the row that is read back,
        // instead of standing there with an empty value.
        TextRows.Write(_folder, "events", "TEST:WORD_LUCK", ["Good luck", "", "祝你好运"]);
        var rows = JsonNode.Parse(File.ReadAllText(file))!.AsArray();
        // By default System.Text.Json escapes characters outside ASCII, so the expected text holds
        // the codes of the four Chinese characters.
        Assert.Equal("""{"Key":"TEST:WORD_LUCK","English":"Good luck","SimplifiedChinese":"\u795D\u4F60\u597D\u8FD0"}""", rows[0]!.ToJsonString());
        // A missing language is allowed, but one that is present and empty is a mistake, so the
        // test adds the property by hand.
        rows[0]!["Korean"] = "";
        File.WriteAllText(file, rows.ToJsonString());
        Assert.Contains(Check(TextCheck.Run), message => message.Contains("events.json:1: TEST:WORD_LUCK: Korean is empty"));
    }

    /// <summary>The shop recommends the goods 120004, but they aren't a set. It doesn't recommend the set 1006.</summary>
    [Theory]
    [InlineData("kOpenShop:1003", false)]
    [InlineData("kOpenShop:120004", true)]
    [InlineData("kOpenShop:1006", true)]
    public void A_link_to_an_offer_needs_a_recommended_set(string link, bool isWrong)
    {
        // The link goes into the last row of the table, whatever that row had before. The case
        // 1003 shows that a correct link isn't reported.
        Change("promotionpage", rows => rows[^1]!["Link"] = link);
        Assert.Equal(isWrong, Check(EventCheck.Run).Exists(message => message.Contains($"the link {link} leads to no recommended set of the shop")));
    }

    /// <summary>
    /// Seven mistakes are spread over tables that four checks read, and each must lead to one
    /// message.
    /// </summary>
    [Fact]
    public void What_would_close_a_feature_for_everybody_is_reported()
    {
        Change("maps", rows => rows.First(row => $"{row!["jsonPath"]}" == "forest_bridges")!["EnableGameMode"]!.AsArray().Add(2304));
        Change("mmchapters", rows => rows[0]!["MaxStage"] = 12);
        Change("mmstages", rows =>
        {
            // ToList takes a copy first, because a JsonArray can't be changed while it is being
            // enumerated.
            foreach (var row in rows.Where(row => $"{row!["ChapterID"]}" == "2").ToList())
                rows.Remove(row);
        });
        Change("mmplayercharacter", rows => rows.Remove(rows.First(row => $"{row!["ID"]}" == "5")));
        Change("configeventshop", rows =>
        {
            rows.First(row => $"{row!["ID"]}" == "Rates")!["StringValue"] = "10%,20,30,40,50";
            // Renaming the key has the same effect as removing the row: a search for Weights finds
            // nothing.
            rows.First(row => $"{row!["ID"]}" == "Weights")!["ID"] = "Weight";
        });
        Change("configtimereward", rows => rows.First(row => $"{row!["ID"]}" == "HoursPerItem")!["IntValue"] = 0);
        // Each of the four checks gets a new Findings with freshly loaded tables, and their
        // messages are joined into one list.
        var messages = new[] { MapCheck.Run, MonsterMapCheck.Run, EventCheck.Run, CatalogueCheck.Run }.SelectMany(Check).ToList();
        Assert.All(
            ["mode 2304 needs bases", "MaxStage is 12, but its last stage in mmstages.json is 11", "chapter 2 has no stage",
                "character 5 has no row in mmplayercharacter", "Rates can have only whole numbers", "there is no row Weights",
                "HoursPerItem must be at least 1"],
            expected => Assert.Contains(messages, message => message.Contains(expected)));
        // The count rules out follow-up messages, for example further ones about chapter 2 after
        // all its stages are gone.
        Assert.Equal(7, messages.Count);
    }

    [Fact]
    public void An_item_of_a_board_without_its_number_is_reported()
    {
        // A board isn't a table, so Change can't write it. The test makes its own copy, in which
        // every "item_id" has become "id".
        var board = Path.Combine("content", "ingame", "map", "beach", "map", "beach_castles.json");
        Directory.CreateDirectory(Path.GetDirectoryName(Path.Combine(_folder, board))!);
        File.WriteAllText(Path.Combine(_folder, board), File.ReadAllText(Path.Combine(_root, board)).Replace("\"item_id\"", "\"id\""));
        Assert.Contains(new[] { MapCheck.Run, UsageCheck.Run }.SelectMany(Check), message => message.Contains("needs col, row and item_id"));
    }

    /// <summary>Some editors on Windows put a mark before the text.</summary>
    [Fact]
    public void A_table_with_a_mark_before_its_text_is_read()
    {
        // This changes no value. It only puts a copy of the table into the test's folder, where
        // the next lines need it.
        Change("maps", static _ => { });
        var file = Path.Combine(_folder, "content", "tables", "json", "maps.json");
        // ReadAllText drops a mark if there is one, and this encoding writes one, so the file
        // begins with exactly one.
        File.WriteAllText(file, File.ReadAllText(file), new UTF8Encoding(encoderShouldEmitUTF8Identifier: true));
        Assert.Empty(Check(TableCheck.Run));
    }

    /// <summary>
    /// Reads the project's table, lets the caller alter its rows and writes the result to the same
    /// relative path below the test's folder. A second call for the same table starts from the
    /// project's file again and discards the first change.
    /// </summary>
    private void Change(string table, Action<JsonArray> change)
    {
        var path = Path.Combine("content", "tables", "json", table + ".json");
        var rows = JsonNode.Parse(File.ReadAllText(Path.Combine(_root, path)))!.AsArray();
        change(rows);
        Directory.CreateDirectory(Path.GetDirectoryName(Path.Combine(_folder, path))!);
        File.WriteAllText(Path.Combine(_folder, path), rows.ToJsonString(new() { WriteIndented = true }));
    }

    /// <summary>Runs a check on the project's content, in which the files of this test replace those with the same names.</summary>
    private List<string> Check(Action<Findings> check)
    {
        // The test's folder comes first, so that its files win over those of the project. The
        // tables must be loaded before the check runs, and the new Findings keeps messages of
        // earlier calls out of the result.
        string[] folders = [Path.Combine(_folder, "content"), Path.Combine(_root, "content"), Path.Combine(_root, "artifacts", "content")];
        var findings = new Findings { Texts = new FolderTextSource(folders) };
        findings.LoadTables();
        check(findings);
        return [.. findings.Messages];
    }
}
