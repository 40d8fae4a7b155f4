/*
 * Searches the sources for each event type and compares those that are heard with the exceptions
 * in Unheard. Reflection supplies the names of the events, and Note then sorts each mention by the
 * text in front of it into a declaration or a listener. Only when all files are read can the two
 * collections be compared, since a listener may stand in a later file than the declaration.
 */
using System.Text.RegularExpressions;
using Kiv.Simulation.Events;
using Kiv.Simulation.World;

namespace Kiv.Check;

/// <summary>Checks that every event of a match has a listener, or a stated reason for having none.</summary>
internal static partial class RecordCheck
{
    private const string State = "shown from the match's own state";
    private const string Inner = "for modes and judges of other programs";

    /// <summary>
    /// The check uses only the names; the reasons are for people. An entry must go once its event
    /// has a listener, or the check reports it.
    /// </summary>
    private static readonly Dictionary<string, string> Unheard = new()
    {
        ["RemoveTileWarningTask"] = "marks end with their bubble",
        ["PlayerViewChangeDefaultAnimTask"] = State,
        ["RemoveMonsterEventData"] = State,
        ["AliveUserCountEventData"] = State,
        ["PlayerCamouflageEndEventData"] = State,
        ["AbnormalityCompositionAddedEventData"] = State,
        ["SuperSkillSwapSelectedEventData"] = State,
        ["PlayerCoordChangeEventData"] = Inner,
    };

    [Check("records")]
    public static void Run(Findings findings)
    {
        var declared = new Dictionary<string, (string File, int Line)>();
        var heard = new HashSet<string>();
        // Abstract types are left out, so a base class needs no listener of its own.
        var names = typeof(ViewTask).Assembly.GetTypes()
            .Where(type => !type.IsAbstract && (type.IsAssignableTo(typeof(ViewTask)) || type.IsAssignableTo(typeof(IKivEventData))))
            .Select(type => type.Name).ToHashSet();
        foreach (var file in Directory.EnumerateFiles(Path.Combine(findings.Root, "src"), "*.cs", SearchOption.AllDirectories))
        {
            if (file.Contains($"{Path.DirectorySeparatorChar}obj{Path.DirectorySeparatorChar}", StringComparison.Ordinal))
                continue;
            var lines = File.ReadAllLines(file);
            for (var i = 0; i < lines.Length; i++)
                foreach (Match word in Word().Matches(lines[i]))
                    if (names.Contains(word.Value))
                        Note(word.Value, lines[i].AsSpan(0, word.Index), Path.GetRelativePath(findings.Root, file), i + 1);
        }
        // The two sides are equal in two cases: the event is heard although it is listed, or it is
        // neither heard nor listed. Both are reported, at the line of the declaration.
        foreach (var (name, (file, line)) in declared)
            if (heard.Contains(name) == Unheard.ContainsKey(name))
                findings.Add(file, line, heard.Contains(name) ? $"{name} is heard now: take it out of {nameof(RecordCheck)}" : $"nobody hears {name}");

        // "record X" or "class X" is a declaration, while "case X", "Listen<X" or an X that begins
        // a line counts as hearing. Other mentions, such as "new X", and those behind // count as
        // neither.
        void Note(string name, ReadOnlySpan<char> before, string file, int line)
        {
            if (before.EndsWith("record ") || before.EndsWith("class "))
                declared[name] = (file, line);
            else if (Hearing().IsMatch(before) && !before.Contains("//", StringComparison.Ordinal))
                heard.Add(name);
        }
    }

    /// <summary>Matches the code in front of an event's name in a subscription, a type pattern or a handler's parameter.</summary>
    [GeneratedRegex(@"(\b(Listen|RegisterEventCallback|On|OfType)<|\b(case|is|or) |\bvoid \w+\(|^\s*)$")]
    private static partial Regex Hearing();

    /// <summary>
    /// Takes whole words only, so an event's name inside a longer identifier is no mention of it.
    /// </summary>
    [GeneratedRegex(@"\b[A-Z]\w+\b")]
    private static partial Regex Word();
}
