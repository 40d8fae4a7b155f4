using Kiv.Client.Minigames;
using Kiv.Client.Models;
using Kiv.Client.Stages;
using Kiv.Engine.Input;
using Kiv.Journeys.Events;
using Kiv.Server;
using Kiv.Tables.Economy.Events;
using Kiv.Tables.Economy.Growth;
using Kiv.Tables.Skills;
using static Kiv.Client.Minigames.Minigame;
using static Kiv.Client.Minigames.MinigameHelper;
using static Kiv.Client.Ui.UISlotType;

namespace Kiv.Journeys.Minigames;

/// <summary>Tests the way from a cell of the bingo book into its game and back.</summary>
internal static class BingoJourneys
{
    private const string Feature = "Minigames";

    [Journey(Feature)]
    private static void A_bingo_cell_is_lost_then_won_and_stays_stamped(Driver game)
    {
        OpenCell(game, EMinigameType.kAvoidWaterCannon);
        var coins = EventSteps.Coins;
        Enter(game, "Popup_Enter/Play");
        Dismiss(game, "MINIGAME:WORD_FAILED");
        game.See(kBingo_Popup_Retry);
        game.Run(0.5f);
        game.Shot("again");
        game.Key(Key.Return);
        game.Run(1);
        game.Check(!game.IsShown(kBingo_Popup_Retry), "Enter spends no key");
        game.See("9/10");
        game.Click("Cell0");
        new MinigameBot(game, Enter(game, "Popup_Enter/Play")).Play();
        Dismiss(game, "MINIGAME:WORD_CLEAR");
        game.TakeReward();
        game.Relaunch();
        game.Click("Lobby/ButtonBingoBook");
        game.See("8/10");
        game.Check(game.IsShown("Cell0/Stamp") && EventSteps.Coins > coins);
        game.Look("stamped");
    }

    [Journey(Feature)]
    private static void A_bingo_cell_names_the_goal_of_its_game_and_leaving_costs_the_key(Driver game)
    {
        OpenCell(game, EMinigameType.kCatchVop);
        var goal = game.Find("Popup_Enter/StringGoal").Text;
        Enter(game, "Popup_Enter/Play");
        game.See("MINIGAME:MSG_GO_ON", 130);
        game.See(goal);
        // The key is held for long, and must not also close the next popup.
        game.Press(Key.Escape);
        game.Run(3);
        game.Release(Key.Escape);
        game.UntilStage(StageEnum.kLobby);
        game.Run(1);
        Enter(game, "Popup_Retry/Again");
        game.Run(1);
        game.Key(Key.Escape);
        game.Click("Leave");
        game.See(kBingo_Popup_Retry);
        game.See("8/10");
    }

    [Journey(Feature)]
    private static void A_bingo_box_breaks_and_is_then_saved(Driver game)
    {
        OpenCell(game, EMinigameType.kSaveBox);
        Enter(game, "Popup_Enter/Play");
        Dismiss(game, "MINIGAME:WORD_FAILED");
        new MinigameBot(game, Enter(game, "Popup_Retry/Again")).Play();
        Dismiss(game, "MINIGAME:WORD_CLEAR");
        game.TakeReward();
        game.See("8/10");
        game.Check(game.IsShown("Cell0/Stamp"));
    }

    [Journeys]
    private static IEnumerable<Journey> Battles() =>
        from type in (EMinigameType[])[EMinigameType.kAIBattleNinja, EMinigameType.kAIBattleIce, EMinigameType.kAIBattleSuperLumi]
        select new Journey(new(Feature), $"A_bingo_battle_has_the_players_own_skills_and_cores_{$"{type}"[1..]}", game => Battle(game, type));

    private static void Battle(Driver game, EMinigameType type)
    {
        const int Core = 6041001;
        OpenCell(game, type, static account =>
        {
            account.With(Core, 1).Inventory.Edit(Core).Grade = 2;
            account.Get<CoreLab>().Pages[0][0] = Core;
        });
        var battle = Enter(game, "Popup_Enter/Play");
        var (me, core, super) = (battle.MyPlayer, CoreTable.GetTableRow(Core)!, DataManager.Inventory.CustomData.AccountEquippedSkill.Value.SuperSkill);
        game.Equal(core.GetRatio(2), me.GetCoreAbilityValue((ECoreAbilityType)core.AbilityType));
        game.Check(me.PlayerSkillStatusInfos.ContainsKey(super) && me.GetSkillLevel(super) > 0);
        game.Run(2);
        game.Shot("battle");
        for (var kills = 0; battle.IsPlaying; kills++)
        {
            game.Check(kills < 3, "three pops are enough");
            var rival = battle.Core.Players[1];
            game.Until(() => !IsOut(rival), 4);
            battle.Game.KillPlayer(rival);
            game.Until(() => IsOut(rival));
            battle.Core.ReportDeath(rival, killer: me);
            game.Run(0.5f);
        }
        Dismiss(game, "MINIGAME:WORD_CLEAR");
        game.TakeReward();
        game.See("9/10");
        game.Check(game.IsShown("Cell0/Stamp"));
    }

    [Journey(Feature)]
    private static void New_keys_come_with_the_week(Driver game)
    {
        game.Begin(12, static account => (BingoBook.Of(account).IsSeasonTold, BingoBook.Of(account).Keys) = (true, 3));
        game.Server.MoveClock(TimeSpan.FromSeconds(game.Server.Server.Run(static call => call.Calendar.Week.End - call.Now) - 20));
        game.Relaunch();
        game.Click("Lobby/ButtonBingoBook");
        game.See("3/10");
        game.See("10/10", atMost: 30);
    }

    [Journey(Feature)]
    private static void Every_bingo_cell_has_a_game(Driver game)
    {
        game.Prepare();
        foreach (var row in BingoGameTable.Get()!.Rows)
            Create((EMinigameType)row.Minigame, row.Level).Dispose();
    }

    private static void OpenCell(Driver game, EMinigameType type, Action<Account>? build = null)
    {
        game.Begin(12, account =>
        {
            build?.Invoke(account);
            var book = BingoBook.Of(account);
            (book.IsSeasonTold, book.Boards[0].Games[0]) = (true, BingoGameTable.Get()!.Rows.First(row => row.Level == 0 && row.Minigame == (int)type).ID);
        });
        GameStageMinigame.Instance.Seed = 1;
        game.Click("Lobby/ButtonBingoBook");
        game.Click("Cell0");
    }

    private static PlayedMinigame Enter(Driver game, string button)
    {
        game.Click(button);
        game.Until(static () => GameStageMinigame.Instance.Current is PlayedMinigame { IsPlaying: true });
        return (PlayedMinigame)GameStageMinigame.Instance.Current!;
    }

    private static void Dismiss(Driver game, string says)
    {
        game.See("MINIGAME:MSG_GO_ON", 130);
        game.See(says);
        game.Click("TouchButton");
        game.UntilStage(StageEnum.kLobby);
    }
}
