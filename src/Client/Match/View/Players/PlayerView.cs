using System.Numerics;
using Kiv.Engine.Drawing;
using Kiv.Simulation.Board;
using Kiv.Simulation.Movement;
using Kiv.Simulation.Players;
using Kiv.Tables.Characters;
using Kiv.Tables.Match;

namespace Kiv.Client.Match;

/// <summary>One player on the board: figure, bubble when trapped, dust, name.</summary>
public sealed class PlayerView
{
    /// <summary>In its bubble a figure is smaller.</summary>
    public const float TrappedScale = 0.8f;

    /// <summary>The feet stand this far below the player's position; in a bubble it floats higher.</summary>
    public static readonly Vector2 Feet = new(0, -0.38f);
    public static readonly Vector2 TrappedFeet = new(0, -0.2f);

    /// <summary>A popped player lies where it was popped, and fades at the end.</summary>
    private const float GoneSeconds = 2;
    private const float FadeSeconds = 0.4f;
    private const float LeaveVehicleSeconds = 0.3f;
    private const float CloudHeight = 0.18f;
    private const int InBush = 50;

    private static readonly Color OwnCell = Color.White.WithAlpha(0.6f);

    private readonly MatchView _view;
    private readonly PlayerSprites _sprites;
    private readonly InBubbleEffectHandler _trap;

    /// <summary>At the feet, and active while the player is seen: effects follow it.</summary>
    private readonly SceneObject _anchor;
    private Player.PlayerState? _state;
    private Vehicle _riding = Vehicle.Empty;
    private StCellCoord _cell;
    private float _deadFor;
    private bool _isRescued;
    /// <summary>What a buff holds it in: a stun shows at once, whatever the player was about to do.</summary>
    private EPlayerAnimState _buffPose;

    public PlayerView(MatchView view, Player player, PlayerSprites sprites)
    {
        _view = view;
        Player = player;
        _sprites = sprites;
        _cell = player.TargetCoord;
        _anchor = new SceneObject($"Effects of {player.UID}", view.Root) { Transform = { Position = new Vector3(player.Position + Feet, 0) } };
        Motion = new PlayerMotion(player);
        Figure = new PlayerFigure(view, player, view.FindSlot(player.UID)?.CharacterMesh);
        Glow = new PlayerGlow(player);
        Buffs = new PlayerBuffs(view, this);
        Sign = new PlayerSign(view, this, sprites);
        _trap = new InBubbleEffectHandler(view.Mode?.NeedFillBubbleUp == true);
        IsHidden = view.Options.StartsHidden;
    }

    public enum ETransparentState { kOpaque, kInBushVisible, kInBushHidden, kDead }

    /// <summary>It has come onto the board with a show, at the start or on its return.</summary>
    public event Action? Spawned;

    public Player Player { get; }
    public PlayerMotion Motion { get; }
    public PlayerFigure Figure { get; }
    public PlayerGlow Glow { get; }
    public PlayerBuffs Buffs { get; }
    public PlayerSign Sign { get; }
    public InBubbleEffectHandler Trap => _trap;
    public GrowingScale Growth { get; } = new();

    private float CrownHeight => Player.RezozeroState >= 0 ? 0.25f : 0;

    /// <summary>The juggernaut towers over the others, less with every hit point it loses.</summary>
    private float Stature => Growth.Value * (Player.RezozeroState is >= 0 and var state ? 1.2f + 0.12f * state : 1);

    /// <summary>Owns what the player's skills have put on the board; the view itself owns the effects that follow the player.</summary>
    public object BoardEffects { get; } = new();

    /// <summary>Nobody in a bush sees others who are in another, and nobody sees the popped.</summary>
    public bool IsVisible { get; private set; } = true;

    /// <summary>It is seen to run, raising dust.</summary>
    public bool IsRunning { get; private set; }

    public ETransparentState CurrentTransparentState { get; private set; }

    /// <summary>How solid it is drawn, from 0 to 1.</summary>
    public float Alpha { get; private set; } = 1;

    /// <summary>Kept out of the picture by the code that runs the match.</summary>
    public bool IsHidden { get; set; }

    /// <summary>A skill makes the player vanish.</summary>
    public bool IsGone { get; set; }

