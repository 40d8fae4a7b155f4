using System.Numerics;
using Kiv.Engine.Drawing;
using Kiv.Simulation.Events;
using Kiv.Tables.Skills;

namespace Kiv.Client.Match;

/// <summary>
/// Moves the camera of a match to what the user should see: the whole board, a player and as much around them as the player's skill needs, or
/// a point that a caller chooses.
/// </summary>
public sealed class MatchCamera : MatchPart
{
    private const float GlideSeconds = 0.5f;

    /// <summary>How long the view of a skill stays after the skill has ended.</summary>
    private const float AfterSkillSeconds = 2;

    /// <summary>
    /// How much of the coast is visible inside the frame, so that it cuts off no figure at the edge of the board, also if two stand there side
    /// by side.
    /// </summary>
    private const float Shore = 0.65f;

    private const float ClosestHalfHeight = 2.5f;

    private const float FrameSeconds = 0.4f;

    /// <summary>The camera looks at a point slightly above the player's feet.</summary>
    private static readonly Vector2 AbovePlayer = new(0, 0.8f);

    private readonly CameraShake _shake;
    private Shot _shot;

    /// <summary>The time until the camera returns from the view of a skill that has ended.</summary>
    private float _returnsIn = float.PositiveInfinity;

    /// <summary>The way to another place and another size of the view. If the camera follows a player, the way ends at the player.</summary>
    private Move? _glide;

    /// <summary>The way to the point of <see cref="MoveTo"/>. The camera stays there afterwards.</summary>
    private Move? _flight;

    /// <summary>The change of the magnification, which lasts until <see cref="StopZoom"/>.</summary>
    private Move? _zoom;

