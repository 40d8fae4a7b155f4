/*
 * Checks the effect of buffs by playing short matches and comparing what comes out with text. Two
 * tables hold the cases: one for buffs that show on the drawn board, the other for buffs that only
 * send tasks or events to the view. The theories take their rows from the keys of these tables,
 * and one test compares the keys with the enum. Buffs are given through Give, which sends the
 * event of a skill of A and swaps the skill's own buffs for buff 900000 + type. Play sets up a
 * board case, gives the buff if there is one, runs the script and returns the drawing.
 */
using Kiv.Common;
using Kiv.Simulation.Events;
using Kiv.Simulation.Movement;
using Kiv.Simulation.Skills;
using Kiv.Tables.Skills;
using Xunit;
using static Kiv.Common.EDirectionType;
using static Kiv.Tables.Skills.EBuffType;
using static Kiv.Tables.Skills.ESkillEnemyType;

namespace Kiv.Simulation.Tests.Buffs;

/// <summary>
/// Tests what each type of buff changes on the board. Every case is played without the buff and then with it, from the same script.
/// </summary>
public class BuffTypeTests
{
    /// <summary>
    /// The skill that Give names unless a case passes another. Which buffs it has does not matter,
    /// but it must have some, because Give swaps only a list that is not empty.
    /// </summary>
    private const int AnySkill = 2021011;
    /// <summary>
    /// When B uses this skill, C cannot walk. In the cases with C, C stays in cell 5 if the skill
    /// worked and reaches cell 7 if it did not.
    /// </summary>
    private const int HoldOthers = 990002;
    /// <summary>
    /// B cannot walk while the key of this skill is held down, so B moves only if the charge is
    /// cancelled.
    /// </summary>
    private const int Charged = 990003;
    /// <summary>
    /// The water of this skill traps its user too, so a use by B shows as "bc".
    /// </summary>
    private const int Splash = 990004;
    /// <summary>
    /// The water comes in a later step. A buff given 0.1 s after the key press is still early
    /// enough to stop it.
    /// </summary>
    private const int SplashLater = 990005;

