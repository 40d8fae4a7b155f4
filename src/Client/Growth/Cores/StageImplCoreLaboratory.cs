using Kiv.Client.Lobby;
using Kiv.Client.Widgets;
using Kiv.Engine.Ui;
using Kiv.Tables;
using Kiv.Tables.Economy;
using Kiv.Tables.Economy.Growth;
using Kiv.Tables.Economy.Shops;

namespace Kiv.Client.Growth;

/// <summary>
/// The screen in which the player upgrades cores and puts them into the slots of pages. A core in a slot disappears from the list.
/// </summary>
[LobbyScreen(ELobbyScreen.kCoreLab)]
public sealed partial class StageImplCoreLaboratory() : GrowthScreen(UISlotType.kCoreLaboratory)
{
    private ProxyData_CoreLaboratory _view = null!;
    private CoreDataModel _cores = null!;
    private CoreDataModel? _givenModel;
    private int _grade;
    private int? _selectedCore;
    private float _scrollPosition;

    private List<int> MainPage => _cores.GetMainPageCores()?.ConvertAll(id => (int)id) ?? [];

    public override void Open(StageContext? context)
    {
        base.Open(context);
        var start = context as CoreLabParams ?? new CoreLabParams();
        _cores = (_givenModel = start.DataModel) ?? new ServerDataModel();
        if (_givenModel == null)
            Disposables.Add(_cores);
        _cores.SendRequestShowCoreLab(WhileOpen<SCShowCoreLab?>(reply =>
        {
            if (reply is null or { result: ErrorCode.EC_OK })
                InitializeUI(start);
            else
                Refuse(reply.result);
        }));
    }

    public void SelectGradeTab(int grade)
    {
        if (!IsVisible || grade < 1)
            return;
        _view.CoreGradeToggle.Choose((_grade = grade) - 1);
        _view.CoreList.Value = [];
        Refresh();
    }

    protected override StageContext Remember() => new CoreLabParams { DataModel = _givenModel, SelectedTab = _grade, CoreListScrollPosition = _scrollPosition };

    private void Refuse(ErrorCode result)
    {
        // The top bar has no back button yet, so a step back isn't possible.
        UISceneManager.Rewind(StageEnum.kLobby);
        if (result == ErrorCode.EC_GAME_GAME_MODE_NOT_AVAILABLE)
            Tell.Lock(EUnlockIdForContents.kCoreLaboratory);
        else
            Tell.Box(result);
    }

    private void InitializeUI(CoreLabParams start)
    {
        _view = ShowView<ProxyData_CoreLaboratory>("CORE:WORD_CORE_LABORATORY", StageImplEncyclopedia.EPage.kCoreLab, EMoneyType.kCorePowder);
        _view.ButtonGotoGachaRoom.Value = () => GoToGacha(EGachaIds.kGachaOneCore);
        _view.ButtonShowAbility.Value = ShowAbility;
        _selectedCore = null;
        _view.AbilityMiniPopup.Value = () => _view.ActiveAbilityInfo.Value = false;
        _view.CoreGradeToggle.OnChangedToggleEvent = () => SelectGradeTab(_view.CoreGradeToggle.GetSelectedIndex() + 1);
        _view.CoreList.OnScrollPosChanged = (position, _) => _scrollPosition = position;
        Listen(_cores);
        Watch(Inventory.CustomData.NewTagList, Refresh);
        SelectGradeTab(Math.Max(start.SelectedTab, 1));
        // A new visit begins at the first core that the player can raise. A player who comes back finds the list where they left it.
        if (start.SelectedTab == 0 && _view.CoreList.Value!.FindIndex(static row => row is CoreListScrollItemData { Upgradable: true }) is > 0 and var first)
            _view.CoreList.JumpDataIndex(first, scrollerOffsetRatio: 0.1f);
        else
            _view.CoreList.ScrollPosition(start.CoreListScrollPosition);
    }

