/*
 * Covers what lies beside the plain path through the growth screens: closing a screen while a
 * reply or animation is under way, drawing capsules from each screen, a tutorial with its own core
 * data, and widgets filled by hand. The first two work against the server and judge by the lobby
 * and the client's data. The tutorial feeds a separate data model, and the showcase opens proxies
 * without any account progress behind them. Since the server's latency is changed late in the
 * first journey, its steps depend on their order.
 */
using Kiv.Client.Growth;
using Kiv.Client.Lobby;
using Kiv.Client.Match;
using Kiv.Client.Models;
using Kiv.Client.Stages;
using Kiv.Client.Ui;
using Kiv.Client.Widgets;
using Kiv.Engine.Drawing;
using Kiv.Journeys.Lobby;
using Kiv.Server;
using Kiv.Tables;
using Kiv.Tables.Economy.Growth;
using Kiv.Tables.Items;
using Kiv.Tables.Menus;
using Kiv.Tables.Texts;
using static Kiv.Journeys.Growth.GrowthDriver;

namespace Kiv.Journeys.Growth;

internal static class SideJourneys
{
    private const int Twirla = 2, TikoPiece = 140001, PimPiece = 110001, Core = 6041001;

    private static GameStageLobby TheLobby => GameStageLobby.Instance;

    [Journey("Growth")]
    private static void Haste_and_refusals_leave_nothing_behind(Driver game)
    {
        game.EnterLobby(build: account => account.Rich().WithCharacter(Twirla).With(TikoPiece, 100).With(PimPiece, 10).With(Core, 50)
            .Inventory.Edit(Core).Grade = 1);
        TheLobby.ExecuteLobbyCommand(ELobbyCommandType.kOpenCharacter);
        // Closes the screen right after the command, before the game has run on and a reply could
        // be handled.
        TheLobby.Screens.ResetAllStageImpls();
        game.Run(0.5f);
        game.Check(!game.IsShown(UISlotType.kChangeCharacter_Main), "a reply after closing shows nothing");

        var view = game.Open<ProxyData_ChangeCharacter>("CharacterChange", UISlotType.kChangeCharacter_Main);
        // Takes Twirla away on the server alone; the client still lists her as owned, so the
        // refusal has to come from the server.
        game.WithAccount(account => account.WithCharacter(Twirla, 0));
        game.RowOf(view.QuickCharList, "CharacterScrollView", Twirla).Click();
        game.See("EC_CHAR_LOCKED");
        // Single throws unless exactly one row is in use, so this also rules out that Twirla was
        // marked beside character 1.
        game.Equal(1, view.QuickCharList.Value!.OfType<CharacterChangeScrollItemData>().Single(row => row.ActiveUseObject).CharacterID);

        game.Click("UpgradeBtn");
        game.Run(0.5f);
        var offer = KivUIs.Instance.FindProxyBySlotType<ProxyData_UpgradePopup>(UISlotType.kGlobal_UpgradePopup)!;
        // Calling the handler, not clicking, lets no game time pass before Enable is read.
        offer.UpgradeButton.Value!();
        game.Check(!offer.UpgradeButton.Enable, "a second click can't pay again");
        CloseDuring(UISlotType.kCharacter_UpgradeResultPopup);

        var pets = game.Open<ProxyData_Pet_Main>("PetOpen", UISlotType.kPet_MainUI);
        game.RowOf(pets.PetList, "PetList", 1).Click();
        game.Click("Hatch");
        game.Click("ButtonGet");
        CloseDuring(UISlotType.kPet_AcquireDirection);

        game.Open<ProxyData_CoreLaboratory>("CoreLabOpen", UISlotType.kCoreLaboratory);
        game.Click("CoreLaboratory/Grind");
        game.Server.Network.Latency = TimeSpan.FromMilliseconds(600);
        // Sent with 600 ms of delay, so its reply comes after the move to the training ground.
        KivUIs.Instance.FindProxyBySlotType<ProxyData_GrindingPopup>(UISlotType.kGlobal_GrindingPopup)!.ExtractButton.Value!();
        // Opens a second result at once, so both a window already open and one that comes late are
        // tested.
        new SharedGrindingResultPopup().Open(EMoneyItemIds.kItem_PetPowder, 5);
        TheLobby.ExecuteLobbyCommand(ELobbyCommandType.kOpenTrainingGround);
        game.UntilStage(StageEnum.kTrainingGround);
        // The powder shows that the late reply has been handled; checked earlier, the missing
        // popup would prove nothing.
        game.Until(static () => DataManager.User.ServerData.CorePowder > 0);
        game.Check(!game.IsShown(UISlotType.kGlobal_GrindingResultPopup) && !UISceneManager.HasOpenPopup, "results stay in the lobby, late ones too");

        // Resets the screens as soon as the window shows. The window must be gone, and the lobby
        // and its top bar must be back.
        void CloseDuring(UISlotType show)
        {
            game.See(show);
            TheLobby.Screens.ResetAllStageImpls();
            game.Run(0.2f);
            game.Check(!game.IsShown(show) && game.IsShown(UISlotType.kGlobal_TopUserInfo) && game.IsShown(UISlotType.kLobby_Main));
        }
    }

