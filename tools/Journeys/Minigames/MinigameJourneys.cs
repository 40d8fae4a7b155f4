/*
 * Checks the minigames from start to result, both as bare games and inside their stage. The
 * journeys for outcomes, cards and battle rules create a game through Begin, which records its
 * events in a list, and most of them close the result with Dismiss. The journeys about leaving,
 * the sample and the unknown game log in first and move to the stage, so that they can also check
 * the way back to the lobby. Winning is left to MinigameBot, while losing only takes waiting. A
 * fixed seed keeps the games repeatable.
 */
using System.Text.Json.Nodes;
using Kiv.Client.Minigames;
using Kiv.Client.Stages;
using Kiv.Common;
using Kiv.Engine.Input;
using Kiv.Tables.Characters;
using static Kiv.Client.Minigames.Minigame;
using static Kiv.Client.Minigames.Minigame.EMinigameType;
using static Kiv.Client.Minigames.MinigameHelper;

namespace Kiv.Journeys.Minigames;

internal static class MinigameJourneys
{
    private const string Feature = "Minigames";
    private const int Seed = 1, BattleTries = 8;

    [Journeys]
    private static IEnumerable<Journey> Outcomes()
    {
        // The sample has a journey of its own below. The range cuts the first letter off the name,
        // so kCatchVop gives Wins_CatchVop and Loses_CatchVop.
        foreach (var type in Enum.GetValues<EMinigameType>().Except([kSample]))
        {
            yield return new(new(Feature), $"Wins_{$"{type}"[1..]}", game => Win(game, type));
            yield return new(new(Feature), $"Loses_{$"{type}"[1..]}", game => Lose(game, type));
        }
    }

    private static void Win(Driver game, EMinigameType type)
    {
        game.Prepare();
        // Any change to the computer players can change the result of a battle, so the bot may try several times there.
        for (var seed = Seed; ; seed++)
        {
            // Each try gets a new game with the next seed, and the using declaration disposes of
            // the old one before the loop goes on.
            var (minigame, events) = Begin(game, type, difficulty: 0, seed);
            using var played = minigame;
            var bot = new MinigameBot(game, minigame);
            // The first call stops early, so that the picture shows a game in progress. The second
            // one plays on to the decision with the same bot.
            bot.Play(seconds: type is kAvoidWaterCannon or kSaveBox ? 70 : 9);
            game.Shot("play");
            bot.Play();
            // The third event is the result, after "loaded" and "started". "finished" follows only
            // when the result has been dismissed.
            game.Until(() => events.Count > 2);
            // Seeds 1 to 8 may fail and lead to another try. A defeat with seed 9 goes on to
            // Dismiss, where the missing verdict ends the journey.
            if (minigame is MinigameAIBattle && events[2] == "kFailed" && seed < Seed + BattleTries)
                continue;
            Dismiss(game, "MINIGAME:WORD_CLEAR");
            game.Equal("loaded started kCleared finished-kCleared", string.Join(' ', events));
            return;
        }
    }

    private static void Lose(Driver game, EMinigameType type)
    {
        game.Prepare();
        // Nobody presses a key in this game, so it has to be lost by waiting, within 200 seconds
        // at most.
        var (minigame, events) = Begin(game, type, difficulty: 2, Seed);
        game.Run(9);
        game.Shot("idle");
        game.Until(() => !minigame.IsPlaying, 200);
        Dismiss(game, "MINIGAME:WORD_FAILED");
        game.Equal("loaded started kFailed finished-kFailed", string.Join(' ', events));
    }

    [Journey(Feature)]
    private static void Plays_with_a_host_who_has_taken_out_a_character(Driver game)
    {
        game.Prepare();
        var characters = JsonNode.Parse(CharacterTable.Get()!.ReadBuiltInText())!.AsArray();
        // The row has to be gone before Begin creates a game, because the games are meant to cope
        // with a table that lacks this character.
        characters.RemoveAll(static row => (int)row!["ID"]! == (int)ECharacterIds.kDurozi);
        CharacterTable.Get()!.LoadDataFromText(characters.ToJsonString());
        foreach (var type in (EMinigameType[])[kAvoidWaterCannon, kAIBattleIce])
        {
            var (minigame, _) = Begin(game, type, difficulty: 2, Seed);
            game.Run(2);
            game.Shot($"{type}");
            minigame.Dispose();
        }
    }

