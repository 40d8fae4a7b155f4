/*
 * Builds the small animals that follow a player, each from solids hung on bones. They share the
 * measurements in Small, and each method builds its own figure from them, adds coloured parts one
 * after another, and sets the face last. Three of them begin with AddFeet, which opens parts of
 * its own. Things that rest on top of an animal, such as a ball, a lid, a leaf or a flower, hang
 * on the hair bone rather than the head bone.
 */
using System.Numerics;
using Kiv.Forge.Characters.Cast;
using Kiv.Forge.Characters.Solids;
using static Kiv.Forge.Characters.Solids.Colours;

namespace Kiv.Forge.Characters.Creatures;

/// <summary>Small animals that follow a player. Each has something for the water.</summary>
public static class Pets
{
    private static readonly Vector3 Cream = Hex("#FFF9EC");
    private static readonly Vector3 Coral = Hex("#FF6B6B");
    private static readonly Vector3 Sun = Hex("#FFD23F");
    private static readonly Vector3 Ink = Hex("#3A2235");

    /// <summary>
    /// One frame serves all five animals, so a changed joint place shifts the pivots of each of
    /// them, while their solids keep the places written in the methods. Check them all after a
    /// change.
    /// </summary>
    private static Frame Small { get; } = new() { Hips = 0.1f, Neck = new(0, 0.2f, 0), HindFoot = new(0.07f, 0.07f, 0), FrontFoot = new(0.13f, 0.18f, 0.03f),
        Wing = new(0.15f, 0.34f, 0), Tail = new(0, 0.12f, -0.13f) };

    /// <summary>A seal pup that balances its ball.</summary>
    public static Figure Seal(Vector3 cloth)
    {
        var (fur, belly) = (Hex("#A9BCD9"), Hex("#EEF4FF"));
        var figure = Small.Build();
        // The belly is an ellipse around a height of 0.10, with a half width of 0.105 and a half
        // height of 0.105 / 0.9, or about 0.117. It is measured in X and Y alone, so without the
        // test on Z the same patch would show on the back.
        figure.Start("body", fur, gloss: 0.7f, face: true, paint: point =>
            point.Z > 0 && new Vector2(point.X, (point.Y - 0.10f) * 0.9f).Length() < 0.105f ? belly : fur);
        figure.Ball(Bone.Chest, new(0, 0.125f, -0.02f), new(0.160f, 0.115f, 0.170f), 0.05f);
        figure.Ball(Bone.Head, new(0, 0.285f, 0.02f), new(0.172f, 0.148f, 0.155f), 0.08f);
        foreach (var side in Body.Sides)
        {
            figure.Start("flipper", fur, gloss: 0.6f);
            // The turns about Y and Z change sign with the side, so that both flippers sweep and
            // droop alike.
            figure.Ball(Body.Arms(side), new(side * 0.185f, 0.075f, 0.045f), new(0.085f, 0.026f, 0.052f), 0.02f, new(0, side * 24, side * -26));
        }
        figure.Start("tail", fur, gloss: 0.6f);
        foreach (var side in Body.Sides)
            figure.Ball(Bone.Tail, new(side * 0.050f, 0.060f, -0.235f), new(0.066f, 0.022f, 0.055f), 0.03f, new(-12, side * -30, 0));
        figure.Start("snout", belly, gloss: 0.6f);
        foreach (var side in Body.Sides)
            figure.Ball(Bone.Head, new(side * 0.034f, 0.248f, 0.160f), new(0.046f, 0.034f, 0.034f), 0.02f);
        figure.Start("nose", Ink, gloss: 1);
        figure.Ball(Bone.Head, new(0, 0.276f, 0.188f), new(0.026f, 0.018f, 0.016f), 0.01f);
        // Taking 0.02 from Z puts the middle of the stripes on the ball's own centre, which lies
        // at Z 0.02. Move both together.
        figure.Start("ball", Coral, gloss: 1, paint: point => Stripe(point.X, point.Z - 0.02f, 3, 0.5f) > 0.25f ? Cream : Coral);
        // The head ends at 0.285 + 0.148 = 0.433 and the ball begins at 0.505 - 0.085 = 0.420, so
        // it sinks in a little and no gap shows.
        figure.Ball(Bone.Hair, new(0, 0.505f, 0.02f), new(0.085f), 0.01f);
        figure.Face = new(new(0, 0.300f, 0.01f), 0.160f, 0.165f);
        return figure;
    }

