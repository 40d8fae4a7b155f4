/*
 * Teaches a skill that the trapped player can use against rivals who come close. Lesson has the
 * bomber trap the player, lets her try the skill alone and then on one neighbour, and ends with
 * HoldOut, where three walkers come one by one. HoldOut repeats Waves until the player gets
 * through without being popped, and LineUp restores the scene before each try. The bomber field
 * has to be filled by Lesson before BomberAttack runs.
 */
using System.Collections;
using Kiv.Client.Figures;
using Kiv.Simulation.Players;
using R3;
using static Kiv.Client.Match.GamepadComponentType;
using static Kiv.Common.EDirectionType;
using static Kiv.Tables.Characters.ECharacterIds;

namespace Kiv.Client.Tutorials;

[Training(ETutorialType.kTrainingKersplash)]
internal sealed class TutoScript_Kersplash_Main : BasicTraining
{
    private const int Kersplash = 2016011, INBALLOON_DURATION = 20000;

    private static readonly StCellCoord Start = (1, 4), Behind = (0, 4);
    /// <summary>
    /// Seconds that each walker waits beside the player, by index. The later ones wait less, and
    /// there has to be one entry per walker.
    /// </summary>
    private static readonly float[] Hesitations = [0.7f, 0.6f, 0.5f];

    private Player _bomber = null!;

    protected override string Closing => Line(14);
    /// <summary>
    /// Gives every entry the same 20000 ms, so the trapped time doesn't depend on which entry
    /// applies.
    /// </summary>
    protected override LessonSetup Setup => new() { Rules = static rules => Array.Fill(rules.BubbleDurationInMs, INBALLOON_DURATION) };

    protected override LetterBoard Board => new("sea", """
        bb..x....b..xbb
        b.#.......#...b
        ....x.......x..
        .......########
        .......X.X.X.X.
        .......########
        ....x.......x..
        b.#.......#...b
        bb..x....b..xbb
        """);

    protected override bool ShowsSigns => false;

    protected override IEnumerator Lesson()
    {
        Trainee(kPemmo, Start, basic1: Kersplash);
        _bomber = Summon(kVop, team: 1, (6, 7), super: Cloudburst);
        var neighbour = Summon(kVop, team: 1, (8, 4), basic1: Spring);
        // The walkers stand on x = 10, 12 and 14 in row 4, which are X cells of the board like the
        // neighbour's x = 8. Their speeds below are 5, 7 and 9.
        Player[] walkers = [.. Enumerable.Range(0, 3).Select(i => Summon(kVop, team: 1, (10 + 2 * i, 4), basic1: Spring))];
        for (var i = 0; i < walkers.Length; i++)
            Levels(walkers[i], speed: 5 + 2 * i);
        // Skips the first player, so the trainee has to be created before the rivals.
        KeepTrapped(Players.Skip(1));
        using var held = HoldBursts();
        yield return Countdown();

        yield return BomberAttack(charge: 1);
        yield return Speak(Line(1), Line(2));
        yield return Ask(Line(3), Cast(Kersplash));
        ReleaseSoon();
        yield return InTurn(Until(() => !IsTrapped(Me)), Seconds(2));
        yield return Speak(Line(4));

        yield return BomberAttack();
        yield return Hop([neighbour, .. walkers]);
        yield return Speak(Line(5));
        // The walk aims at the player's own cell but is cut off on (2, 4), right beside her, when
        // the block is left.
        using (Meanwhile(Walk(neighbour, Start)))
            yield return Until(() => neighbour.TargetCoord == Start + (1, 0));
        yield return Speak(Line(6));
        // The replaced watch ends the task when the neighbour is trapped. Merely using the skill
        // is not enough here.
        yield return Ask(Line(3), Cast(Kersplash) with { Watch = _ => () => IsTrapped(neighbour) });
        ReleaseSoon();
        yield return Ask(Line(7), Pop(neighbour));
        yield return Seconds(2);
        Place(Me, Start);
        yield return Speak(Line(8));

        yield return HoldOut(walkers);
        yield return Force<Player.PlayerOutBalloonState>(Me);
        Act(_bomber, JOVMeshCharacter.EState.kNoItem);
        yield return Ask(Line(10), Pop(walkers).Unmarked());
        yield return Speak(Line(12), Line(13));
    }

    private static string Line(int index) => $"TRAINING:MSG_KERSPLASH_SCRIPT_{index}";

    /// <summary>
    /// The target is a function, so the drop goes to the cell where the player is after the charge,
    /// not where she was when the routine was built.
    /// </summary>
    private IEnumerator BomberAttack(float charge = 0) =>
        InTurn(Use(_bomber, Cloudburst), Seconds(charge), Drop(_bomber, () => Me.TargetCoord), Caught(Me), Seconds(2));

    /// <summary>
    /// Sets the trapped time to 6000 ms and takes 3000 off, so the bubble opens long before the
    /// 20000 ms of the rules are over.
    /// </summary>
    private void ReleaseSoon()
    {
        Me.SetCapturedTime(6000);
        Me.ReduceCapturedTime(3000);
    }

    private IEnumerator Hop(Player[] who) =>
        InTurn(Together([.. who.Select(static one => InTurn(Do(() => Turn(one, kLeft)), Use(one, Spring)))]), Seconds(1));

    private IEnumerator HoldOut(Player[] walkers)
    {
        TutorialController_Game.RoleOf(Me).BallonOutDuration = 9999;
        KeepTrapped(Me);
        yield return BomberAttack();
        Me.UnholdCaptureTimeLeft();
        yield return LineUp();
        // This goal can never be met. It opens the skill key and carries the solution, while the
        // result of a try comes from Waves and the check that the player isn't popped.
        var splash = When(static () => false).Opening(kSkill1)
            .By(new Deed.Await(() => walkers.Any(static one => IsFree(one) && one.Position.X < 3)), new Deed.Press(kSkill1), new Deed.Rest(1));
        yield return Attempt(Line(9), splash, [new Deed.Rest(1)], () => Waves(walkers), () => !IsPopped(Me), again: () => InTurn(Speak(Line(11)), LineUp()));

        IEnumerator LineUp()
        {
            yield return Together([.. walkers.Select((walker, i) => PutBack(walker, (8 + 2 * i, 4), kLeft))]);
            // A new round needs a trapped player, so one who was popped is put back and forced
            // into the bubble again. On the first call she is still trapped and this is skipped.
            if (IsPopped(Me))
                yield return InTurn(PutBack(Me, Start), Force<Player.PlayerInBalloonState>(Me));
            yield return Seconds(1);
        }
    }

    /// <summary>
    /// Sends one rival after the other past the trapped player. A rival who gets trapped is moved on, so that the next one can't free her.
    /// </summary>
    private IEnumerator Waves(Player[] walkers)
    {
        for (var i = 0; i < walkers.Length && !IsPopped(Me); i++)
        {
            var walker = walkers[i];
            // Those who have had their turn are left out: three rivals hop in the first wave, two
            // in the second and one in the last.
            yield return Hop(walkers[i..]);
            // The rival stops for a moment beside the player. Otherwise the player would have too little time to press a key.
            using var walk = Meanwhile(InTurn(
                Walk(walker, Start + (1, 0)), Seconds(Hesitations[i]), GameCon.Move(walker, Behind, cancelInBubbleState: false)));
            // The walk goes on in the background during this wait and the pause after it, and is
            // disposed when the iteration ends.
            yield return Until(() => IsTrapped(walker) || IsPopped(Me));
            yield return Seconds(walker == walkers[^1] ? 3 : 5);
        }
    }
}
