/*
 * Teaches the trapped player to swim away with flippers until the bubble opens. Lesson runs three
 * rounds of Swim, of 10, 20 and 30 seconds, with more rivals joining each time, and then lets the
 * player hunt all four. Every round begins by giving the trapped time and waking the first rival,
 * and ends with CallOff, which leaves the board quiet for the next scene. The rivals' order is
 * shared by all methods: index 0 is the chaser, and the others wait at the posts with the same
 * index.
 */
using System.Collections;
using Kiv.Client.Figures;
using Kiv.Simulation.Players;
using Kiv.Tables.Skills;
using R3;
using static Kiv.Client.Match.GamepadComponentType;
using static Kiv.Common.EDirectionType;
using static Kiv.Tables.Characters.ECharacterIds;

namespace Kiv.Client.Tutorials;

[Training(ETutorialType.kTrainingScuba)]
internal sealed class TutoScript_Scuba_Main : BasicTraining
{
    private const int AI_TYPE = 4, AI_LEVEL = 903, AI_TIME = 903;

    /// <summary>A higher speed than usual. With normal flippers the player could not escape from four rivals.</summary>
    private const int SwimSpeedLevel = 5;

    private static readonly StCellCoord Start = (7, 4);
    /// <summary>
    /// The last three are on x = 14, behind the X cells of column 13 and between walls, so those
    /// rivals come in by Leap. The code also takes x = 14 as the sign that a rival is still
    /// waiting.
    /// </summary>
    private static readonly StCellCoord[] Posts = [(12, 4), (14, 7), (14, 4), (14, 1)];

    private Player[] _enemies = [];
    /// <summary>
    /// True while Shell is charging. If a round ends and stops Shell halfway, it stays true and
    /// tells CallOff that charged skills are left over.
    /// </summary>
    private bool _isCharging;

    protected override string Closing => Line(12);

    // The board is open, because four rivals would trap anybody in narrow corridors.
    protected override LetterBoard Board => new("sea", """
        .............##
        .............X.
        ..#...#...#..##
        ....#...#....##
        .............X.
        ....#...#....##
        ..#...#...#..##
        .............X.
        .............##
        """);

    /// <summary>
    /// Converts milliseconds to seconds for the objective text, and gives 0 once the player is no
    /// longer trapped.
    /// </summary>
    private float SecondsLeft => IsTrapped(Me) ? Me.CapturedTimeInfo.GetTimeLeftInMs(Core.CurrentTimestamp) / 1000f : 0;

    protected override IEnumerator Lesson()
    {
        SetCharacters();
        yield return Countdown();

        yield return Seconds(1);
        Turn(_enemies[0], kLeft);
        yield return InTurn(Use(_enemies[0], WaterBeam), Caught(Me), Gloat(_enemies[0]));
        yield return Speak(Line(1), Line(2));
        yield return Swim(10, () => InTurn(Prompt(), Seconds(1)), static () => [], retrap: () => Enclose(Me));
        yield return Speak(Line(6));

        yield return InTurn(TakePlaces(), Bombard(_enemies[1]), Gloat(_enemies[..2]));
        yield return Speak(Line(7));
        // The three helpers start after 2, 4 and 6 seconds, so that their arms don't come at the
        // same time.
        yield return Swim(20, Prompt, () => [.. _enemies[1..].Select((enemy, i) => KeepReaching(enemy, after: 2 + 2 * i))], retrap: () => Bombard(_enemies[1]));
        yield return Speak(Line(8));

        KeepTrapped(_enemies);
        yield return InTurn(TakePlaces(), BombardTogether());
        // The catching goes on through the last round and the final hunt, until the block is left.
        using (Meanwhile(_enemies.Select(KeepCatching)))
        {
            yield return Swim(30, Prompt, () => [JoinIn(_enemies[1]), Reinforce()], retrap: BombardTogether);

            // After a short round, the last rivals are still at their posts, where the player can't reach them.
            yield return Together([.. _enemies.Where(static enemy => enemy.TargetCoord.X == Posts[^1].X).Select(Leap)]);

            // The rivals can no longer free each other, and the player can use bubbles against those who are still free.
            foreach (var enemy in _enemies)
                Core.AppendBuffs(enemy, skillId: 0, EBuffGoodness.kNeutral, duration: 36000, Core.CurrentTimestamp, EBuffType.kDisableTouch);
            using var care = Meanwhile(KeepReviving(static () => Start));
            yield return Ask(Line(9), Pop(_enemies).Unmarked().Opening(kLaunchBubble));
        }
        yield return Speak(Line(10), Line(11));
    }

    private static string Line(int index) => $"TRAINING:MSG_SCUBA_SCRIPT_{index}";

    private void SetCharacters()
    {
        Trainee(kPemmo, Start, basic1: Flippers);
        Core.ScubaSpeedLevel = SwimSpeedLevel;
        _enemies = [Summon(kVop, team: 1, Posts[0], WaterBeam, Pin), .. Posts[1..].Select(post => Summon(kVop, team: 1, post, Cloudburst, LongArm, Spring))];
        foreach (var enemy in _enemies)
        {
            // The last rival alone gets a bubble, which he lays in Reinforce. The others have
            // none.
            var bubbles = enemy == _enemies[^1] ? 1 : 0;
            enemy.InitializeStats(new(enemy.CharacterType, bubbles, bubbles, 5, 5, 2, 2));
            // The computer control is created switched off. Swim wakes the first rival with it,
            // and JoinIn the others as they arrive.
            GameCon.CreateAIView(enemy, AI_TYPE, AI_TIME, AI_LEVEL, isActive: false);
        }
    }

