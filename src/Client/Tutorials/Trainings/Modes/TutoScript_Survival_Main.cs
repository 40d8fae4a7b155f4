/*
 * Runs the survival lesson, in which flooding leaves only the left part of the board dry. The
 * shrink event updates the dry zone, and a background check compares each living player's cell
 * with it, reports who enters or leaves the water and pops those who stay too long. With that
 * check running, the lesson goes through an escape to the shore, a dropped item and a hunt for the
 * last enemy. The callback must be registered before the shrink starts, or the check would go on
 * using the old zone.
 */
using System.Collections;
using Kiv.Client.Match;
using Kiv.Simulation.Board;
using Kiv.Simulation.Events;
using Kiv.Simulation.Players;
using Kiv.Tables.Match;
using R3;
using static Kiv.Client.Match.GamepadComponentType;
using static Kiv.Common.EDirectionType;
using static Kiv.Tables.Characters.ECharacterIds;

namespace Kiv.Client.Tutorials;

[Training(ETutorialType.kSurvival)]
internal sealed class TutoScript_Survival_Main : BasicTraining
{
    /// <summary>
    /// The drop has the same number as WaterBeam in SuperSkillTraining, and Hunt later opens the
    /// super skill button.
    /// </summary>
    private const int CONST_AIRPLANE_DROP_ITEMID = 1006011, MAGNETIC_MAX_STEP = 3;
    private const float ShrinkDurationSec = 5;

    /// <summary>
    /// Both corners belong to a zone, so with Safe a player at X = 7 is dry and one at X = 8 is in
    /// the water.
    /// </summary>
    private static readonly StZone Whole = new((0, 0), (15, 8)), Safe = new((0, 0), (7, 8));
    private static readonly StCellCoord Shore = (6, 4);

    /// <summary>
    /// Holds the players whose entry has been reported but whose exit or death has not, so that a
    /// status is sent once and not on each check.
    /// </summary>
    private readonly HashSet<Player> _inTheTide = [];
    private StZone _dry = Whole;

    protected override string Closing => Line(6);
    protected override LessonSetup Setup => new() { GameType = EGameModeType.kSurvival };

    protected override LetterBoard Board => new("beach", """
        bb..x..#.......
        b..............
        ......x.#..x...
        ..........#....
        ...............
        ..........#....
        ......x.#..x.#.
        b..............
        bb..x..#.......
        """);

    protected override IEnumerator Lesson()
    {
        Trainee(kPemmo, (14, 5));
        Player[] enemies = [Summon(kVop, team: 1, (14, 8)), Summon(kVop, team: 1, (14, 1)), Summon(kVop, team: 1, (1, 4))];
        foreach (var enemy in enemies)
            Levels(enemy, speed: 4, bubbles: 3);
        GameCon.Presentation.Hud.Add<MagneticHurtUISystem>();
        Own(Core.Events.RegisterEventCallback<MagneticFieldShrinkEventData>(tide => _dry = new(tide.BottomLeft, tide.TopRight)));
        yield return Countdown();

        yield return Speak(Line(1));
        GameCon.StartMagneticFieldShrink(Whole, Safe, ShrinkDurationSec);
        yield return WaitFor(On<MagneticFieldShrinkEventData>());
        // The check stays active until the lesson ends, so the player can drown during the later
        // tasks too.
        using var judge = Meanwhile(Forever(() => Do(UpdateMagneticFieldStatus)));
        // The first two enemies start at X = 14 and will be flooded. The third starts at (1, 4),
        // inside the safe zone, and is left for the hunt.
        yield return Escape(enemies[0], enemies[1]);
        yield return FetchDrop();
        yield return Hunt(enemies[2]);
        yield return Speak(Line(5));
    }

    private static string Line(int index) => $"TRAINING:MSG_SURVIVAL_SCRIPT_{index}";

