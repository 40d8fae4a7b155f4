using System.Numerics;
using Kiv.Engine.Drawing;
using Kiv.Simulation.Events;
using Kiv.Simulation.World;
using Kiv.Tables.Skills;

namespace Kiv.Client.Match;

/// <summary>
/// The camera of a match. It shows the whole board if the board is small. On a larger board it follows a player. The interface never covers
/// the part of the board that matters. Skills can zoom out for a while and hits can shake the camera.
/// </summary>
public sealed class MatchCamera : MatchPart
{
    private const float TurnSeconds = 0.5f;
    private const float AfterSkillSeconds = 2;

    /// <summary>
    /// How much of the coast is visible inside the frame, so that it cuts off no figure at the edge of the board, also if two stand there side
    /// by side.
    /// </summary>
    private const float Shore = 0.65f;

    /// <summary>The width of the frame's coast.</summary>
    private const float Rim = 0.15f;

    /// <summary>The space that a name, or the arrow above it, needs below the frame.</summary>
    private const float NameHeight = 0.4f;

    private const float ClosestHalfHeight = 2.5f;

    private const float FrameSeconds = 0.4f;

    /// <summary>The camera looks at a point slightly above the player's feet.</summary>
    private static readonly Vector2 AbovePlayer = new(0, 0.8f);

    private readonly CameraShake _shake = new();
    private Shot _shot;
    private float _clearIn = float.PositiveInfinity;
    private Move? _turn;
    private Move? _flight;
    private Move? _zoom;
    private float _halfHeight;
    private Vector2 _position;
    private Vector2 _canvas;

    /// <summary>How much of the frame is on the screen, from 0 to 1. It leaves while the whole board is visible, and at the end.</summary>
    private float _frame;

    /// <summary>The space for the final table. The second value follows the first one.</summary>
    private Vector2 _wantedTable, _table;

    public MatchCamera(MatchView view) : base(view)
    {
        Camera = new SceneObject("Camera", view.Root).Add<Camera>();
        Camera.Background = Color.Parse("#86DFE3");
        _shot = new Shot(view.Options.StartsWithWholeBoard ? ECameraType.kFixed : ECameraType.kScroll, 0, 1);
        Listen<CameraShakeEventData>(OnShake);
        Listen<ChangeCameraTypeEventData>(change => Show(change.CameraType, change.PressedSkillId, change.ScrollCameraZoomRatio));
        Listen<ClearAllCameraTypeEventData>(clear => EndShot(clear.ClearReason));
        Listen<InBubbledEventData>(trapped => ShakeFor(trapped, trapped.TargetPlayer.IsMe, 0.2f));
        Listen<PlayerDeathEventData>(death =>
            ShakeFor(death, death.DeadPlayer.IsMe || death.PlayerWhoKilled?.IsMe == true, death.DeadPlayer.IsMe ? 0.2f : 0.175f));
        Listen<ChangeSpectatorEventData>(change => Follow(change.UID));
        Follow(view.Core.GetMyPlayerOrFirstPlayer()?.UID ?? 0);
        Reset();
    }

    public Camera Camera { get; }

    /// <summary>The player whom the camera follows, or null.</summary>
    public PlayerView? Following { get; private set; }

    /// <summary>True while a spectator moves the camera by hand. The camera follows no player then.</summary>
    public bool IsSteered { get; set; }

    /// <summary>
    /// True if the camera always shows the whole board, because the board is small or several people play on this screen. The match needs
    /// no small map then.
    /// </summary>
    public bool SeesWholeBoard => View.Options.KeepsWholeBoard || CameraSize.FitsWhole(Canvas, Board);

    private Vector2 Canvas => View.Host.Screen.CanvasSize;
    private Vector2 Board => new(Core.Width, Core.Height);

    /// <summary>
    /// The part of the world that players see. While the board is larger than the screen, a frame lies around it, and the panels lie on this
    /// frame. So they never cover the match.
    /// </summary>
    public Rect Window
    {
        get
        {
            var (area, unit) = (Camera.Area, _frame * Camera.Height / Canvas.Y);
            var side = CameraSize.SidePanels * unit;
            return new Rect(area.Left + side, area.Bottom + CameraSize.HintRow * unit,
                area.Width - 2 * side, area.Height - (CameraSize.HintRow + CameraSize.FrameTop) * unit);
        }
    }

