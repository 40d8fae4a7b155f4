using Kiv.Tables.Characters;
using Kiv.Tables.Paths;

namespace Kiv.Server;

/// <summary>An account's identity. The account exists as long as its profile.</summary>
[Stored("profile")]
public sealed class Profile
{
    public const int DefaultBorder = 7000000, PlainImage = 0, UploadedImage = 9999999;

    /// <summary>Change it only through <see cref="Nicknames"/>.</summary>
    public string Nickname { get; set; } = "";

    public Gender Gender { get; set; }
    public LanguageType Language { get; set; } = LanguageType.LT_ENGLISH;

    /// <summary>Rises with the experience that the player is granted.</summary>
    public int Level { get; set; } = 1;

    /// <summary>False only for an account that hasn't logged in since the levels changed. See <see cref="OlderAccounts"/>.</summary>
    public bool HasNewLevels { get; set; }

    /// <summary>
    /// False only for an account that hasn't logged in since the first pet belongs to the gift of level 4, and the first core to that of level 5.
    /// See <see cref="OlderAccounts"/>.
    /// </summary>
    public bool HasEarlyGifts { get; set; }

    public int Image { get; set; } = 1;
    public int Border { get; set; } = DefaultBorder;

    /// <summary>Null if the player is in no club.</summary>
    public string? ClubId { get; set; }

    public long LeftClubAt { get; set; }
    public string Greeting { get; set; } = "";
    public string Region { get; set; } = "";

    /// <summary>The file of the uploaded picture, or null if there is none.</summary>
    public string? PhotoId { get; set; }

    /// <summary>How often the player has changed their name or gender.</summary>
    public int EditCount { get; set; }

    public int CreditPoint { get; set; }
    public long RegisteredAt { get; set; }

    /// <summary>The time of the player's last login or logout.</summary>
    public long LastSeenAt { get; set; }

    public long ChatBannedUntil { get; set; }

    /// <summary>The completed tutorials: tutorial n is bit (n - 1) % 64 of word (n - 1) / 64.</summary>
    public List<long> TutorialFlags { get; set; } = [0, 0];

    /// <summary>The picture that shows this character.</summary>
    public static int PictureOf(int characterId) =>
        ResourcePathProfileImagesTable.Get()!.Rows.FirstOrDefault(row => row.Name == CharacterTable.GetTableRow(characterId)?.DispName)?.ID ?? PlainImage;
}

/// <summary>An account's credentials and restrictions. Neighbours have none.</summary>
[Stored("access")]
public sealed class Access
{
    /// <summary>A plain hash is enough, since the secret is long and random.</summary>
    public byte[] SecretHash { get; set; } = [];

    /// <summary>Null before the first login. See <see cref="Shares"/>.</summary>
    public string? Share { get; set; }

    public UserBanReason BanReason { get; set; }
    public long BannedUntil { get; set; }
}
