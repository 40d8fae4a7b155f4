namespace Kiv.Client.Platform;

/// <summary>The kind of account with which a player is logged in.</summary>
public enum PlatformType
{
    kUndefined = 0,

    /// <summary>The number that the protocol uses for every login through the platform.</summary>
    kYRVOPavok = 3,
    kGuxGuest = 128,

    /// <summary>A full member of the platform. All accounts of the local platform are of this kind.</summary>
    kGuxTalvoCom = 129,
    kIndependent = 65535,
}

public static class PlatformTypeUtility
{
    public static string ToI18NString(this PlatformType type) => I18N.Get(type switch
    {
        PlatformType.kGuxGuest or PlatformType.kIndependent => "SETTINGS:MSG_LOGIN_BY_GUEST",
        PlatformType.kGuxTalvoCom => "PLATFORM:WORD_LOCAL_ACCOUNT",
        _ => "COMMON:WORD_PLATFORM",
    });

    public static bool IsGux(this PlatformType type) => type is PlatformType.kGuxGuest or PlatformType.kGuxTalvoCom;
}
