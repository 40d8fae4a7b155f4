/*
 * Plays runs in situations chosen here: a trader, a refused exit, a missing next room and a
 * damaged save. Two journeys put FixedRun in ServerHandlers before logging in; its handlers then
 * answer the run's requests from values stored per account, and Status turns these into the reply
 * for the current room. The remaining journey uses StartTestRun and changes the run's room list in
 * the client.
 */
using System.Numerics;
using Kiv.Client.Models;
using Kiv.Client.MonsterMode;
using Kiv.Client.Net;
using Kiv.Client.Stages;
using Kiv.Engine.Input;
using Kiv.Protocol;
using Kiv.Server;
using Kiv.Tables;
using Kiv.Tables.Monster;
using static Kiv.Client.Ui.UISlotType;
using static Kiv.Protocol.ErrorCode;

namespace Kiv.Journeys.MonsterMode;

/// <summary>
/// Tests situations that the real server never causes, with a server that gives fixed answers: a trader in
/// each room, and an exit that is refused twice.
/// </summary>
internal static class TroubledRunJourneys
{
    private const int Diamond = 1009;

    [Journey("MonsterRun")]
    private static void Buys_from_the_trader_and_rises_a_level(Driver game)
    {
        game.ServerHandlers = [typeof(FixedRun)];
        game.LogIn(account => account.Inventory.Grant(Diamond, 100));
        Enter(game, stage: null);
        game.ClearRoom();
        game.TakeStairs();
        game.ClearRoom();
        game.Meet(MMObjectType.MMO_BLACK_MARKET, kMMIngame_BlackMarket);
        // Baseline for both later checks: 20 for product 0 gives the first, and 30 more for the
        // revival makes 50.
        var diamonds = DataManager.MMUser.CustomData.Diamond;
        game.Click("Product0/ItemButton");
        game.Click("ForBlackMarket/PurchaseButton");
        game.Click("PurchasePopup/PurchaseButton");
        game.Click("OkMessageBox/Confirm");
        game.See("MM_INGAME:WORD_SOLD_OUT");
        game.Equal($"{diamonds - 20}", game.Find("DiamondAmount").Text);
        game.Shot("sold out");
        // Product 1 costs 9000 of item 1014; the journey expects a question with Cancel instead of
        // a sale.
        game.Click("Product1/ItemButton");
        game.Click("ForBlackMarket/PurchaseButton");
        game.Click("PurchasePopup/PurchaseButton");
        game.Click("OkCancelMessageBox/Cancel");
        // In a slow frame, press and release come at once.
        game.Tell(new KeyEvent(Key.Escape, IsDown: true), new KeyEvent(Key.Escape, IsDown: false));
        game.Until(() => !game.IsShown(kMMIngame_BlackMarket));
        // Gives a pause popup time to appear: the Escape that closes the trader must not also
        // count as a pause.
        game.Run(0.2f);
        game.Check(!game.IsShown(kMMPause_Popup));
        game.TakeStairs();

        game.Fall();
        game.See(kMMRevive_Popup);
        game.Run(1);
        game.Click("Revive_Popup/ReviveButton");
        game.Until(() => game.Hero.IsAlive);
        game.Equal(diamonds - 50, DataManager.MMUser.CustomData.Diamond);
        game.Key(Key.Escape);
        // First refused exit. The fall below causes the second, and WORD_RETRY sends the third
        // request, which FixedRun accepts.
        game.Click("QuitGame");
        game.See("EC_SERVER_ERROR");
        game.Key(Key.Escape);
        game.Fall();
        game.Click("MM_INGAME:WORD_RETRY");
        game.See(kMMResult_Popup);
        game.Run(2.1f);
        game.Shot("rewards");
        game.Click("Okay");
        game.Click("LevelUp/OnConfirm");
        game.UntilStage(StageEnum.kLobby);
    }

    [Journey("MonsterRun")]
    private static void Is_told_when_the_next_room_cannot_be_opened(Driver game)
    {
        game.LogIn();
        game.StartTestRun(1, 3);
        var run = game.Launcher.Run!;
        // Keeps three rooms and adds a fourth whose StageID has no row, so the failure comes only
        // when the hero leaves the cleared room.
        run.Context.StageInfos = [.. run.Context.StageInfos.Take(3), new() { StageID = 999 }];
        game.ClearRoom();
        game.ExpectError("stage 999 has no row");
        game.WalkTo(game.Room.Board.Corridor.Center + Vector2.UnitX, () => game.Room.Result != null);
        game.See("MM_INGAME:MSG_NEXT_ROOM_FAILED");
        game.Run(0.5f);
        game.Shot("no next room");
        game.Click("OkMessageBox/Confirm");
        game.See(kMMResult_Popup);
        game.Run(2.1f);
        game.Check(!game.View.Shows("MM_POPUP:WORD_CLEARED"), "the chapter isn't cleared");
        game.Equal("2", game.Find("StageLevelLabel").Text);
    }

