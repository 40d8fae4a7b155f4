namespace Kiv.Forge.Characters.Solids;

/// <summary>The bones that every figure has. Left means the figure's own left.</summary>
public enum Bone
{
    Root, Pelvis, Chest, Head,
    ArmLeft, ForearmLeft, ArmRight, ForearmRight,
    LegLeft, ShinLeft, LegRight, ShinRight,
    Tail, Hair, EarLeft, EarRight,
}
