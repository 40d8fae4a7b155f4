/*
 * Brings a client into a match that the server starts, then disturbs it with a refusal, an
 * exception, a lost connection or a restart, and checks where the player ends up. Each journey
 * logs in through ServedMatch, which also marks the loading guides as read, and then creates the
 * match; those that touch the running game wait for its start first, because the core exists only
 * on the match stage. Changes to the server's behaviour come from the small handler classes at the
 * end, which are registered before the login. One journey also checks what skills cost, with a
 * second player who is driven by messages alone.
 */
using System.Text;
using Kiv.Client.Models;
using Kiv.Client.Net;
using Kiv.Client.Stages;
using Kiv.Client.Ui;
using Kiv.Client.Util;
using Kiv.Engine.Input;
using Kiv.Protocol;
using Kiv.Server;
using Kiv.Tables;
using Kiv.Tables.Items;
using Kiv.Tables.Match;
using static Kiv.Protocol.GameMode;

namespace Kiv.Journeys.Online;

/// <summary>Tests unusual ways into and out of a match.</summary>
internal static class SideRoadJourneys
{
    /// <summary>
    /// ServedMatch gives each player this same umbrella as the second skill, on key 2. The two
    /// numbers must stay equal, or the checks on tickets look at the wrong item.
    /// </summary>
    private const int Umbrella = 2003011, RemoteBubble = 2005011;

    /// <summary>
    /// The account starts with one ticket for each skill and 4 coins. The first umbrella takes its
    /// ticket (0 tickets, 4 coins), the second costs 3 coins (0 and 1), and the third can't be
    /// paid, so nothing changes.
    /// </summary>
    [Journey("Online")]
    private static void Pays_for_basic_skills_with_tickets_then_coins(Driver game)
    {
        ServedMatch.LogIn(game, static account =>
        {
            account.Get<Loadout>().Skills = [RemoteBubble, Umbrella];
            account.Inventory.Edit(RemoteBubble).Count = 1;
            (account.Inventory.Edit(Umbrella).Count, account.Inventory.Edit(EMoneyType.kVirir.ToItemID()).Count) = (1, 4);
        });
        var ann = game.Server.AddPlayer("Ann");
        // Ann has no game of her own that would update her connection, so it is updated with each
        // step of the journey.
        game.Stepping += ann.Update;
        var match = new ServedMatch(game, GM_STANDARD_1V1, seconds: 180, friend: ann, firstSkill: RemoteBubble);
        game.Until(() => ann.Flavor == "pvp");
        // She also has to report by hand that she has entered and finished loading.
        ann.Succeed<SCMatchInitData>(new CSMatchInitData());
        ann.Send(new CSMatchLoadingComplete { progress = 100 });
        match.WaitForStart();
        game.Until(() => ann.Inbox.OfType<SCMatchPing>().Any());
        ann.Send(new CSMatchChangeUserController());

        WaitFor(RemoteBubble);
        game.Key(Key.D1);
        game.Until(static () => ServedMatch.Core.GetAllBubbles().Count == 1);
        Use("a ticket", tickets: 0, coins: 4);
        Use("coins", tickets: 0, coins: 1);
        // Setting the bubble off is free, so it works without a ticket and with too few coins. The umbrella keeps the water off.
        game.Key(Key.D1);
        game.Until(static () => ServedMatch.Core.GetAllBubbles().Count == 0, atMost: 1);
        Use("nothing left", tickets: 0, coins: 1);
        // Goes past the client and its keys, to show that the server too refuses a skill that
        // can't be paid.
        IRemoteGameCoreServerHandler session = KivGameServerManager.Instance;
        session.SendReliableMessage(MessageType.cs_match_use_skill, new CSMatchUseSkill { skill_id = Umbrella }, null);
        game.Run(0.5f);
        // Ann hears only of uses that took place: one by ticket and one by coins. Neither the
        // third key press nor the message sent directly may add to them.
        game.Equal(2, ann.Inbox.OfType<SCMatchUseSkill>().Count(static use => use is { id: 0, skill_id: Umbrella }));

        // With this token from the pass, skills cost nothing.
        game.WithAccount(static account => account.With((int)EBubblePassIds.kFreePassToken, 60));
        session.SendReliableMessage(MessageType.cs_match_use_skill, new CSMatchUseSkill { skill_id = Umbrella }, null);
        game.Run(0.5f);
        // The free use is the third that Ann hears of. The coin that is still there at the end
        // shows that it cost nothing.
        game.Equal(3, ann.Inbox.OfType<SCMatchUseSkill>().Count(static use => use is { id: 0, skill_id: Umbrella }));

        ServedMatch.Shown!.Leave();
        game.Until(static () => ServedMatch.Shown!.End != null);
        // Compares the client's own numbers, whereas the checks before read the server's account.
        game.Equal((0, 1L), (DataManager.Inventory.GetSkillCount(Umbrella), DataManager.User.ServerData.Virir.Value));

        // Also keeps waiting while the player has no such skill yet, since the call then returns
        // false.
        void WaitFor(int skill) =>
            game.Until(() => ServedMatch.Core.MyPlayer!.TryGetSkillAvailability(skill, out _, out var ratio) && ratio >= 1, atMost: 60);

        // Presses the umbrella's key once it is charged, and compares what the account holds
        // afterwards. A use that is refused is tested by expecting the same numbers as before.
        void Use(string picture, int tickets, int coins)
        {
            WaitFor(Umbrella);
            game.Run(0.5f);
            game.Shot($"pays with {picture}");
            game.Key(Key.D2);
            game.Run(0.5f);
            // The var pattern matches whatever it gets and serves only to name the inventory, so
            // default is never taken.
            game.Server.Server.Run(call => game.Equal((tickets, coins),
                call.FindByNickname(Driver.Nickname)!.Inventory is var own ? (own.Count(Umbrella), own.Count(EMoneyType.kVirir)) : default));
        }
    }

