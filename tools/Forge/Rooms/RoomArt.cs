using Kiv.Forge.Drawing;
using SkiaSharp;
using static Kiv.Forge.Drawing.Palette;
using static Kiv.Forge.Drawing.Shapes;

namespace Kiv.Forge.Rooms;

internal static class RoomArt
{
    [Forge("rooms", "tools/Forge/Drawing")]
    private static void Make(ForgeContext context) => SpriteWriter.Write(context, [new Sprite("ui/rooms/raft", DrawRaft) { Frame = new(-138, -62, 138, 62) }]);

    /// <summary>Draws the swimming ring around a player's place. It is grey, since the room tints it in the team's colour.</summary>
    private static void DrawRaft(SKCanvas canvas)
    {
        canvas.Fill(Oval(0, 10, 132, 47), Rgb(0x000000, .22f), 3);
        canvas.Fill(Oval(0, 3, 128, 52), Rgb(0x6A6A78));
        canvas.Fill(Oval(0, 3, 125, 49), Rgb(0xC4C4CC));
        canvas.Fill(Oval(0, -4, 122, 42), White);
        canvas.Fill(Oval(0, -5, 103, 33), Rgb(0xB0B0BA));
        canvas.Fill(Oval(0, -2, 99, 29), Rgb(0xDADAE0));
    }
}
