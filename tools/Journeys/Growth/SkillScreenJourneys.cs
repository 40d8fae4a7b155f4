using Kiv.Client.Growth;
using Kiv.Client.Lobby;
using Kiv.Client.Match;
using Kiv.Client.Models;
using Kiv.Client.Net;
using Kiv.Client.Rooms;
using Kiv.Client.Stages;
using Kiv.Client.Ui;
using Kiv.Client.Widgets;
using Kiv.Engine.Input;
using Kiv.Engine.Ui;
using Kiv.Journeys.Interface;
using Kiv.Journeys.Lobby;
using Kiv.Journeys.Widgets;
using Kiv.Server;
using Kiv.Simulation.Board;
using Kiv.Tables;
using Kiv.Tables.Skills;
using static Kiv.Journeys.Growth.GrowthDriver;

namespace Kiv.Journeys.Growth;

internal static class SkillScreenJourneys
{
    private const int Skyfall = 1001011, PalmSprint = 1101011, Umbrella = 2003011, Freezer = 2018011, Shockwave = 1003011;

    private static InventoryData.EquipSkills Armed => Owned.CustomData.AccountEquippedSkill;

    [Journey("Growth")]
    private static void Keys_lead_from_a_skill_to_its_slot_and_back(Driver game)
    {
        game.EnterLobby(build: static account => account.Rich().With(SkillPopupHelper.PieceOf(Skyfall), 39));
        var view = game.Open<ProxyData_DetailedSkill>("SkillOpen", UISlotType.kDetailedSkill_Main);
        game.Hands = Hands.Keys;
        game.Key(Key.Down);
        game.Key(Key.Home);
        game.Check(game.Focused!.Object.IsBelow(game.RowOf(view.SkillList, "Skills", Skyfall).Object), "the focus begins at the skill that can be unlocked");
        game.Click("BasicTab");
        game.RowOf(view.SkillList, "Skills", Umbrella).Click();
        game.CheckFocus("Slot1");
        game.Key(Key.Left);
        game.Check(EventSystem.Current!.Selected!.Name != "Slot0", "the focus leaves out the slot for super skills");
        game.RowOf(view.SkillList, "Skills", Umbrella).Click();
        game.CheckFocus("Slot1");
        game.Back();
        game.CheckFocus("Skill");
        game.Submit();
        game.Submit();
        game.Until(static () => Armed.BasicSkill1 == Umbrella, atMost: 2);

        game.Click("SuperTab");
        game.RowOf(view.SkillList, "Skills", Skyfall).Click();
        game.CheckFocus("UpgradeBtn");
        game.Submit();
        game.Click("ButtonGet");
        game.TakeResult("unlocked");
        game.Run(0.3f);
        game.CheckFocus("Slot0");
        game.Submit();
        game.Until(static () => Armed.SuperSkill == Skyfall, atMost: 2);
    }

    [Journey("Growth")]
    private static void A_beginner_reads_when_the_slot_for_a_basic_skill_opens(Driver game)
    {
        game.EnterLobby(1, static account => account.Rich());
        var view = game.Open<ProxyData_DetailedSkill>("SkillOpen", UISlotType.kDetailedSkill_Main);
        game.Click("BasicTab");
        game.RowOf(view.SkillList, "Skills", Umbrella).Click();
        game.ShotAtRest("locked-slots");
        foreach (var slot in new[] { "Slot0", "LockedSlot1" })
        {
            game.View.Click(slot, evenDisabled: true);
            game.See("UNLOCK:NAME_SKILL_SLOT_1");
            game.ShotAtRest(slot);
            game.Key(Key.Escape);
            game.Until(() => !game.IsShown(UISlotType.kGlobal_ContentLockedPopup), atMost: 2);
        }
    }

