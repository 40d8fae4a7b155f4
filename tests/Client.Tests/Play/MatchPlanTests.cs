/*
 * Checks how a match plan comes from the settings file and the command line, and that each plan
 * can be played. MatchOptions reads the file or parses the options, With changes single things of
 * a plan, and Then moves on to the next match. Make builds a LocalMatch from the result, so a plan
 * passes only if its board really takes its players. Faulty input must give exactly one
 * understandable line, and a faulty file leaves the defaults in force.
 */
using Kiv.Client.Launch;
using Kiv.Client.Match;
using Kiv.Engine.Content;
using Kiv.Engine.Input;
using Kiv.Protocol;
using Kiv.Simulation.Referee;
using Kiv.Tables.Match;
using Kiv.Tables.Texts;
using Xunit;

namespace Kiv.Client.Tests.Play;

public class MatchPlanTests
{
    [Fact]
    public void Again_brings_every_board_of_the_settings_file_in_turn()
    {
        using var host = new ClientHost();
        GameStart.Prepare(host.Host, ["en"]);
        var plan = MatchOptions.Read(host.Host.Resources, Assert.Fail);
        Assert.NotEmpty(plan.Next);
        var boards = new HashSet<(GameMode, int)>();
        // With n entries in Next, n + 1 plans are played, the first included. The count is read
        // anew from each plan, so the loop relies on Then keeping its length. After the last step
        // the plan is back on a board already seen, as the check below the loop wants.
        for (var match = 0; match <= plan.Next.Count; match++, plan = plan.Then())
        {
            Assert.True(boards.Add((plan.Mode, plan.Map)), "the same board came twice");
            Assert.Equal(1, plan.Players[plan.Me].Character);
            Make(plan);
        }
        Assert.Contains((plan.Mode, plan.Map), boards);
    }

    /// <summary>
    /// The numbers are the expected count of players and the user's seat. A mode alone brings its
    /// own count, as 2002 does with 6, and someone who only watches has seat -1.
    /// </summary>
    [Theory]
    [InlineData("--mode 2002", 6, 0)]
    [InlineData("--players 3 --level 7 --map 7", 3, 0)]
    [InlineData("--watch yes --players 5", 5, -1)]
    [InlineData("--players 16", 16, 0)]
    [InlineData("--mode 2205 --players 4 --character 12", 4, 0)]
    public void Options_change_single_things(string options, int players, int me)
    {
        using var host = new ClientHost();
        host.Prepare();
        var plan = MatchPlan.Default.With(options.Split(' '));
        Assert.Equal((players, me), (plan.Players.Count, plan.Me));
        Make(plan);
    }

    /// <summary>Two friends at the keyboard, who sit on the named seats of the first match.</summary>
    [Theory]
    [InlineData(1, 2)]
    [InlineData(2, 3)]
    public void Friends_and_rivals_at_the_keyboard_remain_so(int one, int other)
    {
        using var host = new ClientHost();
        GameStart.Prepare(host.Host, ["en"]);
        // Share gives keys of their own to the two seats, which makes three people together with
        // the user.
        var plan = Share(MatchOptions.Read(host.Host.Resources, Assert.Fail), one, other);
        var sides = Sides(plan);
        for (var match = 0; match <= plan.Next.Count; match++, plan = plan.Then())
        {
            Assert.Equal(sides, Sides(plan));
            Make(plan);
        }
        // Three people fit into mode 102 with three seats. When a single friend from a later seat
        // has to fit into a match for two, he moves to seat 1. Three people in two seats is an
        // error, since nobody at the keyboard may be dropped.
        Assert.Equal(3, plan.With(["--mode", "102"]).Players.Count);
        Assert.Equal([0, 1], Share(MatchPlan.Default, other).With(["--players", "2"]).People);
        Assert.Contains("3 people", Assert.Throws<FormatException>(() => plan.With(["--players", "2"])).Message);

        // In a mode without sides, this is the side that they will have again in the next match.
        static bool[] Sides(MatchPlan plan) => [.. plan.People.Skip(1).Select(person => plan.Players[person].Team == plan.Players[0].Team).OrderDescending()];
    }

    [Fact]
    public void Every_mode_that_the_help_names_finds_a_board()
    {
        using var host = new ClientHost();
        host.Prepare();
        // The help is read while the locale is Korean and the names while it is English, so the
        // help must carry the English names whatever the locale is.
        I18N.Locale = I18N.Localization.kKorean;
        var help = MatchOptions.Help;
        I18N.Locale = I18N.Localization.kEnglish;
        foreach (var mode in GameModesTable.Get()!.Rows.Where(static row => row.PlayerCount > 1))
        {
            Assert.Contains($"{mode.ID}  {I18N.Get(mode.ModeName)}", help);
            Make(MatchPlan.Default.With(["--mode", $"{mode.ID}"]));
        }
    }