    [Journey(Feature)]
    private static void The_stage_plays_the_sample_without_an_option(Driver game)
    {
        game.LogIn();
        UISceneManager.MoveNext(StageEnum.kMinigame);
        game.Until(() => GameStageMinigame.Instance.Current is MinigameSample { IsPlaying: true });
        new MinigameBot(game, (PlayedMinigame)GameStageMinigame.Instance.Current!).Play();
        game.See("MINIGAME:WORD_CLEAR");
        // This Return comes before the request to go on and must have no effect. Only the second
        // one, after the request, leads to the score.
        game.Key(Key.Return);
        game.Check(!game.IsShown("Goal: walk 20 steps"), "the result is deaf at first");
        game.See("MINIGAME:MSG_GO_ON");
        game.Key(Key.Return);
        game.See("Your score: 20");
        Dismiss(game, "MINIGAME:WORD_CLEAR");
        game.UntilStage(StageEnum.kLobby);
    }

    [Journey(Feature)]
    private static void Escape_leaves_a_game_as_failed(Driver game)
    {
        game.LogIn();
        // The result starts as null, which tells "not finished yet" apart from every real outcome.
        var (minigame, result) = (Enter(game, kAIBattleNinja), (EFinishType?)null);
        minigame.OnMinigameFinished += finish => result = finish;
        game.Key(Key.Escape);
        game.See("MM_POPUP:WORD_PAUSE");
        // The second Escape closes the pause window again, and the game must not have finished
        // through it.
        game.Key(Key.Escape);
        game.Run(1);
        game.Check(!game.IsShown("MM_POPUP:WORD_PAUSE") && result == null, "the game goes on");
        game.Shot("own figure and skills");
        game.Click("Stop");
        game.Click("Leave");
        game.UntilStage(StageEnum.kLobby);
        game.Equal(EFinishType.kFailed, result);
        // The game was left from the pause window, so the clock must be running again in the
        // lobby.
        game.Check(!game.Host.Clock.IsPaused);
    }

    [Journey(Feature)]
    private static void A_player_who_leaves_after_the_goal_has_cleared_the_game(Driver game)
    {
        game.LogIn();
        var (swimmers, result) = ((MinigameCatchVop)Enter(game, kCatchVop), (EFinishType?)null);
        swimmers.OnMinigameFinished += finish => result = finish;
        // Reports as many kills as the goal asks for, all in the same frame and with the same
        // victim. The game still counts as playing a second later, which leaves time to leave it
        // by hand.
        for (var pop = 0; pop < swimmers.ClearScore; pop++)
            swimmers.Core.ReportDeath(swimmers.Core.Players[1], killer: swimmers.MyPlayer);
        game.Run(1);
        game.Check(swimmers.IsPlaying && swimmers.Score >= swimmers.ClearScore);
        game.Click("Stop");
        game.Click("Leave");
        game.UntilStage(StageEnum.kLobby);
        game.Equal(EFinishType.kCleared, result);
    }

    [Journey(Feature)]
    private static void An_unknown_game_says_so_and_goes_back(Driver game)
    {
        game.LogIn();
        // The error has to be announced before the move that causes it.
        game.ExpectError("Failed to find type : 99");
        MoveTo((EMinigameType)99);
        game.See("MINIGAME:MSG_CANNOT_PLAY");
        game.UntilStage(StageEnum.kLobby);
    }

    [Journey(Feature)]
    private static void A_battle_counts_only_opponents_and_its_goal_may_be_overshot(Driver game)
    {
        game.Prepare();
        var (battle, _) = Begin(game, kAIBattleSuperLumi, difficulty: 0, Seed);
        var (me, rival) = (battle.MyPlayer, battle.Core.Players[1]);
        // Without its computer player the rival doesn't act, so the kills come only from the
        // reports below.
        battle.Game.TryActivateAIView(rival, false);
        for (var life = 0; life < 3; life++)
        {
            battle.Game.KillPlayer(me);
            // The player is named as their own killer. Each round waits until they are out and
            // then back again, so that the three deaths are separate ones.
            battle.Core.ReportDeath(me, killer: me);
            game.Until(() => IsOut(me));
            game.Until(() => !IsOut(me), 4);
        }
        game.Check(battle.IsPlaying);
        game.Equal("2", game.Find("LifeCountLabel").Text);
        // No frame runs between the four reports, so the count can pass the goal before the result
        // appears.
        for (var kill = 0; kill < 4; kill++)
            battle.Core.ReportDeath(rival, killer: me);
        Dismiss(game, "MINIGAME:WORD_CLEAR");
    }

