/*
 * Plays many matches in parallel and prints, for each form, behaviour and mode, how the mates
 * helped or harmed the player at index 0. That player either plays as a newcomer or is led by
 * Follower, which only walks near the mate at index 2. Play drives one match tick by tick; event
 * handlers and the loop fill one End together, and Run sums these up. Each match has its own core,
 * searches and End, so the parallel matches share none of them.
 */
using System.Numerics;
using Kiv.Common;
using Kiv.Protocol;
using Kiv.Simulation.Bots;
using Kiv.Simulation.Events;
using Kiv.Simulation.Movement;
using Kiv.Simulation.Players;
using Kiv.Simulation.Referee;

namespace Kiv.Bench;

/// <summary>
/// Measures what a person's team-mates are worth: how often they free the person, how much they play while the person follows one of them, and how
/// often their water traps the person.
/// </summary>
internal static class MatesBench
{
    private const int Matches = 40, Mate = 2, Reach = 5;

    /// <summary>So many seconds after a trap, the water is gone, and mates can set out.</summary>
    private const float Dry = 0.7f;

    /// <summary>
    /// The first two entries have the same form and differ only in whether it is the player's first
    /// match.
    /// </summary>
    private static readonly (string Label, int Form, bool IsFirst)[] Forms =
        [("first match", 0, true), ("form 0", 0, false), ("form 4", 4, false), ("form 6", 6, false), ("form 11", 11, false)];

    private static readonly (string Name, GameMode Mode, int Players, int Teams, int[] Maps)[] Modes =
        [.. BotsBench.Modes.Where(mode => mode.Name is "splash 2-2" or "splash 4-4")];

    [Bench("mates")]
    private static void Run(Report report)
    {
        Tournament.LoadTables();
        foreach (var (label, form, isFirst) in Forms)
        {
            // Without a distance, the person plays.
            foreach (int? distance in new int?[] { null, 1, 3 })
            {
                foreach (var (name, mode, players, teams, maps) in Modes)
                {
                    // Map and number depend only on i, so match i has the same ones for each form
                    // and distance, and the printed lines can be compared.
                    var ends = Enumerable.Range(0, Matches).AsParallel().Select(i => Play(
                        NewcomerBench.Create(mode, maps[i % maps.Length], players, teams, own: 2, form, isFirst, (ulong)i + 1), distance)).ToList();
                    // The rate divides the sum of bubbles by the sum of free seconds, so longer
                    // matches weigh more: 30 bubbles in 120 free seconds are 15 a minute.
                    Console.WriteLine($"{name}, {label}, {(distance is { } cells ? $"follows at {cells}" : "plays")}: "
                        + $"{ends.Sum(end => end.Freed)} freed and {ends.Sum(end => end.Popped)} popped of {ends.Sum(end => end.InReach)} in reach of a mate; "
                        + $"the mate places {ends.Sum(end => end.Bubbles) * 60 / ends.Sum(end => end.FreeSeconds):0.0} bubbles a minute, "
                        + $"pauses for {ends.Average(end => end.Pause):0} s; mates' water alone traps {ends.Average(end => end.ByMates):0.00} times a match");
                }
            }
        }
    }

