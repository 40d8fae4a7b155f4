/*
 * Tests the flag bits of a map object by masking them. Where a mask holds several bits, as for
 * spikes and pipes, one set bit is enough; IsSpecialty alone asks for the whole mask.
 */
namespace Kiv.Simulation.Board;

public static class MapObjectSpecialtyUtil
{
    /// <summary>Whether any bit of the flag is set.</summary>
    public static bool HasSpecialty(this EMapObjectSpecialty self, EMapObjectSpecialty flag) => (self & flag) != 0;

    /// <summary>Whether all bits of the flag are set.</summary>
    public static bool IsSpecialty(this EMapObjectSpecialty self, EMapObjectSpecialty flag) => (self & flag) == flag;

    public static bool IsSpike(this EMapObjectSpecialty self) => (self & EMapObjectSpecialty.kSpikeMask) != 0;

    public static bool IsBubbleSpitter(this EMapObjectSpecialty self) => (self & EMapObjectSpecialty.kSpitBubble) != 0;

    public static bool IsCeiling(this EMapObjectSpecialty self) => (self & EMapObjectSpecialty.kCeiling) != 0;

    public static bool CanPassProjectile(this EMapObjectSpecialty self) =>
        (self & EMapObjectSpecialty.kPassProjectile) != 0;

    /// <summary>
    /// This bit lies outside kSpikeMask, so IsSpike doesn't report it.
    /// </summary>
    public static bool IsSpikeIn(this EMapObjectSpecialty self) => (self & EMapObjectSpecialty.kSpikeIn) != 0;

    public static bool IsWaterPipe(this EMapObjectSpecialty self) => (self & EMapObjectSpecialty.kWaterMask) != 0;

    /// <summary>Whether the pipe has an opening on that side.</summary>
    public static bool HasMouth(this EMapObjectSpecialty self, EDirectionType side) =>
        side is > EDirectionType.kNone and < EDirectionType.kMax && ((int)self & (1 << ((int)side - 1))) != 0;

    /// <summary>
    /// The spike bits 16 to 128 have the same order as the sides 1 to 8, so a shift by 4 converts
    /// them: kSpikeUp, 64, becomes kUp, 4.
    /// </summary>
    public static ECellGridSet SpikeCellGridSet(this EMapObjectSpecialty self) =>
        (ECellGridSet)((int)(self & EMapObjectSpecialty.kSpikeMask) >> 4);
}
