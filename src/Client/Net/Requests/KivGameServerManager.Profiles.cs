/*
 * Serves profile requests from a cache or from the server, and writes the player's own changes
 * into the models. SendRequestUserProfile answers from CachedProfiles when the entry has the
 * section asked for. Otherwise it joins the list of callbacks that FetchProfile keeps in
 * _profileWaiters until the reply comes. Profile edits go through SendRequestChangeProfile, and
 * its replies end in ApplyProfileChange, as do the server's own sc_profile_change messages.
 * Privacy options take a separate path with its own event.
 */
using Kiv.Client.Platform;
using R3;

namespace Kiv.Client.Net;

// Fetching profiles, and changing the player's own profile.
public sealed partial class KivGameServerManager
{
    /// <summary>The callbacks that wait for each requested profile.</summary>
    private readonly Dictionary<(UserProfileType Type, string LoginId), List<Action<SCUserProfile>>> _profileWaiters = [];

    /// <summary>Raised after the player has changed who may invite them, follow them or see their profile.</summary>
    public event Action<SCProfileChange>? OnChangeProfile;

    /// <summary>
    /// Keyed by login id alone, so the basic, social, game and fame data of one player share an
    /// entry. Code that edits an entry in place has to call Renotify, because the field still holds
    /// the same dictionary.
    /// </summary>
    private static DataField<Dictionary<string, PbUserProfile>> CachedProfiles => DataManager.Profiles.CustomData.UserProfiles;

    /// <summary>Returns a cached profile at once if there is one. Several requests for the same profile share one reply.</summary>
    public IDisposable SendRequestUserProfile(
        UserProfileType profileType, string loginId, Action<PbUserProfile>? onSucceeded, bool forceUpdateCache = false, Action<ErrorCode>? onError = null)
    {
        // Drops the whole entry, so the player's other sections have to be fetched again too.
        if (forceUpdateCache)
            CachedProfiles.Value.Remove(loginId);
        // A forced call must not join a request that is already on its way, since that reply may
        // be older than the change the caller wants to see. With null here, FetchProfile below
        // sends a new one.
        var waiters = forceUpdateCache ? null : _profileWaiters.GetValueOrDefault((profileType, loginId));
        if (waiters == null && onSucceeded != null && FindCachedProfile(profileType, loginId) is { } cached)
        {
            // Sets LastReceivedUserProfile before the callback runs, in the same order as
            // FetchProfile does for a reply from the server.
            Store(DataManager.Profiles.ServerData.LastReceivedUserProfile, cached, onSucceeded);
            return Disposable.Empty;
        }
        // Turns the shared reply into this caller's success or error callback. An EC_OK reply
        // without a profile counts as a failure and is reported as EC_SERVER_ERROR, so onError
        // doesn't receive EC_OK.
        Action<SCUserProfile> waiter = reply =>
        {
            if (reply is { result: ErrorCode.EC_OK, user_profile: { } profile })
                onSucceeded?.Invoke(profile);
            else
                onError?.Invoke(reply.result == ErrorCode.EC_OK ? ErrorCode.EC_SERVER_ERROR : reply.result);
        };
        (waiters ??= FetchProfile(profileType, loginId)).Add(waiter);
        // Disposing removes just this caller's callback. The request goes on, and others that wait
        // in the same list still get their answer.
        return Disposable.Create(() => waiters.Remove(waiter));
    }

    /// <summary>
    /// UPT_NONE is content with any cached entry, even one that was fetched for another type.
    /// </summary>
    public IDisposable SendRequestBasicProfile(string loginId, Action<PbUserProfile>? onSucceeded, bool forceUpdateCache = false,
        Action<ErrorCode>? onError = null) =>
        SendRequestUserProfile(UserProfileType.UPT_NONE, loginId, onSucceeded, forceUpdateCache, onError);

    public IDisposable SendRequestSocialProfile(string loginId, Action<PbUserProfile>? onSucceeded, bool forceUpdateCache = false,
        Action<ErrorCode>? onError = null) =>
        SendRequestUserProfile(UserProfileType.UPT_SOCIAL, loginId, onSucceeded, forceUpdateCache, onError);

    public IDisposable SendRequestMySocialProfile(Action<PbUserProfile>? onSucceeded, bool forceUpdateCache = false, Action<ErrorCode>? onError = null) =>
        SendRequestSocialProfile(DataManager.User.ServerData.LoginID, onSucceeded, forceUpdateCache, onError);

