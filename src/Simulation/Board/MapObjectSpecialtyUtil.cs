namespace Kiv.Simulation.Board;

public static class MapObjectSpecialtyUtil
{
    private static readonly (string Word, EMapObjectSpecialty Value)[] Words =
    [
        ("pipe_left", EMapObjectSpecialty.kWaterLeft),
        ("pipe_right", EMapObjectSpecialty.kWaterRight),
        ("pipe_up", EMapObjectSpecialty.kWaterUp),
        ("pipe_down", EMapObjectSpecialty.kWaterDown),
        ("spike_left", EMapObjectSpecialty.kSpikeLeft),
        ("spike_right", EMapObjectSpecialty.kSpikeRight),
        ("spike_up", EMapObjectSpecialty.kSpikeUp),
        ("spike_down", EMapObjectSpecialty.kSpikeDown),
        ("ceiling", EMapObjectSpecialty.kCeiling),
        ("pass_projectile", EMapObjectSpecialty.kPassProjectile),
        ("content_trigger", EMapObjectSpecialty.kContentTrigger),
        ("water_movable", EMapObjectSpecialty.kWaterMovable),
        ("spit_bubble", EMapObjectSpecialty.kSpitBubble),
        ("flag_base", EMapObjectSpecialty.kFlagBase),
        ("hpcon", EMapObjectSpecialty.kHpConn),
        ("zombie_warp", EMapObjectSpecialty.kZombieWarp),
    ];

    /// <summary>Reads words parted by single blanks; false at the first unknown one.</summary>
    public static bool Parse(string text, out EMapObjectSpecialty specialty)
    {
        specialty = EMapObjectSpecialty.kNone;
        if (text.Length == 0)
            return true;
        foreach (string word in text.ToLowerInvariant().Split(' '))
        {
            int index = Array.FindIndex(Words, entry => entry.Word == word);
            if (index < 0)
                return false;
            specialty |= Words[index].Value;
        }
        return true;
    }

    /// <summary>Any bit of the flag is set.</summary>
    public static bool HasSpecialty(this EMapObjectSpecialty self, EMapObjectSpecialty flag) => (self & flag) != 0;

    /// <summary>All bits of the flag are set.</summary>
    public static bool IsSpecialty(this EMapObjectSpecialty self, EMapObjectSpecialty flag) => (self & flag) == flag;

    public static bool IsSpike(this EMapObjectSpecialty self) => (self & EMapObjectSpecialty.kSpikeMask) != 0;

    public static bool IsBubbleSpitter(this EMapObjectSpecialty self) => (self & EMapObjectSpecialty.kSpitBubble) != 0;

    public static bool IsCeiling(this EMapObjectSpecialty self) => (self & EMapObjectSpecialty.kCeiling) != 0;

    public static bool CanPassProjectile(this EMapObjectSpecialty self) =>
        (self & EMapObjectSpecialty.kPassProjectile) != 0;

    public static bool IsSpikeIn(this EMapObjectSpecialty self) => (self & EMapObjectSpecialty.kSpikeIn) != 0;

    public static bool IsWaterPipe(this EMapObjectSpecialty self) => (self & EMapObjectSpecialty.kWaterMask) != 0;

    /// <summary>The pipe has an opening on that side.</summary>
    public static bool HasMouth(this EMapObjectSpecialty self, EDirectionType side) =>
        side is > EDirectionType.kNone and < EDirectionType.kMax && ((int)self & (1 << ((int)side - 1))) != 0;

    public static ECellGridSet SpikeCellGridSet(this EMapObjectSpecialty self) =>
        (ECellGridSet)((int)(self & EMapObjectSpecialty.kSpikeMask) >> 4);
}
