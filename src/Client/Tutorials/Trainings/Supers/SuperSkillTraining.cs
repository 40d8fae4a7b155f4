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

/// <summary>The tasks that all trainings of super skills share.</summary>
internal abstract class SuperSkillTraining : TrainingScript
{
    protected const string GoThere = "TUTORIAL_1:MISSION_TITLE_1", PopRival = "TUTORIAL_1:MISSION_TITLE_7";
    protected const string FreeFriend = "TUTORIAL_1:MISSION_TITLE_21", StunBoth = "TUTORIAL_1:MISSION_TITLE_13";
    protected const int WaterBeam = 1006011;

    private const float SplashSeconds = 0.5f;

    /// <summary>The part of the text keys that belongs to this training.</summary>
    protected abstract string Lines { get; }

    /// <summary>Sets the same protection time after each respawn. Normally it changes during the match.</summary>
    protected static void EvenProtection(InGameConfigTable.InGameData rules) => rules.ReviveSupermanExpireInMs = [rules.ReviveSupermanExpireInMs[0]];

    protected static IEnumerator Throw(Player who) => InTurn(PutBubble(who), Seconds(0), PutBubble(who));

    protected static Deed[] Times(int count, params Deed[] deeds) => [.. Enumerable.Repeat(deeds, count).SelectMany(static round => round)];

    protected static Goal Stunned(params Player[] who) => When(() => who.All(static player => player.HasStun));

    /// <summary>Speaks the lines with these numbers.</summary>
    protected IEnumerator Say(params int[] numbers) => Speak([.. numbers.Select(number => $"TRAINING:MSG_{Lines}_SCRIPT_{number}")]);

    protected void TraineeAsVop(int team, StCellCoord at, int super, int basic1 = 0, int basic2 = 0) =>
        Trainee(kVop, at, super, basic1, basic2, team: team);

    protected IEnumerator GuideToMove(StCellCoord cell) => Urge(GoThere, Reach(cell));

    protected IEnumerator GuideToAvoid(StCellCoord cell) => Ask("TUTORIAL:MISSION_AVOID_EXPLOSION", Reach(cell));

    protected IEnumerator GuideToPutBubble(StCellCoord cell) =>
        InTurn(Ask(GoThere, Reach(cell)), Ask("TUTORIAL:MISSION_BALLOON", Put(cell)));

    /// <summary>Asks the player to use the super skill. The goal is reached when the skill has the given effect.</summary>
    protected Goal BySuper(Goal effect) => effect.Opening(kSuperSkill).Marked(() => GameCon.ShowGuidePoint(kSuperSkill)).By(new Press(kSuperSkill));

    /// <summary>Points to the super skill until the player has used it.</summary>
    protected IEnumerator PointUntilUsed(int skill)
    {
        using var pointer = GameCon.ShowGuidePoint(kSuperSkill);
        yield return WaitFor(Casts(Me, skill));
    }

    /// <summary>
    /// Asks the player to charge a skill that can only hit this cell. The hint points to the button first, and to the cell while the skill
    /// is charged.
    /// </summary>
    /// <param name="task">The key of the text that asks the player to use the skill.</param>
    /// <param name="whileCharging">The key of the text that is shown while the player charges the skill.</param>
    protected Goal Charged(Goal goal, int skill, StCellCoord cell, float seconds, string task, string whileCharging = "TUTORIAL_3:MISSION_TITLE_2")
    {
        return goal.Opening(kSuperSkill).Marked(() => GameCon.ForceSuperskillTarget(cell), () => Meanwhile(Prompt())).By(new Charge(cell, seconds));

        IEnumerator Prompt()
        {
            using var bag = new CompositeDisposable();
            for (var isUsed = Casts(Me, skill).Watch(bag); !isUsed();)
            {
                GameCon.SetObjective(task);
                using (GameCon.ShowGuidePoint(kSuperSkill))
                    yield return Until(() => Me.IsCharging(skill));
                GameCon.SetObjective(whileCharging);
                using (GameCon.ShowSmallGuidePoint(cell))
                    yield return Until(() => !Me.IsCharging(skill));
            }
            GameCon.HideObjective();
        }
    }

    /// <summary>Returns a goal that is reached some seconds after another one. The player's buttons are locked in between.</summary>
    protected Goal Later(Goal goal, float seconds) => goal with
    {
        Watch = bag =>
        {
            var (isMet, due) = (goal.Watch(bag), double.PositiveInfinity);
            return () =>
            {
                if (double.IsInfinity(due) && isMet())
                {
                    due = Host.Clock.Time + seconds;
                    foreach (var part in TutorialController_Game.AllParts)
                        GameCon.LockGamepadComponent(part);
                }
                return Host.Clock.Time >= due;
            };
        },
    };

    protected Goal ThrownOff() => When(() => Me.State is Player.PlayerOutVehicleState || IsTrapped(Me));

    protected Goal MeTrapped() => When(() => IsTrapped(Me));

    /// <summary>Returns actions that wait until water has reached a cell and has disappeared again.</summary>
    protected Deed[] AfterSplash(StCellCoord cell)
    {
        var dryAt = 0f;
        Own(Core.Events.RegisterEventCallback<InvokeBurstEventData>(splash =>
            dryAt = splash.BurstList.Any(burst => burst.Coordinate == cell) ? Core.CurrentTime + SplashSeconds : dryAt));
        return [new Await(() => Core.CurrentTime < dryAt), new Await(() => Core.CurrentTime > dryAt)];
    }

    /// <summary>Sets the player on the vehicle of an item, unless the player is riding already.</summary>
    protected void Mount(int item)
    {
        if (Me.Riding is EmptyVehicle)
            Me.SetVehicle(Vehicle.Create(ItemObject.GetVehicleID(item), item, invokedSkillId: 0));
    }

    /// <summary>Lets all bubbles burst, waits another second, and then stops new bubbles from bursting again.</summary>
    protected IEnumerator LetBurst()
    {
        GameCon.UnlockGameRule(EGameRuleType.kBubbleBurst);
        yield return Until(() => !GameCon.CheckAnyBubbleExist());
        yield return Seconds(1);
        HoldBursts();
    }
}