    /// <summary>
    /// The last two drawings of a case are the end without the buff and the end with it, and they
    /// must differ or the case proves nothing. A small letter is a trapped player, o a bubble, ? an
    /// item, and a popped player is missing. For kDisableMove, B walks 3.5 cells in one second and
    /// gets from cell 5 to cell 2, but stays in cell 5 with the buff.
    /// </summary>
    private static readonly Dictionary<EBuffType, Case> OnTheBoard = new()
    {
        // Buffs that change how players walk. The normal speed is three and a half cells a
        // second, the highest is four and the lowest three.
        [kDisableMove] = new("A....B", kOtherTeam, m => m.Hold('B', kLeft), "A.B...", "A....B"),
        [kThroughBubble] = new("A.....", kSelf, m => m.Hold('A', kRight), ".Ao...", "..oA..") { Before = m => m.AddBubble('A', At(2), 0, fuse: 9) },
        [kFixedSpeed] = new("A..........B", kOtherTeam, m => m.Hold('B', kLeft), "A...B.......", "A....B......", Seconds: 2),
        [kReverseController] = new("A....B....", kOtherTeam, m => m.Hold('B', kLeft), "A.B.......", "A.......B."),
        [kForceMovement] = new("A....B....", kOtherTeam, m => m.Hold('B', kRight), "A.......B.", "AB........") { Before = m =>
            m['B'].SetFacingAngleForce(StFacingAngle.Left) },
        [kChangeSpeed] = new("A..........B", kOtherTeam, m => m.Hold('B', kLeft), "A...B.......", "A..B........", Seconds: 2),
        [kChangeSpeedInBalloon] = new("A....B", kOtherTeam, m => m.Hold('B', kLeft), "A....b", "Ab....") { Before = TrapB },
        [kFixSpeedMinOrMax] = new("A..........B", kOtherTeam, m => m.Hold('B', kLeft), "A...B.......", "A..B........", Seconds: 2),
        [kIncreaseSpeedStat] = new("A..........B", kOtherTeam, m => m.Hold('B', kLeft), "A...B.......", "A..B........", Seconds: 2),
        [kTakeVehicle] = new("A...........", kSelf, m => m.Run(1).Hold('A', kRight), ".......A....", "........A...", Seconds: 2),

        // Buffs against water. Water stays for half a second, and traps a player who touches it for five.
        [kShield] = new("A..", kSelf, SplashA, "a..", "A..", Seconds: 0.2f),
        [kInvincible] = new("A..", kSelf, SplashA, "a..", "A..", Seconds: 0.2f),
        [kHeal] = new("A..", kSelf, SplashA, "a..", "A..", Seconds: 0.2f) { Before = m => m['A'].MaxHP = 2 },
        [kPiercingBurst] = new("A.+..B", kAllScope, _ => { }, "A.+..B", "A....b", Seconds: 0.2f),
        [kNormalBurst] = new("A....B", kAllScope, _ => { }, "A....B", "a....b", Seconds: 0.2f),
        [kConfinedInBubble] = new("A....B", kOtherTeam, _ => { }, "A....B", "A....b", Seconds: 0.2f),
        [kEscapeBubble] = new("A....B", kOtherTeam, _ => { }, "A....b", "A....B", Seconds: 0.2f) { Before = TrapB },
        [kReduceBubbledTime] = new("A....B", kOtherTeam, _ => { }, "A....b", "A....B") { Before = TrapB },
        [kTouch] = new("A....B", kOtherTeam, _ => { }, "A....b", "A.....", Seconds: 0.2f) { Before = TrapB },
        [kDisableTouch] = new("A.B..", kSelf, m => m.Hold('A', kRight), "...A.", "..bA.") { Before = TrapB },
        [kGiantization] = new("A..B", kSelf, m => m.Hold('A', kRight), ".AoB", ".a.b") { Before = m => m.AddBubble('A', At(2), 1, fuse: 9) },
        [kMinorGiantization] = new("A..B", kSelf, m => m.Hold('A', kRight), ".AoB", ".a.b") { Before = m => m.AddBubble('A', At(2), 1, fuse: 9) },

        // Buffs that change bubbles.
        [kDisableBubble] = new("A...B", kOtherTeam, m => m.PressBubble('B').Run(0.2f).Hold('B', kLeft), "A.B.o", "A.B..", Seconds: 0.5f),
        [kBurst] = new("A...B", kObject, _ => { }, "A..oB", "A...b", Seconds: 0.2f) { Before = m => m.AddBubble('A', At(3), 1, fuse: 9) },
        [kRemoveBubble] = new("A...B", kObject, _ => { }, "A..oB", "A...B", Seconds: 0.2f) { Before = m => m.AddBubble('A', At(3), 1, fuse: 9) },
        [kKickBubble] = new("A......", kObject, _ => { }, "Ao.....", "A.....o") { Before = m => AddBubbleAhead(m) },
        [kIncreasePowerStat] = new("A..B", kSelf, m => m.PressBubble('A'), "a..B", "a..b", Seconds: 2.7f),
        [kFixPowerMinOrMax] = new("A.....B", kSelf, m => m.PressBubble('A'), "a.....B", "a.....b", Seconds: 2.7f),
        [kIncreaseBubleStat] = new("A......", kSelf, PlaceThree, "o..A...", "oo.A...", Seconds: 0.2f),
        [kFixBubbleMinOrMax] = new("A......", kSelf, PlaceThree, "o..A...", "oooA...", Seconds: 0.2f),
        [kIncreaseRandomStat] = new("A..B", kSelf, m => m.PressBubble('A'), "a..B", "a..b", Seconds: 2.7f),
        [kRandomBuff] = new("A....B", kOtherTeam, m => m.Hold('B', kLeft), "A.B...", "A....B"),

        // Buffs that take levels away. The levels fly off, and lie on the board as items a second later.
        [kSpitoutSpeed] = new("A.......B", kOtherTeam, _ => { }, "A.......B", "A..?....B", Seconds: 1.5f) { Before = m => m['B'].SpeedLevel = 2 },
        [kSpitoutPower] = new("A.......B", kOtherTeam, _ => { }, "A.......B", "A..?....B", Seconds: 1.5f) { Before = m => m['B'].Power = 2 },
        [kSpitoutBubble] = new("A.......B", kOtherTeam, _ => { }, "A.......B", "A..?....B", Seconds: 1.5f) { Before = m => m['B'].BubbleLevel = 2 },
        [kSpitoutRandom] = new("A.......B", kOtherTeam, _ => { }, "A.......B", "A..?....B", Seconds: 1.5f) { Before = m => m['B'].BubbleLevel = 2 },
        [kDisableGetItem] = new("A..B", kSelf, m => m.Hold('A', kRight).Run(0.35f).Hold('A', kLeft), "A..B", "A?.B") { Before = m =>
            m.Core.InjectItem(3010, At(1)) },

        // Buffs that change skills. B's skill makes water around B, which traps C.
        [kDisableUseSkill] = new("A...BC", kOtherTeam, PressB, "A...bc", "A...BC", Seconds: 0.2f) { Before = EquipB },
        [kDisableUseGameItem] = new("A...BC..", kOtherTeam, m => m.PressSkill('B').Run(0.1f).Hold('C', kRight), "A...BC..", "A...B..C") { Before = m =>
            m.Equip('B', HoldOthers) },
        [kPolymorph] = new("A...BC", kClosestOtherTeamOne, PressB, "A...BC", "A...Bc", Seconds: 0.2f),
        [kRainCloud] = new("A...BC", kClosestOtherTeamOne, PressB, "A...BC", "A...Bc", Seconds: 0.2f),
        [kEndPolymorph] = new("A...B..", kOtherTeam, m => m.Hold('B', kRight), "A...o.B", "A.....B")
        {
            Before = m => { Give(m, kPolymorph, kOtherTeam); m.AddBubble('B', At(4), 0, fuse: 9); },
        },
        [kCastSkillOnTouch] = new("A..BC", kSelf, m => m.Hold('A', kRight), "...AC", "...ac", Seconds: 0.9f),
        [kDecreaseSuperSkillCooltime] =
            new("A...BC", kOtherTeam, PressB, "A...BC", "A...bc", Seconds: 0.2f) { Before = m => m.Equip('B', Splash, leadTime: 10) },
        [kIncreaseSuperSkillCooltime] = new("A...BC", kOtherTeam, PressB, "A...bc", "A...BC", Seconds: 0.2f) { Before = EquipB },
        [kDecreaseNormalSkillCooltime] = new("A...BC..", kOtherTeam, m => m.PressSkill('B').Run(0.1f).Hold('C', kRight), "A...B..C", "A...BC..")
        {
            Before = m => m.Equip('B', HoldOthers, leadTime: 10),
        },
        [kIncreaseNormalSkillCooltime] = new("A...BC..", kOtherTeam, m => m.PressSkill('B').Run(0.1f).Hold('C', kRight), "A...BC..", "A...B..C")
        {
            Before = m => m.Equip('B', HoldOthers),
        },
        [kCancelAllNextSkill] = new("A...BC", kOtherTeam, _ => { }, "A...bc", "A...BC") { Before = m => m.Equip('B', SplashLater).PressSkill('B').Run(0.1f) },
        [kEndRainCloud] = new("A...BC", kOtherTeam, _ => { }, "A...bc", "A...BC") { Before = m => m.Equip('B', SplashLater).PressSkill('B').Run(0.1f) },
        [kCancelAllChargeSkill] = new("A...B..", kOtherTeam, m => m.Hold('B', kRight), "A...B..", "A.....B")
        {
            Before = m => m.Equip('B', Charged).PressSkill('B', isReleased: false).Run(0.1f),
        },

        // Buffs that change other buffs.
        [kPurify] = new("A...B..", kOtherTeam, m => m.Hold('B', kRight), "A...B..", "A.....B") { Before = m => Give(m, kDisableMove, kOtherTeam, HoldOthers) },
        [kRemoveAllBuff] = new("A...B..", kOtherTeam, m => m.Hold('B', kRight), "A...B..", "A.....B") { Before = m => Give(m, kDisableMove, kOtherTeam) },
        [kDisableCoreAbillity] = new("A...B....", kOtherTeam, m => m.Hold('B', kRight), "A......b.", "A...b....")
        {
            Before = m => { m['B'].AddCoreData(new(1, 1, ECoreAbilityType.kInBalloonMoveSpeedRatio, 6)); TrapB(m); },
        },
        [kDisableUseSkillNoPurify] = new("A...BC", kOtherTeam, PressB, "A...bc", "A...BC", Seconds: 0.2f) { Before = EquipB },
    };