    /// <summary>A puppy with water wings.</summary>
    public static Figure Puppy(Vector3 cloth)
    {
        var (fur, ear, pale) = (Hex("#F2C48D"), Hex("#A8683A"), Hex("#FFF3E0"));
        var figure = Small.Build();
        AddFeet(figure, pale);
        figure.Start("body", fur, gloss: 0.3f, paint: point => point.Z > 0.03f && MathF.Abs(point.X) < 0.075f ? pale : fur);
        figure.Ball(Bone.Chest, new(0, 0.135f, 0), new(0.118f, 0.095f, 0.110f), 0.05f);
        // The dark patch lies around X 0.075 and isn't mirrored, so it marks one side of the face
        // only. The test on Z keeps it off the back of the head.
        figure.Start("head", fur, gloss: 0.3f, face: true, paint: point =>
            point.Z > 0 && new Vector2(point.X - 0.075f, (point.Y - 0.335f) * 0.9f).Length() < 0.062f ? ear : fur);
        figure.Ball(Bone.Head, new(0, 0.310f, 0), new(0.178f, 0.140f, 0.150f), 0.05f);
        figure.Start("snout", pale, gloss: 0.4f);
        figure.Ball(Bone.Head, new(0, 0.258f, 0.130f), new(0.070f, 0.048f, 0.052f), 0.02f);
        figure.Start("nose", Ink, gloss: 1);
        figure.Ball(Bone.Head, new(0, 0.285f, 0.178f), new(0.030f, 0.021f, 0.018f), 0.01f);
        foreach (var side in Body.Sides)
        {
            figure.Start("ear", ear, gloss: 0.3f);
            figure.Ball(Body.Ears(side), new(side * 0.188f, 0.320f, -0.005f), new(0.046f, 0.105f, 0.062f), 0.02f, new(0, 0, side * 20));
            figure.Start("arm", fur, gloss: 0.3f);
            figure.Cone(Body.Arms(side), new(side * 0.100f, 0.180f, 0), new(side * 0.185f, 0.125f, 0.02f), 0.030f, 0.032f, 0.02f);
            figure.Start("water wing", Hex("#FF9F45"), gloss: 1);
            // The ring sits at the middle of the arm: halfway between X 0.100 and 0.185, and
            // between heights 0.180 and 0.125. An untilted ring lies flat, and the arm runs about
            // 57 degrees from upright, so a tilt of 56 threads the ring onto it. If the arm moves,
            // work out both again.
            figure.Ring(Body.Arms(side), new(side * 0.142f, 0.152f, 0.01f), 0.038f, 0.030f, 0.01f, new(0, 0, side * 56));
        }
        figure.Start("tail", ear, gloss: 0.3f);
        figure.Curve(Bone.Tail, new(0, 0.14f, -0.09f), new(0, 0.17f, -0.17f), new(0.02f, 0.25f, -0.17f), 0.024f, 0.028f, 0.016f);
        figure.Face = new(new(0, 0.320f, 0), 0.160f, 0.165f);
        return figure;
    }

