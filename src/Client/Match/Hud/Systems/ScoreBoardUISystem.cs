using System.Numerics;
using Kiv.Engine.Drawing;
using Kiv.Simulation.Events;
using Kiv.Simulation.Players;
using Kiv.Tables.Guides;

namespace Kiv.Client.Match;

/// <summary>
/// Shows the scores of the user's side and of the rival side, and how far each is from the goal. A low goal is shown as slots, a high one
/// as a bar.
/// </summary>
public abstract class ScoreBoardUISystem : GameUISystem, IScoreBoardUISystem
{
    public const int AVAILABLE_SCORE_VISUALIZE = 5;

    private readonly int[] _shown = [0, 0];
    private int _goal;

    public override bool IsActivated
    {
        get => Board.Shown;
        set => Board.Shown.Value = value;
    }

    public int LeftScore => _shown[0];
    public int RightScore => _shown[1];

    protected ProxyData_ScoreBoard Board { get; private set; } = null!;
    protected ModeGoal Goal { get; private set; } = null!;
    protected int[] Colors { get; private set; } = [];

    /// <summary>The number of slots on each side, or 0 if the goal is too high for slots.</summary>
    protected int SlotCount => _goal <= AVAILABLE_SCORE_VISUALIZE ? _goal : 0;

    public void SetScoresForcibly(IReadOnlyList<int> scores) => Show(scores.ElementAtOrDefault(0), scores.ElementAtOrDefault(1));

    /// <summary>Sets the score of one side to 0 and keeps the marks of the other side.</summary>
    public void Reset(int side) => Show(side, 0, _shown[1 - side]);

    public void ClearMarks()
    {
        FillSlots(0, 0);
        FillSlots(1, 0);
    }

    protected override void OnInitialize(GamePlayUITable.GamePlayUIData row)
    {
        Board = Info.ScoreboardHolder.Open<ProxyData_ScoreBoard>();
        Goal = new ModeGoal(Core);
        Colors = [Token.MyTeamColor, Token.AnyOtherTeamColor];
        for (var i = 0; i < Colors.Length; i++)
        {
            var side = Board.Sides[i];
            side.Panel.Value = Pictures.ScorePanel(Colors[i], isOwn: i == 0 && Core.MyPlayer != null);
            side.Icon.Value = GetIcon(Colors[i]);
            side.Bar.ColorValue = Pictures.TeamColor(Colors[i]);
            foreach (var slot in side.Slots)
                slot.Picture.Value = Pictures.TeamSign(Colors[i]);
        }
        Show(0, 0);
        Listen<ScoreInfoEventData>(scores =>
        {
            Core.TryGetLeftRightTeamScore(scores, out var own, out var other);
            OnScores((int)own, (int)other);
        });
    }

    /// <summary>The picture of the thing that gives points.</summary>
    protected virtual Sprite? GetIcon(int color) => Goal.Counted;

    /// <summary>The score that ends the match, or 0 if no score does.</summary>
    protected virtual int GetGoal() => Goal.Score;

    protected virtual void OnScores(int own, int other) => Show(own, other);

    /// <summary>Lets the score of one side jump.</summary>
    protected void Jump(int side) => Board.Sides[side].Animator.SendTriggerCondition("Goal");

    protected virtual void Show(int own, int other)
    {
        _goal = GetGoal();
        Show(0, own, other);
        Show(1, other, own);
    }

    /// <summary>The position of a side's next point, in units of the interface.</summary>
    protected Vector2 GetNextPlace(int side) =>
        (_shown[side] < SlotCount ? Board.Sides[side].Slots[_shown[side]].Place : Board.Sides[side].Place).GetPosition().AsVector2();

    protected void FillSlots(int side, int count)
    {
        for (var i = 0; i < AVAILABLE_SCORE_VISUALIZE; i++)
        {
            Board.Sides[side].Slots[i].Shown.Value = i < SlotCount;
            Board.Sides[side].Slots[i].Filled.Value = i < count;
        }
    }

