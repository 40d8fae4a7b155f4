/*
 * Teaches the banana peel in two halves. First the player lays a peel on which an enemy slips into
 * a clam trap, and then the player has to slide on a peel through the beams of four gunners.
 * Lesson stages the first half and shows the beams and the joker's peel once; Cross then runs the
 * second half as a repeatable attempt. In Cross, the local variables hasSlid and lastShot link the
 * losing condition, the peel's renewal and the timing of the listed deeds.
 */
using System.Collections;
using Kiv.Simulation.Players;
using Kiv.Tables.Skills;
using R3;
using static Kiv.Client.Match.GamepadComponentType;
using static Kiv.Common.EDirectionType;
using static Kiv.Tables.Characters.ECharacterIds;

namespace Kiv.Client.Tutorials;

[Training(ETutorialType.kTrainingBananaTrap)]
internal sealed class TutoScript_BananaTrap_Main : BasicTraining
{
    private const int Banana = 2014011;

    /// <summary>In seconds. After each round of water beams, the player needs this time to see the gap and walk through.</summary>
    private const float PauseSeconds = 1;

    /// <summary>
    /// All three cells lie in row 4. From Start, one step to the left leads onto Peel, and the
    /// slide has to end on Finish.
    /// </summary>
    private static readonly StCellCoord Start = (12, 4), Peel = (11, 4), Finish = (0, 4);

    protected override string Closing => "TRAINING:MSG_BANANATRAP_SCRIPT_4";

    protected override LetterBoard Board => new("forest", """
        bb.#....#..x.bb
        b..#....#.....b
        .x.#....##.#.x.
        ...............
        ...............
        ...............
        .x.#....##.#.x.
        b..#....#.....b
        bb.#....#..x.bb
        """);

    protected override bool ShowsSigns => false;

    protected override IEnumerator Lesson()
    {
        Trainee(kPemmo, (2, 4), basic1: Banana);
        var vop = Summon(kVop, team: 1, (0, 4));
        // The gunners stand in columns 7, 6, 5 and 4 and face down, so their beams cross the row
        // along which the player will slide.
        Player[] gunners = [.. Enumerable.Range(0, 4).Select(i => Summon(kVop, team: 1, (7 - i, 8), super: WaterBeam, facing: kDown, hidden: true))];
        var joker = Summon(kVaziv, team: 6, (14, 4), basic1: Banana, hidden: true);
        KeepTrapped(vop);
        Levels(vop, speed: 7);
        Levels(joker, speed: 7);
        GameCon.CreateItemMadeBySkill(Me, Start, ClamTrap);
        yield return Countdown();

        yield return Speak("TRAINING:MSG_BANANATRAP_SCRIPT_1");
        yield return Ask("TRAINING:MSG_BANANATRAP_COMMON_1", Reach((6, 4), orTrapped: false));
        // Traps disappear after a while, and the player may take any time to walk, so the clam
        // trap is renewed if it is gone.
        if (GameCon.GetSkillObject(Start) == null)
            GameCon.CreateItemMadeBySkill(Me, Start, ClamTrap);
        yield return Ask("TRAINING:MSG_BANANATRAP_COMMON_2", Cast(Banana));
        yield return Walk(Me, (7, 4));
        // The walk only has to bring the enemy onto the peel. It is disposed as soon as the enemy
        // is being moved by force, so that it doesn't compete with the slide.
        using (Meanwhile(Walk(vop, Me.TargetCoord)))
            yield return Until(() => vop.IsForceMovement);
        yield return Caught(vop);
        vop.StopMoving();
        var caughtAt = vop.TargetCoord;
        using (Objective("TRAINING:MSG_BANANATRAP_COMMON_3"))
            yield return InTurn(Ask(null, Pop(vop)), Walk(Me, caughtAt));

        foreach (var latecomer in gunners.Append(joker))
            GameCon.SetPlayerVisible(latecomer, true);
        yield return Walk(joker, Peel);
        yield return Use(joker, Banana);
        yield return Walk(joker, (14, 4));
        yield return Together([.. gunners.Select(static gunner => Use(gunner, WaterBeam))]);
        yield return Speak("TRAINING:MSG_BANANATRAP_SCRIPT_2");
        yield return Cross(gunners, joker);
        yield return Speak("TRAINING:MSG_BANANATRAP_SCRIPT_3");
    }

    private IEnumerator Cross(Player[] gunners, Player joker)
    {
        // hasSlid remembers that a slide has begun in this attempt. lastShot is the index of the
        // gunner who fired last, or -1 before the first shot. Both are reset before a new attempt:
        // a hasSlid left true would lose it at once, because the player stands still away from
        // Finish.
        var (hasSlid, lastShot) = (false, -1);
        yield return PutBack(Me, Start, kLeft);
        LeaveUp("TRAINING:MSG_BANANATRAP_COMMON_1");
        using var arrow = GameCon.SummonArrow(Finish);
        // Losing means being trapped or ending a slide short of Finish: stopping at (3, 4) loses,
        // but merely standing at Start doesn't, because hasSlid is still false. The deeds wait for
        // shot 2 and then shot 3, which catches the change to the last shot. Waiting for 3 alone
        // could succeed late in the pause, when too little of it is left.
        yield return Repeat("", win: When(() => Me.TargetCoord == Finish).Opening(kJoyStick)
                .By(new Deed.Go(Start), new Deed.Await(() => lastShot == 2), new Deed.Await(() => lastShot == 3), new Deed.Lean(kLeft, 0.5f), new Deed.Rest(3)),
            lose: When(() => IsTrapped(Me) || (hasSlid |= Me.IsForceMovement) && !Me.IsForceMovement && Me.TargetCoord != Finish)
                .By(new Deed.Go((12, 5)), new Deed.Go((11, 5)), new Deed.Lean(kDown, 0.5f), new Deed.Rest(3)),
            meanwhile: () => [Forever(() => InTurn([.. gunners.Select((gunner, i) => InTurn(Use(gunner, WaterBeam), Do(() => lastShot = i),
                Seconds(0.8f))), Seconds(PauseSeconds)])), Forever(LayPeel)],
            again: () => InTurn(Seconds(1), Do(() => Me.RemoveAllAbnormalitesHasBuffType(EBuffType.kForceMovement)), PutBack(Me, Start, kLeft), Do(() =>
            {
                (hasSlid, lastShot) = (false, -1);
            })));
        yield return Seconds(1);
        yield return Force<Player.PlayerNeutralState>(Me);
        Me.StopMoving();

        // The peel also disappears after a while, like all traps.
        IEnumerator LayPeel()
        {
            // Once the slide has begun, no new peel is laid in this attempt. Before that, a
            // missing peel is replaced within a frame.
            if (!hasSlid && !Me.IsForceMovement && GameCon.GetSkillObject(Peel) == null)
                GameCon.CreateItemMadeBySkill(joker, Peel, Banana);
            yield return null;
        }
    }
}
