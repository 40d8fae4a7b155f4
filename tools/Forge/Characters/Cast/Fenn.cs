/*
 * Builds a fox in a raincoat as a Figure made of simple solids, coloured by the caller's cloth.
 * Build lets Body make the base figure, then passes that one figure through the coat, tail, head
 * and hood steps, which add to it in place, and finally sets its Face. Within a step, Start opens
 * a named part and the shapes after it belong to that part until the next Start, so the order of
 * calls decides what gets which colour. Paint callbacks choose a colour from a point's position,
 * with y up and positive z towards the face.
 */
using System.Numerics;
using Kiv.Forge.Characters.Solids;
using static Kiv.Forge.Characters.Solids.Colours;

namespace Kiv.Forge.Characters.Cast;

/// <summary>A fox who never goes out without a raincoat.</summary>
public static class Fenn
{
    private static readonly Vector3 Fur = Hex("#F08A3C");
    private static readonly Vector3 Cream = Hex("#FFF0DE");
    private static readonly Vector3 Paw = Hex("#7A4632");

    public static Figure Build(Vector3 cloth)
    {
        var body = new Body { Arm = cloth, Hand = Paw, Leg = Fur, Shoe = Hex("#FFD23F"), Sole = Cream, ArmRadius = 0.042f, HandRadius = 0.044f };
        var figure = body.Build();
        AddCoat(figure, cloth);
        AddTail(figure);
        AddHead(figure);
        AddHood(figure, cloth);
        figure.Face = new(new(0, 0.575f, 0), 0.285f, 0.28f);
        return figure;
    }

    private static void AddCoat(Figure figure, Vector3 cloth)
    {
        figure.Start("coat", cloth, gloss: 0.9f);
        figure.Cone(Bone.Chest, new(0, 0.320f, 0), new(0, 0.180f, 0), 0.088f, 0.150f, 0.03f);
        // Cuts the rounded underside off the coat's cone. Its sizes count from the centre, so the
        // cut reaches y = 0.118, just under the hem ring at 0.128, which covers the edge.
        figure.Box(Bone.Chest, new(0, 0, 0), new(0.5f, 0.118f, 0.5f), 0.01f, 0.03f, carve: true);
        // Uses the same darkening factors as the lining in AddHood, so that hem and lining match
        // for any cloth.
        figure.Start("hem", cloth * new Vector3(0.90f, 0.87f, 0.95f), gloss: 0.6f);
        figure.Ring(Bone.Chest, new(0, 0.128f, 0), 0.142f, 0.017f, 0.01f);
        figure.Start("buttons", Hex("#FFD23F"), gloss: 1);
        // The coat widens downwards, so the lower button must sit further forward: the first is at
        // y 0.285, z 0.112 and the second at y 0.210, z 0.136.
        for (var i = 0; i < 2; i++)
            figure.Ball(Bone.Chest, new(0, 0.285f - i * 0.075f, 0.112f + i * 0.024f), new(0.022f, 0.022f, 0.014f), 0.01f);
    }

    private static void AddTail(Figure figure)
    {
        // The border between the colours slopes with z. It lies at y = 0.335 where z is -0.30, so
        // the end of the curve at y 0.42 is cream, and at 0.275 where z is -0.10, so the root at y
        // 0.16 stays fur.
        figure.Start("tail", Fur, gloss: 0.4f, paint: point => point.Y > 0.335f - (point.Z + 0.30f) * 0.3f ? Cream : Fur);
        figure.Curve(Bone.Tail, new(0, 0.16f, -0.10f), new(0.10f, 0.08f, -0.34f), new(0.16f, 0.42f, -0.30f), 0.045f, 0.110f, 0.035f);
    }

    private static void AddHead(Figure figure)
    {
        figure.Start("head", Fur, gloss: 0.3f, face: true, paint: point =>
        {
            // Cream cheeks that meet in the middle below the eyes.
            var border = 0.540f + 0.045f * Step(0.05f, 0.20f, MathF.Abs(point.X)) - 0.05f * Step(0.20f, 0.30f, MathF.Abs(point.X));
            // Limits the cream to the front half, since the border depends on x and y alone and
            // would otherwise run around the back of the head too.
            return point.Z > 0 && point.Y < border ? Cream : Fur;
        });
        figure.Ball(Bone.Head, new(0, 0.635f, 0), new(0.270f, 0.235f, 0.245f), 0.05f);
        figure.Ball(Bone.Head, new(0, 0.555f, 0.010f), new(0.288f, 0.162f, 0.235f), 0.10f);
        figure.Start("muzzle", Cream, gloss: 0.35f, face: true);
        figure.Ball(Bone.Head, new(0, 0.508f, 0.212f), new(0.086f, 0.066f, 0.080f), 0.04f);
        figure.Start("nose", Hex("#3A2235"), gloss: 1);
        figure.Ball(Bone.Head, new(0, 0.558f, 0.286f), new(0.036f, 0.026f, 0.024f), 0.01f);
    }

    private static void AddHood(Figure figure, Vector3 cloth)
    {
        // Shared by the paint test and the carving ball below, so the darker lining follows the
        // hole when either value changes. Dividing by size makes the hole's surface lie at length
        // 1, and the lining reaches out to 1.10: beside the centre, x = 0.265 gives 1.05 and is
        // lining, while x = 0.28 gives 1.11 and is plain cloth.
        var (opening, size) = (new Vector3(0, 0.560f, 0.27f), new Vector3(0.252f, 0.215f, 0.20f));
        figure.Start("hood", cloth, gloss: 0.9f, paint: point =>
            point.Z > 0.02f && ((point - opening) / size).Length() < 1.10f ? cloth * new Vector3(0.90f, 0.87f, 0.95f) : cloth, print: new(0, 0.838f, 0.060f));
        figure.Ball(Bone.Head, new(0, 0.640f, -0.015f), new(0.322f, 0.262f, 0.288f), 0.03f);
        figure.Ball(Bone.Head, new(0, 0.540f, 0), new(0.300f, 0.170f, 0.265f), 0.08f);
        figure.Ball(Bone.Head, opening, size, 0.035f, carve: true);
        foreach (var side in Body.Sides)
        {
            figure.Start("ear", cloth, gloss: 0.9f);
            figure.Cone(Body.Ears(side), new(side * 0.185f, 0.815f, 0), new(side * 0.255f, 0.985f, 0), 0.104f, 0.056f, 0.02f);
            // Shares the outer ear's bone so that the two move together. It sits forward to show
            // through: at the base its front lies at z 0.066 + 0.050 = 0.116, beyond the outer
            // ear's radius of 0.104.
            figure.Start("inner ear", Cream, gloss: 0.4f);
            figure.Cone(Body.Ears(side), new(side * 0.192f, 0.845f, 0.066f), new(side * 0.243f, 0.965f, 0.046f), 0.050f, 0.026f, 0.02f);
        }
    }
}
