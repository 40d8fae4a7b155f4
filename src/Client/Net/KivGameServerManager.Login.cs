/*
 * Logs players in or signs them up, ends the session on logout or when the server forces it, and
 * takes over the account that a reply contains. Login and signup each build a request from the
 * platform's token and, once the reply is OK, hand its user to EnterAccount. That method announces
 * a change of player, sets the clock, marks the session as logged in and only then fills the
 * models. A forced quit goes to the listeners first and then closes the session with a reason
 * taken from the push.
 */
using System.Text.Json;
using System.Text.Json.Nodes;
using Kiv.Client.Platform;
using R3;

namespace Kiv.Client.Net;

// Login and logout.
public sealed partial class KivGameServerManager
{
    /// <summary>
    /// Compared with the "code" number in a force quit's data, and only if its reason is
    /// FQR_VERIFY_FAILURE. It separates a ban from matches from other failed validations.
    /// </summary>
    private const int BannedFromMatchesCode = 6000;

    /// <summary>
    /// The open_id of the player who entered last. SendCSLogout leaves it alone, so the same player
    /// can log out and in again without raising PlayerChanged.
    /// </summary>
    private string _lastAccount = "";

    /// <summary>
    /// Raised when a different player from the last one logs in. Code that stores a player's data outside the models must clear it now. The
    /// server's data for the new player arrives afterwards.
    /// </summary>
    public event Action? PlayerChanged;

    /// <summary>Raised after every reply, whatever its result.</summary>
    public event Action<SCLogin>? OnLogin;

    /// <inheritdoc cref="OnLogin"/>
    public event Action<SCSignup>? OnSignup;

    /// <summary>Raised before the session closes.</summary>
    public event Action<SCForceQuit>? OnForceQuit;

    public event Action<SCLadderDiapausePenalty>? OnLadderDiapausePenalty;

    /// <param name="kick">Whether to end a login of the same account on another device.</param>
    public IDisposable SendCSSCLogin(PlatformManager.LoginToken loginToken, bool kick, Action<SCLogin>? onReply) =>
        Request(CreateCSLoginToken(loginToken, kick), onReply + (reply => OnLogin.SafeInvoke(reply)), onOk: reply =>
        {
            EnterAccount(reply.user, reply.content_version, reply.now_ts, reply.timezone_offset);
            DataManager.User.ServerData.DiceNextUpdateTimestamp.Value = reply.next_refresh_ts;
            DataManager.User.ServerData.ReportNextRefreshTimeStamp.Value = reply.next_refresh_ts;
        });

    public IDisposable SendCSSCSignup(PlatformManager.LoginToken loginToken, string nickname, Gender gender, Action<SCSignup>? onReply) =>
        Request(CreateCSSignupToken(loginToken, nickname, gender), onReply + (reply => OnSignup.SafeInvoke(reply)), onOk: reply =>
        {
            EnterAccount(reply.user, reply.content_version, reply.now_ts, reply.timezone_offset);
            DataManager.User.ServerData.ReportNextRefreshTimeStamp.Value = reply.next_refresh_ts;
        });

    /// <summary>Requests that are queued after the logout aren't sent in this session.</summary>
    public IDisposable SendCSLogout(CSLogout request, Action? onComplete = null)
    {
        IsLoggedIn = false;
        // Disposing the result cancels both parts, the request and the wait for the session to
        // close.
        return Disposable.Combine(Send(request, onComplete), AppendAwaitTaskToSessionClosed());
    }

    public IDisposable SendCSUserLeave(CSUserLeave request, Action? onComplete = null) => Send(request, onComplete);

    public IDisposable SendCSSCUnregisterAccount(CSUnregisterAccount request, Action<SCUnregisterAccount>? onReply) => Ask(request, onReply);

    public IDisposable SendCSSCPlatformLink(CSPlatformLink request, Action<SCPlatformLink>? onComplete) => Ask(request, onComplete);

    /// <summary>
    /// SendCSSCLogin passes its kick flag as ignoreDeviceID. The authentication secrets are added
    /// last, from SecretsOf.
    /// </summary>
    public CSLogin CreateCSLoginToken(PlatformManager.LoginToken token, bool ignoreDeviceID)
    {
        var request = new CSLogin
        {
            version = (int)KivProtocolVersion.KIV_PROTOCOL_VERSION,
            open_id = token.LoginID,
            platform = token.PlatformID,
            ignore_device_id = ignoreDeviceID,
            device_id = DeviceID.Get(),
            device_name = AuthProperty.DeviceModel,
            properties = AuthProperty.ToJson(token.CountryCode, token.ADId),
            zea_code = token.MembershipID,
            client_version = VersionControlInfo.ApplicationVersion,
            market_type = (int)DataManager.Billing.GetCurrentPlatformStore(),
            platform_link_type = token.MembershipType,
        };
        request.authtoken.AddRange(SecretsOf(token));
        return request;
    }

