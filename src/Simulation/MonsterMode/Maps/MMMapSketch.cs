namespace Kiv.Simulation.MonsterMode;

/// <summary>
/// A map that is written by hand. The first line has the word "sketch", a theme, and the monsters for the digits from 1 on. The rows follow
/// from the top: . floor, ~ pool, # rock, * coral, ! post, &lt; &gt; ^ v currents, S start, A angel, W wheel, M trader.
/// </summary>
public static class MMMapSketch
{
    public const string Heading = "sketch ";

    private const string ObjectSigns = "#*!<>^v";
    private const string TagSigns = "SADWM";

    private static readonly int[] Objects = [101, 102, 103, 201, 202, 203, 204];

    public static MMMapFile Parse(string text)
    {
        var lines = text.Split('\n', StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries);
        var words = lines[0].Split(' ', StringSplitOptions.RemoveEmptyEntries);
        if (words.Length < 2 || lines.Length < 2 || lines[1..].Any(line => line.Length != lines[1].Length))
            throw new MMMapException("a sketch needs a theme, and rows of one length");
        // Each theme has its floors in this order: dark, bright, pool.
        var dark = FloorInfo.GetThemeFloor(words[1], isBright: false) is [var first, ..] ? first : throw new MMMapException($"no floors of {words[1]}");
        var map = new MMMapFile(lines[1].Length, lines.Length - 1);
        foreach (var cell in map.Coords)
        {
            var sign = lines[map.Rows - cell.Y][cell.X];
            var floor = dark + (cell.X + cell.Y) % 2;
            map[cell] = sign switch
            {
                '.' => new(floor),
                '~' => new(dark + 2),
                >= '1' and <= '9' when int.TryParse(words.ElementAtOrDefault(sign - '1' + 2), out var id) => new(floor, Monster: id),
                _ when ObjectSigns.Contains(sign) => new(floor, Objects[ObjectSigns.IndexOf(sign)]),
                _ when TagSigns.Contains(sign) => new(floor, Monster: TagSigns.IndexOf(sign) + 1),
                _ => throw new MMMapException($"the sign {sign} at {cell} means nothing"),
            };
        }
        return map;
    }
}