    /// <summary>
    /// The task ends when the flippers' effect is on the player, since the effect is what the swim
    /// needs.
    /// </summary>
    private IEnumerator Prompt() => Ask(Line(3), Cast(Flippers) with { Watch = _ => () => Me.HasScubaBuff });

    /// <summary>Lets the trapped player swim away from the rivals until the bubble opens. After a loss, it opens sooner.</summary>
    private IEnumerator Swim(uint seconds, Func<IEnumerator> prompt, Func<IEnumerator[]> helpers, Func<IEnumerator> retrap)
    {
        // Begin reads the seconds when it gets to that step, so a repeated round uses the
        // shortened time. The lesson's 30 becomes 20 and then 10, where it stays. As the value
        // never drops below 10, subtracting 10 from the unsigned number can't wrap around.
        yield return Begin();
        yield return Repeat(Line(4), args: () => [(int)MathF.Round(SecondsLeft)],
            win: When(() => IsFree(Me)).Opening(kJoyStick, kSkill1).By(new Deed.Flee(_enemies)),
            lose: When(() => IsPopped(Me)).By(new Deed.Rest(1)), meanwhile: helpers,
            again: () => InTurn(Do(() => seconds = Math.Max(seconds - 10, 10)), CallOff(), Speak(Line(5)), TakePlaces(), Seconds(2), retrap(), Begin()));
        yield return CallOff();

        // The time is set after the prompt, so reading it and pressing the key cost the player
        // nothing.
        IEnumerator Begin() => InTurn(prompt(), Do(() => Me.SetCapturedTime(seconds * 1000)), Do(() => GameCon.TryActivateAIView(_enemies[0], true)));
    }

    /// <summary>Stops all rivals. Skills that they are already charging are still used.</summary>
    private IEnumerator CallOff()
    {
        Array.ForEach(_enemies, enemy => GameCon.TryActivateAIView(enemy, false));
        // Drops each rival's skill on his own cell, away from the player, before the flag is
        // cleared. Without this, a charge from the stopped round would carry over into the next.
        if (_isCharging)
            yield return Together([.. _enemies.Select(static enemy => Drop(enemy, () => enemy.TargetCoord))]);
        _isCharging = false;
        // Waits for the last bubbles to go, as they could disturb the rivals and the player once
        // they are put back.
        yield return InTurn(Seconds(1), Until(() => !GameCon.CheckAnyBubbleExist()));
    }

    private IEnumerator TakePlaces() => Together([PutBack(Me, Start), .. _enemies.Zip(Posts, (enemy, post) => PutBack(enemy, post, kLeft))]);

    /// <summary>
    /// Later puts off building the walk until it is due, so that it uses the cells where the rivals
    /// stand by then. The pose lasts two seconds and is then reset.
    /// </summary>
    private IEnumerator Show(JOVMeshCharacter.EState feeling, params Player[] who) => InTurn(
        Later(() => Together([.. who.Select(one => Walk(one, one.TargetCoord, kDown))])), Seconds(1), Do(() => Array.ForEach(who, one => Act(one, feeling))),
        Seconds(2), Do(() => Array.ForEach(who, one => Act(one, JOVMeshCharacter.EState.kStand))));

    private IEnumerator Gloat(params Player[] who) => Show(JOVMeshCharacter.EState.kLevelUp, who);

    /// <summary>
    /// The shooters charge side by side, and each aims at the player's cell at the moment of
    /// release.
    /// </summary>
    private IEnumerator Shell(float charge, params Player[] shooters)
    {
        _isCharging = true;
        yield return Together([.. shooters.Select(shooter => InTurn(Use(shooter, Cloudburst), Seconds(charge), Drop(shooter, () => Me.TargetCoord)))]);
        _isCharging = false;
    }

    /// <summary>
    /// Ends when the player is trapped, so whatever follows can count on that.
    /// </summary>
    private IEnumerator Bombard(params Player[] shooters) => InTurn(Shell(charge: 1, shooters), Caught(Me));

    private IEnumerator BombardTogether() => InTurn(Bombard(_enemies[1..]), Gloat(_enemies));

    /// <summary>
    /// Loops without end and is stopped together with the round that it helps.
    /// </summary>
    private IEnumerator KeepReaching(Player enemy, float after) =>
        InTurn(Do(() => Turn(enemy, kLeft)), Seconds(after), Forever(() => InTurn(Use(enemy, LongArm), Seconds(6))));

    private IEnumerator JoinIn(Player enemy) => InTurn(Leap(enemy), Do(() => GameCon.TryActivateAIView(enemy, true)));

    private IEnumerator Leap(Player enemy) => InTurn(Do(() => Turn(enemy, kLeft)), Use(enemy, Spring), Seconds(0.6f));

    private IEnumerator Reinforce()
    {
        // The waits add up, because the loop handles one rival at a time. The fourth rival's 4
        // seconds begin after the third has waited 10, charged for 2, posed and leapt in. A round
        // cut to 10 seconds can therefore end with both still at their posts.
        foreach (var (enemy, wait) in new[] { (_enemies[2], 10), (_enemies[3], 4) })
        {
            yield return InTurn(Seconds(wait), Shell(charge: 2, enemy), Show(JOVMeshCharacter.EState.kNoItem, enemy));
            // He lays his single bubble at his post before he leaps away from it.
            if (enemy == _enemies[3])
                yield return PutBubble(enemy);
            yield return JoinIn(enemy);
        }
    }
}