    [Journey("Growth")]
    private static void Each_screen_leads_to_the_capsules_and_shows_what_they_held(Driver game)
    {
        game.EnterLobby(build: account => account.Rich());
        var characters = Draw<ProxyData_ChangeCharacter>("CharacterChange", "Capsules", 0, UISlotType.kChangeCharacter_Main);
        game.Check(characters.QuickCharList.Value!.OfType<CharacterChangeScrollItemData>().Any(row => row.Info.PieceCount > 0));
        game.Leave();
        var skills = Draw<ProxyData_DetailedSkill>("SkillOpen", "Capsules", 1, UISlotType.kDetailedSkill_Main);
        game.Check(skills.SkillList.Value!.OfType<DetailSkillItemData>().Any(row => row.SkillPieceCount > 0));
        game.Leave();
        var pets = Draw<ProxyData_Pet_Main>("PetOpen", "Capsules", 2, UISlotType.kPet_MainUI);
        game.Check(pets.PetList.Value!.Any(row => DataManager.Pet.GetPetPieceCount(row.ContentsItemId) > 0));
        game.Leave();
        Draw<ProxyData_CoreLaboratory>("CoreLabOpen", "Button_Gacha", 3, UISlotType.kCoreLaboratory);
        game.Check(Owned.ServerData.CoreInventory.Value.Exists(core => core.core_count > 0));
        game.Leave();

        // Goes from a screen to its capsules, draws and comes back. The view is looked up again at
        // the end, so the caller checks the one now shown.
        T Draw<T>(string screen, string link, int machine, UISlotType slot) where T : ProxyData
        {
            game.Open<T>(screen, slot);
            // Drops the leading k of the slot's name to get the widget's: kPet_MainUI gives
            // Pet_MainUI/Capsules.
            game.Click($"{slot.ToString()[1..]}/{link}");
            game.Row(machine, "GoodsDisplayStand_Gacha").Click("Multiple");
            game.Click("OkCancel/Confirm");
            game.Click("CoreGachaOpenPopup/SkipButton");
            game.Click("OpenButton");
            game.Click("Button_OK");
            game.Click("TopUserInfo/Back");
            game.See(slot);
            game.Shot($"back in {screen}");
            return KivUIs.Instance.FindProxyBySlotType<T>(slot)!;
        }
    }

    [Journey("Growth")]
    private static void A_tutorial_raises_a_core_that_the_player_does_not_have(Driver game)
    {
        game.EnterLobby();
        var cores = new StageImplCoreLaboratory.CustomizedDataModel();
        // Five slots at 0 are empty; Core takes the first one below.
        cores.SetCorePages([new() { CoreSlots = [0, 0, 0, 0, 0] }]);
        TheLobby.Screens.Find(ELobbyScreen.kCoreLab)!.Open(new StageImplCoreLaboratory.CoreLabParams { DataModel = cores });
        // The journey hands the model its reply, money and core itself, so nothing here depends on
        // the server's account.
        cores.ReplyRequestShowCoreLab();
        cores.SetVirir(100);
        cores.RewardGacha(new() { Items = { new(Core, 2, 0, 0) } });
        game.Row(0, "CoreListScrollView").Click("Acquire");
        game.Click("ButtonGet");
        game.Click("Button_OK_UpgradeResult");
        if (!game.IsShown("SetCoreButton_01"))
            game.Row(0, "CoreListScrollView").Click("Core");
        game.Click("SetCoreButton_01");
        // Core must sit in the tutorial's model while the account's own inventory stays empty.
        game.Check(cores.GetMainPageCores() is [Core, ..] && Owned.ServerData.CoreInventory.Value.Count == 0);
    }

    [Journey("Growth")]
    private static void What_no_player_reaches_can_be_shown(Driver game)
    {
        Widgets.Showcase.Enter(game);
        var sign = UIResourceWrapper.Load<Sprite>("UI/Commons/Modes/image/slice/rule_pearl");
        // Rows for three states: open with a tag, locked until a level, and neither. UnlockValue 7
        // appears as Lv. 7.
        Widgets.Showcase.List("arcademode", "at=center 540x400",
            new ArcadeModeScrollItemData
            {
                Name = "Pearls", ModeSprite = sign, PeriodMessage = "2 days left", IsOpen = true, ClickAction = _ => { },
                EnableTag = true, TagText = "Event", TagColor = Color.Parse("#FF6B6B"),
            },
            new ArcadeModeScrollItemData { Name = "Locked", ModeSprite = sign, IsLock = true, UnlockValue = 7 },
            new ArcadeModeScrollItemData { Name = "Closed", ModeSprite = sign });
        game.See("Lv. 7");
        game.Shot("arcade rows");

        var offer = KivUIs.Instance.Open<ProxyData_UpgradeCorePopup>(UISlotType.kUpgradeCorePopup);
        Fill(offer.CoreInfoSets[0], 1);
        Fill(offer.CoreInfoSets[1], 2);
        (offer.TextPrice.Value, offer.SpriteMoneyIcon.Value) = ("200", UIResourceWrapper.LoadItemSprite(EMoneyType.kVirir.ToItemID()));
        game.Run(0.5f);
        game.Shot("core offer");
        offer.Unload();
        var result = KivUIs.Instance.Open<ProxyData_UpgradeCoreResultPopup>(UISlotType.kUpgradeCoreResultPopup);
        Fill(result.Core, 2);
        result.ActiveUpgradeSucceed.Value = true;
        game.Run(0.5f);

        static void Fill(ProxyData_UpgradeCorePopup.CoreInfoSet core, int level)
        {
            (core.SpriteCoreImage.Value, core.TextCoreName.Value) = (UIResourceWrapper.LoadCoreSprite(Core), I18N.Get(ItemTable.GetTableRow(Core)!.Name));
            (core.TextCoreLevel.Value, core.TextCoreCount.Value, core.SliderCoreCount.Value) = ($"{level}", "2 / 4", 0.5f);
            // A sample value that differs by level: 5 for level 1 and 8 for level 2.
            core.TextCoreDesc.Value = CoreTable.GetTableRow(Core)!.GetColoredCoreDescription(2 + 3 * level);
        }
    }
}
