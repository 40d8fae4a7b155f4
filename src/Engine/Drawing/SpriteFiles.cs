using System.Globalization;
using System.Numerics;
using Kiv.Engine.Content;

namespace Kiv.Engine.Drawing;

/// <summary>
/// Loads textures and sprites. A file "box.sprite" beside "box.png" can describe the sprite: <c>pivot=0.5,0 border=12,12,12,12
/// density=128</c>. The border's values are left, bottom, right and top in pixels. The density is the number of pixels per world unit.
/// <c>outset=40</c> is the width of the space for shadows.
/// </summary>
internal static class SpriteFiles
{
    private const string Pictures = ".png .webp .jpg";

    public static void AddLoaders(Resources resources)
    {
        resources.AddLoader(Pictures, (path, file) => Texture.FromFile(path, file));
        resources.AddLoader(path => resources.Load<Texture>(path) is { } texture
            ? Describe(new Sprite(texture), path, resources.ReadFile(path, ".sprite")) : null);
    }

    private static Sprite Describe(Sprite sprite, string path, byte[]? file)
    {
        if (file == null)
            return sprite;
        var pivot = sprite.Pivot;
        var border = sprite.Border;
        var density = sprite.PixelsPerUnit;
        var outset = sprite.Outset;
        foreach (var word in new TextResource(file).Text.Split((char[]?)null, StringSplitOptions.RemoveEmptyEntries))
        {
            var parts = word.Split('=');
            var values = parts[^1].Split(',').Select(number => float.Parse(number, CultureInfo.InvariantCulture)).ToArray();
            switch (parts[0], values.Length)
            {
                case ("pivot", 2):
                    pivot = new Vector2(values[0], values[1]);
                    break;
                case ("border", 1):
                    border = new Border(values[0], values[0], values[0], values[0]);
                    break;
                case ("border", 4):
                    border = new Border(values[0], values[1], values[2], values[3]);
                    break;
                case ("density", 1):
                    density = values[0];
                    break;
                case ("outset", 1):
                    outset = values[0];
                    break;
                default:
                    throw new FormatException($"{path}.sprite: '{word}' should be pivot=X,Y, border=LEFT,BOTTOM,RIGHT,TOP, density=PIXELS or outset=PIXELS");
            }
        }
        return new Sprite(sprite.Texture, sprite.Area) { Pivot = pivot, Border = border, PixelsPerUnit = density, Outset = outset };
    }
}