    /// <summary>Lessons may hide how long a trap lasts.</summary>
    public bool EnableTimeFxForInBubble { get; set; } = true;

    /// <summary>Held in place of standing and walking, for results and shows.</summary>
    public EPlayerAnimState? Pose { get; set; }

    /// <summary>In place of what the match decides, which picks out rivals.</summary>
    public Color? Outline { get; set; }

    /// <summary>What the player pretends to be, in place of its figure.</summary>
    public Sprite? Disguise { get; set; }

    /// <summary>Over the head, where signs and bubbles of speech begin.</summary>
    public Vector2 Head => Place + new Vector2(0, Rise + (PlayerSign.NameY + (IsTrapped ? 0 : Figure.ExtraHeight + CrownHeight)) * MathF.Max(1, Stature));

    public bool IsTrapped => _state is Player.PlayerInBalloonState;
    public bool IsDead => _state is Player.PlayerDeadState;

    /// <summary>Cells to the right by which it makes room for others at the same place.</summary>
    internal float Aside { get; set; }

    private Vector2 Place => Motion.Position + new Vector2(Aside, 0);
    private float Rise => Motion.Height + (Figure.IsOnCloud ? CloudHeight + 0.04f * MathF.Sin(_view.Time * 4) : 0);
    private bool IsRival => _view.IsRival(Player);
    private bool Walks => (Player.Toward != EDirectionType.kNone && Player.CanMove) || Motion.IsCatchingUp;

    /// <summary>The user's own player stands in front of others at the same place.</summary>
    private float Z => Depth.Walker(Motion.Position.Y) - (Player.IsMe ? 0.04f : 0);

    /// <summary>In per cent. A ghost's friends see a little of it, and a player who is seen in a bush is half transparent.</summary>
    private int Transparency => Player.TryGetTransparencyData(out var toTeam, out var toRivals) && IsRival && !_view.Core.IsObserverMode ? toRivals
        : CurrentTransparentState == ETransparentState.kInBushVisible ? InBush : toTeam;

    public void Show(bool withEffect)
    {
        IsHidden = false;
        if (withEffect)
            Spawn();
    }

    public void Dispose()
    {
        _view.Effects.StopAll(this);
        _view.Effects.StopAll(BoardEffects);
        _anchor.Destroy();
        Figure.Root.Destroy();
    }

    public void Update(float delta)
    {
        if (Player.State is { } state && state != _state)
            Enter(state);
        if (Player.Riding != _riding)
            Ride(Player.Riding);
        Figure.IsOnCloud = Player.HasRainCloudBuff;
        Motion.Update(delta);
        Growth.Update(delta);
        _deadFor = IsDead ? _deadFor + delta : 0;
        if (Motion.IsHeld && _deadFor >= GoneSeconds)
            Motion.Snap();
        _trap.Update(delta);
        NoticeCell();
        UpdateSight();
        UpdateFigure(delta);
        Buffs.Update(delta);
        Sign.Update(delta);
        IsRunning = IsVisible && !IsTrapped && !IsDead && Walks && !Player.HasGhostCapeBuff;
        Keep(EEffect.Footdust, IsRunning && !Player.IsSaveBonusActive);
        Keep(EEffect.SaveBonusDust, IsRunning && Player.IsSaveBonusActive);
        Keep(EEffect.RespawnBarrier, IsVisible && !IsDead && Disguise == null && Player.IsSpawnBarrierActive);
    }

    public void Draw(in Painter painter)
    {
        if (!IsVisible)
            return;
        var (at, z) = (Place, Z);
        if (Disguise != null)
            painter.Put(Disguise, _cell.Center, z);
        else if (Figure.IsBubble)
            painter.Put(_sprites.Balls[_view.ColorOf(Player)], at + new Vector2(0, 0.1f * MathF.Abs(MathF.Sin(_view.Time * 8))), z, scale: 1.2f, alpha: Alpha);
        else if (Figure.IsOnCloud)
            painter.Put(_sprites.Cloud, at + Feet + new Vector2(0, Rise), z, order: 4, alpha: Alpha);
        _trap.Draw(painter, at, z, showsTime: !IsRival, scale: MathF.Max(1, Stature));
        if (IsDead)
        {
            Sign.DrawEmoji(painter, Alpha);
            return;
        }
        if (Player == _view.Watcher && !IsTrapped)
            DrawOwnMarks(painter, at + Feet, z);
        Buffs.Draw(painter, at, z);
        Sign.Draw(painter);
    }