    /// <summary>
    /// Buffs that only change the picture. The text lists the tasks for the view when the buff begins and when it ends. Particles and icons
    /// are left out, since every buff may have them.
    /// </summary>
    private static readonly Dictionary<EBuffType, string> OnTheScreen = new()
    {
        [kForEffect] = "Sound then EndOfSound",
        [kNothing] = "",
        [kStun] = "",
        [kSilence] = "",
        [kExhaust] = "",
        [kFartSlow] = "",
        [kSuperman] = "",
        [kGinseng] = "",
        [kUltraBubble] = "",
        [kRedDevil] = "",
        [kTransformZombie] = "",
        [kCancelBuffFromGiants] = "",
        [kGhostCape] = "",
        [kAttachParticleToCell] = "ActivateParticle ActivateParticle ActivateParticle",
        [kAirborne] = "Airborne",
        [kFog] = "SmokeShow then SmokeHide",
        [kZombieFog] = "ZombieFogShow then ZombieFogHide",
        [kZombieTargetNavigationVisible] = "Navigation then Navigation",
        [kHide] = "ChangeVisible then ChangeVisible",
        [kInfection] = "SetEmphasizeColor then UnsetEmphasizeColor",
        [kCamouflageToBlock] = "Camouflage then Camouflage",
        [kRandomizeCamouflageToBlock] = "Camouflage then Camouflage",
        // This buff ends an earlier camouflage. That one sends the second task.
        [kEndCamouflageToBlock] = "Camouflage",
        [kPlayerHeadUpDisplayVisibilityPolicy] = "SetHeadUpDisplayVisibility then SetHeadUpDisplayVisibility",
        [kPlayerEffectVisibilityPolicy] = "SetBuffEffectVisibility then SetBuffEffectVisibility",
    };

