/*
 * Plays the core laboratory through the lobby's own widgets, by pointer or keys, and checks what
 * the player sees and what the match then uses. Each journey enters the lobby with an account set
 * up for its case. Except for the refused visit, it then calls GrowthDriver.Open, whose proxy is
 * read for state while input goes to widgets by name. Replies come some time after the input, so a
 * step that depends on one waits first with Until, See or a pause.
 */
using Kiv.Client.Growth;
using Kiv.Client.Match;
using Kiv.Client.Ui;
using Kiv.Journeys.Interface;
using Kiv.Journeys.Lobby;
using Kiv.Protocol;
using Kiv.Server;
using Kiv.Tables.Economy.Growth;
using Kiv.Tables.Skills;
using static Kiv.Journeys.Growth.GrowthDriver;

namespace Kiv.Journeys.Growth;

internal static class CoreJourneys
{
    private const int Core = 6041001, Other = 6071001, Fine = 6011002;

    [Journey("Growth")]
    private static void Finds_the_one_core_that_they_have_won(Driver game)
    {
        game.EnterLobby(build: static account => account.With(Fine, 1));
        var view = game.Open<ProxyData_CoreLaboratory>("CoreLabOpen", UISlotType.kCoreLaboratory);
        game.Equal(0, view.CoreGradeToggle.GetSelectedIndex());
        game.Click("ToggleBtn_02");
        game.Equal(Fine, view.CoreList.Value![0].ContentsItemId);
        game.Shot("not enough yet");
    }

    [Journey("Growth")]
    private static void Returns_to_the_lobby_if_the_laboratory_is_refused(Driver game)
    {
        game.ServerHandlers = [typeof(ClosedLaboratory)];
        game.EnterLobby();
        // The second visit shows that the first refusal has left nothing pending that would block
        // the button.
        for (var visit = 0; visit < 2; visit++)
        {
            game.Click("Lobby/CoreLabOpen");
            game.See(UISlotType.kGlobal_ContentLockedPopup);
            game.Run(0.5f);
            game.Key(Engine.Input.Key.Escape);
            game.Until(() => LobbyDriver.TheLobby.IsIdle, atMost: 2);
        }
        game.Click("Lobby/CharacterChange");
    }

    [Journey("Growth")]
    private static void Sees_at_once_which_core_they_can_raise(Driver game)
    {
        const int Last = 6171001;
        game.EnterLobby(build: static account => account.Rich().With(Core, 1).With(Other, 1).With(6081001, 1).With(6091001, 1).With(6141001, 1).With(Last, 17));
        var view = game.Open<ProxyData_CoreLaboratory>("CoreLabOpen", UISlotType.kCoreLaboratory);
        game.Run(0.3f);
        // The last visible index must reach the row of Last, the one core with a count of 17
        // instead of 1. With Last at index 9, an end index of 9 passes and 8 fails, so the list
        // must have scrolled there unless it all fits.
        game.Check(view.CoreList.GetEndDataIndexInCurrentView!() >= view.CoreList.Value!.FindIndex(static row => row.ContentsItemId == Last));
        game.Shot("the first to raise");
    }

    [Journey("Growth")]
    private static void Keys_lead_from_a_core_to_its_slot(Driver game)
    {
        // The core gets a grade and so is already owned, which is why the click leads to its slot
        // and not to Acquire, as it does for a mere count.
        game.EnterLobby(build: static account => account.Rich().Inventory.Edit(Other).Grade = 4);
        var view = game.Open<ProxyData_CoreLaboratory>("CoreLabOpen", UISlotType.kCoreLaboratory);
        game.Hands = Hands.Keys;
        game.RowOf(view.CoreList, "CoreListScrollView", Other).Click();
        game.Run(0.5f);
        game.Shot("to the slot");
        // No slot is clicked, so a filled slot proves that the focus had moved there.
        game.Submit();
        game.Until(() => view.CoreSlotSets[0].ActiveSetRoot, atMost: 2);
    }

