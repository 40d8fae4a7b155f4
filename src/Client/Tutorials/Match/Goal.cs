using System.Collections;
using Kiv.Client.Match;
using Kiv.Simulation.Players;
using R3;

namespace Kiv.Client.Tutorials;

/// <summary>Something that a lesson waits for. It can be asked for any number of times, and starts afresh each time.</summary>
/// <param name="Watch">Begins to watch, and returns the test. What it listens to goes into the bag.</param>
public sealed record Goal(Func<CompositeDisposable, Func<bool>> Watch)
{
    /// <summary>The buttons that are unlocked while it is asked for.</summary>
    public IReadOnlyList<GamepadComponentType> Opens { get; init; } = [];

    /// <summary>The hints that point at the goal while it is active.</summary>
    public IReadOnlyList<Func<IDisposable>> Marks { get; init; } = [];

    /// <summary>Runs when it is met.</summary>
    public Func<IEnumerator>? Finish { get; init; }

    /// <summary>What a player does to meet it, again and again if need be. The journeys play this by real keys.</summary>
    public IReadOnlyList<Deed> Solution { get; init; } = [];

    /// <summary>Each is met at some time, in any order.</summary>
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

    /// <summary>Replaces the goal's default solution.</summary>
    public Goal By(params Deed[] deeds) => this with { Solution = deeds };

    private Goal Joined(Goal other, Func<CompositeDisposable, Func<bool>> watch) =>
        this with { Watch = watch, Opens = [.. Opens, .. other.Opens], Marks = [.. Marks, .. other.Marks] };
}

/// <summary>One move of a player in a <see cref="Goal.Solution"/>.</summary>
public abstract record Deed
{
    /// <summary>Walks to the middle of a cell, round what is in the way.</summary>
    public sealed record Go(StCellCoord Cell) : Deed;

    /// <summary>Holds a direction: for a moment to turn, longer to push or kick.</summary>
    public sealed record Lean(EDirectionType Direction, float Seconds = 0) : Deed;

    /// <summary>Presses a button once it is ready, and holds it so long.</summary>
    public sealed record Press(GamepadComponentType Part, float Seconds = 0) : Deed;

    /// <summary>Charges the super skill so long and lets it go: at that cell by the pointer, or where the keys aim it.</summary>
    public sealed record Charge(StCellCoord Cell, float Seconds) : Deed;

    /// <summary>Walks into a player for as long as that is trapped.</summary>
    public sealed record Touch(Player Other) : Deed;

    /// <summary>Lays a bubble beside a player who is free, and waits for its burst out of its lines.</summary>
    public sealed record Hunt(Player Other) : Deed;

    /// <summary>Walks out of the lines of all bubbles.</summary>
    public sealed record Dodge : Deed;

    /// <summary>Keeps away from those of them who are free, for as long as the player is trapped.</summary>
    public sealed record Flee(IReadOnlyList<Player> Chasers) : Deed;

    /// <summary>Performs the actions, and interrupts them for the reaction whenever the alarm condition holds.</summary>
    public sealed record Wary(Func<bool> Alarm, Deed Reaction, IReadOnlyList<Deed> Deeds) : Deed;

    public sealed record Await(Func<bool> Condition) : Deed;

    public sealed record Rest(float Seconds) : Deed;
}

/// <summary>The player is to meet a goal.</summary>
/// <param name="What">The key of the text that asks for it.</param>
/// <param name="Failure">Of an exercise at its first attempt: how it is lost. Empty when doing nothing loses it.</param>
public sealed record GoalRequest(string What, Goal Goal, TutorialController_Game Game, IReadOnlyList<Deed>? Failure = null) : OpenRequest;
