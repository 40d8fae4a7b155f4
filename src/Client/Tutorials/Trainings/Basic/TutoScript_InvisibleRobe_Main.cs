/*
 * Teaches fighting while invisible: the player puts on the robe and hunts two visible rivals, then
 * uses fog against the one who is left and now wears a robe too. Lesson runs both hunts through
 * Stalk, which gives the rivals a pastime, repeats the round after a loss and puts the robe back
 * on the player. The revival routine that Lesson keeps running in the background is what lets
 * Stalk start over after the player was popped.
 */
using System.Collections;
using Kiv.Client.Figures;
using Kiv.Simulation.Players;
using R3;
using static Kiv.Client.Match.GamepadComponentType;
using static Kiv.Common.EDirectionType;
using static Kiv.Tables.Characters.ECharacterIds;

namespace Kiv.Client.Tutorials;

[Training(ETutorialType.kTrainingInvisibleRobe)]
internal sealed class TutoScript_InvisibleRobe_Main : BasicTraining
{
    private const int Robe = 2020011;

    private static readonly StCellCoord Middle = (7, 4), Left = (2, 4), Right = (12, 4);

    protected override string Narrator => "Vop";
    protected override string Closing => "TRAINING:MSG_END_VOP";

    protected override LetterBoard Board => new("sea", """
        bb..x..#..x..bb
        b.#.........#.b
        .....#...#.....
        ...............
        ...............
        ...............
        .....#...#.....
        b.#.........#.b
        bb..x..#..x..bb
        """);

    protected override IEnumerator Lesson()
    {
        Trainee(kVop, Middle, Fog, Robe, team: VopsTeam);
        Lasting(Me);
        // With a single small bubble it would be pure luck to hit an invisible player.
        Levels(Me, power: 3, bubbles: 3);
        // The expression 1 - VopsTeam gives the other team as long as teams are numbered 0 and 1.
        Player[] enemies = [Summon(kPemmo, 1 - VopsTeam, Left, Shockwave, Robe), Summon(kPemmo, 1 - VopsTeam, Right, Shockwave, Robe)];
        using var care = Meanwhile(KeepReviving(static () => Middle));
        yield return Countdown();

        yield return Seconds(1);
        foreach (var enemy in enemies)
        {
            // Both face the middle: the rival on (2, 4) looks right and the one on (12, 4) looks
            // left, with the player on (7, 4) between them.
            Turn(enemy, enemy == enemies[0] ? kRight : kLeft);
            Lasting(enemy, Shockwave, milliseconds: 1000);
            yield return Use(enemy, Shockwave);
        }
        yield return Seconds(2);
        yield return Speak("TRAINING:MSG_INVISIBLEROBE_SCRIPT_1");
        yield return PutOnRobe();
        yield return Seconds(1);
        foreach (var enemy in enemies)
        {
            Turn(enemy, kDown);
            Act(enemy, JOVMeshCharacter.EState.kSurprised);
        }
        yield return Seconds(3);
        yield return Stalk(Pop(enemies[0]) | Pop(enemies[1]), Middle, enemies, LookAround);

        // The survivor is whoever was not popped, and the free side is the other rival's first
        // cell. If the first rival is popped, the second one stays and the player restarts on (2,
        // 4).
        var (survivor, freeSide) = IsPopped(enemies[0]) ? (enemies[1], Left) : (enemies[0], Right);
        yield return PutBack(survivor, survivor.TargetCoord);
        yield return Speak("TRAINING:MSG_INVISIBLEROBE_SCRIPT_2");
        Lasting(survivor, Robe);
        yield return InTurn(Seconds(1), Use(survivor, Robe), Seconds(2));
        Turn(Me, kDown);
        yield return Speak("TRAINING:MSG_INVISIBLEROBE_SCRIPT_3");
        yield return Ask("TUTORIAL_1:MISSION_TITLE_31", Cast(Fog));
        yield return Seconds(1);
        // The corners are taken from the cell where the survivor stands now, so they don't drift
        // as he walks. A pivot of (12, 4) gives (11, 5), (11, 3), (13, 3) and (13, 5).
        var pivot = survivor.TargetCoord;
        yield return Stalk(Pop(survivor), freeSide, [survivor], who => Patrol(who, pivot + (-1, 1), pivot + (-1, -1), pivot + (1, -1), pivot + (1, 1)));

        yield return Seconds(1);
        Turn(Me, kDown);
        yield return Speak("TRAINING:MSG_INVISIBLEROBE_SCRIPT_4");
        Me.RemoveAllAbnormalityFromSkill(Robe);
    }

    private IEnumerator PutOnRobe() => InTurn(Ask("TUTORIAL_1:MISSION_TITLE_54", Cast(Robe)), Seconds(0.5f));

    /// <summary>
    /// This never ends by itself. UntilCaught stops it by disposing the background run.
    /// </summary>
    private IEnumerator LookAround(Player enemy) => Forever(() => InTurn(
        Do(() => Act(enemy, JOVMeshCharacter.EState.kStand)), Do(() => Turn(enemy, kLeft)), Seconds(0.5f), Do(() => Turn(enemy, kRight)), Seconds(0.5f)));

    private IEnumerator Stalk(Goal pop, StCellCoord restart, Player[] enemies, Func<Player, IEnumerator> pastime)
    {
        LeaveUp(TrapTask);
        using (Meanwhile(enemies.Select(UntilCaught)))
            yield return Repeat("", win: pop.Unmarked().Opening(kLaunchBubble), lose: Soaked, again: StartOver, winsTie: true);
        yield return GoOn();
        GameCon.HideObjective();

        // Leaving the scope ends the pastime, so a rival stops looking around or walking once he
        // is caught.
        IEnumerator UntilCaught(Player enemy)
        {
            using var busy = Meanwhile(pastime(enemy));
            yield return Caught(enemy);
        }

        IEnumerator GoOn()
        {
            using (Open(kJoyStick, kLaunchBubble))
                yield return Seconds(1);
        }

        // The order matters: the revival in the background has to come first, then the move and a
        // new robe. The trap task comes last, because putting on the robe shows an objective of
        // its own.
        IEnumerator StartOver() => InTurn(GoOn(), Until(() => !IsPopped(Me)), PutBack(Me, restart), PutOnRobe(), Do(() => LeaveUp(TrapTask)));
    }
}
