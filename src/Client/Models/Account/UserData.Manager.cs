/*
 * Keeps the player's balances, ranked profiles, borders and notification badges up to date.
 * Balances go through GetMoneyByType, which maps a money type to its field, so that the update
 * methods share one mapping. Updates that come as items pass through ApplyMoneyItem, which writes
 * the data silently, and UpdateMoney then announces the badge refresh. The nested callbacks carry
 * changes over to other data managers or take them from server messages.
 */
using System.Security.Cryptography;
using System.Text;
using Kiv.Tables;
using Kiv.Tables.Economy;
using Kiv.Tables.Items;

namespace Kiv.Client.Models;

public static partial class UserData
{
    public sealed partial class Manager : DataManagerImplBase<ServerDataDef, CustomDataDef>, IWallet
    {
        public bool IsValid => !string.IsNullOrEmpty(ServerData.LoginID);

        /// <summary>Names the player in the keys and files that the client stores on this device.</summary>
        public string LoginIDHash => IsValid ? Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(ServerData.LoginID.Value))) : "";

        /// <summary>
        /// The wallet interface is implemented explicitly, so these plain numbers are visible only
        /// through IWallet; other code reads the observable fields in ServerData.
        /// </summary>
        long IWallet.Virir => ServerData.Virir;
        long IWallet.Cash => ServerData.Cash;
        long IWallet.SkillPowder => ServerData.SkillPowder;
        long IWallet.CharacterPowder => ServerData.CharacterPowder;
        long IWallet.CorePowder => ServerData.CorePowder;
        long IWallet.Diamond => ServerData.Diamond;
        long IWallet.PetPowder => ServerData.PetPowder;

        public bool IsMe(string? loginID) => loginID == ServerData.LoginID.Value;

        /// <summary>Returns null for money whose balance the client doesn't store.</summary>
        public DataField<long>? GetMoneyByType(EMoneyType type) => type switch
        {
            EMoneyType.kVirir => ServerData.Virir,
            EMoneyType.kCash => ServerData.Cash,
            EMoneyType.kExp => ServerData.Exp,
            EMoneyType.kSuperSkillPowder => ServerData.SkillPowder,
            EMoneyType.kCharacterPowder => ServerData.CharacterPowder,
            EMoneyType.kCorePowder => ServerData.CorePowder,
            EMoneyType.kDiamond => ServerData.Diamond,
            EMoneyType.kPetPowder => ServerData.PetPowder,
            EMoneyType.kRedVirir => DataManager.MMUser.ServerData.MMVirir,
            _ => null,
        };

        /// <param name="value">The new balance.</param>
        public void UpdateMoney(EMoneyType type, long value)
        {
            // Nothing is assigned for a type without a stored balance, but the badge refresh below
            // is announced all the same.
            GetMoneyByType(type)?.Value = value;
            CustomData.OnRefreshNewTag.Announce(type.ToItemID());
        }

        public void UpdateMoney(PbMoneyInfo? moneyInfo)
        {
            // A missing message leaves the balance as it is.
            if (moneyInfo != null)
                UpdateMoney((EMoneyType)moneyInfo.type, moneyInfo.count);
        }

        public void UpdateMoney(PbAddedItem item, ItemTable.ItemData tableItem)
        {
            // Items that are no money are ignored here. For money, Type2 of the table row is the
            // money type, which is turned into an item id for the announcement.
            if (ApplyMoneyItem(item, tableItem))
                CustomData.OnRefreshNewTag.Announce(((EMoneyType)tableItem.Type2).ToItemID());
        }

        /// <summary>
        /// Returns null if the player has no profile for this mode.
        /// </summary>
        public PbLadderProfile? GetLadderProfile(RankingMode rankingMode) =>
            ServerData.LadderProfiles.Value.Find(profile => profile.ranking_mode == rankingMode);

        /// <summary>
        /// Returns the ranked profile with the highest rating, whatever its tier. A player without ranked profiles gets the profile of
        /// casual matches.
        /// </summary>
        public PbLadderProfile? GetBestLadderProfile() =>
            ServerData.LadderProfiles.Value.Where(profile => profile.ladder_tier != LadderTierType.LADDER_UNRANK).MaxBy(profile => profile.ladder_rating)
            ?? GetLadderProfile(RankingMode.RM_LADDER_CASUAL);

        /// <summary>
        /// Adds the border or updates the one already owned, so an id occurs only once through this
        /// method. Either way the border is marked as new, even if it was only extended.
        /// </summary>
        public void UpdateProfileBorder(int borderItemId, long expires, bool expiresSpecified)
        {
            var borders = ServerData.ProfileBoxBorders.Value;
            var border = borders.Find(owned => owned.id == borderItemId);
            if (border == null)
                borders.Add(border = new PbProfileBox.PbProfileBorder { id = borderItemId });
            // An expiry that isn't specified is cleared rather than left alone; otherwise a border
            // that had a limit would keep its old end.
            if (expiresSpecified)
                border.expires = expires;
            else
                border.Resetexpires();
            ServerData.ProfileBoxBorders.Renotify();
            CustomData.NewProfileBoxBorders.Value.Add(borderItemId);
            CustomData.NewProfileBoxBorders.Renotify();
        }

        /// <summary>
        /// Clears only the marks for new borders. The borders themselves stay owned.
        /// </summary>
        public void ResetProfileBorder()
        {
            CustomData.NewProfileBoxBorders.Value.Clear();
            CustomData.NewProfileBoxBorders.Renotify();
        }

        /// <summary>
        /// The ban is over at the stored second itself, since the comparison is strict.
        /// </summary>
        public bool IsChatBanned() => ServerTime.UtcNow.ToTimestamp() < ServerData.ChatBannedUntilTs;

        public string GetMonsterModeMeshKey() => $"mm{ServerData.LoginID.Value}";

        /// <summary>Removes the club's badge in the lobby once no badge inside the club is left.</summary>
        public void RefreshClubNotificationAtLobby()
        {
            // This only ever switches the badge off. Either one of the waiting list and attendance
            // badges keeps it on.
            if (CustomData.IsClubNotificationAtLobby && !CustomData.IsClubWaitingListNotificationAtClub && !CustomData.IsClubAttendanceNotificationAtClub)
                CustomData.IsClubNotificationAtLobby.Value = false;
        }

        /// <summary>Sets the level and balance without notifying the lobby. Returns false if the item is no money.</summary>
        internal bool ApplyMoneyItem(PbAddedItem item, ItemTable.ItemData tableItem)
        {
            // Checked before anything is written, so a rejected item changes neither level nor
            // balance.
            if (tableItem.Type1 != (int)EItemType1.kMoney || item.item == null)
                return false;
            // The level is an optional field of the message. Without this check an item that
            // leaves it out would overwrite the level with the default value.
            if (item.ShouldSerializeuser_level())
                ServerData.Level.Value = item.user_level;
            // The count is the new balance, not an amount to add: with 100 stored and a count of
            // 130, the balance becomes 130.
            GetMoneyByType((EMoneyType)tableItem.Type2)?.Value = item.item.item_count;
            return true;
        }

        internal static class Callbacks
        {
            /// <summary>
            /// Copies the new value into the player's own entry among the profiles, if there is
            /// one, so that both places agree.
            /// </summary>
            public static void OnChangeUploadedImageUrl(string url) => DataManager.Profiles.CustomData.GetMyProfile()?.uploaded_picture_url = url;

            public static void OnChangeProfileImageIndex(int index) => DataManager.Profiles.CustomData.GetMyProfile()?.profile_image_idx = index;

            public static void OnProfileBorderImageIndexChanged(int border)
            {
                // Choosing a border takes away its mark as new. Remove returns false for a border
                // without the mark, and then nobody is notified.
                var newBorders = DataManager.User.CustomData.NewProfileBoxBorders;
                if (newBorders.Value.Remove(border))
                    newBorders.Renotify();
            }

            public static void OnMatchResult(SCMatchResult message)
            {
                // Results are ordered by player index. An index outside the list gives null, and
                // the balance then stays as it is.
                var mine = message.results.ElementAtOrDefault(DataManager.Match.CustomData.Data.Value.PlayerIndex);
                if (mine != null && mine.ShouldSerializediamond())
                    DataManager.User.ServerData.Diamond.Value = mine.diamond;
            }

            /// <summary>
            /// OfType drops the entries for which Create returns null, so the list holds only
            /// usable slots, sorted by slot number.
            /// </summary>
            public static void OnChangeDailyShopInfo(List<DailyShopInfo> infos) => DataManager.User.CustomData.DailyShopInfos.Value =
                [.. infos.Select(DailySlotInfo.Create).OfType<DailySlotInfo>().OrderBy(slot => slot.Info.slot)];
        }
    }
}
