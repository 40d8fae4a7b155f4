/*
 * Follows a pet from its pieces through hatching, raising, equipping and blessing, by pointer and
 * by keys, and checks the client's pet data along with what the screens show. The account's pieces
 * decide the path: a count alone leads to hatching, while a grade makes the pet already owned.
 * Results come in windows with animations, so the journeys skip them or wait them out before the
 * next click. After ComeBack the data is loaded anew, which shows that the server has kept it.
 */
using System.Text;
using Kiv.Client.Growth;
using Kiv.Client.Lobby;
using Kiv.Client.Match;
using Kiv.Client.Models;
using Kiv.Client.Stages;
using Kiv.Client.Ui;
using Kiv.Engine.Input;
using Kiv.Journeys.Lobby;
using Kiv.Journeys.Widgets;
using Kiv.Protocol;
using Kiv.Server;
using Kiv.Tables.Economy.Shops;
using Kiv.Tables.Menus;

namespace Kiv.Journeys.Growth;

internal static class PetJourneys
{
    private const int Pim = 1, PimPiece = 110001, Pogo = 3, PogoPiece = 110003, Food = 15010001, FoodInShop = 11000001;

    /// <summary>
    /// Looks the pet up at each read, so loops and waits see the current record. It needs a record
    /// for Pim in the client's data.
    /// </summary>
    private static PbPet Pet => DataManager.Pet.CustomData.PetById.Value[Pim];

    [Journey("Growth")]
    private static void Hatches_raises_and_takes_a_pet_along(Driver game)
    {
        game.EnterLobby(build: account => account.Rich().With(PimPiece, 315).With(Food, 3));
        var view = game.Open<ProxyData_Pet_Main>("PetOpen", UISlotType.kPet_MainUI);
        game.RowOf(view.PetList, "PetList", Pim).Click();
        game.Click("Hatch");
        game.Run(0.3f);
        game.Shot("offer");
        game.Click("ButtonGet");
        game.Until(() => game.IsShown(UISlotType.kPet_AcquireDirection), atMost: 3);
        game.Run(1.6f);
        game.Key(Key.Return);
        // Return after 1.6 seconds must not cut the animation short; the result popup is waited
        // for further down.
        game.Check(game.IsShown(UISlotType.kPet_AcquireDirection), "the egg takes its time");
        game.Shot("egg");
        game.Run(1);
        game.Shot("hatching");
        game.See(UISlotType.kPet_UpgradeResultPopup);
        game.Run(1);
        game.Check(game.Find("GiftString").Text.Contains("20"), "the food that comes with a new pet is named");
        game.Shot("hatched");
        game.Click("Pet_UpgradeResult/Confirm");
        game.Run(0.1f);
        // Clicks the same spot 0.1 seconds after Confirm, when its window may be closing, so that
        // a press falling through to the pet screen would open a popup.
        game.ClickPointer();
        game.Run(1);
        game.Check(!UISceneManager.HasOpenPopup, "a double click presses nothing below the button");
        game.Check(!game.IsShown("GROWTH:WORD_COMES_ALONG"), "a new pet stays at home");
        game.Click("Pet_Main/Equip");
        game.See("GROWTH:WORD_COMES_ALONG");
        game.Run(1);
        game.Shot("along");
        // Each round raises one level, so a pet at level 1 takes four.
        while (Pet.level < 5)
        {
            game.Click("UpgradeBtn");
            game.Click("Button_Upgrade_Popup");
            game.Click("Pet_UpgradeResult/Confirm");
        }
        game.Click("Pet_Main/Skill1/Levels");
        game.See("PET:MSG_PET_LEVEL_DESC");
        game.Shot("levels");
        game.Click("GrowthInfo/Ok");
        game.Click("Pet_Main/Grind");
        game.GrindAll("grinding");
        game.ComeBack();
        // Grinding the maximum has used up the pieces left after level 5, hence 0. A missing
        // equipped pet counts as 0, which can't equal Pim.
        game.Equal((5, 0, Pim), (Pet.level, Pet.piece_count, DataManager.Pet.CustomData.EquipedPetId.Value ?? 0));
        game.Equal(2, game.StartMatch().PetSkills!.All.Count);
    }

    [Journey("Growth")]
    private static void Keys_lead_from_a_pet_to_taking_it_along(Driver game)
    {
        game.EnterLobby(build: static account => account.Rich().Inventory.Edit(PimPiece).Grade = 5);
        var view = game.Open<ProxyData_Pet_Main>("PetOpen", UISlotType.kPet_MainUI);
        game.Hands = Hands.Keys;
        game.RowOf(view.PetList, "PetList", Pim).Click();
        game.Run(0.5f);
        game.Submit();
        game.See("GROWTH:WORD_COMES_ALONG");
    }

