/*
 * Builds the animals that serve as rides, each out of simple solids hung on bones. A method gives
 * a Frame the joint places that suit the animal, builds a figure from it, and opens a named part
 * with Start before adding the solids of that part. Solids name no part or colour themselves, so
 * moving one past a Start gives it to another part. The seat is added after the animal's own
 * solids and is the one place where the cloth colour goes, and the face is set last.
 */
using System.Numerics;
using Kiv.Forge.Characters.Cast;
using Kiv.Forge.Characters.Solids;
using static Kiv.Forge.Characters.Solids.Colours;

namespace Kiv.Forge.Characters.Creatures;

/// <summary>Rides that appear only through skills.</summary>
public static class Mounts
{
    public static Figure Toad(Vector3 cloth)
    {
        var (skin, pale, spot) = (Hex("#7CCF5A"), Hex("#F4F7C0"), Hex("#4FA24A"));
        var figure = new Frame { FrontFoot = new(0.20f, 0.16f, 0.22f), HindFoot = new(0.26f, 0.18f, -0.18f) }.Build();
        // The belly is pale up to a height of 0.14. Above it a spot appears where the product of
        // two sines passes 0.72, as near X 0.046 and Z 0.052, where both are about 1. At X 0 the
        // product is 0, so the middle of the back stays plain.
        figure.Start("body", skin, gloss: 0.9f, paint: point => point.Y < 0.14f ? pale
            : MathF.Sin(point.X * 34) * MathF.Sin(point.Z * 30) > 0.72f ? spot : skin);
        figure.Ball(Bone.Pelvis, new(0, 0.26f, -0.07f), new(0.290f, 0.200f, 0.320f), 0.06f);
        // To mirror a solid, its X and its turns about Y and Z take the side as a factor, while a
        // turn about X is the same on both sides.
        foreach (var side in Body.Sides)
        {
            figure.Start("hind leg", skin, gloss: 0.9f);
            figure.Ball(Body.Legs(side), new(side * 0.300f, 0.170f, -0.190f), new(0.105f, 0.135f, 0.170f), 0.03f, new(-20, 0, 0));
            // The foot's centre is as high as its half height, 0.040, so its sole rests at 0. It
            // turns only about the upright axis, which keeps the sole level.
            figure.Ball(Body.Legs(side), new(side * 0.350f, 0.040f, -0.070f), new(0.085f, 0.040f, 0.135f), 0.04f, new(0, side * 25, 0));
            figure.Start("front leg", skin, gloss: 0.9f);
            figure.Cone(Body.Arms(side), new(side * 0.190f, 0.200f, 0.220f), new(side * 0.220f, 0.050f, 0.280f), 0.060f, 0.045f);
            figure.Ball(Body.Arms(side), new(side * 0.230f, 0.032f, 0.320f), new(0.072f, 0.032f, 0.080f), 0.03f);
        }
        figure.Start("head", skin, gloss: 0.9f, face: true, paint: point => Mix(pale, skin, Step(0.30f, 0.33f, point.Y)));
        figure.Ball(Bone.Head, new(0, 0.365f, 0.290f), new(0.270f, 0.155f, 0.200f), 0.05f);
        foreach (var side in Body.Sides)
            figure.Ball(Bone.Head, new(side * 0.135f, 0.495f, 0.340f), new(0.100f), 0.04f);
        // The last number follows the top of the body ball, 0.26 + 0.20 = 0.46 here, so change the
        // two together.
        Floats.AddSeat(figure, cloth, 0.455f);
        figure.Face = new(new(0, 0.435f, 0.22f), 0.240f, 0.24f, 0.12f);
        return figure;
    }

