using Kiv.Client.Widgets;
using Kiv.Tables;
using Kiv.Tables.Economy.Growth;
using Kiv.Tables.Items;
using static Kiv.Client.Growth.StageImplCoreLaboratory;
using static Kiv.Client.Widgets.ProxyData_UpgradePopup;

namespace Kiv.Client.Growth;

public sealed class AcquireCorePopup : SharedAcquirementPopup
{
    private int _coreId;
    private CoreDataModel _cores = null!;
    private Action<int>? _onRisen;

    /// <param name="onRisen">Gets the new level.</param>
    public void Open(int coreId, CoreDataModel cores, Action<int> onRisen)
    {
        (_coreId, _cores, _onRisen) = (coreId, cores, onRisen);
        if (GrowthPlan.OfCore(coreId) is not { } plan)
            return;
        var count = cores.Holding(coreId).Count;
        var description = Prepare<ProxyData_CoreDescription>(EIcon.kCore, plan, count, cores.GetAmount);
        CorePopupHelper.Describe(description, coreId, level: 1, (count, plan.PiecesFrom(0)));
        Open(description.CoreName);
    }

    protected override void Confirm() => CorePopupHelper.LevelUp(_cores, _coreId, Proxy.AcquireButton, () =>
    {
        Close();
        _onRisen?.Invoke(1);
    });
}

public sealed class UpgradeCorePopup : SharedUpgradePopup
{
    private int _coreId, _level;
    private CoreDataModel _cores = null!;
    private Action<int>? _onRisen;

    /// <param name="onRisen">Gets the new level.</param>
    public void Open(int coreId, CoreDataModel cores, Action<int> onRisen)
    {
        (_coreId, _cores, _onRisen, (_level, var count)) = (coreId, cores, onRisen, cores.Holding(coreId));
        if (GrowthPlan.OfCore(coreId) is not { } plan || _level < 1 || _level >= plan.MaxLevel)
            return;
        var (current, next) = Prepare<ProxyData_CoreDescription>(EIcon.kCore, plan, _level, count, cores.GetAmount);
        CorePopupHelper.Describe(current, coreId, _level, (count, plan.PiecesFrom(_level)));
        CorePopupHelper.Describe(next, coreId, _level + 1);
        Open();
    }

    protected override void Confirm() => CorePopupHelper.LevelUp(_cores, _coreId, Proxy.UpgradeButton, () =>
    {
        Close();
        _onRisen?.Invoke(_level + 1);
    });
}

public sealed class GrindCorePopup : SharedGrindingPopup
{
    private int _coreId;
    private CoreDataModel _cores = null!;
    private Action<int>? _onGround;

    /// <param name="onGround">Gets the amount of dust that the player received.</param>
    public void Open(int coreId, CoreDataModel cores, Action<int> onGround)
    {
        (_coreId, _cores, _onGround) = (coreId, cores, onGround);
        if (GrowthPlan.OfCore(coreId) is not { } plan)
            return;
        var (level, count) = cores.Holding(coreId);
        var icon = Prepare<ProxyData_CoreIcon>(EIcon.kCore, plan, level, count);
        icon.CoreImage.Value = UIResourceWrapper.LoadCoreSprite(coreId);
        if (level < plan.MaxLevel)
            icon.SetCoreCount(count, plan.PiecesFrom(level));
        else
            icon.SetCoreCount(count);
        Open();
    }

    protected override long GetAmount(EMoneyType moneyType) => moneyType == EMoneyType.kVirir ? _cores.GetAmount(moneyType) : 0;

    protected override void Confirm(int count) => KivGameServerManager.Instance.SendRequestGrindCore(new() { core_id = (uint)_coreId, count = (uint)count },
        CloseOn<SCGrindCore>(Proxy.ExtractButton, reply =>
        {
            if (!Tell.Succeeded(reply.result))
                return;
            CorePopupHelper.TellOfChange(_cores);
            _onGround?.Invoke(reply.powder_info.delta);
        }));
}

public sealed class GrowthInfoCorePopup : SharedGrowthInfoPopup
{
    public void Open(int coreId, int level)
    {
        if (GrowthPlan.OfCore(coreId) is not { } plan)
            return;
        Open(GrowthInfoScrollItemData.EMode.kCore, plan, level, ItemTable.GetTableRow(coreId)!.Desc, UIResourceWrapper.LoadCoreSprite(coreId),
            step => (CorePopupHelper.AbilityAt(coreId, step, isSimple: true), false));
    }
}

public sealed class AcquireCoreResultPopup : SharedAcuirerementResultPopup
{
    private (int Id, int Level) _core;

    protected override EIcon PopupType => EIcon.kCore;

    public void Open(int coreId, int level)
    {
        _core = (coreId, level);
        InitializeUI();
        Open();
    }

    protected override void ShowItem() => CorePopupHelper.Describe(ShowView<ProxyData_CoreDescription>(), _core.Id, _core.Level);
}

public sealed class UpgradeCoreResultPopup : SharedUpgradeResultPopup
{
    private (int Id, int Level) _core;

    protected override EIcon PopupType => EIcon.kCore;

    /// <param name="level">The level after the change.</param>
    public void Open(int coreId, int level)
    {
        _core = (coreId, level);
        InitializeUI();
        Open();
    }

    protected override void ShowPrevItem() => CorePopupHelper.Describe(ShowView<ProxyData_CoreDescription>(), _core.Id, _core.Level - 1);

    protected override void ShowItem() => CorePopupHelper.Describe(ShowView<ProxyData_CoreDescription>(), _core.Id, _core.Level);
}

internal static class CorePopupHelper
{
    public static string AbilityAt(int coreId, int level, bool isSimple = false) =>
        CoreTable.GetTableRow(coreId) is { } row ? row.GetColoredCoreDescription(row.AbilityValue.ElementAtOrDefault(level - 1), isSimple) : "";

    public static void Describe(ProxyData_CoreDescription view, int coreId, int level, (int Owned, int Needed)? pieces = null)
    {
        view.CoreName.Value = I18N.Get(ItemTable.GetTableRow(coreId)!.Name);
        view.CoreDesc.Value = AbilityAt(coreId, level);
        view.CoreLevel.Value = I18N.Format("COMMON:WORD_LV", level);
        var icon = view.Icon.GetProxyData<ProxyData_CoreIcon>()!;
        icon.CoreImage.Value = UIResourceWrapper.LoadCoreSprite(coreId);
        icon.EnableCoreCount.Value = icon.EnableCoreCountSlider.Value = pieces != null;
        if (pieces is var (owned, needed))
            icon.SetCoreCount(owned, needed);
    }

    /// <summary>Requests the level-up. If the server refuses, the button can be used again.</summary>
    public static void LevelUp(CoreDataModel cores, int coreId, ProxyData.ButtonField button, Action onDone)
    {
        var answer = button.BusyUntil<bool>(hasRisen =>
        {
            if (!hasRisen)
                return;
            TellOfChange(cores);
            onDone();
        });
        cores.SendRequestLevelupCore((uint)coreId, () => answer(true), () => answer(false));
    }

    public static void TellOfChange(CoreDataModel cores)
    {
        DataManager.Inventory.UpdateCoreNewTags();
        cores.UpdateCoreInventory();
    }
}
