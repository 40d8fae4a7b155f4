using Kiv.Common;
using Kiv.Simulation.Board;
using Kiv.Simulation.Events;
using Kiv.Simulation.Movement;
using Kiv.Simulation.Players;
using Kiv.Simulation.World;
using Kiv.Tables.Skills;
using Xunit;

namespace Kiv.Simulation.Tests.Players;

/// <summary>A player with a key for each skill can hold several at once. Each skill is used when its own key is released.</summary>
public class HeldSkillTests
{
    private const int Needle = 2002011, Umbrella = 2003011, Dart = 2001011, Magnet = 2010011;

    /// <summary>In the texts, a letter is a press of a key and the same small letter its release. X and Y have the two basic skills.</summary>
    [Theory]
    [InlineData("X Y x y", Umbrella, Dart, "1 1")]
    [InlineData("Y X x y", Umbrella, Dart, "1 1")]
    [InlineData("Y X y x", Umbrella, Dart, "1 1")]
    [InlineData("X Y y x", Magnet, Dart, "1 1")]
    [InlineData("X trapped x", Needle, Dart, "1 0")]
    [InlineData("Y X trapped x y", Needle, Umbrella, "1 0")]
    // The umbrella isn't up when the player is free again, because the press was before the trap.
    [InlineData("X trapped freed x", Umbrella, Dart, "0 0")]
    [InlineData("X other x", Umbrella, Magnet, "0 0")]
    public void Each_key_uses_its_own_skill(string story, int first, int second, string uses)
    {
        var match = TestMatch.On("A....\n.....");
        var player = match['A'];
        player.SetFacingAngleForce(StFacingAngle.Right);
        match.Core.SetupPlayerSkills(player, GameCore.StSkillConfig.CreateTableBased(0, first, second, 0) with { CooltimeSpecified = true });
        foreach (var deed in story.Split(' '))
        {
            Do(match, deed);
            match.Run(0.05f);
        }
        // The dart flies and the magnet pulls for a moment, and until then the other skill may have to wait.
        Assert.Equal(uses, $"{UsesOf(first)} {UsesOf(second)}");

        int UsesOf(int skill) => player.PlayerSkillStatusInfos.GetValueOrDefault(skill)?.UseCount ?? 0;
    }

    /// <summary>A new skill can arrive while the player charges the old one: by an airplane, or with a vehicle. The release then names the new one.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_player_whose_charged_skill_is_replaced_can_walk(bool comesWithVehicle)
    {
        const int Cloudburst = 1004011, Ostrich = 3058;
        var match = TestMatch.On("A......").Equip('A', Cloudburst).PressSkill('A', isReleased: false).Run(0.3f);
        var player = match['A'];
        Assert.True(player.IsCharging(Cloudburst));
        if (comesWithVehicle)
            player.SetVehicle(Vehicle.Create(ItemObject.GetVehicleID(Ostrich), Ostrich, invokedSkillId: 0));
        else
            match.Core.ReplaceSuperSkill(player, 1006011);
        match.Run(0.5f).Hold('A', EDirectionType.kRight).Run(1);
        Assert.Equal((false, true), (player.IsCharging(Cloudburst), player.TargetCoord.X > 1));
    }

    [Fact]
    public void The_marks_of_an_aimed_skill_end_when_another_one_takes_its_button()
    {
        const int WaterBeam = 1006011;
        var match = TestMatch.On("A......").Equip('A', WaterBeam).PressSkill('A', isReleased: false).Run(0.1f);
        Assert.Equal(WaterBeam, match['A'].PressedSkillId);
        match.Core.ReplaceSuperSkill(match['A'], 1001011);
        Assert.Equal(0, match.Run(0.1f)['A'].PressedSkillId);
    }

    private static void Do(TestMatch match, string deed)
    {
        var player = match['A'];
        var button = char.ToUpperInvariant(deed[0]) == 'X' ? EInputType.kNormalSkill01Button : EInputType.kNormalSkill02Button;
        switch (deed)
        {
            case "trapped":
                match.AddBubble('A', player.TargetCoord, power: 0, fuse: 0);
                match.Run(0.1f);
                Assert.True(player.IsInBalloonState);
                break;
            case "freed":
                ((SinglePlayerRole)player.Role!).ChangeToOutBalloonState(null);
                match.Run(3);
                Assert.Equal(PlayerResultType.kSuccess, player.CanUseSkill(Umbrella));
                break;
            case "other":
                match.Core.ChangePlayerSkill(player, EInputType.kNormalSkill01Button, ESkillClassType.kNormalSkill, Magnet);
                break;
            case "X" or "Y":
                match.Core.Events.SendEvent(new UserSkillButtonDownEventData(player.UID, button, player.GetSkillIdFromInputType(button), 0));
                break;
            default:
                match.Core.Events.SendEvent(new UserSkillButtonUpEventData(player.UID, button, player.GetSkillIdFromInputType(button), null));
                break;
        }
    }
}
