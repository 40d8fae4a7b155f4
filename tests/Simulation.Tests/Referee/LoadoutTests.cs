/*
 * Plays duels in which the first player brings skill levels, cores, a pet or a character with a
 * passive skill, and compares the stuns, traps and pet uses that follow with expected values.
 * Start loads the tables, creates the match and runs its first three seconds. The tests then cause
 * a hit, a trap or a broken box, move time on with Run and read the outcome from the players.
 */
using Kiv.Common;
using Kiv.Protocol;
using Kiv.Simulation.Board;
using Kiv.Simulation.Events;
using Kiv.Simulation.Movement;
using Kiv.Simulation.Players;
using Kiv.Simulation.Referee;
using Kiv.Simulation.Skills;
using Xunit;

namespace Kiv.Simulation.Tests.Referee;

/// <summary>Tests that a player's upgrades take effect in the match.</summary>
public class LoadoutTests
{
    private const int Shockwave = 1003011;
    private const int Marlo = 7;
    private const int HourglassCore = 6031002, PrankCore = 6051002, UmbrellaCore = 6061002, StarCore = 6101003;

    /// <summary>
    /// The stun lasts 1.4 s at level 1 and 1.8 s at level 10. A core of the attacker multiplies it
    /// by 1.2 and one of the rival by 0.6, so the last row expects 0.84 s. A core ID of 0 changes
    /// nothing.
    /// </summary>
    [Theory]
    [InlineData(1, 0, 0, 1.4f)]
    [InlineData(10, 0, 0, 1.8f)]
    [InlineData(1, PrankCore, 0, 1.4f * 1.2f)]
    [InlineData(1, StarCore, 0, 1.4f * 1.2f)]
    [InlineData(1, 0, UmbrellaCore, 1.4f * 0.6f)]
    public void Levels_and_cores_change_a_stun(int level, int core, int rivalCore, float seconds)
    {
        using var match = Start(
            new(1)
            {
                Skills = new(Shockwave, 0, 0, 0) { CooltimeSpecified = true },
                SkillLevels = new Dictionary<int, int> { [Shockwave] = level },
                Cores = [(core, 10)],
            },
            rivalCore);
        var (me, rival) = (match.Core.Players[0], match.Core.Players[1]);
        // The rival is put on the next cell to the right and the attacker turned towards it, so
        // the skill hits whatever the start cells of the map are.
        match.Core.PerformSetPlayerPosition(rival, me.TargetCoord.Offset(1, 0).Center, StFacingAngle.Left, stopped: true, ignorePass: true);
        me.SetFacingAngleForce(StFacingAngle.Right);
        me.TryCastSkill(Shockwave);
        Run(match, 0.4f);
        Assert.Equal(seconds, Assert.Single(rival.AbnormalityContainers).AbnormalityDuration, 0.01f);
    }

    [Fact]
    public void An_hourglass_core_shortens_a_trap()
    {
        using var match = Start(new(1) { Cores = [(HourglassCore, 10)] });
        Assert.All(match.Core.Players, player => Trap(match, player));
        var left = match.Core.Players.ConvertAll(player => player.CapturedTimeInfo.GetTimeLeftInMs(match.Core.CurrentTimestamp));
        Assert.True(left[0] < left[1], $"{left[0]} ms with the core, {left[1]} ms without it");
    }

    [Fact]
    public void A_character_s_passive_skill_acts_beside_its_super_skill()
    {
        using var match = Start(new(Marlo));
        var marlo = match.Core.Players[0];
        match.Core.ResetPlayerSkills(marlo, marlo.SuperSkillId, 0, 0, cooltime: 2);
        Assert.Equal(1107011, marlo.GetSkillIdFromInputType(EInputType.kSuperSkillButton));
        Trap(match, marlo);
        // A reduced trap shows that the passive skill worked although the button holds the super
        // skill.
        Assert.True(marlo.CapturedTimeInfo.ReducedTimeInMs > 0);
    }

