/*
 * Walks through Monster Mode's lobby, shops, training, equipment and runs, with checks on both the
 * screen and the server's account. Most journeys begin with Arrive, which prepares the account
 * before the login, and use Return to restart the client while the server keeps its state.
 * WithAccount and Server.Run change that state behind the client's back, so a restart or a new
 * request has to follow before the client shows it. Enter starts a run, Spin plays its first room,
 * and the longer Enter moves a run on to a later room.
 */
using System.Text.Json.Nodes;
using Kiv.Client.Models;
using Kiv.Client.MonsterMode;
using Kiv.Client.Net;
using Kiv.Client.Shops;
using Kiv.Client.Stages;
using Kiv.Client.Ui;
using Kiv.Client.Widgets;
using Kiv.Engine.Input;
using Kiv.Engine.Ui;
using Kiv.Journeys.Chat;
using Kiv.Journeys.Growth;
using Kiv.Journeys.Interface;
using Kiv.Journeys.Lobby;
using Kiv.Journeys.Shops;
using Kiv.Journeys.Social;
using Kiv.Protocol;
using Kiv.Server;
using Kiv.Simulation.MonsterMode;
using Kiv.Tables;
using Kiv.Tables.Monster;
using Kiv.Tables.Texts;
using static Kiv.Client.Ui.UISlotType;

namespace Kiv.Journeys.MonsterMode;

/// <summary>Tests Monster Mode from the main lobby on, with the real server.</summary>
internal static class MonsterLobbyJourneys
{
    /// <summary>
    /// Red and Gems are also what Balance takes: it subtracts 1000 to get the EMoneyType, so 1014
    /// becomes 14.
    /// </summary>
    private const int Red = 1014, Gems = 1009, Nozzle = 310100, Vest = 320100, WeaponScroll = 210000, TwirlaPiece = 140002;

    /// <summary>
    /// Read anew at each use, so it also holds after a restart has replaced the user's data.
    /// </summary>
    private static MMUserData.ServerDataDef Me => DataManager.MMUser.ServerData;

    [Journey("MonsterLobby")]
    private static void Looks_around_and_goes_back(Driver game)
    {
        Arrive(game, static account => account.With(Red, 1));
        game.Equal("30/30", Balance(game, 1018));
        // The next chapter can be looked at before it is open, but it says what is missing.
        game.Click("NextChapter");
        game.See("Clear chapter 1 to open it");
        game.Shot("locked");
        game.Click("PrevChapter");
        game.See("Best: 0 of 10 rooms");
        game.Hover("TopUserInfo/Money1014");
        game.See("ITEM:DESC_MONSTER_COIN");
        game.Shot("coins explained");
        // Each window must close by Escape before the next button is tried, and the lobby below
        // must stay.
        foreach (var (button, slot) in new[] { ("Mail", kMail_Main), ("Money1018", kMMTicketShop_Popup), ("Money1014", kMMShop_Main) })
        {
            game.Click("TopUserInfo/" + button);
            game.See(slot);
            game.Key(Key.Escape);
            game.Until(() => !game.IsShown(slot));
        }
        game.Click("TopUserInfo/Info");
        game.See("HELP:MONSTERS_1");
        game.Key(Key.Escape);
        game.Click("TopUserInfo/Chat");
        game.Shot("chat");
        game.Click("ChatWindow/Close");
        game.Click("TopUserInfo/Back");
        game.UntilStage(StageEnum.kLobby);
        game.Shot("back");
        // Going back also has to change the remembered mode, or the next login would count as
        // Monster Mode.
        game.Equal(PlayMode.PlayMode_PVP, DataManager.User.ServerData.LastPlayMode.Value);
    }

    [Journey("MonsterLobby")]
    private static void Opens_the_settings_and_lacks_gems_for_flowers(Driver game)
    {
        Arrive(game);
        game.Click("TopUserInfo/Menu");
        game.Click("TopUserInfo/Settings");
        game.See(kPreference_PreferencePopup);
        game.Key(Key.Escape);
        // Ann has to say something first, because her name beside the line is the way to her
        // profile and the flowers.
        ChatJourneys.Say(ChatJourneys.JoinAnn(game), "Hello!");
        game.Click("TopUserInfo/Chat");
        game.Click("Lines/Author");
        game.Click("UserInfoMiniPopup/Flowers");
        game.Click("kThousand/Send");
        game.Click("OkCancelMessageBox/Confirm");
        game.See("COMMON:MSG_NOT_ENOUGH_DIAMOND");
        // Confirming the lack of gems leads to the shop, where the first offer is bought.
        game.Click("OkCancelMessageBox/Confirm");
        game.Row(0, "Goods").Click("Buy");
        game.Receive();
    }

    [Journey("MonsterLobby")]
    private static void Looks_up_somebody_who_is_blocked(Driver game)
    {
        Arrive(game);
        // The request goes out directly, without a window, since this journey is about the list of
        // blocked people and not about blocking.
        KivGameServerManager.Instance.SendCSSCSetIgnoreUser(new() { target_open_id = game.AddPerson("Ann").OpenId }, null);
        game.Click("TopUserInfo/Menu");
        game.Click("TopUserInfo/Settings");
        game.Click("Tabs/Chat");
        game.Click("OpenIgnoreUserListPopup");
        game.Row(0, "Blocked").Click("Profile");
        game.See(kGlobal_UserInfoMiniPopup);
        game.See("Ann");
        game.Run(0.5f);
        game.Shot("blocked");
    }