    [Journey("Growth")]
    private static void Slots_say_why_they_refuse_a_skill(Driver game)
    {
        game.EnterLobby(2, static account => (account.Inventory.Edit(Umbrella).Count, account.Profile.TutorialFlags) = (0, [0, 0]));
        var view = game.Open<ProxyData_DetailedSkill>("SkillOpen", UISlotType.kDetailedSkill_Main);
        game.RowOf(view.SkillList, "Skills", Skyfall).Click();
        game.Check(game.Find("GoTrainingRoomBtn_Money").Shows(view.GoTrainingRoomLevelString.Value!), "the training says when it opens");
        game.Shot("locked training");
        Press("Slot0");
        game.See("ITEM:DESC_SKILL_PIECE");
        game.Click("BasicTab");
        game.RowOf(view.SkillList, "Skills", Freezer).Click();
        game.Shot("locked training of a basic skill");
        Press("Slot1");
        game.See(UISlotType.kGlobal_ContentLockedPopup);
        game.ShotAtRest("locked skill");
        game.Key(Key.Escape);
        DataManager.User.UpdateMoney(EMoneyType.kVirir, 0);
        game.RowOf(view.SkillList, "Skills", Umbrella).Click();
        Press("Slot1");
        game.See("PET:MSG_NOT_ENOUGH_MONEY");

        void Press(string slot) => game.View.Click(slot, evenDisabled: true);
    }

    [Journey("Growth")]
    private static void Lent_skill_says_so(Driver game)
    {
        game.EnterLobby(build: static account => account.With(SkillPopupHelper.PieceOf(Shockwave), 5));
        game.ShowsEvents = true;
        KivGameServerManager.Instance.SendCSSCTimedEventData();
        game.Run(1);
        var view = game.Open<ProxyData_DetailedSkill>("SkillOpen", UISlotType.kDetailedSkill_Main);
        var lent = view.SkillList.Value!.First(static skill => Owned.CheckInRotation(skill.ContentsItemId) && !Owned.HasSuperSkill(skill.ContentsItemId));
        game.RowOf(view.SkillList, "Skills", lent.ContentsItemId).Click();
        game.See("HOTTIME:WORD_LENT");
        game.Shot("lent");

        // The player's own skill has the mark as well while it is lent to everybody.
        DataManager.User.CustomData.RotationSkillData.Value.List = [new() { end_ts = uint.MaxValue, enable_all_skills = true }];
        game.Key(Key.Escape);
        game.Run(1);
        GameStageLobby.Instance.MarkAsUpdateLobbyUI();
        game.Run(0.1f);
        game.Shot("own skill in the lobby");
        game.Check(Owned.HasSuperSkill(Owned.CustomData.AccountEquippedSkill.Value.SuperSkill)
            && GameStageLobby.Instance.LobbyUI!.SelectedSuperSkillRotationActive);
    }

    [Journey("Growth")]
    private static void A_super_skill_that_only_a_newer_copy_knows_is_kept(Driver game)
    {
        game.EnterLobby();
        Owned.CustomData.AccountEquippedSkill.Value = Armed with { SuperSkill = 1999011 };
        game.Run(3);
        game.Equal(1999011, Armed.SuperSkill);
    }

    [Journey("Growth")]
    private static void Coins_that_come_meanwhile_make_a_skill_ready(Driver game)
    {
        game.EnterLobby(build: account => account.With(SkillPopupHelper.PieceOf(PalmSprint), 50));
        DataManager.User.UpdateMoney(EMoneyType.kVirir, 0);
        game.Run(0.1f);
        var view = game.Open<ProxyData_DetailedSkill>("SkillOpen", UISlotType.kDetailedSkill_Main);
        game.RowOf(view.SkillList, "Skills", PalmSprint).Click();
        game.Check(!view.UpgradableEffectActive);
        DataManager.User.UpdateMoney(EMoneyType.kVirir, 1_000_000);
        game.Until(() => view.UpgradableEffectActive, atMost: 1);
    }

    [Journey("Growth")]
    private static void Coins_spent_in_the_core_laboratory_take_the_marks_of_growth_away(Driver game)
    {
        const int price = 5000;
        game.EnterLobby(build: account =>
        {
            account.AtLevel(10).With(SkillPopupHelper.PieceOf(PalmSprint), 50).Inventory.Edit(EMoneyType.kVirir.ToItemID()).Count = price + 100;
        });
        game.Until(() => IsMarked());
        game.Open<ProxyData_CoreLaboratory>("CoreLabOpen", UISlotType.kCoreLaboratory);
        game.Click("Page2");
        game.Click("OkCancel/Confirm");
        game.Until(() => DataTableWrapper.GetMoneyQuantity(EMoneyType.kVirir) == 100 && !IsMarked(), atMost: 3);

        static bool IsMarked() => Owned.CustomData.UpgradableSkills.Value.Values.Any(static skills => skills.Count > 0);
    }

