using Kiv.Client.Widgets;
using Kiv.Tables;

namespace Kiv.Client.Growth;

public sealed partial class StageImplCoreLaboratory
{
    /// <summary>
    /// The data of the cores for the laboratory and its popups: the player's own cores, or those that a tutorial makes up.
    /// </summary>
    public abstract class CoreDataModel : IDisposable
    {
        public event Action<List<Core>>? OnChangedCoreInventory;
        public event Action<int>? OnChangedSelectedCorePage;
        public event Action<InventoryData.GachaItemsByDraw>? OnChangedRewardedCoresByDraw;

        public abstract List<Core> CoreInventory { get; }
        public abstract List<CorePage> CorePages { get; }

        /// <summary>The index of the main page in <see cref="CorePages"/>.</summary>
        public abstract int SelectedCorePage { get; }

        /// <param name="onReply">Gets null if no request was needed.</param>
        public abstract void SendRequestShowCoreLab(Action<SCShowCoreLab?> onReply);

        public abstract void SendRequestSelectMainPage(uint pageIndex);

        public abstract void SendRequestSetCore(uint coreId, uint slot, Action? onSucceed);

        public abstract void SendRequestLevelupCore(uint coreId, Action? onSucceed, Action? onFailed = null);

        public virtual void SendRequestUnsetCore(uint slot, Action? onSucceed) { }

        public virtual void SendRequestBuyCorePage(Action<SCBuyCorePage> onReply) { }

        public abstract long GetAmount(EMoneyType money);

        public virtual void Dispose() { }

        /// <summary>The cores on the main page; null if there is no main page.</summary>
        public List<uint>? GetMainPageCores() => CorePages.ElementAtOrDefault(SelectedCorePage)?.CoreSlots;

        /// <summary>The core's level and number of pieces. Both are 0 if the player has none.</summary>
        public (int Level, int Count) Holding(int coreId) =>
            CoreInventory.Find(core => core.ID == coreId) is { } held ? ((int)held.CoreLevel, (int)held.Count) : default;

        public void UpdateCoreInventory() => OnChangedCoreInventory.SafeInvoke(CoreInventory);

        protected void TellOfPage(int index) => OnChangedSelectedCorePage.SafeInvoke(index);

        protected void TellOfDraw(InventoryData.GachaItemsByDraw draw) => OnChangedRewardedCoresByDraw.SafeInvoke(draw);

        public sealed class Core
        {
            public uint ID { get; init; }

            /// <summary>0 if the player has only pieces of the core.</summary>
            public uint CoreLevel { get; set; }
            public uint Count { get; set; }
        }

        public sealed class CorePage
        {
            public uint PageIndex { get; init; }

            /// <summary>The core in each slot; 0 for an empty slot.</summary>
            public List<uint> CoreSlots { get; init; } = [];
        }
    }

    /// <summary>The player's own cores. Follows the changes in the client's data until it is disposed.</summary>
    public sealed class ServerDataModel : CoreDataModel
    {
        public ServerDataModel()
        {
            Lab.CoreInventory.OnChanged += OnInventory;
            Lab.SelectedCorePage.OnChanged += TellOfPage;
            DataManager.Inventory.CustomData.RewardedCoresByDraw.OnChanged += TellOfDraw;
        }

        public override List<Core> CoreInventory =>
            Lab.CoreInventory.Value.ConvertAll(core => new Core { ID = core.core_id, CoreLevel = core.core_level, Count = core.core_count });

        public override List<CorePage> CorePages =>
            Lab.CorePages.Value.ConvertAll(page => new CorePage { PageIndex = page.page_number, CoreSlots = [.. page.core_slot] });

        public override int SelectedCorePage => Lab.SelectedCorePage;

        private static InventoryData.ServerDataDef Lab => DataManager.Inventory.ServerData;

        public override void SendRequestShowCoreLab(Action<SCShowCoreLab?> onReply) => Server.SendRequestShowCoreLab(onReply);

        public override void SendRequestSelectMainPage(uint pageIndex) => Server.SendRequestSelectMainPage(pageIndex);