    [Journey("MonsterLobby")]
    private static void Beats_the_last_boss_and_opens_a_chapter(Driver game)
    {
        Arrive(game);
        // Ten rooms count as cleared, so one more cleared room ends the chapter.
        Enter(game, clearedBefore: 10);
        game.TakeStairs();
        game.ClearRoom();
        game.TakeStairs();
        game.Click("MMResult_Popup/Okay");
        game.UntilStage(StageEnum.kMMLobby);
        game.See("MM_LOBBY:MSG_NEW_CHAPTER");
        game.Run(0.6f);
        game.Shot("new chapter");
        // The chapter is finished, but the tag still names room 4 of chapter 1, because nothing
        // has been claimed yet.
        game.Check(game.IsShown("RewardTag") && game.IsShown("Next reward: chapter 1, room 4"));
        game.Key(Key.Return);
        game.See("MM_ACHIEVEMENT:WORD_CLEAR");
        game.Run(0.6f);
        game.Shot("three to claim");
        // The same button serves for each reward in turn. The window of one reward must be closed
        // before the next can be claimed.
        for (var i = 0; i < 3; i++)
        {
            game.Click("Receive");
            game.Run(0.6f);
            game.Shot($"reward {i + 1}");
            game.Click("ReceiveSuccessPopup/Ok");
        }
        game.See("Reach room 4 of chapter 2");
        game.Run(0.6f);
        game.Shot("claimed");
        game.Hover("Milestone");
        game.See("Vest scroll x3");
        game.Shot("rewards of another room");
        game.Click("TopUserInfo/Back");
        game.See("MM_LOBBY:WORD_ENTER");
        game.Run(0.6f);
        // Coming back from the rewards and restarting the client are two ways to enter the lobby
        // again. Neither may repeat the announcement.
        game.Check(!game.IsShown("MM_LOBBY:MSG_NEW_CHAPTER"), "the new chapter is announced once");
        Return(game);
        game.See("Next reward: chapter 2, room 4");
        game.Check(game.IsShown("Chapter 2") && !game.IsShown("RewardTag") && !game.IsShown("MM_LOBBY:MSG_NEW_CHAPTER"));
    }

    [Journey("MonsterLobby")]
    private static void Goes_on_after_a_restart_and_then_gives_up(Driver game)
    {
        Arrive(game);
        Enter(game);
        Spin(game);
        // Both are noted before the restart, to be compared with the continued run and with the
        // coins paid in the end.
        var (map, coins) = (game.Launcher.Run!.Status.map_id, game.Launcher.Run!.Context.RedVirir);
        Return(game);
        game.See("MM:MSG_CONTINUE_PREVIOUS_GAME");
        game.Shot("run not over");
        // Escape leads back to the lobby. It doesn't give up a run that was paid for; only the button does.
        game.Key(Key.Escape);
        game.UntilStage(StageEnum.kLobby);
        // Escape has left the run open, so entering the mode asks the same question again.
        SwitchMode(game);
        game.Click("OkCancelMessageBox/Confirm");
        game.UntilStage(StageEnum.kMMInGame);
        game.UntilRoom();
        game.TakeStairs();
        game.Equal((2, map), (game.Room.Map.Stage.StageNo, game.Launcher.Run!.Status.map_id));
        // The server's record gets a vest and enough experience for the second level. Giving up
        // must then pay out what the server knows, including the level.
        game.WithAccount(static account =>
        {
            var hunter = account.Get<Hunter>();
            hunter.Run!.Loot.Add(new(Vest, 1));
            hunter.Run.AccountExp = MMUserExpTable.Get()!.Rows[1].AccrueExp;
        });
        Return(game);
        game.Click("OkCancelMessageBox/Cancel");
        game.See(kScoreResult_LevelUp);
        game.Run(0.5f);
        game.Shot("level of a run given up");
        game.Click("LevelUp/OnConfirm");
        // The payment comes with a reply from the server, so the balance is awaited, not read
        // once.
        game.Until(() => Balance(game, Red) == $"{coins}");
        // The run cost 5 of 30 keys when it began. Continuing it cost none.
        game.Equal("25/30", Balance(game, 1018));
    }

    [Journey("MonsterLobby")]
    private static void Quitting_the_game_undoes_no_defeat(Driver game)
    {
        Arrive(game);
        Enter(game);
        Spin(game);
        game.Key(Key.Escape);
        game.See(kMMPause_Popup);
        // The same check runs for Escape and for the pad's East button. The pause window lies
        // under the question, and one press must not close both.
        foreach (var stay in (Action[])[() => game.Key(Key.Escape), () => game.Pad(PadButton.East)])
        {
            game.Run(0.5f);
            game.Tell(new QuitEvent());
            game.See(kGlobal_QuitGamePopup);
            game.Run(0.5f);
            stay();
            game.Run(0.5f);
            game.Check(game.IsShown(kMMPause_Popup) && !game.IsShown(kGlobal_QuitGamePopup), "the key closes only the question");
        }
        game.Key(Key.Escape);
        game.Until(() => !game.IsShown(kMMPause_Popup));
        game.Fall();
        game.See(kMMRevive_Popup);

        // The client restarts while the hero lies fallen. Continuing must lead back to the same
        // question, or quitting would be a free revival.
        Return(game);
        game.Click("OkCancelMessageBox/Confirm");
        game.UntilStage(StageEnum.kMMInGame);
        game.See(kMMRevive_Popup, atMost: 5);
        game.Shot("still fallen after a restart");

        // Without the saved run on this device the server still knows of a run, but the client
        // can't continue it.
        game.Host.Preferences.Remove(SavedRuns.GetSaveFileID(DataManager.User.ServerData.LoginID));
        game.Host.Preferences.Save();
        // The experience is set on the server, so that closing this run also brings a new level
        // after the loot.
        game.WithAccount(static account => account.Get<Hunter>().Run!.AccountExp = MMUserExpTable.Get()!.Rows[1].AccrueExp);
        Return(game);
        game.See("MM:MSG_PREVIOUS_GAME_NOT_HERE");
        game.Shot("the run is stored elsewhere");
        game.Click("OkMessageBox/Confirm");
        game.See(kQuest_ReceiveSuccessPopup);
        game.Run(0.5f);
        game.Shot("what the run has earned");
        game.Click("ReceiveSuccess/Ok");
        game.See(kScoreResult_LevelUp);
    }