    /// <summary>A hermit crab that found a teapot.</summary>
    public static Figure Hermit(Vector3 cloth)
    {
        var (skin, pot) = (Hex("#FF8A6B"), Hex("#8FD3FF"));
        var figure = Small.Build();
        // One part holds all four legs. The front pair stays at Z 0.06 from hip to foot, while the
        // back pair runs from 0 through -0.02 to -0.03, so the legs spread apart towards the feet.
        figure.Start("legs", skin, gloss: 0.7f);
        foreach (var side in Body.Sides)
            for (var i = 0; i < 2; i++)
                figure.Curve(Body.Legs(side), new(side * 0.070f, 0.090f, 0.06f - i * 0.06f), new(side * 0.165f, 0.115f, 0.06f - i * 0.08f),
                    new(side * 0.185f, 0.020f, 0.06f - i * 0.09f), 0.024f, 0.024f, 0.012f);
        // The cream band covers heights from 0.229 to 0.261. It depends on height alone, so it
        // also crosses the handle and the spout, which belong to the same part.
        figure.Start("teapot", pot, gloss: 1, paint: point => MathF.Abs(point.Y - 0.245f) < 0.016f ? Cream : pot);
        figure.Ball(Bone.Chest, new(0, 0.225f, -0.060f), new(0.168f, 0.142f, 0.150f), 0.03f);
        // The handle's centre is at 0.175 from the middle and the pot's half width is 0.168, so
        // about half of the ring is buried in the pot. The turn of 90 degrees stands it upright.
        figure.Ring(Bone.Chest, new(-0.175f, 0.225f, -0.060f), 0.056f, 0.020f, 0.02f, new(90, 0, 0));
        figure.Curve(Bone.Chest, new(0.130f, 0.200f, -0.060f), new(0.225f, 0.200f, -0.060f), new(0.250f, 0.315f, -0.060f), 0.046f, 0.034f, 0.024f, 0.03f);
        figure.Start("lid", Cream, gloss: 1);
        // The pot ends at 0.367, the lid reaches from 0.329 to 0.381 and the knob starts at 0.365.
        // Each overlaps the one below, so they still look joined if one is nudged slightly.
        figure.Ball(Bone.Hair, new(0, 0.355f, -0.060f), new(0.090f, 0.026f, 0.085f), 0.01f);
        figure.Start("knob", Sun, gloss: 1);
        figure.Ball(Bone.Hair, new(0, 0.395f, -0.060f), new(0.030f), 0.01f);
        figure.Start("head", skin, gloss: 0.7f, face: true);
        figure.Ball(Bone.Head, new(0, 0.155f, 0.090f), new(0.125f, 0.100f, 0.095f), 0.04f);
        foreach (var side in Body.Sides)
        {
            figure.Start("claw", skin, gloss: 0.8f);
            figure.Ball(Body.Arms(side), new(side * 0.165f, 0.110f, 0.130f), new(0.052f, 0.064f, 0.038f), 0.02f, new(0, 0, side * -24));
            // This thin solid is cut out of the claw to part its pincers. Its half depth of 0.08
            // is more than the claw's 0.038, so the slot goes right through. It reaches above the
            // claw's top, which leaves the slot open there.
            figure.Ball(Body.Arms(side), new(side * 0.178f, 0.165f, 0.135f), new(0.011f, 0.040f, 0.08f), 0.01f, new(0, 0, side * -16), carve: true);
        }
        figure.Face = new(new(0, 0.165f, 0.08f), 0.120f, 0.115f);
        return figure;
    }

    /// <summary>A raindrop under a leaf.</summary>
    public static Figure Drop(Vector3 cloth)
    {
        var (water, light, leaf) = (Hex("#4FC3F7"), Hex("#C9F2FF"), Hex("#56D264"));
        var figure = Small.Build();
        AddFeet(figure, Hex("#2FA6E0"));
        figure.Start("drop", water, gloss: 1, face: true, paint: point => Mix(light, water, Step(0.06f, 0.26f, point.Y)));
        figure.Ball(Bone.Chest, new(0, 0.200f, 0), new(0.172f, 0.160f, 0.160f), 0.05f);
        figure.Cone(Bone.Head, new(0, 0.290f, 0), new(0.01f, 0.440f, -0.02f), 0.115f, 0.016f, 0.08f);
        foreach (var side in Body.Sides)
        {
            figure.Start("arm", water, gloss: 1);
            figure.Ball(Body.Arms(side), new(side * 0.185f, 0.165f, 0.02f), new(0.034f, 0.050f, 0.034f), 0.02f, new(0, 0, side * 34));
        }
        // The dark vein follows X 0.02, the centre of the leaf, and is 0.012 wide. Elsewhere the
        // green changes with height between 0.42 and 0.50.
        figure.Start("leaf", leaf, gloss: 0.7f, paint: point =>
            MathF.Abs(point.X - 0.02f) < 0.006f ? Hex("#27A35C") : Mix(Hex("#27A35C"), leaf, Step(0.42f, 0.50f, point.Y)));
        figure.Ball(Bone.Hair, new(0.02f, 0.462f, 0), new(0.165f, 0.030f, 0.125f), 0.02f, new(10, 0, -10));
        // Hollows the leaf from below. Before the tilt, the leaf's top is at 0.492 and the
        // hollow's at 0.455, which leaves about 0.037 in the middle. Both have the same tilt, so
        // the leaf stays even, and the hollow is narrower, so a rim remains.
        figure.Ball(Bone.Hair, new(0.02f, 0.415f, 0), new(0.145f, 0.040f, 0.105f), 0.02f, new(10, 0, -10), carve: true);
        figure.Cone(Bone.Hair, new(0.02f, 0.475f, 0), new(0.06f, 0.545f, -0.01f), 0.014f, 0.010f, 0.02f);
        figure.Face = new(new(0, 0.215f, 0), 0.150f, 0.165f);
        return figure;
    }

