/*
 * Teaches Fog and Disguise, first by letting the player use them while an enemy searches, then by
 * reversing the roles so that the player has to find three disguised enemies. The skill effects
 * are made to last, so Lesson ends them explicitly where the scene needs it. In the final task,
 * Stir routines give the hidden enemies away by small steps, while KeepReviving runs beside them
 * until all three are popped.
 */
using System.Collections;
using Kiv.Client.Figures;
using Kiv.Simulation.Players;
using static Kiv.Client.Match.GamepadComponentType;
using static Kiv.Common.EDirectionType;
using static Kiv.Tables.Characters.ECharacterIds;

namespace Kiv.Client.Tutorials;

[Training(ETutorialType.kTrainingCamouflage)]
internal sealed class TutoScript_Camouflage_Main : BasicTraining
{
    private const int Disguise = 2019011;
    /// <summary>
    /// Seconds of rest after the step out and again after the step back. Stir builds the way back
    /// with Later, because it depends on where the enemy stands by then. From (2, 1) with the step
    /// (-1, 0), the enemy goes to (1, 1) and returns to (2, 1); computed in advance, the return
    /// would lead to (3, 1).
    /// </summary>
    private const float StirInterval = 15;

    protected override string Closing => "TRAINING:MSG_CAMOUFLAGE_SCRIPT_5";

    protected override LetterBoard Board => new("forest", """
        X.#..x.#.X..x.#
        ......#....#...
        .#..#...X....#.
        ......x...#....
        #......#....x.#
        .........#.....
        ..X.#......#.X.
        x.....X...#....
        .#.#....x....#.
        """);

    protected override bool ShowsSigns => false;

    protected override IEnumerator Lesson()
    {
        Levels(Trainee(kPemmo, (8, 2), Fog, Disguise), speed: 7);
        var seeker = Summon(kVop, team: 1, (3, 5), Fog, Disguise);
        Player[] vops = [seeker, Summon(kVop, team: 1, (2, 1), basic1: Disguise, hidden: true), Summon(kVop, team: 1, (11, 1), basic1: Disguise, hidden: true)];
        Levels(seeker, speed: 7);
        KeepTrapped(vops);
        // In milliseconds this is almost 25 days, so the effects outlast the lesson and have to be
        // removed by hand.
        Players.ForEach(static player => Lasting(player, milliseconds: int.MaxValue));
        yield return Countdown();

        yield return Speak("TRAINING:MSG_CAMOUFLAGE_SCRIPT_1");
        yield return Ask("TRAINING:MSG_CAMOUFLAGE_COMMON_1", Cast(Fog));
        yield return Ask("TRAINING:MSG_CAMOUFLAGE_COMMON_2", Cast(Disguise));
        seeker.RemoveAllAbnormalityFromSkill(Fog);
        yield return InTurn(Walk(seeker, (5, 5), (5, 3), (6, 3)), Walk(seeker, (3, 3), kDown));
        Act(seeker, JOVMeshCharacter.EState.kAngry);
        yield return Seconds(1);
        yield return Speak("TRAINING:MSG_CAMOUFLAGE_SCRIPT_2");

        yield return InTurn(Use(seeker, Fog), Walk(seeker, (2, 3)));
        // The seeker at index 0 is already visible. The other two appear just before they disguise
        // themselves, so the player can see where they are.
        foreach (var vop in vops[1..])
            GameCon.SetPlayerVisible(vop, true);
        yield return Together(Use(vops[1], Disguise), Use(vops[2], Disguise), Walk(seeker, (2, 5), (3, 5), (3, 6)));
        yield return InTurn(Use(seeker, Disguise), Seconds(1));
        yield return Speak("TRAINING:MSG_CAMOUFLAGE_SCRIPT_3");

        // The player gives up both effects before the search, since neither would run out by
        // itself.
        Me.RemoveAllAbnormalityFromSkill(Fog);
        Me.RemoveAllAbnormalityFromSkill(Disguise);
        Array.ForEach(vops, static vop => vop.SpeedLevel = 1);
        // The delays of 5, 10 and 15 seconds spread the steps. Apart from walking time, the first
        // enemy moves at 5, 20 and 35, the second at 10, 25 and 40, and the third at 15, 30 and
        // 45, so there is a hint about every five seconds.
        using (Meanwhile(KeepReviving(() => Me.TargetCoord), Stir(vops[0], (0, 1), after: 5), Stir(vops[1], (-1, 0), after: 10),
            Stir(vops[2], (1, 0), after: 15)))
            yield return Ask("TRAINING:MSG_CAMOUFLAGE_COMMON_3", Pop(vops).Unmarked().Opening(kLaunchBubble), () => [vops.Count(IsPopped)]);
        yield return Speak("TRAINING:MSG_CAMOUFLAGE_SCRIPT_4");
    }

    /// <summary>Lets a disguised player take one step and return, again and again. Only these movements reveal the player.</summary>
    private IEnumerator Stir(Player vop, StCellCoord step, float after) => InTurn(Seconds(after), Forever(() => InTurn(
        Walk(vop, vop.TargetCoord + step), Seconds(StirInterval), Later(() => Walk(vop, vop.TargetCoord - step)), Seconds(StirInterval))));
}