    [Journey("MonsterLobby")]
    private static void The_first_question_takes_an_answer_at_once_over_a_slow_line(Driver game)
    {
        Arrive(game);
        Enter(game);
        Spin(game);
        // The slow line is set before the restart, so that the lobby's requests are still
        // unanswered when the question appears.
        game.Line.Latency = TimeSpan.FromMilliseconds(250);
        game.Relaunch();
        game.Click("ModeSwitch");
        game.See("MM:MSG_CONTINUE_PREVIOUS_GAME");
        // This makes sure the case is the intended one: more than five replies are outstanding,
        // and yet the view waits for none of them.
        game.Check(KivGameServerManager.Instance.DueReplies.Count() > 5, "the replies for the lobby are still on their way");
        game.Check(!GameStageContainer.Instance.CurrentStageComponent!.NetworkUIView!.IsReplyDue);
        game.Click("OkCancelMessageBox/Cancel");
        // The player leaves before the reply about the run.
        game.Key(Key.Escape);
        game.UntilStage(StageEnum.kLobby);
        // The late replies arrive during these seconds, when the screen that asked for them is
        // gone. The game has to survive that.
        game.Run(3);
    }

    [Journey("MonsterLobby")]
    private static void Quitting_the_game_right_after_a_fight_costs_no_loot(Driver game)
    {
        Arrive(game);
        Enter(game);
        game.Until(() =>
        {
            // The list is copied because monsters can leave it as they are hit. Each takes its
            // whole HP as damage, and one in a balloon is moved to the hero. This repeats until
            // the room turns to looting.
            foreach (var monster in game.Room.Monsters.ToArray())
            {
                monster.ApplyDamage(new(monster.HP, EDamageType.kNormal));
                if (monster.IsInBalloon)
                    monster.Position = game.Hero.Position;
            }
            return game.Room.Phase == MMGameLevel.EPhase.Looting;
        });
        // StageExp already holds the full sum, while the hero has collected less. The restart
        // falls into this gap, and afterwards the hero must have all of it.
        var earned = game.Room.StageExp;
        game.Check(game.Hero.Exp < earned, "it is still on its way");
        Return(game);
        game.Click("OkCancelMessageBox/Confirm");
        game.UntilStage(StageEnum.kMMInGame);
        game.UntilRoom();
        game.Equal(earned, game.Hero.Exp);
        // The coins are compared between server and client, so that neither side has counted more.
        game.WithAccount(account => game.Equal(account.Get<Hunter>().Run!.RedVirir, game.Launcher.Run!.Context.RedVirir));
    }

    [Journey("MonsterLobby")]
    private static void Escape_right_after_the_start_leads_nowhere_else(Driver game)
    {
        Arrive(game);
        // The delay keeps the start under way while Escape is pressed. Otherwise the key would
        // come too late to test anything.
        game.Server.Network.Latency = TimeSpan.FromMilliseconds(300);
        game.Click("EnterGame");
        game.Key(Key.Escape);
        game.UntilStage(StageEnum.kMMInGame);
        // The lobby must still be in the history, as Escape would have removed it by going back.
        game.Check(UISceneManager.IsInHistory(StageEnum.kMMLobby));
    }

