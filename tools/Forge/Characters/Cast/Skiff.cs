/*
 * Models a boy in a striped shirt, shorts and a paper-boat hat from simple solids. Build makes the
 * bare body, passes the same Figure through the Add methods, which append parts to it, and then
 * places the face. A Start call opens a part with its colour, and the shapes after it belong to
 * that part until the next Start, so the order of calls within a method matters.
 */
using System.Numerics;
using Kiv.Forge.Characters.Solids;
using static Kiv.Forge.Characters.Solids.Colours;

namespace Kiv.Forge.Characters.Cast;

/// <summary>A boy with a paper boat for a hat.</summary>
public static class Skiff
{
    private static readonly Vector3 Skin = Hex("#8A5636");
    private static readonly Vector3 Hair = Hex("#3B2A4A");
    private static readonly Vector3 Paper = Hex("#FFF9EC");
    private static readonly Vector3 Navy = Hex("#33507E");

    public static Figure Build(Vector3 cloth)
    {
        var body = new Body { Arm = Skin, Hand = Skin, Leg = Skin, Shoe = Hex("#E8F4FF"), Sole = Navy };
        var figure = body.Build();
        AddClothes(figure, cloth);
        AddHead(figure);
        AddHair(figure);
        AddBoat(figure, cloth);
        // The face is placed by hand: its height of 0.585 lies between the head's two balls at
        // 0.635 and 0.555. Move it along with them.
        figure.Face = new(new(0, 0.585f, 0), 0.300f, 0.285f);
        return figure;
    }

    private static void AddClothes(Figure figure, Vector3 cloth)
    {
        // Stripes repeat every 0.062 in height, with 0.027 of that in Paper. Adding 1 keeps the
        // remainder from going negative just below zero. At Y = 0.27, 1.27 % 0.062 is 0.030, which
        // is 0.001 from the middle of the band, so the point is Paper.
        Vector3 Striped(Vector3 point) => MathF.Abs((point.Y + 1) % 0.062f - 0.031f) < 0.0135f ? Paper : cloth;
        figure.Start("shirt", cloth, paint: Striped);
        figure.Ball(Bone.Chest, new(0, 0.285f, 0), new(0.114f, 0.110f, 0.100f), 0.05f);
        figure.Ball(Bone.Chest, new(0, 0.225f, 0), new(0.126f, 0.060f, 0.110f), 0.05f);
        foreach (var side in Body.Sides)
            figure.Ball(Body.Arms(side), new(side * 0.116f, 0.298f, 0), new(0.054f, 0.048f, 0.050f), 0.03f);
        figure.Start("shorts", Navy);
        figure.Ball(Bone.Pelvis, new(0, 0.170f, 0), new(0.134f, 0.056f, 0.116f), 0.05f);
        foreach (var side in Body.Sides)
            figure.Cone(Body.Legs(side), new(side * 0.070f, 0.160f, 0), new(side * 0.077f, 0.118f, 0), 0.070f, 0.074f, 0.035f);
        figure.Start("neckerchief", Hex("#FFD23F"), gloss: 0.6f);
        figure.Ring(Bone.Chest, new(0, 0.362f, 0.004f), 0.082f, 0.030f, 0.02f, new(10, 0, 0), new(1.1f, 1, 1));
        figure.Ball(Bone.Chest, new(0, 0.325f, 0.108f), new(0.030f, 0.036f, 0.022f), 0.02f);
    }

    private static void AddHead(Figure figure)
    {
        figure.Start("head", Skin, gloss: 0.35f, face: true);
        figure.Ball(Bone.Head, new(0, 0.635f, 0), new(0.272f, 0.235f, 0.245f), 0.05f);
        figure.Ball(Bone.Head, new(0, 0.555f, 0.015f), new(0.284f, 0.170f, 0.24f), 0.10f);
        foreach (var side in Body.Sides)
            figure.Ball(Bone.Head, new(side * 0.286f, 0.565f, -0.01f), new(0.040f, 0.054f, 0.034f), 0.02f);
    }

    /// <summary>Adds short curls all around the head.</summary>
    private static void AddHair(Figure figure)
    {
        figure.Start("hair", Hair, gloss: 0.6f, paint: point => Mix(Hair, Hex("#5A4270"), Step(0.62f, 0.84f, point.Y)));
        figure.Ball(Bone.Head, new(0, 0.665f, -0.030f), new(0.290f, 0.235f, 0.262f), 0.02f);
        // The two carving balls open the hair over the face and trim its lower edge. The curls
        // come after them.
        figure.Ball(Bone.Head, new(0, 0.50f, 0.22f), new(0.262f, 0.250f, 0.26f), 0.03f, carve: true);
        figure.Ball(Bone.Head, new(0, 0.36f, 0.10f), new(0.5f, 0.16f, 0.40f), 0.03f, carve: true);
        var skull = new Skull(new(0, 0.650f, -0.020f), new(0.285f, 0.235f, 0.260f));
        foreach (var (side, up) in new[] { (-52f, 22f), (-26f, 34f), (0f, 38f), (26f, 34f), (52f, 22f), (84f, 4f), (-84f, 4f), (112f, -22f), (-112f, -22f),
            (142f, -38f), (-142f, -38f), (180f, -42f), (180f, -4f), (140f, 4f), (-140f, 4f) })
            figure.Ball(Bone.Head, skull.At(new(side, up)), new(0.070f), 0.02f);
    }

    private static void AddBoat(Figure figure, Vector3 cloth)
    {
        // The disc on the front has the cloth's colour. Its centre and radius are repeated in
        // print, so change both together. Elsewhere the tone shifts across X = 0 like a fold.
        figure.Start("sail", Paper, gloss: 0.4f, paint: point =>
            point.Z > 0 && new Vector2(point.X, point.Y - 1.005f).Length() < 0.042f ? cloth
                : Mix(Hex("#E3E9F5"), Paper, Step(-0.012f, 0.012f, point.X)), print: new(0, 1.005f, 0.042f));
        figure.Box(Bone.Hair, new(0, 0.885f, -0.01f), new(0.172f, 0.172f, 0.060f), 0.020f, 0.01f, new(0, 0, 45));
        // Cuts away the lower half of the turned square, which leaves a triangular sail above the
        // hull.
        figure.Box(Bone.Hair, new(0, 0.70f, 0), new(0.5f, 0.175f, 0.5f), 0.01f, 0.01f, carve: true);
        figure.Start("hull", Paper, gloss: 0.4f, paint: point =>
        {
            // The stripe follows the curved side of the boat.
            var height = point.Y - 0.868f - 0.86f * point.X * point.X;
            // The middle of the stripe rises from 0.868 at X = 0 to about 0.945 at X = 0.3,
            // following the bend of the curves below. Reshaping them needs new numbers here.
            return MathF.Abs(height) < 0.019f ? cloth : Paper;
        });
        // Runs for -1 and 1 only: two sides that bulge to the front and back and share both end
        // points, which closes the hull.
        for (var i = -1; i <= 1; i += 2)
            figure.Curve(Bone.Hair, new(-0.385f, 1.000f, -0.01f), new(0, 0.75f, -0.01f + i * 0.17f), new(0.385f, 1.000f, -0.01f), 0.028f,
                0.082f, 0.028f, 0.04f);
    }
}
