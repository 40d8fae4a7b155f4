namespace Kiv.Server;

/// <summary>
/// The latest chat lines of each player, with everybody who has got them. A report is about these, because the reporter's client could invent
/// a line. They are lost when the server stops.
/// </summary>
internal sealed class SaidLines
{
    private const int KeptOfEach = 20, MostSpeakers = 2000;

    private readonly Dictionary<string, Queue<Line>> _lines = [];
    private long _lastNumber;

    public static void Note(Account speaker, string text, IEnumerable<string> hearers)
    {
        var (said, line) = (speaker.Call.Server.Service<SaidLines>(), new Line(0, text, [.. hearers]));
        speaker.Call.AfterCommit(() => said.Add(speaker.OpenId, line));
    }

    /// <summary>What this player has got from the speaker, the oldest line first.</summary>
    public List<string> Heard(string hearer, string speaker) =>
        [.. (_lines.GetValueOrDefault(speaker) ?? []).Where(line => line.Hearers.Contains(hearer)).Select(static line => line.Text)];

    private void Add(string speaker, Line line)
    {
        if (!_lines.TryGetValue(speaker, out var lines))
            _lines[speaker] = lines = [];
        lines.Enqueue(line with { Number = ++_lastNumber });
        if (lines.Count > KeptOfEach)
            lines.Dequeue();
        // Forgets the player who has been silent for longest.
        if (_lines.Count > MostSpeakers)
            _lines.Remove(_lines.MinBy(static entry => entry.Value.Last().Number).Key);
    }

    private sealed record Line(long Number, string Text, string[] Hearers);
}
