/*
 * Applies a player's edits to nickname, gender, picture, border, privacy, greeting and region.
 * Change hands the request to the helpers in turn, and they store the accepted values and copy
 * them into one shared reply, so the client gets back only what was applied. The generated
 * ShouldSerialize methods tell a field that was sent from one left out, and a bad value ends the
 * request with a Refusal. The two listeners put the border into the login data and into profiles
 * shown to others, after replacing one the player no longer owns.
 */
using Kiv.Tables.Paths;

namespace Kiv.Server;

/// <summary>The requests with which players change their own profile.</summary>
internal static class ProfileChanges
{
    /// <summary>
    /// BuiltInPicture is compared with the Type column of the profile image table, not with an
    /// image id.
    /// </summary>
    private const int LongestGreeting = 20, BuiltInPicture = 1;

    /// <summary>Refuses a text that is too long, has several lines or contains a banned word.</summary>
    public static string CheckText(this Call call, string? text, int longest)
    {
        // Null becomes an empty text, so callers can store the result without a null check.
        text ??= "";
        // The limit itself is allowed: a greeting of 20 characters passes and one of 21 is
        // refused.
        Refusal.If(text.Length > longest, EC_INVALID_TEXT_LENGTH);
        Refusal.If(text.Any(char.IsControl) || call.Words().FindBannedWordIncluded(text).Any(), EC_INVALID_TEXT_FILTER);
        return text;
    }

    /// <summary>Refuses a muted player's text that others would read. An empty text is allowed: it only removes the old one.</summary>
    public static void RefuseIfMuted(this Call call, string? text) =>
        Refusal.If(call.Me.IsMuted && !string.IsNullOrEmpty(text), EC_CANNOT_CREATE_ARTICLE_BY_BAN);

    [Handler]
    private static SCProfileChange Change(Call call, CSProfileChange request)
    {
        var (me, profile, reply) = (call.Me, call.Me.Profile, new SCProfileChange());
        ChangeIdentity(me, request, reply);
        ChangeLook(me, request, reply);
        ChangePrivacy(me.Get<Settings>(), request, reply);
        if (request.ShouldSerializegreeting())
        {
            // Sending an empty greeting passes both checks and clears the stored one, even for a
            // muted player.
            call.RefuseIfMuted(request.greeting);
            reply.greeting = profile.Greeting = call.CheckText(request.greeting, LongestGreeting);
        }
        if (request.ShouldSerializeregion())
        {
            // An empty region clears the setting. Anything else must match a row of the country
            // table exactly.
            Refusal.Unless(request.region == "" || ConfigHostByCountryTable.Get()!.Rows.Any(country => country.Region == request.region), EC_WRONG_ARGUMENT);
            reply.region = profile.Region = request.region;
        }
        // Read after ChangeIdentity, so the number includes an edit made by this request.
        reply.profile_edit_count = profile.EditCount;
        return reply;
    }

    /// <summary>Changes the name and gender. This counts as an edit and may cost money, but only if one of them really changes.</summary>
    private static void ChangeIdentity(Account me, CSProfileChange request, SCProfileChange reply)
    {
        var profile = me.Profile;
        if (request.ShouldSerializenickname() && request.nickname != profile.Nickname)
        {
            Nicknames.Check(me.Call, request.nickname);
            me.Rename(reply.nickname = request.nickname);
        }
        if (request.ShouldSerializegender() && request.gender != profile.Gender)
        {
            Refusal.Unless(Enum.IsDefined(request.gender), EC_USER_INVALID_GENDER);
            reply.gender = profile.Gender = request.gender;
        }
        // The reply doubles as the record of what changed. Sending the current name and gender
        // leaves both fields unset, so nothing is counted or charged.
        if (!reply.ShouldSerializenickname() && !reply.ShouldSerializegender())
            return;
        // GetNext receives the count before this edit: 0 for the first one, after which 1 is
        // stored. The count also rises when the edit is free, and a new name and gender in one
        // request count once.
        if (ConfigPriceProfileEditTable.Get()!.GetNext(profile.EditCount++) is not { Price: > 0 } price)
            return;
        var money = me.Inventory.Charge((EMoneyType)price.MoneyType, price.Price);
        // The delta is negative because money was spent: a price of 300 is reported as -300.
        reply.pay_info = new() { price_type = money.type, cur_money = money.count, money_delta = -price.Price };
    }

    private static void ChangeLook(Account me, CSProfileChange request, SCProfileChange reply)
    {
        if (request.ShouldSerializeprofile_image_idx())
        {
            // An uploaded image needs a stored photo. Other numbers must be rows of the built-in
            // type, and an unknown number finds no row and is refused.
            Refusal.Unless(request.profile_image_idx switch
            {
                Profile.PlainImage => true,
                Profile.UploadedImage => me.Profile.PhotoId != null,
                var index => ResourcePathProfileImagesTable.GetTableRow(index) is { Type: BuiltInPicture },
            }, EC_USER_INVALID_PROFILE_IDX);
            reply.profile_image_idx = me.Profile.Image = request.profile_image_idx;
        }
        if (request.ShouldSerializeprofile_border())
        {
            Refusal.Unless(OwnsBorder(me, request.profile_border), EC_USER_INVALID_PROFILE_BORDER);
            reply.profile_border = me.Profile.Border = request.profile_border;
        }
    }

    private static void ChangePrivacy(Settings settings, CSProfileChange request, SCProfileChange reply)
    {
        Refusal.Unless(Enum.IsDefined(request.can_invite), EC_USER_INVALID_INVITE_SET);
        if (request.ShouldSerializecan_invite())
            reply.can_invite = settings.CanInvite = request.can_invite;
        if (request.ShouldSerializecan_friend())
            reply.can_friend = settings.CanFriend = request.can_friend;
        if (request.ShouldSerializecan_show_profile())
            reply.can_show_profile = settings.CanShowProfile = request.can_show_profile;
    }

    /// <summary>
    /// The type check keeps a player from wearing some other item they own as a border. The default
    /// needs no item.
    /// </summary>
    private static bool OwnsBorder(Account account, int id) =>
        id == Profile.DefaultBorder || (ItemTable.GetTableRow(id) is { Type1: (int)EItemType1.kProfileBorder } && account.Inventory.Count(id) > 0);

    /// <summary>
    /// Writes the profile as well as returning the border, so merely showing a profile can reset it
    /// to the default.
    /// </summary>
    private static int DropExpiredBorder(Account account) =>
        account.Profile.Border = OwnsBorder(account, account.Profile.Border) ? account.Profile.Border : Profile.DefaultBorder;

    [Listener]
    private static void Describe(Call call, LoggedIn login)
    {
        login.User.profile_border = DropExpiredBorder(login.Account);
        login.User.profile_edit_count = login.Account.Profile.EditCount;
    }

    [Listener]
    private static void Describe(Call call, ProfileDescribed shown) => shown.Profile.profile_border = DropExpiredBorder(shown.Account);
}
