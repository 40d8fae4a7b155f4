using System.Globalization;

namespace Kiv.Lab;

public sealed record LabOptions(string Scene)
{
    /// <summary>The file for a picture of the scene. If it is set, the program draws without a window and then ends.</summary>
    public string? Shot { get; private init; }

    /// <summary>How many seconds the scene runs before the picture is taken.</summary>
    public double After { get; init; } = 0.5;
    public int Width { get; private init; } = 1280;
    public int Height { get; private init; } = 720;

    /// <summary>The language of the texts, such as "th".</summary>
    public static string Language { get; private set; } = "en";

    /// <summary>All other names and values, which the scene can read.</summary>
    public static IReadOnlyList<string> OfScene { get; private set; } = [];

    /// <summary>Returns the value after a name such as "--name".</summary>
    public static string? Find(string name) => OfScene.SkipWhile(word => word != name).ElementAtOrDefault(1);

    /// <summary>
    /// Returns the shortest choice whose name ends with the wanted word. If there is none, prints all names and ends the program.
    /// </summary>
    public static T Pick<T>(string wanted, IEnumerable<T> choices) where T : struct
    {
        var all = choices.ToList();
        var found = all.FindAll(one => $"{one}".EndsWith(wanted, StringComparison.OrdinalIgnoreCase));
        if (found.Count > 0)
            return found.MinBy(static one => $"{one}".Length);
        Console.Error.WriteLine($"This scene has no '{wanted}'. It opens: {string.Join(", ", all)}");
        Environment.Exit(1);
        return default;
    }

    /// <summary>Returns null if the arguments are invalid.</summary>
    public static LabOptions? Parse(string[] args)
    {
        if (args.Length == 0 || args[0].StartsWith('-'))
            return null;
        var options = new LabOptions(args[0]);
        for (var i = 1; i + 1 < args.Length; i += 2)
        {
            var value = args[i + 1];
            switch (args[i])
            {
                case "--shot":
                    options = options with { Shot = value };
                    break;
                case "--language":
                    Language = value;
                    break;
                case "--after" when double.TryParse(value, CultureInfo.InvariantCulture, out var seconds):
                    options = options with { After = seconds };
                    break;
                case "--size" when value.Split('x') is [var width, var height] && int.TryParse(width, out var w) && int.TryParse(height, out var h):
                    options = options with { Width = w, Height = h };
                    break;
                default:
                    OfScene = [.. OfScene, args[i], value];
                    break;
            }
        }
        return args.Length % 2 == 1 ? options : null;
    }
}
