using System.Numerics;
using Kiv.Common;
using Kiv.Tables.Characters;
using Kiv.Tables.Chat;
using Kiv.Tables.Economy.Events;
using Kiv.Tables.Economy.Growth;
using Kiv.Tables.Economy.Passes;
using Kiv.Tables.Economy.Quests;
using Kiv.Tables.Economy.Rewards;
using Kiv.Tables.Economy.Shops;
using Kiv.Tables.Items;
using Kiv.Tables.Match;
using Kiv.Tables.Menus;
using Kiv.Tables.Skills;
using Xunit;

namespace Kiv.Tables.Tests;

/// <summary>Tests the project's tables in the form in which the game loads them.</summary>
[Collection("Loaded tables")]
public class ContentTests
{
    [Fact]
    public void Every_text_is_read_to_its_end()
    {
        ProjectTables.Load();

        Assert.Empty(DataTableLoader.Instance.Tables.SelectMany(table => table.Faults));
        Assert.NotNull(CharacterTable.GetTableRow(12));
        Assert.Equal(2400, InGameConfigTable.Get()?.InGame.BubbleExpireInMs);
    }

    /// <summary>Other kinds of things come later, one by one. Basic skills are there to be used, and points count only once the pass is open.</summary>
    [Fact]
    public void Gifts_up_to_level_5_hold_only_coins_gems_pieces_cores_and_clothes()
    {
        const int lastLevel = 5, points = (int)EBubblePassIds.kBubblePoint;
        ProjectTables.Load();

        var levels = GrowthGuideLevelTable.Get()!.Rows.Where(row => row.Level <= lastLevel)
            .SelectMany(row => new[] { row.LevelupQuestID, row.QuestID1, row.QuestID2 }).Select(id => QuestsTable.GetTableRow(id)!);
        var daily = QuestsTable.Get()!.Rows.Where(row => row.MaxLevel == lastLevel);
        var calendars = EventPatternTable.Get()!.Rows.Where(row => row.MinLevel <= lastLevel && row.PatternID > 0)
            .SelectMany(row => RewardPatternAttendanceTable.Get()!.GetDays(row.PatternID, row.RewardDays)).Select(day => day.ItemID);
        var gifts = levels.Concat(daily).SelectMany(quest => quest.GetRewards()).Select(reward => reward.ItemID).Where(id => id != points)
            .Concat(calendars).Concat(RewardNewAccountTable.Get()!.Rows.Select(row => row.ItemID)).Distinct().Select(id => ItemTable.GetTableRow(id)!);
        Assert.Empty(gifts.Where(item => (EItemType1)item.Type1 switch
        {
            EItemType1.kMoney => (EMoneyType)item.Type2 is not (EMoneyType.kVirir or EMoneyType.kDiamond),
            EItemType1.kEquip or EItemType1.kProfileBorder or EItemType1.kSkillTicket => false,
            EItemType1.kCharacterPiece or EItemType1.kSkillPiece or EItemType1.kPetPiece or EItemType1.kCore => false,
            _ => true,
        }).Select(item => item.ID));
    }

