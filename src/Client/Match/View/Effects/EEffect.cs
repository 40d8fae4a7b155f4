namespace Kiv.Client.Match;

/// <summary>
/// All effects by their ids in the particle table. Effects below 1000 belong to players, the others to places on the board.
/// </summary>
public enum EEffect
{
    None = 0,
    ArrowToCharacter = 1,
    Spawn = 2,
    ChangingBomber = 3,
    Stun = 4,
    Shield = 5,
    ShieldOut = 6,
    OutBubble = 7,
    SaveBonusDust = 11,
    Footdust = 12,
    WarpReady = 13,
    RespawnBarrier = 21,
    SmokeOff = 25,
    Airborne = 31,
    DropBody = 33,
    CastPassive = 34,
    InMagneticField = 44,
    DeadInMagneticField = 45,
    PetSkillUse = 54,
    BatForThrow = 998,
    Hammer = 999,
    GetItem = 1001,
    BubbleLink = 1002,
    ObjectBreak = 1003,
    ShockwaveHit = 1004,
    ArrowBreak = 1005,
    WarpHide = 1008,
    WarpShow = 1009,
    RespawnPoint = 1010,
    MyRespawnPoint = 1011,
    RespawnMyTeam = 1012,
    Respawn = 1013,
    Landing = 1014,
    FlagWarning = 1026,
    MagneticField = 1027,
    SuperSkillWarpObject = 1031,
    KnifeHit = 1032,
    Touchdown = 1051,

    // Effects of Monster Mode.
    MMHit = 1000001,
    MMPoison,
    MMIce,
    MMLightning,
    MMStun = 1000011,
    MMInvincible,
    MMRevival = 1000021,
    MMExplosion,
    MMLanding,
    MMTeleport,
    MMSummon,
    MMSpray,
    MMSparks,
    MMGain,
    MMLevelUp,
    MMBurst,
    MMDust,
    MMGlitter,
    MMPlayerPoison = 2000001,
}

public static class EffectExtension
{
    public static bool IsOfBoard(this EEffect effect) => (int)effect is >= 1000 and < 10000;
}
