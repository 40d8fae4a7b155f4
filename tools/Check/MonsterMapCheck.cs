/*
 * Compares each chapter's MaxStage with its last stage, then loads the maps of each stage and
 * tests them. The tags of a stage's maps are compared with those of the first one, while
 * FindProblems judges each map alone by searching the cells that can be reached from the start. A
 * map that can't be loaded gets one finding and doesn't stop the others.
 */
using Kiv.Simulation.MonsterMode;
using Kiv.Tables.Texts;
using Kiv.Tables.Monster;

namespace Kiv.Check;

/// <summary>Checks the maps of Monster Mode: each must have a way to its stairs, and the maps of a stage must be interchangeable.</summary>
internal static class MonsterMapCheck
{
    [Check("monstermaps")]
    public static void Run(Findings findings)
    {
        // A chapter without stages makes last null, which differs from any number, so it is
        // reported too, with its own message. The last stage is the final one in the order of
        // GetStages, not the one with the highest number.
        foreach (var chapter in MMChaptersTable.Get()?.Rows ?? [])
            if (MMStagesTable.Get()!.GetStages(chapter.ID).LastOrDefault()?.StageNo is var last && last != chapter.MaxStage)
                findings.Add(MMChaptersTable.Get()!, chapter, last == null ? $"chapter {chapter.ID} has no stage; add some to mmstages.json"
                    : $"chapter {chapter.ID}: MaxStage is {chapter.MaxStage}, but its last stage in mmstages.json is {last}");
        foreach (var stage in MMStagesTable.Get()?.Rows ?? [])
        {
            // Starts afresh for each stage, since only maps of the same stage must match.
            int[]? firstTags = null;
            foreach (var name in stage.GetMaps())
            {
                var path = MMMapFile.Folder + name;
                if (MMStagesTable.Get()?.GetStageOfMap(name) is { } owner && owner != stage)
                    findings.Add(path, 1, $"stages {owner.ID} and {stage.ID} both name this map; a resumed run finds its stage by the name");
                try
                {
                    var map = MMMapFile.Load(findings.Texts, name);
                    // Sorting makes the comparison independent of where the tags stand, but not of
                    // how often each occurs: a tag used twice differs from the same tag used once.
                    int[] tags = [.. map.Coords.Select(cell => map[cell].Monster).Where(MonsterInfo.IsTagID).Order()];
                    // The first map that loads sets the standard and is compared with itself, so
                    // it passes.
                    if (!tags.SequenceEqual(firstTags ??= tags))
                        findings.Add(path, 1, "its tags differ from those of the stage's first map, which a resumed run shows in its place");
                    foreach (var problem in FindProblems(map))
                        findings.Add(path, 1, problem);
                }
                catch (MMMapException error)
                {
                    findings.Add(path, 1, error.Message);
                }
            }
        }
    }

    private static IEnumerable<string> FindProblems(MMMapFile map)
    {
        // A result other than null is a complaint and the only problem given. The steps below need
        // a valid map: Single, for example, throws unless there is exactly one start.
        if (map.Validate() is var (text, args))
        {
            yield return I18N.Format(text, args);
            yield break;
        }
        var board = new MMBoard(map);
        var reached = board.GetReachable(map.GetCoordsWithTag(MonsterInfo.PLAYER_MONSTER_ID).Single(), EMMPassage.None);
        // The stairs count as reachable if the cell at offset -1, 0 from the corridor was reached.
        if (!reached.Contains(board.Corridor.Offset(-1, 0)))
            yield return "no way leads from the start to the stairs";
        foreach (var cell in map.Coords.Where(cell => map[cell].Monster != 0))
        {
            // A tag stands on the corner of its cell, so it touches four cells.
            StMMCellCord[] around = [cell, cell.Offset(-1, 0), cell.Offset(0, -1), cell.Offset(-1, -1)];
            if (MonsterInfo.GetTag(map[cell].Monster) is { } tag)
            {
                // One blocked or unreachable cell of the four is enough for a finding. Other
                // monsters aren't tested for a way, only for a row in their table.
                if (!around.All(reached.Contains))
                    yield return $"the tag {tag} at {cell} needs four free cells around its lower left corner, and a way from the start";
            }
            else if (MMMonsterTable.GetTableRow(map[cell].Monster) == null)
                yield return $"monster {map[cell].Monster} at {cell} has no row";
        }
    }
}