        public override void SendRequestSetCore(uint coreId, uint slot, Action? onSucceed) => Server.SendRequestSetCore(coreId, slot, onSucceed);

        public override void SendRequestUnsetCore(uint slot, Action? onSucceed) => Server.SendRequestUnsetCore(slot, onSucceed);

        public override void SendRequestBuyCorePage(Action<SCBuyCorePage> onReply) => Server.SendRequestBuyCorePage(onReply);

        public override void SendRequestLevelupCore(uint coreId, Action? onSucceed, Action? onFailed = null) =>
            Server.SendRequestLevelupCore(coreId, onSucceed, _ => onFailed?.Invoke());

        public override long GetAmount(EMoneyType money) => DataTableWrapper.GetMoneyQuantity(money);

        public override void Dispose()
        {
            Lab.CoreInventory.OnChanged -= OnInventory;
            Lab.SelectedCorePage.OnChanged -= TellOfPage;
            DataManager.Inventory.CustomData.RewardedCoresByDraw.OnChanged -= TellOfDraw;
        }

        private void OnInventory(List<PbCore> cores) => UpdateCoreInventory();
    }

    /// <summary>
    /// The cores of a tutorial. Every request succeeds at once and costs nothing. The tutorial itself removes the used pieces.
    /// </summary>
    public sealed class CustomizedDataModel : CoreDataModel
    {
        private List<Core> _cores = [];
        private List<CorePage> _pages = [];
        private int _mainPage;
        private long _virir;
        private Action<SCShowCoreLab?>? _replyShowCoreLab;

        public override List<Core> CoreInventory => _cores;
        public override List<CorePage> CorePages => _pages;
        public override int SelectedCorePage => _mainPage;

        public void SetCoreInventory(List<Core> cores) => _cores = cores;

        public void SetCorePages(List<CorePage> pages) => _pages = pages;

        public void SetSelectedCorePage(int index) => TellOfPage(_mainPage = index);

        public void SetVirir(long amount) => _virir = amount;

        /// <summary>Answers the laboratory's first request. The laboratory is shown only after this answer.</summary>
        public void ReplyRequestShowCoreLab() => Interlocked.Exchange(ref _replyShowCoreLab, null)?.Invoke(null);

        public void AddCore(uint coreId, uint count, bool isDecrease = false)
        {
            if (_cores.Find(core => core.ID == coreId) is { } held)
                held.Count = isDecrease ? held.Count - Math.Min(count, held.Count) : held.Count + count;
            else
                _cores.Add(new Core { ID = coreId, Count = count });
            UpdateCoreInventory();
        }

        public void RewardGacha(InventoryData.GachaItemsByDraw draw)
        {
            foreach (var item in draw.Items.Concat(draw.BonusItems))
                AddCore((uint)item.ItemID, (uint)item.Count);
            TellOfDraw(draw);
        }

        public override void SendRequestShowCoreLab(Action<SCShowCoreLab?> onReply) => _replyShowCoreLab = onReply;

        public override void SendRequestSelectMainPage(uint pageIndex) => SetSelectedCorePage((int)pageIndex);

        public override void SendRequestSetCore(uint coreId, uint slot, Action? onSucceed)
        {
            _pages[_mainPage].CoreSlots[(int)slot] = coreId;
            onSucceed?.Invoke();
        }

        public override void SendRequestLevelupCore(uint coreId, Action? onSucceed, Action? onFailed = null)
        {
            var held = _cores.Find(core => core.ID == coreId);
            held?.CoreLevel += 1;
            (held == null ? onFailed : onSucceed)?.Invoke();
        }

        public override long GetAmount(EMoneyType money) => money == EMoneyType.kVirir ? _virir : 0;
    }

    public sealed class CoreLabParams : StageContext
    {
        /// <summary>The cores to show; null for the player's own.</summary>
        public CoreDataModel? DataModel { get; init; }

        /// <summary>The grade whose cores are listed; 0 lets the screen choose.</summary>
        public int SelectedTab { get; init; }
        public float CoreListScrollPosition { get; init; }
    }
}
