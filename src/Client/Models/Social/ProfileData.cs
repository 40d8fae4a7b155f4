/*
 * Stores the profiles, article pages and profile news that the server sends, ready for screens to
 * read. The profile and article callbacks merge each message into the dictionaries of
 * CustomDataDef and then call Renotify, because a change inside a dictionary isn't an assignment
 * to its field. The player's own profile also updates the picture fields of the user data. Won
 * trophies take another path: they are kept both in memory and in the device's preferences, so
 * they outlast the session.
 */
using System.Text.Json;
using Kiv.Tables.Economy.Rewards;

namespace Kiv.Client.Models;

/// <summary>The profiles that screens have requested, the message board, and the news on the player's own profile.</summary>
public static class ProfileData
{
    public enum EProfileNewTagType { kReceivedFlowerGift, kMessageBoard }

    public sealed class ServerDataDef : ServerDataBase
    {
        public readonly DataField<PbUserProfile> LastReceivedUserProfile = new(Manager.Callbacks.OnReceivedUserProfile, true);
        public readonly DataField<SCArticleList> ReceivedArticleList = new(Manager.Callbacks.OnReceivedArticleList, true);
        public readonly DataField<SCShowAchievement> MyAchievementData = new(Manager.Callbacks.OnReceivedMyAchievementList, true);
        public readonly DataField<SCSendFlower> LastReceivedSendFlower = new();
        public readonly DataField<SCSocialNotification> ReceiveSocialNotification = new();
    }

    public sealed class CustomDataDef : CustomDataBase
    {
        /// <summary>The keys are login ids.</summary>
        public readonly DataField<Dictionary<string, PbUserProfile>> UserProfiles = new();
        public readonly DataField<int> LastReceivedPageNum = new();
        public readonly DataField<int> LastReceivedArticleCount = new();
        /// <summary>
        /// Each successful article reply replaces it, so a reply without a notice sets it to null.
        /// </summary>
        public readonly DataField<PbArticle?> NoticeArticle = DataField<PbArticle?>.Optional();

        /// <summary>The articles of all pages that have arrived so far. The keys are the articles' indexes.</summary>
        public readonly DataField<Dictionary<int, PbArticle>> ArticleDataMap = new();
        public readonly DataField<List<StReplayInfo>> LastReceivedReplayInfos = new();

        /// <summary>
        /// For each kind of news, the time at which the oldest unseen news arrived. It is 0 if the player has seen everything.
        /// </summary>
        public readonly DataField<Dictionary<EProfileNewTagType, long>> ReceivedNewDataTimestamp = new();

        /// <summary>Trophies that the client has still to announce. They are also stored on the device.</summary>
        public readonly DataField<List<SCAchievementNotification>> AchievedTrophyList = new();
        public readonly DataField<bool> AnyAvailableAchievementRewardForMe = new();
        public readonly DataField<string> LastUserSentFlower = new();

        public PbUserProfile? GetMyProfile() => UserProfiles.Value.GetValueOrDefault(DataManager.User.ServerData.LoginID);

        /// <summary>
        /// Null if the player's own profile isn't stored or names no partner.
        /// </summary>
        public string? GetMyPartnerLoginID() => GetMyProfile()?.partner_profile?.open_id;
    }

    public sealed class Manager : DataManagerImplBase<ServerDataDef, CustomDataDef>
    {
        /// <summary>
        /// Changing this key would leave trophies stored under the old one unread.
        /// </summary>
        private const string AchievedTrophiesKey = "AchievedTrophies";

        public void ClearUserProfiles() => CustomData.UserProfiles.Value.Clear();

        public void UpdateAchievedTrophyList(SCAchievementNotification message)
        {
            // Reading the stored list first matters, because saving overwrites it. With A stored
            // by an earlier session and B in the message, the result is A, B; without this line, A
            // could be lost.
            LoadAchievedTrophyList();
            SaveAchievedTrophyList([.. CustomData.AchievedTrophyList.Value, message]);
            CustomData.AnyAvailableAchievementRewardForMe.Value = message.available_reward;
        }

        /// <summary>Adds the trophies that an earlier session has won but not announced.</summary>
        public void LoadAchievedTrophyList() => CustomData.AchievedTrophyList.Value =
            JsonHelper.ReadOrDefault<List<SCAchievementNotification>>(PlayerPreferences.GetString(AchievedTrophiesKey)) ?? [];