    [Journey("Online")]
    private static void Goes_straight_back_from_a_match_on_the_treasure_island(Driver game)
    {
        game.ServerHandlers = [typeof(Island)];
        ServedMatch.LogIn(game);
        // For the island the constructor returns without entering the match, as the lobby does
        // that by itself.
        var match = new ServedMatch(game, GM_STANDARD_1V1, seconds: 2, isIsland: true);
        game.See(UISlotType.kTutorial_GameStartLoading);
        game.Check(!game.IsShown(UISlotType.kInGame_MatchingInfo_Front));
        game.Run(1);
        game.Shot("on the way to the island");
        match.WaitForStart();
        game.Until(static () => GameStageContainer.Instance.CurrentStage != StageEnum.kGamePlay);
        // The first stage after the match must already be the lobby, on the game server's
        // connection, with no result in between. The check 3 seconds later catches a late change
        // of stage.
        game.Equal((StageEnum.kLobby, "game"), (GameStageContainer.Instance.CurrentStage, KivGameServerManager.Instance.Flavor));
        game.Run(3);
        game.Equal(StageEnum.kLobby, GameStageContainer.Instance.CurrentStage);
    }

    [Journey("Online")]
    private static void Is_told_of_a_ban(Driver game)
    {
        game.ServerHandlers = [typeof(Ban)];
        ServedMatch.LogIn(game);
        // Nothing waits for a start here, because the server refuses the player while the match is
        // being entered.
        _ = new ServedMatch(game, GM_STANDARD_1V1);
        game.See("EC_GAME_MATCH_BANNED_USER", atMost: 10);
        // The match stage may be open at this point, but it has no match, and the session is
        // already closed.
        game.Check(ServedMatch.Shown == null && !KivGameServerManager.Instance.IsSessionAvailable);
        game.Click("COMMON:WORD_OK");
        game.Until(static () => GameStageContainer.Instance.CurrentStage != StageEnum.kGamePlay, atMost: 2);
    }

    [Journey("Online")]
    private static void Leaves_a_match_whose_frame_fails(Driver game)
    {
        ServedMatch.LogIn(game);
        new ServedMatch(game, GM_STANDARD_1V1).WaitForStart();
        // Has to be announced before the frame throws, so that the journey accepts the error.
        game.ExpectError(nameof(NullReferenceException));
        ServedMatch.Core.Players.Add(null!);
        // Takes the null player out again when the failure is reported, so that later frames don't
        // fail over it as well.
        ServedMatch.Shown!.Presentation.Failed += () => ServedMatch.Core.Players.Remove(null!);
        game.Until(() => !KivGameServerManager.Instance.IsSessionAvailable, atMost: 1);
        game.Run(1);
        game.Key(Key.Return);
        game.Until(static () => GameStageContainer.Instance.CurrentStage != StageEnum.kGamePlay, atMost: 2);
    }

    [Journey("Online")]
    private static void Plays_with_numbers_that_changed_since_the_login(Driver game)
    {
        ServedMatch.LogIn(game);
        var tables = game.Server.Server.Service<ServedTables>();
        // A line break at the end is enough to change the table's hash. The client's copy is then
        // out of date, and must match the server's again by the time the match has started.
        tables.Replace<InGameConfigTable>(Encoding.UTF8.GetString(tables.TextOf<InGameConfigTable>()) + "\n");
        game.Check(!HasServersNumbers());
        new ServedMatch(game, GM_STANDARD_1V1).WaitForStart();
        game.Check(HasServersNumbers());

        bool HasServersNumbers() => tables.HashOf<InGameConfigTable>().SequenceEqual(DataTableLoader.Instance.GetEncryptionLocalFileHash<InGameConfigTable>()!);
    }