    public static Figure Ostrich(Vector3 cloth)
    {
        var (plumes, white, skin, beak) = (Hex("#6A56B8"), Hex("#FFF9EC"), Hex("#FFC2CE"), Hex("#FFA53D"));
        var figure = new Frame { Hips = 0.28f, Neck = new(0, 0.40f, 0.24f), HindFoot = new(0.11f, 0.24f, -0.06f), Wing = new(0.22f, 0.36f, 0) }.Build();
        figure.Start("body", plumes, gloss: 0.4f);
        figure.Ball(Bone.Pelvis, new(0, 0.335f, -0.06f), new(0.235f, 0.135f, 0.290f), 0.05f);
        foreach (var side in Body.Sides)
        {
            figure.Start("leg", beak, gloss: 0.7f);
            figure.Cone(Body.Legs(side), new(side * 0.110f, 0.250f, -0.06f), new(side * 0.110f, 0.040f, -0.04f), 0.040f, 0.028f);
            figure.Ball(Body.Legs(side), new(side * 0.110f, 0.030f, 0.02f), new(0.060f, 0.030f, 0.105f), 0.03f);
            figure.Start("wing", white, gloss: 0.4f);
            // The wings hang on the ear bones, so a motion of those bones moves the wings.
            figure.Ball(Body.Ears(side), new(side * 0.245f, 0.340f, -0.10f), new(0.050f, 0.085f, 0.180f), 0.03f, new(14, side * -12, 0));
        }
        figure.Start("tail", white, gloss: 0.4f);
        // The three feathers lean apart by 24 degrees each, which makes a fan: the middle one has
        // no lean.
        for (var i = -1; i <= 1; i++)
            figure.Ball(Bone.Tail, new(i * 0.085f, 0.440f, -0.380f), new(0.060f, 0.125f, 0.060f), 0.02f, new(-40, 0, i * -24));
        figure.Start("ruff", white, gloss: 0.4f);
        figure.Ring(Bone.Chest, new(0, 0.385f, 0.235f), 0.070f, 0.045f, 0.01f, new(40, 0, 0));
        figure.Start("head", skin, gloss: 0.6f, face: true);
        figure.Cone(Bone.Head, new(0, 0.370f, 0.230f), new(0, 0.520f, 0.390f), 0.058f, 0.048f);
        figure.Ball(Bone.Head, new(0, 0.600f, 0.420f), new(0.145f, 0.125f, 0.130f), 0.04f);
        figure.Start("beak", beak, gloss: 1);
        figure.Ball(Bone.Head, new(0, 0.550f, 0.560f), new(0.075f, 0.032f, 0.075f), 0.01f);
        figure.Start("tuft", plumes, gloss: 0.4f);
        for (var i = -1; i <= 1; i++)
            figure.Cone(Bone.Head, new(0, 0.700f, 0.410f), new(i * 0.050f, 0.780f, 0.390f), 0.018f, 0.024f, 0.01f);
        Floats.AddSeat(figure, cloth, 0.465f);
        figure.Face = new(new(0, 0.610f, 0.40f), 0.150f, 0.14f);
        return figure;
    }

    public static Figure Octopus(Vector3 cloth)
    {
        var (skin, pale) = (Hex("#FF8A80"), Hex("#FFD6C2"));
        var figure = new Frame().Build();
        for (var i = 0; i < 8; i++)
        {
            // The half step keeps each arm off the axes. The first points to 22.5 degrees, and
            // neither sine nor cosine is ever 0, so the side below is -1 or 1 and front and back
            // are always distinct. Each of the four limbs thus carries two arms.
            var (sin, cos) = MathF.SinCos((i + 0.5f) * MathF.Tau / 8);
            var (way, side) = (new Vector3(sin, 0, cos), MathF.Sign(sin));
            figure.Start("arm", skin, gloss: 0.9f, paint: point => point.Y < 0.045f ? pale : skin);
            // The middle point lies at -0.04, below both ends at 0.16, so that an arm sags and its
            // tip turns up again.
            figure.Curve(cos > 0 ? Body.Arms(side) : Body.Legs(side), way * 0.17f + Vector3.UnitY * 0.16f, way * 0.42f - Vector3.UnitY * 0.04f,
                way * 0.45f + Vector3.UnitY * 0.16f, 0.080f, 0.058f, 0.030f);
        }
        figure.Start("head", skin, gloss: 1, face: true);
        figure.Ball(Bone.Pelvis, new(0, 0.285f, -0.01f), new(0.300f, 0.190f, 0.310f), 0.05f);
        figure.Ball(Bone.Pelvis, new(0, 0.350f, 0.150f), new(0.235f, 0.185f, 0.190f), 0.08f);
        figure.Start("spout", pale, gloss: 1);
        figure.Ring(Bone.Pelvis, new(0, 0.255f, 0.345f), 0.048f, 0.032f, 0.01f, new(90, 0, 0));
        Floats.AddSeat(figure, cloth, 0.465f);
        figure.Face = new(new(0, 0.370f, 0.10f), 0.235f, 0.24f);
        return figure;
    }
}
