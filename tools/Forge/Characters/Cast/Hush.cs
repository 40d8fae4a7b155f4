/*
 * Makes a jellyfish girl: a dress with a frill, a plain head, and over it a hollow bell with
 * painted lights, a beaded rim and trailing ribbons. Build creates the base figure through Body,
 * hands it to four steps that add their parts to it, and sets the Face last. The frill and the rim
 * are circles of overlapping balls that hide edges cut by a carving box, so a box and its circle
 * need to be changed together.
 */
using System.Numerics;
using Kiv.Forge.Characters.Solids;
using static Kiv.Forge.Characters.Solids.Colours;

namespace Kiv.Forge.Characters.Cast;

/// <summary>A jellyfish girl who drifts by and says nothing.</summary>
public static class Hush
{
    private static readonly Vector3 Skin = Hex("#F7EDFF");
    private static readonly Vector3 Bell = Hex("#CDB8FF");
    private static readonly Vector3 Pale = Hex("#F3ECFF");

    public static Figure Build(Vector3 cloth)
    {
        var body = new Body { Arm = Skin, Hand = Skin, Leg = Skin, Shoe = Bell, ArmRadius = 0.031f, HandRadius = 0.043f, LegRadius = 0.046f,
            ShoulderSide = 0.090f };
        var figure = body.Build();
        AddDress(figure, cloth);
        AddHead(figure);
        AddBell(figure, cloth);
        AddRibbons(figure);
        figure.Face = new(new(0, 0.560f, 0), 0.290f, 0.27f);
        return figure;
    }

    private static void AddDress(Figure figure, Vector3 cloth)
    {
        figure.Start("dress", cloth, gloss: 0.6f, print: new(0, 0.230f, 0.056f));
        figure.Cone(Bone.Chest, new(0, 0.320f, 0), new(0, 0.190f, 0), 0.074f, 0.138f, 0.03f);
        // Cuts the dress off at y = 0.02 + 0.125 = 0.145, which is the height of the frill's
        // balls.
        figure.Box(Bone.Chest, new(0, 0.02f, 0), new(0.5f, 0.125f, 0.5f), 0.01f, 0.03f, carve: true);
        figure.Start("frill", Pale, gloss: 0.6f);
        for (var i = 0; i < 10; i++)
        {
            // The half step puts the first ball at 18 degrees and the rest 36 degrees apart, so
            // the front has a gap between two balls. Neighbours are about 0.079 apart and 0.092
            // wide, so they overlap into a closed frill.
            var (sin, cos) = MathF.SinCos((i + 0.5f) * MathF.Tau / 10);
            figure.Ball(Bone.Chest, new(sin * 0.128f, 0.145f, cos * 0.128f), new(0.046f, 0.026f, 0.046f), 0.014f);
        }
    }

    private static void AddHead(Figure figure)
    {
        figure.Start("head", Skin, gloss: 0.5f, face: true);
        figure.Ball(Bone.Head, new(0, 0.620f, 0), new(0.252f, 0.225f, 0.232f), 0.05f);
        figure.Ball(Bone.Head, new(0, 0.540f, 0.010f), new(0.262f, 0.155f, 0.228f), 0.10f);
    }

    private static void AddBell(Figure figure, Vector3 cloth)
    {
        // The bell's colour is worked out per point. The angle around the bell is split into ten
        // equal cells, and turn runs from -0.5 to 0.5 across a cell with the light at 0. Adding 1
        // before the remainder keeps the value positive, as % in C# keeps the sign.
        figure.Start("bell", Bell, gloss: 1, paint: point =>
        {
            // Draws a string of lights around the bell.
            var turn = (MathF.Atan2(point.X, point.Z + 0.01f) / MathF.Tau + 1) * 10 % 1 - 0.5f;
            // Turns the share of a cell into a length: a tenth of the way around a radius of about
            // 0.3375 is 0.212. Both axes then use the same unit and the lights come out round. The
            // string lies at y = 0.800 and rises slightly towards the front.
            var light = new Vector2(turn * 0.212f, point.Y - 0.800f - 0.10f * point.Z);
            return light.Length() < 0.036f ? cloth : Mix(Pale, Bell, Step(0.66f, 0.96f, point.Y));
        });
        figure.Ball(Bone.Head, new(0, 0.690f, -0.010f), new(0.345f, 0.335f, 0.330f), 0.02f);
        // Hollows out the bell below y = 0.685 or so, tilted by 6 degrees so that the opening is
        // higher over the face.
        figure.Box(Bone.Head, new(0, 0.30f, 0), new(0.7f, 0.385f, 0.7f), 0.01f, 0.03f, new(-6, 0, 0), carve: true);
        figure.Start("rim", Pale, gloss: 0.9f);
        for (var i = 0; i < 12; i++)
        {
            var (sin, cos) = MathF.SinCos((i + 0.5f) * MathF.Tau / 12);
            // The cosine lifts the front and lowers the back by up to 0.034 over a depth of 0.298,
            // a slope of about 6.5 degrees that follows the tilted cut.
            figure.Ball(Bone.Head, new(sin * 0.312f, 0.688f + cos * 0.034f, cos * 0.298f - 0.010f), new(0.088f, 0.050f, 0.088f), 0.015f);
        }
    }

    /// <summary>Adds ribbons that hang down in waves.</summary>
    private static void AddRibbons(Figure figure)
    {
        foreach (var side in Body.Sides)
            for (var i = 0; i < 2; i++)
            {
                var root = new Vector3(side * (0.275f - i * 0.12f), 0.67f, -0.08f - i * 0.16f);
                // Gives a point at a distance below the root. Multiplying x by side mirrors the
                // waves, so a positive x leads outwards on both sides.
                Vector3 Down(float x, float y) => root + new Vector3(side * x, -y, -0.04f);
                figure.Start("ribbon", Bell, gloss: 0.8f, paint: point => Mix(Hex("#A98BFF"), Pale, Step(0.26f, 0.62f, point.Y)));
                figure.Curve(Body.Ears(side), root, Down(0.11f, 0.07f), Down(0.03f, 0.17f), 0.026f, 0.040f, 0.032f);
                // Starts at the point and thickness where the first curve ends, 0.032, so the two
                // read as one ribbon. The inner ribbon, i = 1, is 0.04 shorter.
                figure.Curve(Body.Ears(side), Down(0.03f, 0.17f), Down(-0.05f, 0.26f), Down(0.065f, 0.37f - i * 0.04f), 0.032f, 0.040f, 0.014f);
            }
    }
}
