using System.Collections;
using Kiv.Client.Match;
using Kiv.Simulation.Players;
using R3;

namespace Kiv.Client.Tutorials;

/// <summary>Something that the player must achieve in a lesson. A goal can be used several times, and each time it begins anew.</summary>
/// <param name="Watch">Starts to watch the match, and returns a function that checks whether the goal is reached. Event subscriptions are
/// added to the parameter, which is disposed at the end.</param>
public sealed record Goal(Func<CompositeDisposable, Func<bool>> Watch)
{
    /// <summary>The buttons that are unlocked while the player tries to reach the goal.</summary>
    public IReadOnlyList<GamepadComponentType> Opens { get; init; } = [];

    /// <summary>The marks that are shown while the player tries to reach the goal.</summary>
    public IReadOnlyList<Func<IDisposable>> Marks { get; init; } = [];

    /// <summary>Runs after the goal has been reached.</summary>
    public Func<IEnumerator>? Finish { get; init; }

    /// <summary>
    /// The actions that reach the goal. They are repeated if necessary. The automatic player of the journeys carries them out with real
    /// keys.
    /// </summary>
    public IReadOnlyList<Deed> Solution { get; init; } = [];

    /// <summary>Both goals must be reached, in any order. They don't have to be true at the same time.</summary>
    public static Goal operator &(Goal first, Goal second) => first.Joined(second, bag =>
    {
        var one = first.Watch(bag);
        var other = second.Watch(bag);
        var hasOne = false;
        var hasOther = false;
        return () => (hasOne = hasOne || one()) & (hasOther = hasOther || other());
    }) with { Solution = [.. first.Solution, .. second.Solution] };

    public static Goal operator |(Goal first, Goal second) => first.Joined(second, bag =>
    {
        var (one, other) = (first.Watch(bag), second.Watch(bag));
        return () => one() || other();
    });

    public Goal Opening(params GamepadComponentType[] parts) => this with { Opens = [.. Opens, .. parts] };

    public Goal Marked(params Func<IDisposable>[] marks) => this with { Marks = [.. Marks, .. marks] };

    public Goal Unmarked() => this with { Marks = [] };

    /// <summary>Sets other actions that reach the goal.</summary>
    public Goal By(params Deed[] deeds) => this with { Solution = deeds };

    private Goal Joined(Goal other, Func<CompositeDisposable, Func<bool>> watch) =>
        this with { Watch = watch, Opens = [.. Opens, .. other.Opens], Marks = [.. Marks, .. other.Marks] };
}

/// <summary>One action of a player in a <see cref="Goal.Solution"/>.</summary>
public abstract record Deed
{
    /// <summary>Walks to the middle of a cell and avoids obstacles.</summary>
    public sealed record Go(StCellCoord Cell) : Deed;

    /// <summary>Holds a direction key: briefly to turn, longer to push or kick.</summary>
    public sealed record Lean(EDirectionType Direction, float Seconds = 0) : Deed;

    /// <summary>Waits until a button is ready, and then holds it for this many seconds.</summary>
    public sealed record Press(GamepadComponentType Part, float Seconds = 0) : Deed;

    /// <summary>
    /// Charges the super skill for this many seconds and uses it. With the mouse it hits this cell; with the keys it hits the cell that
    /// they have selected.
    /// </summary>
    public sealed record Charge(StCellCoord Cell, float Seconds) : Deed;

    /// <summary>Walks into a player as long as that player is trapped.</summary>
    public sealed record Touch(Player Other) : Deed;

    /// <summary>Places a bubble next to a free player, and waits for it to burst in a cell that its water won't reach.</summary>
    public sealed record Hunt(Player Other) : Deed;

    /// <summary>Walks to a cell that no water will reach.</summary>
    public sealed record Dodge : Deed;

    /// <summary>Runs away from all free chasers until the player's bubble has opened.</summary>
    public sealed record Flee(IReadOnlyList<Player> Chasers) : Deed;

    /// <summary>Carries out the actions. While the alarm function returns true, the reaction replaces them.</summary>
    public sealed record Wary(Func<bool> Alarm, Deed Reaction, IReadOnlyList<Deed> Deeds) : Deed;

    public sealed record Await(Func<bool> Condition) : Deed;

    public sealed record Rest(float Seconds) : Deed;
}

/// <summary>The player must reach a goal.</summary>
/// <param name="What">The key of the text that describes the task.</param>
/// <param name="Failure">The actions with which the player fails the first attempt of an exercise. An empty list means that doing nothing
/// fails it. Null if it can't be failed.</param>
public sealed record GoalRequest(string What, Goal Goal, TutorialController_Game Game, IReadOnlyList<Deed>? Failure = null) : OpenRequest;