        /// <summary>
        /// Replaces both copies instead of adding to them. An empty list therefore clears the
        /// trophies on the device and in memory.
        /// </summary>
        public void SaveAchievedTrophyList(List<SCAchievementNotification> trophies)
        {
            PlayerPreferences.Set(AchievedTrophiesKey, JsonSerializer.Serialize(trophies));
            CustomData.AchievedTrophyList.Value = trophies;
        }

        public long GetReceivedNewDataTimestamp(EProfileNewTagType type) => CustomData.ReceivedNewDataTimestamp.Value.GetValueOrDefault(type);

        public bool IsActiveReceivedNewTag(EProfileNewTagType type) => GetReceivedNewDataTimestamp(type) > 0;

        /// <summary>
        /// Keeps the first time until it is reset: news at 500 and then at 800 leaves 500. After
        /// ResetReceivedNewTag has stored 0, news at 900 stores 900.
        /// </summary>
        public void UpdateReceivedNewDataTimestamp(EProfileNewTagType type, long timestamp) =>
            SetNewDataTimestamp(type, GetReceivedNewDataTimestamp(type) is not 0 and var earlier ? earlier : timestamp);

        public void ResetReceivedNewTag(EProfileNewTagType type) => SetNewDataTimestamp(type, 0);

        private void SetNewDataTimestamp(EProfileNewTagType type, long timestamp)
        {
            CustomData.ReceivedNewDataTimestamp.Value[type] = timestamp;
            CustomData.ReceivedNewDataTimestamp.Renotify();
        }

        internal static class Callbacks
        {
            private static CustomDataDef Held => DataManager.Profiles.CustomData;

            /// <summary>The server sends a profile in several parts, which are merged here.</summary>
            public static void OnReceivedUserProfile(PbUserProfile? profile)
            {
                if (profile?.openid == null)
                    return;
                // Takes the older profile out and fills gaps in the new message from it: if the
                // first message had social_data and this one has only game_data, the result has
                // both. A part in the new message wins, and the other fields come from the new
                // message alone.
                if (Held.UserProfiles.Value.Remove(profile.openid, out var cached))
                {
                    profile.social_data ??= cached.social_data;
                    profile.game_data ??= cached.game_data;
                }
                if (DataManager.User.IsMe(profile.openid))
                {
                    var user = DataManager.User.ServerData;
                    Follow(user.ProfileUrl, profile.platform_picture ?? "");
                    Follow(user.UploadedPictureUrl, profile.uploaded_picture_url ?? "");
                    Follow(user.ProfileImageIndex, profile.profile_image_idx);
                }
                Held.UserProfiles.Value[profile.openid] = profile;
                Held.UserProfiles.Renotify();
            }

            public static void OnReceivedArticleList(SCArticleList reply)
            {
                if (reply.result != ErrorCode.EC_OK)
                    return;
                Held.LastReceivedArticleCount.Value = reply.article_count;
                Held.LastReceivedPageNum.Value = reply.page_number;
                Held.NoticeArticle.Value = reply.notice_article;
                // The index is the key, so a page that is fetched again overwrites its articles
                // and doesn't double them.
                foreach (var article in reply.article_list)
                    Held.ArticleDataMap.Value[article.article_index] = article;
                Held.ArticleDataMap.Renotify();
            }

            public static void OnReceivedMyAchievementList(SCShowAchievement reply)
            {
                // The next reward belongs to the level above the current one: at reward_level 3,
                // row 4 is checked against total_count. If there is no such row, the flag keeps
                // its value.
                if (reply.result == ErrorCode.EC_OK && RewardAchievementTable.GetTableRow(reply.reward_level + 1) is { } next)
                    Held.AnyAvailableAchievementRewardForMe.Value = next.IsClaimable(reply.total_count);
            }

            private static void Follow<T>(DataField<T> field, T value)
            {
                // Leaves an equal value alone, so a profile that arrives again unchanged doesn't
                // set the user's fields anew.
                if (!EqualityComparer<T>.Default.Equals(field.Value, value))
                    field.Value = value;
            }
        }
    }
}