    /// <summary>
    /// Reports to the match which players have entered or left the flooded area. Players who stay in it for too long are popped.
    /// </summary>
    private void UpdateMagneticFieldStatus()
    {
        List<KeyValuePair<Player, MagneticFieldStatus>> changes = [];
        foreach (var player in Players.Where(player => GameCon.GameCoreUpdate && !IsPopped(player)))
        {
            var (cell, (low, high)) = (player.TargetCoord, _dry);
            var isDry = cell.X >= low.X && cell.X <= high.X && cell.Y >= low.Y && cell.Y <= high.Y;
            // Remove and Add return true only when the set changes, which marks the moment of
            // crossing. A player who was already in the water falls through to the step check and
            // leaves the set when popped, so a later stay is reported as a new start.
            if (isDry ? _inTheTide.Remove(player) : _inTheTide.Add(player))
                changes.Add(new(player, isDry ? MagneticFieldStatus.MFS_END : MagneticFieldStatus.MFS_START));
            else if (!isDry && player.MagneticFieldStepProgress >= MAGNETIC_MAX_STEP && Core.TryPop(player) && _inTheTide.Remove(player))
                changes.Add(new(player, MagneticFieldStatus.MFS_DEAD));
        }
        if (changes.Count > 0)
            Core.Events.SendEvent(new MagneticFieldStatusEventData(changes));
    }

    private Goal Drowned(params Deed[] how) => When(() => IsPopped(Me)).By([.. how, new Deed.Rest(1)]);

    private IEnumerator BringBack(Player who, StCellCoord cell, EDirectionType facing) =>
        InTurn(Revive(who, cell), Do(() => who.MagneticFieldStepProgress = 0), Do(() => Turn(who, facing)));

    private IEnumerator Escape(Player upper, Player lower)
    {
        var starts = Players.ConvertAll(static player => (Player: player, Cell: player.TargetCoord));
        GameCon.GameCoreUpdate = false;
        yield return Speak(Line(2));
        GameCon.GameCoreUpdate = true;
        // Patrols is passed as a function because each attempt needs new enumerators; a finished
        // one can't run again.
        yield return Repeat("TRAINING:MSG_SURVIVAL_COMMON_1", win: Reach(Shore, kLeft), lose: Drowned(), meanwhile: Patrols, again: TurnBackTheTide);
        using var lost = Meanwhile(Patrols());
        yield return Until(() => IsPopped(upper) && IsPopped(lower));

        IEnumerator[] Patrols() => [Patrol(upper, (9, 7), (14, 8)), Patrol(lower, (9, 0), (14, 1))];

        IEnumerator TurnBackTheTide()
        {
            // Must come first: with the whole board dry, the check reports the survivors as out of
            // the water and pops nobody during the reset.
            _dry = Whole;
            yield return Seconds(1);
            GameCon.ResetManeticFieldShrink(Whole, Safe, 999999);
            yield return null;
            // Brings back the first recorded player last, after the others are in place again.
            foreach (var (player, cell) in starts.Skip(1).Append(starts[0]))
                yield return BringBack(player, cell, kDown);
            GameCon.StartMagneticFieldShrink(Whole, Safe, ShrinkDurationSec);
        }
    }

    private IEnumerator FetchDrop()
    {
        var drop = Shore - (1, 0);
        yield return Speak(Line(3));
        yield return GameCon.AirplaneStart(new AirPlaneStartEventData.StItemDrop(CONST_AIRPLANE_DROP_ITEMID, drop, Core.CurrentTime + 0.5f));
        yield return Speak(Line(4));
        yield return Repeat("TRAINING:MSG_SURVIVAL_COMMON_1", win: Reach(drop), lose: Drowned(new Deed.Go((9, 4))),
            meanwhile: () => [Encourage()],
            again: () => BringBack(Me, Shore, kLeft));
    }

    private IEnumerator Hunt(Player enemy)
    {
        var post = Me.TargetCoord;
        // The patrol pauses while the enemy is trapped and then starts over from (4, 6). On the
        // way to (4, 2) he passes (4, 5) facing down, which is the moment the winning actions wait
        // for before they use the skill.
        using var patrol = Meanwhile(Forever(() => InTurn(Until(() => IsFree(enemy)), Walk(enemy, (4, 6), (4, 2), (1, 6), (1, 2)))));
        yield return Repeat("TRAINING:MSG_SURVIVAL_COMMON_2",
            win: Pop(enemy).Unmarked().Opening(kLaunchBubble, kSuperSkill).By(new Deed.Go(post), new Deed.Lean(kLeft),
                new Deed.Await(() => enemy.TargetCoord == (4, 5) && enemy.Facing == kDown), new Deed.Press(kSuperSkill), new Deed.Rest(1),
                new Deed.Touch(enemy)),
            lose: Drowned(new Deed.Go((9, 4))), again: () => BringBack(Me, post, kLeft));
    }
}
