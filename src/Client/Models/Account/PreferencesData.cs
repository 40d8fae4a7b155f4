/*
 * Keeps the account's settings and its play counts per mode. Settings live in two containers, one
 * for values named as server data and one for client state, and the manager changes both.
 * Collections are filled in place and then announced with Renotify, because changing an entry
 * doesn't go through the field's setter. Play counts follow a separate path: they are read from
 * the device store on first use, changed in memory, and written back as JSON under a key that
 * contains the login id.
 */
using System.Text.Json;
using Kiv.Tables.Chat;

namespace Kiv.Client.Models;

/// <summary>The account's settings, and how often the account has played each mode on this device.</summary>
public static class PreferencesData
{
    public sealed class ServerDataDef : ServerDataBase
    {
        /// <summary>The players whose chat this player ignores. The keys are login ids.</summary>
        public readonly DataField<Dictionary<string, PbSimpleUserProfile>> ChatUserBlacklist = new();
        public readonly DataField<bool> AllowsProfile = new();
        public readonly DataField<AllowInvite> CanBePartyInvitee = new();
        public readonly DataField<bool> CanBeFriendInvitee = new();

        /// <summary>True while the account has no secondary password.</summary>
        public readonly DataField<bool> NeedSecondaryPass = new();

        /// <summary>The moment until which the player can't enter the password.</summary>
        public readonly DataField<long> SecondaryPassLock = new();
        public readonly DataField<Dictionary<ServerPushCategory, bool>> ServerPushEnableDict = new();
    }

    public sealed class CustomDataDef : CustomDataBase
    {
        /// <summary>The moment from which the client may request the ignore list again.</summary>
        public readonly DataField<long> LastRequestTimeForChatBlacklist = new();

        /// <summary>The player's chat macros. The keys are slot numbers, from 1.</summary>
        public readonly DataField<SortedList<int, string>> ChatMacro = new();
        public readonly DataField<SortedList<int, string>> RefusalMessages = new();
        /// <summary>
        /// True once the play counts have been read from the device. GetMatchingCountPref reads
        /// them while this is false.
        /// </summary>
        public readonly DataField<bool> LoadGameModePref = new();
        public readonly DataField<GameModePreference> GameModePref = new();
    }

    public sealed class GameModePreference
    {
        public List<MatchingCountPref> MatchingCountPrefs { get; init; } = [];

        public sealed class MatchingCountPref
        {
            public int Mode { get; init; }
            public int PlayCount { get; set; }
        }
    }

    public sealed class Manager : DataManagerImplBase<ServerDataDef, CustomDataDef>
    {
        public const int INTERVAL_CHAT_IGNORELIST = 30;
        /// <summary>
        /// Three days in seconds, 72 * 3600 = 259200, added to the current timestamp when the lock
        /// is set.
        /// </summary>
        public const int SECONDARY_PASS_LOCK_TIME = 72 * 60 * 60;
        /// <summary>
        /// Built anew on each access, so reading and saving use the key of the login id that is
        /// current at that moment.
        /// </summary>
        private string GameModePrefKey => GetGameModePrefKey(DataManager.User.ServerData.LoginID);

        public void ReplaceChatBlacklist(IEnumerable<PbSimpleUserProfile> blacklist)
        {
            ServerData.ChatUserBlacklist.Reset();
            // A repeated login id overwrites the earlier entry, and profiles without an id share
            // the empty key.
            foreach (var profile in blacklist)
                ServerData.ChatUserBlacklist.Value[profile.openid ?? ""] = profile;
            ServerData.ChatUserBlacklist.Renotify();
            CustomData.LastRequestTimeForChatBlacklist.Value = ServerTime.UtcNow.ToTimestamp() + INTERVAL_CHAT_IGNORELIST;
        }

        /// <summary>An empty text brings back the slot's preset text.</summary>
        public void AddChatMacro(Options.ChatMacro chatMacro) =>
            SetSlot(CustomData.ChatMacro, chatMacro.idx, chatMacro.text, ChatSettingsPresetTable.GetTableRow(chatMacro.idx - 1)?.Text);

        /// <inheritdoc cref="AddChatMacro"/>
        public void AddRefusalMessage(int index, string? refusalMessage) =>
            SetSlot(CustomData.RefusalMessages, index, refusalMessage, RefuseSettingsPresetTable.GetTableRow(index - 1)?.Text);

        /// <summary>
        /// The comparison is strict, so the lock has ended at the stored second itself.
        /// </summary>
        public bool IsSecondaryPassLock() => ServerTime.UtcNow.ToTimestamp() < ServerData.SecondaryPassLock;

        public void SetSecondaryPassLock() => ServerData.SecondaryPassLock.Value = ServerTime.UtcNow.ToTimestamp() + SECONDARY_PASS_LOCK_TIME;

        public string GetGameModePrefKey(string? loginID) => $"GAMEMODE_MATCHINGCOUNT_PREFS_{loginID.ReplaceIfNullOrEmpty("Empty")}";

        /// <summary>
        /// Gives a new, empty preference if nothing usable is stored or the stored text has no
        /// list. It sets the loaded flag but doesn't store the result, so the caller must assign it
        /// to GameModePref.
        /// </summary>
        public GameModePreference LoadGameModePreference()
        {
            var stored = JsonHelper.ReadOrDefault<GameModePreference>(DeviceStore.Instance.GetString(GameModePrefKey));
            CustomData.LoadGameModePref.Value = true;
            return stored?.MatchingCountPrefs != null ? stored : new GameModePreference();
        }

        public void SaveGameModePreference() => DeviceStore.Instance.Set(GameModePrefKey, JsonSerializer.Serialize(CustomData.GameModePref.Value));

        /// <summary>
        /// Returns null for a mode that has no count yet. The entry returned is the stored object,
        /// so changing it changes the preference.
        /// </summary>
        public GameModePreference.MatchingCountPref? GetMatchingCountPref(int modeID)
        {
            if (!CustomData.LoadGameModePref)
                CustomData.GameModePref.Value = LoadGameModePreference();
            return CustomData.GameModePref.Value.MatchingCountPrefs.Find(count => count.Mode == modeID);
        }

        public void IncreaseMathcingCount(int modeID, bool immediateSave)
        {
            // The lookup must come first, since it also loads the stored counts; the new entry is
            // then added to the loaded list. Without an immediate save the count stays in memory
            // until the next save.
            if (GetMatchingCountPref(modeID) is { } count)
                count.PlayCount++;
            else
                CustomData.GameModePref.Value.MatchingCountPrefs.Add(new() { Mode = modeID, PlayCount = 1 });
            if (immediateSave)
                SaveGameModePreference();
        }

        /// <summary>
        /// Falls back from the given text to the preset and then to an empty string. Slots count
        /// from 1 and preset rows from 0, so slot 1 with an empty text takes the text of row 0.
        /// </summary>
        private static void SetSlot(DataField<SortedList<int, string>> slots, int slot, string? text, string? preset)
        {
            slots.Value[slot] = text.ReplaceIfNullOrEmpty(preset) ?? "";
            slots.Renotify();
        }
    }
}
