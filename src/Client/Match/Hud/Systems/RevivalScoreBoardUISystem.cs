using System.Collections;
using System.Numerics;
using Kiv.Simulation.Events;
using Kiv.Tables.Guides;

namespace Kiv.Client.Match;

/// <summary>
/// The scoreboard for two teams that get points for pops. A drop flies from the popped player to the board, and the score changes when it
/// arrives.
/// </summary>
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

    /// <summary>
    /// Shows a point that flies from a place on the board to one side of the scoreboard. The score itself doesn't change; the script sets
    /// it when the point has arrived.
    /// </summary>
    public void ThrowRebirthScore(Vector2 from, bool isLeft, Action? landed = null)
    {
        var side = isLeft ? 0 : 1;
        if (!IsActivated || !_drops.TryAdd(Token.View.ToCanvas(from), GetNextPlace(side), Pictures.TeamSign(Colors[side]), landed))
            landed?.Invoke();
    }

    public override void Update(float delta)
    {
        // The slow motion at the end of the match would leave a drop in the middle of the picture.
        _drops.Update(Token.View.Host.Clock.UnscaledDelta);
        // A new score waits until its drop has arrived. A score without a drop appears at once.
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

    /// <summary>Lessons define no goal, so they use the usual number of points.</summary>
    protected override int GetGoal() => Goal.Score > 0 ? Goal.Score
        : Core.CurrentGameMode == GameMode.GM_STANDARD_1V1 ? MODE_1VS1_SCORE_VISUALIZE : AVAILABLE_SCORE_VISUALIZE;

    protected override void OnScores(int own, int other) => _waiting.Enqueue((own, other));

    private void OnDeath(PlayerDeathEventData death)
    {
        if (death.PlayerWhoKilled is { } killer && Token.View.Players.Find(death.DeadPlayer.UID) is { } dead && Token.View.Camera.ContainsPoint(dead.Head))
            ThrowRebirthScore(dead.Head, isLeft: killer.Team == Token.MyTeam);
    }

    /// <summary>Fills and empties the slots once, to show the player how many points are needed.</summary>
    private IEnumerator GameStartIntroRoutine()
    {
        foreach (var isFull in new[] { true, false })
            for (var i = 0; i < SlotCount; i++)
            {
                Board.Sides[0].Slots[i].Filled.Value = isFull || i < LeftScore;
                Board.Sides[1].Slots[i].Filled.Value = isFull || i < RightScore;
                yield return Wait.Seconds(isFull && i == SlotCount - 1 ? IntroRest : IntroStep);
            }
    }
}
