/*
 * Paints the trophies and icons of the profile screens and registers them as the generator
 * "profile". Make lists the sprites for SpriteWriter. Icon and Trophy supply the path and a frame
 * centred on the origin, so the drawing code works in coordinates around 0,0. Parts that should
 * look joined overlap, and the part drawn last hides the seam.
 */
using Kiv.Forge.Drawing;
using SkiaSharp;
using static Kiv.Forge.Drawing.Palette;
using static Kiv.Forge.Drawing.Shapes;

namespace Kiv.Forge.Profile;

internal static class ProfileArt
{
    private static readonly Tone Silver = new(Rgb(0xFFFFFF), Rgb(0xD3DEEE), Rgb(0x8497BA));
    private static readonly Tone Bronze = new(Rgb(0xFFCBA0), Rgb(0xE0925A), Rgb(0xA2562F));

    /// <summary>
    /// The outline of "heart" is repeated in "like", so a change of shape has to be made in both.
    /// </summary>
    [Forge("profile", "tools/Forge/Drawing")]
    private static void Make(ForgeContext context) => SpriteWriter.Write(context,
    [
        Trophy(1, Bronze), Trophy(2, Silver), Trophy(3, Sun),
        Icon("heart", canvas => canvas.Toy(Svg("M0,29 C-44,2 -30,-30 -13,-26 C-6,-25 -2,-20 0,-15 C2,-20 6,-25 13,-26 C30,-30 44,2 0,29 Z"), Pink, 3, 4)),
        // These two are white, because the album colours them.
        Icon("like", canvas => canvas.Fill(Svg("M0,29 C-44,2 -30,-30 -13,-26 C-6,-25 -2,-20 0,-15 C2,-20 6,-25 13,-26 C30,-30 44,2 0,29 Z"), White)),
        Icon("views", DrawViews),
        Icon("pen", DrawPen), Icon("pin", DrawPin), Icon("eye", DrawEye), Icon("photo", DrawPhoto), Icon("bin", DrawBin),
    ]);

    private static Sprite Icon(string name, Action<SKCanvas> draw) => new($"ui/profile/{name}", draw) { Frame = new(-36, -36, 36, 36) };

    private static Sprite Trophy(int grade, Tone metal) => new($"ui/profile/trophy_{grade}", canvas =>
    {
        // The handles come before the cup, which then covers their ends.
        canvas.Toy(Tube("M-44,-46 C-80,-50 -76,4 -34,6 M44,-46 C80,-50 76,4 34,6", 10), metal, 3, 3);
        canvas.Toy(Svg("M-9,22 L9,22 L15,54 L-15,54 Z"), metal, 3, 3);
        canvas.Toy(Rect(-36, 48, 72, 22, 8), Grape, 3, 4);
        canvas.Toy(Svg("M-48,-60 L48,-60 C50,0 32,30 0,30 C-32,30 -50,0 -48,-60 Z"), metal, 3, 7);
        canvas.Toy(Rect(-54, -70, 108, 15, 7), metal, 3, 3);
        // Centres the row of stars: grade 3 puts them at -17, 0 and 17, grade 2 at -8.5 and 8.5.
        // Dividing by 2f matters, since whole numbers would turn the half step of grade 2 into 0.
        for (var star = 0; star < grade; star++)
            canvas.Fill(Star((star - (grade - 1) / 2f) * 17, 58, 7, 3.4f, 5), White);
    })
    { Frame = new(-80, -80, 80, 80) };

    private static void DrawPen(SKCanvas canvas)
    {
        // The pen is drawn upright with its tip down, and this turns everything that follows.
        using var turned = canvas.At(0, 0, 1, 45);
        canvas.Toy(Polygon(-10, 14, 10, 14, 0, 36), Cream, 3, 2);
        canvas.Toy(Rect(-10, -34, 20, 18, 6), Coral, 3, 3);
        // Last, because the barrel overlaps the tip by 2 units and the cap by 6 and hides both
        // joints.
        canvas.Toy(Rect(-10, -22, 20, 38, 2), Sun, 3, 3);
    }

    private static void DrawPin(SKCanvas canvas)
    {
        using var turned = canvas.At(0, 0, 1, 30);
        // The needle starts inside the head, which is drawn over it.
        canvas.Stroke(Line(0, 6, 0, 33), Ink, 5);
        canvas.Toy(Svg("M-14,-31 L14,-31 L10,-8 L21,9 L-21,9 L-10,-8 Z"), Coral, 3, 4);
    }

    private static void DrawEye(SKCanvas canvas)
    {
        canvas.Toy(Svg("M-32,0 C-16,-27 16,-27 32,0 C16,27 -16,27 -32,0 Z"), Foam, 3, 3);
        canvas.Toy(Circle(0, 0, 13), Blue, 3, 3);
        canvas.Fill(Circle(0, 0, 6), Ink);
    }

    private static void DrawViews(SKCanvas canvas)
    {
        canvas.Stroke(Svg("M-30,0 C-15,-25 15,-25 30,0 C15,25 -15,25 -30,0 Z"), White, 6);
        canvas.Fill(Circle(0, 0, 11), White);
    }

    private static void DrawPhoto(SKCanvas canvas)
    {
        canvas.Toy(Rect(-31, -26, 62, 52, 8), Foam, 3, 3);
        canvas.Fill(Polygon(-24, 18, -9, -6, 3, 10, 11, 1, 24, 18), Leaf);
        canvas.Fill(Circle(15, -12, 6), Sun);
    }

    private static void DrawBin(SKCanvas canvas)
    {
        canvas.Toy(Polygon(-21, -14, 21, -14, 16, 30, -16, 30), Coral, 3, 4);
        // Lid and handle are joined into one shape first, so no outline runs between them.
        canvas.Toy(Rect(-27, -25, 54, 11, 5).With(Rect(-9, -32, 18, 10, 4)), Coral, 3, 2);
        canvas.Stroke(Svg("M-7,-3 L-6,20 M7,-3 L6,20"), White, 3);
    }
}
