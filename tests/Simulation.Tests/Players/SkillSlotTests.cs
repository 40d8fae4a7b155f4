/*
 * Checks which skill sits on a player's super and basic buttons, how long its cooldown lasts, and
 * what becomes of it when another skill is lent, swapped in or taken back. The constructor loads
 * the tables and picks one super and one basic skill that have a cooldown, and the tests use these
 * two as samples. Tests that look at the slots alone build a player through CreatePlayer and call
 * the player or its core directly, without letting time pass. Tests that need bubbles,
 * transformations or fuses play a TestMatch.
 */
using Kiv.Common;
using Kiv.Protocol;
using Kiv.Simulation.Board;
using Kiv.Simulation.Events;
using Kiv.Simulation.Players;
using Kiv.Simulation.World;
using Kiv.Tables.Match;
using Kiv.Tables.Skills;
using Xunit;

namespace Kiv.Simulation.Tests.Players;

public class SkillSlotTests
{
    private readonly SkillTable.SkillData _super;
    private readonly SkillTable.SkillData _basic;

    public SkillSlotTests()
    {
        TestTables.Load();
        // Samples are picked by class and not by ID. Rows with an empty CoolTime are passed over
        // because the cooldown tests need a length to compare with, and First throws if no row is
        // left.
        _super = SkillTable.Get()!.Rows.First(row => row.GetSkillClassType() == ESkillClassType.kSuperSkill && row.CoolTime.Length > 0);
        _basic = SkillTable.Get()!.Rows.First(row => row.GetSkillClassType() == ESkillClassType.kNormalSkill && row.CoolTime.Length > 0);
    }

    [Theory]
    [InlineData(GameMode.GM_STANDARD, 1, 1)]
    // In survival matches, super skills need a quarter more time.
    [InlineData(GameMode.GM_SURVIVAL_INDIV, 2, 1.25f / 2)]
    public void Cooldowns_follow_the_table_the_speed_and_the_mode(GameMode mode, float speed, float factor)
    {
        var player = CreatePlayer(mode, speed, new(_super.ID, _basic.ID, 0, 0));
        // The time goes in as milliseconds while CanUseAfter is in seconds, so 5000 has to read
        // back as 5.
        player.ProcessUsedSkill(_super.ID, 5000);
        var skill = player.PlayerSkillStatusInfos[_super.ID];
        Assert.Equal((1, 5f), (skill.UseCount, skill.CanUseAfter));
        // In survival at double speed the factor is 1.25 / 2 = 0.625, so a table value of 20 s
        // would have to become 12.5 s.
        Assert.Equal(_super.GetCooltimeInSec(0) * factor, skill.Cooltime, 0.001f);
        Assert.Equal((_super.ID, _basic.ID),
            (player.GetSkillIdFromInputType(EInputType.kSuperSkillButton), player.GetSkillIdFromInputType(EInputType.kNormalSkill01Button)));
    }

    [Fact]
    public void The_last_phase_shortens_cooldowns_but_shows_their_usual_seconds()
    {
        var player = CreatePlayer(GameMode.GM_STANDARD, 1, GameCore.StSkillConfig.CreateForTraining(_super.ID, _basic.ID, 0, 0));
        var core = player.CoreLogic!;
        // The ratio is stored in thousandths. The range check below keeps the test meaningful,
        // since a share near 1 couldn't tell a shortened cooldown from a usual one.
        var share = GameModesTable.GetTableRow((int)GameMode.GM_STANDARD)!.FeverCooltimeRatio * 0.001f;
        Assert.InRange(share, 0.1f, 0.9f);
        // The super skill is used before the last phase and the basic one after it began, and both
        // have to end up with the same times.
        player.ProcessUsedSkill(_super.ID, 2000);
        core.SetFeverModeOn();
        // Switching the phase on again must not shorten a running cooldown twice: with a share of
        // 0.5, the 2 s become 1 s and not 0.5 s.
        core.SetFeverModeOn();
        player.ProcessUsedSkill(_basic.ID, player.GetNextCoolTimeMs(_basic.ID));
        foreach (var skill in new[] { _super.ID, _basic.ID })
        {
            Assert.Equal(2 * share, player.PlayerSkillStatusInfos[skill].CanUseAfter, 0.01f);
            Assert.True(player.TryGetSkillAvailability(skill, out var left, out var ratio));
            // Players are shown the usual 2 s although the real wait is 2 * share, and the ratio
            // is 0 because no time has passed.
            Assert.Equal(2, left, 0.01f);
            Assert.Equal(0, ratio, 0.01f);
        }
    }

