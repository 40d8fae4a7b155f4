using System.Collections;
using Kiv.Simulation.Players;
using Kiv.Simulation.Projectiles;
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

    private bool _isWarpUsed;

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
        yield return InTurn(Ask("TRAINING:MSG_WARP_COMMON_2", Reach((7, 4))), Seconds(1));
        yield return InTurn(Ask("TRAINING:MSG_WARP_COMMON_3", Cast(Warp)), Seconds(1), Say(2));
        yield return InTurn(ThrowBubble(friend), Caught(vop), Seconds(1));

        using (Meanwhile(Forever(() => InTurn(ThrowBubble(friend), Seconds(4)))))
        {
            yield return OpenWhirlpool(Home);
            var back = When(() => IsPopped(vop)) & (Casts(Me, Warp) | When(() => IsPopped(vop) && Me.TargetCoord == Home));
            yield return Repeat("TRAINING:MSG_WARP_COMMON_4",
                win: back.Opening(kJoyStick, kSuperSkill).By([.. AfterSplash((6, 4)), new Touch(vop), new Rest(0.3f), new Press(kSuperSkill)]),
                lose: (MeTrapped() | When(() => Whirlpool == null)).By(new Go((6, 4)), new Rest(6)),
                meanwhile: () => [PointTheWay(vop), NoteWarp()], again: () => Again(vop), winsTie: true);
        }
        yield return InTurn(Seconds(1), Say(4));
    }

    private static IEnumerator ThrowBubble(Player friend) => InTurn(PutBubble(friend), Seconds(0.5f), PutBubble(friend));

    private IEnumerator OpenWhirlpool(StCellCoord cell)
    {
        const string Task = "TRAINING:MSG_WARP_COMMON_1";
        using (GameCon.SummonSpot(cell))
            yield return Ask(Task, Charged(Casts(Me, WarpMachine), WarpMachine, cell, 0.4f, Task));
        yield return Seconds(1);
    }

    private IEnumerator PointTheWay(Player vop)
    {
        using (GameCon.ShowArrowToCharacter(vop))
            yield return Until(() => IsPopped(vop));
        GameCon.SetObjective("TRAINING:MSG_WARP_COMMON_2");
        using (GameCon.SummonArrow(Home))
            yield return Until(() => Me.TargetCoord == Home);
    }

    private IEnumerator NoteWarp() => InTurn(Do(() => _isWarpUsed = false), WaitFor(Casts(Me, Warp)), Do(() => _isWarpUsed = true));

    private IEnumerator Again(Player vop)
    {
        var hasRunOut = !IsTrapped(Me) && !_isWarpUsed;
        Whirlpool?.LeftTime = 0;
        yield return Seconds(1);
        Restore(Me);
        Place(Me, Home, kRight);
        if (hasRunOut)
            yield return Say(3);
        if (IsPopped(vop))
        {
            ForceIntoBubble(vop);
            GameCon.RemoveAllBubbles();
        }
        yield return InTurn(Seconds(1), OpenWhirlpool(Home));
    }
}
