/*
 * Plays short matches against a game server, takes their replays and watches them again on the
 * client, comparing the replay with what the live match showed. Most journeys follow one path:
 * Record logs in, plays a match and hands back the replay bytes, the info about its slots and the
 * scores; Watch puts the bytes on the server, writes their URL into that info and opens the replay
 * stage. Record has to come first, because it also does the login. From then on the journeys read
 * the running replay through Replayer, which follows the current stage.
 */
using Kiv.Client.Match;
using Kiv.Client.Models;
using Kiv.Client.Net;
using Kiv.Client.Stages;
using Kiv.Engine.Input;
using Kiv.Journeys.Rooms;
using Kiv.Protocol;
using Kiv.Server;
using Kiv.Simulation.Bubbles;
using Kiv.Simulation.Events;
using Kiv.Simulation.Players;
using Kiv.Simulation.World;
using Kiv.Tables.Characters;
using Kiv.Tables.Items;
using Kiv.Tables.Texts;

namespace Kiv.Journeys.Online;

internal static class ReplayJourneys
{
    /// <summary>
    /// Looked up again at each use, and null on any other stage. The waits therefore use property
    /// patterns, which are simply false until the replay exists.
    /// </summary>
    private static GameReplayComponent? Replayer => (GameStageContainer.Instance.CurrentStageComponent as GameStageGameReplay)?.Replayer;

    [Journey("Online")]
    private static void Plays_a_saved_match_back(Driver game)
    {
        var (file, info, scores) = Record(game, seconds: 50);
        // Record has already taken the replay, so asking a second time must give null.
        game.Check(GameStageGamePlay.SerializeReplayBinary() == null, "a replay is taken once");
        game.Check(scores.Any(static score => score > 0), "somebody has scored");
        Watch(game, file, info);
        game.Until(static () => Replayer is { GameLogic.HasStarted: true });
        var core = Replayer!.GameLogic;
        var emoticons = 0;
        // Counts only the emoticons sent from here on, not those before the replay had started.
        core.Events.RegisterEventCallback<SendInGameEmojiEventData>(_ => emoticons++);
        game.Run(3);
        // Record pops the user, who has uid 0, about 1.3 seconds after the start, so after 3
        // seconds he is out here too. Only the countdown to a rebirth must be missing.
        game.Check(core.MyPlayer!.State is Player.PlayerDeadState && !game.IsShown("RebirthLeftTimeLabel"), "nobody waits in a replay");

        game.Click("ReplayPause");
        // A speed chosen during a pause shows at once but moves nothing: the pace stays 0 until
        // Play, and is then 2.
        game.Click("ReplayIncreaseSpeed");
        game.See("x2");
        game.Equal(0, Pace());
        game.Click("ReplayPlay");
        game.Equal(2, Pace());
        game.Hands = Hands.Keys;
        game.Click("ReplayPause");
        // Return has to act on the button that the click left behind. If ReplayPause is shown
        // again, the replay is running.
        game.Key(Key.Return);
        game.Check(game.IsShown("ReplayPause"), "the same key goes on");
        game.Hands = Hands.Mouse;
        for (var i = 0; i < 3; i++)
            game.Click("ReplayIncreaseSpeed");
        game.Equal(4, Pace());
        game.Shot("replay");

        game.Until(() => core.IsFinished);
        // Both lists follow the order of the core's players, so this also needs the players to
        // stand in the same order.
        game.Check(scores.SequenceEqual(ScoresOf(core)), "the replay ends as the match did");
        game.Check(emoticons > 0, "pops bring the same emoticons");
        game.See("COMMON:WORD_OK", atMost: 10);
        game.Shot("replay result");
        game.Click("ResultOk");
        game.UntilStage(StageEnum.kLobby);

        // Measures how many seconds of the match pass in one second of the journey. Rounding hides
        // the fraction of a frame, so that the result can be compared exactly: 0 in a pause, 2 at
        // x2.
        float Pace()
        {
            var before = core.CurrentTime;
            game.Run(1);
            return MathF.Round(core.CurrentTime - before);
        }
    }