    [Fact]
    public void Without_speed_a_class_of_skills_is_off()
    {
        // The zero reaches SuperSkillChargeSpeedRatio alone, so the basic skill has to stay
        // usable.
        var player = CreatePlayer(GameMode.GM_STANDARD, 0, new(_super.ID, _basic.ID, 0, 0));
        Assert.False(player.PlayerSkillStatusInfos[_super.ID].IsCanUse);
        Assert.True(player.PlayerSkillStatusInfos[_basic.ID].IsCanUse);
    }

    [Fact]
    public void A_replaced_skill_comes_back_as_it_was()
    {
        var player = CreatePlayer(GameMode.GM_STANDARD, 1, GameCore.StSkillConfig.CreateForTraining(_super.ID, 0, 0, 0));
        // The object itself is kept for Assert.Same below, which proves that the old status
        // returns with its state and isn't built anew.
        var before = player.PlayerSkillStatusInfos[_super.ID];
        Assert.Equal(2, before.NextCooltime);
        player.CoreLogic!.ChangePlayerSkill(player, EInputType.kSuperSkillButton, ESkillClassType.kSuperSkill, _basic.ID);
        Assert.Equal([_basic.ID], player.PlayerSkillStatusInfos.Keys);
        player.CoreLogic.ResetPlayerSkill(player, EInputType.kSuperSkillButton);
        Assert.Same(before, player.PlayerSkillStatusInfos[_super.ID]);
        // A second reset finds nothing lent, and must not remove the player's own skill.
        player.CoreLogic.ResetPlayerSkill(player, EInputType.kSuperSkillButton);
        Assert.Single(player.PlayerSkillStatusInfos);
    }

    [Fact]
    public void A_super_skill_chosen_between_two_lives_outlasts_its_own_transformation()
    {
        const int BubbleBomb = 1005011;
        var match = TestMatch.On("A....B").Equip('A', _super.ID);
        match.Core.ChangePlayerSkill(match['A'], EInputType.kSuperSkillButton, ESkillClassType.kSuperSkill, BubbleBomb);
        match.Run(0.1f).PressSkill('A').Run(1);
        Assert.True(match['A'].HasPolymorphBuff);
        match.Run(10);
        Assert.False(match['A'].HasPolymorphBuff);
        // The button has to fall back to the skill chosen later, not to the one the player was
        // equipped with.
        Assert.Equal(BubbleBomb, match['A'].SuperSkillId);
    }

    [Fact]
    public void A_remote_bomb_bursts_when_its_owner_changes_to_another_super_skill()
    {
        const int RemoteBomb = 1027011;
        var match = TestMatch.On("A....B").Equip('A', RemoteBomb).PressSkill('A').Run(4);
        match.Core.PerformKickBubble(match['A'], Assert.Single(match.Core.GetAllBubbles()), EDirectionType.kRight);
        match.Run(4);
        // After the kick it still waits for its owner, and nobody expects its water.
        Assert.True(Assert.Single(match.Core.GetAllBubbles()).ExplodeTimestamp > match.Core.CurrentTimestamp);
        // Counted from this swap, the bubble must still be there after 2 s and after 4 s, and be
        // gone after 6 s.
        match.Core.SwapSuperSkill(match['A'], _super.ID);
        match.Run(2);
        match.Core.PerformKickBubble(match['A'], Assert.Single(match.Core.GetAllBubbles()), EDirectionType.kLeft);
        match.Run(2);
        // The kick has started the fuse again.
        Assert.Single(match.Core.GetAllBubbles());
        match.Run(2);
        Assert.Empty(match.Core.GetAllBubbles());
    }

