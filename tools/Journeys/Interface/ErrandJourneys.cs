using Kiv.Client.Figures;
using Kiv.Client.Match;
using Kiv.Client.Models;
using Kiv.Client.Plaza;
using Kiv.Client.Stages;
using Kiv.Client.Util;
using Kiv.Engine.Input;
using Kiv.Engine.Ui;
using Kiv.Journeys.Events;
using Kiv.Journeys.Growth;
using Kiv.Journeys.Lobby;
using Kiv.Journeys.Online;
using Kiv.Journeys.Shops;
using Kiv.Journeys.Tutorials;
using Kiv.Server;
using static Kiv.Client.Ui.UISlotType;

namespace Kiv.Journeys.Interface;

/// <summary>Things that players often do, played without the mouse: once with keys and once with a game pad.</summary>
internal static class ErrandJourneys
{
    private static readonly Action<Driver>[] Errands =
    [
        Signs_up_and_changes_a_setting, Buys_and_wears_a_hat, Raises_a_skill_and_claims_a_quest, Plays_a_match_and_leaves_its_result,
        Lays_a_stone_in_the_plaza, Looks_into_a_custom_room, Leaves_a_training,
    ];

    [Journeys]
    private static IEnumerable<Journey> ByKeysAndByPad() =>
        from errand in Errands
        from hands in (Hands[])[Hands.Keys, Hands.Pad]
        select new Journey(new JourneyAttribute("Errands"), $"{errand.Method.Name}_by_{hands}", game =>
        {
            game.Hands = hands;
            errand(game);
        });

    /// <summary>
    /// While the results are being counted, their button is hidden. Confirming must not press the control beside it instead.
    /// </summary>
    [Journey("Errands")]
    private static void Confirming_leads_out_of_a_result(Driver game)
    {
        ServedMatch.LogIn(game);
        game.Hands = Hands.Pad;
        game.PressArrow(System.Numerics.Vector2.UnitY);
        new ServedMatch(game, Protocol.GameMode.GM_STANDARD, seconds: 2).Finish();
    }

    private static void Signs_up_and_changes_a_setting(Driver game)
    {
        game.Launch();
        game.See(kLogin_SignUp);
        // After a second, Enter accepts the suggested name. With a pad, a keyboard appears on the screen first.
        game.Run(1.5f);
        game.Submit();
        if (game.Hands == Hands.Pad)
            game.Pad(PadButton.Start);
        game.UntilStage(StageEnum.kLobby);
        game.Until(static () => LobbyDriver.TheLobby.IsIdle);
        // On the keyboard, the focus ring appears with the first arrow key, which already leads on from Play.
        if (game.Hands == Hands.Keys)
        {
            game.Key(Key.Down);
            game.CheckFocus("Random");
            game.Key(Key.Home);
        }
        game.CheckFocus("Play");
        game.Shot("lobby");
        var figure = game.Find("Lobby_CharacterSlot").Object.Find<JOVMeshCharacter>()!;
        var facing = figure.GetCharacterRotation();
        game.Tell(game.Hands == Hands.Pad ? new PadAxisEvent(0, PadAxis.RightX, 1) : new KeyEvent(Key.E, true));
        game.Tell(game.Hands == Hands.Pad ? new PadAxisEvent(0, PadAxis.RightX, 0) : new KeyEvent(Key.E, false));
        game.Check(figure.GetCharacterRotation() != facing, "the figure turns");

        game.Click("TopUserInfo/Menu");
        game.CheckFocus("OnClickOption");
        game.Back();
        game.CheckFocus("Menu");
        game.Check(!game.IsShown(kGlobal_QuitGamePopup), "the key has closed only the menu");

        game.Click("TopUserInfo/Menu");
        game.Click("TopUserInfo/Settings");
        game.Click("SoundBgmOnOffToggle");
        game.Hover("SoundEffectVolumeSlider");
        var volume = DevicePreferences.Instance.SoundEffectVolume;
        game.PressArrow(-System.Numerics.Vector2.UnitX);
        game.Shot("settings");
        game.Back();
        game.Relaunch();
        game.Check(DevicePreferences.Instance is { SoundIsBgmOn: false } device && device.SoundEffectVolume < volume, "both settings have stayed");
    }

    private static void Buys_and_wears_a_hat(Driver game)
    {
        game.EnterRich();
        game.OpenShop("Costume");
        game.Click("Filter");
        game.Shot("drop-down");
        game.Row(1, "Character_FilterDropdown_PopupList").Hover();
        game.Back();
        game.CheckFocus("Filter");
        var card = game.Row(4, "GoodsPageList");
        var hat = card.Goods().ItemID;
        card.Click();
        game.See(kShop_PurchasePopup);
        game.Settle();
        game.Back();
        game.Run(0.3f);
        game.Check(game.Focused!.Object.IsBelow(card.Object), "the focus is back on the card");
        game.Shot("card");
        card.Click();
        game.Click("PurchasePopup/Buy");
        game.Run(1.5f);
        game.Confirm();
        game.Back();
        game.CheckFocus("Shop");
        game.Check(DataManager.Characters.GetLocalCharacterData(DataManager.Characters.ServerData.CurrentCharacterID)!.PartIDs.Contains(hat), "it is worn");
    }

