using System.Numerics;
using Kiv.Engine.Drawing;
using Kiv.Simulation.Board;
using Kiv.Simulation.Movement;
using Kiv.Simulation.Players;
using Kiv.Tables.Characters;
using Kiv.Tables.Match;
using Kiv.Tables.Skills;

namespace Kiv.Client.Match;

/// <summary>One player on the board with the character, the bubble of a trapped player, the dust and the name.</summary>
public sealed class PlayerView
{
    /// <summary>The size of a character while it is trapped in a bubble.</summary>
    public const float TrappedScale = 0.8f;

    /// <summary>The position of the feet relative to the player's position. A character in a bubble floats higher.</summary>
    public static readonly Vector2 Feet = new(0, -0.38f);
    public static readonly Vector2 TrappedFeet = new(0, -0.2f);

    /// <summary>In seconds. A popped player stays where they were popped for this time.</summary>
    private const float GoneSeconds = 2;
    private const float LeaveVehicleSeconds = 0.3f;
    private const float CloudHeight = 0.18f;
    private const int InBush = 50;

    private static readonly Color OwnOutline = Color.Parse("#FFD23F");
    private static readonly Color OwnCell = OwnOutline.WithAlpha(0.45f);

    private readonly MatchView _view;
    private readonly PlayerSprites _sprites;

    /// <summary>An object at the player's feet that is active while the player is visible. Effects follow this object.</summary>
    private readonly SceneObject _anchor;
    private Player.PlayerState? _state;
    private Vehicle _riding = Vehicle.Empty;
    private StCellCoord _cell;
    private float _deadFor;
    private float _vehicleAlpha;
    private bool _isVehicleVisible, _walked;
    private float _overhead;

