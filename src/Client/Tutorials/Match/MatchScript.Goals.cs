using System.Collections;
using Kiv.Client.Match;
using Kiv.Simulation.Events;
using Kiv.Simulation.Players;
using Kiv.Simulation.World;
using Kiv.Tables.Skills;
using R3;
using static Kiv.Client.Match.GamepadComponentType;

namespace Kiv.Client.Tutorials;

// What the trainee is asked for.
public abstract partial class MatchScript
{
    protected static Goal When(Func<bool> condition) => new(_ => condition);

    /// <summary>Unlocks buttons until the result is disposed.</summary>
    protected IDisposable Open(params IEnumerable<GamepadComponentType> parts) => new CompositeDisposable([.. parts.Select(GameCon.UnlockGamepadComponent)]);

    protected virtual IDisposable Objective(string key, params object[] args) => GameCon.ShowObjective(Narrator, TutorialKeys.Text(key, args));

    /// <summary>Names the task, opens the goal's buttons, points at it and waits; then takes all that away.</summary>
    /// <param name="key">Null leaves the objective as it is.</param>
    /// <param name="args">Asked each frame, for a text that counts.</param>
    protected IEnumerator Ask(string? key, Goal goal, Func<object[]>? args = null)
    {
        using (var bag = new CompositeDisposable())
        {
            var isMet = Present(new GoalRequest(key ?? "", goal, GameCon), args, bag);
            while (!isMet())
                yield return null;
            GameCon.TickOffObjective();
        }
        if (goal.Finish != null)
            yield return goal.Finish();
    }

    /// <summary>Waits for a goal without asking for it, such as for what a computer player does.</summary>
    protected static IEnumerator WaitFor(Goal goal)
    {
        using var bag = new CompositeDisposable();
        yield return Until(goal.Watch(bag));
    }