    [Journey("MonsterLobby")]
    private static void Enters_with_a_full_bag_falls_twice_and_rises_a_level(Driver game)
    {
        // The bag holds 200 pieces. 199 nozzles and the weapon that the hunter starts with fill it
        // exactly.
        Arrive(game, account => account.With(Nozzle, 199).Get<Hunter>().Exp = 35);
        game.Click("EnterGame");
        game.See("MM:WORD_NO_INVENTORY_ROOM");
        game.Click("OkCancelMessageBox/Confirm");
        game.UntilStage(StageEnum.kMMInGame);
        game.UntilRoom();
        Spin(game);
        game.ClearRoom();
        game.TakeStairs();
        game.Fall();
        game.See(kMMRevive_Popup);
        game.Run(0.1f);
        // Four quick presses stand for a player who was still hammering Enter when the hero fell.
        // The window has to ignore them.
        for (var press = 0; press < 4; press++)
        {
            game.Key(Key.Return);
            game.Run(0.4f);
        }
        game.Shot("fallen");
        game.Check(game.IsShown(kMMRevive_Popup), "fast presses of Enter neither spend gems nor give up");
        game.CheckFocus("QuitGameButton");
        game.Run(1);
        // The first Enter asks whether to quit, and the second answers no. Two presses in a row
        // therefore can't end the run.
        game.Key(Key.Return);
        game.See("MM_POPUP:WORD_QUIT");
        game.Run(0.5f);
        game.Shot("really give up");
        game.Key(Key.Return);
        game.Run(1);
        game.Check(game.IsShown(kMMRevive_Popup) && !game.IsShown(kGlobal_OkCancelMessageBox), "Enter twice keeps the run");
        // The pad must behave like the keyboard. East closes the question and must not open the
        // pause window behind it.
        game.Pad(PadButton.South);
        game.See("MM_POPUP:WORD_QUIT");
        game.Pad(PadButton.East);
        game.Run(1);
        game.Check(game.IsShown(kMMRevive_Popup) && !game.IsShown(kMMPause_Popup));
        game.CheckFocus("QuitGameButton");
        game.Key(Key.Right);
        game.CheckFocus("ReviveButton");
        game.Key(Key.Return);
        game.Until(() => game.Hero.IsAlive);
        // The second fall leads straight to the result, without another offer to revive.
        game.Fall();
        game.See(kMMResult_Popup);
        game.Run(2.1f);
        game.Shot("paid");
        game.Click("MMResult_Popup/Okay");
        game.See(kScoreResult_LevelUp);
        game.Run(0.5f);
        game.Shot("level");
        // With the mouse, a click on the picture is enough to close the window for the new level.
        game.Hands = Hands.Mouse;
        game.Click("LevelUp/Picture");
        game.See("Best: 1 of 10 rooms");
        game.Equal(("20", "5/80"), (Balance(game, Gems), game.Find("MMExpSliderText").Text));
        // The bag is still full, so the warning comes back at the next start.
        game.Key(Key.Return);
        game.See("MM:WORD_NO_INVENTORY_ROOM");
    }

    [Journey("MonsterLobby")]
    private static void Lacks_gems_at_the_trader_and_buys_some_inside_the_run(Driver game)
    {
        Arrive(game);
        // The wares are put into the server's run. The first costs more gems than the player has,
        // the second shows a ware with a count, and the third is sold out from the beginning.
        Enter(game, clearedBefore: 2, run => run.Wares = [new(Vest, Gems, 32), new(GoldenKeys.Item, Gems, 2, Count: 5), new(Vest, Gems, 9, IsSoldOut: true)]);
        game.Meet(MMObjectType.MMO_BLACK_MARKET, kMMIngame_BlackMarket);
        game.Run(0.5f);
        game.Shot("trader");
        game.Click("Product1/ItemButton");
        game.Run(0.5f);
        game.Shot("tickets");
        game.Click("ItemTooltipPopupForBlackMarket/Close");
        // The first attempt fails for lack of gems. After gems are bought in the run, the same
        // steps succeed with keys.
        Buy();
        game.See("COMMON:MSG_NOT_ENOUGH_DIAMOND");
        game.Click("OkCancelMessageBox/Confirm");
        game.Row(0, "Goods").Click("Buy");
        game.Receive();
        // Inside a run the shop doesn't offer its packages.
        game.Check(!game.IsShown("Packages"));
        game.Settle();
        game.Shot("shop in a run");
        game.Key(Key.Escape);
        game.Settle();
        game.Hands = Hands.Keys;
        Buy();
        game.See("SHOP:MSG_PURCHASE_SUCCESS");
        game.Shot("bought");
        game.Click("OkMessageBox/Confirm");
        game.See("MM_INGAME:WORD_SOLD_OUT");
        // The focus leaves what is sold out.
        game.Until(() => game.Focused?.Object.IsBelow(game.Find("Product1").Object) == true);
        game.Shot("sold out");
        game.Hands = Hands.Mouse;
        // In a slow frame, press and release come at once.
        game.Tell(new KeyEvent(Key.Escape, true), new KeyEvent(Key.Escape, false));
        game.Run(0.3f);
        game.Check(!game.IsShown(kMMIngame_BlackMarket) && !game.IsShown(kMMPause_Popup), "Escape closes the market, and opens nothing behind it");
        Return(game);
        // What was bought must be in the inventory after a restart, and exactly once.
        game.Equal(1, DataManager.MonsterModeInventory.GetPartsItemCount(Vest));

        // Goes from the ware over its description to the purchase. It doesn't wait for the answer,
        // because the two callers expect different ones.
        void Buy()
        {
            game.Click("Product0/ItemButton");
            game.Click("ItemTooltipPopupForBlackMarket/PurchaseButton");
            game.Click("PurchasePopup/PurchaseButton");
        }
    }

    [Journey("MonsterLobby")]
    private static void Buys_keys_and_finds_more_after_a_night(Driver game)
    {
        Arrive(game, account =>
        {
            // The keys are filled to 30 first, so that taking 29 leaves exactly one, too few to
            // start a run.
            GoldenKeys.Refill(account);
            account.Inventory.Take(GoldenKeys.Item, 29);
        });
        game.Hands = Hands.Keys;
        game.Click("EnterGame");
        // The shop for keys opens instead of the run. Its focus is on the close button, so a stray
        // Enter buys nothing.
        game.CheckFocus("CloseButon");
        game.Click("Pack0/Buy");
        game.Hands = Hands.Mouse;
        game.Click("ReceiveSuccessPopup/Ok");
        game.Click("TicketShop_Popup/CloseButon");
        // One key was left and the pack brings five.
        game.Equal("6/30", Balance(game, 1018));
        game.Shot("timer");
        // Half a day is enough for the 24 missing keys. The mode is entered again to show the new
        // balance.
        game.Days(0.5);
        SwitchMode(game);
        game.Equal("30/30", Balance(game, 1018));
    }