    public CSSignup CreateCSSignupToken(PlatformManager.LoginToken token, string nickname, Gender gender)
    {
        var request = new CSSignup
        {
            version = (int)KivProtocolVersion.KIV_PROTOCOL_VERSION,
            nickname = nickname,
            open_id = token.LoginID,
            platform = token.PlatformID,
            device_id = DeviceID.Get(),
            device_name = AuthProperty.DeviceModel,
            gender = gender,
            properties = AuthProperty.ToJson(token.CountryCode, token.ADId),
            zea_code = token.MembershipID,
            language_type = I18N.ToServerType(I18N.Locale),
            client_version = VersionControlInfo.ApplicationVersion,
            market_type = (int)DataManager.Billing.GetCurrentPlatformStore(),
        };
        request.authtoken.AddRange(SecretsOf(token));
        return request;
    }

    /// <summary>
    /// Only FQR_VERIFY_FAILURE looks into the data: {"code":6000} gives kMatchBannedUser, while
    /// another number, a missing code or unreadable data gives kFailedUserValidation. A reason that
    /// isn't listed ends as kUndefinedForceQuit.
    /// </summary>
    private static ESessionEventType CloseReasonOf(SCForceQuit push) => push.reason switch
    {
        ForceQuitReason.FQR_MAINTENANCE => ESessionEventType.kMaintenance,
        ForceQuitReason.FQR_DUPLICATE => ESessionEventType.kDuplicateLogin,
        ForceQuitReason.FQR_GM => ESessionEventType.kKickedByGM,
        ForceQuitReason.FQR_MATCH_JOIN_FAILURE => ESessionEventType.kMatchJoinFailure,
        ForceQuitReason.FQR_NO_GAME_SERVER => ESessionEventType.kMatchNoGameServer,
        ForceQuitReason.FQR_VERIFY_FAILURE => CodeIn(push.data) == BannedFromMatchesCode
            ? ESessionEventType.kMatchBannedUser
            : ESessionEventType.kFailedUserValidation,
        _ => ESessionEventType.kUndefinedForceQuit,
    };

    /// <summary>
    /// Compares by text, so {"code":6000} and {"code":"6000"} both give 6000. JSON that isn't an
    /// object, or a code that isn't a whole number, gives null.
    /// </summary>
    private static int? CodeIn(string json)
    {
        // Parse throws an ArgumentNullException for null and a JsonException for malformed or
        // empty text. Both must end as null here, because otherwise OnPacketReceived would stop
        // before it closes the session.
        try
        {
            return int.TryParse((JsonNode.Parse(json) as JsonObject)?["code"]?.ToString(), out var code) ? code : null;
        }
        catch (Exception error) when (error is JsonException or ArgumentException)
        {
            return null;
        }
    }

    /// <summary>
    /// The secrets are converted while AddRange reads them, so ServerKey must be present when the
    /// request is built, not just when it is sent. A token without secrets gives an empty sequence,
    /// because AddRange throws on null.
    /// </summary>
    private IEnumerable<AuthToken> SecretsOf(PlatformManager.LoginToken token) => token.AuthTokens?.Select(secret => secret.ForServer(ServerKey)) ?? [];

    private void EnterAccount(PbUser? user, int contentVersion, long now, long timeZone)
    {
        // A reply without a user changes nothing here, so IsLoggedIn keeps its value.
        if (user == null)
            return;
        // This must come before the models are filled. Listeners clear the former player's data on
        // PlayerChanged, and if it were raised later, they could also clear what has just arrived
        // for the new one.
        if (user.open_id != _lastAccount)
        {
            _lastAccount = user.open_id;
            PlayerChanged.SafeInvoke();
        }
        // Set here because the next replies already need the server's time, long before the lobby requests it.
        if (now > 0)
        {
            ServerTime.SetCurrentUtcServerTime(DateTimeExtension.FromUtcTimestamp(now));
            // The offset is taken only together with a time. If now is 0 or less, the clock and
            // the offset both stay as they were.
            ServerTime.SetTimeZoneOffset(timeZone);
        }
        DataManager.Version.ServerData.ContentVersion = contentVersion;
        IsLoggedIn = true;
        SetLongTermPing();
        UpdatePbUser(user);
        UpdatePossessions(user);
    }

    [PacketBind(MessageType.sc_force_quit)]
    private void OnPacketReceived(SCForceQuit push)
    {
        OnForceQuit.SafeInvoke(push);
        CloseSession(CloseReasonOf(push));
    }

    [PacketBind(MessageType.sc_ladder_diapause_penalty)]
    private void OnPacketReceived(SCLadderDiapausePenalty push) => OnLadderDiapausePenalty.SafeInvoke(push);
}
