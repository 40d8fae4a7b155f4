namespace Kiv.Client.Tactics;

public enum ObjectType { OT_NONE, OT_BLOCK_BREAKABLE, OT_BLOCK_UNBREAKABLE, OT_STATUE, OT_POWER, OT_BUBBLE, OT_SPEED, OT_ACTION }

/// <summary>
/// A board as letters, the last line being row 0: <c>x</c> box, <c>#</c> rock, <c>S</c> statue, <c>! + * a</c> power, bubble, speed and action,
/// <c>L R B</c> starts of the left team, the right team and both. What is not written is free.
/// </summary>
public sealed class MapDef(string letters)
{
    private readonly string[] _rows = [.. letters.Split('\n', StringSplitOptions.TrimEntries).Reverse()];

    public static MapDef Meadow { get; } = new("""
        ..x..xx..x..
        .#..#..#..#.
        ...x....x...
        L.#..xx..#.R
        ..x......x..
        x...S..S...x
        x...S..S...x
        ..x......x..
        L.#..xx..#.R
        ...x....x...
        .#..#..#..#.
        ..x..xx..x..
        """);

    public ObjectType ObjectAt(int coord) => (ObjectType)("x#S!+*a".IndexOf(LetterAt(coord), StringComparison.Ordinal) + 1);

    public bool IsStart(int coord, int team) => LetterAt(coord) == 'B' || LetterAt(coord) == (team == 0 ? 'L' : 'R');

    private char LetterAt(int coord) =>
        _rows.ElementAtOrDefault(TurnTacticsLogic.GetLogicRow(coord))?.ElementAtOrDefault(TurnTacticsLogic.GetLogicColumn(coord)) ?? '.';
}

public static class ObjectInfo
{
    public static bool IsItem(this ObjectType type) => type >= ObjectType.OT_POWER;

    public static bool CanPass(this ObjectType type) => type == ObjectType.OT_NONE || type.IsItem();

    public static bool CanBreak(this ObjectType type) => type == ObjectType.OT_BLOCK_BREAKABLE || type.IsItem();
}
