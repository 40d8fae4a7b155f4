/*
 * Plays the treasure island and the bingo book through the screen, starting each journey from an
 * account that Begin prepares. There are two states to keep apart: the account on the server,
 * which OnServer changes, and the client's view of it in DataManager. Resume changes the first and
 * relaunches so that both agree, while the journey about refusals lets them differ on purpose.
 * Fight and EndMinigame don't play to the end, but force the outcome once the match or game has
 * started. ClockJourneys uses WinBattle and EndMinigame too.
 */
using System.Reflection;
using Kiv.Client.Lobby;
using Kiv.Client.Minigames;
using Kiv.Client.Models;
using Kiv.Client.Net;
using Kiv.Client.Stages;
using Kiv.Client.Util;
using Kiv.Engine.Input;
using Kiv.Journeys.Online;
using Kiv.Protocol;
using Kiv.Server;
using Kiv.Tables;
using Kiv.Tables.Economy.Growth;
using Kiv.Tables.Items;
using Kiv.Tables.Menus;
using static Kiv.Client.Ui.UISlotType;

namespace Kiv.Journeys.Events;

internal static class BoardJourneys
{
    [Journey("Events")]
    private static void Rolls_around_the_island(Driver game)
    {
        game.Begin(14, static account => account.Get<TreasureIsland>().LandId = 1023);
        game.Click("Lobby/TreasureIslandOpen");
        game.Click("ChargeDice");
        game.Click("MassPurchasePopup/Buy");
        // The purchase counts only when the new dice have reached the client's own data, which is
        // what the screen shows.
        game.Until(static () => DataManager.User.ServerData.DiceCount == 6, 3);
        game.Run(1.2f);
        game.Look("map");
        game.Click("Land1002");
        game.Click("Keeper");
        game.Look("keepers");
        game.Click("TREASURE:WORD_ROLL");
        game.Run(0.6f);
        game.Look("die");
        game.Click("RollDiceConfirm");
        game.See("TREASURE:WORD_LAP");
        game.Run(0.6f);
        game.Look("lap");
        game.TakeReward();

        // From here on, each part of the island is entered by setting the field and the next
        // action on the server. So the journey doesn't depend on what the die shows.
        Resume(game, 1005, TreasureActionType.TIAT_SELECT_GOLD_KEY);
        game.See("TREASURE:MSG_PICK");
        // The first Enter shows the focus, the second takes the card, and the third closes the popup.
        game.Key(Key.Return);
        game.Key(Key.Return);
        game.Run(0.6f);
        game.Look("card");
        game.Key(Key.Return);
        game.Until(() => !game.IsShown("TREASURE:MSG_PICK"));
        game.Run(3);

        Resume(game, 1020, TreasureActionType.TIAT_ENTER_STAGE);
        game.Run(1.5f);
        game.Look("battle");
        var skill = DataManager.Inventory.CustomData.AccountEquippedSkill.Value.BasicSkill1;
        // Only the client's count is lowered, so the warning about a depleted skill appears before
        // a match is asked for.
        DataManager.Inventory.GetSkill(skill)!.Set(skill, 2);
        game.Click("TreasureIsland_UI/Start");
        game.See("COMMON:MSG_POPUP_ITEM_DEPLETED_1");
        game.Click("OkCancelMessageBox/Confirm");
        game.See(kShop_MassPurchasePopup);
        game.Key(Key.Escape);
        game.Run(1);
        game.Key(Key.Escape);
        game.See(kTreasureIsland_UI);
        // The count must go up again before WinBattle, or Start would bring the same warning
        // instead of a match.
        DataManager.Inventory.GetSkill(skill)!.Set(skill, 30);
        // A battle on the island is a match as well, but it must not replace the mode that the
        // player chose for Play.
        var chosen = DevicePreferences.Instance.LastMatchMode;
        WinBattle(game);
        game.Equal(chosen, DevicePreferences.Instance.LastMatchMode, "the mode that Play starts");

        // One point of experience is missing to the next level.
        game.OnServer(static account => account.With(
            EMoneyType.kExp.ToItemID(), UserExpTable.GetTableRow(account.Profile.Level + 1)!.AccrueExp - 1 - account.Inventory.Count(EMoneyType.kExp)));
        Resume(game, 1020, TreasureActionType.TIAT_ENTER_STAGE);
        // Even a defeat must bring the one missing point. If the next level needs 500 and the
        // account had 320, then 179 were added above, and the battle starts at 499.
        Fight(game, wins: false);
        game.See(kScoreResult_LevelUp);
        game.Run(3);
        game.Look("new level");
        game.Key(Key.Return);
        game.See("TREASURE:WORD_ROLL");
        game.Run(0.2f);
        // After Enter has closed the level-up screen, the focus must be back on the roll button.
        // Without a focus, the name is null and the comparison fails.
        game.Equal("RollDiceButton", game.Focused?.Object.Name);
        game.Look("lost");
    }

