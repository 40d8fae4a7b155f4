/*
 * Checks the rules that set up a match: stepping through maps, settings overridden by a map,
 * themes, goals and minigame settings. The constructor loads the project's tables, and most tests
 * then register a few rows of their own. The test of goals reads the project's own referee rows,
 * so editing that data can change its expected scores.
 */
using System.Text.Json;
using Kiv.Tables.Match;
using Xunit;
using static Kiv.Tables.Tests.ProjectTables;

namespace Kiv.Tables.Tests;

[Collection("Loaded tables")]
public sealed class MatchRuleTests
{
    public MatchRuleTests() => ProjectTables.Load();

    [Fact]
    public void Custom_matches_step_through_maps_by_id()
    {
        Register(new MapsTable(), """
            [{"ID":12,"EnableGameMode":[103]},{"ID":3,"EnableGameMode":[103,106]},{"ID":7,"EnableGameMode":[103]}]
            """);

        // The maps of mode 103 are stepped through as 3, 7, 12 whatever their order in the table,
        // with 0 as the random map between the last and the first.
        Assert.Equal(0, CustomConfigTableExtension.NextMapId(103, 12));
        Assert.Equal(3, CustomConfigTableExtension.NextMapId(103, 0));
        Assert.Equal(12, CustomConfigTableExtension.PrevMapId(103, 0));
        // Map 5 is not in the list, and stepping back from it still finds the nearest lower id, 3.
        Assert.Equal(3, CustomConfigTableExtension.PrevMapId(103, 5));
        Assert.Equal("random_map", CustomConfigTableExtension.GetData(103, CustomConfigTableExtension.InitMapId(103))?.JsonPath);
        // Mode 106 has a single map, so it starts on that one and not on the random map.
        Assert.Equal(3, CustomConfigTableExtension.InitMapId(106));
        // A mode without maps gives back the id it was handed.
        Assert.Equal(5, CustomConfigTableExtension.NextMapId(999, 5));
    }

    [Fact]
    public void A_map_overrides_settings_for_its_match_alone()
    {
        var settings = new GameModesConfigTable.DataData { ScoringMaxHp = 1, ScoringLifeCount = 2, ZombieSkillIds = [4, 5] };
        using var map = JsonDocument.Parse("""
            {"content":{"override":{"scoring_max_hp":3,"SCORING_LIFE_COUNT":9,"zombie_skill_ids":[6],"no_such_setting":1}}}
            """);

        var match = settings.OverrideFromMapData(map.RootElement);

        // Names must match the snake case form exactly: the upper-case one is ignored and the life
        // count stays 2. An unknown name is ignored too.
        Assert.Equal((3, 2), (match.ScoringMaxHp, match.ScoringLifeCount));
        // A list is replaced, not added to, so 4 and 5 are gone.
        Assert.Equal([6], match.ZombieSkillIds);
        // The override goes into a new object. The settings are shared by later matches and must
        // keep their 1.
        Assert.Equal(1, settings.ScoringMaxHp);
    }

    [Theory]
    [InlineData("{}", true)]
    [InlineData("""{"content":{}}""", true)]
    [InlineData("""{"content":{"override":3}}""", false)]
    [InlineData("""{"content":{"override":{"scoring_max_hp":"three"}}}""", false)]
    public void An_override_of_the_wrong_kind_is_an_error_of_the_map(string text, bool isSound)
    {
        using var map = JsonDocument.Parse(text);
        var error = Record.Exception(() => new GameModesConfigTable.DataData().OverrideFromMapData(map.RootElement));

        Assert.Equal(isSound, error == null);
        // Callers can rely on a single exception type for a bad map, whichever value is wrong.
        Assert.True(error is null or JsonException);
    }

    [Theory]
    [InlineData("forest_12", true)]
    [InlineData("Ingame/Map/forest/map/forest_crossing.json", true)]
    [InlineData("forest_A1", false)]
    [InlineData("forest12", false)]
    public void A_map_file_names_its_theme(string file, bool isForest)
    {
        // The symbol has spaces around it and a capital letter, yet the lower-case file names must
        // find it.
        var themes = Register(new MapThemesTable(), """[{"ID":1,"Symbol":"Beach"},{"ID":2,"Symbol":" Forest "}]""");

        Assert.Equal(isForest ? 2 : null, themes.GetRowByFilename(file)?.ID);
    }

    [Theory]
    [InlineData(1001, 3, 7)]
    [InlineData(1001, 8, 10)]
    [InlineData(1001, 16, 10)]
    public void Goals_grow_with_the_players(int mode, int players, int score)
    {
        Assert.Equal(score, RefereeTable.Get()?.GetGoal(mode, players)?.EndScore);
    }

    [Theory]
    [InlineData(4, 3)]
    [InlineData(0, 5)]
    [InlineData(9, 5)]
    public void Minigame_settings_follow_the_difficulty(int difficulty, int expected)
    {
        // Difficulty 4 has no row and takes the nearest one below, 3, and 9 takes 5 in the same
        // way. Nothing lies at or below 0, and it gets the row of 5, not that of 1.
        var table = Register(new ConfigMinigameTable(), """
            [{"MinigameType":"kSaveBox","ConfigKey":"BoxHP","Difficulty":1,"Value":[1]},
             {"MinigameType":"kSaveBox","ConfigKey":"BoxHP","Difficulty":3,"Value":[3]},
             {"MinigameType":"kSaveBox","ConfigKey":"BoxHP","Difficulty":5,"Value":[5]}]
            """);

        Assert.Equal(expected, table.GetSetting("kSaveBox", "BoxHP", difficulty)?.Single());
    }
}