    [Journey("Growth")]
    private static void Keys_lead_to_a_new_core_and_on_to_its_slot(Driver game)
    {
        game.EnterLobby(build: static account => account.Rich().With(Fine, 2));
        game.Hands = Hands.Keys;
        var view = game.Open<ProxyData_CoreLaboratory>("CoreLabOpen", UISlotType.kCoreLaboratory);
        game.Equal(0, view.CoreGradeToggle.GetSelectedIndex());
        game.Click("ToggleBtn_02");
        game.Shot("to get");
        game.RowOf(view.CoreList, "CoreListScrollView", Fine).Click("Core");
        game.CheckFocus("Acquire");
        game.Submit();
        game.Click("ButtonGet");
        game.TakeResult("acquired");
        game.CheckFocus("SetCoreButton_01");
        game.Shot("to wear");
        game.Submit();
        game.Until(() => view.CoreSlotSets[0].ActiveSetRoot, atMost: 2);
    }

    [Journey("Growth")]
    private static void Raises_cores_and_sets_them_on_a_bought_page(Driver game)
    {
        game.EnterLobby(build: account => account.Rich().With(Core, 17).Inventory.Edit(Other).Grade = 4);
        var view = game.Open<ProxyData_CoreLaboratory>("CoreLabOpen", UISlotType.kCoreLaboratory);
        Row(Core).Click("Acquire");
        game.Shot("offer");
        game.Click("ButtonGet");
        game.TakeResult("acquired");
        Set(Core, "01");
        game.Click("Set_01");
        game.Run(0.3f);
        game.Shot("slot");
        game.Click("Button_Upgrade_01");
        game.Shot("next level");
        game.Click("Button_Upgrade_Popup");
        game.TakeResult("raised");
        game.Click("Set_01");
        // Setting a core took its row out of the list; unsetting brings it back, and RowOf waits
        // for it before Grind can be clicked.
        game.Click("Unset_01");
        Row(Core).Click("Grind");
        game.GrindAll("grinding");
        Row(Core).Click("Levels");
        game.Shot("levels");
        game.Click("GrowthInfo/Ok");

        game.Click("Page2");
        game.Click("OkCancel/Confirm");
        game.Until(() => Owned.ServerData.SelectedCorePage == 2, atMost: 2);
        Set(Core, "01");
        Set(Other, "02");
        game.Check(view.ActiveUnlockLine0To1);
        game.Shot("page");
        game.Click("Summary");
        game.See("13%");
        game.Run(0.3f);
        game.Shot("summary");
        game.Click("Page0");
        // This page's first slot was emptied before, so it must not show the core set on page 2.
        game.Until(() => !view.CoreSlotSets[0].ActiveSetRoot, atMost: 2);
        game.Click("Page2");
        game.Run(0.3f);
        game.ComeBack();
        // The summary's 13% comes back as a factor, 1 + 0.13, on the judge's side after a
        // relaunch, so page and cores were stored by the server.
        game.Equal(1.13f, game.StartMatch().GetCoreAbilityValue((ECoreAbilityType)CoreTable.GetTableRow(Core)!.AbilityType));

        Place Row(int id) => game.RowOf(view.CoreList, "CoreListScrollView", id);

        void Set(int id, string slot)
        {
            // After a core is acquired, the keys have already chosen it.
            if (!game.IsShown($"SetCoreButton_{slot}"))
                Row(id).Click("Core");
            game.Click($"SetCoreButton_{slot}");
            // A set core leaves the list and shifts the rows after it, so waiting here keeps the
            // next lookup from using an old index.
            game.Until(() => !view.CoreList.Value!.Exists(row => row.ContentsItemId == id), atMost: 2);
        }
    }

    private static class ClosedLaboratory
    {
        [Handler]
        private static SCShowCoreLab Refuse(Call call, CSShowCoreLab request) => new() { result = ErrorCode.EC_GAME_GAME_MODE_NOT_AVAILABLE };
    }
}
