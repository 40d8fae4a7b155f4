using System.Numerics;
using Kiv.Engine.Drawing;
using Kiv.Tables.Characters;
using Kiv.Tables.Skills;

namespace Kiv.Client.Match;

/// <summary>
/// Draws skills while players charge them, and plays a sound when the charge is full. For some skills a picture grows above the player. It
/// flies up when the player uses the skill, and falls down on the target.
/// </summary>
public sealed class ChargePart(MatchView view) : MatchPart(view)
{
    private const float OverPlayer = 2.1f;
    private const float OverVehicle = 0.5f;
    private const float SmallSize = 0.8f;
    private const float FullSize = 1.5f;
    private const float RiseSeconds = 0.15f;
    private const float RiseHeight = 5.4f;
    private const float FallSeconds = 0.35f;
    private const float FallHeight = 10;

    private readonly List<Charge> _charges = [];

    public void Begin(PlayerView player, SkillTable.SkillData skill)
    {
        _charges.RemoveAll(charge => charge.Player == player);
        if (skill.IsChargingSkill())
            _charges.Add(new Charge(player, skill, skill.ChargingSpriteViewPath.Length > 0 ? MatchArt.Load(skill.ChargingSpriteViewPath) : null));
    }

    /// <summary>Returns the animation of a player who is charging a skill, or kNone.</summary>
    public EPlayerAnimState PoseOf(PlayerView player)
    {
        foreach (var charge in _charges)
            if (charge.Player == player && charge.Target == null)
                return (EPlayerAnimState)charge.Skill.ChargingAnimState;
        return EPlayerAnimState.kNone;
    }

    /// <param name="target">The target of the skill. Null if the player has cancelled it.</param>
    /// <returns>False if the player wasn't charging this skill. Players can use some other skills while they charge one.</returns>
    public bool End(PlayerView player, int skillId, StCellCoord? target)
    {
        if (_charges.Find(charge => charge.Player == player && charge.Skill.ID == skillId && charge.Target == null) is not { } ended)
            return false;
        (ended.Target, ended.Size, ended.Age, ended.IsSeen) = (target, ended.IsFull ? FullSize : 0, 0, player.IsVisible);
        if (target == null || ended.Picture == null)
            _charges.Remove(ended);
        return true;
    }

    public override void Update(float delta)
    {
        for (var i = _charges.Count - 1; i >= 0; i--)
        {
            var charge = _charges[i];
            charge.Age += delta;
            if (charge.Target != null && charge.Age >= RiseSeconds + FallSeconds)
                _charges.RemoveAt(i);
            else if (charge is { Target: null, IsFull: false } && charge.Age >= charge.Seconds)
                Fill(charge);
        }
    }

    public override void Draw(in Painter painter)
    {
        foreach (var charge in _charges)
        {
            var over = charge.Player.Place + new Vector2(0, OverPlayer + (charge.Player.Figure.Vehicle == null ? 0 : OverVehicle));
            if (charge.Target is not { } target)
            {
                if (charge.Player.IsVisible)
                    painter.Put(charge.Picture, over, Depth.Air, scale: SizeOf(charge), alpha: charge.Player.Alpha);
                continue;
            }
            // If the player was hidden, the flight isn't drawn, because it would reveal the player.
            if (!charge.IsSeen)
                continue;
            var (rise, fall) = (charge.Age / RiseSeconds, (charge.Age - RiseSeconds) / FallSeconds);
            if (rise < 1)
                painter.Put(charge.Picture, over + new Vector2(0, RiseHeight * rise), Depth.Air, scale: charge.Size + rise);
            else
                painter.Put(charge.Picture, target.Center + new Vector2(0, FallHeight * (1 - fall)), Depth.Air, scale: (charge.Size + 1) * (1 - fall));
        }
    }

    private static float SizeOf(Charge charge) =>
        SmallSize + (FullSize - SmallSize) * (charge.Seconds > 0 ? MathF.Min(1, charge.Age / charge.Seconds) : 1);

    private void Fill(Charge charge)
    {
        charge.IsFull = true;
        var (player, skill) = (charge.Player, charge.Skill);
        player.Keep((EEffect)skill.FullChargingPlayerParticleType, skill.FullChargingPlayerParticleType > 0);
        foreach (var sound in SkillSFXTable.FindFor(skill, player.Player.CharacterType))
            View.PlaySound(sound.FullChargedSound, player.Motion.Position);
    }

    private sealed class Charge(PlayerView player, SkillTable.SkillData skill, Sprite? picture)
    {
        public PlayerView Player => player;
        public SkillTable.SkillData Skill => skill;
        public Sprite? Picture => picture;

        /// <summary>The seconds until the skill is fully charged.</summary>
        public float Seconds { get; } = skill.ChargingTime.Max() * 0.001f;

        /// <summary>The seconds since the player began to charge the skill, or since they used it.</summary>
        public float Age { get; set; }
        public bool IsFull { get; set; }
        public StCellCoord? Target { get; set; }

        /// <summary>Whether the player was visible when they used the skill.</summary>
        public bool IsSeen { get; set; }

        /// <summary>The size with which the picture flies up. Without a full charge, it grows from nothing.</summary>
        public float Size { get; set; }
    }
}
