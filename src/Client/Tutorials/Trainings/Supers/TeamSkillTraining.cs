using System.Collections;
using static Kiv.Tables.Characters.ECharacterIds;

namespace Kiv.Client.Tutorials;

/// <summary>
/// A training for skills that help the whole team. Pipes carry the player's water to a friend and a rival on the other side of the board.
/// </summary>
internal abstract class TeamSkillTraining : SuperSkillTraining
{
    private const int SummonDevil = 1010011;

    protected override LetterBoard Board => new("forest", """
        bx..#.bbb.#..xb
        x.............x
        ..#..x.#.x..#..
        b........#)...b
        b..#....(#.#..b
        b........#....(
        ..#..x.#.x..#..
        x.............x
        bx..#.bbb.#..xb
        """);

    /// <summary>Adds the three players and shows the countdown.</summary>
    protected IEnumerator Begin(int skill)
    {
        Trainee(kPemmo, (5, 4), skill);
        Summon(kPemmo, team: 0, (13, 3), skill);
        Summon(kVop, team: 1, (11, 5), SummonDevil);
        KeepTrapped(Players);
        yield return Countdown();
        yield return Seconds(1);
    }

    protected IEnumerator SoakEverybody() => InTurn(GuideToPutBubble((7, 4)), Until(() => IsTrapped(Me)));

    protected IEnumerator FriendPopsRival() => Walk(Players[1], (13, 5), (11, 5));
}