    [Journey(Feature)]
    private static void Twins_stay_uncovered_and_others_hide_again(Driver game)
    {
        game.Prepare();
        var (minigame, _) = Begin(game, kCharacterMatching, difficulty: 1, Seed);
        using var cards = (MinigameCharacterMatching)minigame;
        // The cards that aren't dealt yet wait in the corner.
        cards.Game.CreateBubble(cards.MyPlayer, (2, 0));
        cards.Game.CreateBubble(cards.MyPlayer, (0, 2));
        game.Run(3.5f);
        game.Check(cards.Core.Players.All(static player => !player.IsInBalloonState), "no water reaches the corner");
        game.Until(() => cards.Dealt.Count == 16 && cards.Dealt.All(static card => card.HasCamouflageBuff));
        // With this seed, cards 0 and 1 are twins, and so are 2 and 3. Cards 2 and 4 differ and
        // must be covered again after the turn.
        Turn(0, 1);
        Turn(2, 4);
        game.Equal("0 1", Uncovered());
        game.Shot("one pair found");
        // With three cards at once, two are compared and hidden, and 10 stays open until card 12
        // gives it a partner. Those two differ as well, so only 0 and 1 are left.
        Turn(6, 8, 10);
        game.Equal("0 1 10", Uncovered(), "the third one waits");
        Turn(12);
        game.Equal("0 1", Uncovered());
        // Card 5 opens first and doesn't match card 3, so card 3 would have to hide if the second
        // bubble didn't trap it again in time.
        Trap(5);
        // One bubble on each side of the card. The second one bursts after the card is free again, but before it can hide.
        cards.Game.CreateBubble(cards.MyPlayer, cards.Dealt[3].TargetCoord + new StCellCoord(1, 0));
        game.Run(1);
        cards.Game.CreateBubble(cards.MyPlayer, cards.Dealt[3].TargetCoord - new StCellCoord(1, 0));
        game.Until(() => cards.Dealt[3].IsInBalloonState);
        game.Until(() => !cards.Dealt[3].IsInBalloonState);
        game.Until(() => cards.Dealt[3].IsInBalloonState, atMost: 1.2f);
        game.Run(2);
        Turn(2);
        game.Equal("0 1 2 3", Uncovered(), "a card that was trapped again before it could hide stays too");

        // Gives the numbers of the open cards in the order in which they were dealt, such as "0 1
        // 10".
        string Uncovered() => string.Join(' ', cards.Dealt.Index().Where(static one => !one.Item.HasCamouflageBuff).Select(static one => one.Index));

        // Waits until a card is trapped, then 4 seconds more, so that the cards are free and
        // compared before the caller looks.
        void Turn(params int[] numbers)
        {
            Trap(numbers);
            game.Until(() => numbers.Any(card => cards.Dealt[card].IsInBalloonState));
            game.Run(4);
        }

        void Trap(params int[] numbers)
        {
            foreach (var card in numbers.Select(number => cards.Dealt[number]))
            {
                // Gives the bubble so little power that its water reaches no other card.
                card.InitializeStats(new(card.CharacterType, 1, 1, 1, 1, 1, 1));
                // The card itself owns the bubble, which is why the card's own stats set its
                // power.
                cards.Game.CreateBubble(card, card.TargetCoord);
            }
        }
    }

    private static void MoveTo(EMinigameType type) =>
        UISceneManager.MoveNext(StageEnum.kMinigame, new GameStageMinigame.MinigameStageOption { MinigameType = type, PrevStage = StageEnum.kLobby });

    private static PlayedMinigame Enter(Driver game, EMinigameType type)
    {
        // The stage needs the seed before the move, since the game is created on the way there.
        GameStageMinigame.Instance.Seed = Seed;
        MoveTo(type);
        game.Until(() => GameStageMinigame.Instance.Current is PlayedMinigame { IsPlaying: true });
        return (PlayedMinigame)GameStageMinigame.Instance.Current!;
    }

    /// <summary>
    /// Returns as soon as the game can be played. The list stays connected to the game and grows
    /// with later events, and the caller has to dispose of the game. The handlers are attached
    /// before Start, or "loaded" could be missed.
    /// </summary>
    private static (PlayedMinigame Game, List<string> Events) Begin(Driver game, EMinigameType type, int difficulty, int seed)
    {
        game.ShootsNewScreens = false;
        var (minigame, events) = ((PlayedMinigame)Create(type, difficulty, seed), new List<string>());
        minigame.OnMinigameLoadFinished += () => events.Add("loaded");
        minigame.OnMinigameStart += () => events.Add("started");
        minigame.OnMinigameResult += result => events.Add($"{result}");
        minigame.OnMinigameFinished += result => events.Add($"finished-{result}");
        minigame.OnBroken += game.Host.Report;
        minigame.Start();
        game.Run(0.2f);
        if (difficulty == 0)
            game.Shot("card");
        game.Until(() => minigame.IsPlaying, 12);
        return (minigame, events);
    }

    /// <summary>
    /// Waits for the request to go on, because the result ignores input before that. The last frame
    /// lets the game report that it has finished, which Win and Lose check next.
    /// </summary>
    private static void Dismiss(Driver game, string verdict)
    {
        game.See("MINIGAME:MSG_GO_ON", 10);
        game.See(verdict);
        // The music goes on at the result.
        game.Check(game.Host.Sound.Playing.Any(static sound => sound.Clip.Name.Contains("/Music/", StringComparison.Ordinal)));
        game.Shot("result");
        game.Click("TouchButton");
        game.Run();
    }
}
