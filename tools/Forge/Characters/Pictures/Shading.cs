using System.Numerics;
using Kiv.Forge.Characters.Surfaces;
using static Kiv.Forge.Characters.Solids.Colours;

namespace Kiv.Forge.Characters.Pictures;

/// <summary>Lights a colour in three steps with soft edges.</summary>
public static class Shading
{
    private static readonly Vector3 Up = Vector3.Normalize(new(0, 1, 0.28f));
    private static readonly Vector3 UpperLeft = Vector3.Normalize(new(-0.5f, 0.72f, 0.48f));
    private static readonly Vector3 Spot = Vector3.Normalize(new(-0.42f, 0.66f, 0.62f));
    private static readonly Vector3 WaterLight = new(0.62f, 0.72f, 1);
    private static readonly Vector3 WarmWhite = new(1, 0.975f, 0.87f);
    private static readonly Vector3 Ink = Hex("#22304D");

    /// <summary>Lighting that is fixed to the figure, so that it can be baked into vertex colours.</summary>
    public static Vector3 Baked(Vector3 colour, in SurfacePoint point, float gloss)
    {
        var lit = Lit(colour, Value(Skylight(point.Normal), point), point);
        // A second highlight on the back; the two are never visible together.
        var spot = MathF.Max(Vector3.Dot(point.Normal, Spot), Vector3.Dot(point.Normal, -Spot with { Y = Spot.Y }));
        return Glossed(lit, spot, point.Open, gloss);
    }

    /// <summary>Adds light from the upper left of the picture.</summary>
    /// <param name="seen">The normal, relative to the camera.</param>
    public static Vector3 Live(Vector3 colour, in SurfacePoint point, Vector3 seen, float gloss)
    {
        var key = 0.5f + 0.5f * Vector3.Dot(seen, UpperLeft);
        var lit = Lit(colour, Value(Mix(Skylight(point.Normal), key, 0.55f), point), point);
        lit = Glossed(lit, Vector3.Dot(seen, Spot), point.Open, gloss);
        var rim = Step(0.55f, 0.95f, 1 - seen.Z) * Step(0, 0.7f, seen.X * 0.7f - seen.Y * 0.35f) * point.Open;
        return Mix(lit, Mix(colour, WarmWhite, 0.55f), rim * 0.28f * gloss);
    }

    /// <summary>The colour of the line around something in this colour.</summary>
    public static Vector3 Line(Vector3 colour) => Mix(Shaded(colour, 0.9f) * 0.62f, Ink, 0.70f);

    private static float Skylight(Vector3 normal) => 0.60f + 0.40f * Vector3.Dot(normal, Up);

    private static float Value(float light, in SurfacePoint point) => light * Mix(0.66f, 1, point.Sky) * Mix(0.50f, 1, point.Open);

    private static Vector3 Lit(Vector3 colour, float value, in SurfacePoint point)
    {
        var deep = 1 - Step(0.12f, 0.36f, value);
        var lit = Mix(Shaded(colour, deep * 0.8f), colour, Step(0.38f, 0.54f, value));
        lit = Mix(lit, Mix(colour, WarmWhite, 0.30f), Step(0.80f, 0.92f, value));
        var below = Math.Clamp(-point.Normal.Y, 0, 1) * point.Open;
        return Mix(lit, lit * 0.8f + WaterLight * 0.2f, below * 0.45f);
    }

    // Shadows are violet, but rosy on warm colours, since violet skin looks ill.
    private static Vector3 Shaded(Vector3 colour, float deep)
    {
        var shade = colour * Mix(new Vector3(0.74f, 0.72f, 0.92f), new(0.90f, 0.70f, 0.76f), Step(0, 0.30f, colour.X - colour.Z));
        return Mix(shade, shade * new Vector3(0.78f, 0.66f, 0.86f), deep);
    }

    private static Vector3 Glossed(Vector3 lit, float spot, float open, float gloss) =>
        Mix(lit, new(1, 1, 0.97f), Step(0.955f, 0.985f, spot) * gloss * open * 0.62f);
}
