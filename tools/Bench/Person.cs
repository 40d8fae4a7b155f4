using Kiv.Protocol;
using Kiv.Server;
using Kiv.Simulation.Bots;
using Kiv.Simulation.Referee;

namespace Kiv.Bench;

/// <summary>
/// A kind of person, played by the computer. They are the first player of their matches.
/// </summary>
/// <param name="Level">The level at which the person plays.</param>
/// <param name="Acts">For how many seconds out of five the person moves. Then they look for the right key.</param>
internal sealed record Person(string Name, int Level, int Acts)
{
    private const int Turn = 5;

    private static readonly Person[] Kinds = [new("still", 2, 0), new("clumsy", 2, 4), new("average", 4, Turn), new("good", 7, Turn), new("best", 10, Turn)];

    /// <summary>All kinds, or only those in KIV_PEOPLE, such as "still,clumsy".</summary>
    public static IEnumerable<Person> Chosen =>
        Kinds.Where(static person => Environment.GetEnvironmentVariable("KIV_PEOPLE")?.Split(',').Contains(person.Name) != false);

    /// <summary>A match among the computer players that the server chooses for people of this form.</summary>
    public LocalMatchSettings Enter((string Name, GameMode Mode, int Players, int Teams, int[] Maps) mode, int form, int seed) => BotsBench.Create(
        mode.Mode, mode.Maps[seed % mode.Maps.Length], mode.Players, mode.Teams,
        player => player == 0 ? Level : Bots.LevelIn(mode.Mode, mode.Players, form), (ulong)seed + 1);

    /// <summary>Has to be called before each tick.</summary>
    public void Act(LocalMatch match)
    {
        match.Core.Players[0].SetAIPattern(isAI: false, 0, 0, 0);
        ((AIView)match.Core.AIViews[0]).IsActive = match.Core.CurrentTime % Turn < Acts;
    }
}
