using System.Collections;
using System.Numerics;
using Kiv.Simulation.Events;
using Kiv.Tables.Guides;

namespace Kiv.Client.Match;

/// <summary>Pops of two teams. A drop flies from who was popped to the board, and the score changes when it lands.</summary>
[HudSystem(EGameUISystemType.kRevivalScoreboard)]
public sealed class RevivalScoreBoardUISystem : ScoreBoardUISystem
{
    private const int MODE_1VS1_SCORE_VISUALIZE = 3;
    private const float IntroStep = 0.05f, IntroRest = 0.3f;

    private readonly Queue<(int Own, int Other)> _waiting = new();
    private FlyingDrops _drops = null!;
    private Routine? _intro;

    public override bool IsActivated
    {
        get => base.IsActivated;
        set
        {
            base.IsActivated = value;
            if (value)
                _intro ??= Token.View.Host.StartRoutine(GameStartIntroRoutine());
        }
    }

    /// <summary>Lets a point fly from a place of the board to a side; scripts set the score when it has landed.</summary>
    public void ThrowRebirthScore(Vector2 from, bool isLeft, Action? landed = null)
    {
        var side = isLeft ? 0 : 1;
        if (!IsActivated || !_drops.TryAdd(Token.View.ToCanvas(from), GetNextPlace(side), Pictures.TeamSign(Colors[side]), landed))
            landed?.Invoke();
    }

    public override void Update(float delta)
    {
        _drops.Update(delta);
        // Scores wait for the drops in the air; whatever has no drop shows at once.
        while (_waiting.Count > _drops.Count)
        {
            var (own, other) = _waiting.Dequeue();
            if ((own, other) != (LeftScore, RightScore) && IsActivated)
                SoundClipController.Instance.PlayFXClip("increase_score");
            Show(own, other);
        }
    }

    public override void Dispose()
    {
        base.Dispose();
        _intro?.Stop();
    }

    protected override void OnInitialize(GamePlayUITable.GamePlayUIData row)
    {
        base.OnInitialize(row);
        _drops = new FlyingDrops(Board.Drops);
        Listen<PlayerDeathEventData>(OnDeath);
    }

    /// <summary>Lessons have no goal of their own and play for the usual points.</summary>
    protected override int GetGoal() => Goal.Score > 0 ? Goal.Score
        : Core.CurrentGameMode == GameMode.GM_STANDARD_1V1 ? MODE_1VS1_SCORE_VISUALIZE : AVAILABLE_SCORE_VISUALIZE;

    protected override void OnScores(int own, int other) => _waiting.Enqueue((own, other));

    private void OnDeath(PlayerDeathEventData death)
    {
        if (death.PlayerWhoKilled is { } killer && Token.View.Players.Find(death.DeadPlayer.UID) is { } dead && Token.View.Camera.ContainsPoint(dead.Head))
            ThrowRebirthScore(dead.Head, isLeft: killer.Team == Token.MyTeam);
    }

    /// <summary>The slots fill and empty once, to show how many there are.</summary>
    private IEnumerator GameStartIntroRoutine()
    {
        for (var step = 1 - SlotCount; step <= SlotCount; step++)
        {
            FillSlots(0, Math.Max(LeftScore, SlotCount - Math.Abs(step)));
            FillSlots(1, Math.Max(RightScore, SlotCount - Math.Abs(step)));
            yield return Wait.Seconds(step == 0 ? IntroRest : IntroStep);
        }
    }
}
