using System.Numerics;
using Kiv.Engine.Drawing;
using Kiv.Tables.Characters;
using Kiv.Tables.Skills;

namespace Kiv.Client.Match;

/// <summary>
/// Skills that their players charge: what shows and sounds when the charge is full, and for some a picture that swells over
/// the player, flies up when it lets go, and falls where the skill goes.
/// </summary>
public sealed class ChargePart(MatchView view) : MatchPart(view)
{
    private const float OverPlayer = 2.1f;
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

    /// <summary>What the player holds until it lets go; kNone while it charges nothing.</summary>
    public EPlayerAnimState PoseOf(PlayerView player)
    {
        foreach (var charge in _charges)
            if (charge.Player == player && charge.Target == null)
                return (EPlayerAnimState)charge.Skill.ChargingAnimState;
        return EPlayerAnimState.kNone;
    }

    /// <param name="target">Where the skill goes; null when it was given up.</param>
    public void End(PlayerView player, StCellCoord? target)
    {
        foreach (var charge in _charges)
            if (charge.Player == player && charge.Target == null)
                (charge.Target, charge.Size, charge.Age, charge.IsSeen) = (target, SizeOf(charge), 0, player.IsVisible);
        _charges.RemoveAll(charge => charge.Player == player && (charge.Target == null || charge.Picture == null));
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
            var over = charge.Player.Motion.Position + new Vector2(0, OverPlayer);
            if (charge.Target is not { } target)
            {
                if (charge.Player.IsVisible)
                    painter.Put(charge.Picture, over, Depth.Air, scale: SizeOf(charge));
                continue;
            }
            // Its flight would give away who threw it.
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

        /// <summary>Until it is full.</summary>
        public float Seconds { get; } = skill.ChargingTime.Max() * 0.001f;

        /// <summary>Since it began, or since the player let go.</summary>
        public float Age { get; set; }
        public bool IsFull { get; set; }
        public StCellCoord? Target { get; set; }

        /// <summary>Whether its player was in sight when it let go.</summary>
        public bool IsSeen { get; set; }
        public float Size { get; set; }
    }
}