    [Journey("Online")]
    private static void Answers_by_keys_when_a_running_match_breaks_off(Driver game)
    {
        ServedMatch.LogIn(game);
        new ServedMatch(game, GM_STANDARD_1V1).WaitForStart();
        // Uses a key in the match before it breaks off. The Return below must still answer the
        // error message and lead to the lobby.
        game.Key(Key.Escape);
        game.Run(1);
        game.WithAccount(static account => account.Push(new SCMatchRoomLeft()));
        game.See("EC_GAME_MATCH_NOT_FOUND");
        game.Run(0.5f);
        game.Key(Key.Return);
        game.UntilStage(StageEnum.kLobby, atMost: 2);
    }

    [Journey("Online")]
    private static void Hears_no_alarm_while_the_connection_is_lost(Driver game)
    {
        ServedMatch.LogIn(game);
        new ServedMatch(game, GM_STANDARD_1V1, seconds: 20).WaitForStart();
        game.Run(1);
        // Down before the cut, so that the client can't connect again at once.
        game.Server.Network.IsDown = true;
        game.Server.Network.Cut();
        // The client's clock runs on without the server and starts the alarm at its usual time.
        // Only its volume tells whether the player hears it.
        game.Until(static () => SoundClipController.Instance.IsPlaying("game_almost_end"), atMost: 30);
        game.Run(1);
        game.Check(!IsHeard());
        game.Server.Network.IsDown = false;
        game.Until(IsHeard, atMost: 20);

        // Looks at the sounds of the host, since a silenced clip still counts as playing for the
        // controller.
        bool IsHeard() => game.Host.Sound.Playing.Any(static sound => sound.Volume > 0 && sound.Clip.Name.Contains("last-seconds", StringComparison.Ordinal));
    }

    [Journey("Online")]
    private static void Connects_again_by_keys_and_plays_on(Driver game)
    {
        ServedMatch.LogIn(game);
        new ServedMatch(game, GM_STANDARD_1V1, seconds: 90).WaitForStart();
        game.Server.Network.IsDown = true;
        game.Server.Network.Cut();
        game.See("EC_SERVER_CONNECTION_FAIL", atMost: 60);
        game.Run(0.5f);
        // The network has to be back before Return, which tries to connect again.
        game.Server.Network.IsDown = false;
        game.Key(Key.Return);
        game.Until(() => !game.IsShown("EC_SERVER_CONNECTION_FAIL") && KivGameServerManager.Instance.IsConnected, atMost: 5);
        game.Run(0.5f);
        // A bubble on the field shows that the player can act again, and not only that the message
        // has gone.
        game.Key(Key.Space);
        game.Until(static () => ServedMatch.Core.GetAllBubbles().Any(), atMost: 2);

        game.Tell(new QuitEvent());
        game.See("COMMON:MSG_QUIT_GAME");
        // Escape must close the question about quitting without also opening the one about leaving
        // the match.
        game.Key(Key.Escape);
        game.Run(0.5f);
        game.Check(!game.IsShown(UISlotType.kGlobal_QuitGamePopup) && !game.IsShown(UISlotType.kInGame_LeavePopup), "one Escape closes one question");
    }

    [Journey("Online")]
    private static void Rejoins_when_out_for_good_and_loses_the_session(Driver game)
    {
        ServedMatch.LogIn(game);
        // A long team match, so that it is still running when the user, who is already out, starts
        // the game again.
        var match = new ServedMatch(game, GM_21_TEAM_SURVIVAL, seconds: 90);
        match.WaitForStart();
        game.Run(1);
        match.Pop(0, killer: 4);
        game.Restart();
        // Nothing here calls Enter: after a restart the client has to find its way back into the
        // match alone.
        game.UntilStage(StageEnum.kGamePlay);
        game.See("GAMEMODE:WORD_SURVIVAL_DESC_4", atMost: 15);
        // Closing the session during the loading screens would test another case than losing it in
        // the running match.
        game.Until(() => !game.IsShown(UISlotType.kInGame_MatchingInfo_Front) && !game.IsShown(UISlotType.kTutorial_GameStartLoading));

        KivGameServerManager.Instance.CloseSession(ESessionEventType.kClientException);
        game.Run(1);
        game.Key(Key.Return);
        game.Until(static () => GameStageContainer.Instance.CurrentStage != StageEnum.kGamePlay, atMost: 2);
    }

    internal static class Island
    {
        /// <summary>
        /// Marks the result of each match that ends as one to skip, which is what sends the player
        /// straight to the lobby.
        /// </summary>
        [Listener]
        private static void SkipResult(Call call, MatchEnded ended) => ended.Result.skip_result = true;
    }

    private static class Ban
    {
        /// <summary>
        /// Answers the first request of a player who enters a match with an error instead of the
        /// match's data.
        /// </summary>
        [Handler]
        private static SCMatchInitData Refuse(Call call, CSMatchInitData request) => new() { result = ErrorCode.EC_GAME_MATCH_BANNED_USER };
    }
}
