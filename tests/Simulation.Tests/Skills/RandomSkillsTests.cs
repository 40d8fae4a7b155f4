/*
 * Throws random skill effects at four computer players in three game modes and checks that the
 * match stays consistent. In each of 300 rounds, CastAnything changes the buffs of a random skill
 * and sends its effect, then the match runs for 12 ticks. A quiet phase follows, after which
 * bubble counts and buff times must add up again. The random numbers are seeded with the map, so a
 * failing run can be repeated.
 */
using Kiv.Common;
using Kiv.Protocol;
using Kiv.Simulation.Events;
using Kiv.Simulation.Players;
using Kiv.Simulation.Referee;
using Kiv.Simulation.Skills;
using Kiv.Simulation.World;
using Kiv.Tables.Skills;
using Xunit;

namespace Kiv.Simulation.Tests.Skills;

/// <summary>Tests random combinations of skills and buffs. All must work, since the tables can change.</summary>
public class RandomSkillsTests
{
    private static readonly EBuffType[] Types = [.. Enum.GetValues<EBuffType>().Except([EBuffType.kNone, EBuffType.kMax])];

    [Theory]
    [InlineData(GameMode.GM_STANDARD, 4)]
    [InlineData(GameMode.GM_SCORING_INDIV, 15)]
    [InlineData(GameMode.GM_21_STANDARD_2V2, 2)]
    public void Players_are_whole_and_free_again_after_any_mix_of_skills(GameMode mode, int map)
    {
        TestTables.Load();
        // Leaves out 990000 to 999999, the range from which other tests here take skills such as
        // 990006 and 991006.
        var skills = SkillTable.Get()!.Rows.Select(row => row.ID).Where(id => id is < 990000 or > 999999).ToArray();
        var random = new SimRandom((ulong)map);
        // Log throws, so whatever the match logs fails the test instead of going unnoticed.
        using var match = new LocalMatch(new()
        {
            Mode = mode,
            MapID = map,
            Seed = (ulong)map,
            Players = [.. Enumerable.Range(0, 4).Select(i => new MatchPlayer(1 + random.Next(12), i % 2) { AI = new(1, 0, 8) })],
            Log = (message, error) => throw new InvalidOperationException(message, error),
        });
        var core = match.Core;

        for (var i = 0; i < 300; i++)
        {
            CastAnything(core.Players[random.Next(4)]);
            for (var tick = 0; tick < 12; tick++)
                match.Update(1 / 60f);
            Assert.All(core.Players, player => Assert.NotNull(core.TileAt(player.TargetCoord)));
        }
        // Fifteen seconds without new casts let the buffs run out. The computer players go on
        // placing bubbles, so the check below compares two counts and doesn't expect zero.
        for (var tick = 0; tick < 60 * 15; tick++)
            match.Update(1 / 60f);

        Assert.False(match.IsOver);
        Assert.All(core.Players, player =>
        {
            // Remote bubbles don't use up the allowance: with two ordinary bubbles and a remote
            // one on the board, the count must be 2.
            Assert.Equal(core.GetAllBubbles().Count(bubble => bubble.OwnerUID == player.UID && !bubble.IsRemote), player.UsedBubbleCount);
            Assert.All(player.AbnormalityContainers, buffs => Assert.True(buffs.ExpireTimestamp == 0 || buffs.ExpireTimestamp >= core.CurrentTimestamp));
        });

        void CastAnything(Player caster)
        {
            var type = Types[random.Next(Types.Length)];
            var to = (ESkillEnemyType)(1 + random.Next(11));
            var duration = 500 + random.Next(5000);
            var next = skills[random.Next(skills.Length)];
            var scope = new StScopeData((EScopeType)(1 + random.Next(8)), random.Next(6));
            // The hook adds a random buff, target group, duration and follow-up skill, but only
            // where the skill has buffs. It is removed right after the event, so the player's
            // other casts keep the values of the table.
            caster.CustomizeBuffParameters = (_, _, buffs) =>
                buffs.BuffIds.Count == 0 ? buffs : new(to, [.. buffs.BuffIds, 900000 + (int)type], duration, next);
            var area = SkillScopes.Calculate(core, caster.TargetCoord, scope, EDirectionType.kNone);
            core.Events.SendEvent(new EffectOfSkillEventData(caster.UID, skills[random.Next(skills.Length)], 1, caster.TargetCoord, area));
            caster.CustomizeBuffParameters = null;
        }
    }
}