    [Journey("Growth")]
    private static void Acquires_raises_arms_and_locks_skills(Driver game)
    {
        game.EnterLobby(build: account => account.Rich().With(SkillPopupHelper.PieceOf(Skyfall), 39));
        var view = game.Open<ProxyData_DetailedSkill>("SkillOpen", UISlotType.kDetailedSkill_Main);
        game.RowOf(view.SkillList, "Skills", Skyfall).Click();
        game.Click("UpgradeBtn");
        game.Run(0.3f);
        game.Shot("offer");
        game.Click("ButtonGet");
        game.TakeResult("acquired");
        game.Click("Slot0");
        game.Until(static () => Armed.SuperSkill == Skyfall, atMost: 2);
        game.Click("UpgradeBtn");
        game.Shot("next level");
        game.Click("Button_Upgrade_Popup");
        game.TakeResult("raised");
        game.Click("DetailedSkill/Levels");
        game.Shot("levels");
        game.Click("GrowthInfo/Ok");
        game.Click("DetailedSkill/Grind");
        game.GrindAll("grinding");
        var picture = view.SelectedSkillMovieTexture.Value;
        game.Until(() => view.SelectedSkillMovieTexture.Value != picture, atMost: 2);
        game.Shot("choosing");

        game.Click("BasicTab");
        var second = Armed.BasicSkill2;
        Arm(Umbrella, "Slot1");
        game.Click("Slot2");
        game.Until(() => (second, Umbrella) == (Armed.BasicSkill1, Armed.BasicSkill2), atMost: 2);
        game.Shot("basic");

        game.Click("SuperTab");
        game.Click("DetailedSkill/Lock");
        game.Run(0.3f);
        game.Shot("question about the lock");
        game.Click("OkCancel/Confirm");
        game.Until(() => Armed.SuperSkill == PalmSprint, atMost: 2);
        game.Run(2);
        game.Click("Slot1");
        game.Check(!game.IsShown("SKILL:MSG_UNLOCK_SUPERSKILL_TO_EQUIP"), "the slot of a basic skill has nothing to say about a super skill");
        game.ComeBack();
        game.Check(SkillLockWrapper.GetSkillLock(Skyfall) && Owned.GetSkillLevel(Skyfall) == 2 && Armed.BasicSkill2 == Umbrella);
        SkillLockWrapper.SetSkillLock(PalmSprint, true);
        game.See("SKILL:MSG_UNABLE_TO_LOCK_SUPERSKILL");
        var me = game.StartMatch(inRoom: () =>
        {
            game.Click("SuperSkill");
            var offered = game.Find("Skills").Object.FindAbove<ProxyData_MatchingRoom_Custom_QuickMenu>()!.SkillList.Value!;
            game.Check(offered.Count > 0 && !offered.Exists(row => row.ContentsItemId == Skyfall), "the room leaves a locked skill out");
            game.Key(Key.Escape);
        });
        game.Equal(2, me.GetSkillLevel(Skyfall));
        game.Check(!new NetworkSuperSkillChoice().Candidates.Contains(Skyfall), "a locked skill isn't offered");

        void Arm(int skill, string slot)
        {
            game.RowOf(view.SkillList, "Skills", skill).Click();
            game.Click(slot);
            game.Run(0.3f);
        }
    }

    [Journey("Growth")]
    private static void Clears_a_training_from_the_menu_and_is_paid(Driver game)
    {
        game.LogIn(account => account.AtLevel(14));
        game.Until(() => GameStageLobby.Instance.IsIdle);
        var coins = DataManager.User.ServerData.Virir.Value;
        game.Click("Lobby/Practice");
        game.Row(1).Click();
        game.Row(2, "Categories").Click();
        var view = KivUIs.Instance.FindProxyBySlotType<ProxyData_TrainingMenuUI>(UISlotType.kTrainingMenu_Main)!;
        var training = SkillDescriptionTable.GetTableRow(Freezer)!.TrainingID;
        game.RowOf(view.TrainingEntryItems, "Trainings", training).Click();
        game.Shot("menu");
        game.Click("TrainingBtn_Money");
        game.UntilStage(StageEnum.kTutorial);
        game.Equal($"[{training}]", game.Host.Preferences.GetString($"OldTrainings_{DataManager.User.LoginIDHash}"));
        new Tutorials.PlayerBot(game) { ShootsLines = false }.PlayUntil(
            () => Tutorials.TrainingMenuJourneys.IsSettled((Client.Tutorials.ETutorialType)training));
        game.Equal(coins + 100, DataManager.User.ServerData.Virir.Value);
        game.Shot("cleared");
    }
}
