/*
 * Checks how map JSON becomes a board: defaults, numbering, refused faults, the extra content of
 * game modes, and the words for flags. Most tests pass a tiny map through Load, which reads it
 * into a fresh SingleGameCore, and then look at tiles and lists. Loading takes in the content of
 * all modes, and only Initialize drops what the chosen mode doesn't need. MapWords is tested
 * directly, in both directions.
 */
using System.Text.Json;
using Kiv.Common;
using Kiv.Protocol;
using Kiv.Simulation.Board;
using Kiv.Simulation.World;
using Xunit;

namespace Kiv.Simulation.Tests.World;

public class MapFileTests
{
    [Fact]
    public void The_smallest_map_is_one_open_tile()
    {
        var core = Load("""{"rows":1,"cols":1,"tiles":[{}]}""");

        var tile = core.TileAt(new StCellCoord(0, 0))!;
        Assert.Equal(100u, tile.UID);
        // A tile without any properties is open on all sides, and -1 stands for "no group".
        Assert.Equal((ECellGridSet.kAll, ECellGridSet.kAll), (tile.OpenGround, tile.OpenAir));
        Assert.Equal((-1, -1, false), (tile.WarpGroup, tile.StartingGroup, tile.IsStarting));
        Assert.Null(core.TileAt(new StCellCoord(1, 0)));
    }

    [Fact]
    public void Tiles_run_from_the_lower_left_and_name_their_objects()
    {
        // Tiles fill row 0 from left to right, then row 1. With two columns, the third entry is
        // (0, 1) and the fourth (1, 1).
        var core = Load("""
            {"rows":2,"cols":2,"theme":"test","trigger":"Rain","tiles":[
                {"ground_open":"none left","air_open":"up all","surface":"flow_left"},
                {"starting":true,"starting_type":"SECONDARY","starting_group":1},
                {"starting":true,"trigger":"Player_Enter object_exit","trigger_data":"x","warp_group":3},
                {"objects":[{"key":"moss"},{"key":"wall","tag":"t"},{"key":"box"}],"trigger_data":"lost"}]}
            """);

        var first = core.TileAt(new StCellCoord(0, 0))!;
        // Words add up: "none" adds nothing to "left", and "all" already includes "up".
        Assert.Equal((ECellGridSet.kLeft, ECellGridSet.kAll), (first.OpenGround, first.OpenAir));
        Assert.Equal(EMapSurfaceType.kFlowLeft, first.Surface);
        // Primary start cells come before secondary ones.
        Assert.Equal([new StCellCoord(0, 1), new StCellCoord(1, 0)], core.Startings);
        Assert.Equal([new StCellCoord(0, 1)], core.WarpGroups[3]);
        // The map says "Rain", so triggers are compared without regard to case and kept in lower
        // case.
        Assert.Equal("rain", core.Trigger);

        var last = core.TileAt(new StCellCoord(1, 1))!;
        // This tile has trigger_data but no trigger, so the data is dropped.
        Assert.Equal("", last.TriggerData);
        // Decorations get UIDs that only this client uses. The other objects are numbered after their tile.
        Assert.Equal([last.UID + 1, last.UID + 2], last.Objects.Skip(1).Select(tileObject => tileObject.UID));
        Assert.Equal("t", last.Objects[1].Tag);
        Assert.Same(last.Objects[2], core.GetTileObject<TileObject>(last.UID + 2));
    }

    /// <summary>
    /// Each map has one fault, and the second string must occur in the message, so that the faulty
    /// field, cell or number can be found. With 65536 rows and columns, the product is 2^32, which
    /// is 0 in 32 bits and would seem to fit the empty list of tiles. The two spaces in "left
    /// right" enclose an empty word, which is no valid side.
    /// </summary>
    [Theory]
    [InlineData("""{"rows":2,"cols":1,"tiles":[{}]}""", "1x2")]
    [InlineData("""{"rows":0,"cols":1,"tiles":[]}""", "0 rows")]
    [InlineData("""{"rows":1,"tiles":[{}]}""", "0 columns")]
    [InlineData("""{"rows":65536,"cols":65536,"tiles":[]}""", "65536")]
    [InlineData("""{"rows":1,"cols":1,"tiles":[7]}""", "(0,0)")]
    [InlineData("""{"rows":1,"cols":1,"tiles":[{"ground_open":"left  right"}]}""", "ground_open")]
    [InlineData("""{"rows":1,"cols":1,"tiles":[{"surface":"Ice"}]}""", "surface")]
    [InlineData("""{"rows":1,"cols":1,"tiles":[{"trigger":""}]}""", "trigger")]
    [InlineData("""{"rows":1,"cols":1,"tiles":[{"warp_group":"a"}]}""", "wrong kind")]
    [InlineData("""{"rows":1,"cols":1,"theme":"test","tiles":[{"objects":[{"key":"tree"}]}]}""", "tree")]
    [InlineData("""{"rows":1,"cols":1,"tiles":[{}],"content":{"basements":[{"col":0,"row":1}]}}""", "row 1")]
    [InlineData("""{"rows":1,"cols":1,"tiles":[{}],"content":{"seize_mode":{}}}""", "seize_zone")]
    [InlineData("""{"rows":1,"cols":1,"tiles":[{}],"content":{"dominion_mode":{"dominion_zone":[{"left_bottom":[1]}]}}}""", "left_bottom")]
    public void A_map_with_a_fault_is_refused_by_name(string map, string name)
    {
        var error = Assert.Throws<MapException>(() => Load(map));
        Assert.Contains(name, error.Message);
    }

