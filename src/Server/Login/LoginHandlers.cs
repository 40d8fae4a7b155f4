using System.Security.Cryptography;
using System.Text;
using System.Text.Json;
using Kiv.Tables.Match;

namespace Kiv.Server;

/// <summary>
/// Players log in with a random secret, which their client created with the account. The account's id, which other players see, is
/// calculated from the secret, so nobody can take another player's id. The id that a client sends is only used to find accounts of earlier
/// versions, which were stored under it.
/// </summary>
public static class LoginHandlers
{
    private const int ShortestSecret = 16;
    private const int LongestOpenId = 64;

    /// <summary>The id of the account that belongs to this secret.</summary>
    public static string IdOf(string secret) => Convert.ToHexStringLower(HashOf($"The open id of {secret}").AsSpan(0, 16));

    /// <summary>Makes this the secret with which the player logs in.</summary>
    public static void SetSecret(this Account account, string secret) => account.Get<Access>().SecretHash = HashOf(secret);

    [Handler(IsOpen = true)]
    private static SCLogin Login(Call call, CSLogin request)
    {
        CheckDoor(call, request.version, request.open_id);
        var account = Find(call, request.open_id, SecretIn(request.authtoken)) ?? throw new Refusal(EC_USER_NO_EXIST);
        Refusal.If(call.Client.IsLoggedIn && call.Client.OpenId != account.OpenId, EC_USER_ALREADY_LOGGED_IN);
        var access = account.Get<Access>();
        if (access.BannedUntil > call.Now)
            return new() { result = EC_USER_BANNED, ban_reason = access.BanReason, banned_until_ts = access.BannedUntil };
        if (account.Client is { } other && other != call.Client)
        {
            if (!request.ignore_device_id && other.DeviceId != request.device_id)
                return new() { result = EC_USER_ALREADY_LOGGED_IN, last_device_name = other.DeviceName };
            call.Dismiss(other, ForceQuitReason.FQR_DUPLICATE);
            // The listeners of this login already need the time, which is otherwise stored only after the call.
            account.Profile.LastSeenAt = call.Now;
        }
        Refusal.Unless(account.Client != null || TakeSeat(call), EC_LOGIN_TICKET_NO_SERVER);
        return new()
        {
            user = Admit(account, request.device_id, request.device_name, request.properties),
            now_ts = call.Now,
            timezone_offset = (long)call.Calendar.LocalNow.Offset.TotalSeconds,
            next_refresh_ts = call.Calendar.Day.End,
            content_version = KivServer.ContentVersion,
        };
    }

    [Handler(IsOpen = true)]
    private static SCSignup Signup(Call call, CSSignup request)
    {
        CheckDoor(call, request.version, request.open_id);
        Refusal.If(call.Client.IsLoggedIn, EC_USER_ALREADY_LOGGED_IN);
        var secret = SecretIn(request.authtoken);
        Refusal.If(Find(call, request.open_id, secret) != null, EC_USER_DUPLICATION);
        Refusal.Unless(TakeSeat(call), EC_LOGIN_TICKET_NO_SERVER);
        Refusal.Unless(Enum.IsDefined(request.gender), EC_USER_INVALID_GENDER);
        Refusal.Unless(Enum.IsDefined(request.language_type), EC_INVALID_LANGUAGE_TYPE);
        Nicknames.Check(call, request.nickname ?? "");
        var (quota, openId) = (call.Server.Service<Quotas>().Signups, IdOf(secret));
        var share = Shares.Of(call.Client.Session.Origin, openId);
        Refusal.If(quota.IsUsedUp(share, call.Server.Uptime), EC_LOGIN_TICKET_NO_SERVER);
        call.AfterCommit(() => quota.Use(share, call.Server.Uptime));
        var account = NewAccount.Create(call, openId, request.nickname!, request.gender);
        account.SetSecret(secret);
        account.Profile.Language = request.language_type;
        return new()
        {
            user = Admit(account, request.device_id, request.device_name, request.properties),
            now_ts = call.Now,
            timezone_offset = (long)call.Calendar.LocalNow.Offset.TotalSeconds,
            next_refresh_ts = call.Calendar.Day.End,
            content_version = KivServer.ContentVersion,
        };
    }

