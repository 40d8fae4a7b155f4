using Kiv.Common;
using Kiv.Engine.Scene;
using Kiv.Journeys.Board;
using Kiv.Simulation.Referee;
using Kiv.Simulation.Skills;
using Kiv.Simulation.World;
using Kiv.Tables.Characters;

namespace Kiv.Lab.Match;

/// <summary>Eight characters use their skills at the same time, again and again. Each of them has a rival nearby.</summary>
internal static class SkillsScene
{
    private static readonly string[] Board =
    [
        "U.............U",
        "...............",
        "...............",
        "...............",
        "U.............U",
        "...............",
        "...............",
        "...............",
        "U.............U",
        "...............",
        "U.............U",
    ];

    [LabScene("Match/Skills")]
    private static void Build(Host host) => Build(host, 1, 2, 3, 5, 6, 7, 8, 12);

    [LabScene("Match/SkillsOfOthers")]
    private static void BuildOthers(Host host) => Build(host, 11, 4, 6, 9, 1, 10, 2, 3);

    private static void Build(Host host, params int[] characters)
    {
        var stage = new Stage(host, "beach", Board, [.. characters.Select((id, i) => new MatchPlayer(id, i % 2) { IsMe = i == 0 })]);
        for (var round = 0; round < 20; round++)
        {
            stage.At(2.2f + round * 4, () =>
            {
                for (var i = 0; i < characters.Length; i++)
                {
                    var player = stage.Player(i);
                    stage.Stand(i, 2 + i % 4 / 2 * 6 + i % 2 * 2, i < 4 ? 3 : 7, EDirectionType.kRight);
                    stage.Core.SetupPlayerSkills(player, GameCore.StSkillConfig.CreateTableBased(
                        CharacterTable.GetTableRow(player.CharacterType)!.OwnSuperSkillId, 0, 0, 0) with { CooltimeSpecified = true });
                    player.TryCastSkill(new StSkillCastParam(player.SuperSkillId));
                }
            });
        }
    }
}