    /// <summary>
    /// Level 0 gives no help and level 1 helps once. In the last row, the blessing adds a second
    /// use.
    /// </summary>
    [Theory]
    [InlineData(0, 0)]
    [InlineData(1, 1)]
    [InlineData(1, 2, 5)]
    public void A_fed_pet_helps_as_often_as_its_count_allows(int level, int uses, int blessing = -1)
    {
        const int Nubi = 2;
        using var match = Start(new(1) { PetID = Nubi, PetLevel = level, PetBlessing = [blessing, -1, -1] });
        var player = match.Core.Players[0];
        var swims = 0;
        // Thirty traps are far more than the pet may help with, so the count shows that the help
        // comes and also that it stops.
        for (var trap = 0; trap < 30; trap++)
        {
            Trap(match, player);
            swims += player.HasScubaBuff ? 1 : 0;
            // The escape and the three seconds after it free the player, so that the next trap
            // starts from the same state.
            match.Core.Events.SendEvent(new PlayerEscapeEventData(player));
            Run(match, 3);
        }
        Assert.Equal((uses, uses, 0), (swims, player.PetSkillCountMax, player.PetSkillCountLeft));
    }

    /// <summary>Pogo makes its owner faster, and Drip shortens the cooldown of basic skills.</summary>
    [Theory]
    [InlineData(3, true)]
    [InlineData(5, false)]
    public void A_pet_does_not_waste_its_help_when_it_would_change_nothing(int pet, bool isTrapped)
    {
        using var match = Start(new(1) { PetID = pet, PetLevel = 10, PetBlessing = [-1, -1, -1] });
        var player = match.Core.Players[0];
        ((SinglePlayerRole)player.Role!).IsAutoEscapeEnabled = false;
        Run(match, 5);
        if (isTrapped)
            Trap(match, player);
        // This would make the pets help, if their owner could run, or waited for a skill.
        foreach (var box in match.Core.GetTileObjects<TileObject>().Where(thing => thing is { CanBreak: true, CanPass: false }).ToList())
        {
            // Each event names the player as the one who broke the box, and a tick follows each.
            // The boxes were copied to a list first, because breaking them changes the board that
            // is being searched.
            match.Core.Events.SendEvent(new DestroyedObjectsEventData([new(box.UID, 0, [player.UID], 0)], 0));
            Run(match, 1 / 60f);
        }
        Assert.Equal(isTrapped, player.IsInBalloonState);
        // Nothing may be spent: a trapped player gains nothing from speed, nor does one without a
        // waiting skill from a shorter cooldown.
        Assert.Equal(player.PetSkillCountMax, player.PetSkillCountLeft);
    }

    private static LocalMatch Start(MatchPlayer player, int rivalCore = 0)
    {
        TestTables.Load();
        var match = new LocalMatch(new() { Mode = GameMode.GM_STANDARD_1V1, MapID = 1, Players = [player, new(2, 1) { Cores = [(rivalCore, 10)] }] });
        Run(match, 3);
        return match;
    }

    /// <summary>
    /// Traps a player with water on its own cell, without needing the rival. The short run gives
    /// the water time to act before the caller looks at the player.
    /// </summary>
    private static void Trap(LocalMatch match, Player player)
    {
        var water = new ExplosionFromSkill(match.Core, player.TargetCoord, player, isPiercing: false, power: 0);
        match.Core.Events.SendEvent(new AdditionalExplosivesEventData(water, match.Core.CurrentTimestamp));
        Run(match, 0.3f);
    }

    /// <summary>
    /// Runs in steps of a sixtieth of a second, so 3 s are 180 updates. A started step counts as a
    /// whole one.
    /// </summary>
    private static void Run(LocalMatch match, float seconds)
    {
        for (var tick = 0; tick < seconds * 60; tick++)
            match.Update(1 / 60f);
    }
}
