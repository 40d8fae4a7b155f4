namespace Kiv.Client.Platform;

/// <summary>An answer from the platform.</summary>
/// <param name="ErrorCode">0 for success, or else one of <see cref="ZEAErrorCode"/>.</param>
public record QDPResult(int ErrorCode = 0, string? ErrorText = null);

public sealed record QDPResult<T>(T? Result, int ErrorCode = 0, string? ErrorText = null) : QDPResult(ErrorCode, ErrorText);

/// <param name="ZESN">The account's serial number, which becomes the player's id on the server.</param>
/// <param name="ZEToken">The secret that proves that the account belongs to the player.</param>
/// <param name="ZEACode">The code with which players can name their account to others.</param>
public sealed record QDPGuxUserInfo(long ZESN, string ZEToken, string ZEACode, int MemType);

public static class ZEAErrorCode
{
    public const int Maintenance = -9;
    public const int AlreadyLoggedIn = 1202;
    public const int Recoverable = 1301;
    public const int NotLoggedIn = 5001;
    public const int LoginClosed = 10006;
    public const int NoPromotion = 95001;
    public const int Closed = 99999;
    public const int PurchaseCancelled = 100200;
    public const int NeedRestore = 100201;
    public const int PurchaseFailed = 100202;
    public const int PendingTransaction = 100315;
}

/// <summary>The functions that <see cref="GuxPlatformManager"/> needs from a platform. The answers arrive in a later frame.</summary>
public abstract partial class ZEAccountNative
{
    /// <summary>The value of a full account's <c>MemType</c>.</summary>
    public const int FullMember = 1;

    public abstract LocatedCountry Country { get; }

    public abstract bool IsAuthCrashError(int code);

    /// <summary>Looks for an earlier login. The answer is a success if it is still valid.</summary>
    public abstract void EnterGux(Action<QDPResult> answer);

    public abstract void Login(Action<QDPResult> answer);
    public abstract void RecoverUser(Action<QDPResult> answer);
    public abstract void ResolveAlreadyLoginedUser(Action<QDPResult> answer);
    public abstract void GetUserInfo(Action<QDPResult<QDPGuxUserInfo>> answer);
    public abstract void Logout(Action<QDPResult> answer);
    public abstract void UnregisterService(Action<QDPResult> answer);

    /// <summary>Shows the account menu. The answer is true if the player has changed to another account.</summary>
    public abstract void ShowAccountMenu(Action<QDPResult<bool>> answer);

    /// <summary>Sets the name under which the current account is listed.</summary>
    public abstract void SetAccountName(string nickname);

    public abstract void LoadLocatedCountry(Action<QDPResult<LocatedCountry>> answer);
    public abstract void GetPushPolicy(Action<QDPResult<PlatformManager.PushPolicy>> answer);
    public abstract void SetPushPolicy(PlatformManager.PushPolicy policy, Action<QDPResult> answer);
    public abstract void GetPromotion(PlatformManager.PromotionData data, Action<QDPResult> answer);

    /// <summary>Shows a page. The answer comes when the player has closed it.</summary>
    public abstract void ShowPromotion(string placement, Action<QDPResult<string>> answer);

    /// <inheritdoc cref="ShowPromotion"/>
    public abstract void ShowBanner(int group, Action<QDPResult> answer);
}

/// <summary>The platform in use. This is the local one, unless another is set before the login.</summary>
public sealed class Gux : Singleton<Gux>
{
    public static ZEAccountNative Account
    {
        get => Instance._account ??= new LocalPlatform();
        set => Instance._account = value;
    }

    private ZEAccountNative? _account;
}
