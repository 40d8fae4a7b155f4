using System.Collections;
using Kiv.Client.Match;
using Kiv.Simulation.Events;
using Kiv.Simulation.Players;
using Kiv.Simulation.World;
using Kiv.Tables.Skills;
using R3;
using static Kiv.Client.Match.GamepadComponentType;

namespace Kiv.Client.Tutorials;

// The tasks that lessons give to the player.
public abstract partial class MatchScript
{
    /// <summary>In seconds. A player who stops for a shorter time is probably still on the way to the marked cell.</summary>
    private const float SecondsToStandSafe = 0.7f;

    protected static Goal When(Func<bool> condition) => new(_ => condition);

    /// <summary>Unlocks buttons until the returned object is disposed.</summary>
    protected IDisposable Open(params IEnumerable<GamepadComponentType> parts) => new CompositeDisposable([.. parts.Select(GameCon.UnlockGamepadComponent)]);

    protected virtual IDisposable Objective(string key, params object[] args) => GameCon.ShowObjective(Narrator, key, args);

    /// <summary>
    /// Gives the player a task: shows its text and marks, unlocks the buttons and waits until the goal is reached. Then everything is
    /// removed again.
    /// </summary>
    /// <param name="key">The key of the task's text. An empty or missing key keeps the current text.</param>
    /// <param name="args">Returns the values in the text. It is called in each frame, so the text can contain a counter.</param>
    protected IEnumerator Ask(string? key, Goal goal, Func<object[]>? args = null)
    {
        using (var bag = new CompositeDisposable())
        {
            var isMet = Present(new GoalRequest(key ?? "", goal, GameCon), args, bag);
            while (!isMet())
                yield return null;
        }
        if (goal.Finish != null)
            yield return goal.Finish();
    }

    /// <summary>Waits for a goal without giving the player a task, for example until a computer player has done something.</summary>
    protected static IEnumerator WaitFor(Goal goal)
    {
        using var bag = new CompositeDisposable();
        yield return Until(goal.Watch(bag));
    }

    /// <summary>An exercise that the player repeats until it succeeds. At the beginning of each attempt, all skills of the player are ready.</summary>
    /// <param name="key">The key of the task's text. If there is a time limit, {0} in the text shows the remaining seconds.</param>
    /// <param name="lose">The condition that fails the attempt. If both conditions become true in the same frame, the attempt fails unless
    /// <paramref name="winsTie"/> is true.</param>
    /// <param name="meanwhile">Returns routines that run during an attempt and stop at its end.</param>
    /// <param name="again">Restores the situation after a failed attempt. Then <paramref name="comfort"/> is spoken.</param>
    protected IEnumerator Repeat(
        string key, Goal win, Goal? lose = null, float seconds = float.PositiveInfinity, Func<IEnumerator[]>? meanwhile = null,
        Func<IEnumerator>? again = null, string? comfort = null, bool winsTie = false, Func<object[]>? args = null)
    {
        var failure = lose?.Solution is [_, ..] way ? way : float.IsFinite(seconds) ? [] : null;
        for (var isWon = false; ; failure = null)
        {
            foreach (var skill in Me.PlayerSkillStatusInfos.Values)
                skill.SetCooltimeExpiresIn(0);
            using (var bag = new CompositeDisposable())
            {
                var end = Host.Clock.Time + seconds;
                var shown = float.IsFinite(seconds) ? () => [(int)Math.Ceiling(end - Host.Clock.Time - 1e-6)] : args;
                var isMet = Present(new GoalRequest(key, win, GameCon, failure), shown, bag);
                var isFailed = (When(() => Host.Clock.Time >= end) | (lose ?? When(static () => false))).Watch(bag);
                bag.Add(Meanwhile(meanwhile?.Invoke() ?? []));
                bool isLost;
                while (!((isWon = isMet()) | (isLost = isFailed())))
                    yield return null;
                isWon &= winsTie || !isLost;
            }
            if (isWon)
                break;
            if (again != null)
                yield return again();
            if (comfort != null)
                yield return Speak(comfort);
            yield return null;
        }
        if (win.Finish != null)
            yield return win.Finish();
    }

    /// <summary>Returns a goal that is reached when the match sends a suitable event.</summary>
    protected Goal On<T>(Func<T, bool>? fits = null) where T : class, IKivEventData => new(bag =>
    {
        var hasCome = false;
        bag.Add(Core.Events.RegisterEventCallback<T>(record => hasCome |= fits?.Invoke(record) != false));
        return () => hasCome;
    });

    /// <summary>Returns a goal that is reached on this cell. The player then walks to the middle of the cell automatically.</summary>
    /// <param name="orTrapped">True if being trapped on the way counts as well.</param>
    protected Goal Reach(StCellCoord cell, EDirectionType facing = EDirectionType.kNone, bool orTrapped = true) =>
        When(() => Me.TargetCoord == cell && !IsPopped(Me) || orTrapped && IsTrapped(Me))
            .Opening(kJoyStick).Marked(() => GameCon.SummonArrow(cell)).By(new Deed.Go(cell)) with { Finish = () => Settle(cell, facing) };

