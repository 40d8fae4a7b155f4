using Kiv.Common;
using Kiv.Simulation.Players;
using Kiv.Simulation.World;
using Xunit;

namespace Kiv.Simulation.Tests.Skills;

/// <summary>What the skill of each character does in a match, as its rivals see it.</summary>
public class CharacterSkillTests
{
    [Fact]
    public void Tiko_runs_faster_for_a_while()
    {
        var match = TestMatch.On("A....B").Equip('A', 1101011);
        var speed = match['A'].Speed;
        match.PressSkill('A').Run(0.1f);
        Assert.True(match['A'].Speed > speed);
        match.Run(2.6f);
        Assert.Equal(speed, match['A'].Speed);
        Assert.Equal(PlayerResultType.kInCooltime, match['A'].CanUseSkill(1101011));
    }

    [Fact]
    public void Twirla_pours_a_lane_through_boxes()
    {
        var match = TestMatch.On("A.+.B..C").Equip('A', 1102011);
        match.Hold('A', EDirectionType.kRight).Run(0.05f).Release('A').PressSkill('A').Run(0.5f);
        Assert.True(match['B'].IsInBalloonState);
        Assert.False(match['C'].IsInBalloonState);
        Assert.False(match.Core.TileAt(TestMatch.Cell(2, 0))!.HasObject);
        Assert.False(match['A'].IsInBalloonState);
    }

    [Fact]
    public void Olo_looks_like_a_box()
    {
        var match = TestMatch.On("A....B").Equip('A', 1103011);
        match.PressSkill('A').Run(0.1f);
        Assert.True(match['A'].HasCamouflageBuff);
        match.Run(6.1f);
        Assert.False(match['A'].HasCamouflageBuff);
    }

    [Fact]
    public void Pebble_frees_a_friend()
    {
        var match = TestMatch.On("A...B", teams: "AB").Equip('A', 1104011);
        match.AddBubble('B', match['B'].TargetCoord, power: 0, fuse: 0.1f);
        match.Run(0.3f);
        Assert.True(match['B'].IsInBalloonState);
        match.PressSkill('A').Run(0.1f);
        Assert.False(match['B'].IsInBalloonState);
    }
}
