/*
 * Draws the mouths of a face from SVG path data, on the face's square of 256 units, where y grows
 * downward. Each shape first asks At for its centre and scale, except the wavy one, whose lengths
 * are fixed. Simple mouths go straight to the pen as lines, while Laugh and Wail hand an outline
 * and a tongue to Hole. Within a shape the order of calls matters, since later strokes cover
 * earlier ones.
 */
namespace Kiv.Forge.Characters.Faces;

/// <summary>Draws mouths around a point of the face.</summary>
internal sealed class Mouth(FacePen pen, float height)
{
    private const string Throat = "#7A1F3D";
    private const string Tongue = "#FF7C86";

    private readonly record struct Spot(float X, float Y, float Size);

    /// <summary>
    /// Size 1 gives a scale of 1.18, by which the shapes multiply most of their lengths. A positive
    /// lower moves the mouth down.
    /// </summary>
    private Spot At(float size, float lower = 0, float x = 128) => new(x, height + lower, size * 1.18f);

    public void Smile(float size = 1)
    {
        // A curve goes only halfway to its control point. At size 1 the corners lie 3.54 above the
        // centre and the control point 10.62 below, so the lip's lowest point is 3.54 below.
        var (x, y, s) = At(size);
        pen.Line($"M{x - 11 * s},{y - 3 * s} Q{x},{y + 9 * s} {x + 11 * s},{y - 3 * s}", 8.5f);
    }

    public void Cat(float size = 1)
    {
        var (x, y, s) = At(size);
        pen.Line($"M{x - 17 * s},{y - 4 * s} Q{x - 9 * s},{y + 9 * s} {x},{y - 2 * s} Q{x + 9 * s},{y + 9 * s} {x + 17 * s},{y - 4 * s}", 7.5f);
    }

    public void Laugh(float size, float lower)
    {
        var (x, y, s) = At(size, lower);
        var (width, depth) = (21 * s, 27 * s);
        // The tongue is centred at 92% of the depth and would reach past the lower lip, so it has
        // to be drawn within the outline.
        Hole($"M{x - width},{y - 7 * s} Q{x},{y - 2 * s} {x + width},{y - 7 * s} Q{x + width},{y + depth} {x},{y + depth} Q{x - width},{y + depth} {x - width},{y - 7 * s} Z",
            () => pen.Oval(x, y + depth * 0.92f, width * 0.72f, depth * 0.48f, Tongue));
    }

    public void Wail(float size, float lower)
    {
        var (x, y, s) = At(size, lower);
        var (width, depth) = (22 * s, 24 * s);
        Hole($"M{x - width},{y + depth * 0.7f} Q{x - width * 0.9f},{y - depth * 0.45f} {x},{y - depth * 0.45f} Q{x + width * 0.9f},{y - depth * 0.45f} {x + width},{y + depth * 0.7f} Q{x},{y + depth * 0.45f} {x - width},{y + depth * 0.7f} Z",
            () => pen.Oval(x, y + depth * 0.7f, width * 0.6f, depth * 0.42f, Tongue));
    }

    private void Hole(FormattableString outline, Action inside)
    {
        // The path is disposed when this method returns, so the inner drawing can't be put off
        // until later.
        using var path = FacePen.Path(outline);
        pen.Fill(path, Throat);
        pen.Stroke(path, 6, FacePen.Ink);
        pen.Within(path, inside);
    }

    public void Round(float size, float lower)
    {
        var (x, y, s) = At(size, lower);
        pen.RingedOval(x, y + 4 * s, 9 * s, 12 * s, Throat);
    }

    public void Frown(float size, float lower)
    {
        var (x, y, s) = At(size, lower);
        pen.Line($"M{x - 13 * s},{y + 7 * s} Q{x},{y - 8 * s} {x + 13 * s},{y + 7 * s}", 7.5f);
    }

    /// <summary>
    /// Each t mirrors the control point before it, so the arcs go up, down and up. Three arcs of 18
    /// lead from 101 to 155, centred on 128.
    /// </summary>
    public void Wavy(float lower) => pen.Line($"M101,{height + lower + 3} q9,-14 18,0 t18,0 t18,0", 8.5f);

    public void Grin()
    {
        var (x, y, s) = At(1);
        pen.Shape($"M{x - 18 * s},{y - 5 * s} Q{x},{y + s} {x + 20 * s},{y - 10 * s} Q{x + 18 * s},{y + 15 * s} {x - s},{y + 14 * s} Q{x - 15 * s},{y + 12 * s} {x - 18 * s},{y - 5 * s} Z", "#FFFFFF", FacePen.Ink, 6.5f);
    }

    public void Smug()
    {
        var (x, y, s) = At(1, x: 130);
        pen.Line($"M{x - 12 * s},{y + 4 * s} Q{x + 6 * s},{y + 9 * s} {x + 17 * s},{y - 7 * s}", 7.5f);
    }

    public void GrittedTeeth()
    {
        var (x, y, s) = At(1);
        var (width, tall) = (21 * s, 11 * s);
        using var white = FacePen.Paint("#FFFFFF");
        using var line = FacePen.StrokePaint(7, FacePen.Ink);
        pen.Canvas.DrawRoundRect(x - width, y - tall + 5, width * 2, tall * 2, tall * 0.75f, tall * 0.75f, white);
        pen.Canvas.DrawRoundRect(x - width, y - tall + 5, width * 2, tall * 2, tall * 0.75f, tall * 0.75f, line);
        // The box is centred on y + 5, where the horizontal line runs. The two upright lines stop
        // 2 units inside the box and divide it into six teeth.
        pen.Line($"M{x - width + 3},{y + 5} H{x + width - 3} M{x - width * 0.36f},{y - tall + 7} V{y + tall + 3} M{x + width * 0.36f},{y - tall + 7} V{y + tall + 3}", 4);
    }

    public void TongueOut(float lower)
    {
        var (x, y, s) = At(1, lower);
        // The tongue comes first, so that the line of the mouth covers its upper edge.
        pen.Shape($"M{x - 2},{y + 2} q0,18 10,18 q10,0 10,-20 Z", Tongue, FacePen.Ink, 5);
        pen.Line($"M{x - 16 * s},{y - 4 * s} Q{x},{y + 11 * s} {x + 18 * s},{y - 6 * s}", 7.5f);
    }
}
