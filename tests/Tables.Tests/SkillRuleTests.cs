/*
 * Checks how skills are timed, charged, chained and described, and how item effects and character
 * gauges are worked out. Table times are in milliseconds and most results are in seconds, so the
 * expected numbers are a thousandth of those in the rows. Follow-up skills and level rows are
 * found by id in the registered tables, so these must be in place before a rule is asked.
 */
using Kiv.Tables.Characters;
using Kiv.Tables.Match;
using Kiv.Tables.Skills;
using Kiv.Tables.Texts;
using Xunit;
using static Kiv.Tables.Tests.ProjectTables;

namespace Kiv.Tables.Tests;

[Collection("Loaded tables")]
public sealed class SkillRuleTests
{
    public SkillRuleTests() => ProjectTables.Load();

    /// <summary>
    /// Uses past the end of the list keep the last cooldown, here 5 seconds. A negative count gives
    /// float.MaxValue, so the skill never becomes ready, and a skill without cooldowns gives 0.
    /// </summary>
    [Theory]
    [InlineData(0, 3)]
    [InlineData(1, 5)]
    [InlineData(7, 5)]
    [InlineData(-1, float.MaxValue)]
    public void The_last_cooldown_goes_on(int uses, float seconds)
    {
        var skill = Register(new SkillTable(), """[{"ID":1,"CoolTime":[3000,5000]}]""").GetRow(1);

        Assert.Equal(seconds, skill.GetCooltimeInSec(uses), tolerance: 0.001f);
        Assert.Equal(0, new SkillTable.SkillData().GetCooltimeInSec(0));
    }

    [Fact]
    public void A_level_has_its_own_cooldown_and_skill()
    {
        var skill = Register(new SkillTable(), """[{"ID":5001,"CoolTime":[6000],"InitialCoolTime":900}]""").GetRow(5001);
        Register(new SkillLevelTable(), """[{"ID":1,"InitialSkillID":5001,"Level":2,"ApplySkillID":5002,"CoolTime":[4000]}]""");

        Assert.Equal(4, skill.GetCooltimeInSec(level: 2, useCount: 0), tolerance: 0.001f);
        // Level 3 has no row, so the skill's own 6000 applies, just as its own id 5001 is the
        // answer further down.
        Assert.Equal(6, skill.GetCooltimeInSec(level: 3, useCount: 0), tolerance: 0.001f);
        // Unlike the cooldown, the initial one comes back as it stands in the row, without being
        // divided.
        Assert.Equal(900, skill.GetInitialCoolTime(level: 3));
        Assert.Equal(5002, SkillLevelExtension.GetApplySkillId(5001, 2));
        Assert.Equal(5001, SkillLevelExtension.GetApplySkillId(5001, 3));
    }

    [Theory]
    [InlineData(0.3f, 1)]
    [InlineData(0.7f, 1)]
    [InlineData(1.3f, 2)]
    public void Charging_reaches_levels(float seconds, int level)
    {
        // Level 1 is given even before its 0.5 seconds are over, and level 2 needs 1.2.
        var skill = new SkillTable.SkillData { ChargingTime = [500, 1200] };

        Assert.True(skill.TryGetChargingLevel(seconds, out var reached));
        Assert.Equal(level, reached);
        // 0.85 lies halfway between 0.5 and 1.2: 0.35 of 0.7 seconds.
        Assert.Equal(0.5f, skill.CalculateChargingLevelProgress(currentLevel: 1, 0.85f), 0.001f);
    }

    [Fact]
    public void A_ring_of_follow_ups_ends_every_walk()
    {
        // The two skills name each other as follow-up, so any walk that does not remember where it
        // has been would never return.
        var first = Register(new SkillTable(), """
            [{"ID":1,"NextSkillId01":2,"EnemyType01":1,"BuffID01":[9]},{"ID":2,"NextSkillId01":1,"EnemyType01":1,"BuffID01":[9]}]
            """).GetRow(1);
        Register(new SkillBuffTable(), """[{"ID":9,"BuffType":101}]""");

        Assert.True(first.IsNeedWaitNextSkill(EBuffGroupType.kGroup1));
        Assert.False(first.HasMoveToTargetSkill());
        Assert.False(first.IsEffectWholeMapToOther());
        Assert.Equal([1, 2], SkillUtility.GetChainedSkills(1).Order());
        // A ring has no first skill to equip, so this lookup throws instead of picking one.
        Assert.Throws<InvalidOperationException>(() => SkillUtility.GetEquipableSkillID(1));
        Assert.Equal("1->2->1->[RecursedSkillID(2)::TracingStop]", SkillUtility.Summarize(1));
    }