    /// <summary>The bubble will open; a friend's help shows.</summary>
    public void NoticeEscape(Player? saviour) => _isRescued = saviour != null;

    /// <summary>Those below 1000 follow the player; the others stay on its cell, turned the way it looks.</summary>
    public ActivatedParticle? PlayEffect(EEffect effect) => effect.IsOfBoard()
        ? _view.Effects.Play(effect, new Vector3(Player.TargetCoord.Center, Depth.Air), BoardEffects, turn: Player.Facing.TurnFromUp())
        : _view.Effects.PlayOn(effect, _anchor, this, Figure.Character);

    public void StopEffect(EEffect effect) => _view.Effects.Stop(effect, OwnerOf(effect));

    /// <summary>Plays an endless effect as long as it is wanted.</summary>
    public void Keep(EEffect effect, bool wanted)
    {
        if (wanted == _view.Effects.IsPlaying(effect, OwnerOf(effect)))
            return;
        if (wanted)
            PlayEffect(effect)?.Custom?.CustomizeFromMaintainBuffEffect(this);
        else
            StopEffect(effect);
    }

    private object OwnerOf(EEffect effect) => effect.IsOfBoard() ? BoardEffects : this;

    /// <summary>The cell on which a bubble would lie, a ring, and while it walks an arrow.</summary>
    private void DrawOwnMarks(in Painter painter, Vector2 feet, float z)
    {
        painter.Frame(Rect.Around(_cell.Center, new Vector2(0.94f)), 0.05f, OwnCell, Depth.Marks, 8);
        painter.Put(_sprites.Ring, feet, z + 0.7f);
        if (Player.Toward == EDirectionType.kNone || !Player.CanHandleControl)
            return;
        var way = Player.FacingAngle.ToVector2();
        painter.Put(_sprites.Way, feet + way * new Vector2(0.62f, 0.36f), z + 0.7f, order: 1, scale: 0.6f, turn: -Player.FacingAngle.ToAngle());
    }

    private void UpdateSight()
    {
        CurrentTransparentState = IsHidden || _deadFor >= GoneSeconds ? ETransparentState.kDead
            : IsDead || !_view.Sight.IsBush(_cell) ? ETransparentState.kOpaque
            : Player.IsMe || _view.Sight.SeesInto(_cell) ? ETransparentState.kInBushVisible : ETransparentState.kInBushHidden;
        Alpha = (1 - Transparency / 100f) * Math.Clamp((GoneSeconds - _deadFor) / FadeSeconds, 0, 1);
        IsVisible = CurrentTransparentState <= ETransparentState.kInBushVisible && !IsGone && Alpha > 0 && (Player.IsMe || !_view.Roofs.Covers(_cell));
        _anchor.ActiveSelf = IsVisible;
    }

    private void UpdateFigure(float delta)
    {
        Figure.Root.ActiveSelf = IsVisible && Disguise == null && !Figure.IsBubble;
        Figure.Scale = Stature * (IsTrapped ? TrappedScale : 1);
        Figure.Paint(Alpha, Glow.Update(delta), Outline ?? _view.OutlineOf(Player), hasShadow: !Player.HasGhostCapeBuff && !IsTrapped);
        var feet = new Vector3(Place + (IsTrapped ? TrappedFeet : Feet) + new Vector2(0, Rise + _trap.Bob), Z);
        Figure.Update(delta, feet, IsDead || IsTrapped && !Player.HasScubaBuff ? StFacingAngle.Down : Motion.Facing, Rise);
        (_anchor.Transform.Position, _anchor.Transform.Scale) = (feet, new Vector3(Stature));
        var pose = Player.GetDefaultAnimStateFromAbnormality();
        if (pose != _buffPose && pose != EPlayerAnimState.kNone)
            Figure.Interrupt();
        _buffPose = pose;
        if (!IsDead && !Figure.IsBusy)
            Figure.Play(Matching());
    }