    public IDisposable SendRequestGameData(string loginId, Action<PbUserProfile>? onSucceeded, bool forceUpdateCache = false,
        Action<ErrorCode>? onError = null) =>
        SendRequestUserProfile(UserProfileType.UPT_GAME, loginId, onSucceeded, forceUpdateCache, onError);

    public IDisposable SendRequestFameData(string loginId, Action<PbUserProfile>? onSucceeded, bool forceUpdateCache = false,
        Action<ErrorCode>? onError = null) =>
        SendRequestUserProfile(UserProfileType.UPT_FAME, loginId, onSucceeded, forceUpdateCache, onError);

    /// <summary>
    /// The login id picks the cached profile that ApplyProfileChange edits. The values for the user
    /// model go to the player's own data whatever id is given, so callers should pass the player's
    /// own id.
    /// </summary>
    public IDisposable SendRequestChangeProfile(string loginId, CSProfileChange request, Action? onSucceeded = null, Action<ErrorCode>? onFailed = null) =>
        Attempt<SCProfileChange>(request, _ => onSucceeded?.Invoke(), onFailed, reply => ApplyProfileChange(loginId, reply));

    /// <param name="nickname">An empty text keeps the current nickname.</param>
    public IDisposable SendRequestChangeBasicProfile(string loginId, string? nickname, Gender gender, Action? onSucceeded = null,
        Action<ErrorCode>? onFailed = null) =>
        SendRequestChangeProfile(loginId, new CSProfileChange { nickname = nickname.ReplaceIfNullOrEmpty(null), gender = gender }, onSucceeded, onFailed);

    public IDisposable SendRequestChangeRegion(string loginId, string region, Action? onSucceeded = null, Action<ErrorCode>? onFailed = null) =>
        SendRequestChangeProfile(loginId, new CSProfileChange { region = region }, onSucceeded, onFailed);

    public IDisposable SendRequestChangeProfileImage(string loginId, int index, Action? onSucceeded = null, Action<ErrorCode>? onFailed = null) =>
        SendRequestChangeProfile(loginId, new CSProfileChange { profile_image_idx = index }, onSucceeded, onFailed);

    public IDisposable SendRequestChangeProfileBorder(string loginId, int border, Action? onSucceeded = null, Action<ErrorCode>? onFailed = null) =>
        SendRequestChangeProfile(loginId, new CSProfileChange { profile_border = border }, onSucceeded, onFailed);

    public IDisposable SendRequestChangeProfileGreeting(string loginId, string greeting, Action? onSucceeded = null, Action<ErrorCode>? onFailed = null) =>
        SendRequestChangeProfile(loginId, new CSProfileChange { greeting = greeting }, onSucceeded, onFailed);

    /// <summary>Changes the privacy options. A refusal may contain their current values, so the models are updated in any case.</summary>
    public IDisposable SendCSSCChangeProfile(CSProfileChange request, Action<SCProfileChange>? onReply = null) => Ask(request, onReply, onAny: reply =>
    {
        // A reply may contain just some of the three options. Without the ShouldSerialize tests, a
        // missing one would be read as its default value and overwrite the stored setting.
        var options = DataManager.Preferences.ServerData;
        if (reply.ShouldSerializecan_friend())
            options.CanBeFriendInvitee.Value = reply.can_friend;
        if (reply.ShouldSerializecan_invite())
            options.CanBePartyInvitee.Value = reply.can_invite;
        if (reply.ShouldSerializecan_show_profile())
            options.AllowsProfile.Value = reply.can_show_profile;
        // Runs after a refusal too, so listeners that care have to look at the result. The options
        // are stored by then.
        OnChangeProfile.SafeInvoke(reply);
    });

    /// <summary>The server also sends this when the player's picture has changed with the character.</summary>
    [PacketBind(MessageType.sc_profile_change)]
    private void OnPacketReceived(SCProfileChange message) => ApplyProfileChange(DataManager.User.ServerData.LoginID, message);

    [PacketBind(MessageType.sc_level_update)]
    private void OnPacketReceived(SCLevelUpdate message)
    {
        // Level and exp arrive as the new values, not as gains, so they replace the old ones.
        DataManager.User.ServerData.Level.Value = message.level;
        DataManager.User.ServerData.Exp.Value = message.exp;
    }

    [PacketBind(MessageType.sc_costume_info_update)]
    private void OnPacketReceived(SCCostumeInfoUpdate message)
    {
        DataManager.User.ServerData.CostumePointTotal.Value = message.total_costume_point;
        DataManager.Inventory.ServerData.CostumeCount.Value = message.costume_count;
    }