    /// <summary>Whether the panels at the edges of the screen lie on the frame, so that nothing of the match is behind them.</summary>
    public bool IsFramed => !SeesWholeBoard && !IsWhole && !View.Sight.IsOver;

    private bool IsWhole => _shot.Type == ECameraType.kFixed;

    /// <summary>Where the camera looks while it follows a player. Null while it shows the whole board or follows nobody.</summary>
    private Vector2? PlayerPoint => IsWhole ? null : Following?.Motion.Position + AbovePlayer;

    /// <summary>Whether the player still aims the skill for which the camera shows more of the board.</summary>
    private bool IsAiming => Core.MyPlayer is { } me
        && (me.GetApplySkillId(me.PressedSkillId) == _shot.Skill || me.GetPrepareKivSkill(_shot.Skill) != null);

    private float Magnification => _zoom?.Value.X ?? 1;

    public void Follow(uint uid)
    {
        if (Following?.Player.UID == uid)
            return;
        (_flight, Following) = (null, View.Players.Find(uid));
        View.Focus = Following?.Player;
    }

    public void StopFollowing() => Following = null;

    /// <summary>Moves the camera to a point. It stops following the player and stays there until it gets another target.</summary>
    public void MoveTo(Vector2 point, float seconds, EJOVEasingType easing = EJOVEasingType.kLinear)
    {
        StopFollowing();
        _flight = new Move(new Vector3(_position, 0), new Vector3(point, 0), seconds, easing);
    }

    /// <summary>Stops the movement. The camera stays where it is now.</summary>
    public void StopMove() => _flight = null;

    /// <summary>Ends the shake and everything that skills have done to the camera. The camera stays where it is.</summary>
    public void ClearAllEvent()
    {
        _shake.Stop();
        ReturnToPlayer();
        _turn = null;
    }

    /// <summary>Moves the camera back to the player, from the whole board or from the view of a skill.</summary>
    public void ReturnToPlayer() => EndShot(ClearAllCameraTypeEventData.EClearReason.kDefault);

    /// <summary>Keeps the player beside the final table, so that it doesn't cover them.</summary>
    /// <param name="table">The width of a table at the right or the height of one at the bottom, in units of the canvas.</param>
    public void MakeRoomForVerdict(Vector2 table) =>
        _wantedTable = Vector2.Max(Vector2.Zero, table - new Vector2(CameraSize.SidePanels, CameraSize.HintRow));

    public void StopShake() => _shake.Stop();

    /// <summary>
    /// Zooms in. With a magnification of 2, everything looks twice as large. Skills and shakes don't move the camera until <see
    /// cref="StopZoom"/> is called.
    /// </summary>
    public void Zoom(float magnification, float seconds, EJOVEasingType easing = EJOVEasingType.kLinear) =>
        _zoom = new Move(new Vector3(Magnification), new Vector3(magnification), seconds, easing);

    public void StopZoom() => _zoom = null;

    public void Shake(float seconds, float power) => _shake.Start(seconds, power, Vector2.One);

    /// <summary>Moves the camera by a number of cells, and changes half the height of its view.</summary>
    public void Steer(Vector2 delta, float halfHeight = 0, float seconds = 0.001f, EJOVEasingType easing = EJOVEasingType.kLinear)
    {
        var (to, size) = _turn == null ? (_position, _halfHeight) : (new Vector2(_turn.To.X, _turn.To.Y), _turn.To.Z);
        Turn((delta == default ? to : _position) + delta, Math.Clamp(size + halfHeight, ClosestHalfHeight, WholeHalfHeight), seconds, easing);
    }

    /// <summary>Moves the camera to its target at once.</summary>
    public void Reset()
    {
        (_turn, _canvas) = (null, Canvas);
        _halfHeight = ShotHalfHeight;
        _position = Aim(_halfHeight);
        _frame = IsFramed ? 1 : 0;
        Place(Vector2.Zero);
    }

