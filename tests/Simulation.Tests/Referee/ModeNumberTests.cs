/*
 * Runs whole local matches with a few mode settings overridden in the map's JSON, to check that
 * the override reaches the rules of play. Each test builds a match with Create, steps it with Run
 * at a fixed tick, provokes an event through the match core and then reads the resulting state.
 * The constructor loads the tables first, because Create looks up the mode and a map in them. Time
 * moves only through Update, so the waits are simulated seconds.
 */
using System.Text.Json;
using System.Text.Json.Nodes;
using Kiv.Protocol;
using Kiv.Simulation.Board;
using Kiv.Simulation.Bubbles;
using Kiv.Simulation.Events;
using Kiv.Simulation.Players;
using Kiv.Simulation.Referee;
using Kiv.Tables.Match;
using Xunit;

namespace Kiv.Simulation.Tests.Referee;

/// <summary>Tests the settings of modes that a map can change.</summary>
public class ModeNumberTests
{
    private const float Tick = 1 / 60f;
    private const int Jump = 1001011, Nap = 1013011;

    public ModeNumberTests() => TestTables.Load();

    /// <summary>
    /// Each case overrides one number and pops once: a kill score of 3 yields a team score of 3,
    /// while an end or fever score of 1 is reached by that single pop.
    /// </summary>
    [Theory]
    [InlineData("""{"scoring_kill_score":3}""", 3, false, false)]
    [InlineData("""{"scoring_end_score":1}""", 1, true, false)]
    [InlineData("""{"scoring_fever_score":1}""", 1, false, true)]
    public void A_pop_counts_and_ends_or_heats_the_match(string numbers, int score, bool isOver, bool isFever)
    {
        using var match = Create(GameMode.GM_21_STANDARD_2V2, numbers);
        Run(match, 1);
        Pop(match, match.Core.Players[0], match.Core.Players[1]);
        Assert.Equal((score, isOver, isFever), (match.Ranks[0].TeamScore, match.IsOver, match.Core.EnabledFeverMode));
    }

    /// <summary>
    /// The popped player has just used a jump. Its cooldown takes longer than the return. In some
    /// cases the player then changes to another skill.
    /// </summary>
    [Theory]
    [InlineData(0, false, 10)]
    [InlineData(0, true, 12)]
    [InlineData(1, false, 0)]
    [InlineData(2, false, 15)]
    [InlineData(2, true, 0)]
    [InlineData(3, false, 15)]
    [InlineData(3, true, 15)]
    [InlineData(7, false, 0)]
    public void Cooldowns_after_a_return_follow_the_mode(int strategy, bool isExchanged, float expected)
    {
        using var match = Create(GameMode.GM_21_STANDARD_2V2, $$"""{"scoring_cooltime_reset_after_revive":{{strategy}}}""", Jump);
        Run(match, 1);
        var (killer, victim) = (match.Core.Players[0], match.Core.Players[1]);
        // The cooldown ends 20000 past the current timestamp, so it is still running when the
        // player returns.
        victim.ProcessUsedSkill(Jump, match.Core.CurrentTimestamp + 20000);
        Pop(match, killer, victim);
        // The swap happens while the victim is still dead, so the return applies the strategy to
        // the new skill.
        if (isExchanged)
            match.Core.SwapSuperSkill(victim, Nap);
        // Stops on the first tick after the dead state, so the time left is read right at the
        // return.
        while (victim.State is Player.PlayerDeadState)
            match.Update(Tick);
        Assert.True(victim.TryGetSkillAvailability(isExchanged ? Nap : Jump, out var left, out _));
        Assert.Equal(expected, left, 0.2f);
    }