    private void Show(int side, int score, int rival)
    {
        var model = Board.Sides[side];
        _shown[side] = score;
        model.Score.Value = $"{score}";
        model.Winning.Value = score > rival;
        model.BarShown.Value = _goal > SlotCount;
        model.Bar.SetFillAmount?.Invoke(_goal > 0 ? Math.Min(1, (float)score / _goal) : 0);
        FillSlots(side, score);
    }
}

/// <summary>The scoreboard for acorns or balls that players bring home.</summary>
[HudSystem(EGameUISystemType.kFlagScoreboard)]
public sealed class FlagScoreBoardUISystem : ScoreBoardUISystem
{
    private (int Own, int Other) _last;

    protected override Sprite? GetIcon(int color) => Pictures.Item(Goal.IsBall ? "ball" : "acorn");

    protected override void OnScores(int own, int other)
    {
        base.OnScores(own, other);
        if (own > _last.Own)
            Jump(0);
        if (other > _last.Other)
            Jump(1);
        _last = (own, other);
    }
}

/// <summary>The scoreboard for things that the teams collect or points that they earn.</summary>
[HudSystem(EGameUISystemType.kManduScoreboard)]
public sealed class ManduScoreBoardUISystem : ScoreBoardUISystem
{
    protected override void Show(int own, int other)
    {
        if (own > LeftScore)
            Jump(0);
        if (other > RightScore)
            Jump(1);
        base.Show(own, other);
    }
}

/// <summary>
/// The points of two teams. In modes with a number of lives, it shows how many lives each team has left instead, because these decide the
/// match.
/// </summary>
[HudSystem(EGameUISystemType.kDeathmatchScoreboard)]
public sealed class DeathMatchScoreBoardUISystem : ScoreBoardUISystem
{
    public override void Update(float delta)
    {
        if (!Goal.CountsLives)
            return;
        var (myTeam, own, other) = (Token.MyTeam, 0, 0);
        foreach (var player in Core.Players)
        {
            var lives = player.Life ?? (player.State is Player.PlayerDeadState ? 0 : 1);
            _ = player.Team == myTeam ? own += lives : other += lives;
        }
        if ((own, other) != (LeftScore, RightScore))
            Show(own, other);
    }

    protected override Sprite? GetIcon(int color) => Goal.CountsLives ? Pictures.Hud("heart") : Pictures.Point(color);

    protected override void OnScores(int own, int other)
    {
        if (!Goal.CountsLives)
            Show(own, other);
    }
}

public sealed class ProxyData_ScoreBoard : ProxyData
{
    /// <summary>How many drops can fly at the same time.</summary>
    public const int DropCount = 4;

    public readonly BoolField Shown = new();

    [FieldCapacity(2)]
    public readonly Side[] Sides = Populate<Side>(2);

    [FieldCapacity(DropCount)]
    public readonly Drop[] Drops = Populate<Drop>(DropCount);

    public sealed class Side
    {
        public readonly SpriteField Panel = new();
        public readonly SpriteField Icon = new();
        public readonly StringField Score = new();
        public readonly BoolField Winning = new();
        public readonly BoolField BarShown = new();
        public readonly SpriteField Bar = new();
        public readonly AnimatorField Animator = new();
        public readonly JOVRectTransformField Place = new();

        [FieldCapacity(ScoreBoardUISystem.AVAILABLE_SCORE_VISUALIZE)]
        public readonly Slot[] Slots = Populate<Slot>(ScoreBoardUISystem.AVAILABLE_SCORE_VISUALIZE);
    }

    public sealed class Slot
    {
        public readonly BoolField Shown = new();
        public readonly BoolField Filled = new();
        public readonly SpriteField Picture = new();
        public readonly JOVRectTransformField Place = new();
    }

    public sealed class Drop
    {
        public readonly BoolField Shown = new();
        public readonly SpriteField Picture = new();
        public readonly JOVRectTransformField Place = new();
    }
}
