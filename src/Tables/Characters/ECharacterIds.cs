namespace Kiv.Tables.Characters;

/// <summary>Characters to which the code refers. Those without a row among the characters are NPCs.</summary>
public enum ECharacterIds
{
    KNone = 0,
    kPemmo = 1,
    kVop = 2,
    kZeviz = 3,
    kLumi = 4,
    kDurozi = 5,
    kRodov = 6,
    kVaziv = 7,
    kVediz = 8,
    kMocha = 9,
    kDodu = 10,
    kRoru = 11,
    kBoss = 12,
    kRezozero = 1001,
    kZombie = 1002,
    kMax = 1003,
}