    [Journey("MonsterLobby")]
    private static void Keys_lead_there_and_back_to_the_same_button(Driver game)
    {
        game.LogIn(static account => account.AtLevel(7));
        // The keys would go astray while the lobby is still busy with its opening.
        game.Until(static () => LobbyDriver.TheLobby.IsIdle);
        game.Hands = Hands.Keys;
        SwitchMode(game);
        game.Run(1);
        // The windows of a run begin at their main button, whatever had the focus before.
        EventSystem.Current!.FocusDefault();
        game.Back();
        game.UntilStage(StageEnum.kLobby);
        game.Run(1);
        // The focus returns to the button that led away, not to the lobby's default.
        game.CheckFocus("ModeSwitchButton");
    }

    [Journey("MonsterLobby")]
    private static void Finds_the_hero_in_the_lobby_after_each_screen(Driver game)
    {
        Arrive(game, static account => account.WithCharacter(2));
        foreach (var (door, slot) in new[] { ("Growth", kMMGrowth), ("Equipment", kMMEquipment_Main), ("Rewards", kMMStageReward), ("Shop", kMMShop_Main) })
        {
            game.Click("MMLobby_Main/" + door);
            game.See(slot);
            // Choosing here changes the current character in the middle of the loop. The lobby has
            // to show the new one after this door and keep it after the next two.
            if (door == "Equipment")
                ChooseCharacter(game, 2);
            game.Run(0.5f);
            game.Click("TopUserInfo/Back");
            game.Until(() => !game.IsShown(slot));
            game.Run(1.2f);
            var hero = KivUIs.Instance.GetProxyBySlotType<ProxyData_MMLobby>(kMMLobby_Main)!.Hero;
            // The number is taken from the figure that the lobby shows and compared with the
            // account's.
            game.Equal(Me.CurrentCharacterId.Value, hero.GetProxyData<ProxyData_GameControl_PlayerSlot_DecorationSet>()!.GetDecoration().GetcharacterID());
            game.Shot("after " + door);
        }
    }

    [Journey("MonsterLobby")]
    private static void Changes_the_weapon_and_asks_for_a_locked_character(Driver game)
    {
        Arrive(game, static account => account.With(TwirlaPiece, 10).With(Red, 700).With(WeaponScroll, 2).With(Nozzle + 5, 1));
        game.Click("Equipment");
        game.Run(0.5f);
        game.Shot("gear");
        game.Row(0, "Items").Click("Button");
        game.See("Level 3 of 3");
        game.Click("ItemTooltipPopup/EquipButton");
        game.Until(() => !game.IsShown("ItemTooltipPopup"));
        game.Run(0.5f);
        game.Shot("worn");
        game.Hands = Hands.Keys;
        game.Click("Weapon/Button");
        // Selling what is worn takes two questions, and both begin on Cancel. Going back from the
        // second keeps the weapon.
        game.Click("SellButton");
        game.CheckFocus("Cancel");
        game.Click("OkCancelMessageBox/Confirm");
        game.See("MM_POPUP:MSG_SELL_EQUIPPED");
        game.CheckFocus("Cancel");
        game.Back();
        // An upgrade uses up a second piece of the same kind, and the account has just one.
        game.Click("ItemTooltipPopup/UpgradeButton");
        game.See("MM_BARRACK:MSG_NEEDS_COPY");
        game.CheckFocus("CancelButton");
        // One step back closes the upgrade, the next the description below it.
        game.Back();
        game.Back();
        game.Hands = Hands.Mouse;
        // The character isn't owned, so the choice is refused with an error and nothing is put on.
        ChooseCharacter(game, 2);
        game.See("EC_MM_CHARACTER_NO_EXIST");
        game.Run(0.3f);
        game.Shot("locked character");
    }

    [Journey("MonsterLobby")]
    private static void Dresses_a_hero_who_then_fights_with_the_numbers_shown(Driver game)
    {
        // The account gets what each step uses up: coins and scrolls for the weapon, two equal
        // vests to merge, and one ring to sell. Two trained skills add to the hero's numbers.
        Arrive(game, account =>
        {
            account.WithCharacter(2).With(Red, 700).With(WeaponScroll, 2).With(Vest + 5, 2).With(340200, 1);
            account.Get<Training>().Levels = new() { [1] = 1, [2] = 1 };
        });
        game.Click("Equipment");
        game.Hands = Hands.Keys;
        game.Click("Weapon/Button");
        game.CheckFocus("LevelupButton");
        game.Hands = Hands.Mouse;
        game.Click("ItemTooltipPopup/LevelupButton");
        game.Click("LevelupPopup/LevelUpButton");
        game.See("Level 2 of 3");
        // Another click at the same spot must not raise the weapon a second time, so the level is
        // read again.
        game.ClickPointer();
        game.Run(0.5f);
        game.See("Level 2 of 3");
        game.Click("ItemTooltipPopup/Close");
        // Each character wears gear of its own. After the change the weapon has to be put on once
        // more.
        ChooseCharacter(game, 2);
        game.Until(() => Me.CurrentCharacterId == 2);
        game.Row(0, "Items").Click("Button");
        // The two vests become one, which starts again at level 1.
        game.Click("ItemTooltipPopup/UpgradeButton");
        game.Click("UpgradePopup/UpgradeButton");
        game.See("Level 1 of 3");
        game.Click("ItemTooltipPopup/EquipButton");
        game.Click("Categories/MM_BARRACK:WORD_INVEN_WEAPON");
        game.Row(0, "Items").Click("Button");
        game.Click("ItemTooltipPopup/EquipButton");
        game.Hands = Hands.Keys;
        // The empty place for a ring must move the focus to the first item that fits, not just
        // filter the list.
        game.Click("Ring/EmptySlot");
        game.Run(0.2f);
        game.Check(game.Focused!.Object.IsBelow(game.Row(0, "Items").Object), "an empty place leads to what fits it");
        game.Hands = Hands.Mouse;
        game.Row(0, "Items").Click("Button");
        game.Click("SellButton");
        game.Click("OkCancelMessageBox/Confirm");
        game.Click("ReceiveSuccessPopup/Ok");
        // The only ring is sold, so the list for rings is empty. The next click shows the other
        // gear again.
        game.See("MM_BARRACK:MSG_EMPTY");
        game.Click("Categories/MM_BARRACK:WORD_INVEN_ALL");
        game.Click("StatInfo");
        game.See("MM_STAT:STAT_708");
        game.Key(Key.Escape);
        game.Shot("dressed");
        game.Equal(("137", "1100", "40"), (game.Find("AttackPointText").Text, game.Find("VitalPointText").Text, Balance(game, Red)));
        game.Click("TopUserInfo/Back");
        Enter(game);
        // The hero in the fight must have the same attack and health as the equipment screen
        // showed, 137 and 1100.
        game.Equal((2, 137, 1100), (game.Hero.CharacterID, game.Hero.BaseAD, game.Hero.MaxHP));
    }