    /// <summary>
    /// Returns a goal that is reached on the marked cell. Standing still on any other cell that no water will reach counts too.
    /// </summary>
    protected Goal Shelter(StCellCoord marked)
    {
        var staysDry = new Goal(_ =>
        {
            var (place, rest) = (Me.Position, 0f);
            return () =>
            {
                (place, rest) = (Me.Position, Me.Position == place && IsDry(Me.TargetCoord) ? rest + Host.Clock.Delta : 0);
                return rest >= SecondsToStandSafe;
            };
        });
        return (Reach(marked) | staysDry) with { Finish = () => Settle(Me.TargetCoord, EDirectionType.kNone) };
    }

    /// <summary>
    /// Returns a goal that is reached when the player has placed a bubble on this cell. It doesn't unlock the movement keys.
    /// </summary>
    protected Goal Put(StCellCoord cell) => When(() => GameCon.GetBubble(cell)?.OwnerUID == Me.UID)
        .Opening(kLaunchBubble).Marked(() => GameCon.ShowGuidePoint(kLaunchBubble), () => GameCon.SummonSpot(cell))
        .By(new Deed.Go(cell), new Deed.Press(kLaunchBubble));

    /// <param name="on">The button of the skill. It is only needed if the skill isn't on a button yet, such as one that follows another
    /// skill.</param>
    protected Goal Cast(int skill, ESkillStateType state = ESkillStateType.kCast, GamepadComponentType? on = null)
    {
        var part = on ?? (Me.GetSkillIdFromInputType(EInputType.kNormalSkill01Button) == skill ? kSkill1
            : Me.GetSkillIdFromInputType(EInputType.kNormalSkill02Button) == skill ? kSkill2 : kSuperSkill);
        var hold = SkillTable.GetTableRow(skill)?.IsChargingSkill() == true ? 0.5f : 0;
        return Casts(Me, skill, state).Opening(part).Marked(() => GameCon.ShowGuidePoint(part)).By(new Deed.Press(part, hold));
    }

    protected Goal Casts(Player who, int skill, ESkillStateType state = ESkillStateType.kCast) =>
        On<SkillStateChangeEventData>(change => change.TargetPlayer == who && change.SkillId == skill && change.ToStateType == state);

    /// <summary>Returns a goal that is reached when a buff takes effect. A parameter that is null accepts any value.</summary>
    protected Goal Buffed(Player? target = null, Player? caster = null, int? skill = null, EBuffType? type = null) => On<ActivatedBuffTaskEventData>(buff =>
        buff.TargetPlayer == (target ?? buff.TargetPlayer) && buff.CasterPlayer == (caster ?? buff.CasterPlayer)
        && buff.InvokedSkillId == (skill ?? buff.InvokedSkillId) && buff.ActivatedBuffTask.Type == (type ?? buff.ActivatedBuffTask.Type));

    /// <summary>Returns a goal that is reached when any player takes an item of this type. The arrow points to the cell.</summary>
    protected Goal Take(int item, StCellCoord cell) =>
        On<ResPlayerTakeItemEventData>(taken => taken.ItemID == item).Opening(kJoyStick).Marked(() => GameCon.SummonArrow(cell)).By(new Deed.Go(cell));

    /// <summary>Returns a goal that is reached when all these players are trapped or popped at the same time.</summary>
    protected Goal Trap(params Player[] who) => Each(who, static player => !IsFree(player)).By([.. who.Select(static player => new Deed.Hunt(player))]);

    protected Goal Pop(params Player[] who) =>
        Each(who, IsPopped).By([.. who.SelectMany(static player => new Deed[] { new Deed.Hunt(player), new Deed.Touch(player) })]);

    protected Goal Free(params Player[] who) => Each(who, IsFree).By([.. who.Select(static player => new Deed.Touch(player))]);

    /// <summary>Shows the way from the player to a cell on the floor, through as few red cells as possible.</summary>
    protected IDisposable ShowWay(StCellCoord cell) =>
        GameCon.SummonFollowingArrowPath([Me.TargetCoord, .. MoveAgent.FindPath(Me, next => next == cell, next => !IsDry(next))]);

    protected bool IsDry(StCellCoord cell) => !GameCon.SpriteView.Fuses.All.Any(fuse => fuse.Water.Any(water => water.Coordinate == cell));

    private Goal Each(Player[] who, Func<Player, bool> isDone) => When(() => who.All(isDone)).Opening(kJoyStick)
        .Marked([.. who.Select(player => (Func<IDisposable>)(() => GameCon.ShowArrowToCharacter(player, () => !isDone(player))))]);

    /// <summary>Walks the player to the middle of the cell if they are still on this cell.</summary>
    protected IEnumerator Settle(StCellCoord cell, EDirectionType facing)
    {
        using var locked = GameCon.LockGamepadComponent(kJoyStick);
        if (Me.TargetCoord == cell)
            yield return GameCon.Move(Me, cell, facing);
    }

    /// <returns>
    /// A function that checks the goal. It also updates the task's text when its numbers change, or when the player takes another device.
    /// </returns>
    private Func<bool> Present(GoalRequest request, Func<object[]>? args, CompositeDisposable bag)
    {
        var (key, goal) = (request.What, request.Goal);
        var shown = args?.Invoke() ?? [];
        if (key != "")
            bag.Add(Objective(key, shown));
        bag.Add(Open(goal.Opens));
        foreach (var mark in goal.Marks)
            bag.Add(mark());
        bag.Add(request.Open());
        var isMet = goal.Watch(bag);
        return () =>
        {
            if (key != "" && args?.Invoke() is { } now && !now.SequenceEqual(shown))
                GameCon.SetObjective(key, shown = now);
            return isMet();
        };
    }
}