    /// <summary>
    /// Only the type goes to xUnit, and the test looks up its case again. A Case holds delegates,
    /// which xUnit cannot serialize to list each row as a test of its own.
    /// </summary>
    public static TheoryData<EBuffType> BoardTypes => [.. OnTheBoard.Keys];

    public static TheoryData<EBuffType> ScreenTypes => [.. OnTheScreen.Keys];

    /// <summary>
    /// A new type of buff fails here until it gets a case. A type that is in both tables fails too,
    /// because Concat keeps both copies while the left side has each type once.
    /// </summary>
    [Fact]
    public void Every_type_of_buff_has_its_case() => Assert.Equal(
        Enum.GetValues<EBuffType>().Except([EBuffType.kNone, EBuffType.kMax]).Order(), OnTheBoard.Keys.Concat(OnTheScreen.Keys).Order());

    [Theory]
    [MemberData(nameof(BoardTypes))]
    public void A_buff_changes_what_happens_on_the_board(EBuffType type)
    {
        var played = OnTheBoard[type];
        // Comparing both drawings as one pair shows them together when the test fails, so one can
        // see whether the buff or the script alone went wrong.
        Assert.Equal((played.Without, played.With), (Play(played, null), Play(played, type)));
    }

    [Theory]
    [MemberData(nameof(ScreenTypes))]
    public void A_buff_changes_what_is_shown(EBuffType type)
    {
        var match = TestMatch.On("A..B");
        // The camouflage must be there before there is something to end. It is given before the
        // callbacks are registered, so its own first task is not in the list, and it lasts 60 s,
        // so it cannot run out by itself.
        if (type == kEndCamouflageToBlock)
            Give(match, kCamouflageToBlock, kOtherTeam);
        List<string> shown = [];
        // The texts in the table are the class names of the tasks without "PlayerView" and "Task".
        // Renaming such a class changes the expected text.
        match.Core.OnPushViewTask += task => shown.Add(task.GetType().Name.Replace("PlayerView", "").Replace("Task", ""));
        // These effects arrive as events and not as view tasks, so they get words of their own in
        // the same list, in order of arrival.
        match.Core.Events.RegisterEventCallback<PlayerAirborneEventData>(_ => shown.Add("Airborne"));
        match.Core.Events.RegisterEventCallback<TargetNavigationChangedEventData>(_ => shown.Add("Navigation"));
        match.Core.Events.RegisterEventCallback<PlayGameSoundEventData>(_ => shown.Add("Sound"));
        match.Core.Events.RegisterEventCallback<StopGameSoundEventData>(_ => shown.Add("EndOfSound"));

        // Give runs the match for 0.05 s, so the tasks of the beginning are already in the list
        // when it returns.
        Give(match, type, type == kAttachParticleToCell ? kAllScope : kOtherTeam, seconds: 0.5f);
        HashSet<int> buffs = [];
        // This must be asked now, while the buff still lasts. Only the set of buff ids is used
        // afterwards.
        match['B'].TryGetAbnormalityViewData([], buffs);
        // The word parts what came at the beginning from what comes at the end.
        shown.Add("then");
        // Together with the 0.05 s in Give this makes 0.65 s, which is longer than the 0.5 s of
        // the buff.
        match.Run(0.6f);

        // Each buff on a player must show its particle and its icon, and only the buff on cells
        // must not. Remove also takes the particle out of the list, so this has to come before the
        // comparison below. It takes out just one, so a second particle would make that comparison
        // fail.
        Assert.Equal(type != kAttachParticleToCell, shown.Remove("ActivateParticleToPlayer") && buffs.Contains(900000 + (int)type));
        // A buff that sends nothing at its end leaves "then" in the last place. For kAirborne the
        // list is "Airborne", "then" and becomes "Airborne"; for kForEffect "then" stays in the
        // middle.
        if (shown[^1] == "then")
            shown.RemoveAt(shown.Count - 1);
        Assert.Equal(OnTheScreen[type], string.Join(' ', shown));
        // The buff must be gone from the player as well, not only from the picture.
        Assert.False(match['B'].HasAbnormalityType(type));
    }