    [Journey("Online")]
    private static void What_the_player_puts_on_is_seen_in_the_match_and_its_replay(Driver game)
    {
        // The worn items need five different slots, because they become dictionary keys below and
        // a duplicate key throws.
        const int hat = 120001, melon = 121001, pumpkin = 121009, lilyPad = 122001, killEmoji = 124001, saveEmoji = 124003, mvpEmoji = 124007;
        PetTable.PetData pet = null!;
        game.ShootsNewScreens = false;
        game.LogIn(account =>
        {
            // Set while the account is built and read again after the login, to compare it with
            // the player in the match.
            pet = PetTable.Get()!.Rows[0];
            int[] worn = [hat, lilyPad, killEmoji, saveEmoji, mvpEmoji];
            account.AtLevel(20).WithTutorialsDone().With(melon).With(pumpkin).Inventory.Edit(pet.PieceId).Grade = 1;
            Array.ForEach(worn, item => account.With(item));
            var loadout = account.Get<Loadout>();
            loadout.Pet = pet.ID;
            // Melon comes first among the bubbles, and it is the one that both looks at the user's
            // bubble expect.
            loadout.Outfits[loadout.Character] = new Outfit
            {
                Worn = worn.ToDictionary(static item => SlotTypeUtility.ToServer(ItemTable.GetTableRow(item)!.Type3)), Bubbles = [melon, pumpkin],
            };
        });
        game.EnterRoom(GameMode.GM_21_BOUNTY_4V4);
        var mine = Visit.MyRoom.MySlot!.Character;
        game.Check(mine.Parts.Contains(lilyPad) && mine.GetAutoEmoji(SlotType.ST_KILL_EMOJI) == killEmoji
            && mine.GetAutoEmoji(SlotType.ST_SAVE_EMOJI) == saveEmoji && mine.GetAutoEmoji(SlotType.ST_MVP_EMOJI) == mvpEmoji, "the outfit is shown");
        game.Click("Button_Ready");
        // This match begins from a room and not through a ServedMatch object. The static members
        // still work, since they only read the current stage.
        game.Until(static () => ServedMatch.Shown?.Presentation.IsActivated == true, atMost: 30);
        // Space would put no bubble while the player can't act or the pad is locked.
        game.Until(static () => ServedMatch.Core.MyPlayer!.CanPutBubble && !ServedMatch.Shown!.Presentation.Pad!.Locked);
        var view = ServedMatch.Shown!.Presentation.View;
        game.Key(Key.Space);
        CheckLook(view, melon);
        game.Shot("own bubble");
        var colors = ColorsOf(view);
        var me = ServedMatch.Core.MyPlayer!;
        game.Check(view.Players.Find(me.UID)!.Figure.Worn.Contains(hat) && me.PetID == pet.ID, "hat and pet");

        game.Until(static () => ServedMatch.Shown!.End != null, atMost: 400);
        // Room data and replay are both taken before the return to the lobby, while the match is
        // still at hand.
        var room = DataManager.Match.CustomData.BackUpData.Value;
        var info = new StReplayInfo { GameMode = room.Mode, SlotDatas = room.Slots, OwnerPlayerSlotIndex = room.PlayerIndex };
        var file = GameStageGamePlay.SerializeReplayBinary()!;
        ServedMatch.ReturnToLobby(game);
        // The info goes through JSON and back, so an outfit that gets lost in the text would show
        // in the checks below.
        Watch(game, file, StReplayInfo.FromJson(info.ToJson()));
        game.Until(static () => Replayer is { GameLogic.HasStarted: true });
        CheckLook(Replayer!.Presentation.View, melon);
        game.Equal(colors, ColorsOf(Replayer.Presentation.View));

        // Sorted by uid, so that the live match and the replay give equal text whatever the order
        // of their players.
        static string ColorsOf(MatchView shown) => string.Join(' ', shown.Core.Players.OrderBy(static player => player.UID).Select(shown.ColorOf));

        // Waits until the user has a bubble on the field, then compares its look with the skin of
        // the item. A bubble without a look fails the check instead of throwing.
        void CheckLook(MatchView shown, int item)
        {
            game.Until(() => FindMine(shown) != null, atMost: 20);
            game.Check(shown.Bubbles.LookOf(FindMine(shown)!) is { } look && look == shown.Bubbles.SkinOf(item), "the chosen bubble is shown");
        }

        static Bubble? FindMine(MatchView shown) => shown.Core.GetAllBubbles().FirstOrDefault(bubble => bubble.OwnerUID == shown.Core.GetMyPlayerUID());
    }

    [Journey("Online")]
    private static void Plays_back_a_match_that_began_with_a_cutscene(Driver game)
    {
        var (file, info, _) = Record(game, seconds: 3, GameMode.GM_21_ZOMBIE);
        Watch(game, file, info);
        // Reaching the end is the whole test: a replay that hangs at the cutscene never finishes.
        game.Until(static () => Replayer is { GameLogic.IsFinished: true });
    }

    /// <summary>
    /// Makes one journey for each mode, with the mode's number in the name to keep the names apart.
    /// </summary>
    [Journeys]
    private static IEnumerable<Journey> A_friends_replay_calls_nobody_you() =>
        from mode in (GameMode[])[GameMode.GM_21_INDIV_SURVIVAL_16, GameMode.GM_21_TEAM_MOVE_DUMPLING]
        select new Journey(new("Online"), $"A_friends_replay_calls_nobody_you_in_{(int)mode}", game => SeeFriendsReplay(game, mode));

