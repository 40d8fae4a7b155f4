using System.Security.Cryptography;
using System.Text;

namespace Kiv.Client.Platform;

public abstract partial class PlatformManager
{
    public enum EPlatformResultType
    {
        kLbsNeedOpenLocationService = -4,
        kSucceed = 0,
        kFailure = 2001,
        kNotSupported,
        kUserCancelled,
        kMessengerNotInstalled,
        kTimeout,
        kLoginRequired,
        kLogoutRequired,
        kEmptyData,
        kInvalidData,
        kExistWorkInProgress,
        kMaintenance,
        kPendingTransaction,
    }

    /// <param name="ErrorCode">The platform's own code; 0 if there is none.</param>
    public readonly record struct StPlatformResult(EPlatformResultType ResultType, int ErrorCode = 0, string? ErrorMessage = null);

    public sealed record LoginToken
    {
        public EPlatformResultType Result { get; init; }

        /// <summary>The platform's own code if the login failed.</summary>
        public string PlatformResult { get; init; } = "";

        public string LoginID { get; init; } = "";
        public string MembershipID { get; init; } = "";
        public int MembershipType { get; init; }
        public AuthToken[]? AuthTokens { get; init; }
        public int PlatformID { get; init; }
        public string CountryCode { get; init; } = "";
        public string ADId { get; init; } = "";

        public PlatformType Platform => (PlatformType)PlatformID;
    }

    public sealed record RelationInfoToken(EPlatformResultType Result, params PersonInfoToken[] Persons)
    {
        public static readonly RelationInfoToken Empty = new(EPlatformResultType.kSucceed);
    }

    public sealed record PersonInfoToken(string UserID)
    {
        public string Name { get; init; } = "";
        public Gender ProfileGender { get; init; }
        public string LargeProfileImageURL { get; init; } = "";
        public string MediumProfileImageURL { get; init; } = "";
        public string SmallProfileImageURL { get; init; } = "";
        public int DistanceInMeter { get; init; }
    }

    public sealed record LocationInfoToken(EPlatformResultType Result, double Longitude = 0, double Latitude = 0);

    public readonly record struct StLocatedCityInfo(EPlatformResultType Result, string CityName);

    public enum ESharingMediatorType { kUndefined, kTimeline, kMessengerApplication }

    public sealed record ShareInfoToken(EPlatformResultType Result);

    /// <summary>The kinds of messages that the player allows.</summary>
    public sealed record PushPolicy
    {
        public EPlatformResultType ResultType { get; init; } = EPlatformResultType.kFailure;
        public bool IsEnabledAdPushPolicy { get; init; } = true;
        public bool IsEnabledNightPushPolicy { get; init; } = true;
    }

    /// <param name="ID">The id with which the reminder is replaced or cancelled.</param>
    /// <param name="Date">The time at which the reminder is shown.</param>
    /// <param name="MattersFor">How long after its date the reminder is still worth showing; null for no limit.</param>
    public sealed record LocalPushData(int ID, DateTime Date, string Title, string Message, TimeSpan? MattersFor = null);

    public sealed record PromotionData(string ID, bool IsCache = true);

    /// <param name="Link">The lobby command that the player has clicked on the page; empty if there is none.</param>
    public sealed record PromotionResult(StPlatformResult Result, bool IsClose = false, string Link = "");

    public sealed record WebInfo(string Url, string Title = "");

    public sealed record ClosedWebInfo(StPlatformResult PlatformResult);
}

public static class AuthTokenFactory
{
    public const int CONST_AUTH_TOKEN_GUX_ID = 201;

    public static AuthToken[] CreateTokenArray(string sessionToken) => [new() { token_type = CONST_AUTH_TOKEN_GUX_ID, token_value = sessionToken }];

    /// <summary>
    /// Creates the token that a server gets instead of the account's secret, so that its operator can't log in as this player on another
    /// server. Only the owner of the server's key can read a session that uses the token. Never change the formula, or all players would
    /// lose their accounts.
    /// </summary>
    public static AuthToken ForServer(this AuthToken token, string serverKey) => new()
    {
        token_type = token.token_type,
        token_value = Convert.ToHexStringLower(
            HMACSHA256.HashData(Encoding.UTF8.GetBytes(token.token_value ?? ""), Encoding.UTF8.GetBytes(serverKey.ToLowerInvariant()))),
    };
}
