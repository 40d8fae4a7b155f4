/*
 * Supplies the body parts from which the monsters are put together, as extension methods that add
 * shapes to a Figure. New must come first, since it builds the frame that the parts hang on; the
 * others can follow in nearly any order. Start opens a part with a colour or a paint, and shapes
 * that take no colour themselves, such as Ball, Cone and Curve, join it. X runs sideways, Y up
 * from the ground and Z towards the face. Pairs are made by multiplying with the side, so callers
 * give the values of one side only.
 */
using System.Numerics;
using Kiv.Forge.Characters.Cast;
using Kiv.Forge.Characters.Creatures;
using Kiv.Forge.Characters.Solids;
using Kiv.Forge.Wardrobe.Tailoring;
using static Kiv.Forge.Characters.Solids.Colours;
using static Kiv.Forge.Wardrobe.Tailoring.Dyes;

namespace Kiv.Forge.Monsters;

/// <summary>Parts that many sea creatures have. Fins, claws and arms are attached to the ears, since every clip moves those.</summary>
internal static class Anatomy
{
    /// <summary>
    /// Only the height of the wings differs between monsters. Callers set it near the root of the
    /// fins: Flit passes 0.28 and roots its fans at 0.28.
    /// </summary>
    public static Figure New(float finHeight = 0.22f) =>
        new Frame { Hips = 0.1f, Neck = new(0, 0.2f, 0), Wing = new(0.22f, finHeight, 0), Tail = new(0, 0.25f, -0.2f) }.Build();

    /// <summary>Adds the round part with the face, which is pale below and coloured above.</summary>
    public static void Head(this Figure figure, Vector3 top, Vector3 belly, Vector3 centre, Vector3 radii, Paint? paint = null)
    {
        // Without a paint of its own, the head blends by height. For a centre at 0.24 and a radius
        // of 0.2, it has the belly colour up to 0.12 and the top colour from 0.22. A given paint
        // replaces this, and belly is then unused.
        figure.Start("head", top, gloss: 0.9f, face: true,
            paint: paint ?? (point => Mix(belly, top, Step(centre.Y - radii.Y * 0.6f, centre.Y - radii.Y * 0.1f, point.Y))));
        figure.Ball(Bone.Head, centre, radii);
        // The smaller limit wins, so that the face fits on a flat head: radii of 0.28 and 0.18
        // give min(0.258, 0.207) = 0.207. A monster that needs another face must set it after this
        // call.
        figure.Face = new(centre, MathF.Min(radii.X * 0.92f, radii.Y * 1.15f), radii.X);
    }

    public static void Fins(this Figure figure, Vector3 colour, Vector3 centre, Vector3 radii, float tilt)
    {
        foreach (var side in Body.Sides)
            figure.Bead(Body.Ears(side), colour, centre with { X = side * centre.X }, radii, turn: new(0, 0, side * tilt));
    }

    /// <summary>Adds a fin with ribs that are spread like fingers, between two angles above the horizontal.</summary>
    public static void Fan(this Figure figure, Bone bone, Vector3 colour, Vector3 root, float length, float from, float to, int ribs = 4)
    {
        // The cream grows with the distance from the root, starting halfway along the ribs and
        // reaching at most 65%.
        figure.Start("fan", colour, gloss: 0.8f, paint: point => Mix(colour, Cream, 0.65f * Step(length * 0.5f, length * 1.1f, Vector3.Distance(point, root))));
        for (var i = 0; i < ribs; i++)
        {
            // Spreads the ribs evenly with both angles included: 40 to 140 with 5 ribs gives 40,
            // 65, 90, 115 and 140. There must be at least 2 ribs, since one would divide 0 by 0.
            var (sin, cos) = MathF.SinCos(float.DegreesToRadians(Mix(from, to, i / (ribs - 1f))));
            figure.Cone(bone, root, root + new Vector3(cos, sin, -0.15f) * length, 0.025f, length * 0.19f, 0.015f);
        }
    }

    public static void FanFins(this Figure figure, Vector3 colour, Vector3 root, float length, float from, float to, int ribs = 3)
    {
        figure.Fan(Bone.EarLeft, colour, root, length, from, to, ribs);
        // The mirror image of an angle is 180 minus it, which keeps the sine and flips the cosine.
        // A fan from 0 to 48 becomes one from 180 to 132.
        figure.Fan(Bone.EarRight, colour, root with { X = -root.X }, length, 180 - from, 180 - to, ribs);
    }