    [Fact]
    public void What_players_buy_and_earn_is_whole()
    {
        ProjectTables.Load();

        Assert.All(ShopTable.Get()!.Rows, goods =>
            Assert.True((goods.ItemID > 0 || goods.PackID.Length >= 2) && (goods.GetTotalPrice(1) > 0 || !goods.IsOnSale), $"{goods.ID} sells nothing"));
        Assert.All(QuestsTable.Get()!.Rows, quest => Assert.True(quest.Count > 0 && quest.GetRewards().Count > 0, $"{quest.ID} has no goal or reward"));
        var ranks = RewardBubblePassTable.Get()!.Rows.Select(row => row.Grade).ToList();
        Assert.Equal(Enumerable.Range(1, ranks.Count), ranks);
        var exp = 0;
        Assert.All(UserExpTable.Get()!.Rows, level => Assert.Equal(exp += level.NeedExp, level.AccrueExp));
        Assert.All(CharacterTable.Get()!.Rows, character => Assert.DoesNotContain((0, 0, 0), character.GetCharacterStatDiffList()!.Skip(1)));
        // The window after an upgrade tells one change of each value.
        Assert.All(CharacterTable.Get()!.Rows, character => Assert.False(RisesTwice(character.MinBalloon, character.MaxBalloon)
            || RisesTwice(character.MinWater, character.MaxWater) || RisesTwice(character.MinSpeed, character.MaxSpeed)));
        // The player feels the first upgrade at once.
        Assert.All(CharacterTable.Get()!.Rows, character => Assert.True(character.GetCharacterStatDiffList()[1].Bubble < 0));
        // On each level, every character is better in some value than any other one.
        for (var level = 0; level < CharacterTable.Get()!.Rows[0].MaxSpeed.Length; level++)
        {
            foreach (var row in CharacterTable.Get()!.Rows)
            {
                Assert.DoesNotContain(CharacterTable.Get()!.Rows, other =>
                    other != row && ValuesOf(row, level).Zip(ValuesOf(other, level)).All(static pair => pair.First <= pair.Second));
            }
        }
        Assert.All(CoreTable.Get()!.Rows, core => Assert.True(core.AbilityValue[0] >= 10));
        // Several cores act on the same skill, and their values add up. With higher ones, a stun could last longer than its cooldown.
        Assert.All(CoreTable.Get()!.Rows.Where(static core => $"{(ECoreAbilityType)core.AbilityType}".Contains("skill", StringComparison.OrdinalIgnoreCase)
            || core.AbilityType == (int)ECoreAbilityType.kOtherBuffDurationRatio), core => Assert.True(core.AbilityValue.Max() <= 20));

        static int[] ValuesOf(CharacterTable.CharacterData character, int level) =>
        [
            character.MinBalloon[level], character.MaxBalloon[level], character.MinWater[level], character.MaxWater[level],
            character.MinSpeed[level], character.MaxSpeed[level],
        ];

        static bool RisesTwice(int[] start, int[] most) =>
            Enumerable.Range(1, start.Length - 1).Any(level => start[level] > start[level - 1] && most[level] > most[level - 1]);
    }

    [Fact]
    public void Ready_replies_fit_into_the_window_of_an_invitation()
    {
        const int Room = 14;
        ProjectTables.Load();

        var replies = RefuseSettingsPresetTable.Get()!.Row;
        Assert.DoesNotContain(new[]
        {
            replies.Korean, replies.ChineseSimplified, replies.English, replies.ChineseTraditional, replies.Spanish, replies.Portuguese, replies.Thai,
            replies.Vietnamese, replies.Indonesian,
        }.SelectMany(static texts => texts), static reply => reply.Text.Length > Room);
    }

    [Fact]
    public void Nobody_can_stand_behind_a_bench_of_the_plaza_as_if_they_stood_in_it()
    {
        ProjectTables.Load();

        var plaza = PlazaMap.Load(1)!;
        var benches = plaza.Coords.Where(cell => plaza[cell]!.Object?.StartsWith("bench", StringComparison.Ordinal) == true).ToList();
        Assert.NotEmpty(benches);
        Assert.DoesNotContain(benches, bench => plaza.CanPass(bench.Center + Vector2.UnitY));
    }
}

/// <summary>
/// Loads tables for tests. They are registered for the whole process, so all tests that register
/// tables belong to the collection "Loaded tables".
/// </summary>
internal static class ProjectTables
{
    public static void Load()
    {
        GameTables.Load(FolderTextSource.OfProject());
    }

    /// <summary>Registers a table with rows that the test has written.</summary>
    public static T Register<T>(T table, string text) where T : TableDataBase
    {
        Assert.True(table.LoadDataFromText(text), string.Join("\n", table.Faults));
        DataTableLoader.Instance.SetTableData(table);
        return table;
    }
}
