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

    /// <param name="ErrorCode">The platform's own code; 0 when it gave none.</param>
    public readonly record struct StPlatformResult(EPlatformResultType ResultType, int ErrorCode = 0, string? ErrorMessage = null);

    public sealed record LoginToken
    {
        public EPlatformResultType Result { get; init; }

        /// <summary>After a failure, the platform's own code.</summary>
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

    /// <summary>The kinds of messages that the player allows.</summary>
    public sealed record PushPolicy
    {
        public EPlatformResultType ResultType { get; init; } = EPlatformResultType.kFailure;
        public bool IsEnabledAdPushPolicy { get; init; } = true;
        public bool IsEnabledNightPushPolicy { get; init; } = true;
    }

    /// <param name="ID">By which it is replaced or cancelled.</param>
    /// <param name="Date">When it falls due.</param>
    /// <param name="MattersFor">Later than that after its date it isn't shown any more; null for ever.</param>
    public sealed record LocalPushData(int ID, DateTime Date, string Title, string Message, TimeSpan? MattersFor = null);

    public sealed record PromotionData(string ID, bool IsCache = true);

    /// <param name="Link">The lobby command that the player has chosen on the page, or nothing.</param>
    public sealed record PromotionResult(StPlatformResult Result, bool IsClose = false, string Link = "");

    public sealed record WebInfo(string Url, string Title = "");

    public sealed record ClosedWebInfo(StPlatformResult PlatformResult);
}

public static class AuthTokenFactory
{
    public const int CONST_AUTH_TOKEN_GUX_ID = 201;

    public static AuthToken[] CreateTokenArray(string sessionToken) => [new() { token_type = CONST_AUTH_TOKEN_GUX_ID, token_value = sessionToken }];

    /// <summary>
    /// What one server is shown in place of the secret, so that its operator can't log in as this player on another.
    /// Only the holder of that key can read a session made with it. This may never change: no account would open again.
    /// </summary>
    public static AuthToken ForServer(this AuthToken token, string serverKey) => new()
    {
        token_type = token.token_type,
        token_value = Convert.ToHexStringLower(
            HMACSHA256.HashData(Encoding.UTF8.GetBytes(token.token_value ?? ""), Encoding.UTF8.GetBytes(serverKey.ToLowerInvariant()))),
    };
}
