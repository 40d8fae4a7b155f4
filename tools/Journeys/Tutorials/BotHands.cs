using System.Numerics;
using Kiv.Client.Match;
using Kiv.Client.Tutorials;
using Kiv.Common;
using Kiv.Engine.Input;
using Kiv.Simulation.Events;
using Kiv.Simulation.Players;

namespace Kiv.Journeys.Tutorials;

/// <summary>Turns the actions of a solution into the key that is held in each frame.</summary>
/// <param name="reaction">How many seconds the bot needs to react, and to notice where its pursuers are now.</param>
internal class BotHands(TutorialController_Game game, float reaction = 0)
{
    /// <summary>If a player is this close to the middle of a lane, the body touches no wall.</summary>
    private const float InLane = 0.15f;

    private static readonly GameKeys Keys = new();

    /// <summary>The keys of the bubble and of all skills.</summary>
    public static readonly Key[] Buttons = [Keys.Bubble[0], Keys.BasicSkill1[0], Keys.BasicSkill2[0], Keys.SuperSkill[0]];

    private Key? _walking;

    protected Player Me => game.GameLogic.MyPlayer!;
    private int LateFrames => (int)(reaction / Driver.Frame);

    public IEnumerable<Key?> Play(IEnumerable<Deed> deeds) => deeds.SelectMany(deed => deed switch
    {
        Deed.Go go => Go(cell => cell == go.Cell),
        Deed.Lean lean => Lean(lean.Direction.ToVector2(), lean.Seconds),
        Deed.Press press => Press(press.Part, press.Seconds),
        Deed.Charge charge => Charge(charge.Cell, charge.Seconds),
        Deed.Touch touch => Touch(touch.Other),
        Deed.Hunt hunt => Hunt(hunt.Other),
        Deed.Dodge => Go(IsDry),
        Deed.Flee flee => Flee(flee.Chasers),
        Deed.Wary wary => Play(wary.Deeds).SelectMany(key => wary.Alarm() ? Play([wary.Reaction]) : [key]),
        Deed.Await wait => Idle(wait.Condition).Concat(Enumerable.Repeat<Key?>(null, LateFrames)),
        Deed.Rest rest => Hold(null, rest.Seconds),
        _ => throw new NotSupportedException($"The bot can't {deed}."),
    });

    public static IEnumerable<Key?> Fumble(Random whims)
    {
        Key?[] keys = [Key.Left, Key.Right, Key.Up, Key.Down, Keys.Bubble[0], Keys.BasicSkill1[0], Keys.SuperSkill[0], null];
        return Enumerable.Range(0, 40).SelectMany(_ => Hold(keys[whims.Next(keys.Length)], whims.NextSingle()));
    }

    protected static IEnumerable<Key?> Hold(Key? key, float seconds) => Enumerable.Repeat(key, Math.Max(1, (int)(seconds / Driver.Frame))).Append(null);

    protected static IEnumerable<Key?> Idle(Func<bool> until)
    {
        while (!until())
            yield return null;
    }

    private Key KeyOf(Vector2 way) => KeyTowards(Me.HasReverseController ? -way : way);

    private static Key KeyTowards(Vector2 way) => MathF.Abs(way.X) > MathF.Abs(way.Y) ? way.X > 0 ? Key.Right : Key.Left : way.Y > 0 ? Key.Up : Key.Down;

    /// <summary>Walks against something, or only turns if there is no time to walk.</summary>
    protected virtual IEnumerable<Key?> Lean(Vector2 way, float seconds) => Hold(KeyOf(way), seconds);

    protected virtual IEnumerable<Key?> Charge(StCellCoord cell, float seconds) => Press(GamepadComponentType.kSuperSkill, seconds);

    /// <summary>Holds a button that is ready.</summary>
    protected virtual IEnumerable<Key?> Use(GamepadComponentType part, float seconds) => Hold(part switch
    {
        GamepadComponentType.kSkill1 => Keys.BasicSkill1[0],
        GamepadComponentType.kSkill2 => Keys.BasicSkill2[0],
        GamepadComponentType.kSuperSkill => Keys.SuperSkill[0],
        _ => Keys.Bubble[0],
    }, seconds);

    protected IEnumerable<Key?> Press(GamepadComponentType part, float seconds)
    {
        var button = part switch
        {
            GamepadComponentType.kSkill1 => EInputType.kNormalSkill01Button,
            GamepadComponentType.kSkill2 => EInputType.kNormalSkill02Button,
            GamepadComponentType.kSuperSkill => EInputType.kSuperSkillButton,
            _ => EInputType.kBubbleButton,
        };
        return Idle(() => !game.IsLocked(part) && IsReady(Me.GetSkillIdFromInputType(button))).Concat(Use(part, seconds)).Concat(Hold(null, 0.05f));
    }