    /// <summary>A free exercise, attempted until it is won.</summary>
    /// <param name="key">With a time limit, {0} counts its seconds down.</param>
    /// <param name="lose">Only watched. When both are met in one frame it is lost, unless <paramref name="winsTie"/>.</param>
    /// <param name="meanwhile">Routines that end with each attempt.</param>
    /// <param name="again">Puts things back after a lost attempt, before <paramref name="comfort"/> is spoken.</param>
    protected IEnumerator Repeat(
        string key, Goal win, Goal? lose = null, float seconds = float.PositiveInfinity, Func<IEnumerator[]>? meanwhile = null,
        Func<IEnumerator>? again = null, string? comfort = null, bool winsTie = false, Func<object[]>? args = null)
    {
        var failure = lose?.Solution is [_, ..] way ? way : float.IsFinite(seconds) ? [] : null;
        for (var isWon = false; ; failure = null)
        {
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
                if (isWon)
                    GameCon.TickOffObjective();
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

    /// <summary>Met when the match raises a matching record, from now on.</summary>
    protected Goal On<T>(Func<T, bool>? fits = null) where T : class, IKivEventData => new(bag =>
    {
        var hasCome = false;
        bag.Add(Core.Events.RegisterEventCallback<T>(record => hasCome |= fits?.Invoke(record) != false));
        return () => hasCome;
    });

    /// <summary>The trainee is then walked to the middle of the cell.</summary>
    /// <param name="orTrapped">Being trapped on the way ends it too.</param>
    protected Goal Reach(StCellCoord cell, EDirectionType facing = EDirectionType.kNone, bool orTrapped = true) =>
        When(() => Me.TargetCoord == cell && !IsPopped(Me) || orTrapped && IsTrapped(Me))
            .Opening(kJoyStick).Marked(() => GameCon.SummonArrow(cell)).By(new Deed.Go(cell)) with { Finish = () => Settle(cell, facing) };

    /// <summary>A bubble of the trainee lies there. It doesn't open the joystick.</summary>
    protected Goal Put(StCellCoord cell) => When(() => GameCon.GetBubble(cell)?.OwnerUID == Me.UID)
        .Opening(kLaunchBubble).Marked(() => GameCon.ShowGuidePoint(kLaunchBubble)).By(new Deed.Go(cell), new Deed.Press(kLaunchBubble));

    /// <param name="on">The button; needed only where the skill isn't on one yet, as with a follow-up.</param>
    protected Goal Cast(int skill, ESkillStateType state = ESkillStateType.kCast, GamepadComponentType? on = null)
    {
        var part = on ?? (Me.GetSkillIdFromInputType(EInputType.kNormalSkill01Button) == skill ? kSkill1
            : Me.GetSkillIdFromInputType(EInputType.kNormalSkill02Button) == skill ? kSkill2 : kSuperSkill);
        var hold = SkillTable.GetTableRow(skill)?.IsChargingSkill() == true ? 0.5f : 0;
        return Casts(Me, skill, state).Opening(part).Marked(() => GameCon.ShowGuidePoint(part)).By(new Deed.Press(part, hold));
    }

    /// <summary>The super skill, which can go to that cell only.</summary>
    protected Goal Aim(int skill, StCellCoord cell) => Cast(skill).Marked(() => GameCon.SummonArrow(cell), () => GameCon.ForceSuperskillTarget(cell));

    protected Goal Casts(Player who, int skill, ESkillStateType state = ESkillStateType.kCast) =>
        On<SkillStateChangeEventData>(change => change.TargetPlayer == who && change.SkillId == skill && change.ToStateType == state);

    /// <summary>A buff takes effect. What isn't named may be anything.</summary>
    protected Goal Buffed(Player? target = null, Player? caster = null, int? skill = null, EBuffType? type = null) => On<ActivatedBuffTaskEventData>(buff =>
        buff.TargetPlayer == (target ?? buff.TargetPlayer) && buff.CasterPlayer == (caster ?? buff.CasterPlayer)
        && buff.InvokedSkillId == (skill ?? buff.InvokedSkillId) && buff.ActivatedBuffTask.Type == (type ?? buff.ActivatedBuffTask.Type));

    /// <summary>Somebody takes an item of that kind; the arrow is on the cell.</summary>
    protected Goal Take(int item, StCellCoord cell) =>
        On<ResPlayerTakeItemEventData>(taken => taken.ItemID == item).Opening(kJoyStick).Marked(() => GameCon.SummonArrow(cell)).By(new Deed.Go(cell));

    /// <summary>All of them are trapped at once, or popped already.</summary>
    protected Goal Trap(params Player[] who) => Each(who, static player => !IsFree(player)).By([.. who.Select(static player => new Deed.Hunt(player))]);

    protected Goal Pop(params Player[] who) =>
        Each(who, IsPopped).By([.. who.SelectMany(static player => new Deed[] { new Deed.Hunt(player), new Deed.Touch(player) })]);

    protected Goal Free(params Player[] who) => Each(who, IsFree).By([.. who.Select(static player => new Deed.Touch(player))]);

    private Goal Each(Player[] who, Func<Player, bool> isDone) => When(() => who.All(isDone)).Opening(kJoyStick)
        .Marked([.. who.Select(player => (Func<IDisposable>)(() => GameCon.ShowArrowToCharacter(player, () => !isDone(player))))]);

    /// <summary>Walks the trainee to the middle of the cell, if that is where the trainee stands.</summary>
    protected IEnumerator Settle(StCellCoord cell, EDirectionType facing)
    {
        using var locked = GameCon.LockGamepadComponent(kJoyStick);
        if (Me.TargetCoord == cell)
            yield return GameCon.Move(Me, cell, facing);
    }

    /// <returns>The goal's test, which also keeps a counting text up to date.</returns>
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
            if (args?.Invoke() is { } now && !now.SequenceEqual(shown))
                GameCon.SetObjective(TutorialKeys.Text(key, shown = now));
            return isMet();
        };
    }
}
