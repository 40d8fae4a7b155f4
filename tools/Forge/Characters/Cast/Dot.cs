/*
 * Builds the ladybird girl from the shared body, then adds dress and wing cases, the umbrella on
 * her back, the head with its hair, and the feelers. Body.Build comes first, because it creates
 * the figure that the Add methods extend. The cloth colour goes to the wing cases, the umbrella
 * and the feeler balls. The dark hair colour also serves for legs, dress, feelers and spots, so a
 * change to it shows in all of these.
 */
using System.Numerics;
using Kiv.Forge.Characters.Solids;
using static Kiv.Forge.Characters.Solids.Colours;

namespace Kiv.Forge.Characters.Cast;

/// <summary>A ladybird girl, never without her umbrella.</summary>
public static class Dot
{
    private static readonly Vector3 Skin = Hex("#FFCB9E");
    private static readonly Vector3 Hair = Hex("#22304D");
    private static readonly Vector3 Cream = Hex("#FFF9EC");

    public static Figure Build(Vector3 cloth)
    {
        // Sole is set, so the lowest 0.026 of the yellow shoes turns cream.
        var body = new Body { Arm = Skin, Hand = Skin, Leg = Hair, Shoe = Hex("#FFD23F"), Sole = Cream, ArmRadius = 0.033f, HandRadius = 0.046f,
            LegRadius = 0.050f, ShoulderSide = 0.095f };
        var figure = body.Build();
        AddClothes(figure, cloth);
        AddUmbrella(figure, cloth);
        AddHead(figure);
        AddFeelers(figure, cloth);
        figure.Face = new(new(0, 0.585f, 0), 0.300f, 0.28f);
        return figure;
    }

    private static void AddClothes(Figure figure, Vector3 cloth)
    {
        figure.Start("dress", Hair, gloss: 0.5f, print: new(0, 0.235f, 0.056f));
        figure.Cone(Bone.Chest, new(0, 0.320f, 0), new(0, 0.175f, 0), 0.080f, 0.132f, 0.03f);
        // Cuts the skirt off flat at 0.02 + 0.115 = 0.135. Without it the cone would end in a
        // round bulge between the legs.
        figure.Box(Bone.Chest, new(0, 0.02f, 0), new(0.5f, 0.115f, 0.5f), 0.01f, 0.03f, carve: true);
        figure.Start("collar", Cream, gloss: 0.5f);
        foreach (var side in Body.Sides)
            figure.Ball(Bone.Chest, new(side * 0.055f, 0.345f, 0.070f), new(0.062f, 0.024f, 0.050f), 0.01f, new(20, 0, side * -14));

        // The wings are half open, so that they are visible from the front as well.
        foreach (var side in Body.Sides)
        {
            // Mirrored by side, as is the turn of the ball below, so the two cases open away from
            // each other.
            var middle = new Vector3(side * 0.112f, 0.245f, -0.085f);
            // Spots are given for one side only, and MathF.Abs mirrors them onto the other. The
            // test ignores z, so a spot goes through the case and shows on its front and back.
            figure.Start("wing case", cloth, gloss: 1, paint: point =>
            {
                foreach (var (x, y) in new[] { (0.150f, 0.305f), (0.205f, 0.225f), (0.125f, 0.175f), (0.070f, 0.250f) })
                    if (new Vector2(MathF.Abs(point.X) - x, point.Y - y).Length() < 0.030f)
                        return Hair;
                return cloth;
            });
            figure.Ball(Bone.Chest, middle, new(0.122f, 0.152f, 0.078f), 0.02f, new(0, side * -24, side * 16));
        }
    }

