using System.Collections;
using System.Numerics;
using Kiv.Client.Figures;
using Kiv.Simulation.Players;
using R3;
using static Kiv.Client.Match.GamepadComponentType;
using static Kiv.Common.EDirectionType;

namespace Kiv.Client.Tutorials;

/// <summary>The base class of all trainings for basic skills, items and modes.</summary>
internal abstract class BasicTraining : TrainingScript
{
    protected const int Shockwave = 1003011, Cloudburst = 1004011, WaterBeam = 1006011, Fog = 1013011;
    protected const int Pin = 2002011, Spring = 2004011, RemoteBubble = 2005011, LongArm = 2006011, ClamTrap = 2007011, Flippers = 2017011;
    protected const int Shoes = 3021, Glove = 3035;

    protected const string MoveTask = "TUTORIAL_1:MISSION_TITLE_1", PutTask = "TUTORIAL_1:MISSION_TITLE_3", PopTask = "TUTORIAL_1:MISSION_TITLE_7";

    /// <summary>
    /// A goal that is reached when the player is trapped. The automatic player of the journeys reaches it by standing on its own bubble.
    /// </summary>
    protected Goal Soaked => When(() => IsTrapped(Me)).By(new Deed.Press(kLaunchBubble), new Deed.Rest(5));

    protected static IEnumerator KeepCatching(Player who) => Forever(() => InTurn(Caught(who), Until(() => !IsTrapped(who))));

    /// <summary>Lets a player place and throw several bubbles, one after the other.</summary>
    protected static IEnumerator Volley(Player who, int count) =>
        Enumerable.Range(0, count).Select(_ => InTurn(PutBubble(who), Seconds(0.05f), PutBubble(who), Seconds(0.2f))).GetEnumerator();

    /// <summary>Lets a player use the cloudburst that they are charging.</summary>
    protected static IEnumerator Drop(Player who, Func<StCellCoord> on) => Do(() => who.CastSkillIfWaitForSelectedCell(Cloudburst, on()));

    /// <summary>Replaces all values by the first one, so that the value doesn't change during the match.</summary>
    protected static void KeepSteady<T>(T[] byTime) => Array.Fill(byTime, byTime[0]);

    protected IEnumerator LeadTo(StCellCoord cell) => Urge(MoveTask, Reach(cell));

    /// <summary>
    /// Asks the player to place a bubble on a cell. The bubble button only works when the player stands in the middle of it and can't walk on:
    /// a bubble on any other cell would be lost, and the player has no second one.
    /// </summary>
    protected IEnumerator LeadToPut(StCellCoord cell)
    {
        using var task = Objective(PutTask);
        using var arrow = GameCon.SummonArrow(cell);
        yield return InTurn(Ask(null, Reach(cell, orTrapped: false).Unmarked()),
            Ask(null, Put(cell) with { Marks = [() => GameCon.ShowGuidePoint(kLaunchBubble)] }));
    }

    /// <summary>
    /// Asks the player to kick the bubble on a cell in this direction. If the bubble moves in another direction, it is replaced and the
    /// player tries again.
    /// </summary>
    /// <param name="prepare">Called before each attempt, for example to lay down shoes.</param>
    /// <param name="hasArrived">If this is given, the task stays until the bubble has arrived. The player can't walk meanwhile.</param>
    protected IEnumerator AskForKick(
        string key, StCellCoord cell, EDirectionType way, Player owner, Action? prepare = null, Func<bool>? hasArrived = null)
    {
        var (step, start) = (way.ToCellCoord(), Me.TargetCoord);
        prepare?.Invoke();
        yield return Until(() => GameCon.GetBubble(cell) != null);
        var bubble = GameCon.GetBubble(cell)!;
        yield return Repeat(key,
            win: When(() => IsRight() && hasArrived?.Invoke() != false)
                .Opening(kJoyStick).Marked(() => GameCon.SummonArrow(cell, isTargetCharacter: true)).By(new Deed.Go(cell - step), new Deed.Lean(way, 0.5f)),
            lose: When(() => bubble.Coordinate != cell && !IsRight()).By(new Deed.Go(cell - step), new Deed.Go(cell - (0, 1)), new Deed.Lean(kUp, 0.5f)),
            again: () => InTurn(Seconds(1), Do(() => GameCon.Remove(bubble)), Do(() => Place(Me, start)), Seconds(0.3f),
                Do(() => prepare?.Invoke()), Do(() => GameCon.CreateBubble(owner, cell)), Until(() => GameCon.GetBubble(cell) != null),
                Do(() => bubble = GameCon.GetBubble(cell)!)),
            meanwhile: () => [InTurn(Until(() => bubble.Coordinate != cell), Do(() => GameCon.LockGamepadComponent(kJoyStick)))]);

        bool IsRight() => Vector2.Dot(bubble.Coordinate.Center - cell.Center, way.ToVector2()) > 0;
    }

    /// <summary>Lets the bubbles burst until the wait is over. Use this while bursting is switched off.</summary>
    protected IEnumerator LetBurst(IEnumerator wait) =>
        InTurn(Do(() => GameCon.UnlockGameRule(EGameRuleType.kBubbleBurst)), wait, Do(() => GameCon.LockGameRule(EGameRuleType.kBubbleBurst)));

    protected void Act(Player who, JOVMeshCharacter.EState feeling) => GameCon.GetPlayerView(who).Figure.Play(feeling);

    /// <summary>Hides the player and moves them to the corner of the board.</summary>
    protected IEnumerator Dismiss(Player who)
    {
        GameCon.SetPlayerVisible(who, false);
        yield return null;
        Place(who, (0, 0));
    }

    protected IEnumerator CallIn(Player who, StCellCoord cell)
    {
        Place(who, cell);
        yield return null;
        GameCon.SetPlayerVisible(who, true);
    }

    protected IEnumerator Force<T>(Player who) where T : Player.PlayerState, new()
    {
        Core.ChangePlayerStateForcibly<T>(who);
        yield return Until(() => who.State is T);
    }

    /// <summary>Moves a player to a cell. The player is free and can act there, whatever happened before.</summary>
    protected IEnumerator PutBack(Player who, StCellCoord cell, EDirectionType facing = kDown)
    {
        Place(who, cell);
        // The player may be trapped again before they can move, so this is repeated.
        while (who.State is not Player.PlayerNeutralState)
        {
            Restore(who);
            yield return null;
        }
        Place(who, cell, facing);
    }

    /// <summary>Traps a player on the spot. The bubble doesn't open by itself.</summary>
    protected IEnumerator Enclose(Player who) => InTurn(Force<Player.PlayerInBalloonState>(who), Caught(who));

    /// <summary>Brings the user's player back three seconds after each pop.</summary>
    protected IEnumerator KeepReviving(Func<StCellCoord> at) => Forever(() => InTurn(Until(() => IsPopped(Me)), Seconds(3), Later(() => Revive(Me, at()))));

    /// <summary>Creates the step only when it is its turn, so that it uses the values of that moment.</summary>
    protected static IEnumerator Later(Func<IEnumerator> step)
    {
        yield return step();
    }
}
