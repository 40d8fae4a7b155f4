/*
 * Runs the core lesson as one coroutine: MainRoutine opens the laboratory and then yields Draw,
 * Acquire, Set and Upgrade in turn, each of which ends only after the player has clicked the
 * highlighted controls. The steps share one laboratory controller, which is given the drawn cores,
 * the currency and the used pieces as the lesson goes on. They must keep their order, because each
 * one continues on the screen that the step before has left.
 */
using System.Collections;
using Kiv.Client.Growth;
using Kiv.Client.Lobby;
using Kiv.Client.Shops;
using Kiv.Tables.Economy.Growth;
using Kiv.Tables.Items;

namespace Kiv.Client.Tutorials;

/// <summary>Teaches how to get, equip and upgrade a core. All cores in this guide are only examples.</summary>
[TutorialOrder(ETutorialType.kGuideCoreLab, 1, StageEnum.kLobby)]
internal sealed class TutoScript_CoreLab : GuideScript
{
    /// <summary>
    /// The count includes the bonus core. Another core ID needs both a growth plan and a row in the
    /// item table, since both lookups rule out null with "!".
    /// </summary>
    private const int DEFAULT_CORE_ID = 6011002, DEFAULT_CORE_COUNT = 6, CoreMachineRow = 3;
    private const float ResultSeconds = 3.5f;

    /// <summary>
    /// After a click with these options the script itself carries out what follows, such as opening
    /// the shop, handing out the cores or closing the result.
    /// </summary>
    private static readonly TargetOptions ForTheGuide = new() { AllowOriginalLogic = false };

    private static GrowthPlan Plan => GrowthPlan.OfCore(DEFAULT_CORE_ID)!;
    /// <summary>
    /// Created on first use, which comes after the shop check, so a lesson that ends there creates
    /// no controller.
    /// </summary>
    private TutorialController_CoreLaboratory CorelabCon => field ??= Own(new TutorialController_CoreLaboratory());

    protected override IEnumerator MainRoutine()
    {
        // Draw needs the shop. Without it the lesson counts as cleared at once, and nothing is
        // shown.
        if (!ShopEntrances.IsShopAvailable)
        {
            yield return ReportClear();
            yield break;
        }
        CorelabCon.OpenCoreLab();
        yield return Pause(1);
        yield return Speak("GUIDE_CORE:SCRIPT_2", "GUIDE_CORE:SCRIPT_3");
        yield return Draw();
        yield return Acquire();
        yield return Set();
        yield return Upgrade();
        yield return Speak("GUIDE_CORE:SCRIPT_7");
        // Reported before the last click, so that leaving during that click no longer counts as a
        // skip once the clear is registered.
        yield return ReportClear();
        yield return ClickBack();
    }

    /// <summary>The player has opened the laboratory, so it stays open without the guide, now with the player's own cores.</summary>
    protected override void Leave()
    {
        // Disposes the guide first, so the laboratory is opened only after the guide's own state
        // has been given up.
        base.Leave();
        Lobby.Screens.OpenAlone(ELobbyScreen.kCoreLab);
    }

    private static InventoryData.GachaItemsByDraw MakeGachaResult()
    {
        var core = new InventoryData.GachaResultItem(DEFAULT_CORE_ID, 1, 0, 0);
        var draw = new InventoryData.GachaItemsByDraw { BonusItems = { core } };
        // With a count of 6, five cores go here and the sixth is the bonus above.
        draw.Items.AddRange(Enumerable.Repeat(core, DEFAULT_CORE_COUNT - 1));
        return draw;
    }

    private IEnumerator Draw()
    {
        yield return UICon.Click("Button_Gacha", ForTheGuide);
        TutorialController_CoreLaboratory.OpenGachaShop();
        yield return Pause(1);
        yield return Speak("GUIDE_CORE:SCRIPT_4");
        yield return ClickFreeDraw();
        CorelabCon.RewardGacha(new(ShopGachaType.SGT_PREMIUM_MULTI, IsFree: true), MakeGachaResult());
        yield return CorelabCon.WaitUntilOpenAllCapsules();
        yield return Pause(0.5f);
        yield return UICon.Click("Button_OK", ForTheGuide with { ShowArrowAfter = 0.5f });
        CorelabCon.CloseGacha();
        yield return Speak("GUIDE_CORE:SCRIPT_5");
        yield return ClickBack();
        yield return Pause(1.5f);
    }

    private IEnumerator ClickFreeDraw()
    {
        // If the row isn't found, machine stays null: both label changes are skipped and the
        // target function returns null.
        var machine = TutorialController_UI.GetTargetScrollItem("GoodsDisplayStand_Gacha", CoreMachineRow)?.Get<ShopGachaScrollItem>();
        machine?.ShowBigDraw(isFree: true);
        yield return UICon.SetTarget("the cores' machine", () => machine?.GetTargetButton().Object, ForTheGuide);
        yield return UICon.WaitForTargetButtonClicked();
        machine?.ShowBigDraw(isFree: false);
    }

    private IEnumerator Acquire()
    {
        // Level 0 is the step that gets the core, and level 1 in Upgrade is the first one after
        // it. The currency is set to exactly that step's price before the player clicks.
        CorelabCon.SetVirir(Plan.PriceFrom(0));
        TutorialController_CoreLaboratory.SelectGradeTab(ItemTable.GetTableRow(DEFAULT_CORE_ID)!.Grade);
        yield return ClickCore(subIndex: 0);
        yield return Pause(0.5f);
        yield return UICon.Click("ButtonGet");
        yield return PayStepFrom(level: 0, ResultSeconds);
    }

    private IEnumerator Set()
    {
        yield return ClickCore(subIndex: 1, new() { ArrowOffset = new(0.15f, 0.5f) });
        // The spotlight is on the slot while the click goes to its button. It is disposed as soon
        // as the click is done.
        using (UICon.FocusToUI("CORELAB_CORESLOT_01", null, new() { Shape = EFocusingShape.kCircleNoHighlighted, WithTouchMsg = false, WithSound = false }))
            yield return UICon.Click("SetCoreButton_01", new() { BlockerAlpha = 0 });
    }

    private IEnumerator Upgrade()
    {
        yield return Speak("GUIDE_CORE:SCRIPT_6");
        CorelabCon.SetVirir(Plan.PriceFrom(1));
        yield return UICon.Click("Set_01");
        yield return UICon.Click("Button_Upgrade_01");
        yield return UICon.Click("Button_Upgrade_Popup");
        // Waits 1 + 3.5 = 4.5 seconds before the OK button is highlighted, one second longer than
        // in Acquire.
        yield return PayStepFrom(level: 1, 1 + ResultSeconds);
        yield return Pause(1);
    }

    private IEnumerator ClickCore(int subIndex, TargetOptions? options = null)
    {
        // The row is looked up each time the function is called, and gives null while the list,
        // row or button is missing. Row 0 depends on the selected grade tab.
        yield return UICon.SetTarget("the first core", () =>
            TutorialController_UI.GetTargetScrollItem("CoreListScrollView", 0)?.Get<CoreListScrollItem>()?.GetTargetButton(subIndex)?.Object, options);
        yield return UICon.WaitForTargetButtonClicked();
    }

    /// <summary>Removes the pieces that the upgrade costs, and waits while the result is shown.</summary>
    private IEnumerator PayStepFrom(int level, float seconds)
    {
        CorelabCon.DecreaseCoreCount(DEFAULT_CORE_ID, Plan.PiecesFrom(level));
        CorelabCon.ChangeCorePage(0);
        yield return Pause(seconds);
        yield return UICon.Click("Button_OK_UpgradeResult");
    }
}
