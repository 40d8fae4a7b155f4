using Kiv.Protocol;
using Kiv.Simulation.Referee;
using Kiv.Simulation.World;

namespace Kiv.Bench;

/// <summary>
/// Measures how often the crown changes hands in the mode with a king, how many players score, and how several kinds of new players do, in their first
/// matches and later. A reign should last 10 to 20 seconds.
/// </summary>
internal static class KingBench
{
    private const int Matches = 48;
    private const float LongReign = 30;

    [Bench("king")]
    private static void Run(Report report)
    {
        Tournament.LoadTables();
        var (_, mode, players, teams, maps) = BotsBench.Modes.Single(mode => mode.Mode == GameMode.GM_JUGGERNAUT);
        foreach (var (label, own, acts) in RowBench.Players)
        {
            foreach (var (form, isFirst) in new[] { (0, true), (4, false) })
            {
                var played = Enumerable.Range(0, Matches).AsParallel().Select(i =>
                    Play(NewcomerBench.Create(mode, maps[i % maps.Length], players, teams, own, form, isFirst, (ulong)i + 1), acts)).ToList();
                var reigns = played.SelectMany(match => match.Reigns).ToList();
                Console.WriteLine($"{label} player, {(isFirst ? "first match" : $"form {form}")}: first king after {played.Average(match => match.FirstKing):0} s, "
                    + $"{reigns.Count / (double)Matches:0.0} reigns of {reigns.Average():0} s, "
                    + $"{Percent(match => match.Reigns.Max() > LongReign)} % with one over {LongReign} s (longest {reigns.Max():0} s), "
                    + $"{played.Average(match => match.Scorers):0.0} players score, the player is {played.Average(match => match.Place):0.0}., "
                    + $"among the first two in {Percent(match => match.Place <= 2)} %, first in {Percent(match => match.Place == 1)} %; {played.Average(match => match.Seconds):0} s");

                double Percent(Predicate<End> isSo) => Math.Round(100.0 * played.Count(match => isSo(match)) / Matches);
            }
        }
    }

    private static End Play(LocalMatchSettings settings, int acts)
    {
        using var match = new LocalMatch(settings);
        // The computer players do for this player what they do for people.
        match.Core.Players[0].SetAIPattern(isAI: false, 0, 0, (uint)settings.Players[0].AI!.Value.Level);
        var (core, reigns, since, last, firstKing) = (match.Core, new List<float>(), 0f, GameCore.NoPlayerUID, 0f);
        while (!match.IsOver)
        {
            NewcomerBench.Hold(match, acts);
            match.Update(1 / 60f);
            // The crown is gone for a moment when the king loses a heart.
            var king = core.CurrentRezozeroPlayerUID;
            if (king == last || (king == GameCore.NoPlayerUID && core.GetPlayerByUID(last) is { State: not Simulation.Players.Player.PlayerDeadState }))
                continue;
            if (last != GameCore.NoPlayerUID)
                reigns.Add(core.PlayTime - since);
            else if (reigns.Count == 0)
                firstKing = core.PlayTime;
            (last, since) = (king, core.PlayTime);
        }
        reigns.Add(core.PlayTime - since);
        var own = match.Ranks.First(rank => rank.Player.UID == 0);
        return new(reigns, firstKing, match.Ranks.Count(rank => rank.Score > 0), 1 + match.Ranks.Count(rank => rank.Score > own.Score), core.PlayTime);
    }

    private sealed record End(List<float> Reigns, float FirstKing, int Scorers, int Place, float Seconds);
}
