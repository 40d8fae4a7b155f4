/*
 * Runs a short walking match against patrolling enemies. SetPlayers summons the user and the
 * enemies and ties the step counter to the score display. Play starts one Patrol routine per enemy
 * and then counts the user's steps frame by frame, until someone wins, the clock runs out or the
 * goal is reached. End freezes the simulation, and ShowResult shows two panels in turn: first
 * cleared or failed, then the steps against the goal.
 */
using System.Collections;
using Kiv.Client.Tutorials;
using Kiv.Simulation.Players;
using Kiv.Tables.Characters;
using R3;
using static Kiv.Client.Minigames.MinigameHelper;

namespace Kiv.Client.Minigames;

/// <summary>The smallest minigame. The player must walk twenty cells without being popped.</summary>
public sealed class MinigameSample : PlayedMinigame
{
    private const int Duration = 180, Goal = 20, EnemyStep = 3, ShockWave = 1003011;

    private readonly ReactiveProperty<int> _walkCount = new();
    private readonly List<Player> _enemies = [];

    public override EMinigameType MinigameType => EMinigameType.kSample;

    protected override LetterBoard Board => Boards.Training;
    protected override string? Music => null;
    protected override bool HasIntro => false;
    protected override bool IsCleared => !IsOut(MyPlayer);

    protected override void SetPlayers()
    {
        SummonMe((4, 4), new(0, ECharacterIds.kPemmo));
        // With the default of two, characters 2 and 3 start at (10, 4) and (11, 4), both in team
        // 1.
        for (var i = 0; i < IntFromTable("enemy_count", 2); i++)
            _enemies.Add(Summon(new(1, (ECharacterIds)(i + 2)), (10 + i, 4)));
        TopClockUI.SetTime(Duration);
        Screens.ShowScore(_walkCount);
    }

    protected override IEnumerator Play()
    {
        yield return Wait.Seconds(3);
        _enemies.ForEach(enemy => Meanwhile(Patrol(enemy)));
        InPlay(TopClockUI.StartTimer());
        for (var last = MyPlayer.TargetCoord; !IsOut(MyPlayer) && !_enemies.TrueForAll(IsOut) && !TopClockUI.IsOver && _walkCount.Value < Goal;)
        {
            yield return null;
            // A step is any change of the target cell between two frames, so walking back and
            // forth counts too.
            if (MyPlayer.TargetCoord != last)
                (last, _walkCount.Value) = (MyPlayer.TargetCoord, _walkCount.Value + 1);
        }
    }

    protected override IEnumerator End()
    {
        Core.OnEndGame();
        Game.GameCoreUpdate = false;
        yield break;
    }

    protected override IEnumerator ShowResult(bool isCleared)
    {
        ResultUI.SetClearOrFailed(isCleared);
        yield return ResultUI.WaitForAnyClick();
        ResultUI.SetWithScore("MINIGAME:MSG_SAMPLE_GOAL", Goal, "MINIGAME:MSG_SAMPLE_SCORE", _walkCount.Value);
        yield return Wait.Seconds(ResultPause);
        yield return ResultUI.WaitForAnyClick();
    }

    private IEnumerator Patrol(Player enemy)
    {
        while (!IsOut(enemy))
        {
            // The steps are relative, so an enemy at x = 10 walks to 7 and then back to 10.
            foreach (var step in (int[])[-EnemyStep, EnemyStep])
            {
                yield return Game.Move(enemy, enemy.TargetCoord + new StCellCoord(step, 0));
                CastSkill(enemy, ShockWave);
                yield return Wait.Until(() => enemy.CanMove);
                yield return Wait.Seconds(1);
            }
        }
    }
}
