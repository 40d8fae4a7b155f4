/*
 * Holds the player's level, stage progress, ticket time and shop packages for the Monster Mode.
 * Money isn't kept here: the manager finds the balance in the main user model and reads or writes
 * it there, so both modes see one amount. Two server fields have handlers that fill CustomDataDef,
 * one copying the ticket time and the other turning the package list into a dictionary by shop id.
 * The inventory of the Monster Mode calls UpdateMoney for the items it receives.
 */
using Kiv.Tables;
using Kiv.Tables.Items;

namespace Kiv.Client.Models;

/// <summary>The player's progress in the Monster Mode.</summary>
public static class MMUserData
{
    /// <param name="MaxPurchaseCount">0 means no limit.</param>
    public sealed record EnablePackageInfo(int MMShopID, int PurchaseCount, int MaxPurchaseCount)
    {
        /// <summary>
        /// With a limit of 3, a package is open after 2 purchases and closed after 3.
        /// </summary>
        public bool IsEnable => MaxPurchaseCount == 0 || PurchaseCount < MaxPurchaseCount;
    }

    public sealed class ServerDataDef : ServerDataBase
    {
        public readonly DataField<PbMMUser> MMUser = new();
        public readonly DataField<int> CurrentCharacterId = new();
        public readonly DataField<int> MMLevel = new();
        public readonly DataField<long> MMExp = new();
        public readonly DataField<long> MMVirir = new();
        public readonly DataField<long> LastTicketRefreshTsFromServer = new(Manager.Callbacks.OnServerTicketRefreshTsDataChanged, true);
        public readonly DataField<int> CurrentChapter = new();
        public readonly DataField<int> CurrentStage = new();
        public readonly DataField<bool> IsContinuedGame = new();
        public readonly DataField<int> MaxChapter = new();
        public readonly DataField<int> MaxStage = new();

        /// <summary>The stages for which the player has already taken the reward for the first clear.</summary>
        public readonly DataField<List<int>> StageClearRewardHistory = new();
        public readonly DataField<List<SCMMShopEnablePackage.Entry>> EnablePackageList = new(Manager.Callbacks.OnEnablePackage, false);
    }

    public sealed class CustomDataDef : CustomDataBase
    {
        /// <summary>The player's level before the current run.</summary>
        public readonly DataField<int> BackupMMLevel = new();
        /// <summary>
        /// Takes the server's time whenever the handler of LastTicketRefreshTsFromServer runs,
        /// which overwrites a value set locally.
        /// </summary>
        public readonly DataField<long> LastTicketRefreshTsFromClient = new();
        public readonly DataField<bool> IsNewChapterOpen = new();
        public readonly DataField<Dictionary<int, EnablePackageInfo>> EnablePackages = new();

        /// <summary>The same balance as outside the Monster Mode.</summary>
        public long Diamond
        {
            get => DataManager.User.ServerData.Diamond;
            set => DataManager.User.ServerData.Diamond.Value = value;
        }
    }

    /// <summary>Stores money in the fields of the main user model, but doesn't refresh the marks of the main lobby.</summary>
    public sealed class Manager : DataManagerImplBase<ServerDataDef, CustomDataDef>
    {
        /// <summary>
        /// Gives the field itself, so setting its value changes the balance for the whole client.
        /// It can be null, and the callers below then read 0 or skip the write.
        /// </summary>
        public DataField<long>? GetMoneyByType(EMoneyType type) => DataManager.User.GetMoneyByType(type);

        /// <summary>
        /// Gives 0 for unknown ids and for items that aren't money, so 0 doesn't prove that the id
        /// is a currency.
        /// </summary>
        public long GetMoneyByID(int itemID) =>
            ItemTable.GetTableRow(itemID) is { Type1: (int)EItemType1.kMoney } row ? GetMoneyByType((EMoneyType)row.Type2)?.Value ?? 0 : 0;

        public void UpdateMoney(PbAddedItem item, ItemTable.ItemData tableItem) => DataManager.User.ApplyMoneyItem(item, tableItem);

        /// <summary>
        /// Sets the new total and adds nothing: with 100 held, a value of 30 leaves 30.
        /// </summary>
        public void UpdateMoney(EMoneyType type, long value) => GetMoneyByType(type)?.Value = value;

        public void UpdateMoney(PbMoneyInfo? moneyInfo)
        {
            if (moneyInfo != null)
                UpdateMoney((EMoneyType)moneyInfo.type, moneyInfo.count);
        }

        internal static class Callbacks
        {
            public static void OnServerTicketRefreshTsDataChanged(long time) => DataManager.MMUser.CustomData.LastTicketRefreshTsFromClient.Value = time;

            /// <summary>
            /// Replaces all packages, so those missing from the list are gone. DistinctBy keeps the
            /// first entry of a shop id, as ToDictionary would throw on a second: entries for shop
            /// 5 with 1 and then 2 purchases leave 1.
            /// </summary>
            public static void OnEnablePackage(List<SCMMShopEnablePackage.Entry> packages) =>
                DataManager.MMUser.CustomData.EnablePackages.Value = packages.DistinctBy(package => package.shop_id).ToDictionary(
                    package => package.shop_id, package => new EnablePackageInfo(package.shop_id, package.purchase_count, package.max_purchase_count));
        }
    }
}