    /// <summary>The animation that a buff forces on the player. A stun, for example, replaces all other animations at once.</summary>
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
        Trap = new InBubbleEffectHandler(view.Core.CurrentGameMode.CheckNeedFillBubbleUp());
        IsHidden = view.Options.StartsHidden;
    }

    /// <summary>Raised when the player appears on the board with an effect, at the start of the match or after a pop.</summary>
    public event Action? Spawned;

    public Player Player { get; }
    public PlayerMotion Motion { get; }
    public PlayerFigure Figure { get; }
    public PlayerGlow Glow { get; }
    public PlayerBuffs Buffs { get; }
    public PlayerSign Sign { get; }
    public InBubbleEffectHandler Trap { get; }
    public GrowingScale Growth { get; } = new();

    private float CrownHeight => Player.RezozeroState >= 0 ? 0.25f : 0;

    /// <summary>The juggernaut is larger than other players. It shrinks with each hit point that it loses.</summary>
    private float Stature => Growth.Value * (Player.RezozeroState is >= 0 and var state ? 1.2f + 0.12f * state : 1);

    /// <summary>
    /// The owner of the effects that the player's skills have left on the board. Effects that follow the player have this view as their
    /// owner.
    /// </summary>
    public object BoardEffects { get; } = new();

    /// <summary>
    /// Whether the player is drawn. Popped players disappear after a while, and bushes, roofs and some skills can hide a player.
    /// </summary>
    public bool IsVisible { get; private set; } = true;

    /// <summary>True while the player visibly runs and raises dust.</summary>
    public bool IsRunning { get; private set; }

    public ETransparentState CurrentTransparentState { get; private set; }

    /// <summary>The opacity of the player, from 0 to 1.</summary>
    public float Alpha { get; private set; } = 1;

    /// <summary>True if the code that runs the match hides the player.</summary>
    public bool IsHidden { get; set; }

    /// <summary>True while a skill makes the player invisible.</summary>
    public bool IsGone { get; set; }

    /// <summary>Whether the player has left the board by an exit. They are happy then, and not popped.</summary>
    public bool HasGotAway { get; set; }

    /// <summary>Whether the bubble shows how long the player stays trapped. Some lessons hide this.</summary>
    public bool EnableTimeFxForInBubble { get; set; } = true;

    /// <summary>An animation that replaces standing and walking. Results and start sequences use it.</summary>
    public EPlayerAnimState? Pose { get; set; }

    /// <summary>A colour for the outline that replaces the usual one, which marks rivals.</summary>
    public Color? Outline { get; set; }

    /// <summary>The picture of the thing as which the player is disguised. It replaces the character.</summary>
    public Sprite? Disguise { get; set; }

    /// <summary>The point above the player's head where the name and speech bubbles begin.</summary>
    public Vector2 Head => Place + new Vector2(0, Rise + _overhead);

    /// <summary>True for the player whom the user steers or watches, and for those of all other people at this screen.</summary>
    public bool IsWatched => Player == _view.Watcher || _view.Options.People.Contains(Player.UID);

    public bool IsTrapped => _state is Player.PlayerInBalloonState;
    public bool IsDead => _state is Player.PlayerDeadState;

    /// <summary>Whether the player has been popped so long ago that they are no longer drawn.</summary>
    public bool HasVanished => _deadFor >= GoneSeconds;

    /// <summary>How far the player is drawn to the right, in cells, to make room for others at the same place.</summary>
    internal float Aside { get; set; }

    /// <summary>Where the player is drawn.</summary>
    internal Vector2 Place => Motion.Position + new Vector2(Aside, 0);

    private float Overhead => (PlayerSign.NameY + (IsTrapped ? 0 : Figure.ExtraHeight + CrownHeight)) * MathF.Max(1, Stature);
    private float Rise => Motion.Height + (Figure.IsOnCloud ? CloudHeight + 0.04f * MathF.Sin(_view.Time * 4) : 0);
    private bool IsRival => _view.IsRival(Player);
    private bool Walks =>
        Player is { CanMove: true, State.CanProcessMove: true } && Player.Toward != EDirectionType.kNone || Motion.IsCatchingUp;

    /// <summary>The depth at which the player is drawn. The user's own player is in front of others who stand at the same height.</summary>
    private float Z => Depth.Walker(Motion.Position.Y) - (Player.IsMe ? 0.001f : 0);

    /// <summary>
    /// The transparency in percent. Friends still see a little of an invisible player. A player in a bush is half transparent for those who
    /// can see into the bush.
    /// </summary>
    private int Transparency =>
        Player.TryGetTransparencyData(out var toTeam, out var toRivals) && IsRival && _view.Seeker != null && !_view.Core.IsObserverMode ? toRivals
        : CurrentTransparentState == ETransparentState.kInBushVisible ? InBush : toTeam;

    /// <summary>Whether the user sees this player's bubble at a place of the board. The bubble is larger than the player's cell.</summary>
    public bool HasBubbleAt(Vector2 place) => IsTrapped && IsVisible && Trap.Covers(place - Place - new Vector2(0, Rise), MathF.Max(1, Stature));

    public void Show(bool withEffect)
    {
        IsHidden = false;
        if (!withEffect)
            return;
        Spawn();
        if (Player.IsMe)
            PlayEffect(EEffect.Spawn);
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
        {
            Enter(state);
            // A state that holds the player in place doesn't end the animation that it has just begun.
            if (!state.CanProcessMove)
                _walked = Walks;
        }
        if (Player.Riding != _riding)
            Ride(Player.Riding);
        Figure.IsOnCloud = Player.HasRainCloudBuff;
        Motion.Update(delta);
        Growth.Update(delta);
        _deadFor = IsDead ? _deadFor + delta : 0;
        if (Motion.IsHeld && HasVanished)
            Motion.Snap();
        Trap.Update(delta);
        NoticeCell();
        UpdateSight();
        UpdateFigure(delta);
        // The name follows a change of the player's height smoothly.
        _overhead += (Overhead - _overhead) * (_overhead == 0 ? 1 : MathF.Min(1, 3 * delta));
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
        var (at, z, rise) = (Place, Z, new Vector2(0, Rise));
        if (IsWatched)
            painter.Fill(Rect.Around(_cell.Center, Vector2.One), OwnCell, Depth.Marks, -1);
        if (_view.IsPlayedHere(Player))
            DrawOwnMarks(painter, at + Feet, z);
        if (Disguise != null)
            painter.Put(Disguise, Place, z);
        else if (Figure.IsBubble)
            painter.Put(_sprites.Balls[_view.ColorOf(Player)], at + rise + new Vector2(0, 0.1f * MathF.Abs(MathF.Sin(_view.Time * 8))), z,
                scale: 1.2f, alpha: Alpha);
        else if (Figure.IsOnCloud)
            painter.Put(_sprites.Cloud, at + Feet + rise, z, order: 4, alpha: Alpha);
        Trap.Draw(painter, at, z, scale: MathF.Max(1, Stature), Rise);
        if (IsDead)
        {
            Sign.DrawEmoji(painter, Alpha);
            return;
        }
        Buffs.Draw(painter, at + rise, z);
        Sign.Draw(painter);
    }

    /// <summary>
    /// Plays an effect. Effects below 1000 follow the player. The others stay on the player's cell and point in the direction in which the
    /// player looks.
    /// </summary>
    public ActivatedParticle? PlayEffect(EEffect effect) => effect.IsOfBoard()
        ? _view.Effects.Play(effect, new Vector3(Player.TargetCoord.Center, Depth.Air), BoardEffects, turn: Player.Facing.TurnFromUp())
        : _view.Effects.PlayOn(effect, _anchor, this, Figure.Character);

    public void StopEffect(EEffect effect) => _view.Effects.Stop(effect, OwnerOf(effect));

    /// <summary>Starts or stops an endless effect.</summary>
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

    /// <summary>Draws a ring around the player's feet and, while the player walks, an arrow.</summary>
    private void DrawOwnMarks(in Painter painter, Vector2 feet, float z)
    {
        painter.Put(_sprites.Ring, feet, z + 0.7f, scale: 1.2f);
        if (Player.Toward == EDirectionType.kNone || !Player.CanHandleControl)
            return;
        var way = Player.FacingAngle.ToVector2();
        painter.Put(_sprites.Way, feet + way * (MathF.Abs(way.X) + 1.5f) * 0.3f, z + 0.7f, order: 1, scale: 0.6f, turn: -Player.FacingAngle.ToAngle());
    }

    private void UpdateSight()
    {
        CurrentTransparentState = IsHidden || HasVanished ? ETransparentState.kDead
            : IsDead || !_view.Sight.IsBush(_cell) ? ETransparentState.kOpaque
            : Player.IsMe || _view.Sight.SeesInto(_cell) ? ETransparentState.kInBushVisible : ETransparentState.kInBushHidden;
        Alpha = 1 - Transparency / 100f;
        // Capes hide only the rider.
        _vehicleAlpha = CurrentTransparentState == ETransparentState.kInBushVisible ? 1 - InBush / 100f : 1;
        var isUncovered = CurrentTransparentState <= ETransparentState.kInBushVisible && !IsGone && (Player.IsMe || !_view.Roofs.Covers(_cell));
        IsVisible = isUncovered && Alpha > 0;
        _isVehicleVisible = isUncovered && Figure.Vehicle != null;
        _anchor.ActiveSelf = IsVisible;
    }

    private void UpdateFigure(float delta)
    {
        Figure.Root.ActiveSelf = (IsVisible || _isVehicleVisible) && Disguise == null && !Figure.IsBubble;
        Figure.Scale = Stature * (IsTrapped ? TrappedScale : 1);
        var outline = Outline ?? (Player.IsMe ? OwnOutline : _view.OutlineOf(Player));
        var glow = Glow.Update(delta);
        Figure.Paint(Alpha, _vehicleAlpha, glow, Glow.Emphasis, outline, hasShadow: !Player.HasGhostCapeBuff && !IsTrapped);
        var feet = new Vector3(Place + (IsTrapped ? TrappedFeet : Feet) + new Vector2(0, Rise + Trap.Bob), Z);
        Figure.Update(delta, feet, IsDead ? Figure.Facing : IsTrapped && !Player.HasScubaBuff ? StFacingAngle.Down : Motion.Facing, Rise);
        (_anchor.Transform.Position, _anchor.Transform.Scale) = (feet, new Vector3(Stature));
        var pose = Player.GetDefaultAnimStateFromAbnormality();
        if (pose != _buffPose && pose != EPlayerAnimState.kNone)
            Figure.Interrupt();
        _buffPose = pose;
        // These animations end early when the player starts or stops walking.
        if (Walks != _walked && Figure.State is EPlayerAnimState.kSpawn or EPlayerAnimState.kSwing or EPlayerAnimState.kOutVehicle)
            Figure.Interrupt();
        _walked = Walks;
        if (IsDead && HasGotAway)
            Figure.Play(EPlayerAnimState.kWin);
        else if (!IsDead && !Figure.IsBusy)
            Figure.Play(Matching());
    }

    private void Enter(Player.PlayerState state)
    {
        var before = _state;
        _state = state;
        Trap.StopEffect();
        if (Motion.IsHeld && !IsDead)
            Motion.Snap();
        if (before is Player.PlayerWarpReadyState)
            StopEffect(EEffect.WarpReady);
        switch (state)
        {
            // The player was popped before this view was created. They are already at the spawn point and must not be visible there yet.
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
                Trap.StartEffect(ShareLeftInTrap, Player.HasInfectionBuff ? GraphicConstant.Instance.ZombieInBubbleColor : null);
                break;
            case Player.PlayerOutBalloonState:
                PlayEffect(EEffect.OutBubble);
                Figure.Play(EPlayerAnimState.kEscape, untilEnd: true);
                break;
            case Player.PlayerWarpReadyState:
                Figure.Play(EPlayerAnimState.kPortal, untilEnd: true);
                PlayEffect(EEffect.WarpReady);
                break;
            case Player.PlayerWarpShowState:
                Motion.Snap();
                break;
            // The figure stays gone until the player is at the other end.
            case Player.PlayerNeutralState when before is Player.PlayerWarpReadyState or Player.PlayerWarpHideState or Player.PlayerWarpShowState:
                Figure.Interrupt();
                break;
            case Player.PlayerRespawnState:
                Motion.Snap();
                Spawn();
                break;
            case Player.PlayerOutVehicleState:
                _view.PlaySound(VehicleTable.GetTableRow(_riding.TableID)?.DisappearSound ?? "", Player.Position);
                Motion.GlideToPlayer(MathF.Min(_view.Core.InGame.RemoveRideInvulExpireInSec(), LeaveVehicleSeconds));
                // The vehicle must be gone first, or the player would land sitting.
                Ride(Player.Riding);
                Figure.Play(EPlayerAnimState.kOutVehicle, untilEnd: true);
                break;
        }
    }

    private void Spawn()
    {
        Figure.Play(EPlayerAnimState.kSpawn, untilEnd: true);
        Spawned?.Invoke();
    }

    private float? ShareLeftInTrap() => EnableTimeFxForInBubble && Player.CapturedTimeInfo is { TotalDurationInMs: > 0 } captured
        ? (float)captured.GetTimeLeftInMs(_view.Core.CurrentTimestamp) / captured.TotalDurationInMs : null;

    private void Ride(Vehicle vehicle)
    {
        _riding = vehicle;
        Figure.Ride(vehicle is EmptyVehicle ? 0 : vehicle.TableID);
        if (vehicle is EmptyVehicle || VehicleTable.GetTableRow(vehicle.TableID) is not { } row)
            return;
        _view.PlaySound(row.AppearSound, Player.Position);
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
            _view.Objects.Rustle(cell);
        }
        _cell = cell;
    }
}
