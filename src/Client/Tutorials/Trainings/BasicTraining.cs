using System.Collections;
using System.Numerics;
using Kiv.Client.Match;
using Kiv.Simulation.Players;
using R3;
using static Kiv.Client.Match.GamepadComponentType;
using static Kiv.Common.EDirectionType;

namespace Kiv.Client.Tutorials;

/// <summary>What the trainings of basic skills, items and modes have in common.</summary>
internal abstract class BasicTraining : TrainingScript
{
    protected const int Shockwave = 1003011, Cloudburst = 1004011, WaterBeam = 1006011, Fog = 1013011;
    protected const int Pin = 2002011, Spring = 2004011, RemoteBubble = 2005011, LongArm = 2006011, ClamTrap = 2007011, Flippers = 2017011;
    protected const int Shoes = 3021, Glove = 3035;

    protected const string MoveTask = "TUTORIAL_1:MISSION_TITLE_1", PutTask = "TUTORIAL_1:MISSION_TITLE_3", PopTask = "TUTORIAL_1:MISSION_TITLE_7";

    /// <summary>The trainee is trapped, on purpose, by standing on the own bubble.</summary>
    protected Goal Soaked => When(() => IsTrapped(Me)).By(new Deed.Press(kLaunchBubble), new Deed.Rest(5));

    protected static IEnumerator KeepCatching(Player who) => Forever(() => InTurn(Caught(who), Until(() => !IsTrapped(who))));

    /// <summary>Puts bubbles down and throws them, one after the other.</summary>
    protected static IEnumerator Volley(Player who, int count) =>
        Enumerable.Range(0, count).Select(_ => InTurn(PutBubble(who), Seconds(0.05f), PutBubble(who), Seconds(0.2f))).GetEnumerator();

    /// <summary>Lets go of the cloudburst that it is filling.</summary>
    protected static IEnumerator Drop(Player who, Func<StCellCoord> on) => Do(() => who.CastSkillIfWaitForSelectedCell(Cloudburst, on()));

    /// <summary>Uses the first value for the whole match.</summary>
    protected static void KeepSteady<T>(T[] byTime) => Array.Fill(byTime, byTime[0]);

    protected IEnumerator Urge(string key, Goal goal)
    {
        using var cheer = Meanwhile(Encourage());
        yield return Ask(key, goal);
    }

    protected IEnumerator LeadTo(StCellCoord cell) => Urge(MoveTask, Reach(cell));

    protected IEnumerator LeadToPut(StCellCoord cell) =>
        InTurn(Ask(PutTask, Reach(cell, orTrapped: false)), Ask(PutTask, Put(cell).Marked(() => GameCon.SummonArrow(cell))));

    /// <summary>A free exercise that is judged only when its round is over.</summary>
    /// <param name="how">Gives the buttons, the marks and the solution.</param>
    /// <param name="blunder">How a player loses it.</param>
    protected IEnumerator Attempt(string key, Goal how, Deed[] blunder, Func<IEnumerator> round, Func<bool> isPassed, Func<IEnumerator> again)
    {
        var isOver = false;
        return Repeat(key, how with { Watch = _ => () => isOver && isPassed() }, lose: When(() => isOver && !isPassed()).By(blunder),
            meanwhile: () => [InTurn(round(), Do(() => isOver = true))], again: () => InTurn(Do(() => isOver = false), again()));
    }

    /// <summary>The bubble on a cell is to be kicked that way. Kicked any other way it comes back, and the trainee starts over.</summary>
    protected IEnumerator AskForKick(string key, StCellCoord cell, EDirectionType way, Player owner)
    {
        var (step, start) = (way.ToCellCoord(), Me.TargetCoord);
        yield return Until(() => GameCon.GetBubble(cell) != null);
        var bubble = GameCon.GetBubble(cell)!;
        yield return Repeat(key,
            win: When(() => bubble.Coordinate != cell && Vector2.Dot(bubble.Coordinate.Center - cell.Center, way.ToVector2()) > 0)
                .Opening(kJoyStick).Marked(() => GameCon.SummonArrow(cell, isTargetCharacter: true)).By(new Deed.Go(cell - step), new Deed.Lean(way, 0.5f)),
            lose: When(() => bubble.Coordinate != cell).By(new Deed.Go(cell - step), new Deed.Go(cell - (0, 1)), new Deed.Lean(kUp, 0.5f)),
            again: () => InTurn(Seconds(1), Do(() => GameCon.Remove(bubble)), Do(() => Place(Me, start)), Seconds(0.3f),
                Do(() => GameCon.CreateBubble(owner, cell)), Until(() => GameCon.GetBubble(cell) != null), Do(() => bubble = GameCon.GetBubble(cell)!)),
            winsTie: true);
    }

    /// <summary>While bursts are held: lets them happen until the wait is over.</summary>
    protected IEnumerator LetBurst(IEnumerator wait) =>
        InTurn(Do(() => GameCon.UnlockGameRule(EGameRuleType.kBubbleBurst)), wait, Do(() => GameCon.LockGameRule(EGameRuleType.kBubbleBurst)));

    protected void Act(Player who, JOVMeshCharacter.EState feeling) => GameCon.GetPlayerView(who).Figure.Play(feeling);

    /// <summary>Hides the player and moves it to the corner of the board.</summary>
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

    /// <summary>Stands there free and ready, whatever had become of it.</summary>
    protected IEnumerator PutBack(Player who, StCellCoord cell, EDirectionType facing = kDown)
    {
        Place(who, cell);
        // The trainee may be trapped again before being ready.
        while (who.State is not Player.PlayerNeutralState)
        {
            Restore(who);
            yield return null;
        }
        Place(who, cell, facing);
    }

    /// <summary>Trapped on the spot, with the time of its bubble stopped.</summary>
    protected IEnumerator Enclose(Player who) => InTurn(Force<Player.PlayerInBalloonState>(who), Caught(who));

    /// <summary>Whenever the trainee is popped, the return takes three seconds.</summary>
    protected IEnumerator KeepReviving(Func<StCellCoord> at) => Forever(() => InTurn(Until(() => IsPopped(Me)), Seconds(3), Later(() => Revive(Me, at()))));

    /// <summary>Defers creating a step until it is run.</summary>
    protected static IEnumerator Later(Func<IEnumerator> step)
    {
        yield return step();
    }
}