    [Journey("MonsterLobby")]
    private static void Gets_gear_by_mail_and_a_friend_into_the_party(Driver game)
    {
        // Arrive isn't used here, because the invitation has to be sent from the main lobby before
        // the mode is switched.
        game.LogIn(static account => Hunter.Of(account.AtLevel(7)));
        game.WithAccount(static account => account.PostMail(RegularMailing.MAINTENANCE, MailContentType.MCT_NONE, [new(Vest, 1)]));
        var ann = game.AddFriend("Ann");
        game.Click("Lobby/Invite");
        game.RowWith("Players", "Ann").Click("Invite");
        ann.Take<SCPairingReceiveInvitation>();
        game.Key(Key.Escape);
        SwitchMode(game);
        // Ann answers after the switch, so the news of the party must reach the player in Monster
        // Mode too.
        ann.Send(new CSPairingAnswer { inviter_id = SocialDriver.MyId });
        game.See("You are in a party with Ann.");
        game.Click("Equipment");
        game.Click("TopUserInfo/Mail");
        game.Click("Mail_Main/ReceiveAll");
        game.Click("ReceiveSuccess/Ok");
        game.Key(Key.Escape);
        // The starting weapon and the vest from the mail make two.
        game.See("2/200");
    }

    [Journey("MonsterLobby")]
    private static void Trains_until_it_may_choose(Driver game)
    {
        Arrive(game, account => account.With(Red, 3250).Get<Hunter>().Exp = 2640);
        game.Click("Growth");
        // The count is what remains after each training, from 11 down to 2, so the loop trains ten
        // times. The free choice must stay hidden before each of them.
        for (var left = 11; left > 1; left--)
        {
            game.Check(!game.IsShown("Direct"));
            game.Key(Key.Return);
            game.Until(() => game.Find("StringAvailableUpgradeCount").Text == $"{left}");
        }
        game.Key(Key.Right);
        game.Key(Key.Return);
        game.CheckFocus("Button");
        game.Shot("choosing");
        game.Click("Skill3/Button");
        game.Click("OkCancelMessageBox/Confirm");
        game.Until(() => game.IsShown("Random"));
        // The bonus explains itself while the button is held, so the shot comes before the
        // release.
        game.Press("Bonus/Button");
        game.See("MM_ADDON:DESC_40111");
        game.Run(0.3f);
        game.Shot("held");
        game.Release();
        game.Click("Random");
        game.Click("OkCancelMessageBox/Confirm");
        game.See("1600 monster coins");
        game.Click("TopUserInfo/Back");
        game.See(kMMGrowth);
        Return(game);
        // Ten trainings from the loop and the chosen one make eleven. The last try, which shows
        // the price of 1600 coins, has added none.
        game.Equal(11, Me.MMUser.Value.passive_skill_depth);
    }

    [Journey("MonsterLobby")]
    private static void Trains_for_the_last_time(Driver game)
    {
        Arrive(game, static account =>
        {
            account.With(Red, 100_000).Get<Hunter>().Exp = MMUserExpTable.Get()!.Rows[^1].AccrueExp;
            // A single level is missing, that of skill 1. Whatever the draw, it can hit nothing
            // else, and the result is certain.
            account.Get<Training>().Levels = new() { [1] = 9, [2] = 10, [3] = 10, [4] = 10, [5] = 10, [10] = 10 };
        });
        game.Click("Growth");
        game.Key(Key.Return);
        game.Until(() => game.Find("Random/Amount").Text == "0");
        game.Check(Me.MMUser.Value.passive_skills.TrueForAll(static skill => skill.skill_level == 10));
    }

    [Journey("MonsterLobby")]
    private static void Has_trained_everything(Driver game)
    {
        Arrive(game, static account =>
        {
            account.Get<Hunter>().Exp = MMUserExpTable.Get()!.Rows[^1].AccrueExp;
            // Nothing is left to train. The screen must open all the same and show an amount of 0.
            account.Get<Training>().Levels = new() { [1] = 10, [2] = 10, [3] = 10, [4] = 10, [5] = 10, [10] = 10 };
        });
        game.Click("Growth");
        game.Run(0.5f);
        game.Shot("trained");
        game.Equal("0", game.Find("Random/Amount").Text);
    }