    /// <summary>Half the height of the view, in cells, without the magnification.</summary>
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
        _shake = new CameraShake(view);
        _shot = new Shot(view.Options.StartsWithWholeBoard ? ECameraType.kFixed : ECameraType.kScroll, 0, 1);
        Listen<ChangeCameraTypeEventData>(ShowSkill);
        Listen<ClearAllCameraTypeEventData>(clear => EndShot(clear.ClearReason));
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
            var (area, unit) = (Camera.Area, _frame * CanvasUnit);
            var side = CameraSize.SidePanels * unit;
            return new Rect(area.Left + side, area.Bottom + CameraSize.HintRow * unit,
                area.Width - 2 * side, area.Height - (CameraSize.HintRow + CameraSize.FrameTop) * unit);
        }
    }

    /// <summary>How many cells one unit of the interface's canvas covers.</summary>
    public float CanvasUnit => Camera.Height / Canvas.Y;

    /// <summary>Whether the panels at the edges of the screen lie on the frame, so that nothing of the match is behind them.</summary>
    public bool IsFramed => !SeesWholeBoard && !IsWhole && !View.Sight.IsOver;

    /// <summary>True from <see cref="Zoom"/> until <see cref="StopZoom"/>. Meanwhile, skills and shakes don't move the camera.</summary>
    public bool IsZooming => _zoom != null;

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

    /// <summary>Ends the shake and everything that skills have done to the camera. It doesn't glide back.</summary>
    public void ClearAllEvent()
    {
        _shake.Stop();
        ReturnToPlayer();
        _glide = null;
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
        var (to, size) = _glide == null ? (_position, _halfHeight) : (_glide.To.AsVector2(), _glide.To.Z);
        // If only the height changes, the camera still arrives where it was going.
        GlideTo(delta == default ? to : _position + delta, Math.Clamp(size + halfHeight, ClosestHalfHeight, WholeHalfHeight), seconds, easing);
    }

    /// <summary>Moves the camera to its target at once.</summary>
    public void Reset()
    {
        (_glide, _canvas) = (null, Canvas);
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

    public override void Update(float delta)
    {
        if (_canvas != Canvas)
            Reset();
        _table += (_wantedTable - _table) * MathF.Min(1, delta * 8);
        _returnsIn -= delta;
        if (_returnsIn <= 0)
            ReturnToPlayer();
        _zoom?.Update(delta);
        MoveOn(delta);
        // In real time, because the frame leaves while the last moment of a match is shown in slow motion.
        _frame = Math.Clamp(_frame + (IsFramed ? 1 : -1) * View.Host.Clock.UnscaledDelta / FrameSeconds, 0, 1);
        _shake.Update(delta);
        Place(_shake.Offset);
    }

    public override void Dispose()
    {
        base.Dispose();
        _shake.Dispose();
    }

    /// <summary>Finds the place and the size of the view for this frame.</summary>
    private void MoveOn(float delta)
    {
        var player = IsSteered ? null : PlayerPoint;
        // A glide waits until the magnification ends.
        var glide = _zoom == null ? _glide : null;
        if (glide != null)
        {
            // The followed player may walk on while the camera moves, so the target is updated.
            var size = glide.To.Z;
            glide.To = new Vector3(Within(player ?? glide.To.AsVector2(), size), size);
            glide.Update(delta);
            _halfHeight = glide.Value.Z;
            if (glide.IsOver)
                _glide = null;
        }
        _flight?.Update(delta);
        // The first of these that there is moves the camera. Without any, it stays where it is.
        _position = _flight != null ? Within(_flight.Value.AsVector2(), _halfHeight)
            : glide != null ? glide.Value.AsVector2()
            : player is { } point ? Within(point, _halfHeight)
            : _position;
    }

    private void Place(Vector2 shake)
    {
        Camera.Height = 2 * _halfHeight / Magnification;
        Camera.Transform.Position = new Vector3(_position + shake, -100);
    }

    private void ShowSkill(ChangeCameraTypeEventData change)
    {
        if (change.CameraType != ECameraType.kEnd && _zoom == null && Following != null)
            Show(new Shot(change.CameraType, change.PressedSkillId, change.ScrollCameraZoomRatio));
    }

    /// <summary>Ends the view that a skill has set. If the skill itself has ended, its view stays for another moment.</summary>
    private void EndShot(ClearAllCameraTypeEventData.EClearReason reason)
    {
        if (reason != ClearAllCameraTypeEventData.EClearReason.kSkillEnd)
            Show(new Shot(ECameraType.kScroll, 0, 1));
        else if (SkillTable.GetTableRow(_shot.Skill) != null && !IsAiming)
            (_returnsIn, _shot) = (AfterSkillSeconds, _shot with { Skill = 0 });
    }

    private void Show(Shot shot)
    {
        (_shot, _returnsIn) = (shot, float.PositiveInfinity);
        var halfHeight = ShotHalfHeight;
        if (IsWhole || Following != null)
            GlideTo(Aim(halfHeight), halfHeight, GlideSeconds, EJOVEasingType.kSinusoidalInOut);
    }

    private void GlideTo(Vector2 to, float halfHeight, float seconds, EJOVEasingType easing) =>
        _glide = new Move(new Vector3(_position, _halfHeight), new Vector3(to, halfHeight), seconds, easing);

    private Vector2 Aim(float halfHeight) => Within(PlayerPoint ?? Board / 2, halfHeight);

    private float PlayHalfHeight => SeesWholeBoard ? WholeHalfHeight
        : CameraSize.HalfHeight(Camera.Aspect, 15, 9) * CameraSize.AroundWindow(Canvas) / GraphicConstant.Instance.ViewScaleScrollMap;
    private float WholeHalfHeight => CameraSize.WholeHalfHeight(Canvas, new Vector2(MathF.Max(Board.X, 15), MathF.Max(Board.Y, 9)));
    private float ShotHalfHeight => IsWhole || SeesWholeBoard ? WholeHalfHeight : PlayHalfHeight * _shot.Ratio;

    private Vector2 Within(Vector2 point, float halfHeight) =>
        CameraSize.Within(point, Board, Canvas, halfHeight / Magnification, IsFramed ? Shore : 0, _table);

    /// <param name="Ratio">How many times larger than usual the visible area is.</param>
    private readonly record struct Shot(ECameraType Type, int Skill, float Ratio);

    /// <summary>
    /// A change that takes some time. X and Y are a place, and Z is half the height of the view. For a magnification, all three are the same.
    /// </summary>
    private sealed class Move(Vector3 from, Vector3 to, float seconds, EJOVEasingType easing)
    {
        private float _age;

        public Vector3 To { get; set; } = to;
        public bool IsOver => _age >= seconds;
        public Vector3 Value => IsOver ? To : from + (To - from) * JOVEasing.Filter01(easing, _age / seconds);

        public void Update(float delta) => _age += delta;
    }
}