    /// <summary>
    /// The brackets at the end name the value to fill in, and an arrow goes through a follow-up
    /// skill. Times are cut, not rounded: 2560 is shown as 2.5 and 1290 as 1.2. A text that asks
    /// for more values than it names becomes empty.
    /// </summary>
    [Theory]
    [InlineData("Slows for {0:F1} s[BuffTime01]", "Slows for 2.5 s")]
    [InlineData("{0:F1} s, then[NextSkillId01->BuffTime01]", "1.2 s, then")]
    [InlineData("{0} cells[ScopeRange]", "<color=#0F6E4A>4</color> cells")]
    [InlineData("{0} and {1}[BuffTime01]", "")]
    [InlineData("plain", "plain")]
    public void Explanations_name_numbers_of_the_skill(string text, string shown)
    {
        // Both languages get the same text, so the result is the same in either.
        Register(new I18NAllTable(), $$"""[{"Key":"T:X","Korean":"{{text}}","English":"{{text}}"}]""");
        Register(new SkillTable(), """
            [{"ID":10,"BuffTime01":2560,"ScopeRange":[3]},{"ID":20,"BuffTime01":2560,"ScopeRange":[4],"NextSkillId01":21},{"ID":21,"BuffTime01":1290}]
            """);
        var levels = Register(new SkillLevelTable(), """
            [{"ID":1,"InitialSkillID":7,"Level":1,"ApplySkillID":10},{"ID":2,"InitialSkillID":7,"Level":2,"ApplySkillID":20,"Explanation01":"T:X"}]
            """);

        // The check against the previous level colours a changed value: ScopeRange goes from 3 to
        // 4 and is marked, BuffTime01 stays 2560 and is not.
        Assert.Equal(shown, levels.GetRow(2).GetSkillLevelExplanation01(isCheckPrevDiff: true));
    }

    /// <summary>
    /// The parameter is what lies below ten million and the kind is the part above: 900,000,012
    /// splits into 90 and 12. An unknown kind, such as 151, gives kNone but still succeeds.
    /// </summary>
    [Theory]
    [InlineData(900_000_012, EIngameItemEffectType.kSomethingRide, 12)]
    [InlineData(9_999_999, EIngameItemEffectType.kNone, 9_999_999)]
    [InlineData(1_510_000_000, EIngameItemEffectType.kNone, 0)]
    public void Items_pack_kind_and_parameter(int effect, EIngameItemEffectType kind, int parameter)
    {
        var item = new IngameItemTable.IngameItemData { ItemEffect = effect };

        Assert.True(item.TryGetItemEffect(out var actualKind, out var actualParameter));
        Assert.Equal((kind, parameter), (actualKind, actualParameter));
    }

    [Fact]
    public void Gauges_mark_what_the_next_grade_adds()
    {
        var character = new CharacterTable.CharacterData
        {
            MinBalloon = [3, 4, 4, 4, 4], MaxBalloon = [6, 7, 7, 7, 8],
            MinWater = [1, 1, 1, 1, 1], MaxWater = [3, 3, 3, 3, 3],
            MinSpeed = [2, 2, 3, 3, 3], MaxSpeed = [5, 5, 5, 5, 5],
        };

        var bubbles = character.GetCharacterStatActiveList(0, isNextGrade: true)[CharacterTableUtility.BUBBLE_INDEX];
        // Grade 0 has 3 to 6 bubbles and the next has 4 to 7, so the fourth and seventh segments
        // are new, at indexes 3 and 6. The three base segments are still those of grade 0.
        Assert.Equal([3, 6], bubbles.Index().Where(segment => segment.Item.IsAdded).Select(segment => segment.Index));
        Assert.Equal(3, bubbles.Count(segment => segment.IsBase));
        // A raised minimum shows as -1 and a raised maximum as 1. The second grade raises both for
        // bubbles, and the maximum then appears one entry later.
        Assert.Equal([(0, 0, 0), (-1, 0, 0), (1, 0, -1), (0, 0, 0), (1, 0, 0)], character.GetCharacterStatDiffList());
    }
}