    [Journey("MonsterLobby")]
    private static void Buys_a_package_to_its_limit_and_opens_chests(Driver game)
    {
        game.Hands = Hands.Mouse;
        Arrive(game, account => account.With(Gems, 200).Get<Hunter>().MaxStage = 6);
        game.Click("MMLobby_Main/Shop");
        // The package may be bought three times. It then has to vanish from the carousel.
        for (var bought = 0; bought < 3; bought++)
        {
            game.Row(0, "Carousel").Click("Buy");
            Confirm();
        }
        game.Until(() => !game.IsShown("MM_SHOP:NAME_101"));
        game.Shot("hoard");
        // Nobody touches the carousel in this time, so the second page must come by itself.
        game.Run(5.5f);
        game.Check(game.IsShown("Page1/IsChosen"), "the carousel turns");
        game.Shot("weekly");
        // The ticket came with the packages and opens a chest without coins. The next chest has a
        // price, and the purse is empty.
        game.Click("Chest0/UseTicket");
        game.Run(0.5f);
        game.Shot("chest");
        game.Click("ReceiveSuccessPopup/Ok");
        game.Click("Chest0/Buy");
        game.Click("OkCancelMessageBox/Confirm");
        game.See("SHOP:MSG_PURCHASE_FAIL_MONEY");
        game.Shot("not enough coins");
        game.Click("OkMessageBox/Confirm");
        game.Click("MMShop_Main/Coins");
        game.Shot("coins");
        for (var i = 0; i < 2; i++)
        {
            game.Row(0, "Goods").Click("Buy");
            Confirm();
        }
        game.Click("Packages");
        game.Click("Chest0/Buy");
        Confirm();
        // The three pieces are the starting weapon and one from each of the two chests.
        game.Equal(("400", 3), (Balance(game, Red), DataManager.MonsterModeInventory.GetPartsItems().Count));

        // Closes the question and then the window with the goods. The pause between them lets the
        // purchase arrive.
        void Confirm()
        {
            game.Click("OkCancelMessageBox/Confirm");
            game.Run(0.5f);
            game.Click("ReceiveSuccessPopup/Ok");
        }
    }

    [Journey("MonsterLobby")]
    private static void Coins_show_their_new_price_before_it_is_paid(Driver game)
    {
        Arrive(game, static account => account.With(Gems, 200));
        var gems = game.Holds(Gems);
        game.Click("MMLobby_Main/Shop");
        game.Click("MMShop_Main/Coins");
        // The price changes in the server's table after the client has loaded its own. The client
        // therefore shows the old price when it buys.
        var tables = game.Server.Server.Service<ServedTables>();
        var rows = JsonNode.Parse(tables.TextOf<MMShopTable>())!;
        rows.AsArray().First(static row => (int)row!["ID"]! == 11)!["SalePrice"] = 12;
        tables.Replace<MMShopTable>(rows.ToJsonString());
        game.Row(0, "Goods").Click("Buy");
        game.Click("OkCancelMessageBox/Confirm");
        // The purchase is refused, and the list must now show the new price of 12. The gems are
        // the same as before, so the player pays nothing without having seen the price.
        game.See("EC_FILE_UPDATED");
        game.Equal(12, game.Row(0, "Goods").Object.Get<MoneyShopGoodsScrollItem>()!.Data.Gems);
        game.Equal(gems, game.Holds(Gems));
    }

    [Journey("MonsterLobby")]
    private static void The_weekly_package_comes_back(Driver game)
    {
        Arrive(game, account => account.With(Gems, 200));
        game.Click("MMLobby_Main/Shop");
        game.Click("Page1");
        game.Run(0.5f);
        // The period is noted before the purchase, because the package of the next week has to
        // show a different one.
        var period = game.Row(1, "Carousel").Find("EventPeriodText").Text;
        game.Row(1, "Carousel").Click("Buy");
        game.Click("OkCancelMessageBox/Confirm");
        game.Until(() => !game.IsShown("Page1"));
        game.Days(7);
        SwitchMode(game);
        game.Click("MMLobby_Main/Shop");
        game.Click("Page1");
        game.Run(0.5f);
        game.Shot("next week");
        game.Check(game.Row(1, "Carousel").Find("EventPeriodText").Text != period);
        game.Click("Gems");
        game.Run(0.5f);
        game.Shot("gems");
        // The expected label is built from the store's table, so it follows a change of the amount
        // there.
        game.Equal(I18N.Format("CASHSHOP:PRODUCT_DIAMOND_COUNT", StoreProduct.Find(row => row.BillingShopItemID == 1)!.Item.DiaAmount),
            game.Row(0, "Goods").Find("NameLabel").Text);
        game.Click("Packages");
        game.Run(0.5f);
        game.Check(game.IsShown("Page0/IsChosen"), "the tab begins at its first package");

        game.Row(1, "Carousel").Click("Buy");
        game.Click("OkCancelMessageBox/Confirm");
        game.Until(() => !game.IsShown("Page1"));
        // Moves the clock to 20 seconds before the week ends. The difference is in seconds, and
        // 86400 of them make a day. The package was just bought, so it must still be missing.
        game.Days(game.Server.Server.Run(static call => call.Calendar.Week.End - call.Now - 20) / 86400.0);
        SwitchMode(game);
        game.Click("MMLobby_Main/Shop");
        // The first page is awaited, since the missing second page would prove nothing while the
        // shop is still opening.
        game.Until(() => game.IsShown("Page0"));
        game.Check(!game.IsShown("Page1"));
        game.Click("Gems");
        // 25 seconds carry the game past the end of the week with the shop open. The package must
        // return without leaving the shop.
        game.Run(25);
        game.Click("Packages");
        game.Until(() => game.IsShown("Page1"));
    }

