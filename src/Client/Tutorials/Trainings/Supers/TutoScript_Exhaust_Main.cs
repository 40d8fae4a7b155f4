/*
 * Teaches a skill that tires a rival, first in a race and then in a hunt. In the race, the player
 * must free a trapped friend before the tired rival pops him. For the hunt, the rival recovers,
 * shows his speed with two bubbles, is tired again, and must then be popped while he keeps laying
 * bubbles. Both exercises put the players back and repeat when lost.
 */
using System.Collections;
using Kiv.Simulation.Players;
using static Kiv.Client.Match.GamepadComponentType;
using static Kiv.Client.Tutorials.Deed;
using static Kiv.Common.EDirectionType;
using static Kiv.Tables.Characters.ECharacterIds;

namespace Kiv.Client.Tutorials;

[Training(ETutorialType.kTrainingExhaust)]
internal sealed class TutoScript_Exhaust_Main : SuperSkillTraining
{
    private const int Exhaust = 1025011;

    protected override LetterBoard Board => new("beach", """
        bb~~x..#~.x..bb
        b.~~....~...#.b
        ..~~....~......
        x.~~.~..~.~~~.x
        ..~~.~..~.~~~..
        x.~~.~..~...~.x
        .....~......~..
        b.#..~......~.b
        bb..x~.#..x.~bb
        """);

    protected override string Lines => "EXHAUST";
    protected override string Narrator => "Vop";
    protected override string Closing => "TRAINING:MSG_OSTRICH_SCRIPT_11";
    protected override bool ShowsClear => false;
    protected override bool ShowsSigns => false;

    protected override IEnumerator Lesson()
    {
        TraineeAsVop(team: 1, (0, 4), Exhaust);
        var pemmo = Summon(kPemmo, team: 0, (1, 4), WaterBeam);
        var friend = Summon(kVop, team: 1, (13, 4));
        // The player and the rival have the same speed level, so the player's lead in the race has
        // to come from the skill.
        Levels(Me, speed: 7, power: 6, bubbles: 5);
        Levels(pemmo, speed: 7, power: 5, bubbles: 5);
        KeepTrapped(pemmo, friend);
        Lasting(Me);
        yield return Countdown();

        Turn(pemmo, kRight);
        yield return InTurn(Seconds(0.5f), Use(pemmo, WaterBeam), Seconds(1), Say(1));
        using (Meanwhile(Walk(pemmo, (1, 2), (2, 2))))
        {
            yield return TireRival();
            // The rival's route ends on the friend's cell (13, 4), so a player who only waits
            // loses the race.
            yield return Repeat(FreeFriend, win: Free(friend), lose: When(() => IsPopped(friend)).By(new Rest(20)),
                meanwhile: () => [Race(pemmo)], again: () => RaceAgain(pemmo, friend));
        }
        yield return Seconds(1);
        Recover(pemmo);
        yield return Say(2);

        yield return ShowOff(pemmo);
        yield return Repeat(TrapTask, win: Pop(pemmo).Unmarked().Opening(kLaunchBubble)
                .By(new Go((10, 2)), new Press(kLaunchBubble), new Go((11, 3)), new Rest(3), new Touch(pemmo)),
            lose: MeTrapped().By(new Press(kLaunchBubble), new Rest(4)), meanwhile: () => [Forever(() => LayBubbles(pemmo))], again: () => HuntAgain(pemmo),
            winsTie: true);
        yield return Seconds(1);
        HoldBursts();
        yield return Say(3);
    }

    private IEnumerator TireRival() => Ask("TUTORIAL_1:MISSION_TITLE_55", Cast(Exhaust));

    private void Recover(Player pemmo)
    {
        pemmo.RemoveAllAbnormalityFromSkill(Exhaust);
        Place(pemmo, (10, 2));
    }

    /// <summary>
    /// Waits for the earlier walk to bring the rival to (2, 2), so that two walks don't steer him
    /// at once. On a retry he is placed there and starts right away.
    /// </summary>
    private IEnumerator Race(Player pemmo) => InTurn(Until(() => pemmo.TargetCoord == (2, 2)),
        Walk(pemmo, (2, 2), (4, 2), (4, 6), (7, 6), (7, 2), (9, 2), (9, 6), (13, 6), (13, 4)));

    private IEnumerator RaceAgain(Player pemmo, Player friend)
    {
        yield return Seconds(1);
        Place(pemmo, (2, 2));
        Place(Me, (0, 4));
        ForceIntoBubble(friend);
        yield return Seconds(0.5f);
    }

    /// <summary>Lets the rival show how fast he is before he gets tired.</summary>
    private IEnumerator ShowOff(Player pemmo)
    {
        // The bubbles at (10, 2) and (9, 2) are held until the rival has reached (7, 3), outside
        // their row.
        using (HoldBursts())
            yield return InTurn(Bomb(pemmo, (10, 2)), Bomb(pemmo, (9, 2)), Walk(pemmo, (7, 2), (7, 3)), Seconds(1.5f));
        yield return InTurn(Seconds(0.5f), TireRival());
    }

    private IEnumerator LayBubbles(Player pemmo)
    {
        // After each bubble the rival retreats to (6, 2). He waits at the cell until he may place
        // another one, so the loop keeps its order even when his bubbles are used up.
        foreach (var cell in new StCellCoord[] { (6, 5), (8, 2) })
            yield return InTurn(Walk(pemmo, cell), Until(() => pemmo.CanPutBubble), PutBubble(pemmo), Walk(pemmo, (6, 2)));
    }

    private IEnumerator HuntAgain(Player pemmo)
    {
        yield return Seconds(1);
        Restore(Me, pemmo);
        Place(Me, (13, 4));
        Recover(pemmo);
        // Bubbles left from the lost attempt would disturb the new demonstration, which starts by
        // placing bubbles again. ShowOff also asks for the skill once more, because Recover has
        // just removed its effect.
        GameCon.RemoveAllBubbles();
        yield return InTurn(Seconds(0.5f), Until(() => pemmo.CanPutBubble), ShowOff(pemmo));
    }
}