    [Fact]
    public void Borders_part_the_areas_of_the_teams()
    {
        const string Tiles = """
            "rows":1,"cols":5,"tiles":[{"starting":true,"starting_group":0},{},{},{},{"starting":true,"starting_group":1}]
            """;
        // The border at column 2 leaves columns 0 and 1 to one team and 3 and 4 to the other. The
        // border cell itself belongs to neither, hence two areas of two cells.
        var core = Load($$"""{ {{Tiles}},"content":{"borders":[{"col":2,"row":0}]} }""");
        Assert.Equal([2, 2], core.TeamAreaList.Select(area => area.Count));

        // Without a border, both starting cells lie in one connected area, which can't be split
        // between the teams.
        var error = Assert.Throws<MapException>(() => Load($$"""{ {{Tiles}},"content":{"borders":[]} }"""));
        Assert.Contains("border", error.Message);
    }

    [Fact]
    public void Content_brings_waves_bases_and_marks()
    {
        var core = Load("""
            {"rows":1,"cols":3,"tiles":[{},{},{}],"content":{"type":"spout",
                "waves":[{"time_pct":30},{"time_pct":90,"bubbles":[{"col":1,"tag":"a"},5]},{"time_pct":60}],
                "basements":[{"col":1,"row":0,"team":1}],
                "navigations":[{"col":-1,"row":0},{"col":2,"row":0,"property":"goal"}]}}
            """);

        // Waves are sorted from the highest time_pct down, whatever their order in the file, and
        // percentages become fractions.
        Assert.Equal([0.9f, 0.6f, 0.3f], core.SpoutWaveData.Select(wave => wave.TimePct));
        // The 5 isn't an object and is passed over, which leaves one bubble. Its tag "a" gets the
        // prefix "spout_".
        Assert.Equal("spout_a", Assert.Single(core.SpoutWaveData[0].WaveBubbleList).Tag);
        Assert.Same(core.TileAt(new StCellCoord(1, 0))!.FlagBase, Assert.Single(core.FlagBases));
        Assert.True(core.FixFlagSpeed);
        // The mark at column -1 is off the board and is skipped, whereas a base off the board
        // makes the map invalid. A mark without a team counts as an ally, here of team 7.
        Assert.True(Assert.Single(core.Navigations).IsAlly(7));
    }

    [Theory]
    [InlineData(ScoringMatchType.SMT_TEAM_EAT_DUMPLING, 0, false)]
    [InlineData(ScoringMatchType.SMT_TEAM_MOVE_DUMPLING, 1, false)]
    [InlineData(ScoringMatchType.SMT_TEAM_DOMINATION, 0, true)]
    [InlineData(ScoringMatchType.SMT_INVALID, 1, true)]
    public void A_match_keeps_only_the_goals_of_its_own_mode(ScoringMatchType type, int bases, bool hasZones)
    {
        var core = Load("""
            {"rows":1,"cols":2,"tiles":[{},{}],"content":{"basements":[{"col":1,"row":0}],
                "dominion_mode":{"seize_time":1,"dominion_zone":[{"left_bottom":[0,0],"right_top":[1,0]}]}}}
            """);

        // Loading has read both the base and the zone. This step removes those that the match type
        // doesn't use, while SMT_INVALID keeps both.
        core.Initialize(GameCore.StInitializerConfigure.Default with { ScoringMatchType = type });

        // The base must vanish from its tile as well as from the list, or the two would disagree.
        Assert.Equal((bases, bases > 0, hasZones), (core.FlagBases.Count, core.TileAt(new StCellCoord(1, 0))!.FlagBase != null, core.DominionInfo != null));
    }

    [Fact]
    public void Words_are_written_as_they_are_read()
    {
        Assert.Equal("left up", MapWords.Write(ECellGridSet.kLeft | ECellGridSet.kUp));
        Assert.Equal(("none", "all"), (MapWords.Write(ECellGridSet.kNone), MapWords.Write(ECellGridSet.kAll)));
        // The normal surface has no word, just as a tile without "surface" has none.
        Assert.Null(MapWords.Write(EMapSurfaceType.kNormal));
        // Reading and writing back must give the same text, including the order of several words.
        foreach (string words in new[] { "pipe_down spike_left", "hpcon", "spit_bubble", "water_movable zombie_warp" })
        {
            Assert.True(MapWords.TryParseSpecialty(words, out var specialty));
            Assert.Equal(words, MapWords.Write(specialty));
        }
    }

    /// <summary>
    /// Only loads the map. A test that depends on the kind of match has to call Initialize itself.
    /// </summary>
    private static SingleGameCore Load(string map)
    {
        var core = new SingleGameCore();
        core.LoadMap(JsonDocument.Parse(map).RootElement, TestTables.Constants);
        return core;
    }
}
