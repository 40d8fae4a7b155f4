using System.Numerics;
using Kiv.Client.View.Effects;
using Kiv.Client.View.Map;
using Kiv.Common;
using Kiv.Engine.Drawing;
using Kiv.Simulation.Board;
using Kiv.Simulation.Movement;
using Kiv.Simulation.Players;
using Kiv.Simulation.World;
using Kiv.Tables.Characters;
using Kiv.Tables.Match;

namespace Kiv.Client.View.Players;

/// <summary>One player on the board: figure, bubble when trapped, dust, name.</summary>
public sealed class PlayerView
{
    /// <summary>A popped player tumbles and fades; its place stays in view a little longer.</summary>
    private const float GoneSeconds = 1.1f;
    private const float FadeSeconds = 0.4f;
    private const float DeadSeconds = 2;
    private const float LeaveVehicleSeconds = 0.3f;

    // In cells, at the middle of the upper edge of the picture; with the scores beside it.
    private const float ClockHeight = 0.85f;
    private const float ClockWidth = 6.6f;

    /// <summary>The feet stand this far below the player's position; in a bubble it floats higher.</summary>
    private static readonly Vector2 Feet = new(0, -0.38f);
    private static readonly Vector2 TrappedFeet = new(0, -0.2f);

    private static readonly Color OwnCell = Color.White.WithAlpha(0.6f);

    private readonly MatchView _view;
    private readonly PlayerSprites _sprites;
    private readonly PlayerSign _sign;
    private readonly PlayerTrap _trap;
    private Player.PlayerState? _state;
    private Vehicle _riding = Vehicle.Empty;
    private StCellCoord _cell;
    private float _deadFor;
    private bool _isRescued;

    public PlayerView(MatchView view, Player player, PlayerSprites sprites)
    {
        (_view, Player, _sprites, _cell) = (view, player, sprites, player.TargetCoord);
        Motion = new PlayerMotion(player);
        Figure = new PlayerFigure(view, player);
        Glow = new PlayerGlow(player);
        Buffs = new PlayerBuffs(view, player);
        _sign = new PlayerSign(view, player, sprites);
        _trap = new PlayerTrap(view, player, sprites);
        IsHidden = view.Options.StartsHidden;
    }

    public Player Player { get; }
    public PlayerMotion Motion { get; }
    public PlayerFigure Figure { get; }
    public PlayerGlow Glow { get; }
    public PlayerBuffs Buffs { get; }
    public GrowingScale Growth { get; } = new();

    /// <summary>Nobody in a bush sees others who are in another, and nobody sees the popped.</summary>
    public bool IsVisible { get; private set; } = true;

    /// <summary>Kept out of the picture by whoever runs the match.</summary>
    public bool IsHidden { get; set; }

    /// <summary>A skill makes the player vanish.</summary>
    public bool IsGone { get; set; }

    /// <summary>What the player pretends to be, in place of its figure.</summary>
    public Sprite? Disguise { get; set; }

    /// <summary>Skills that hide the name and signs; each by its own name.</summary>
    public HashSet<object> SignHiders { get; } = [];

    /// <summary>Over the head, where signs and bubbles of speech begin.</summary>
    public Vector2 Head => Motion.Position + new Vector2(0, Motion.Height + PlayerSign.NameY * MathF.Max(1, Growth.Value));

    /// <summary>How much higher the name stands, so that it doesn't cover another.</summary>
    public float SignLift { get; set; }

    /// <summary>One's own player stands in front of whoever is at the same place.</summary>
    private float Z => Depth.Walker(Motion.Position.Y) - (Player.IsMe ? 0.04f : 0);

    private int Owner => (int)Player.UID;
    private bool IsTrapped => _state is Player.PlayerInBalloonState;
    private bool IsDead => _state is Player.PlayerDeadState;
    private bool IsRival => _view.Core.GetTeamState(Player.Team) == ETeamState.kOpponent;

