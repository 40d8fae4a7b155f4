/*
 * Composes a lobby picture for each chapter out of the room pieces and monster portraits. Make
 * loads the sprites of Rooms into a set, and Draw puts them on a stage by name, so a piece renamed
 * in Rooms must be renamed here too. Everything is painted from back to front: sea, floor and
 * wall, props, then monsters.
 */
using Kiv.Forge.Drawing;
using Kiv.Forge.Monsters;
using SkiaSharp;
using static Kiv.Forge.Drawing.Palette;
using static Kiv.Forge.Drawing.Shapes;

namespace Kiv.Forge.MonsterMode;

/// <summary>Pictures for the lobby. Each shows a corner of a chapter's rooms with the last boss, and two monsters that live there.</summary>
static class ChapterPictures
{
    /// <summary>
    /// Theme must be a letter that Rooms uses for its folders. The order of the rows gives the
    /// numbers chapter_1 to chapter_3, and the first name in Cast gets the large place in the
    /// middle.
    /// </summary>
    static readonly (char Theme, uint Sea, string[] Cast)[] Chapters =
    [
        ('f', 0x6FD6EE, ["big_huff", "blip", "lily"]), ('v', 0x3F9FDC, ["old_barnacle", "coco", "pearlie"]),
        ('c', 0x7F9CF0, ["queen_coralie", "smudge", "glim"]),
    ];

    [Forge("chapters", "tools/Forge/Drawing", "tools/Forge/Monsters", "tools/Forge/Characters", "tools/Forge/Skills/SignPen.cs")]
    static void Make(ForgeContext context)
    {
        var pieces = new SpriteSet(Rooms.Sprites());
        SpriteWriter.Write(context, Chapters.Select((chapter, i) =>
            new Sprite($"monstermode/ui/lobby/image/slice/chapter_{i + 1}", canvas =>
                Draw(new SpriteStage(canvas, pieces), chapter.Theme, Rgb(chapter.Sea), chapter.Cast))
                { Frame = new(-290, -190, 290, 190), Scale = 1.25f }));
    }

    static void Draw(SpriteStage stage, char theme, SKColor sea, string[] cast)
    {
        var (canvas, folder) = (stage.Canvas, $"monstermode/rooms/{theme}");
        canvas.Plump(Edges(-284, -110, 284, 184, 120), sea, 2, 4);
        canvas.Fill(Edges(-212, -100, 212, 156, 40), White.Alpha(.7f));
        for (int x = 0; x < 6; x++)
        {
            // Cells are 64 units apart, and the scale of 1.01 makes them overlap slightly to hide
            // seams. An odd x + y gives a bright cell and x * y % 3 its variant, so x 2, y 1 is
            // bright_2.
            for (int y = 0; y < 3; y++)
                stage.Put($"{folder}/{((x + y) % 2 == 0 ? "dark" : "bright")}_{x * y % 3}", x * 64 - 160, y * 64 - 24, 1.01f);
            stage.Put($"{folder}/wall", x * 64 - 160, -84);
        }
        canvas.Stroke(Svg("M-192,-52 V136 H192 V-52"), Outline(Wood), 4);
        stage.Put($"{folder}/tall", -240, 30, .72f);
        stage.Put($"{folder}/coral", 156, -24);
        stage.Put($"{folder}/rock", -158, -24);
        // Zip pairs names with places in order and stops at the shorter list, so a fourth name
        // would not be drawn. The boss comes first and the two smaller monsters overlap it.
        foreach (var (name, (x, y, size)) in cast.Zip([(0, -45, 290), (-115, 72, 150), (120, 72, 150)]))
        {
            using var portrait = MonsterForge.DrawPortrait(name);
            canvas.Fill(Oval(x, y + size * .3f, size * .3f, size * .08f), GroundShade.Alpha(.3f), 3);
            canvas.DrawBitmap(portrait, SKRect.Create(x - size / 2, y - size / 2, size, size), new SKSamplingOptions(SKFilterMode.Linear));
        }
    }
}