    [Journey("Events")]
    private static void Plays_bingo(Driver game)
    {
        // Cells 0 to 2 are cleared from the start. Cell 3 is then won in a minigame and cell 4 is
        // swept with the ticket, which completes the line from 0 to 4.
        game.Begin(10, static account => BingoBook.Of(account.With((int)EBingoItemIds.kTicketEasy, 1)).Boards[0].Cleared.AddRange([0, 1, 2]));
        game.Click("Lobby/ButtonBingoBook");
        game.Look("season");
        game.Click("NewSeason/COMMON:WORD_OK");
        game.Click("Cell3");
        game.Look("cell");
        game.Click("Popup_Enter/Play");
        EndMinigame(game, Minigame.EFinishType.kFailed);
        game.Click("Popup_Retry/Again");
        // This is looked at once, without waiting, so a popup that needs a second click fails
        // here.
        game.Check(!game.IsShown(kBingo_Popup_Retry), "the first click counts");
        EndMinigame(game, Minigame.EFinishType.kCleared);
        game.TakeReward();
        game.Click("Cell4");
        game.Click("Sweep");
        game.See("BINGO:WORD_BINGO");
        game.Look("line");
        game.TakeReward();
        game.See(kQuest_ReceiveSuccessPopup);
        // The accepted invitation closes the board, but the player still sees the second reward, and the third.
        game.Server.AddPlayer("Ann").Succeed<SCPairingInvite>(new CSPairingInvite { invitee_id = DataManager.User.ServerData.LoginID });
        game.Click("InvitePartyPopup/Accept");
        game.Run(1);
        game.TakeReward();
        game.Run(1);
        game.TakeReward();
        game.Click("Lobby/LeaveParty");
        game.Click("MessageBox/Confirm");
        game.Click("Lobby/ButtonBingoBook");
        game.Click("BuyKeys");
        game.Click("More");
        game.Look("keys");
        game.Click("PurchaseTicket/Buy");
        game.See("9/10");
        game.Run(1.2f);
        game.Look("board");
        game.Click("Bingo_Main/Reset");
        game.Click("COMMON:WORD_OK");
        game.See("0%");
        game.Click("Bingo_Main/Previous");
        // The board chosen with Previous must still be the chosen one after a restart, so its name
        // is looked for only then.
        game.Relaunch();
        game.Click("Lobby/ButtonBingoBook");
        game.See("BINGO:WORD_HARD");
    }

    [Journey("Events")]
    private static void Goes_on_after_the_server_refuses(Driver game)
    {
        game.Begin(14, static account =>
        {
            var island = account.With((int)EBingoItemIds.kTicketEasy, 1).Get<TreasureIsland>();
            (island.LandId, island.NextAction) = (1005, TreasureActionType.TIAT_SELECT_GOLD_KEY);
        });
        game.Click("Lobby/TreasureIslandOpen");
        game.See("TREASURE:MSG_PICK");
        game.Click("GoldKeyConfirm");
        // No card has been clicked yet, so the popup must go and come back. Without this wait, the
        // next line would be content with the popup that is still open.
        game.Until(() => !game.IsShown("TREASURE:MSG_PICK"));
        game.See("TREASURE:MSG_PICK");
        // The server now expects a roll, but without a relaunch the client still offers the cards.
        // Confirming one must lead on to the roll instead of leaving the player stuck.
        game.OnServer(static account => account.Get<TreasureIsland>().NextAction = TreasureActionType.TIAT_ROLL_DICE);
        game.Click("Card1");
        game.Run(0.5f);
        game.Click("GoldKeyConfirm");
        game.See("TREASURE:WORD_ROLL");
        game.OnServer(static account => TreasureIsland.Of(account).Dice = 0);
        game.Click("TREASURE:WORD_ROLL");
        game.See(ErrorCode.EC_TREASURE_NOT_ENOUGH_DICE.ConvertToI18N());
        // Hovering needs the button to be in view and uncovered, so the check below runs when the
        // player could go on.
        game.Hover("TREASURE:WORD_ROLL");
        game.Check(!GameStageLobby.Instance.IsPausedUpdatingTopUserInfo, "the money counts again");

        GameStageLobby.Instance.ExecuteLobbyCommand(ELobbyCommandType.kOpenBingoBook);
        game.Click("NewSeason/COMMON:WORD_OK");
        // The board was opened while there were keys, so the client offers the sweep and only the
        // server refuses it.
        game.OnServer(static account => BingoBook.Of(account).Keys = 0);
        game.Click("Cell0");
        game.Click("Sweep");
        game.See(ErrorCode.EC_BINGO_TICKET_UNAVAILABLE.ConvertToI18N());
        game.Click("Cell1");
        game.See(kBingo_Popup_Enter);
        // After the refused sweep, client and server must agree on the tickets. A ticket that only
        // the client had taken away would show up here.
        var cards = DataManager.Inventory.GetBingoTicketCount(EBingoItemIds.kTicketEasy);
        game.OnServer(account => game.Equal(cards, account.Inventory.Count((int)EBingoItemIds.kTicketEasy)));

        // The content is closed while the board is open. The board is then left and opened anew,
        // which must show the error and end in the lobby, not on an empty board.
        game.Server.Server.Switches.ClosedContents.Add(MaintenanceContent.MC_MINI_GAME);
        game.Key(Key.Escape);
        game.Key(Key.Escape);
        GameStageLobby.Instance.ExecuteLobbyCommand(ELobbyCommandType.kOpenBingoBook);
        game.See(ErrorCode.EC_CONTENT_MAINTENANCE.ConvertToI18N());
        game.Until(() => !game.IsShown(kBingo_Main) && game.IsShown(kLobby_Main));
    }

