namespace Kiv.Server;

/// <summary>An account's identity. An account exists as long as this does.</summary>
[Stored("profile")]
public sealed class Profile
{
    public const int DefaultBorder = 7000000, PlainImage = 0, UploadedImage = 9999999;

    /// <summary>Changed only through <see cref="Nicknames"/>.</summary>
    public string Nickname { get; set; } = "";

    public Gender Gender { get; set; }
    public LanguageType Language { get; set; } = LanguageType.LT_ENGLISH;

    /// <summary>Follows the experience that is granted.</summary>
    public int Level { get; set; } = 1;

    public int Image { get; set; } = 1;
    public int Border { get; set; } = DefaultBorder;

    /// <summary>Null without a club.</summary>
    public string? ClubId { get; set; }

    public long LeftClubAt { get; set; }
    public string Greeting { get; set; } = "";
    public string Region { get; set; } = "";

    /// <summary>The file of the uploaded picture; null without one.</summary>
    public string? PhotoId { get; set; }

    /// <summary>How often the player has changed name or gender.</summary>
    public int EditCount { get; set; }

    public int CreditPoint { get; set; }
    public long RegisteredAt { get; set; }

    /// <summary>The player's last login or logout.</summary>
    public long LastSeenAt { get; set; }

    public long ChatBannedUntil { get; set; }

    /// <summary>Tutorial n is bit (n - 1) % 64 of word (n - 1) / 64.</summary>
    public List<long> TutorialFlags { get; set; } = [0, 0];
}

/// <summary>An account's credentials and restrictions. A neighbour has none.</summary>
[Stored("access")]
public sealed class Access
{
    /// <summary>The secret is random and long, so a plain hash guards it well enough.</summary>
    public byte[] SecretHash { get; set; } = [];

    public UserBanReason BanReason { get; set; }
    public long BannedUntil { get; set; }
}