    [Journey("MonsterRun")]
    private static void Is_let_go_when_the_saved_run_is_damaged(Driver game)
    {
        game.ServerHandlers = [typeof(FixedRun)];
        game.LogIn();
        // Needs the login, since the save's ID is made from LoginID. Enter then meets this value,
        // which holds no readable run, instead of an empty slot.
        game.Host.Preferences.Set(SavedRuns.GetSaveFileID(DataManager.User.ServerData.LoginID), "::ENB64_V1::" + Convert.ToBase64String(new byte[99]));
        game.ExpectError("Game context initialization failed");
        Enter(game, stage: 2);
        game.See("MM_INGAME:MSG_START_FAILED");
        game.Click("OkMessageBox/Confirm");
        game.UntilStage(StageEnum.kLobby);
    }

    /// <summary>
    /// Sets the character and level in the client's own data, then requests the run. The stage is
    /// entered only in the callback, when the server has answered; the method returns once a room
    /// is there.
    /// </summary>
    private static void Enter(Driver game, int? stage)
    {
        (DataManager.MMUser.ServerData.CurrentCharacterId.Value, DataManager.MMUser.ServerData.MMLevel.Value) = (1, 1);
        KivGameServerManager.Instance.SendCSSCMMEnterGame(1, stage, _ => GameStageMMInGame.Enter());
        game.UntilStage(StageEnum.kMMInGame);
        game.UntilRoom();
    }

    [Stored("fixed run")]
    private sealed class FixedRun
    {
        public int Cleared { get; set; }
        public int Exits { get; set; }
        public List<int> AddOns { get; set; } = [];

        [Handler]
        private static SCMMEnterGame Enter(Call call, CSMMEnterGame request) => new() { in_game_status = call.Me.Get<FixedRun>().Status() };

        [Handler]
        private static SCMMClearStage Clear(Call call, CSMMClearStage request)
        {
            var run = call.Me.Get<FixedRun>();
            // Stored before Status is called, so the reply describes the next room, not the
            // cleared one.
            run.Cleared = request.stage_id;
            var status = run.Status();
            status.black_market_spawn = true;
            status.black_market_products.AddRange(Products(soldOut: false));
            return new() { in_game_status = status };
        }

        [Handler]
        private static SCMMInGameLevelUp LevelUp(Call call, CSMMInGameLevelUp request)
        {
            // The reply is empty; the new level and add-on appear in the next Status.
            call.Me.Get<FixedRun>().AddOns.Add(request.level_up_addon);
            return new();
        }

        [Handler]
        private static SCMMEncounterNPC Encounter(Call call, CSMMEncounterNPC request) => new();

        [Handler]
        private static SCMMEncounterBlackMarket Buy(Call call, CSMMEncounterBlackMarket request)
        {
            var reply = new SCMMEncounterBlackMarket();
            // product_index counts in the order of Products, so the two entries can't change
            // places without changing the journey.
            var product = Products(soldOut: false)[request.product_index];
            reply.remove_items.Add(call.Me.Inventory.Take(product.price_item_id, product.price));
            // The sale isn't stored: the next Clear offers product 0 unsold again.
            reply.black_market_products.AddRange(Products(soldOut: true));
            return reply;
        }

        [Handler]
        private static SCMMRevive Revive(Call call, CSMMRevive request) =>
            new() { revive_left = 0, money_info = call.Me.Inventory.Charge(EMoneyType.kDiamond, 30) };

        /// <summary>
        /// Compares the count before raising it: requests that find 0 or 1 are refused, the one
        /// that finds 2 is paid.
        /// </summary>
        [Handler]
        private static SCMMExitGame Exit(Call call, CSMMExitGame request) => call.Me.Get<FixedRun>().Exits++ < 2
            ? new() { result = EC_SERVER_ERROR }
            : new() { exp = 60, exp_delta = 60, monster_level = 2, rewards = { call.Me.Inventory.Grant(1014, 120), call.Me.Inventory.Grant(Diamond, 3) } };

        private static PbBlackMarketProduct[] Products(bool soldOut) =>
        [
            new() { reward_item_id = 310100, reward_item_amount = 1, price_item_id = Diamond, price = 20, is_sold_out = soldOut },
            new() { reward_item_id = 320100, reward_item_amount = 1, price_item_id = 1014, price = 9000 },
        ];

        /// <summary>
        /// Derives stage, level and map from Cleared and AddOns. After one room and one add-on:
        /// stage 2, level 2, row 102. MMStagesTable must have a row for the stage, or this throws.
        /// </summary>
        private PbMMInGameStatus Status()
        {
            var status = new PbMMInGameStatus
            {
                chapter = 1, stage = Cleared + 1, level = 1 + AddOns.Count, exp = 50, max_hp = 600, attack = 100, revive_left = 1, earned_red_virir = 20,
                map_id = MMStagesTable.GetTableRow(101 + Cleared)!.MapJsonPath0, level_up_addons = { 10101, 10201, 10301 },
            };
            status.apply_addons.AddRange(AddOns.Select(id => new PbMMAddOn { add_on_id = id, apply_count = 1 }));
            return status;
        }
    }
}