    [Theory]
    [InlineData(kSelf, false)]
    [InlineData(kSelfNoCheckInvincble, true)]
    public void Invincible_players_are_reached_only_by_own_skills_that_say_so(ESkillEnemyType to, bool isReached)
    {
        var match = TestMatch.On("A..B");
        // This lasts 60 s, so A is still invincible when the second buff comes.
        Give(match, kInvincible, kSelf);
        Give(match, kChangeSpeed, to);
        Assert.Equal(isReached, match['A'].HasAbnormalityType(kChangeSpeed));
    }

    [Fact]
    public void An_invincible_player_can_still_use_a_skill_of_several_steps()
    {
        var match = TestMatch.On("A.B").Equip('A', SplashLater);
        Give(match, kInvincible, kSelf);
        // B is trapped only if the later steps of the skill still run. A keeps the capital letter,
        // so A is free.
        Assert.Equal("A.b", match.PressSkill('A').Run(0.8f).ToString().Trim());
    }

    /// <summary>
    /// Plays one case and returns its drawing in one line. Without a type, the buff is left out and
    /// the rest stays the same.
    /// </summary>
    private static string Play(Case played, EBuffType? type)
    {
        // Some cases depend on chance, such as kRandomBuff and the levels that fly off. The fixed
        // seed makes them end the same way each time, so another seed may need other drawings.
        var match = TestMatch.On(played.Board, seed: 3);
        // The setup comes before the buff, since some buffs need something to act on:
        // kEscapeBubble needs a trapped B, and kBurst needs a bubble.
        played.Before?.Invoke(match);
        // Give takes 0.05 s, so the match with the buff runs that much longer than the one
        // without. The drawings must not depend on so small a difference.
        if (type != null)
            Give(match, (EBuffType)type, played.To);
        // Keys that the script holds stay down during the run that follows.
        played.Script(match);
        return match.Run(played.Seconds).ToString().Replace("\n", " ").Trim();
    }

