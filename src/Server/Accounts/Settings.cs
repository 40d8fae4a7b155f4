/*
 * Keeps a player's settings in one document per account and answers the client's requests to read
 * and change them. The handlers get the document from the calling account, with the defaults below
 * if none was stored, and change it in place. The language lives in the profile instead, and the
 * state of the gift password is only added to the reply. Bad values are refused before a setting
 * changes.
 */
using Kiv.Tables.Chat;

namespace Kiv.Server;

/// <summary>Those of a player's settings that the server stores.</summary>
[Stored("settings")]
public sealed class Settings
{
    public AllowInvite CanInvite { get; set; }
    public bool CanFriend { get; set; } = true;
    public bool CanShowProfile { get; set; } = true;

    /// <summary>The player's own texts by number, from 1. A missing number stands for the preset text.</summary>
    public Dictionary<int, string> ChatMacros { get; set; } = [];

    /// <inheritdoc cref="ChatMacros"/>
    public Dictionary<int, string> Refusals { get; set; } = [];

    /// <summary>
    /// Holds what is switched off, so a category that the player never touched counts as on.
    /// </summary>
    public HashSet<ServerPushCategory> MutedPushes { get; set; } = [];

    [Handler]
    private static SCGetUserSettingInfo Show(Call call, CSGetUserSettingInfo request)
    {
        var settings = call.Me.Get<Settings>();
        var options = new Options { can_invite = settings.CanInvite, can_friend = settings.CanFriend, can_show_profile = settings.CanShowProfile };
        var password = call.Me.Get<GiftPassword>();
        options.need_secondary_pass = password.Hash.Length == 0;
        // This also writes the result back to LockedUntil, so even this reading request can change
        // the password's document.
        options.secondary_pass_lock = password.EndOfLock(call);
        options.chat_macro.AddRange(Numbered(settings.ChatMacros, ChatSettingsPresetTable.Get()!.Row.English.Length));
        options.invite_refuse_message.AddRange(Numbered(settings.Refusals, RefuseSettingsPresetTable.Get()!.Row.English.Length));
        options.server_push_infos.AddRange(
            Enum.GetValues<ServerPushCategory>().Select(kind => new Options.ServerPush { category = kind, on_off = !settings.MutedPushes.Contains(kind) }));
        return new() { option_info = options };
    }

    [Handler]
    private static SCSetLanguageType SetLanguage(Call call, CSSetLanguageType request)
    {
        Refusal.Unless(Enum.IsDefined(request.language_type), EC_INVALID_LANGUAGE_TYPE);
        call.Me.Profile.Language = request.language_type;
        Neighbours.FollowLanguage(call, call.Me);
        return new() { language_type = request.language_type };
    }

    [Handler]
    private static SCSetChatMacro SetMacro(Call call, CSSetChatMacro request)
    {
        // A request without a macro gets number 0, which Store refuses.
        Store(call, call.Me.Get<Settings>().ChatMacros, request.chat_macro?.idx
            ?? 0, request.chat_macro?.text, ChatSettingsPresetTable.Get()!.Row.English.Length);
        return new();
    }

    [Handler]
    private static SCSetInviteRefuseMsg SetRefusal(Call call, CSSetInviteRefuseMsg request)
    {
        Store(call, call.Me.Get<Settings>().Refusals, request.idx, request.refuse_message, RefuseSettingsPresetTable.Get()!.Row.English.Length);
        return new();
    }

    [Handler]
    private static SCSetServerPush SetPush(Call call, CSSetServerPush request)
    {
        // Keeps undefined category numbers out of the stored set.
        Refusal.Unless(request.server_push is { } push && Enum.IsDefined(push.category), EC_WRONG_ARGUMENT);
        var muted = call.Me.Get<Settings>().MutedPushes;
        // The set is the reverse of the switch: on removes the category, off adds it. Repeating a
        // request changes nothing.
        _ = request.server_push.on_off ? muted.Remove(request.server_push.category) : muted.Add(request.server_push.category);
        return new() { server_push = request.server_push };
    }

    /// <summary>
    /// Numbers start at 1 and include count: with a count of 8, both 0 and 9 are refused.
    /// </summary>
    private static void Store(Call call, Dictionary<int, string> texts, int number, string? text, int count)
    {
        const int longest = 30;
        Refusal.If(number < 1 || number > count, EC_WRONG_ARGUMENT);
        texts[number] = call.CheckText(text, longest);
    }

    /// <summary>
    /// Fills gaps with empty texts: for a count of 3 and only number 2 stored, entries 1 and 3 are
    /// empty. Stored numbers above count are left out.
    /// </summary>
    private static IEnumerable<Options.ChatMacro> Numbered(Dictionary<int, string> texts, int count) =>
        Enumerable.Range(1, count).Select(number => new Options.ChatMacro { idx = number, text = texts.GetValueOrDefault(number, "") });
}
