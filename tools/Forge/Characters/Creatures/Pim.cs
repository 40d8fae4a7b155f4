/*
 * Builds a chick in a swim ring out of solids hung on bones. It sets the joint places first, then
 * adds one coloured part after another, and sets the face at the end, level with the head.
 */
using System.Numerics;
using Kiv.Forge.Characters.Cast;
using Kiv.Forge.Characters.Solids;
using static Kiv.Forge.Characters.Solids.Colours;

namespace Kiv.Forge.Characters.Creatures;

/// <summary>A chick that swims with a ring, to be safe.</summary>
public static class Pim
{
    public static Figure Build(Vector3 cloth)
    {
        var (yellow, pale, orange, cream, coral) = (Hex("#FFD94A"), Hex("#FFEF9A"), Hex("#FF8A3D"), Hex("#FFF9EC"), Hex("#FF6B6B"));
        var figure = new Frame { Hips = 0.1f, Neck = new(0, 0.22f, 0), HindFoot = new(0.06f, 0.08f, 0), Wing = new(0.15f, 0.28f, 0),
            Tail = new(0, 0.2f, -0.12f) }.Build();
        foreach (var side in Body.Sides)
        {
            figure.Start("foot", orange, gloss: 0.6f);
            figure.Ball(Body.Legs(side), new(side * 0.062f, 0.026f, 0.05f), new(0.050f, 0.028f, 0.064f), 0.02f, new(0, side * 14, 0));
        }
        // The pale share is a product, so a point needs to be both far forward and low to be pale.
        // If either factor is 0, it stays yellow.
        figure.Start("body", yellow, face: true, paint: point => Mix(yellow, pale, Step(0.02f, 0.16f, point.Z) * (1 - Step(0.12f, 0.22f, point.Y))));
        figure.Ball(Bone.Chest, new(0, 0.175f, 0), new(0.165f, 0.135f, 0.155f), 0.05f);
        figure.Ball(Bone.Head, new(0, 0.320f, 0.005f), new(0.160f, 0.140f, 0.145f), 0.07f);
        figure.Ball(Bone.Tail, new(0, 0.22f, -0.165f), new(0.055f, 0.045f, 0.06f), 0.05f, new(35, 0, 0));
        // The three curls start at 0.445, inside the head that ends at 0.460. Their tips are at X
        // -0.062, -0.010 and 0.042, so the tuft leans to one side, and the outer two end 0.02
        // lower.
        for (var i = -1; i <= 1; i++)
            figure.Curve(Bone.Hair, new(0, 0.445f, 0), new(i * 0.02f, 0.50f, 0), new(i * 0.052f - 0.01f, 0.515f - Math.Abs(i) * 0.02f, 0),
                0.018f, 0.020f, 0.010f);
        foreach (var side in Body.Sides)
        {
            figure.Start("wing", Hex("#FFC62E"));
            figure.Ball(Body.Ears(side), new(side * 0.185f, 0.255f, -0.01f), new(0.030f, 0.075f, 0.060f), 0.02f, new(0, 0, side * 48));
        }
        figure.Start("beak", orange, gloss: 0.9f);
        figure.Ball(Bone.Head, new(0, 0.295f, 0.150f), new(0.044f, 0.026f, 0.042f), 0.01f);
        figure.Ball(Bone.Head, new(0, 0.280f, 0.142f), new(0.032f, 0.022f, 0.032f), 0.01f);
        figure.Start("ring", coral, gloss: 1, paint: point => Stripe(point.X, point.Z, 4, 0.5f) > 0.25f ? cream : coral);
        // The ring's radius of 0.172 is a little more than the body's half width of 0.165. Its
        // tube is 0.060 thick from its centre line, so the inner part sinks into the body and no
        // gap shows.
        figure.Ring(Bone.Chest, new(0, 0.145f, 0), 0.172f, 0.060f, 0.01f, new(4, 0, 3));
        figure.Face = new(new(0, 0.315f, 0), 0.150f, 0.155f);
        return figure;
    }
}