    /// <summary>
    /// Reads the text on the screen, not the account, so it also proves that the display was
    /// updated. Item 1018 becomes money type 18.
    /// </summary>
    internal static string Balance(Driver game, int item) => game.Find($"TopUserInfo/MoneyInfoProxyDatas@{(EMoneyType)(item - 1000)}.Text").Text;

    /// <summary>An author has taken the player's character, the pet and the weapon out of the tables.</summary>
    [Journey("MonsterLobby")]
    private static void Goes_on_without_what_the_tables_have_lost(Driver game)
    {
        const int gone = 999;
        Arrive(game);
        game.WithAccount(static account =>
        {
            var (loadout, gear) = (account.Get<Loadout>(), account.Get<Gear>());
            // The worn piece is found through the current character, so this has to happen before
            // the character's number is overwritten. Single holds because a new hunter wears one
            // piece.
            gear.Pieces[gear.Worn[account.Get<Hunter>().Character].Single()] = gone;
            (loadout.Character, loadout.Pet, account.Get<Hunter>().Character) = (gone, gone, gone);
            (account.Inventory.Edit(149999).Count, account.Inventory.Edit(149999).Grade) = (1, 1);
        });
        Return(game);
        game.Shot("lost weapon");
        game.Click("EnterGame");
        game.UntilStage(StageEnum.kMMInGame);
        // The restart leaves the run and comes back to the main lobby, whose screens for pets and
        // characters must also open.
        game.Relaunch();
        foreach (var screen in (string[])["Pets", "CharacterChange"])
        {
            game.Click("Lobby/" + screen);
            game.Run(1);
            game.Shot(screen);
            game.Key(Key.Escape);
        }
        // Finding the button shows that the lobby is still usable after both screens.
        game.Find("Lobby/Play");
    }

    /// <summary>
    /// "build" runs last in the login's preparation, so it can override the level and the hunter
    /// made before it. The client sees the finished account from the start.
    /// </summary>
    internal static void Arrive(Driver game, Action<Account>? build = null)
    {
        game.LogIn(account =>
        {
            Hunter.Of(account.AtLevel(7));
            build?.Invoke(account);
        });
        SwitchMode(game);
    }

    /// <summary>
    /// The server and its accounts go on as they were. If a run is open, its question appears after
    /// the switch, and the caller has to answer it.
    /// </summary>
    internal static void Return(Driver game)
    {
        game.Relaunch();
        SwitchMode(game);
    }

    internal static void SwitchMode(Driver game)
    {
        game.Click("ModeSwitch");
        // The text shows that the lobby of the mode is there; the short pause lets it settle
        // before the next click.
        game.See("MM_LOBBY:WORD_ENTER");
        game.Run(0.1f);
    }

    internal static void Enter(Driver game)
    {
        game.Click("EnterGame");
        game.UntilStage(StageEnum.kMMInGame);
        // Checked before waiting for the room, because the transition is gone by the time the room
        // is ready.
        game.Check(game.IsShown(kMMLevelTransition), "the room appears from behind the transition");
        game.UntilRoom();
    }

    /// <summary>
    /// The row is found by the character's number in the list of the equipment screen, so that
    /// screen has to be open.
    /// </summary>
    private static void ChooseCharacter(Driver game, int id) => game.RowOf(
        KivUIs.Instance.GetProxyBySlotType<ProxyData_MMEquipmentManagement>(kMMEquipment_Main)!.CharacterList, "Characters", id).Click();

    /// <summary>Plays the first room, in which the wheel of rewards comes after a small fight.</summary>
    internal static void Spin(Driver game)
    {
        // The wheel stands in the room once the fight is over, so the order of these steps is
        // fixed. At the end the hero is in the next room.
        game.ClearRoom();
        game.Meet(MMObjectType.MMO_ROULETTE, kMMIngame_RewardRoulette);
        game.Click("SpinRoulette");
        game.Until(() => !game.IsShown(kMMIngame_RewardRoulette));
        game.TakeStairs();
    }

    /// <summary>Continues a run after telling the server that the hero has come this far.</summary>
    internal static void Enter(Driver game, int clearedBefore, Action<Run>? change = null)
    {
        // Entering creates the run on the server, which the change below needs. The first room is
        // cleared before the record is touched.
        Enter(game);
        game.ClearRoom();
        string me = DataManager.User.ServerData.LoginID;
        game.Server.Server.Run(call =>
        {
            // The map comes from the row 101 + clearedBefore, so 2 cleared rooms read row 103. The
            // wheel is emptied.
            var run = call.Find(me)!.Get<Hunter>().Run!;
            (run.Cleared, run.Map, run.Wheel) = (clearedBefore, MMStagesTable.GetTableRow(101 + clearedBefore)!.MapJsonPath0, []);
            // Comes after the fields above, so a caller can replace them as well as add wares.
            change?.Invoke(run);
        });
        // The client has to restart after the change, since it would otherwise go on with the room
        // it already has.
        Return(game);
        game.Click("OkCancelMessageBox/Confirm");
        game.UntilStage(StageEnum.kMMInGame);
        game.UntilRoom();
    }
}