    public void Show(bool withEffect)
    {
        IsHidden = false;
        if (!withEffect)
            return;
        PlayEffect(EEffect.Spawn);
        Figure.Play(EPlayerAnimState.kSpawn, untilEnd: true);
    }

    public void Dispose()
    {
        _view.Effects.StopAll(Owner);
        Figure.Root.Destroy();
    }

    public void Update(float delta)
    {
        if (Player.State is { } state && state != _state)
            Enter(state);
        if (Player.Riding != _riding)
            Ride(Player.Riding);
        Motion.Update(delta);
        Growth.Update(delta);
        _deadFor = IsDead ? _deadFor + delta : 0;
        if (Motion.IsHeld && _deadFor >= DeadSeconds)
            Motion.Snap();
        _trap.Update(delta, IsTrapped);
        NoticeCell();

        var alpha = (1 - Transparency / 100f) * Math.Clamp((GoneSeconds - _deadFor) / FadeSeconds, 0, 1);
        IsVisible = !IsHidden && !IsGone && alpha > 0 && (Player.IsMe || _view.Sight.SeesInto(_cell) && !_view.Roofs.Covers(_cell));
        Figure.Root.ActiveSelf = IsVisible && Disguise == null && !Figure.IsBubble;
        Figure.Scale = Growth.Value * (IsTrapped ? 0.8f : 1);
        Figure.SetAlpha(alpha);
        Figure.SetTint(Glow.Update(delta));
        var feet = Motion.Position + (IsTrapped ? TrappedFeet + new Vector2(0, _trap.Bob) : Feet) + new Vector2(0, Motion.Height);
        var facing = IsTrapped && !Player.HasScubaBuff ? StFacingAngle.Down : Player.FacingAngle;
        Figure.Update(delta, new Vector3(feet, Z), facing);
        if (!IsDead && !Figure.IsBusy)
            Figure.Play(Matching());

        Buffs.Update(delta, this);
        _sign.Update(delta);
        var walks = IsVisible && !IsTrapped && !IsDead && Player.Toward != EDirectionType.kNone && Player.CanMove;
        Keep(EEffect.Footdust, walks && !Player.IsSaveBonusActive);
        Keep(EEffect.SaveBonusDust, walks && Player.IsSaveBonusActive);
        Keep(EEffect.RespawnBarrier, IsVisible && !IsDead && Disguise == null && Player.IsSpawnBarrierActive);
    }

    public void Draw(in Painter painter)
    {
        if (!IsVisible)
            return;
        var (at, z) = (Motion.Position, Z);
        if (Disguise != null)
            painter.Put(Disguise, new StCellCoord(at).Center, z);
        else if (Figure.IsBubble)
            painter.Put(_sprites.Balls[MatchArt.Team(Player.Team)], at + new Vector2(0, 0.1f * MathF.Abs(MathF.Sin(_view.Time * 8))), z, scale: 1.2f);
        if (Player.HasRainCloudBuff)
            painter.Put(_sprites.Cloud, at + Feet - new Vector2(0, 0.05f), new Vector2(1.1f, 0.6f), z, 4, 0, Look.Plain);
        if (IsTrapped)
            _trap.Draw(painter, at, z, !IsRival);
        else if (Player.IsMe && !IsDead)
        {
            // The cell on which a bubble would lie.
            painter.Frame(Rect.Around(new StCellCoord(at).Center, new Vector2(0.94f)), 0.05f, OwnCell, Depth.Marks, 8);
            painter.Put(_sprites.Ring, at + Feet, z + 0.7f);
        }
        if (IsDead)
            return;
        Buffs.Draw(painter, at, z, Head);
        if (SignHiders.Count == 0 && _view.Fog.Shows(at) && (Disguise == null || !IsRival))
            DrawSign(painter);
    }

    /// <summary>The bubble will open; a friend's help shows.</summary>
    public void NoticeEscape(Player? saviour) => _isRescued = saviour != null;

