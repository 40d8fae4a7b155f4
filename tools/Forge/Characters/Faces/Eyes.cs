/*
 * Draws the eyes, brows, cheeks and tears of a face through a pen, with sizes, places and colours
 * taken from a style. Positions are in units of a square cell whose middle is 128, and Y grows
 * downwards. Methods that take a side draw one eye, and Both calls such a method for each side.
 * Nothing is kept between calls, but later strokes cover earlier ones, so the caller chooses the
 * order.
 */
using SkiaSharp;

namespace Kiv.Forge.Characters.Faces;

/// <summary>Draws eyes and brows one at a time. A side of -1 is the eye on the left of the picture, and 1 is the other one.</summary>
internal sealed class Eyes(FacePen pen, FaceStyle style)
{
    private static readonly int[] Sides = [-1, 1];
    private const float Middle = 128;

    private float Height => style.EyePlace.Y;

    /// <summary>
    /// The style gives one distance from the middle, so the eyes always stand at equal distances
    /// from it.
    /// </summary>
    private float Place(int side) => Middle + side * style.EyePlace.X;

    public void Both(Action<int> draw) => Array.ForEach(Sides, draw);

    /// <param name="lid">How much of the eye is covered by its lid, from 0 to 1.</param>
    /// <param name="tilt">How many degrees the lid drops towards the nose.</param>
    public void Open(int side, float size = 1, float lid = 0, float tilt = 0, SKPoint look = default)
    {
        var (x, y) = (Place(side), Height);
        var (width, height) = (style.Eye.Width * size, style.Eye.Height * size);
        // The eye's height is measured from its centre, so a lid of 0 is at the top edge, 0.5 at
        // the centre and 1 at the bottom. A lid of 0.25 lies half a height above the centre.
        var lidPlace = y - height + 2 * height * lid;
        // The factor of side mirrors the slope. A positive tilt makes the end near the nose lower
        // on both eyes.
        var slope = -MathF.Tan(float.DegreesToRadians(tilt)) * side;
        // The outline of what stays visible below the lid. It is twice as wide and deep as the
        // eye, so only its slanted top cuts anything off.
        using var below = FacePen.Path(
            $"M{x - width * 2},{lidPlace - width * 2 * slope} L{x + width * 2},{lidPlace + width * 2 * slope} V{y + height * 2} H{x - width * 2} Z");
        if (lid > 0)
            pen.Within(below, () => Ball(x, y, width, height, look, lidPlace, lid));
        else
            Ball(x, y, width, height, look, float.MinValue, 0);

        // The edge of the lid is drawn after the clip has ended, since the clip would cut away
        // half of the line. Lashes appear only on an eye without a lid.
        if (lid > 0)
            pen.Line($"M{x - width * 1.12f},{lidPlace - width * 1.12f * slope} L{x + width * 1.12f},{lidPlace + width * 1.12f * slope}", 7);
        else if (style.HasLashes)
            Lashes(side, x, y, width, height);
    }

    private void Ball(float x, float y, float width, float height, SKPoint look, float lidPlace, float lid)
    {
        pen.Oval(x, y, width, height, FacePen.Ink);
        // The iris moves by only about half of the look, while the shines move by all of it. Its
        // lower edge is at 0.16 + 0.76 = 0.92 of the eye's height, so a dark rim remains when the
        // look is 0.
        var (irisX, irisY, irisHeight) = (x + look.X * 0.5f, y + height * 0.16f + look.Y * 0.4f, height * 0.76f);
        using var iris = FacePen.Paint(FacePen.Ink);
        // The first 0.38 of the gradient is plain ink and ends close to the eye's centre, so the
        // upper iris melts into the dark of the eye and the colour glows below.
        iris.Shader = SKShader.CreateLinearGradient(
            new(irisX, irisY - irisHeight), new(irisX, irisY + irisHeight),
            [SKColor.Parse(FacePen.Ink), SKColor.Parse(style.Iris), SKColor.Parse(style.PaleIris)], [0.38f, 0.72f, 1], SKShaderTileMode.Clamp);
        pen.Canvas.DrawOval(irisX, irisY, width * 0.80f, irisHeight, iris);

        var shineY = y - height * 0.40f + look.Y;
        // A lid pushes the large shine down, or it would be cut off. With a lid of 0.36 the edge
        // is at -0.28 heights, so the shine moves from -0.40 to 0.02. Lids up to 0.15 leave it in
        // place when the look is 0.
        pen.Oval(x - width * 0.30f + look.X, lid > 0 ? MathF.Max(shineY, lidPlace + height * 0.30f) : shineY, width * 0.40f, height * 0.32f, "#FFFFFF");
        pen.Oval(x + width * 0.36f + look.X, y + height * 0.42f + look.Y, width * 0.19f, width * 0.19f, "#FFFFFF", 0.95f);
    }