    private void Enter(Player.PlayerState state)
    {
        var before = _state;
        _state = state;
        _trap.StopEffect();
        if (Motion.IsHeld && !IsDead)
            Motion.Snap();
        if (before is Player.PlayerWarpReadyState)
            StopEffect(EEffect.WarpReady);
        switch (state)
        {
            // Popped before this picture began: nobody is to see it now, where the player will come back.
            case Player.PlayerDeadState when before == null:
                _deadFor = GoneSeconds;
                break;
            case Player.PlayerDeadState:
                Motion.Hold();
                StopEffect(EEffect.ArrowToCharacter);
                PlayEffect(EEffect.OutBubble);
                Figure.Play(EPlayerAnimState.kDeath);
                break;
            case Player.PlayerInBalloonState:
                Motion.Snap();
                Figure.Interrupt();
                _trap.StartEffect(ShareLeftInTrap, Player.HasInfectionBuff ? GraphicConstant.Instance.ZombieInBubbleColor : null);
                break;
            case Player.PlayerOutBalloonState:
                PlayEffect(EEffect.OutBubble);
                Figure.Play(EPlayerAnimState.kEscape, untilEnd: true);
                if (_isRescued)
                    PlayEffect(EEffect.Rescue);
                break;
            case Player.PlayerWarpReadyState:
                Figure.Play(EPlayerAnimState.kPortal, untilEnd: true);
                PlayEffect(EEffect.WarpReady);
                break;
            case Player.PlayerWarpShowState:
                Motion.Snap();
                break;
            case Player.PlayerSpawnState when before != null:
            case Player.PlayerRespawnState:
                Motion.Snap();
                Spawn();
                break;
            case Player.PlayerOutVehicleState:
                Motion.GlideToPlayer(LeaveVehicleSeconds, 0.4f);
                Figure.Play(EPlayerAnimState.kOutVehicle, untilEnd: true);
                break;
        }
    }

    private void Spawn()
    {
        PlayEffect(EEffect.Spawn);
        Figure.Play(EPlayerAnimState.kSpawn, untilEnd: true);
        Spawned?.Invoke();
    }

    private float? ShareLeftInTrap() => EnableTimeFxForInBubble && Player.CapturedTimeInfo is { TotalDurationInMs: > 0 } captured
        ? (float)captured.GetTimeLeftInMs(_view.Core.CurrentTimestamp) / captured.TotalDurationInMs : null;

    private void Ride(Vehicle vehicle)
    {
        var left = _riding;
        _riding = vehicle;
        Figure.Ride(vehicle is EmptyVehicle ? 0 : vehicle.TableID);
        var row = VehicleTable.GetTableRow(vehicle is EmptyVehicle ? left.TableID : vehicle.TableID);
        if (row == null)
            return;
        _view.PlaySound(vehicle is EmptyVehicle ? row.DisappearSound : row.AppearSound, Player.Position);
        if (vehicle is EmptyVehicle)
            return;
        Figure.Play((EPlayerAnimState)row.AnimState, untilEnd: true);
        PlayEffect((EEffect)row.SpawnParticle);
    }

    private EPlayerAnimState Matching()
    {
        if (IsTrapped)
            return Player.HasScubaBuff ? EPlayerAnimState.kScuba : EPlayerAnimState.kLock;
        if ((Pose ?? Player.GetDefaultAnimStateFromAbnormality()) is not EPlayerAnimState.kNone and var forced)
            return forced;
        if (!Walks && _view.Charges.PoseOf(this) is not EPlayerAnimState.kNone and var charging)
            return charging;
        if (!Walks)
            return Player.IsFartSlow ? EPlayerAnimState.kSlowStand : EPlayerAnimState.kStand;
        return Player.HasThroughBubble && !Player.HasRainCloudBuff ? EPlayerAnimState.kSkywalk
            : Player.IsFartSlow ? EPlayerAnimState.kSlowWalk : EPlayerAnimState.kWalk;
    }

    private void NoticeCell()
    {
        var cell = new StCellCoord(Motion.Position);
        if (cell == _cell)
            return;
        if (!IsDead)
        {
            _view.Objects.Rustle(_cell);
            if (_view.Objects.Rustle(cell))
                _view.PlaySound("bush_in", cell.Center);
        }
        _cell = cell;
    }
}