    [Fact]
    public void The_last_phase_brings_new_pearls_and_the_popped_spill_the_largest_that_fit()
    {
        // Eighteen pearls reach the fever score, while an end score of 99 keeps the match running.
        // With a clover total of 0, the 4 added by fever are the pearls to count.
        using var match = Create(GameMode.GM_21_INDIV_EAT_DUMPLING,
            """{"scoring_fever_score":18,"scoring_end_score":99,"scoring_clover_total":0,"scoring_fever_clover_add":4}""");
        Run(match, 1);
        var (killer, rich) = (match.Core.Players[0], match.Core.Players[1]);
        // Clears items already on the board so that they can't enter the later count; ToList takes
        // a snapshot, as discarding may change the collection being walked.
        foreach (var pearl in match.Core.GetTileObjects<ItemObject>().ToList())
            match.Core.Events.SendEvent(new DiscardItemEventData(pearl.UID, match.Core.CurrentTimestamp));
        for (var i = 0; i < 18; i++)
            match.Core.Events.SendEvent(new ResPlayerTakeItemEventData(rich, 0, ItemObject.PearlItemID, IsSuccess: true, match.Core.CurrentTimestamp, 1));
        Run(match, 6);
        Assert.Equal(4, match.Core.GetTileObjects<ItemObject>().Count(static item => item.IsPearl));

        PlayerDeathEventData? death = null;
        match.Core.Events.RegisterEventCallback<PlayerDeathEventData>(data => death = data);
        Pop(match, killer, rich);
        // Compares order as well as content: the largest pearl comes first.
        Assert.Equal([ItemObject.HugePearlItemID, ItemObject.BigPearlItemID, ItemObject.PearlItemID], death!.DropItemList.Select(drop => drop.ItemID));
    }

    [Fact]
    public void A_flag_may_come_late()
    {
        using var match = Create(GameMode.GM_FLAG, """{"scoring_flag_first_generate_in_sec":5}""");
        Run(match, 5);
        Assert.Empty(match.Core.GetTileObjects<FlagItemObject>());
        // The extra 1.2 seconds carry the match past the 5 second mark with some margin.
        Run(match, 1.2f);
        Assert.Single(match.Core.GetTileObjects<FlagItemObject>());
    }

    [Theory]
    [InlineData(0, false)]
    [InlineData(1, true)]
    public void The_water_of_mates_may_be_harmless(int teamDamage, bool isTrapped)
    {
        using var match = Create(GameMode.GM_21_BOUNTY_3V3, $$"""{"scoring_team_damage":{{teamDamage}}}""");
        Run(match, 3);
        var (owner, mate, core) = (match.Core.Players[0], match.Core.Players[2], match.Core);
        // The bubble carries the owner's UID and team but lies on the mate's tile, so only the
        // team damage setting decides the outcome. The trapped case also shows that half a second
        // is enough for it to burst.
        var water = Bubble.Create(core, new() { Coordinate = mate.TargetCoord, OwnerUID = owner.UID, Team = owner.Team });
        core.PerformPlaceBubble(core.TileAt(mate.TargetCoord)!, water, core.CurrentTimestamp);
        Run(match, 0.5f);
        Assert.Equal(isTrapped, mate.IsInBalloonState);
    }

    private static LocalMatch Create(GameMode mode, string numbers, int superSkill = 0)
    {
        var row = GameModesTable.GetTableRow((int)mode)!;
        // Takes the first map that allows the mode and has a start for each player; First throws
        // if there is none.
        var board = MapsTable.Get()!.Rows.First(map => map.EnableGameMode.Contains(row.ID) && LocalMatch.CountStarts(map.ID) >= row.PlayerCount);
        // Adds the content object if the map lacks one, and replaces any override already there as
        // a whole.
        var map = JsonNode.Parse(LocalMatch.ReadMapFile(board.ID))!;
        (map["content"] ??= new JsonObject())["override"] = JsonNode.Parse(numbers);
        // Players are dealt to teams in turn: with two teams, indexes 0 and 2 are mates and 0 and
        // 1 are opponents. Anything the match logs throws, so it can't go unnoticed.
        return new(new()
        {
            Mode = mode,
            Map = JsonSerializer.SerializeToElement(map),
            Players =
            [
                .. Enumerable.Range(0, row.PlayerCount).Select(i =>
                    new MatchPlayer(1, i % Math.Max(1, row.TeamCount)) { Skills = superSkill > 0 ? new(superSkill, 0, 0, 0) : null }),
            ],
            Log = (message, error) => throw new InvalidOperationException(message, error),
        });
    }

    /// <summary>
    /// Makes about 60 updates per second asked for; float rounding can add one, and zero seconds
    /// makes none.
    /// </summary>
    private static void Run(LocalMatch match, float seconds)
    {
        for (var left = seconds; left > 0; left -= Tick)
            match.Update(Tick);
    }

    /// <summary>
    /// The victim must be in the balloon before the killer's touch, since the touch is what pops
    /// it. The three ticks let the results show before the caller reads them.
    /// </summary>
    private static void Pop(LocalMatch match, Player killer, Player victim)
    {
        match.Core.ChangePlayerStateForcibly<Player.PlayerInBalloonState>(victim);
        match.Core.TouchPlayer(killer, victim, isByBody: true);
        Run(match, 3 * Tick);
    }
}