    public static void FishTail(this Figure figure, Vector3 colour, float height, float back)
    {
        figure.Start("tail", colour, gloss: 0.8f);
        // Here the two sides mean up and down: they place one lobe above the given height and one
        // below, and tilt them in opposite directions.
        foreach (var side in Body.Sides)
            figure.Ball(Bone.Tail, new(0, height + side * 0.09f, -back - 0.07f), new(0.03f, 0.14f, 0.07f), 0.04f, new(side * -38, 0, 0));
    }

    public static void Feet(this Figure figure, Vector3 colour, float apart = 0.12f, float size = 0.08f)
    {
        foreach (var side in Body.Sides)
            figure.Bead(Body.Legs(side), colour, new(side * apart, 0.035f, 0.08f), new(size, 0.038f, size * 1.25f), turn: new(0, side * 18, 0));
    }

    /// <summary>Adds arms all around that start below the head, and end at this distance and height.</summary>
    public static void Tentacles(this Figure figure, Vector3 colour, int count, float top, float reach, float tipHeight, float thickness)
    {
        foreach (var (sin, cos) in Round(count, 0.5f))
        {
            // Turns a distance from the vertical axis and a height into a point in the direction
            // of this arm.
            Vector3 At(float radius, float height) => new(sin * radius, height, cos * radius);
            // The paint sets Y to zero to measure only the distance from the axis, so the cream
            // follows the reach of an arm and not its height.
            figure.Start("tentacle", colour, gloss: 0.8f, paint: point =>
                Mix(colour, Cream, 0.5f * Step(reach * 0.7f, reach * 1.1f, (point with { Y = 0 }).Length())));
            // The middle point lies at -0.05, below both ends, so the arm sags before its tip
            // rises.
            figure.Curve(Bone.Pelvis, At(0.11f, top), At(reach * 0.85f, -0.05f), At(reach, tipHeight), thickness, thickness * 0.85f, thickness * 0.45f);
        }
    }

    /// <summary>Adds spikes all over a ball, except on its face and its underside.</summary>
    public static void Spikes(this Figure figure, Vector3 colour, Vector3 tips, Vector3 centre, float radius, float length, int count)
    {
        figure.Start("spikes", colour, gloss: 0.8f, paint: point => Mix(colour, tips, Step(radius, radius + length, Vector3.Distance(point, centre))));
        for (var i = 0; i < count; i++)
        {
            // Goes down in equal steps from nearly 1 to nearly -0.6, which leaves the underside
            // bare. With 26 spikes, the first is at 0.97 and the last at -0.57.
            var up = 1 - 1.6f * (i + 0.5f) / count;
            // 2.4 radians is close to the golden angle, which spreads the spikes without visible
            // rows.
            var (sin, cos) = MathF.SinCos(i * 2.4f);
            var way = new Vector3(sin * MathF.Sqrt(1 - up * up), up, cos * MathF.Sqrt(1 - up * up));
            // Leaves out spikes that point forwards, unless they are near the top, above the face.
            // So count is an upper limit, not the number that is drawn.
            if (way.Z < 0.45f || way.Y > 0.75f)
                figure.Cone(Bone.Head, centre + way * radius * 0.9f, centre + way * (radius + length), 0.045f, 0.015f, 0.005f);
        }
    }

    public static void Crown(this Figure figure, Vector3 colour, Vector3 jewel, float height, float radius)
    {
        figure.Start("crown", colour, gloss: 1);
        figure.Ring(Bone.Hair, new(0, height, 0), radius, 0.028f, 0.01f, stretch: new(1, 1.4f, 1));
        foreach (var (sin, cos) in Round(5))
            figure.Cone(Bone.Hair, new(sin * radius, height, cos * radius), new(sin * radius * 1.25f, height + 0.13f, cos * radius * 1.25f), 0.042f, 0.016f,
                0.02f);
        // The jewel sits just outside the front of the ring, and shares its bone so that they move
        // together.
        figure.Bead(Bone.Hair, jewel, new(0, height + 0.025f, radius + 0.03f), new(0.03f), gloss: 1);
    }

    /// <summary>
    /// Puts spots on a grid in space, with one at each multiple of apart. The size is a share of
    /// that distance: 0.2 and 0.48 give a radius of 0.096. From 0.5 on, neighbouring spots touch.
    /// </summary>
    public static bool IsSpot(Vector3 point, float apart, float size)
    {
        var cell = point / apart;
        return Vector3.Distance(cell, Vector3.Round(cell)) < size;
    }
}