    [Fact]
    public void After_a_ride_a_player_without_a_super_skill_has_none_again()
    {
        var player = CreatePlayer(GameMode.GM_SURVIVAL_TEAM, 1, new(0, _basic.ID, 0, 0));
        player.SetVehicle(Vehicle.Create(VehicleTable.Get()!.Rows[0].ID, itemId: 3058, invokedSkillId: 0));
        // No tick runs in this test, so the vehicle has to be applied by hand before its skill is
        // on the button.
        player.ApplyVehicle();
        Assert.Equal(1017012, player.SuperSkillId);
        player.RideOff();
        Assert.Equal(0, player.SuperSkillId);
    }

    [Fact]
    public void The_newest_lent_skill_has_the_button_in_whatever_order_they_come_and_go()
    {
        const int Rain = 1029015, Crown = 9031011, Ride = 3058, RideSkill = 1017012, Whirlpool = 1023013;
        int[] all = [Rain, Crown, RideSkill, Whirlpool];
        // The fixed seed repeats the same sequences in each run, so a failure can be reproduced
        // from the deeds in its message.
        var random = new Random(3);
        for (var round = 0; round < 200; round++)
        {
            var player = CreatePlayer(GameMode.GM_STANDARD, 1, new(_super.ID, _basic.ID, 0, 0));
            var before = player.PlayerSkillStatusInfos.Keys.Order().ToArray();
            List<int> there = [], deeds = [];
            // Eight random steps begin or end a loan. After them, steps go on ending what is left,
            // so each round finishes with nothing lent.
            for (var i = 0; i < 8 || there.Count > 0; i++)
            {
                var skill = i < 8 ? all[random.Next(all.Length)] : there[random.Next(there.Count)];
                deeds.Add(skill);
                if (there.Remove(skill))
                {
                    End(player, skill);
                }
                else
                {
                    there.Add(skill);
                    Begin(player, skill);
                }
                // The list is in order of arrival. If Rain, Crown and RideSkill came and Crown
                // went, RideSkill is expected, and once that ends too, Rain.
                var expected = there.Count > 0 ? there[^1] : _super.ID;
                Assert.True(player.GetSkillIdFromInputType(EInputType.kSuperSkillButton) == expected && player.SuperSkillId == expected,
                    $"not {expected} but {player.SuperSkillId} after {string.Join(' ', deeds)}");
                Assert.Single(player.PlayerSkillStatusInfos.Values, static skill => skill.InputType == EInputType.kSuperSkillButton);
            }
            Assert.Equal(before, player.PlayerSkillStatusInfos.Keys.Order());
        }

        // Loans come in three ways, by vehicle, by an added status or by a changed skill, and End
        // has to undo each in the matching way.
        static void Begin(Player player, int skill)
        {
            switch (skill)
            {
                case RideSkill:
                    player.SetVehicle(Vehicle.Create(VehicleTable.Get()!.Rows[0].ID, Ride, 0));
                    player.ApplyVehicle();
                    break;
                case Whirlpool:
                    player.AddPlayerSkillStatusInfo(skill, isChangeSuperSkill: true);
                    break;
                default:
                    player.CoreLogic!.ChangePlayerSkill(player, EInputType.kSuperSkillButton, ESkillClassType.kSuperSkill, skill);
                    break;
            }
        }

        static void End(Player player, int skill)
        {
            switch (skill)
            {
                case RideSkill:
                    player.RideOff();
                    break;
                case Whirlpool:
                    player.RemovePlayerSkillStatusInfo(skill);
                    player.ResetSuperSkillButton();
                    break;
                default:
                    // The ID is passed because the loan that ends need not be the newest one.
                    player.CoreLogic!.ResetPlayerSkill(player, EInputType.kSuperSkillButton, skill);
                    break;
            }
        }
    }

    /// <summary>
    /// Builds a board with a single player and no running match. The map has to be loaded before
    /// the player is created on it, and the skills are set up last because they need the player.
    /// </summary>
    private static Player CreatePlayer(GameMode mode, float superSpeed, GameCore.StSkillConfig skills)
    {
        var core = new SingleGameCore();
        core.LoadMap(TestMatch.CreateMap("A.", out _), TestTables.Constants);
        core.Initialize(GameCore.StInitializerConfigure.Default with { CurrentGameMode = mode, SuperSkillChargeSpeedRatio = superSpeed });
        var player = core.CreatePlayerAt<SinglePlayerRole>(new() { CharacterType = TestTables.Character });
        core.SetupPlayerSkills(player, skills);
        return player;
    }
}