    [Journey("Events")]
    private static void A_prize_left_on_the_island_is_shown_when_the_new_day_brings_it(Driver game)
    {
        game.Begin(14, static account => account.Get<TreasureIsland>().WonLandId = 1020);
        // A time of 0 has long passed, so the client takes the next dice as due at once and nobody
        // has to move the clock.
        DataManager.User.ServerData.DiceNextUpdateTimestamp.Value = 0;
        game.TakeReward();
        game.OnServer(account => game.Equal(0, account.Get<TreasureIsland>().WonLandId));
    }

    /// <summary>
    /// The island must be open with a stage as its next action. Afterwards the reward is taken and
    /// the island is ready for the next roll.
    /// </summary>
    public static void WinBattle(Driver game)
    {
        Fight(game, wins: true);
        game.TakeReward();
        game.See("TREASURE:WORD_ROLL");
    }

    private static void Fight(Driver game, bool wins)
    {
        game.Click("TreasureIsland_UI/Start");
        game.Until(static () => ServedMatch.Shown?.Presentation.IsActivated == true, 40);
        // The deaths are forced in the server's simulation, which judges the match, and not in the
        // client's. The judge exists by now, since the client already shows the match.
        var core = Matches.JudgeOf(game.Server.Server, DataManager.User.ServerData.LoginID)!.Core;
        // One death need not end a match, so this is repeated until the match has an end or is no
        // longer shown, at most 40 times.
        for (var turn = 0; turn < 40 && ServedMatch.Shown is { End: null }; turn++)
        {
            // This reads as (UID != 0) == wins. With wins true, the players with a UID other than
            // 0 die, and the first one with UID 0 is reported as the cause. With wins false, it is
            // the other way round.
            foreach (var loser in core.Players.Where(player => player.UID != 0 == wins))
            {
                core.ChangePlayerStateForcibly<Simulation.Players.Player.PlayerDeadState>(loser);
                core.ReportDeath(loser, core.Players.First(player => player.UID != 0 != wins));
            }
            game.Run(5);
        }
        game.See(kTreasureIsland_UI, 40);
    }

    /// <summary>
    /// Waits until the server has noted the pending game, since the result refers to it. Finish is
    /// not public and is found by its name, so renaming it breaks this at run time, not when
    /// compiling.
    /// </summary>
    public static void EndMinigame(Driver game, Minigame.EFinishType finish)
    {
        game.UntilStage(StageEnum.kMinigame);
        game.Until(() => game.WithAccount(static account => account.Get<BingoBook>().Pending != null));

        // Ends the game at once, since the games have their own journeys.
        typeof(Minigame).GetMethod("Finish", BindingFlags.Instance | BindingFlags.NonPublic)!.Invoke(GameStageMinigame.Instance.Current, [finish]);
        game.See(kBingo_Main);
    }

    /// <summary>
    /// The relaunch is needed because a running client would not learn of the change by itself.
    /// </summary>
    private static void Resume(Driver game, int land, TreasureActionType action)
    {
        game.OnServer(account => (account.Get<TreasureIsland>().LandId, account.Get<TreasureIsland>().NextAction) = (land, action));
        game.Relaunch();
        game.Click("Lobby/TreasureIslandOpen");
    }
}