    private static void Raises_a_skill_and_claims_a_quest(Driver game)
    {
        const int PalmSprint = 1101011;
        game.EnterLobby(4, static account => account.Rich().With(Client.Growth.SkillPopupHelper.PieceOf(PalmSprint), 99));
        game.Click("Lobby/SkillOpen");
        game.Click("UpgradeBtn");
        game.Click("Button_Upgrade_Popup");
        game.TakeResult("raised");
        game.Equal(2, GrowthDriver.Owned.GetSkillLevel(PalmSprint));
        game.Back();

        game.DoEverything();
        game.Click("Lobby/GrowthGuide");
        game.Click("FrameWnd/Daily");
        var claimable = DataManager.Quest.CustomData.AvailableDailyQuestRewardCount;
        game.Click("QuestScrollData/Claim");
        game.TakeReward();
        game.Run(0.5f);
        game.Shot("claimed");
        game.Check(DataManager.Quest.CustomData.AvailableDailyQuestRewardCount < claimable && game.Focused != null);
    }

    private static void Plays_a_match_and_leaves_its_result(Driver game)
    {
        game.EnterLobby();
        var me = game.StartMatch(inRoom: () =>
        {
            game.Run(2);
            game.CheckFocus("Button_Ready");
            game.Shot("room");
        });
        InputEvent Ask(bool isDown) => game.Hands == Hands.Pad ? new PadButtonEvent(0, PadButton.RightStick, isDown) : new KeyEvent(Key.I, isDown);
        game.Tell(Ask(true));
        game.Run(0.2f);
        game.See(Tables.Skills.SkillDescriptionTable.GetTableRow(Tables.Skills.SkillTable.GetTableRow(me.SuperSkillId)!.SkillDescriptionID)!.Description);
        game.Shot("skills");
        game.Tell(Ask(false));
        var start = me.Position;
        foreach (var (key, button) in (ReadOnlySpan<(Key, PadButton)>)[(Key.Left, PadButton.Left), (Key.Down, PadButton.Down)])
        {
            game.Tell(game.Hands == Hands.Pad ? new PadButtonEvent(0, button, true) : new KeyEvent(key, true));
            game.Run(0.4f);
            game.Tell(game.Hands == Hands.Pad ? new PadButtonEvent(0, button, false) : new KeyEvent(key, false));
        }
        game.Check(me.Position != start && game.Focused == null, "the arrows walk, and no ring is shown");
        game.Until(static () => ServedMatch.Shown == null, atMost: 300);
        for (var presses = 0; GameStageContainer.Instance.CurrentStage != StageEnum.kLobby; presses++)
        {
            game.Check(presses < 40, "confirming leads out of the result");
            game.Submit();
            game.Run(0.5f);
        }
    }

    private static void Lays_a_stone_in_the_plaza(Driver game)
    {
        game.EnterLobby();
        game.Click("Lobby/Plaza");
        game.UntilStage(StageEnum.kPlaza);
        var view = ((GameStagePlaza)GameStageContainer.Instance.CurrentStageComponent!).View!;
        game.Until(() => view.MyPlayer != null);
        var cell = new Common.StCellCoord(10, 8);
        view.MyPlayer!.TriggerMoveTo(cell.Center);
        game.Until(() => game.IsShown("Black"));
        game.Press(Key.Tab, PadButton.Back);
        game.CheckFocus("BlackButton");
        game.Shot("board");
        game.Submit();
        game.Until(() => view.StoneAt(cell)!.Value == Tables.Menus.PlazaMap.Black && game.Focused == null, atMost: 2);

        game.Press(Key.Tab, PadButton.Back);
        game.Click("People");
        game.Row(6, "PlazaPlayerList").Hover("Profile");
        game.Back();
        game.Run(0.2f);
        game.Check(EventSystem.Current is { UsesKeys: false } && game.IsShown(kPlaza_Main), "the keys walk again");
        game.Back();
        game.Until(() => !game.IsShown("PlazaPlayerList"));
        game.Back();
        game.UntilStage(StageEnum.kLobby);
    }

    private static void Looks_into_a_custom_room(Driver game)
    {
        game.EnterLobby();
        game.Click("Lobby/LOBBY:WORD_WITH_FRIENDS");
        game.UntilStage(StageEnum.kCustomMatchingRoom);
        game.Run(1);
        game.Back();
        game.UntilStage(StageEnum.kLobby);
        game.Run(1);
        game.CheckFocus("Friends");
    }

    private static void Leaves_a_training(Driver game)
    {
        game.EnterLobby();
        game.StartTraining(Client.Tutorials.ETutorialType.kTrainingFreezer);
        game.See(kGuide_SpeechUI);
        game.Press(Key.Escape, PadButton.Start);
        game.See("TRAINING:MSG_RETURN_CONFIRM");
        game.Back();
        game.Run(0.5f);
        game.Check(!game.IsShown(kGlobal_OkCancelMessageBox) && !game.Host.Clock.IsPaused, "the lesson goes on");
        game.Press(Key.Escape, PadButton.Start);
        game.Click("OkCancel/Confirm");
        game.UntilStage(StageEnum.kLobby);
    }

    internal static void CheckFocus(this Driver game, string name)
    {
        game.Run(0.5f);
        game.Equal(name, game.Focused?.Object.Name);
    }
}
