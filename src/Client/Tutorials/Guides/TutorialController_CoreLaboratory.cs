using System.Collections;
using Kiv.Client.Growth;
using Kiv.Client.Lobby;
using Kiv.Client.Shops;
using Kiv.Tables.Economy.Growth;
using Kiv.Tables.Menus;
using R3;
using static Kiv.Client.Growth.StageImplCoreLaboratory;

namespace Kiv.Client.Tutorials;

/// <summary>Fills the core laboratory and the capsules with example cores. The player's own cores and money don't change.</summary>
internal sealed class TutorialController_CoreLaboratory : IDisposable
{
    private const int SlotCount = 5;

    private readonly CustomizedDataModel _model = new();
    private readonly PopupimplGacha _capsules;
    private readonly IDisposable _replies;

    public TutorialController_CoreLaboratory()
    {
        _capsules = new PopupimplGacha(progressOf: id =>
        {
            var ((level, count), plan) = (_model.Holding(id), GrowthPlan.OfCore(id));
            return plan == null ? null : new PieceProgress(count, level, level < plan.MaxLevel ? plan.PiecesFrom(level) : null);
        });
        _model.SetCorePages([new() { CoreSlots = [.. new uint[SlotCount]] }]);
        // The screen requests its content each time it opens, also when the player returns to it from another screen.
        _replies = Observable.EveryUpdate().Subscribe(_ => _model.ReplyRequestShowCoreLab());
    }

    private static GameStageLobby Lobby => GameStageLobby.Instance;
    private static StageImplCoreLaboratory Laboratory => Lobby.GetStageImpl<StageImplCoreLaboratory>()!;

    public void OpenCoreLab()
    {
        Lobby.Screens.ForceCloseAllStageImpls();
        Laboratory.Open(new CoreLabParams { DataModel = _model });
    }

    public static void OpenGachaShop() => Lobby.Screens.OpenAlone(ELobbyScreen.kGacha, command: ELobbyCommandType.kOpenGachaGrowth);

    public void RewardGacha(GachaDraw draw, InventoryData.GachaItemsByDraw cores)
    {
        _model.RewardGacha(cores);
        _capsules.Show(draw, [.. cores.Items, .. cores.BonusItems]);
    }

    public IEnumerator WaitUntilOpenAllCapsules()
    {
        var areOpen = false;
        using var heard = Observable.FromEvent(open => _capsules.AllCapsuleOpened += open, open => _capsules.AllCapsuleOpened -= open)
            .Subscribe(_ => areOpen = true);
        using var request = new TargetRequest("kCoreGachaOpenPopup/OpenButton").Open();
        yield return Wait.Until(() => areOpen || !_capsules.IsShowing);
    }

    public void CloseGacha() => _capsules.Unload();

    public void DecreaseCoreCount(int coreID, int count) => _model.AddCore((uint)coreID, (uint)count, isDecrease: true);

    public void ChangeCorePage(int page) => _model.SendRequestSelectMainPage((uint)page);

    public static void SelectGradeTab(int grade) => Laboratory.SelectGradeTab(grade);

    public void SetVirir(long virir)
    {
        _model.SetVirir(virir);
        _model.UpdateCoreInventory();
    }

    /// <summary>Shows the player's real cores again, even if the guide has failed.</summary>
    public void Dispose()
    {
        _replies.Dispose();
        CloseGacha();
        if (Lobby.IsMyStageEnabled() && UISceneManager.IsInHistory(Laboratory))
            Lobby.Screens.ResetAllStageImpls();
    }
}
