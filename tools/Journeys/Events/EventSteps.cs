using Kiv.Client.Models;
using Kiv.Client.Ui;
using Kiv.Journeys.Online;
using Kiv.Protocol;
using Kiv.Server;
using Kiv.Tables.Economy.Growth;
using Kiv.Tables.Economy.Quests;

namespace Kiv.Journeys.Events;

internal static class EventSteps
{
    public static long Coins => DataManager.User.ServerData.Virir;

    public static PbBubblePass Pass => DataManager.BubblePass.ServerData.BubblePassInfo;

    public static void Begin(this Driver game, int level, Action<Account>? build = null) => ServedMatch.LogIn(game, account =>
    {
        account.AtLevel(level).Rich();
        build?.Invoke(account);
    });

    public static void OnServer(this Driver game, Action<Account> work)
    {
        game.WithAccount(work);
        game.Run(0.2f);
    }

    /// <summary>Reports every kind of action that quests count, often enough for all of them.</summary>
    public static void DoEverything(this Driver game) => game.OnServer(static account =>
    {
        // Gives the player all trophies first, since their notices would cover the screen.
        foreach (var row in AchievementTable.Get()!.Rows)
            account.Get<Achievements>().Trophies[row.ID] = [0, 0, 0];
        foreach (var type in Enum.GetValues<EQuestType>())
        {
            for (var times = 0; times < 10; times++)
                account.Report(type, 150);
        }
    });

    /// <summary>Closes the window with the reward, which waits for the player.</summary>
    public static void TakeReward(this Driver game)
    {
        game.See(UISlotType.kQuest_ReceiveSuccessPopup);
        game.Click("ReceiveSuccess/COMMON:WORD_OK");
    }

    /// <summary>Claims the rewards of a list one by one. They may bring points for the pass, and these may bring a new rank.</summary>
    /// <returns>The number of rewards.</returns>
    public static int ClaimEach(this Driver game, string list)
    {
        for (var claimed = 0; ; claimed++)
        {
            game.Run(0.5f);
            if (game.IsShown(UISlotType.kBubblePass_RankUpPopup))
                game.Click("RankUpPopup/COMMON:WORD_OK");
            if (!game.IsShown($"{list}/Claim"))
                return claimed;
            game.Click($"{list}/Claim");
            game.TakeReward();
        }
    }

    public static void Look(this Driver game, string name)
    {
        game.Run(0.6f);
        game.Shot(name);
    }
}
