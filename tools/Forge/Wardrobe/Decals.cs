/*
 * Draws small pictures with a clear background for clothes. Make writes each of them to a PNG,
 * while On draws those that an item's table row names, with their place and scale, for use in its
 * icon. Both go through Draw, which finds the painter by path, so one key is both the name of the
 * picture and its output path.
 */
using System.Globalization;
using System.Numerics;
using Kiv.Common;
using Kiv.Forge.Characters.Pictures;
using Kiv.Forge.Drawing;
using Kiv.Tables.Characters;
using SkiaSharp;
using static Kiv.Forge.Drawing.Palette;
using static Kiv.Forge.Drawing.Shapes;

namespace Kiv.Forge.Wardrobe;

/// <summary>Pictures that are printed on clothes. The part table says on which clothes, and at which place.</summary>
internal static class Decals
{
    private const int Size = 128;

    /// <summary>
    /// Keys must be in lower case, because On lowers the table's path before the lookup. A path
    /// without an entry here makes Draw throw.
    /// </summary>
    private static readonly Dictionary<string, Action<SKCanvas>> Pictures = new()
    {
        ["models/decals/smile"] = Smile, ["models/decals/wink"] = Wink, ["models/decals/plaster"] = Plaster, ["models/decals/heart"] = Heart,
    };

    /// <summary>
    /// The table is read at the first call of GetPart and then kept, so Make can run without it.
    /// </summary>
    private static readonly Lazy<CharacterPartTable> Parts = new(() =>
    {
        var table = new CharacterPartTable();
        table.LoadDataFromText(FolderTextSource.OfProject().Read("tables/json/characterpart")!);
        return table;
    });

    /// <summary>
    /// Searches the rows in order and throws when no row has this item.
    /// </summary>
    public static CharacterPartTable.CharacterPartData GetPart(int item) => Parts.Value.Rows.First(row => row.ItemID == item);

    /// <summary>The pictures that are printed on an item in its icon.</summary>
    public static IReadOnlyList<Decal> On(int item)
    {
        var row = GetPart(item);
        // An item has two places for pictures, and a place with an empty path is left out, so the
        // list holds none, one or two.
        return
        [
            .. new[] { (row.DecalTexturePath, row.DecalPosition, row.DecalScale), (row.Decal2TexturePath, row.Decal2Position, row.Decal2Scale) }
                .Where(decal => decal.Item1 != "").Select(decal => new Decal(Draw(decal.Item1.ToLowerInvariant()), Parse(decal.Item2), decal.Item3)),
        ];
    }

    [Forge("decals", "tools/Forge/Drawing")]
    private static void Make(ForgeContext context)
    {
        foreach (var path in Pictures.Keys)
        {
            using var picture = Draw(path);
            context.WritePng($"{path}.png", picture);
        }
    }

    /// <summary>
    /// "0.1,0.25" becomes (0.1, 0.25), with a point as the decimal sign whatever the machine's
    /// culture. Text that does not have exactly two parts gives (0, 0), but two parts that are not
    /// numbers throw.
    /// </summary>
    private static Vector2 Parse(string place) =>
        place.Split(',') is [var x, var y] ? new(float.Parse(x, CultureInfo.InvariantCulture), float.Parse(y, CultureInfo.InvariantCulture)) : default;

    /// <summary>
    /// Each call makes a new bitmap that belongs to the caller: Make disposes it after writing, and
    /// On hands it over inside the Decal.
    /// </summary>
    private static SKBitmap Draw(string path)
    {
        var bitmap = new SKBitmap(Size, Size);
        using var canvas = new SKCanvas(bitmap);
        canvas.Clear(SKColors.Transparent);
        // Painters draw around (0, 0), so their space runs from -64 to 64 both ways.
        canvas.Translate(Size / 2, Size / 2);
        Pictures[path](canvas);
        return bitmap;
    }

    private static void Smile(SKCanvas canvas)
    {
        Cheeks(canvas);
        canvas.Fill(Union(Oval(-22, -12, 8, 12), Oval(22, -12, 8, 12)), Ink);
        canvas.Fill(Union(Circle(-19, -17, 3.4f), Circle(25, -17, 3.4f)), White);
        canvas.Fill(Svg("M-20 12 Q0 18 20 12 Q18 38 0 38 Q-18 38 -20 12Z"), Ink);
        canvas.Fill(Oval(0, 32, 9, 5), Coral);
    }

    private static void Wink(SKCanvas canvas)
    {
        Cheeks(canvas);
        canvas.Fill(Oval(-22, -12, 8, 12), Ink);
        canvas.Fill(Circle(-19, -17, 3.4f), White);
        canvas.Stroke(Svg("M12 -10 Q22 -22 33 -10 M-16 16 Q0 32 16 16"), Ink, 7);
    }

    /// <summary>
    /// Comes first in both faces, so that eyes and mouth lie above the half-clear cheeks.
    /// </summary>
    private static void Cheeks(SKCanvas canvas) => canvas.Fill(Union(Oval(-38, 9, 11, 7), Oval(38, 9, 11, 7)), Coral.Base.Alpha(.65f));

    private static void Plaster(SKCanvas canvas)
    {
        // The turn lasts until the method ends, so all shapes below are given as if the plaster
        // lay level.
        using var tilt = canvas.Turned(-24, 0, 0);
        var strip = Rect(-54, -19, 108, 38, 19);
        canvas.Toy(strip, Sand, 5, 1);
        canvas.Fill(Rect(-18, -16, 36, 32, 4), Tangerine.Light);
        foreach (var (x, y) in new[] { (-8, -7), (8, -7), (-8, 7), (8, 7) })
            canvas.Fill(Circle(x, y, 2.8f), Tangerine.Dark);
    }

    private static void Heart(SKCanvas canvas)
    {
        var heart = Svg("M0 50 C-78 4 -55 -56 -18 -44 Q-6 -39 0 -27 Q6 -39 18 -44 C55 -56 78 4 0 50Z");
        canvas.Toy(heart, Sun, 6, 1);
        // The seam is the same outline shrunk towards the origin, so it follows the edge when the
        // heart's shape changes.
        canvas.Dashes(heart.Scaled(.74f, .74f, 0, 0), White, 5, 9, 8, SKStrokeCap.Round);
    }
}
