/*
 * Runs many matches between computer players in parallel and condenses their results into one row
 * of a Markdown table. Callers load the tables once with LoadTables, then call Play, which turns
 * each index into settings and each settings object into a PlayedMatch. The instance holds these
 * results, and Describe computes its figures from them on demand. The functions given to Play run
 * on several threads at once, so they must not change shared state without synchronization.
 */
using Kiv.Common;
using Kiv.Simulation.Referee;
using Kiv.Tables;

namespace Kiv.Bench;

/// <summary>Plays matches between computer players, and sums up what happened in them.</summary>
internal sealed class Tournament(IReadOnlyList<PlayedMatch> matches)
{
    /// <summary>
    /// The 13 columns must stay in the order in which Describe writes its cells.
    /// </summary>
    public const string Header = """
        | Match | Length (s) | Pops a minute | First pop (s) | Longest without (s) | Goal reached (%) | Own, mates', rivals' water (%) | Trapped for (s) | Popped, freed, got out (%) | Stands still (%) | Rests over 3 s (%), longest (s) | Carries, ended by rivals, home of the others (%), time (s) | First side wins, draws (%) |
        |---|---|---|---|---|---|---|---|---|---|---|---|---|
        """;

    public int Matches => matches.Count;

    /// <summary>The share of the matches that the first player's side won. A draw counts half.</summary>
    public double FirstSideWins => matches.Average(static match => match.Success);

    /// <summary>
    /// Throws if there are no matches, as Max has no value for an empty list.
    /// </summary>
    public float LongestRest => matches.Max(static match => match.LongestRest.Seconds);

    public static void LoadTables()
    {
        GameTables.Load(FolderTextSource.OfProject());
    }

    /// <summary>Plays the matches on all processor cores. The results don't depend on the number of cores.</summary>
    public static Tournament Play(int matches, Func<int, LocalMatchSettings> create, Action<LocalMatch>? eachTick = null) =>
        new([.. Enumerable.Range(0, matches).AsParallel().Select(i => PlayedMatch.Play(create(i), eachTick))]);

    /// <summary>Returns the figures as a row of the table that begins with <see cref="Header"/>.</summary>
    public string Describe(string name)
    {
        // Pops, rescues and escapes are the three ways out of a trap, so their sum is the whole
        // for their shares. Two pops, one rescue and one escape give 50, 25 and 25.
        var (pops, rescues, escapes) = (Sum(match => match.Pops), Sum(match => match.Rescues), Sum(match => match.Escapes));
        var (own, mates, rivals) = (Sum(match => match.OwnTraps), Sum(match => match.MatesTraps), Sum(match => match.RivalsTraps));
        // The share that came home leaves out the carries that rivals ended. Of 10 carries with 4
        // ended and 3 home, the row shows 40 and 3 / 6 = 50.
        var (carries, ended, home) = (Sum(match => match.Carries), Sum(match => match.CarriesEnded), Sum(match => match.CarriesHome));
        var free = Sum(match => match.FreeSeconds);
        // Takes the whole record and not just its length, because the row also names the place.
        var rest = matches.MaxBy(static match => match.LongestRest.Seconds)!.LongestRest;
        // Pops a minute come from the totals, so long matches weigh more: 10 pops in 60 s and 10
        // in 240 s give 4, not the mean of 10 and 2.5.
        return $"| {name} | {Mean(match => match.Seconds):0} | {60 * pops / Sum(match => match.Seconds):0.0} | {Mean(match => match.FirstPop):0} "
            + $"| {Mean(match => match.LongestQuiet):0} | {100 * Mean(match => match.IsGoalReached ? 1 : 0):0} "
            + $"| {Share(own, own + mates + rivals)}, {Share(mates, own + mates + rivals)}, {Share(rivals, own + mates + rivals)} "
            + $"| {Sum(match => match.TrappedSeconds) / Math.Max(1, pops + rescues + escapes):0.0} "
            + $"| {Share(pops, pops + rescues + escapes)}, {Share(rescues, pops + rescues + escapes)}, {Share(escapes, pops + rescues + escapes)} "
            + $"| {Share(Sum(match => match.StillSeconds), free)} | {100 * Sum(match => match.RestSeconds) / free:0.0}, {rest.Seconds:0} ({rest.Place}) "
            + $"| {(carries == 0 ? "–" : $"{carries}, {Share(ended, carries)}, {Share(home, carries - ended)}, {Sum(match => match.SecondsHome) / Math.Max(1, home):0.0}")} "
            + $"| {100 * FirstSideWins:0}, {100 * Mean(match => match.IsDraw ? 1 : 0):0} |";
    }

    /// <summary>
    /// A percentage. The divisor is at least 1, so an empty total gives 0 instead of a division by
    /// zero, and counts above zero aren't affected.
    /// </summary>
    private static string Share(double part, double all) => $"{100 * part / Math.Max(1, all):0}";

    private double Sum(Func<PlayedMatch, double> get) => matches.Sum(get);

    /// <summary>
    /// Each match weighs the same. With 1 or 0 for each match, the mean is the share of matches for
    /// which something holds.
    /// </summary>
    private double Mean(Func<PlayedMatch, double> get) => matches.Average(get);
}
