using System.Collections;
using Kiv.Simulation.Board;
using Kiv.Simulation.Events;
using Kiv.Simulation.Players;
using Kiv.Tables.Match;
using R3;
using static Kiv.Client.Match.GamepadComponentType;
using static Kiv.Client.Tutorials.Deed;
using static Kiv.Tables.Characters.ECharacterIds;

namespace Kiv.Client.Tutorials;

/// <summary>The tasks that the trainings of super skills have in common.</summary>
internal abstract class SuperSkillTraining : TrainingScript
{
    protected const string GoThere = "TUTORIAL_1:MISSION_TITLE_1", PopHer = "TUTORIAL_1:MISSION_TITLE_7", PopHim = "TUTORIAL_1:MISSION_TITLE_48";
    protected const string FreeFriend = "TUTORIAL_1:MISSION_TITLE_21", StunBoth = "TUTORIAL_1:MISSION_TITLE_13";
    protected const int WaterBeam = 1006011;

    private const float SplashSeconds = 0.5f;

    /// <summary>The word in the keys of its spoken lines.</summary>
    protected abstract string Lines { get; }

    /// <summary>Gives every respawn the same protection time as the first.</summary>
    protected static void EvenProtection(InGameConfigTable.InGameData rules) => rules.ReviveSupermanExpireInMs = [rules.ReviveSupermanExpireInMs[0]];

    protected static IEnumerator Throw(Player who) => InTurn(PutBubble(who), Seconds(0), PutBubble(who));

    protected static Deed[] Times(int count, params Deed[] deeds) => [.. Enumerable.Repeat(deeds, count).SelectMany(static round => round)];

    protected static Goal Stunned(params Player[] who) => When(() => who.All(static player => player.HasStun));

    protected override IDisposable Objective(string key, params object[] args) => key == GoThere
        ? Disposable.Combine(base.Objective(key, args), Meanwhile(Encourage()))
        : base.Objective(key, args);

    /// <summary>Speaks its lines of those numbers.</summary>
    protected IEnumerator Say(params int[] numbers) => Speak([.. numbers.Select(number => $"TRAINING:MSG_{Lines}_SCRIPT_{number}")]);

    protected void TraineeAsVop(int team, StCellCoord at, int super, int basic1 = 0, int basic2 = 0) =>
        GameCon.SetPlayerAsPC(Summon(kVop, team, at, super, basic1, basic2));

    protected IEnumerator GuideToMove(StCellCoord cell) => Ask(GoThere, Reach(cell));

    protected IEnumerator GuideToAvoid(StCellCoord cell) => Ask("TUTORIAL:MISSION_AVOID_EXPLOSION", Reach(cell));

    protected IEnumerator GuideToPutBubble(StCellCoord cell) => InTurn(GuideToMove(cell), Ask("TUTORIAL:MISSION_BALLOON", Put(cell)));

    /// <summary>The super button is to be used, but what counts is what comes of it.</summary>
    protected Goal BySuper(Goal effect) => effect.Opening(kSuperSkill).Marked(() => GameCon.ShowGuidePoint(kSuperSkill)).By(new Press(kSuperSkill));

    /// <summary>A charged skill that can go to one cell only. The mark moves there from the button while it charges.</summary>
    /// <param name="task">The text that is asked with.</param>
    /// <param name="whileCharging">Takes its place meanwhile.</param>
    protected Goal Charged(Goal goal, int skill, StCellCoord cell, float seconds, string task, string whileCharging = "TUTORIAL_3:MISSION_TITLE_2")
    {
        return goal.Opening(kSuperSkill).Marked(() => GameCon.ForceSuperskillTarget(cell), () => Meanwhile(Forever(Prompt))).By(new Charge(cell, seconds));

        IEnumerator Prompt()
        {
            using (GameCon.ShowGuidePoint(kSuperSkill))
                yield return Until(() => Me.IsCharging(skill));
            GameCon.SetObjective(TutorialKeys.Text(whileCharging));
            using (GameCon.ShowSmallGuidePoint(cell))
                yield return Until(() => !Me.IsCharging(skill));
            GameCon.SetObjective(TutorialKeys.Text(task));
        }
    }

    /// <summary>A goal that is met the given number of seconds after the other one.</summary>
    protected Goal Later(Goal goal, float seconds) => new(bag =>
    {
        var (isMet, due) = (goal.Watch(bag), double.PositiveInfinity);
        return () => Host.Clock.Time >= (due = Math.Min(due, isMet() ? Host.Clock.Time + seconds : due));
    });

    protected Goal ThrownOff() => When(() => Me.State is Player.PlayerOutVehicleState || IsTrapped(Me));

    protected Goal MeTrapped() => When(() => IsTrapped(Me));

    /// <summary>Waits until water has come to a cell and gone again.</summary>
    protected Deed[] AfterSplash(StCellCoord cell)
    {
        var dryAt = 0f;
        Own(Core.Events.RegisterEventCallback<InvokeBurstEventData>(splash =>
            dryAt = splash.BurstList.Any(burst => burst.Coordinate == cell) ? Core.CurrentTime + SplashSeconds : dryAt));
        return [new Await(() => Core.CurrentTime < dryAt), new Await(() => Core.CurrentTime > dryAt)];
    }

    /// <summary>Puts a trainee who is on foot on that item's mount.</summary>
    protected void Mount(int item)
    {
        if (Me.Riding is EmptyVehicle)
            Me.SetVehicle(Vehicle.Create(ItemObject.GetVehicleID(item), item, invokedSkillId: 0));
    }

    /// <summary>Lets the held bubbles go, waits until they have burst and a second more, and holds the next ones.</summary>
    protected IEnumerator LetBurst()
    {
        GameCon.UnlockGameRule(EGameRuleType.kBubbleBurst);
        yield return Until(() => !GameCon.CheckAnyBubbleExist());
        yield return Seconds(1);
        HoldBursts();
    }
}