    private static End Play(LocalMatchSettings settings, int? distance)
    {
        using var match = new LocalMatch(settings);
        var (core, end) = (match.Core, new End());
        var (me, mate, board) = (core.Players[0], core.Players[Mate], (AISystem)core.AICommonDataProvider!);
        var (follower, search) = (new Follower(me, mate, board), new CellSearch(board));
        me.SetAIPattern(isAI: false, 0, 0, 0);
        ((AIView)core.AIViews[0]).IsActive = distance == null;
        // The time of the last trap, whether a mate could reach the person in it, and the mate's
        // free time since its last bubble. The handlers and the loop share these.
        var (trapped, isInReach, pause) = (0f, false, 0f);
        core.Events.RegisterEventCallback<PlacedBubbleEventData>(placed =>
        {
            if (placed.PlayerWhoPlacedBubbleUID == mate.UID)
                (end.Bubbles, pause) = (end.Bubbles + 1, 0);
        });
        // A new trap starts without a verdict on reach; the loop gives it once the water is gone.
        // Traps by mates count whether or not a mate is in reach.
        core.Events.RegisterEventCallback<InBubbledEventData>(trap =>
        {
            if (trap.TargetPlayer == me)
                (trapped, isInReach, end.ByMates) = (core.CurrentTime, false, end.ByMates + (RowBench.IsByMates(trap, core.Players) ? 1 : 0));
        });
        // Counts only a rescue by someone else, and only if the trap was counted in InReach
        // before, so Freed and Popped are parts of InReach.
        core.Events.RegisterEventCallback<PlayerEscapedEventData>(escape =>
            end.Freed += isInReach && escape.EscapedPlayer == me && escape.Saviour != null ? 1 : 0);
        core.Events.RegisterEventCallback<PlayerDeathEventData>(death => end.Popped += isInReach && death.DeadPlayer == me ? 1 : 0);
        while (!match.IsOver)
        {
            if (distance is { } cells)
                follower.Walk(cells);
            else
                NewcomerBench.Hold(match);
            match.Update(1 / 60f);
            // Cleared only after the update, so that handlers called during it still see the flag
            // when the person is freed or popped.
            if (!me.IsInBalloonState)
                isInReach = false;
            else if (!isInReach && core.CurrentTime > trapped + Dry && core.CurrentTime <= trapped + Dry + 1 / 60f)
            {
                // The window is one tick wide, so reach is judged once for each trap: one at 10 s
                // is checked at the first tick after 10.7 s. Whoever is out of the bubble by then
                // doesn't count.
                isInReach = core.Players.Exists(IsNear);
                end.InReach += isInReach ? 1 : 0;
            }
            // Time in which the mate is trapped or dead neither adds to the pause nor ends it: 4 s
            // free, 5 s trapped and 3 s free without a bubble make a pause of 7 s.
            if (mate.State is not Player.PlayerNeutralState)
                continue;
            end.FreeSeconds += 1 / 60f;
            pause += 1 / 60f;
            end.Pause = Math.Max(end.Pause, pause);
        }
        return end;

        bool IsNear(Player other)
        {
            if (other == me || other.Team != me.Team || other.State is not Player.PlayerNeutralState)
                return false;
            // Searches from the mate's cell, since it is the mate who has to walk.
            search.Run(other, other.TargetCoord, Reach, 0);
            return search.IsFound(board.IndexOf(me.TargetCoord));
        }
    }

    /// <summary>Walks near a mate, avoids water, and does nothing else.</summary>
    private sealed class Follower(Player me, Player mate, AISystem board)
    {
        private readonly CellSearch _search = new(board);
        private readonly CellSteering _steering = new();
        private readonly List<StCellCoord> _path = [];

        public void Walk(int distance)
        {
            if (me.State is not Player.PlayerNeutralState || !me.CanHandleControl)
                return;
            _search.Run(me, me.TargetCoord, int.MaxValue, margin: 200);
            var (best, lowest) = (board.IndexOf(me.TargetCoord), float.MaxValue);
            foreach (var cell in _search.Found)
            {
                // A cell of deviation from the wanted distance costs as much as ten steps. At
                // distance 1, a cell next to the mate and six steps away rates 6, while staying
                // two cells from the mate rates 10. If all cells found are threatened, the
                // person's own cell remains the choice.
                var rate = _search.StepsTo(cell) + 10 * Math.Abs(StCellCoord.CalcBetweenCellCount(board.CellAt(cell), mate.TargetCoord) - distance);
                if (!board.IsThreatened(cell) && rate < lowest)
                    (best, lowest) = (cell, rate);
            }
            _search.CopyPath(best, _path);
            // The path starts with the next cell to enter, or with the person's own cell if that
            // is the best. In that case the person still walks until it is within 0.2 of the
            // centre, and only then stops.
            var isEnd = _path[0] == me.TargetCoord;
            if (!isEnd || Vector2.Distance(me.Position, me.TargetCoord.Center) > 0.2f)
                me.Role!.TriggerMoveForward(_steering.Steer(me, me.TargetCoord, _path[0], isEnd) ?? me.FacingAngle);
            else
                me.StopMoving();
        }
    }

    private sealed class End
    {
        public int InReach { get; set; }

        public int Freed { get; set; }

        public int Popped { get; set; }

        public int Bubbles { get; set; }

        public float FreeSeconds { get; set; }

        /// <summary>The longest time without a bubble of the mate, while the mate was free.</summary>
        public float Pause { get; set; }

        public int ByMates { get; set; }
    }
}