    // Needs no login, because clients without one also wait until the session has closed. Closing the session logs the player out, even if
    // a listener fails.
    [Handler(IsOpen = true)]
    private static void Logout(Call call, CSLogout request) => call.AfterCommit(call.Client.Session.Close);

    private static void CheckDoor(Call call, int version, string? openId)
    {
        Refusal.If(version != call.Server.Switches.ProtocolVersion, EC_VERSION_MISMATCH);
        Refusal.If(call.Server.Switches.IsUnderMaintenance, EC_SERVER_MAINTENANCE);
        Refusal.Unless(openId is { Length: > 0 and <= LongestOpenId }, EC_USER_INVALID_OPENID);
        Refusal.If(ComputerAccount.Is(openId) || !openId.All(letter => char.IsAsciiLetterOrDigit(letter) || letter is '-' or '_'), EC_USER_INVALID_OPENID);
    }

    private static Account? Find(Call call, string openId, string secret) => call.FindAll([openId, IdOf(secret)])
        .FirstOrDefault(account => CryptographicOperations.FixedTimeEquals(account.Get<Access>().SecretHash, HashOf(secret)));

    /// <summary>Checked at the login too, since a client could skip the login queue.</summary>
    private static bool TakeSeat(Call call) => call.Server.Service<LoginQueue>().TakeSeat(call, call.Client.Session.Origin);

    private static string SecretIn(List<AuthToken> tokens) =>
        tokens is [{ token_value: { Length: >= ShortestSecret } secret }, ..] ? secret : throw new Refusal(EC_USER_AUTH_INVALID_INFO);

    private static byte[] HashOf(string secret) => EncryptionUtility.Sha256Sum(Encoding.UTF8.GetBytes(secret));

    private static AIFakeUserUnion.ERegion RegionIn(string? properties)
    {
        try
        {
            var device = JsonSerializer.Deserialize<DeviceProperties>(properties ?? "{}");
            return (AIFakeUserUnion.ERegion)ConfigHostByCountryTable.GetRegionTypeOfCode(device?.Country);
        }
        catch (JsonException)
        {
            return AIFakeUserUnion.ERegion.kAsia;
        }
    }

    private static PbUser Admit(Account account, string deviceId, string deviceName, string? properties)
    {
        var call = account.Call;
        account.Get<Access>().Share = Shares.Of(call.Client.Session.Origin, account.OpenId);
        call.AfterCommit(() =>
        {
            call.Server.SetLogin(call.Client, account.OpenId);
            (call.Client.DeviceId, call.Client.DeviceName, call.Client.Region) = (deviceId, deviceName, RegionIn(properties));
            call.Server.Service<LoginQueue>().Arrive(call.Client.Session.Origin);
        });
        OlderAccounts.PutRight(account);
        var user = Describe(account);
        call.Raise(new LoggedIn(account, user));
        account.Profile.LastSeenAt = call.Now;
        return user;
    }

    private static PbUser Describe(Account account)
    {
        var profile = account.Profile;
        var user = new PbUser
        {
            open_id = account.OpenId,
            nick_name = profile.Nickname,
            gender = profile.Gender,
            language_type = profile.Language,
            level = profile.Level,
            profile_image_idx = profile.Image,
            profile_border = profile.Border,
            profile_box = new() { profile_images = { profile.Image } },
            profile_url = "",
            uploaded_picture_url = Album.PhotoOf(account),
            register_ts = profile.RegisteredAt,
            credit_point = profile.CreditPoint,
            chat_banned_until_ts = profile.ChatBannedUntil,
            virir_limit_next_reset_ts = account.Call.Calendar.Day.End,
        };
        user.tutorial_flags.AddRange(profile.TutorialFlags);
        return user;
    }

    /// <summary>The part of a client's description of its device that the server reads.</summary>
    private sealed record DeviceProperties(string? Country);
}