    /// <summary>
    /// Whether a point of the board is on the screen. A part of 1.125 also includes an eighth of the view beyond each edge; 0.9 only
    /// includes the inner part of the view.
    /// </summary>
    public bool ContainsPoint(Vector2 point, float part = 1)
    {
        var window = Window;
        var seen = (point - new Vector2(window.Left, window.Bottom)) / new Vector2(window.Width, window.Height);
        return seen.X >= 1 - part && seen.X <= part && seen.Y >= 1 - part && seen.Y <= part;
    }

    /// <summary>Returns how far a point is outside the view, in cells. It is 0 for a visible point.</summary>
    public float DistanceTo(Vector2 point)
    {
        var away = Vector2.Abs(point - Window.Center) - Window.Size / 2;
        return MathF.Max(0, MathF.Max(away.X, away.Y));
    }

    /// <summary>Returns the possible camera position that is nearest to this point.</summary>
    public Vector2 ConvCameraPaddingPosition(Vector2 point) => Within(point, _halfHeight);

    /// <summary>
    /// Returns how far a name at this x position must move to the side so that the frame doesn't cut it off. The name of a player who leaves
    /// the picture follows smoothly.
    /// </summary>
    public float ShiftInside(float x, float width)
    {
        var (half, window) = (width / 2 + Rim, Window);
        return MathF.Max(0, half - MathF.Abs(x - window.Left)) - MathF.Max(0, half - MathF.Abs(x - window.Right));
    }

    /// <summary>Whether the frame, the clock, the scores or the card with the goal would cover a player's name at this point.</summary>
    public bool IsUnderClock(Vector2 point)
    {
        var unit = Camera.Height / Canvas.Y;
        return IsFramed && point.Y > Window.Top - NameHeight
            || (IsBelowClock(point.X) || point.X < Camera.Area.Left + CameraSize.GoalWidth * unit)
            && point.Y > Camera.Area.Top - (CameraSize.ClockRow + CameraSize.ScoreGauges) * unit;
    }

    /// <summary>Returns the upper limit of the area that the frame, the clock and the scores leave free at this x position.</summary>
    public float FreeTopAt(float x) =>
        MathF.Min(Window.Top, Camera.Area.Top - (IsBelowClock(x) ? CameraSize.ClockRow * Camera.Height / Canvas.Y : 0));

    public override void Update(float delta)
    {
        if (_canvas != Canvas)
            Reset();
        _table += (_wantedTable - _table) * MathF.Min(1, delta * 8);
        _clearIn -= delta;
        if (_clearIn <= 0)
            ReturnToPlayer();
        _zoom?.Update(delta);
        var player = IsSteered ? null : PlayerPoint;
        if (_turn is { } turn && _zoom == null)
        {
            // The followed player may walk on while the camera moves, so the target is updated.
            turn.To = new Vector3(Within(player ?? new Vector2(turn.To.X, turn.To.Y), turn.To.Z), turn.To.Z);
            turn.Update(delta);
            (_position, _halfHeight) = (new Vector2(turn.Value.X, turn.Value.Y), turn.Value.Z);
            if (turn.IsOver)
                _turn = null;
        }
        else if (player is { } point)
            _position = Within(point, _halfHeight);
        if (_flight != null)
        {
            _flight.Update(delta);
            _position = Within(new Vector2(_flight.Value.X, _flight.Value.Y), _halfHeight);
        }
        // In real time, because the frame leaves while the last moment of a match is shown in slow motion.
        _frame = Math.Clamp(_frame + (IsFramed ? 1 : -1) * View.Host.Clock.UnscaledDelta / FrameSeconds, 0, 1);
        Place(_shake.Update(delta));
    }

    private bool IsBelowClock(float x) => MathF.Abs(x - Camera.Area.Center.X) < CameraSize.ClockRowWidth * Camera.Height / Canvas.Y / 2;

    private void Place(Vector2 shake)
    {
        Camera.Height = 2 * _halfHeight / Magnification;
        Camera.Transform.Position = new Vector3(_position + shake, -100);
    }