    /// <summary>A frog with a water lily.</summary>
    public static Figure Frog(Vector3 cloth)
    {
        var (skin, belly, pink) = (Hex("#7BD65A"), Hex("#F4F7B8"), Hex("#FF9CC4"));
        var figure = Small.Build();
        AddFeet(figure, Hex("#5BB83F"));
        figure.Start("body", skin, gloss: 0.7f, paint: point => point.Z > 0.02f && MathF.Abs(point.X) < 0.085f ? belly : skin);
        figure.Ball(Bone.Chest, new(0, 0.120f, 0), new(0.130f, 0.090f, 0.115f), 0.05f);
        // The thighs belong to the body's part and paint, but hang on the leg bones, so they
        // follow the legs.
        foreach (var side in Body.Sides)
            figure.Ball(Body.Legs(side), new(side * 0.130f, 0.075f, -0.02f), new(0.052f, 0.060f, 0.070f), 0.03f);
        figure.Start("head", skin, gloss: 0.7f, face: true, paint: point => Mix(belly, skin, Step(0.215f, 0.245f, point.Y)));
        figure.Ball(Bone.Head, new(0, 0.270f, 0.005f), new(0.195f, 0.110f, 0.150f), 0.05f);
        foreach (var side in Body.Sides)
            figure.Ball(Bone.Head, new(side * 0.098f, 0.350f, 0.045f), new(0.066f, 0.064f, 0.060f), 0.03f);
        foreach (var side in Body.Sides)
        {
            figure.Start("arm", skin, gloss: 0.7f);
            figure.Cone(Body.Arms(side), new(side * 0.105f, 0.165f, 0.02f), new(side * 0.150f, 0.085f, 0.06f), 0.026f, 0.032f, 0.02f);
        }
        // The colour depends on the distance from the flower's axis at X 0 and Z -0.02, going from
        // cream at the heart to pink at the tips. The petals below use the same axis.
        figure.Start("lily", pink, gloss: 0.6f, paint: point => Mix(Cream, pink, Step(0.02f, 0.08f, new Vector2(point.X, point.Z + 0.02f).Length())));
        for (var i = 0; i < 6; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / 6);
            // Each petal leans 36 degrees away from the axis, split between two turns by its
            // direction. The first, at sine 0 and cosine 1, tips straight forward with (36, 0, 0),
            // and the fourth straight back with (-36, 0, 0).
            figure.Ball(Bone.Hair, new(sin * 0.058f, 0.408f, cos * 0.058f - 0.02f), new(0.030f, 0.046f, 0.030f), 0.01f, new(cos * 36, 0, -sin * 36));
        }
        figure.Start("heart", Sun, gloss: 0.8f);
        figure.Ball(Bone.Hair, new(0, 0.410f, -0.02f), new(0.030f), 0.01f);
        // The face is projected from farther back, so that the eyes lie flat on their bumps.
        figure.Face = new(new(0, 0.310f, -0.16f), 0.170f, 0.32f, 0.20f);
        return figure;
    }

    /// <summary>
    /// Leaves the last foot as the open part, so the caller must call Start before it adds a solid
    /// of its own. Otherwise that solid would join the foot.
    /// </summary>
    private static void AddFeet(Figure figure, Vector3 colour)
    {
        foreach (var side in Body.Sides)
        {
            figure.Start("foot", colour, gloss: 0.6f);
            figure.Ball(Body.Legs(side), new(side * 0.068f, 0.030f, 0.035f), new(0.050f, 0.032f, 0.062f), 0.02f, new(0, side * 12, 0));
        }
    }
}
