/*
 * Teaches a round trip: open a whirlpool, walk off, warp back. Lesson first rehearses it without
 * time pressure, then repeats a judged attempt until it succeeds. Each attempt runs PopAndReturn,
 * which leaves its verdict in _isWon for the two goals of Repeat. After a failure StartOver clears
 * the verdict and Prepare sets up the whirlpool and the friend's bubbles again.
 */
using System.Collections;
using Kiv.Simulation.Players;
using Kiv.Simulation.Projectiles;
using R3;
using static Kiv.Client.Match.GamepadComponentType;
using static Kiv.Client.Tutorials.Deed;
using static Kiv.Common.EDirectionType;
using static Kiv.Tables.Characters.ECharacterIds;

namespace Kiv.Client.Tutorials;

[Training(ETutorialType.kTrainingWarp)]
internal sealed class TutoScript_Warp_Main : SuperSkillTraining
{
    private const int WarpMachine = 1023011, Warp = 1023013, Glove = 3035;

    private static readonly StCellCoord Home = (1, 4);

    /// <summary>
    /// Null while an attempt is undecided. StartOver must set it back to null, or the old verdict
    /// would decide the next attempt at once.
    /// </summary>
    private bool? _isWon;
    private bool _hasRunOut;

    /// <summary>
    /// Looks for the tile anew at each read, so null means that no whirlpool is open at this
    /// moment.
    /// </summary>
    private SkillTileObject? Whirlpool => Core.GetTileObjects<SkillTileObject>().FirstOrDefault();

    protected override LetterBoard Board => new("sea", """
        x......(#.bb.xx
        x.............x
        ...#.#.x.#.#...
        ..........####.
        ............(..
        ..........####.
        ...#.#.x.#.#...
        x.............x
        xx.bb.#.#.bb.xx
        """);

    protected override string Lines => "WARP";
    protected override string Closing => "TRAINING:MSG_WARP_SCRIPT_5";
    protected override bool ShowsSigns => false;

    protected override IEnumerator Lesson()
    {
        Trainee(kPemmo, Home, WarpMachine);
        var vop = Summon(kVop, team: 1, (11, 4));
        var friend = Summon(kVaziv, team: 0, (1, 8), facing: kRight);
        Levels(Me, speed: 5);
        Levels(friend, power: 4);
        GameCon.SummonItem(Glove, (1, 8));
        yield return Countdown();

        yield return Say(1);
        yield return OpenWhirlpool(Home.Offset(1, 0));
        // The whirlpool must stay open until the player comes back, no matter how long the walk takes.
        Whirlpool!.LeftTime = float.MaxValue;
        LeaveUp("TRAINING:MSG_WARP_COMMON_2");
        yield return InTurn(Ask(null, Reach((7, 4))), Seconds(1));
        using (Open(kSuperSkill))
            yield return InTurn(Ask("TRAINING:MSG_WARP_COMMON_3", Cast(Warp)), Seconds(1));
        yield return Say(2);
        yield return InTurn(ThrowBubble(friend), Caught(vop));
        using (var throwing = new SerialDisposable())
        {
            yield return Prepare();
            yield return Repeat("", win: When(() => _isWon == true).Opening(kJoyStick, kSuperSkill)
                    .By([.. AfterSplash((6, 4)), new Touch(vop), new Rest(0.3f), new Press(kSuperSkill)]),
                lose: When(() => _isWon == false).By(new Go((6, 4)), new Rest(6)),
                meanwhile: () => [PopAndReturn(vop)], again: () => InTurn(StartOver(vop), Prepare()));

            IEnumerator Prepare()
            {
                // Stops the previous throwing loop before the pause, so that two loops never
                // overlap. Each new loop throws two bubbles half a second apart and then waits
                // four seconds.
                throwing.Disposable = null;
                yield return Seconds(1);
                throwing.Disposable = Meanwhile(Forever(() => InTurn(ThrowBubble(friend), Seconds(4))));
                yield return OpenWhirlpool(Home);
            }
        }
        yield return Say(4);
    }

    private static IEnumerator ThrowBubble(Player friend) => InTurn(PutBubble(friend), Seconds(0.5f), PutBubble(friend));

    private IEnumerator OpenWhirlpool(StCellCoord cell)
    {
        const string Task = "TRAINING:MSG_WARP_COMMON_1";
        using (GameCon.SummonSpot(cell))
            yield return Ask(Task, Charged(Casts(Me, WarpMachine), WarpMachine, cell, 0.4f, Task));
        // From now on, the player can't place a whirlpool anywhere else.
        GameCon.ForceSuperskillTarget(cell);
        yield return Seconds(1);
    }

    /// <summary>Judges one attempt. The player fails if they are trapped, or if the whirlpool closes before they have used it.</summary>
    private IEnumerator PopAndReturn(Player vop)
    {
        // A missing whirlpool alone doesn't show whether the player warped or was too late; this
        // flag tells the two apart.
        var isWarpUsed = false;
        using var watch = Meanwhile(InTurn(WaitFor(Casts(Me, Warp)), Do(() => isWarpUsed = true)));
        using (Objective("TRAINING:MSG_WARP_COMMON_4"))
        using (GameCon.ShowArrowToCharacter(vop))
        {
            yield return Until(() => IsOver() || IsPopped(vop));
            if (IsOver())
            {
                yield return GoHome();
                _isWon = false;
                yield break;
            }
        }
        yield return Seconds(1);
        LeaveUp("TRAINING:MSG_WARP_COMMON_2");
        var isHome = false;
        using (Meanwhile(InTurn(Return(), Do(() => isHome = true))))
            yield return Until(() => IsOver() || isHome);
        // Must be decided before GoHome, which closes the whirlpool and respawns the player.
        // Someone trapped beside an open whirlpool after a warp fails here; judged later, the
        // missing whirlpool and isWarpUsed would make that a win.
        var isWon = Whirlpool == null ? isWarpUsed : !IsTrapped(Me);
        if (IsOver())
            yield return GoHome();
        if (isWon)
            GameCon.HideObjective();
        // Set last, so that Repeat doesn't react while GoHome is still running.
        _isWon = isWon;

        bool IsOver() => Whirlpool == null || IsTrapped(Me);

        IEnumerator GoHome()
        {
            _hasRunOut = Whirlpool == null && !isWarpUsed;
            Whirlpool?.LeftTime = 0;
            GameCon.LockGamepadComponent(kJoyStick);
            GameCon.LockGamepadComponent(kSuperSkill);
            yield return Seconds(1);
            Core.ChangePlayerStateForcibly<Player.PlayerRespawnState>(Me);
            Place(Me, Home, kRight);
        }
    }

    /// <summary>
    /// Runs beside the wait in PopAndReturn, which stops it halfway if the attempt is over before
    /// the player gets home.
    /// </summary>
    private IEnumerator Return()
    {
        using (GameCon.SummonArrow(Home))
            yield return Until(() => Me.TargetCoord == Home);
        yield return Settle(Home, EDirectionType.kNone);
        GameCon.LockGamepadComponent(kJoyStick);
        GameCon.HideObjective();
        yield return Seconds(1);
    }

    private IEnumerator StartOver(Player vop)
    {
        if (_hasRunOut)
            yield return Say(3);
        // If the attempt failed before the pop, the rival is still in its bubble and needs no
        // reset.
        if (IsPopped(vop))
        {
            ForceIntoBubble(vop);
            GameCon.RemoveAllBubbles();
        }
        _isWon = null;
    }
}