    private void Lashes(int side, float x, float y, float width, float height)
    {
        // Measures outwards from the nose, with 1 at the edge of the eye, so one set of numbers
        // serves both sides.
        float Out(float share) => x + side * width * share;
        pen.Line($"M{Out(0.55f)},{y - height * 0.80f} Q{Out(1)},{y - height * 0.78f} {Out(1.42f)},{y - height * 1.02f}", 6.5f);
        pen.Line($"M{Out(0.85f)},{y - height * 0.45f} Q{Out(1.2f)},{y - height * 0.42f} {Out(1.55f)},{y - height * 0.58f}", 5.5f);
    }

    /// <summary>Draws a closed eye as an arc. It bends up for a laughing face, and down for a resting one.</summary>
    public void Arc(int side, bool up, float width = 8.5f, float lower = 0)
    {
        var (x, y, half) = (Place(side), Height + lower, style.Eye.Width * 1.12f);
        // The sign flips the arc. With an eye height of 40 the bow is 24.8: the ends lie 13.6
        // below the centre and the peak 7.4 above it, since a quadratic curve goes only halfway to
        // its control point.
        var bow = style.Eye.Height * 0.62f * (up ? 1 : -1);
        pen.Line($"M{x - half},{y + bow * 0.55f} Q{x},{y - bow * 1.15f} {x + half},{y + bow * 0.55f}", width);
    }

    /// <summary>Draws eyes that are pressed shut, like arrows that point at the nose.</summary>
    public void Squeezed(float rise)
    {
        var size = style.Eye.Width;
        Both(side => pen.Line($"M{Place(side) + side * size},{Height - size * rise} L{Place(side) - side * size * 0.8f},{Height} L{Place(side) + side * size},{Height + size * rise}", 9));
    }

    public void Spiral(int side)
    {
        pen.RingedOval(Place(side), Height, style.Eye.Width * 1.38f, style.Eye.Width * 1.38f, "#FFFFFF");
        pen.Polyline(Enumerable.Range(0, 56).Select(i =>
        {
            var (sin, cos) = MathF.SinCos(i / 55f * 2.1f * MathF.Tau);
            // The radius grows evenly from 2 to 1.02 eye widths over 2.1 turns, which stays inside
            // the white oval of 1.38. Dividing by 55 lets the last of the 56 points reach the end.
            var radius = 2 + (style.Eye.Width * 1.02f - 2) * i / 55f;
            return new SKPoint(Place(side) + cos * radius, Height + sin * radius);
        }), 6);
    }

    public void Wide(int side)
    {
        pen.RingedOval(Place(side), Height, style.Eye.Width * 1.2f, style.Eye.Height * 1.12f, "#FFFFFF");
        pen.Oval(Place(side), Height + 2, style.Eye.Width * 0.42f, style.Eye.Width * 0.42f, FacePen.Ink);
    }

    public void Heart(int side)
    {
        // Hearts have a fixed size, whatever the style's eyes measure.
        const float Size = 1.28f;
        var (x, y) = (Place(side), Height);
        pen.Shape(
            $"M{x},{y + 15 * Size} C{x - 30 * Size},{y - 4 * Size} {x - 17 * Size},{y - 24 * Size} {x},{y - 9 * Size} C{x + 17 * Size},{y - 24 * Size} {x + 30 * Size},{y - 4 * Size} {x},{y + 15 * Size} Z",
            "#FF4D78", "#A8204F", 5);
        pen.Oval(x - 8 * Size, y - 7 * Size, 4 * Size, 3 * Size, "#FFFFFF");
    }

    public void Tear(int side)
    {
        const float Size = 1.25f;
        var (x, y) = (Place(side) + side * 8, Height + 24);
        pen.Shape(
            $"M{x},{y - 13 * Size} Q{x + 12 * Size},{y + 3 * Size} {x + 9 * Size},{y + 9 * Size} Q{x},{y + 19 * Size} {x - 9 * Size},{y + 9 * Size} Q{x - 12 * Size},{y + 3 * Size} {x},{y - 13 * Size} Z",
            "#8FE3FF", "#1577C9", 4);
        pen.Oval(x - 3 * Size, y + 5 * Size, 2.6f * Size, 4 * Size, "#FFFFFF");
    }

    /// <param name="tilt">How many degrees the brow drops towards the nose.</param>
    public void Brow(int side, float tilt, float lift = 0, float wider = 1)
    {
        // A width of 0 or less means no brows. The test is needed because wider is added below and
        // would give them a line again.
        if (style.BrowWidth <= 0)
            return;
        // Brows float 13 units above the eye. A negative lift lowers them, so -11 leaves a gap of
        // 2.
        var (x, y, half) = (Place(side), Height - style.Eye.Height - 13 - lift, style.Eye.Width * 0.95f);
        var slope = -MathF.Tan(float.DegreesToRadians(tilt)) * side;
        pen.Line($"M{x - half},{y - half * slope} Q{x},{y - 8} {x + half},{y + half * slope}", style.BrowWidth + wider, style.Brow);
    }

    public void Cheeks(float alpha = 0.5f, float size = 1) =>
        Both(side => pen.Oval(Middle + side * (style.EyePlace.X + 21), Height + style.Eye.Height + 6, 17 * size, 10.5f * size, style.Cheek, alpha));
}
