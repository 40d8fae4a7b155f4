using Kiv.Journeys.Driving;

namespace Kiv.Bench.Monkey;

/// <summary>Counts the presses, and keeps a log of the most recent events.</summary>
internal sealed class Diary(Driver game, bool isPrinted)
{
    private const int Kept = 14;

    private readonly Queue<string> _lines = [];
    private string[]? _held;

    public int Presses { get; private set; }

    public string[] Last => [.. _held ?? [], .. _lines];

    public void Press(string what)
    {
        Presses++;
        Note(what);
    }

    public void Note(string what)
    {
        var line = $"{game.Time.GetElapsedTime(0).TotalSeconds:0.00} s  {what}";
        if (isPrinted)
            Console.Error.WriteLine($"{Presses}: {line}");
        _lines.Enqueue(line);
        if (_lines.Count > Kept)
            _lines.Dequeue();
    }

    /// <summary>Saves a copy of the current log, so that later events can't replace it.</summary>
    public void Hold() => _held = [.. _lines, "..."];

    public void LetGo() => _held = null;
}
