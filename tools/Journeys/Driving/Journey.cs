using System.Reflection;

namespace Kiv.Journeys.Driving;

/// <summary>
/// Marks a static method that takes a <see cref="Driver"/> as a journey. A journey does something that players
/// do, from start to end, and checks what they see.
/// </summary>
[AttributeUsage(AttributeTargets.Method)]
public sealed class JourneyAttribute(string feature) : Attribute
{
    public string Feature { get; } = feature;

    /// <summary>The window's width, for journeys that are about its shape.</summary>
    public int Width { get; init; }
    public int Height { get; init; }
}

/// <summary>Marks a static method that creates several journeys, for example one for each script.</summary>
[AttributeUsage(AttributeTargets.Method)]
public sealed class JourneysAttribute : Attribute;

public sealed record Journey(JourneyAttribute Mark, string Name, Action<Driver> Steps)
{
    // Two hours of play. A loop that waits in vain must fail at some time instead of running for ever.
    private const int MostFrames = 2 * 60 * 60 * 60;

    public static IReadOnlyList<Journey> All { get; } =
    [
        .. from type in typeof(Journey).Assembly.GetTypes()
           from method in type.GetMethods(BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic)
           let mark = method.GetCustomAttribute<JourneyAttribute>()
           where mark != null
           orderby mark.Feature, type.Name, method.MetadataToken
           select new Journey(mark, method.Name, method.CreateDelegate<Action<Driver>>()),
        .. from type in typeof(Journey).Assembly.GetTypes()
           from method in type.GetMethods(BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic)
           where method.IsDefined(typeof(JourneysAttribute))
           from journey in method.CreateDelegate<Func<IEnumerable<Journey>>>()()
           select journey,
    ];

    public string Path => $"{Mark.Feature}/{Name}";

    /// <summary>The journeys of the feature with this name. If there is none, the journeys with this word in their path.</summary>
    public static List<Journey> Matching(string? filter) =>
        All.Where(journey => journey.Mark.Feature.Equals(filter, StringComparison.OrdinalIgnoreCase)).ToList() is [_, ..] feature
            ? feature
            : [.. All.Where(journey => journey.Path.Contains(filter ?? "", StringComparison.OrdinalIgnoreCase))];

    public void Play(DriverOptions options)
    {
        using var game = new Driver(Mark.Width > 0 ? options with { Width = Mark.Width, Height = Mark.Height } : options);
        var frames = 0;
        game.Stepping += () => game.Check(++frames < MostFrames, "the journey comes to an end");
        try
        {
            Steps(game);
            game.Settle();
        }
        catch
        {
            game.Abandon();
            throw;
        }
    }
}

public sealed class JourneyException(string message) : Exception(message);
