/*
 * Queues a cleared record for each training in the menu table that has a training script, and lets
 * a bot work through the practice menu until the client has handled them. Then it compares the
 * ticks and the coins with fixed totals, which must change together with the table.
 */
using Kiv.Client.Growth;
using Kiv.Client.Lobby;
using Kiv.Client.Models;
using Kiv.Client.Tutorials;
using Kiv.Client.Ui;
using Kiv.Server;
using Kiv.Tables.Menus;
using static Kiv.Journeys.Tutorials.TutorialDriver;

namespace Kiv.Journeys.Tutorials;

internal static class AllTrainingsJourneys
{
    private const int AllTrainings = 53;

    /// <summary>Checks the menu with the records of all trainings. The trainings themselves are played in other journeys.</summary>
    [Journey("Trainings")]
    private static void Menu_pays_and_counts_every_training(Driver game)
    {
        game.LogIn(account => account.AtLevel(14));
        game.Until(() => GameStageLobby.Instance.IsIdle);
        // Read before any record is queued, so the later difference includes every reward.
        var coins = DataManager.User.ServerData.Virir.Value;
        var trainings = TrainingMenuTable.Get()!.Rows.Select(static row => (ETutorialType)row.TutorialID)
            .Where(static type => Tutorial.All.Contains(type) && ModeTrainingJourneys.ScriptOf(type).IsSubclassOf(typeof(TrainingScript))).ToList();
        game.Equal(AllTrainings, trainings.Count);
        trainings.ForEach(static type => Manager.ClearedTrainings.Enqueue(new(type, "TRAINING:MSG_REMOTEBOMB_SCRIPT_7")));

        game.Click("Lobby/Practice");
        game.Row(1).Click();
        // A surplus of ticks also ends this wait, and then fails the exact check below.
        new PlayerBot(game) { ShootsLines = false, ShootsTasks = false }
            .PlayUntil(() => Manager.ClearedTrainings.Count == 0 && trainings.TrueForAll(Manager.IsTutorialCleared) && CountTicks() >= AllTrainings);
        game.Shot("all-cleared");
        game.Equal(AllTrainings, CountTicks());
        // 28 trainings at 150 and 25 at 100 make 53 trainings and 4200 + 2500 = 6700 coins.
        game.Equal(coins + 28 * 150 + 25 * 100, DataManager.User.ServerData.Virir.Value);

        static int CountTicks() => KivUIs.Instance.FindProxyBySlotType<ProxyData_TrainingMenuUI>(UISlotType.kTrainingMenu_Main)!.CategoryItems.Value!
            .Cast<TrainingCategoryScrollItemData>().Sum(static category => category.ClearedTrainingCount);
    }
}