    private bool IsReady(int skill)
    {
        Me.TryGetSkillAvailability(skill, out var left, out _);
        return skill <= 0 || left <= 0 || Me.CheckCancellableSkillActivating(skill);
    }

    private IEnumerable<Key?> Go(Func<StCellCoord, bool> isGoal)
    {
        while (!isGoal(Me.TargetCoord) || !game.IsLocked(GamepadComponentType.kJoyStick) && !IsCentred())
            yield return StepTo(isGoal);
        yield return null;
    }

    protected virtual bool IsCentred() => Vector2.Abs(Me.TargetCoord.Center - Me.Position) is { X: <= InLane, Y: <= InLane };

    /// <summary>Moves to the middle of the lane first, and then along it.</summary>
    protected virtual Key? StepTo(Func<StCellCoord, bool> isGoal)
    {
        if (MoveAgent.FindPath(Me, isGoal) is not [var next, ..])
            return null;
        var (way, off) = (next.Center - Me.TargetCoord.Center, Me.TargetCoord.Center - Me.Position);
        var aside = off - way * Vector2.Dot(off, way);
        var key = KeyOf(way == Vector2.Zero || aside.Length() > InLane ? aside : way);
        // A key takes effect one frame late. So the bot stops before it turns, or it might go back and forth between two cells for ever.
        return _walking = _walking == null || _walking == key ? key : null;
    }

    private IEnumerable<Key?> Touch(Player other)
    {
        while (other.IsInBalloonState)
            yield return other.TargetCoord == Me.TargetCoord ? Nudge(other.Position - Me.Position) : StepTo(cell => cell == other.TargetCoord);
    }

    protected virtual Key? Nudge(Vector2 way) => KeyOf(way);

    private IEnumerable<Key?> Hunt(Player other)
    {
        if (game.IsLocked(GamepadComponentType.kLaunchBubble) || !IsFree())
            return [];
        return Go(cell => !IsFree() || (cell - other.TargetCoord) is var gap && Math.Abs(gap.X) + Math.Abs(gap.Y) == 1 && MoveAgent.CanMove(Me, cell))
            .Concat(Press(GamepadComponentType.kLaunchBubble, 0).TakeWhile(_ => IsFree()))
            .Concat(Go(IsDry)).Concat(Idle(() => Me.UsedBubbleCount == 0))
            // A rival who walks in circles could otherwise be elsewhere each time the water comes.
            .Concat(Hold(null, 0.8f + (int)game.GameLogic.CurrentTime % 4 * 0.3f));

        bool IsFree() => other is { IsInBalloonState: false, State: not Player.PlayerDeadState };
    }

    /// <summary>
    /// Runs away from the pursuers. Of all cells that the bot can reach well before them, it chooses the one farthest from them.
    /// </summary>
    private IEnumerable<Key?> Flee(IReadOnlyList<Player> chasers)
    {
        while (Me.IsInBalloonState)
        {
            var theirs = StepsFrom(chasers.Where(static one => one.State is Player.PlayerNeutralState).Select(static one => one.TargetCoord), (_, _) => true);
            var mine = StepsFrom([Me.TargetCoord], (cell, steps) => steps < theirs.GetValueOrDefault(cell, int.MaxValue));
            var refuge = mine.Keys.MaxBy(cell => theirs.GetValueOrDefault(cell));
            for (var frame = 0; frame <= LateFrames; frame++)
                yield return StepTo(cell => cell == refuge);
        }
    }

    private Dictionary<StCellCoord, int> StepsFrom(IEnumerable<StCellCoord> starts, Func<StCellCoord, int, bool> mayEnter)
    {
        var steps = starts.Distinct().ToDictionary(static cell => cell, static _ => 0);
        for (var open = new Queue<StCellCoord>(steps.Keys); open.TryDequeue(out var cell);)
            foreach (var next in DirectionExtension.FourDirections.ToArray().Select(way => cell.Offset(way)))
                if (MoveAgent.CanMove(Me, next) && mayEnter(next, steps[cell] + 1) && steps.TryAdd(next, steps[cell] + 1))
                    open.Enqueue(next);
        return steps;
    }

    private bool IsDry(StCellCoord cell) => MoveAgent.CanMove(Me, cell) && game.GameLogic.GetAllBubbles().TrueForAll(bubble =>
        (cell - bubble.Coordinate) is var gap && (gap is { X: not 0, Y: not 0 } || Math.Abs(gap.X + gap.Y) > bubble.Power));
}