    /// <summary>
    /// Gives a buff as if a skill of A had just taken effect, so A needs no such skill and presses
    /// no key. The parameter "to" picks who gets it.
    /// </summary>
    private static void Give(TestMatch match, EBuffType type, ESkillEnemyType to, int skillId = AnySkill, float seconds = 60)
    {
        // The hook swaps the buffs of the skill for the wanted one, with the time in milliseconds:
        // 0.5 s becomes 500. Empty lists pass unchanged.
        match['A'].CustomizeBuffParameters = (_, _, buffs) =>
            buffs.BuffIds.Count == 0 ? buffs : new(to, [900000 + (int)type], (int)(seconds * 1000), 0);
        // From A's cell this reaches the far end of the longest board, which has 12 cells. So
        // distance does not decide who gets the buff.
        var area = SkillScopes.Calculate(match.Core, match['A'].TargetCoord, new(EScopeType.kFourWay, 20), EDirectionType.kNone);
        match.Core.Events.SendEvent(new EffectOfSkillEventData(match['A'].UID, skillId, 1, match['A'].TargetCoord, area));
        // The match handles the event during this run, so the hook must stay set until it is over.
        match.Run(0.05f);
        // Otherwise skills that A uses later in the match would give this buff too.
        match['A'].CustomizeBuffParameters = null;
    }

    private static StCellCoord At(int x) => new(x, 0);

    /// <summary>
    /// Leaves B trapped and the board dry. The run is longer than the half second that water stays,
    /// so a B who gets out is not trapped again by the same water. More than four of the five
    /// seconds in the trap are still left.
    /// </summary>
    private static void TrapB(TestMatch match)
    {
        match.AddBubble('A', match['B'].TargetCoord, power: 0, fuse: 0);
        match.Run(0.7f);
    }

    /// <summary>
    /// Unlike TrapB, this does not run the match. It serves as a script, so the water comes when
    /// the buff is already there.
    /// </summary>
    private static void SplashA(TestMatch match) => match.AddBubble('A', match['A'].TargetCoord, power: 0, fuse: 0);

    private static void AddBubbleAhead(TestMatch match)
    {
        // The kicked bubble must fly to the right, where the board has room, so A has to face it
        // first.
        match['A'].SetFacingAngleForce(StFacingAngle.Right);
        match.AddBubble('A', At(1), power: 0, fuse: 9);
    }

    /// <summary>
    /// Tries to place a bubble in each of the cells 0, 1 and 2. A walks about one cell in each 0.3
    /// s and ends in cell 3. The number of bubbles left behind shows how many A may have at once:
    /// one without a buff.
    /// </summary>
    private static void PlaceThree(TestMatch match)
    {
        for (var i = 0; i < 3; i++)
            match.PressBubble('A').Run(0.1f).Hold('A', kRight).Run(0.3f).Release('A').Run(0.05f);
    }

    /// <summary>
    /// The skill is ready at once, unlike in the cases that pass a leadTime of 10, where it has to
    /// wait.
    /// </summary>
    private static void EquipB(TestMatch match) => match.Equip('B', Splash);

    /// <summary>
    /// In the cases of kPolymorph and kRainCloud B has no skill equipped, so the key does nothing
    /// unless the buff brings one.
    /// </summary>
    private static void PressB(TestMatch match) => match.PressSkill('B');

    /// <param name="To">The players to whom A gives the buff.</param>
    /// <param name="Script">What happens after that.</param>
    private sealed record Case(string Board, ESkillEnemyType To, Action<TestMatch> Script, string Without, string With, float Seconds = 1)
    {
        /// <summary>
        /// Prepares the match in both plays, before the buff is given. Null means that the board is
        /// enough.
        /// </summary>
        public Action<TestMatch>? Before { get; init; }
    }
}