    private void Listen(CoreDataModel cores)
    {
        Action<List<CoreDataModel.Core>> onInventory = _ => Refresh();
        Action<int> onPage = _ => Select(null);
        Action<InventoryData.GachaItemsByDraw> onDraw = _ => Select(null);
        cores.OnChangedCoreInventory += onInventory;
        cores.OnChangedSelectedCorePage += onPage;
        cores.OnChangedRewardedCoresByDraw += onDraw;
        OnClose(() =>
        {
            cores.OnChangedCoreInventory -= onInventory;
            cores.OnChangedSelectedCorePage -= onPage;
            cores.OnChangedRewardedCoresByDraw -= onDraw;
        });
    }

    private void Select(int? coreId)
    {
        _selectedCore = coreId == _selectedCore ? null : coreId;
        if (IsVisible)
            Highlight(null);
        Refresh();
    }

    private void Choose(int coreId)
    {
        Select(coreId);
        LeadOn();
    }

    /// <summary>Moves the focus to a slot for the selected core, if possible to an empty one.</summary>
    private void LeadOn()
    {
        if (IsVisible)
            _view.CoreSlotSets.Where(static slot => slot.ActiveSettableMark).MinBy(static slot => slot.ActiveSetRoot.Value)?.ButtonUnset.LeadOn?.Invoke();
    }

    private void ShowAcquired(int coreId, int level)
    {
        // A player with a mouse clicks on the new core next, and a click on a selected core would deselect it.
        if (EventSystem.Current is { ShowsFocus: true } && coreId != _selectedCore)
            Select(coreId);
        Own(new AcquireCoreResultPopup { OnClosed = LeadOn }).Open(coreId, level);
    }

    private void Refresh()
    {
        if (!IsVisible)
            return;
        var listed = ListedCores();
        _view.CoreList.Refill(listed.Where(core => core.Item.Grade == _grade));
        foreach (var (index, mark) in _view.EnableCoreGradeNewTags.Index())
            mark.Value = listed.Exists(core => core.Item.Grade == index + 1 && Inventory.IsNewCore(core.CoreID));
        var steps = CoreTable.Get()!.Keys.Sum(id => GrowthPlan.OfCore(id)?.Prices.Length ?? 0);
        _view.UpgradedCoreCountText.Value = $"{_cores.CoreInventory.Sum(core => core.CoreLevel)} / {steps}";
        ShowPages();
        ShowSlots();
    }

    private List<CoreListScrollItemData> ListedCores() =>
        [.. CoreTable.Get()!.Keys.Except(MainPage).Select(Describe).OfType<CoreListScrollItemData>().OrderBy(core => (!core.Owned, core.CoreID))];

    private CoreListScrollItemData? Describe(int id)
    {
        if (GrowthPlan.OfCore(id) is not { } plan)
            return null;
        var (level, count) = _cores.Holding(id);
        var isHeld = level + count > 0;
        return new()
        {
            ContentsItemId = id, Plan = plan, Level = level, CoreCount = count, Owned = isHeld, Selected = id == _selectedCore,
            Upgradable = level < plan.MaxLevel && count >= plan.PiecesFrom(level) && _cores.GetAmount(plan.Money) >= plan.PriceFrom(level),
            SelectAction = isHeld ? () => Choose(id) : null,
            UpgradeFunction = () => Own(new UpgradeCorePopup()).Open(id, _cores, WhileOpen<int>(level => Own(new UpgradeCoreResultPopup()).Open(id, level))),
            AcquireFunction = () => Own(new AcquireCorePopup()).Open(id, _cores, WhileOpen<int>(level => ShowAcquired(id, level))),
            InfoFunction = () => Own(new GrowthInfoCorePopup()).Open(id, level: 0),
            ExtractionFunction = () =>
            {
                Own(new GrindCorePopup()).Open(id, _cores, count => ShowDust(EMoneyType.kCorePowder, count));
                GuideGrinding();
            },
        };
    }
}
