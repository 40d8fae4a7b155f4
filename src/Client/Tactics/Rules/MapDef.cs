namespace Kiv.Client.Tactics;

public enum ObjectType { OT_NONE, OT_BLOCK_BREAKABLE, OT_BLOCK_UNBREAKABLE, OT_STATUE, OT_POWER, OT_BUBBLE, OT_SPEED, OT_ACTION }

/// <summary>
/// A board that is written as letters; the last line is row 0. <c>x</c> is a box, <c>#</c> a rock and <c>S</c> a statue. The items are
/// <c>!</c> for power, <c>+</c> for bubbles, <c>*</c> for speed and <c>a</c> for action. <c>L</c>, <c>R</c> and <c>B</c> are starts of the
/// left team, the right team and both. All other cells are free.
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
