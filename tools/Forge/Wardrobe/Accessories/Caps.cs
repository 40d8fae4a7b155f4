/*
 * Builds hats as figures made of simple solids. A method gets an empty figure from Accessory.New,
 * adds shapes in order and returns it; no method calls another, and they share no state. Start
 * comes before Ball, Ring, Curve, Cone or Box because these name no colour and take it from the
 * part that was started, while Bead, Rod and Star bring their own. Cuts and carves follow the
 * shapes they trim. Shapes on Bone.Tail or Body.Ears can move apart from those on Bone.Root, and
 * the tail or wing point given to New lies where they attach.
 */
using System.Numerics;
using Kiv.Forge.Characters.Cast;
using Kiv.Forge.Characters.Solids;
using Kiv.Forge.Wardrobe.Tailoring;
using static Kiv.Forge.Characters.Solids.Colours;
using static Kiv.Forge.Wardrobe.Tailoring.Dyes;

namespace Kiv.Forge.Wardrobe.Accessories;

/// <summary>Hats that turn characters into somebody else, such as a pirate.</summary>
internal static class Caps
{
    /// <summary>
    /// The tail point, the upper end of the rod and the hub share the height 0.19, with the blades
    /// at 0.195 and the knob at 0.20 just above it. Move them together, or the propeller turns
    /// about a point away from its rod.
    /// </summary>
    public static Figure Propeller(Vector3 cloth)
    {
        var figure = Accessory.New(tail: new(0, 0.19f, 0));
        figure.Start("cap", cloth, gloss: 0.6f, paint: point => Stripe(point.X, point.Z, 2, 0.5f) > 0.25f ? Sun : cloth);
        figure.Ball(Bone.Root, new(0, -0.06f, 0), new(0.235f, 0.175f, 0.228f), 0.02f);
        // The ball reaches from -0.235 to 0.115, and the cut keeps what lies above -0.075, so a
        // dome is left that ends just under the ball's middle.
        figure.CutBelow(-0.075f);
        figure.Bead(Bone.Root, Leaf, new(0, -0.015f, 0.235f), new(0.175f, 0.024f, 0.135f), turn: new(-22, 0, 0));
        figure.Rod(Bone.Root, Steel, new(0, 0.10f, 0), new(0, 0.19f, 0), 0.018f, 0.014f);
        // Side flips both the position and the pitch, so the blades tilt by 28 degrees in opposite
        // directions, as on a real propeller.
        foreach (var side in Body.Sides)
            figure.Bead(Bone.Tail, side > 0 ? Coral : Water, new(side * 0.115f, 0.195f, 0), new(0.105f, 0.018f, 0.050f), 1, new(side * 28, 0, 0));
        figure.Bead(Bone.Tail, Sun, new(0, 0.20f, 0), new(0.032f));
        return figure;
    }

    public static Figure Pirate(Vector3 cloth)
    {
        var figure = Accessory.New(tail: new(0.16f, 0.10f, 0));
        figure.Start("scarf", cloth);
        figure.Ball(Bone.Root, new(0, -0.05f, 0), new(0.222f, 0.13f, 0.215f), 0.02f);
        figure.CutBelow(-0.08f);
        // Here side multiplies Z instead of X, so the loop builds a front and a back flap, which
        // lean in opposite directions.
        foreach (var side in Body.Sides)
        {
            // The paint keeps the inside of a wide oval dark and turns what lies outside it to
            // Sun, which leaves a bright trim along the edge of the flap.
            figure.Start("brim", Night, paint: point => InOval(point, 0, -0.03f, 0.315f, 0.215f) ? Night : Sun);
            figure.Ball(Bone.Root, new(0, 0.02f, side * 0.14f), new(0.23f, 0.20f, 0.07f), 0.02f, new(side * -20, 0, 0));
            figure.Ball(Bone.Root, new(0, 0.01f, side * 0.13f), new(0.37f, 0.075f, 0.10f), 0.07f);
            figure.CutBelow(-0.04f);
        }
        figure.Start("bones", Cream);
        // The bones swap sides on their way up and cross at X 0, height 0.065 and depth 0.202. The
        // skull at (0, 0.075, 0.205) covers that crossing, so they have to move together.
        foreach (var side in Body.Sides)
            figure.Cone(Bone.Root, new(side * 0.085f, 0.015f, 0.232f), new(side * -0.085f, 0.115f, 0.172f), 0.016f, 0.016f, 0.005f);
        figure.Bead(Bone.Root, Cream, new(0, 0.075f, 0.205f), new(0.056f, 0.052f, 0.034f));
        foreach (var side in Body.Sides)
            figure.Bead(Bone.Root, Ink, new(side * 0.022f, 0.078f, 0.232f), new(0.014f, 0.017f, 0.012f), gloss: 0);
        figure.Start("plume", cloth, gloss: 0.6f);
        figure.Curve(Bone.Tail, new(0.14f, 0.08f, 0), new(0.19f, 0.30f, 0), new(0.33f, 0.25f, -0.02f), 0.02f, 0.052f, 0.016f);
        return figure;
    }

