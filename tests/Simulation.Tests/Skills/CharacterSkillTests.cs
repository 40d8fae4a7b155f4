/*
 * Plays short scenes on boards drawn as text and compares the drawing at the end with the expected
 * one. In the table of cases each scene runs once without a skill and once with the character's
 * own, so the difference between the two drawings is what the skill does. The other tests look at
 * moments that a drawing can't show, such as buffs that end early or a caster who leaves.
 */
using Kiv.Simulation.Movement;
using Kiv.Simulation.World;
using Kiv.Tables.Characters;
using Xunit;
using static Kiv.Common.EDirectionType;

namespace Kiv.Simulation.Tests.Skills;

/// <summary>
/// Tests what each character's skill changes on the board. Every case is played twice: first A
/// just stands there, and then A uses the skill.
/// </summary>
public class CharacterSkillTests
{
    /// <summary>
    /// In the drawings a capital letter is a free player, a small one a trapped player and o a
    /// bubble. For tiko, A holds right for two seconds and gets to column 7 without the skill, but
    /// to column 8 with it.
    /// </summary>
    private static readonly Dictionary<string, Case> Cases = new()
    {
        ["tiko"] = new("A...........", m => m.Hold('A', kRight), ".......A....", "........A...", Seconds: 2),
        ["twirla"] = new("A.+.B..C", _ => { }, "A.+.B..C", "A...b..C"),
        ["pebble"] = new("A...B", _ => { }, "A...b", "A...B") { Before = m => Splash(m, 'B') },
        ["scoop"] = new("A..B", _ => { }, "Ao.B", "A..B") { Before = m => m.AddBubble('B', new(1, 0), 0, fuse: 9) },
        ["fenn"] = new("A.B....", m => m.Hold('B', kRight), "A...B..", "A......", Seconds: 0.5f),
        ["marlo"] = new("A..B", m => Splash(m, 'A'), "a..B", "A..B", Seconds: 0.1f),
        ["hush"] = new("A......", m => m.Hold('A', kRight), "..a....", "...A...") { Before = m => m.AddBubble('A', new(2, 0), 0, fuse: 0.3f) },
        ["conga"] = new("A......", _ => { }, "A.o....", "A.....o") { Before = m => m.AddBubble('A', new(2, 0), 0, fuse: 9) },
        ["skiff"] = new("A++.", _ => { }, "A++.", ".++A"),
        ["dot"] = new("AB..........", m => m.Hold('B', kRight), "A........B..", "A.......B...", Seconds: 2) { Before = m => m['B'].SpeedLevel = 2 },
        ["globo"] = new("A..B", m => m.Hold('A', kRight), ".AoB", "...A") { Before = m => m.AddBubble('A', new(2, 0), 1, fuse: 9) },
    };

    public static TheoryData<string> Names => [.. Cases.Keys];

    [Theory]
    [MemberData(nameof(Names))]
    public void A_character_has_a_skill_of_its_own(string name)
    {
        var played = Cases[name];
        // Skill 0 gives the run without a skill. Both results are compared as one pair, so a case
        // also fails if its scene changes without the skill, when the comparison would prove
        // nothing.
        Assert.Equal((played.Without, played.With), (Play(played, 0), Play(played, FindSkill(name))));
    }

    [Fact]
    public void Olo_looks_like_a_box_until_the_time_is_over()
    {
        var match = TestMatch.On("A....B");
        match.Equip('A', FindSkill("olo")).PressSkill('A').Run(0.1f);
        Assert.True(match['A'].HasCamouflageBuff);
        // The skill was pressed 0.1 seconds earlier, so the disguise may last 6.2 seconds at most.
        // The cooldown checked below goes on after it.
        match.Run(6.1f);
        Assert.False(match['A'].HasCamouflageBuff);
        Assert.Equal(PlayerResultType.kInCooltime, match['A'].CanUseSkill(match['A'].SuperSkillId));
    }

    [Fact]
    public void A_trap_shows_who_the_box_was()
    {
        var match = TestMatch.On("A....B");
        match.Equip('A', FindSkill("olo")).PressSkill('A').Run(0.1f);
        // A bubble without a fuse, in A's own cell, traps A at once, long before the disguise
        // would run out by itself.
        match.AddBubble('A', match['A'].TargetCoord, power: 0, fuse: 0);
        Assert.Equal("a....B", match.Run(0.2f).ToString().Trim());
        Assert.False(match['A'].HasCamouflageBuff);
    }

    /// <summary>Otherwise rivals would have to find and pop somebody whom they can't see.</summary>
    [Fact]
    public void A_trap_shows_who_wore_a_ghost_cape()
    {
        const int GhostCapeItem = 3017;
        var match = TestMatch.On("A....B");
        // The item is laid under A, who picks it up during the next ticks.
        match.Core.InjectItem(GhostCapeItem, match['A'].TargetCoord);
        match.Run(0.2f);
        // Makes sure that the cape has worked, or the check after the splash would pass for
        // nothing.
        Assert.True(match['A'].IsUnseen);
        Splash(match, 'A');
        Assert.True(match['A'] is { IsInBalloonState: true, IsUnseen: false });
    }

    [Fact]
    public void A_match_goes_on_when_a_player_leaves_while_casting()
    {
        var match = TestMatch.On("A....B");
        // No tick passes between the cast and the removal, so the next update has to deal with a
        // cast whose caster is gone.
        match.Equip('A', FindSkill("hush"))['A'].TryCastSkill(match['A'].SuperSkillId);
        match.Core.RemovePlayer(match['A']);
        match.Run(0.2f);
        Assert.Same(match['B'], Assert.Single(match.Core.Players));
    }

    /// <summary>
    /// The order matters: Before sets the scene, then the skill is pressed and gets 0.1 seconds,
    /// then the script acts, and then the rest of the time runs. Both runs of a case take the same
    /// steps and differ only in the skill.
    /// </summary>
    private static string Play(Case played, int skillId)
    {
        // Puts A and B on one team for the board "A...B", which pebble uses to free a trapped
        // friend. A new case with the same drawing would get friends, too.
        var match = TestMatch.On(played.Board, teams: played.Board == "A...B" ? "AB" : "");
        match['A'].SetFacingAngleForce(StFacingAngle.Right);
        played.Before?.Invoke(match);
        match.Equip('A', skillId).PressSkill('A').Run(0.1f);
        played.Script(match);
        return match.Run(played.Seconds).ToString().Trim();
    }

    /// <summary>
    /// Takes the first row whose name ends with the given one, in upper or lower case. First throws
    /// if there is none.
    /// </summary>
    private static int FindSkill(string name) =>
        CharacterTable.Get()!.Rows.First(row => row.Name.EndsWith(name, StringComparison.OrdinalIgnoreCase)).OwnSuperSkillId;

    /// <summary>
    /// Traps a player by a bubble of their own that bursts in their cell, and runs the match for
    /// 0.1 seconds, which add to the length of the scene.
    /// </summary>
    private static void Splash(TestMatch match, char player)
    {
        match.AddBubble(player, match[player].TargetCoord, power: 0, fuse: 0);
        match.Run(0.1f);
    }

    /// <summary>
    /// Without and With are the drawings expected at the end. Seconds counts from the end of the
    /// script, after the 0.1 seconds that follow the press.
    /// </summary>
    private sealed record Case(string Board, Action<TestMatch> Script, string Without, string With, float Seconds = 1)
    {
        /// <summary>
        /// Runs before A gets the skill, for things that must be there when it is pressed, like
        /// bubbles or a trapped friend.
        /// </summary>
        public Action<TestMatch>? Before { get; init; }
    }
}