    [Journey("Growth")]
    private static void Pet_food_has_the_price_that_the_host_has_set_meanwhile(Driver game)
    {
        game.EnterLobby(build: static account => account.Rich());
        var (tables, price) = (game.Server.Server.Service<ServedTables>(), ShopTable.GetTableRow(FoodInShop)!.GetOption(1).Price);
        // Edits the served table as text. A SalePrice1 of 50 would become 77, and the comma in the
        // pattern keeps 500 from matching. If nothing matched, the price would stay and the wait
        // for 77 would fail.
        tables.Replace<ShopTable>(Encoding.UTF8.GetString(tables.TextOf<ShopTable>()).Replace($"\"SalePrice1\": {price},", "\"SalePrice1\": 77,"));
        GameStageLobby.Instance.ExecuteLobbyCommand(ELobbyCommandType.kOpenPet, new PetCommandArgs(IsOpeningWithPurchasePetFoodPopup: true));
        game.See("77");
        game.Shot("dearer food");
    }

    [Journey("Growth")]
    private static void Keys_lead_on_to_hatching_a_pet(Driver game)
    {
        game.EnterLobby(build: static account => account.Rich().With(PogoPiece, 10));
        var view = game.Open<ProxyData_Pet_Main>("PetOpen", UISlotType.kPet_MainUI);
        game.Hands = Hands.Keys;
        game.RowOf(view.PetList, "PetList", Pogo).Click();
        game.Run(0.5f);
        game.Submit();
        game.See(UISlotType.kGlobal_AcquirementPopup);
        game.Submit();
        game.See(UISlotType.kPet_AcquireDirection);
    }

    [Journey("Growth")]
    private static void A_first_blessing_is_shown_to_a_player_who_has_left_the_pets(Driver game)
    {
        game.EnterLobby(build: account => account.Rich().Inventory.Edit(PimPiece).Grade = 5);
        game.Open<ProxyData_Pet_Main>("PetOpen", UISlotType.kPet_MainUI);
        game.Click("Pet_Main/Bless");
        game.Row(0, "Options").Click();
        // The delay holds the reply back while the two Escapes leave the blessing window and the
        // pet screen, so the result has to appear over the lobby.
        game.Server.Network.Latency = TimeSpan.FromMilliseconds(200);
        game.Click("BlessButtonPremium");
        game.Key(Key.Escape);
        game.Key(Key.Escape);
        game.Click("BlessingResult/Skip");
        game.ShotAtRest("blessing in the lobby");
        game.Check(!game.IsShown(UISlotType.kPet_MainUI));
        game.Click("BlessingResult/Confirm");
        game.Run(1);
        game.Check(!game.IsShown("BlessingResult"));
    }

    [Journey("Growth")]
    private static void A_blessing_left_open_is_asked_about_again(Driver game)
    {
        game.EnterLobby(build: account => account.Rich().Inventory.Edit(PimPiece).Grade = 5);
        game.Open<ProxyData_Pet_Main>("PetOpen", UISlotType.kPet_MainUI);
        Bless("BlessButtonNormal");
        game.Click("BlessingResult/Confirm");
        game.Check(Pet.blessing[0] >= 0);
        Bless("BlessButtonPremium");
        game.See("GROWTH:MSG_CHOOSE_BLESSING");
        // Kept now, because blessing_temp goes back to -1 once the choice is made.
        var roll = Pet.blessing_temp[0];
        game.Check(roll >= 3);
        game.Key(Key.Escape);
        game.Click("Pet_Main/Bless");
        game.Click("BlessingResult/Skip");
        game.See("GROWTH:MSG_CHOOSE_BLESSING");
        game.Key(Key.Escape);
        game.ComeBack();
        game.Click("Lobby/PetOpen");
        // No new blessing is bought after the relaunch: opening the pets is enough to bring the
        // open choice back.
        game.Click("BlessingResult/Rolled");
        game.Run(0.6f);
        game.Shot("choice");
        game.Click("BlessingResult/Confirm");
        game.Until(() => Pet.blessing[0] == roll && Pet.blessing_temp[0] == -1, atMost: 2);

        // Stops after the animation, since a first blessing then needs Confirm, while a later one
        // asks for a choice between the old and the new.
        void Bless(string button)
        {
            game.Click("Pet_Main/Bless");
            game.Row(0, "Options").Click();
            game.Shot(button);
            game.Click(button);
            game.Click("BlessingResult/Skip");
        }
    }
}