    private static void SeeFriendsReplay(Driver game, GameMode mode)
    {
        var (file, info, _) = Record(game, seconds: 8, mode);
        // With another platform id in slot 0, no slot belongs to the user any more, and the replay
        // has to treat all players as strangers.
        info.SlotDatas.Find(static slot => slot.UID == 0)!.PlatformId = "a friend";
        // The login inside Record has switched this off.
        game.ShootsNewScreens = true;
        Watch(game, file, info);
        game.See("COMMON:WORD_OK", atMost: 60);
        game.Run(1);
        game.Shot("result of a friend's match");
        // Texts that speak to the user about his own result. Record pops player 5 first and the
        // user second, so among 16 players he would be ranked 15th.
        string[] own = ["RESULT:WORD_WIN", "RESULT:WORD_DRAW", "RESULT:WORD_LOSE", I18N.Format("INGAMEUI:WORD_RANK", 15)];
        game.Check(!own.Any(game.IsShown));
    }

    [Journey("Online")]
    private static void A_replay_goes_on_while_the_partner_plays(Driver game)
    {
        var (file, info, _) = Record(game, seconds: 12, GameMode.GM_21_TEAM_SURVIVAL);
        Watch(game, file, info);
        game.Until(static () => Replayer is { GameLogic.MyPlayer.State: Player.PlayerDeadState }, atMost: 40);
        var outAt = Replayer!.GameReplayer.ElapsedTimeInSec;
        game.Run(3);
        game.Shot("the partner plays on");
        game.Until(static () => Replayer is { GameLogic.IsFinished: true });
        // The user is out after little more than a second of a 12-second match. A replay that
        // stopped there, or soon after the 3 seconds above, would not get 6 seconds further.
        game.Check(Replayer.GameReplayer.ElapsedTimeInSec > outAt + 6, "plays to the end of the match");
    }

    [Journey("Online")]
    private static void The_ranking_at_the_end_of_a_replay_stands_beside_its_buttons(Driver game)
    {
        var (file, info, _) = Record(game, seconds: 3, GameMode.GM_SURVIVAL_INDIV);
        Watch(game, file, info);
        game.See("COMMON:WORD_OK", atMost: 40);
        game.Run(1);
        game.Shot("ranking");
        // The buttons stay on screen beside the result, so neither may overlap the area of the
        // score list.
        var ranking = Looks.AreaOf(game.Find("MoreIndividualPlayerSlots").Object);
        foreach (var button in new[] { "ResultOk", "ReplayIncreaseSpeed" })
            game.Check(!Looks.AreaOf(game.Find(button).Object).Overlaps(ranking), $"{button} covers no score");
    }

    [Journey("Online")]
    private static void Is_told_of_replays_that_cannot_be_played(Driver game)
    {
        var (file, info, _) = Record(game, seconds: 3);
        game.AllowError("The replay can't be played");
        // A copy, because the intact file is needed again further down.
        byte[] damaged = [.. file];
        // Overwrites bytes 12 to 19 and keeps the length, so this case differs from the file that
        // is cut in half.
        damaged.AsSpan(12, 8).Fill(0x7F);
        // Null stands for a replay that the server no longer has, which gets a message of its own.
        // Each round ends in the lobby, where the next one begins.
        foreach (var broken in new[] { file[..(file.Length / 2)], damaged, null })
        {
            Watch(game, broken, info);
            game.See(broken == null ? "WATCH:MSG_REPLAY_MISSING" : "WATCH:MSG_REPLAY_DAMAGED", atMost: 10);
            if (broken == damaged)
                game.Shot("damaged replay");
            game.Click("COMMON:WORD_OK");
            game.UntilStage(StageEnum.kLobby);
        }

        var replay = GameReplayContext.ParseProtobuf(file);
        // The messages stay as they were and only the map's hash is replaced. Such a file can be
        // read, yet must be turned down with a different message, and without a click to get back
        // to the lobby.
        var onOldMap = new GameReplayContext { Messages = replay.Messages, MetaInfo = replay.MetaInfo with { MapHash = new byte[32] } };
        Watch(game, onOldMap.SerializeBinary(), info);
        game.UntilStage(StageEnum.kLobby);
        game.See("PROFILE:MSG_REPLAY_TIMED_OUT");
        game.Shot("replay on an old map");

        // The untouched file must still play after all the refusals. Leaving it during a pause
        // must bring the clock back to normal speed and keep the login.
        Watch(game, file, info);
        game.Click("ReplayPause");
        game.Click("ReplayQuit");
        game.UntilStage(StageEnum.kLobby);
        game.Check(game.Host.Clock.Scale == 1 && KivGameServerManager.Instance.IsLoggedIn);
    }

