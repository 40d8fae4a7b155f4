/*
 * Runs the remote bomb training. Lesson teaches the cast, the way to Lookout and the second use of
 * the skill, then asks for the popping of four rivals inside Repeat. During a round RunCircuit
 * drives one rival along its corners and hands each stretch to Leg, which jumps over a rock in the
 * way. Between rounds ResetCharacters puts the players back, and the circuits begin anew.
 */
using System.Collections;
using Kiv.Simulation.Events;
using Kiv.Simulation.Players;
using R3;
using static Kiv.Client.Match.GamepadComponentType;
using static Kiv.Client.Tutorials.Deed;
using static Kiv.Common.EDirectionType;
using static Kiv.Tables.Characters.ECharacterIds;

namespace Kiv.Client.Tutorials;

[Training(ETutorialType.kTrainingRemoteBomb)]
internal sealed class TutoScript_RemoteBomb_Main : SuperSkillTraining
{
    private const int RemoteBomb = 1027011, Spring = 2004011;

    private static readonly StCellCoord Lookout = (12, 6);
    /// <summary>
    /// Entry i is the start of rival i, who then walks Circuits[i]. Both lists are joined to the
    /// rivals with Zip, which drops surplus entries without an error, so the lengths must stay
    /// equal.
    /// </summary>
    private static readonly StCellCoord[] Starts = [(13, 7), (13, 5), (10, 8), (10, 4)];

    /// <summary>
    /// Neighbouring corners share a column or a row, and so do a start and its first corner, such
    /// as (13, 7) and (2, 7). New corners must keep this, because Leg looks for rocks only to the
    /// left or right.
    /// </summary>
    private static readonly StCellCoord[][] Circuits =
    [
        [(2, 7), (2, 5), (14, 5), (14, 7)], [(14, 5), (14, 7), (2, 7), (2, 5)], [(2, 8), (2, 4), (14, 4), (14, 8)], [(14, 4), (14, 8), (2, 8), (2, 4)],
    ];

    protected override LetterBoard Board => new("beach", """
        #b.......#.....
        b........#.....
        ...............
        x......#.......
        .......#.......
        x.............x
        ..#.x.#.#.x.#..
        b.............b
        #bb.x.x.x.x.bb#
        """);

    protected override string Lines => "REMOTE_BOMB";
    protected override string Closing => "TRAINING:MSG_OSTRICH_SCRIPT_11";
    protected override bool ShowsSigns => false;

    protected override IEnumerator Lesson()
    {
        Trainee(kPemmo, (4, 6), RemoteBomb);
        Player[] rivals = [.. Starts.Select((cell, i) => Summon(i < 2 ? kVop : kVaziv, team: 1, cell, basic1: Spring))];
        Levels(Me, speed: 8, power: 6, bubbles: 5);
        foreach (var (i, rival) in rivals.Index())
            Levels(rival, speed: i < 2 ? 7 : 8, power: 5, bubbles: 5);
        yield return Countdown();

        yield return Say(1, 2);
        yield return Ask("TRAINING:MSG_REMOTE_BOMB_COMMON_1", Cast(RemoteBomb));
        yield return Ask("TRAINING:MSG_REMOTE_BOMB_COMMON_2", Reach(Lookout));
        yield return Ask("TRAINING:MSG_REMOTE_BOMB_COMMON_3", Cast(RemoteBomb, ESkillStateType.kSuccessRemote));
        yield return InTurn(Seconds(1), Say(3));

        using var task = Objective("TRAINING:MSG_REMOTE_BOMB_COMMON_4");
        // Every circuit passes (2, 6) on its way down column 2. The first press is made next to it
        // at (3, 6), the second from (6, 6) once a free rival heads for that cell.
        Deed[] ambush =
        [
            new Go((3, 6)), new Press(kSuperSkill), new Go((6, 6)), new Await(() => rivals.Any(static rival => IsFree(rival) && rival.TargetCoord == (2, 6))),
            new Press(kSuperSkill), new Rest(0.7f), .. rivals.Select(static rival => new Touch(rival)),
        ];
        yield return Repeat("", win: Pop(rivals).Unmarked().Opening(kSuperSkill).By(ambush),
            lose: Later(MeTrapped(), 2).By(new Press(kSuperSkill), new Rest(0.5f)),
            meanwhile: () => [.. rivals.Zip(Circuits, RunCircuit)], again: () => ResetCharacters(rivals), winsTie: true);
        yield return Seconds(2);
    }

    private IEnumerator RunCircuit(Player rival, StCellCoord[] corners)
    {
        yield return Seconds(1);
        for (var i = 0; !IsPopped(rival); i = (i + 1) % corners.Length)
        {
            // A rival who was trapped on the way must still reach the corner.
            while (!IsPopped(rival) && rival.Position != corners[i].Center)
            {
                var way = corners[i].X > rival.TargetCoord.X ? kRight : kLeft;
                yield return InTurn(Until(() => !IsTrapped(rival)), Leg(rival, corners[i], way));
                yield return null;
            }
        }
    }

    /// <summary>Lets the rival walk to a rock and jump over it.</summary>
    private IEnumerator Leg(Player rival, StCellCoord corner, EDirectionType way)
    {
        // The walk must end before the turn and the jump, so it lives only inside this scope.
        using (Meanwhile(Walk(rival, corner)))
            yield return Until(() => !IsFree(rival) || rival.Position == corner.Center || IsAtRock());
        if (!IsFree(rival) || !IsAtRock())
            yield break;
        Turn(rival, way);
        yield return Use(rival, Spring);

        // Along a column the first test fails at once. On the way from (13, 7) to (2, 7) the
        // result turns true at (10, 7), since the board has a # at (9, 7).
        bool IsAtRock() => rival.TargetCoord.X != corner.X && GameCon.GetTileObject(rival.TargetCoord.Offset(way)) != null;
    }

    private IEnumerator ResetCharacters(Player[] rivals)
    {
        Restore(Players);
        foreach (var (rival, start) in rivals.Zip(Starts))
            Place(rival, start, kDown);
        Place(Me, Lookout, kDown);
        yield return Seconds(1);
    }
}
