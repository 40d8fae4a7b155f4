using System.Reflection;
using System.Text.RegularExpressions;
using Kiv.Client.Lobby;
using Kiv.Client.Ui;

namespace Kiv.Check;

/// <summary>Checks that every slot which the code opens has a template, and that every screen which the lobby can open has a class.</summary>
internal static partial class ScreenCheck
{
    public static void Run(Findings findings, List<SlotRow> rows)
    {
        var slots = rows.Select(row => $"{row.Type}").Append($"{UISlotType.kUndefined}").ToHashSet();
        var screens = typeof(ELobbyScreen).Assembly.GetTypes().Select(type => type.GetCustomAttribute<LobbyScreenAttribute>()?.Screen).ToHashSet();
        var missing = Enum.GetValues<ELobbyScreen>().Where(screen => !screens.Contains(screen)).Select(screen => $"{screen}").ToList();
        foreach (var file in findings.SourceFiles("src/Client"))
            foreach (var (index, line) in File.ReadLines(file).Index())
            {
                foreach (Match slot in OpenedSlot().Matches(line))
                    if (!slots.Contains(slot.Groups[1].Value))
                        findings.Add(Path.GetRelativePath(findings.Root, file), index + 1,
                            $"the slot {slot.Groups[1].Value} has no template; add a line to a file in content/ui/slots");
                foreach (var screen in missing.Where(screen => file.EndsWith("LobbyScreen.cs") && Regex.IsMatch(line, $@"\b{screen}\b")))
                    findings.Add(Path.GetRelativePath(findings.Root, file), index + 1,
                        $"no class has [LobbyScreen(ELobbyScreen.{screen})], so the screen's button stays hidden");
            }
    }

    /// <summary>A slot that is given to a constructor or method. Other slots, such as those in a comparison, may be absent.</summary>
    [GeneratedRegex(@"\(UISlotType\.(k\w+)")]
    private static partial Regex OpenedSlot();
}