    /// <summary>
    /// Returns null if the entry lacks the section that the type needs, which makes the caller
    /// fetch it. For example, an entry with social_data but no game_data answers UPT_SOCIAL and
    /// UPT_NONE, but not UPT_GAME. A player without an entry falls through to the last arm, which
    /// returns null as well.
    /// </summary>
    private static PbUserProfile? FindCachedProfile(UserProfileType type, string loginId) => (type, CachedProfiles.Value.GetValueOrDefault(loginId)) switch
    {
        (UserProfileType.UPT_SOCIAL, { social_data: null }) or (UserProfileType.UPT_GAME, { game_data: null }) => null,
        (UserProfileType.UPT_FAME, { fame_data: null }) => null,
        var (_, profile) => profile,
    };

    /// <summary>
    /// Sends the request and returns the list to which the caller adds its callback. Later calls
    /// for the same type and id find the list in _profileWaiters, so three calls in a row lead to
    /// one request and three callbacks.
    /// </summary>
    private List<Action<SCUserProfile>> FetchProfile(UserProfileType type, string loginId)
    {
        // Replaces the list of an earlier request for the same key. That request still holds its
        // own list and answers it when its reply comes.
        var waiters = _profileWaiters[(type, loginId)] = [];
        Ask<SCUserProfile>(new CSUserProfile { profile_type = type, profile_id = loginId }, reply =>
        {
            // A newer, forced request for the same profile may have replaced this list of callbacks.
            if (_profileWaiters.GetValueOrDefault((type, loginId)) == waiters)
                _profileWaiters.Remove((type, loginId));
            // The profile is stored before the callbacks run, so they can already read it from the
            // model.
            if (reply is { result: ErrorCode.EC_OK, user_profile: { } profile })
                DataManager.Profiles.ServerData.LastReceivedUserProfile.Value = profile;
            // The copy lets a callback add or remove waiters without breaking the loop. Contains
            // is tested just before each call, so a callback that was disposed by an earlier one
            // in this loop is skipped.
            foreach (var waiter in waiters.ToList().Where(waiters.Contains))
                waiter.SafeInvoke(reply);
        });
        return waiters;
    }

    /// <summary>
    /// Copies the fields that the reply contains into the user model and, if there is one, the
    /// cached profile. Fields that are missing from the reply keep their old values.
    /// </summary>
    private static void ApplyProfileChange(string loginId, SCProfileChange reply)
    {
        var user = DataManager.User.ServerData;
        var cached = CachedProfiles.Value.GetValueOrDefault(loginId);
        // If nothing is cached, the assignments below go to a temporary profile that is then
        // dropped. It isn't put into the cache, where a profile with a few filled fields would
        // pass for a complete one.
        var profile = cached ?? new PbUserProfile();
        if (reply.ShouldSerializeprofile_edit_count())
            user.ProfileEditCount.Value = reply.profile_edit_count;
        if (reply.ShouldSerializenickname())
        {
            user.Nickname.Value = profile.nickname = reply.nickname;
            // The platform layer keeps its own copy of the name, which has to follow the change.
            GuxPlatformManager.StoreName(reply.nickname);
        }
        if (reply.ShouldSerializegender())
            user.Gender.Value = profile.gender = reply.gender;
        if (reply.ShouldSerializegreeting())
            user.Greeting.Value = profile.greeting = reply.greeting;
        if (reply.ShouldSerializeprofile_image_idx())
            user.ProfileImageIndex.Value = profile.profile_image_idx = reply.profile_image_idx;
        if (reply.ShouldSerializeprofile_border())
        {
            user.ProfileBorderImageIndex.Value = profile.profile_border = reply.profile_border;
            // Borders without an expiry time stay. One that expires at 1000 is removed when the
            // server time is 1000 or later, and is still kept at 999.
            user.ProfileBoxBorders.Value.RemoveAll(border => border.ShouldSerializeexpires() && border.expires <= ServerTime.UtcNow.ToTimestamp());
        }
        // The cached profile was edited in place, so observers of the cache learn of the change
        // through this call.
        if (cached != null)
            CachedProfiles.Renotify();
        // The balance is touched only if the reply has pay_info, so a change without a payment
        // leaves the money as it is.
        if (reply.pay_info is { } payment)
            UpdateUserMoney(payment.price_type, payment.cur_money);
    }
}