    private static void AddUmbrella(Figure figure, Vector3 cloth)
    {
        // The umbrella lies aslant behind the back, with its tip low on the left and its handle up
        // at the right shoulder.
        var (tip, top) = (new Vector3(0.19f, 0.100f, -0.215f), new Vector3(-0.12f, 0.385f, -0.215f));
        // Turns a share of the length into a place: 0 is the tip, 1 the top. Lerp doesn't clamp,
        // so On(1.16) lies beyond the top, which the hook of the handle relies on.
        Vector3 On(float share) => Vector3.Lerp(tip, top, share);
        figure.Start("umbrella", cloth, gloss: 0.8f, paint: point => Stripe(point.Y - On(0.5f).Y, point.Z + 0.215f, 2, 0.5f) > 0.40f ? Cream : cloth);
        // The folded cloth widens from the tip up to 0.74 of the length, where the handle takes
        // over.
        figure.Cone(Bone.Chest, On(0.08f), On(0.74f), 0.018f, 0.056f, 0.01f);
        figure.Start("handle", Hex("#B98A54"), gloss: 0.8f);
        figure.Cone(Bone.Chest, On(0.74f), On(1), 0.016f, 0.016f, 0.01f);
        // The hook leaves the top, bends through a place beyond it, and comes back 0.075 to the
        // side.
        figure.Curve(Bone.Chest, On(1), On(1.16f) + new Vector3(0, 0.02f, 0), On(1) + new Vector3(0.075f, 0.01f, 0), 0.016f, 0.018f, 0.016f);
    }

    private static void AddHead(Figure figure)
    {
        figure.Start("head", Skin, gloss: 0.35f, face: true);
        figure.Ball(Bone.Head, new(0, 0.635f, 0), new(0.268f, 0.235f, 0.245f), 0.05f);
        figure.Ball(Bone.Head, new(0, 0.555f, 0.015f), new(0.280f, 0.170f, 0.24f), 0.10f);

        // Hair grows lighter from y = 0.58 to 0.86. The fringe uses the same function, so its
        // colour matches the hair behind it at every height.
        Vector3 Shine(Vector3 point) => Mix(Hair, Hex("#3A5288"), Step(0.58f, 0.86f, point.Y));
        figure.Start("hair", Hair, gloss: 0.7f, paint: Shine);
        // The hair is thick where the face begins, so that it meets the cheeks at a clear edge.
        figure.Ball(Bone.Head, new(0, 0.650f, -0.015f), new(0.308f, 0.256f, 0.290f), 0.02f);
        figure.Ball(Bone.Head, new(0, 0.520f, -0.005f), new(0.314f, 0.150f, 0.292f), 0.08f);
        // Opens the hair at the front, so that the face shows.
        figure.Ball(Bone.Head, new(0, 0.505f, 0.24f), new(0.246f, 0.240f, 0.26f), 0.03f, carve: true);
        // Cuts the hair off straight at 0.28 + 0.135 = 0.415, which makes it a bob.
        figure.Box(Bone.Head, new(0, 0.28f, 0), new(0.5f, 0.135f, 0.5f), 0.01f, 0.04f, carve: true);
        // A straight fringe of five soft locks.
        var skull = new Skull(new(0, 0.630f, 0), new(0.280f, 0.245f, 0.258f));
        // The outer locks come first and the middle one last.
        foreach (var i in (int[])[-2, 2, -1, 1, 0])
        {
            figure.Start("fringe", Hair, gloss: 0.7f, paint: Shine);
            // The locks fan out: each ends at twice the sideways angle where it begins, and the
            // outer ones reach lower. Lock -2 runs from (-24, 74) to (-48, 15), the middle one
            // from (0, 74) to (0, 21).
            figure.Lock(Bone.Head, skull, new(i * 12, 74), new(i * 24, 21 - Math.Abs(i) * 3), 0.05f, 0.064f, 0.030f, 1, 1.05f);
        }
    }

    private static void AddFeelers(Figure figure, Vector3 cloth)
    {
        // The feelers hang on the ear bones, so they move with whatever moves the ears.
        foreach (var side in Body.Sides)
        {
            figure.Start("feeler", Hair, gloss: 0.6f);
            figure.Curve(Body.Ears(side), new(side * 0.085f, 0.870f, 0.02f), new(side * 0.095f, 1.00f, 0.03f), new(side * 0.185f, 1.035f, 0.06f),
                0.024f, 0.020f, 0.018f);
            figure.Start("feeler ball", cloth, gloss: 1);
            // The ball's middle is 0.03 further out than the feeler's end, less than its size of
            // 0.062, so it encloses the tip.
            figure.Ball(Body.Ears(side), new(side * 0.215f, 1.045f, 0.065f), new(0.062f), 0.01f);
        }
    }
}