    /// <summary>Whether its own name is in the way of another one.</summary>
    public bool CoversSignAt(Vector2 place)
    {
        var away = Vector2.Abs(place - Head - new Vector2(0, SignLift));
        return away.X < 0.95f && away.Y < PlayerSign.LineHeight - 0.01f;
    }

    /// <summary>Shows which skill it has just used.</summary>
    public void Call(int skillId) => _sign.Call(skillId);

    /// <summary>A number that flies up from the name.</summary>
    public void ShowGain(uint count) => _sign.ShowGain(count);

    /// <summary>Plays an effect once where the player is.</summary>
    public void PlayEffect(EEffect effect) => _view.Effects.PlayOn(effect, Figure.Root, Owner);

    /// <summary>Plays an endless effect as long as it is wanted.</summary>
    public void Keep(EEffect effect, bool wanted)
    {
        if (wanted == _view.Effects.IsPlaying(effect, Owner))
            return;
        if (wanted)
            PlayEffect(effect);
        else
            _view.Effects.Stop(effect, Owner);
    }

    private void DrawSign(in Painter painter)
    {
        var over = Head + new Vector2(0, SignLift + (IsTrapped ? 0.1f : 0));
        // Where the clock and the scores are, the name is written below the feet.
        var seen = _view.Camera.Camera.Area;
        var highest = seen.Top - ClockHeight;
        if (over.Y > highest && MathF.Abs(over.X - seen.Center.X) < ClockWidth / 2)
            _sign.Draw(painter, Motion.Position + Feet - new Vector2(0, 0.3f + SignLift), over with { Y = highest }, IsTrapped);
        else
            _sign.Draw(painter, over, over + new Vector2(0, PlayerSign.LineHeight), IsTrapped);
    }

    private void Enter(Player.PlayerState state)
    {
        var before = _state;
        _state = state;
        if (Motion.IsHeld && !IsDead)
            Motion.Snap();
        if (before is Player.PlayerWarpReadyState)
            _view.Effects.Stop(EEffect.WarpReady, Owner);
        switch (state)
        {
            case Player.PlayerDeadState:
                Motion.Hold();
                PlayEffect(EEffect.OutBubble);
                Figure.Play(EPlayerAnimState.kDeath);
                break;
            case Player.PlayerInBalloonState:
                Motion.Snap();
                Figure.Interrupt();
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
            case Player.PlayerSpawnState when before != null:
            case Player.PlayerRespawnState:
                Motion.Snap();
                PlayEffect(EEffect.Spawn);
                Figure.Play(EPlayerAnimState.kSpawn, untilEnd: true);
                break;
            case Player.PlayerOutVehicleState:
                Motion.GlideToPlayer(LeaveVehicleSeconds, 0.4f);
                Figure.Play(EPlayerAnimState.kOutVehicle, untilEnd: true);
                break;
        }
    }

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
        if (Player.GetDefaultAnimStateFromAbnormality() is not EPlayerAnimState.kNone and var forced)
            return forced;
        if (Player.Toward == EDirectionType.kNone || !Player.CanMove)
            return Player.IsFartSlow ? EPlayerAnimState.kSlowStand : EPlayerAnimState.kStand;
        return Player.HasThroughBubble && !Player.HasRainCloudBuff ? EPlayerAnimState.kSkywalk
            : Player.IsFartSlow ? EPlayerAnimState.kSlowWalk : EPlayerAnimState.kWalk;
    }

    /// <summary>In per cent. A ghost's friends see a little of it.</summary>
    private int Transparency => !Player.TryGetTransparencyData(out var toTeam, out var toRivals) ? 0
        : IsRival && !_view.Core.IsObserverMode ? toRivals : toTeam;

    private void NoticeCell()
    {
        var cell = new StCellCoord(Motion.Position);
        if (cell == _cell)
            return;
        _view.Objects.Rustle(_cell);
        _view.Objects.Rustle(cell);
        _cell = cell;
    }
}