    public static Figure Horns(Vector3 cloth)
    {
        var figure = Accessory.New();
        figure.Start("band", Night, gloss: 0.7f);
        figure.Curve(Bone.Root, new(-0.24f, -0.11f, 0.03f), new(0, 0.13f, 0.03f), new(0.24f, -0.11f, 0.03f), 0.022f, 0.026f, 0.022f);
        foreach (var side in Body.Sides)
        {
            // The colour follows height alone, from red at 0.04 to yellow at 0.2, which is where
            // the horn's last point lies.
            figure.Start("horn", Coral, gloss: 1, paint: point => Mix(Hex("#E0384F"), Hex("#FFB14A"), Step(0.04f, 0.2f, point.Y)));
            figure.Curve(Bone.Root, new(side * 0.14f, -0.02f, 0.04f), new(side * 0.27f, 0.06f, 0.05f), new(side * 0.20f, 0.20f, 0.05f), 0.062f, 0.05f, 0.01f);
        }
        return figure;
    }

    public static Figure Circlet(Vector3 cloth)
    {
        var figure = Accessory.New(wing: new(0.21f, -0.03f, 0.03f));
        figure.Start("gold", Sun, gloss: 1);
        figure.Ring(Bone.Root, new(0, -0.055f, 0), 0.208f, 0.022f, 0.01f, new(-5, 0, 0), new(1.05f, 1.3f, 1));
        figure.Star(Bone.Root, Sun, new(0, 0, 0.215f), 0.066f);
        figure.Bead(Bone.Root, cloth, new(0, 0, 0.242f), new(0.026f), gloss: 1);
        foreach (var side in Body.Sides)
            foreach (var (reach, rise) in new[] { (0.35f, 0.02f), (0.35f, 0.11f), (0.29f, 0.19f) })
            {
                figure.Start("feather", Cream);
                // The feathers of a side share one root close to the wing point and fan out by
                // reach and rise. The middle point stays low so that they sweep upwards late:
                // reach 0.29 and rise 0.19 give a bend at 0.26 and 0.037.
                figure.Curve(Body.Ears(side), new(side * 0.21f, -0.03f, 0.04f), new(side * (reach - 0.03f), rise * 0.3f - 0.02f, 0.03f),
                    new(side * reach, rise, 0), 0.02f, 0.036f, 0.018f);
            }
        return figure;
    }

    public static Figure Slouch(Vector3 cloth)
    {
        var (figure, felt) = (Accessory.New(), Hex("#9A6B4A"));
        figure.Start("felt", felt, gloss: 0.3f);
        figure.Box(Bone.Root, new(0, 0.04f, 0), new(0.175f, 0.12f, 0.175f), 0.10f, 0.02f);
        // Carves the crease into the crown, so it must follow the box. The box ends at 0.16 and
        // this ball reaches down to 0.13, which makes a groove about 0.03 deep that runs from
        // front to back.
        figure.Ball(Bone.Root, new(0, 0.19f, 0), new(0.05f, 0.06f, 0.22f), 0.05f, carve: true);
        figure.Ball(Bone.Root, new(0, -0.024f, 0.02f), new(0.32f, 0.05f, 0.30f), 0.04f, new(0, 0, 7));
        figure.Start("band", cloth, gloss: 0.6f);
        // The band has the same tilt of 7 degrees as the brim; change both or they drift apart.
        figure.Ring(Bone.Root, new(0, 0.05f, 0), 0.178f, 0.022f, 0.01f, new(0, 0, 7), new(1.03f, 1.5f, 1.03f));
        // Paint works in the figure's coordinates, not the card's. If the card moves, the oval at
        // (0.135, 0.10) must move with it.
        figure.Start("card", Cream, paint: point => InOval(point, 0.135f, 0.10f, 0.022f, 0.028f) ? Coral : Cream);
        figure.Box(Bone.Root, new(0.13f, 0.08f, 0.165f), new(0.045f, 0.065f, 0.012f), 0.012f, 0.01f, new(0, 32, -12));
        return figure;
    }

    public static Figure Turban(Vector3 cloth)
    {
        var figure = Accessory.New(tail: new(0, 0.06f, 0.21f));
        figure.Bead(Bone.Root, cloth, new(0, 0.08f, 0), new(0.16f, 0.14f, 0.16f));
        // One fold lies level, and two at height 0.03 tilt by 16 and -16 degrees. They cross at X
        // 0, where the tilt leaves the height unchanged, and the jewel further down sits on the
        // front crossing.
        foreach (var (height, radius, tilt) in new[] { (-0.04f, 0.185f, 0f), (0.03f, 0.185f, 16f), (0.03f, 0.185f, -16f) })
        {
            figure.Start("fold", Cream, gloss: 0.3f);
            figure.Ring(Bone.Root, new(0, height, 0), radius, 0.062f, 0.01f, new(0, 0, tilt));
        }
        figure.Start("plume", Hex("#1EC8C0"));
        figure.Curve(Bone.Tail, new(0, 0.06f, 0.23f), new(0, 0.24f, 0.25f), new(0.06f, 0.29f, 0.16f), 0.014f, 0.042f, 0.016f);
        figure.Bead(Bone.Root, Sun, new(0, 0.03f, 0.245f), new(0.054f, 0.064f, 0.022f), gloss: 1);
        // The smaller bead lies 0.017 further forward than the one behind it, so a golden edge
        // stays visible around it.
        figure.Bead(Bone.Root, Coral, new(0, 0.03f, 0.262f), new(0.034f, 0.043f, 0.022f), gloss: 1);
        return figure;
    }
}
