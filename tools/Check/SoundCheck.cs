using System.Text.RegularExpressions;
using Kiv.Engine.Sound;
using Kiv.Tables.Characters;
using Kiv.Tables.Chat;
using Kiv.Tables.Guides;
using Kiv.Tables.Paths;

namespace Kiv.Check;

/// <summary>
/// Checks that every sound which a template or a call names has a row and a file. Every speaker needs a voice, and every hero needs one for
/// each emotion. Names that are put together at run time are tested by the tour instead.
/// </summary>
internal static partial class SoundCheck
{
    [Check("sounds")]
    public static void Run(Findings findings)
    {
        if (!findings.IsForged)
            return;
        var templates = Directory.EnumerateFiles(Path.Combine(findings.Root, "content"), "*.ui", SearchOption.AllDirectories);
        foreach (var file in templates.Concat(findings.SourceFiles("src")))
            foreach (var (index, line) in File.ReadLines(file).Index())
                foreach (Match match in SoundName().Matches(line))
                    if (FindProblem(findings, match.Groups["name"].Value) is { } problem)
                        findings.Add(Path.GetRelativePath(findings.Root, file), index + 1, problem);
        foreach (var speaker in SpeechTableTable.Get()?.Rows.Select(static row => row.Narrator).Distinct() ?? [])
            if (FindProblem(findings, $"voice-{speaker.ToLowerInvariant()}-1") is { } problem)
                findings.Add("tools/Forge/Sound/voices.txt", 1, problem);
        CheckEmotions(findings);
    }

    private static void CheckEmotions(Findings findings)
    {
        var emojis = ChatBubbleEmojisTable.Get()?.Rows.Select(static row => row.SoundClip) ?? [];
        var commands = ChatSettingsCommandTable.Get()?.Rows.Select(static row => row.SoundClip).Distinct() ?? [];
        foreach (var sound in emojis.Concat(commands.SelectMany(static feeling => CharacterTable.Get()!.Rows.Select(hero => $"{feeling}_{hero.Name}"))))
            if (FindProblem(findings, sound) is { } problem)
                findings.Add("tools/Forge/Sound/heroes.txt", 1, problem);
    }

    private static string? FindProblem(Findings findings, string name) =>
        ResourcePathSoundClipsTable.GetTableRow(name) is not { } row ? $"there is no sound '{name}'"
        : !AudioClip.Exists(findings.Resources, row.FilePath) ? $"the sound '{name}' has no file '{row.FilePath}'"
        : null;

    [GeneratedRegex("""^ *[\d.]+ sound (?<name>[\w-]+)$|\bPlay(?:FXClip\w*|BGM|Sound|Alarm|WithTrack|ClipExceptionally)\("(?<name>[^"]+)"[,)]""")]
    private static partial Regex SoundName();
}
