using System.Numerics;
using Kiv.Client.Ui.Framework.Binding;
using Kiv.Client.Util.Sound;
using Kiv.Simulation.Events;
using Kiv.Tables.Guides;

namespace Kiv.Client.Hud;

/// <summary>
/// The scores of the own side and of its rival. Where pops score, a drop flies from who was popped to the board, and the
/// score changes when it lands.
/// </summary>
public sealed class ScoreBoardUISystem(bool dropsFly) : GameUISystem, IScoreBoardUISystem
{
    private readonly Queue<(int Own, int Other)> _waiting = new();
    private readonly FlyingDrops _drops = new();
    private readonly int[] _shown = [-1, -1];
    private ProxyData_ScoreBoard _board = null!;

    public override bool IsActivated
    {
        get => _board.Shown;
        set => _board.Shown.Value = value;
    }

    protected override void OnInitialize(GamePlayUITable.GamePlayUIData row)
    {
        _board = Load<ProxyData_ScoreBoard>(Info.ScoreboardHolder);
        int[] teams = [Token.MyTeam, Token.OtherTeam];
        for (var i = 0; i < teams.Length; i++)
        {
            var color = HudToken.GetColor(teams[i]);
            _board.Sides[i].Panel.Value = Pictures.Hud(i == 0 ? $"score_{color}_own" : $"score_{color}");
        }
        _drops.Start(_board, teams);
        SetScoresForcibly([0, 0]);
        Listen<ScoreInfoEventData>(OnScores);
        Listen<PlayerDeathEventData>(OnDeath);
    }

    public void SetScoresForcibly(IReadOnlyList<int> scores) => Show(scores.ElementAtOrDefault(0), scores.ElementAtOrDefault(1));

    public override void Update(float delta)
    {
        _drops.Update(delta);
        // Scores wait for the drops in the air; whatever has no drop shows at once.
        while (_waiting.Count > _drops.Count)
        {
            var (own, other) = _waiting.Dequeue();
            if ((own, other) != (_shown[0], _shown[1]) && IsActivated)
                SoundClipController.Instance.PlayFXClip("increase_score");
            Show(own, other);
        }
    }

    private void OnScores(ScoreInfoEventData scores)
    {
        Core.TryGetLeftRightTeamScore(scores, out var own, out var other);
        _waiting.Enqueue(((int)own, (int)other));
    }

    private void OnDeath(PlayerDeathEventData death)
    {
        if (!dropsFly || !IsActivated || death.PlayerWhoKilled is not { } killer || Token.View.Players.Find(death.DeadPlayer.UID) is not { } view)
            return;
        var camera = Token.View.Camera.Camera;
        var place = camera.ToView(view.Head);
        if (place.X is >= 0 and <= 1 && place.Y is >= 0 and <= 1)
            _drops.Add(Vector2.Clamp(place, Vector2.Zero, Vector2.One), killer.Team == Token.MyTeam ? 0 : 1);
    }

    private void Show(int own, int other)
    {
        Show(0, own, other);
        Show(1, other, own);
    }

    private void Show(int side, int score, int rival)
    {
        var model = _board.Sides[side];
        if (score > _shown[side] && _shown[side] >= 0)
            model.Animator.SendTriggerCondition("Rise");
        _shown[side] = score;
        model.Score.Value = $"{score}";
        model.Winning.Value = score > rival;
    }
}

public sealed class ProxyData_ScoreBoard : ProxyData
{
    /// <summary>Drops that can be in the air together.</summary>
    public const int DropCount = 4;

    public readonly BoolField Shown = new();

    [FieldCapacity(2)]
    public readonly Side[] Sides = Populate<Side>(2);

    [FieldCapacity(DropCount)]
    public readonly Drop[] Drops = Populate<Drop>(DropCount);

    public sealed class Side
    {
        public readonly SpriteField Panel = new();
        public readonly StringField Score = new();
        public readonly BoolField Winning = new();
        public readonly AnimatorField Animator = new();
        public readonly JOVRectTransformField Place = new();
    }

    public sealed class Drop
    {
        public readonly BoolField Shown = new();
        public readonly SpriteField Picture = new();
        public readonly JOVRectTransformField Place = new();
    }
}
