/*
 * Checks how reports about tutorials turn into flags, rewards, levels and progress in the first
 * quests. Each test adds a player, sends CSTutorialLog and reads the effect from the reply or from
 * a later message.
 */
using Kiv.Tables.Economy.Quests;
using Kiv.Tables.Menus;
using static Kiv.Protocol.TutorialState;

namespace Kiv.Server.Tests;

public sealed class TutorialLogTests : ServerTest
{
    [Fact]
    public void A_tutorial_is_cleared_by_its_end_and_pays_once()
    {
        var (ann, table) = (World.AddPlayer("Ann"), TutorialTable.Get()!);
        // The table is shared, so the built-in rows are loaded again in the finally block.
        table.LoadDataFromText("""
            [{"TutorialIndex": 74, "RewardItemID": 1001, "RewardAmount": 30}, {"TutorialIndex": 65, "RewardItemID": 1004, "RewardAmount": 30}]
            """);
        // The reports build on one another. Tutorial n has bit n - 1, counted over two numbers of
        // 64 bits: 74 is bit 9 of the second, 65 its bit 0, while 0 and 129 fall outside and
        // change nothing. A skip sets the flag, but doesn't pay even though the table has a
        // reward.
        try
        {
            (int Id, TutorialState State, long Flags, bool Pays)[] reports =
            [
                (74, TUTORIAL_START, 0, false), (74, TUTORIAL_QUIT, 0, false), (0, TUTORIAL_FINISH, 0, false), (129, TUTORIAL_FINISH, 0, false),
                (74, TUTORIAL_FINISH, 1 << 9, true), (74, TUTORIAL_FINISH, 1 << 9, false), (65, TUTORIAL_SKIP, 1 << 9 | 1, false),
            ];
            foreach (var (id, state, flags, pays) in reports)
            {
                var reply = ann.Succeed<SCTutorialLog>(new CSTutorialLog { tutorial_id = id, state = state });
                Assert.Equal([0, flags], reply.tutorial_flags);
                Assert.Equal(pays, reply.reward != null);
            }
        }
        finally
        {
            table.LoadBuiltInData();
        }
    }

    [Fact]
    public void A_level_from_a_lesson_pays_as_much_as_one_from_a_match()
    {
        var ann = World.AddPlayer("Ann");
        var reward = ann.Succeed<SCTutorialLog>(new CSTutorialLog { tutorial_id = 2, state = TUTORIAL_FINISH }).reward!;
        Assert.True(reward.level_delta > 0);
        // One level brings 100 and 5 of the two items, two levels 200 and 10.
        Assert.Equal([100 * reward.level_delta, 5 * reward.level_delta], ann.Take<SCInventoryUpdate>().updates.Select(static gift => gift.item.count_delta));
    }

    [Fact]
    public void What_a_player_does_counts_for_the_first_steps_before_their_day()
    {
        var ann = World.AddPlayer("Ann");
        var training = TrainingMenuTable.Get()!.Rows[0].TutorialID;
        ann.Succeed<SCTutorialLog>(new CSTutorialLog { tutorial_id = training, state = TUTORIAL_FINISH });
        World.Server.Run(call => call.Find(ann.OpenId)!.Report(EQuestType.kKillEnemy, 3));
        var quests = ann.Succeed<SCNewbieQuestInfo>(new CSNewbieQuestInfo()).quests
            .ToLookup(static quest => (EQuestType)QuestsTable.GetTableRow(quest.quest_id)!.Type);
        var quest = quests[EQuestType.kTraining].First();
        Assert.Equal((1, 3), (quest.clear_count, quests[EQuestType.kKillEnemy].First().clear_count));
        // The progress counts already, but the reward is refused until the quest opens.
        Assert.Equal(ErrorCode.EC_NEWBIE_QUEST_NOT_OPEN, ann.Ask<SCNewbieQuestReward>(new CSNewbieQuestReward { slot_number = quest.slot_number }).result);
    }
}