    private void Show(ECameraType type, int skill, float ratio)
    {
        if (type != ECameraType.kEnd && _zoom == null && Following != null)
            Turn(new Shot(type, skill, ratio));
    }

    /// <summary>Ends the view that a skill has set. If the skill itself has ended, its view stays for another moment.</summary>
    private void EndShot(ClearAllCameraTypeEventData.EClearReason reason)
    {
        if (reason != ClearAllCameraTypeEventData.EClearReason.kSkillEnd)
            Turn(new Shot(ECameraType.kScroll, 0, 1));
        else if (SkillTable.GetTableRow(_shot.Skill) != null && !IsAiming)
            (_clearIn, _shot) = (AfterSkillSeconds, _shot with { Skill = 0 });
    }

    private void Turn(Shot shot)
    {
        (_shot, _clearIn) = (shot, float.PositiveInfinity);
        var halfHeight = ShotHalfHeight;
        if (IsWhole || Following != null)
            Turn(Aim(halfHeight), halfHeight, TurnSeconds, EJOVEasingType.kSinusoidalInOut);
    }

    private void Turn(Vector2 to, float halfHeight, float seconds, EJOVEasingType easing) =>
        _turn = new Move(new Vector3(_position, _halfHeight), new Vector3(to, halfHeight), seconds, easing);

    private Vector2 Aim(float halfHeight) => Within(PlayerPoint ?? Board / 2, halfHeight);

    private void OnShake(CameraShakeEventData shake)
    {
        if (!View.IsRecent(shake) || _zoom != null)
            return;
        var (type, milliseconds, power) = shake.CameraShakeEventType switch
        {
            ECameraShakeEventType.kSkillCast when SkillCameraShakeTable.GetTableRow(shake.CameraShakeTableDataId) is { } row =>
                ((ECameraShakeType)row.ShakeType, row.DurationMs, row.Power),
            ECameraShakeEventType.kHitBySkill when SkillHitCameraShakeTable.GetTableRow(shake.CameraShakeTableDataId) is { } row =>
                ((ECameraShakeType)row.ShakeType, row.DurationMs, row.Power),
            ECameraShakeEventType.kSkillCast or ECameraShakeEventType.kHitBySkill => (ECameraShakeType.kNone, 0, 0),
            _ => (ECameraShakeType.kAllDirection, shake.CameraShakeEventType == ECameraShakeEventType.kTouch ? 175 : 200, 150),
        };
        _shake.Start(milliseconds * 0.001f, power * 0.001f, CameraShake.Ways(type, Following?.Player.Facing ?? EDirectionType.kNone));
    }

    private void ShakeFor(ITimeBaseEvent eventData, bool concernsMe, float seconds)
    {
        if (concernsMe && _zoom == null && View.IsRecent(eventData))
            _shake.Start(seconds, 0.15f, Vector2.One);
    }

    private float PlayHalfHeight => SeesWholeBoard ? WholeHalfHeight
        : CameraSize.HalfHeight(Camera.Aspect, 15, 9) * CameraSize.AroundWindow(Canvas) / GraphicConstant.Instance.ViewScaleScrollMap;
    private float WholeHalfHeight => CameraSize.WholeHalfHeight(Canvas, new Vector2(MathF.Max(Board.X, 15), MathF.Max(Board.Y, 9)));
    private float ShotHalfHeight => IsWhole || SeesWholeBoard ? WholeHalfHeight : PlayHalfHeight * _shot.Ratio;

    private Vector2 Within(Vector2 point, float halfHeight) =>
        CameraSize.Within(point, Board, Canvas, halfHeight / Magnification, IsFramed ? Shore : 0, _table);

    /// <param name="Ratio">How many times larger than usual the visible area is.</param>
    private readonly record struct Shot(ECameraType Type, int Skill, float Ratio);

    private sealed class Move(Vector3 from, Vector3 to, float seconds, EJOVEasingType easing)
    {
        private float _age;

        public Vector3 To { get; set; } = to;
        public bool IsOver => _age >= seconds;
        public Vector3 Value => IsOver ? To : from + (To - from) * JOVEasing.Filter01(easing, _age / seconds);

        public void Update(float delta) => _age += delta;
    }
}