    [Journey("Online")]
    private static void Sees_a_flashback(Driver game)
    {
        var data = DataManager.GamePlay.CustomData;
        (data.FlashbackPlayData, _, _) = Record(game, seconds: 20);
        // At the cut itself, players only walk.
        var events = GameReplayContext.ParseProtobuf(data.FlashbackPlayData!).Messages
            .Where(static message => message.MessageType != MessageType.sc_udp_match_move).Select(static message => (int)message.Timestamp).ToList();
        // Tries 16.0 to 18.4 seconds in steps of 0.1 and takes the first moment with no event from
        // 50 ms before it to 100 ms after it. An event at 16040 rules out 16000, but not 16100,
        // whose window begins after 16050. If no moment is free, First throws.
        var start = Enumerable.Range(160, 25).Select(static tenth => tenth * 100)
            .First(time => !events.Exists(moment => moment > time - 50 && moment < time + 100));
        data.FlashbackPlayConfigure = new([new(StartTimeInMs: start, PlayTimeInMs: 1000, PlaySpeed: 0.5f, FocusPlayerUID: 2)]);
        // The stage gets no parameter here, so the film and its cut have to be in the shared data
        // before this call.
        UISceneManager.MoveNext(StageEnum.kGameFlashback);
        game.UntilStage(StageEnum.kGameFlashback);
        var film = ((GameStageGameFlashback)GameStageContainer.Instance.CurrentStageComponent!).Replayer!;
        game.Until(() => film.GameReplayer.ElapsedTimeInSec * 1000 >= start);
        game.Run(0.05f);
        game.Shot("cut");
        var view = film.Presentation.View;
        // Effects with an owner show what a player is doing now, such as dust around those who walk, or a shield.
        var passing = view.Effects.Playing.Where(static effect => effect.Owner == null).Select(static effect => effect.Id);
        // An effect without an owner would be left over from the time that was jumped over, since
        // no event lies close to the cut.
        game.Check(!view.Water.IsFlowing && !passing.Any(), $"nothing of the skipped time is shown, but {string.Join(", ", passing)}");
        game.Run(0.9f);
        game.Shot("flashback");
        // The clock runs at the cut's PlaySpeed, and must be back at 1 once the stage is left.
        game.Equal(0.5f, game.Host.Clock.Scale);
        game.Until(static () => GameStageContainer.Instance.CurrentStage != StageEnum.kGameFlashback, atMost: 2);
        game.Equal(1, game.Host.Clock.Scale);
    }

    /// <summary>
    /// Keeps the order of the core's players and carries no uids, so two results compare only if
    /// that order is the same.
    /// </summary>
    private static uint[] ScoresOf(GameCore core) => [.. core.Players.Select(player => core.GetUserScore(player.UID))];

    /// <summary>
    /// Plays a match with the user in slot 0 and returns in the lobby. The mode needs slots 0 to 6,
    /// because uids are slot numbers and the pops below name 0, 1, 5 and 6.
    /// </summary>
    private static (byte[] File, StReplayInfo Info, uint[] Scores) Record(Driver game, float seconds, GameMode mode = GameMode.GM_STANDARD)
    {
        ServedMatch.LogIn(game);
        var match = new ServedMatch(game, mode, seconds);
        match.WaitForStart();
        game.Run(1);
        match.Pop(5, killer: 1);
        match.Pop(0, killer: 6);
        game.Until(static () => ServedMatch.Shown!.End != null, atMost: 90);
        // Scores, room and replay have to be read before Finish, which leaves the match stage;
        // after that Core has nothing to read.
        var (room, scores) = (DataManager.Match.CustomData.BackUpData.Value, ScoresOf(ServedMatch.Core));
        var info = new StReplayInfo { GameMode = room.Mode, SlotDatas = room.Slots, MatchResultToken = DataManager.Match.ServerData.MatchResult };
        var file = GameStageGamePlay.SerializeReplayBinary()!;
        match.Finish();
        return (file, info, scores);
    }

    /// <param name="file">The replay, or null if the server no longer has it.</param>
    private static void Watch(Driver game, byte[]? file, StReplayInfo info)
    {
        // Reserves an id even without a file, so that the URL then leads to nothing. The URL in
        // info is overwritten each time, which lets one info serve several calls.
        game.Server.Server.Run(call =>
        {
            var id = FileStore.Reserve(call.FindByNickname(Driver.Nickname)!, "replay", FileStore.MaxLength);
            if (file != null)
                FileStore.Write(call, id, file);
            info.BinaryUrl = FileStore.UrlOf(call, call.Server.Online.First(), id);
        });
        UISceneManager.MoveNext(StageEnum.kGameReplay, new GameStageGameReplay.StartupParameter { ReplayData = info }, ignoreGlobalBackBtnVisibility: true);
        // Returns as soon as the stage is open. Callers wait by themselves for the replay to start
        // or for a message.
        game.UntilStage(StageEnum.kGameReplay);
    }
}