    [Fact]
    public void A_board_file_is_played_by_its_path()
    {
        using var host = new ClientHost();
        host.Prepare();
        var path = Path.Combine(host.UserFolder, "draft.json");
        // The bytes of map 7 are written as a file of their own. The plan then has map 0 and the
        // path, and the match needs the bytes themselves as Map. The theme "beach" shows that the
        // board was really read.
        File.WriteAllBytes(path, LocalMatch.ReadMapFile(7));
        var plan = MatchPlan.Default.With(["--map", path]);
        Assert.Equal((0, path), (plan.Map, plan.Board));
        using var made = new LocalMatch(new LocalMatchSettings
        {
            Mode = plan.Mode, MapID = plan.Map, Map = plan.ReadBoard(), Players = [.. plan.Players.Select((player, i) => player.ToMatchPlayer(i == plan.Me))],
        });
        Assert.Equal("beach", made.Core.Theme);
    }

    /// <summary>
    /// Several cases lie just outside a range: 17 players of at most 16, level 0 of at least 1.
    /// "-5" must be taken as the value of --seconds although it starts with a dash, and "--map" at
    /// the end has no value at all.
    /// </summary>
    [Theory]
    [InlineData("--map nowhere.json", "there is no map nowhere.json")]
    [InlineData("--players 17", "--players takes a number from 2 to 16, not '17'")]
    [InlineData("--players two", "not 'two'")]
    [InlineData("--level 0", "from 1 to 10")]
    [InlineData("--seconds -5", "--seconds takes")]
    [InlineData("--character 14", "there is no character 14")]
    [InlineData("--mode 5", "there is no mode 5")]
    [InlineData("--mode 2205 --map 18", "map 18 lacks")]
    [InlineData("--mode 701 --map 1", "map 1 lacks")]
    [InlineData("--mode 2206 --players 16", "no map of mode 2206 has room for 16")]
    [InlineData("--map 1 --players 5", "map 1 has room for 4 players, not 5")]
    [InlineData("--colour red", "there is no option --colour")]
    [InlineData("--watch maybe", "yes or no")]
    [InlineData("--map", "--map has no value")]
    public void A_wrong_option_gets_one_line(string options, string line)
    {
        using var host = new ClientHost();
        host.Prepare();
        var errors = new StringWriter();
        Assert.Null(MatchOptions.Parse(host.Host.Resources, options.Split(' '), TextWriter.Null, errors));
        // Single makes sure that one mistake gives one line and no trail of further complaints.
        Assert.Contains(line, Assert.Single(errors.ToString().Split('\n', StringSplitOptions.RemoveEmptyEntries)));
    }

    /// <summary>
    /// Seats count from 0, so seat 4 is one too many for the four default players. The player who
    /// sets only Bubble keeps the usual keys for the rest, so Left collides with the first
    /// person's. The last case shows that later matches in Next are checked at reading too, not
    /// when their turn comes.
    /// </summary>
    [Theory]
    [InlineData("", "line 1")]
    [InlineData("{\n\"Map\": \"x\" }", "line 2 can't be read at Map")]
    [InlineData("{ \"Players\": [ { \"Char", "can't be read")]
    [InlineData("{ \"Players\": null }", "at Players")]
    [InlineData("{ \"Players\": [ {}, null ] }", "a player is empty")]
    [InlineData("{ \"Me\": 4 }", "there is no player 4")]
    [InlineData("{ \"Players\": [ {}, { \"Keys\": { \"Bubble\": [\"B\"] } } ] }", "two people have the key Left")]
    [InlineData("{ \"Next\": [ { \"Mode\": 2101, \"Map\": 1 } ] }", "map 1 has room for 4 players")]
    public void A_faulty_settings_file_is_named_and_the_defaults_are_played(string text, string line)
    {
        using var host = new ClientHost();
        host.Prepare();
        Directory.CreateDirectory(Path.Combine(host.UserFolder, "configs"));
        File.WriteAllText(Path.Combine(host.UserFolder, "configs", "localmatch.json"), text);
        var warnings = new List<string>();
        // Same asks for the Default object itself: one fault discards the whole file, not just the
        // faulty entry.
        Assert.Same(MatchPlan.Default, MatchOptions.Read(new Resources(host.UserFolder), warnings.Add));
        Assert.Contains(line, Assert.Single(warnings));
    }

    private static MatchPlan Share(MatchPlan plan, params int[] friends)
    {
        // Key.H + i gives each seat a different letter. All actions of one person share that
        // letter, which is enough to keep people from having a key in common.
        return plan with { Players = [.. plan.Players.Select((player, i) => friends.Contains(i) ? player with { Keys = KeysOf(Key.H + i) } : player)] };

        static GameKeys KeysOf(Key key) =>
            new() { Left = [key], Right = [key], Up = [key], Down = [key], Bubble = [key], BasicSkill1 = [key], BasicSkill2 = [key], SuperSkill = [key] };
    }

    private static void Make(MatchPlan plan)
    {
        // The match is built for real and disposed at once. A board or mode that doesn't fit the
        // plan shows up here.
        using var made = new LocalMatch(new LocalMatchSettings
        {
            Mode = plan.Mode, MapID = plan.Map, Players = [.. plan.Players.Select((player, i) => player.ToMatchPlayer(i == plan.Me))],
        });
        Assert.Equal(plan.Players.Count, made.Core.PlayerCount);
    }
}
