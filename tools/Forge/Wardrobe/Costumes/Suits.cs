/*
 * Builds whole-body costumes as 3D figures, coloured with the cloth colour that the caller passes
 * in. Frog, Shark, Dragon and Imp start from Overall, which makes the limbs, the painted trunk and
 * the scarf, and then add their own parts. Bunny and Space build their own Body and call Torso
 * themselves, because they wear no scarf and paint the trunk in another way. Start names a part
 * and sets its look, and the solids after it that carry no colour belong to that part, so the
 * order of calls matters. Left and right parts come from loops over Body.Sides, where the side's
 * sign mirrors x and the turns.
 */
using System.Numerics;
using Kiv.Forge.Characters.Cast;
using Kiv.Forge.Characters.Solids;
using Kiv.Forge.Wardrobe.Tailoring;
using static Kiv.Forge.Characters.Solids.Colours;
using static Kiv.Forge.Wardrobe.Tailoring.Dyes;

namespace Kiv.Forge.Wardrobe.Costumes;

/// <summary>
/// Suits that cover the whole body, including the hands, and so fit every character. The scarf, badge and boots have the team's colour.
/// </summary>
internal static class Suits
{
    public static Figure Frog(Vector3 cloth)
    {
        var figure = Overall(cloth, Hoods.FrogGreen, Hex("#F3FFC4"), Hoods.FrogGreen, foot: new(0.074f, 0.04f, 0.10f));
        foreach (var side in Body.Sides)
        {
            figure.Start("toes", cloth, gloss: 0.8f);
            // The offsets are added before the side mirrors them, so the toes of a foot sit at
            // 0.047, 0.097 and 0.147 from the middle of the body. The further a toe is from offset
            // 0, the further back it lies: z is 0.117, 0.133 and 0.113, which gives a rounded
            // front.
            foreach (var toe in new[] { -0.045f, 0.005f, 0.055f })
                figure.Ball(Body.Shins(side), new(side * (0.092f + toe), 0.028f, 0.135f - MathF.Abs(toe) * 0.4f), new(0.028f), 0.008f);
        }
        figure.Bow(Bone.Chest, cloth, new(0, 0.338f, 0.125f), 0.042f);
        return figure;
    }

    public static Figure Shark(Vector3 cloth)
    {
        var figure = Overall(cloth, Hoods.SharkBlue, Cream, Hoods.SharkBlue);
        foreach (var side in Body.Sides)
            figure.Bead(Body.Forearms(side), Hoods.SharkBlue, new(side * 0.225f, 0.165f, 0.02f), new(0.052f, 0.095f, 0.04f), 0.9f, new(0, 0, side * 42));
        // The tail curve ends at this point and both fins start from it, so moving it keeps the
        // tail in one piece. One fin rises 0.14 from here and the other drops 0.08.
        var end = new Vector3(0, 0.17f, -0.31f);
        figure.Start("tail", Hoods.SharkBlue, gloss: 0.9f);
        figure.Curve(Bone.Tail, new(0, 0.18f, -0.08f), new(0, 0.11f, -0.22f), end, 0.095f, 0.062f, 0.03f);
        figure.Cone(Bone.Tail, end, end + new Vector3(0, 0.14f, -0.07f), 0.042f, 0.012f, 0.02f);
        figure.Cone(Bone.Tail, end, end + new Vector3(0, -0.08f, -0.08f), 0.038f, 0.012f, 0.02f);
        return figure;
    }

    /// <summary>A rabbit in dungarees.</summary>
    public static Figure Bunny(Vector3 cloth)
    {
        var fur = Hoods.BunnyFur;
        // Shoes and hands are fur here, so only the dungarees show the cloth colour.
        var figure = new Body { Arm = fur, Hand = fur, Leg = fur, Shoe = fur, Sole = Rose, ArmRadius = 0.04f, Foot = new(0.068f, 0.05f, 0.125f) }.Build();
        // Everything below 0.225 is cloth. Above that, cloth stays within 0.085 of the middle: a
        // full bib up to 0.29, and higher up only the two straps between 0.045 and 0.085. At
        // height 0.30, x = 0.06 is cloth and x = 0 is fur.
        figure.Start("dungarees", cloth, gloss: 0.3f, print: new(0, 0.235f, 0.05f), paint: point =>
            point.Y < 0.225f || MathF.Abs(point.X) < 0.085f && (point.Y < 0.29f || MathF.Abs(point.X) > 0.045f) ? cloth : fur);
        Torso(figure);
        // At x = 0.064 and height 0.285 the buttons sit in the middle of each strap, just where it
        // leaves the bib. Move them together with the limits in the paint above.
        foreach (var side in Body.Sides)
            figure.Bead(Bone.Chest, Sun, new(side * 0.064f, 0.285f, 0.098f), new(0.019f));
        figure.Start("tail", Vector3.One, gloss: 0.2f);
        foreach (var (sin, cos) in Round(5))
            figure.Ball(Bone.Tail, new(sin * 0.032f, 0.17f + cos * 0.032f, -0.175f), new(0.046f), 0.012f);
        return figure;
    }

    public static Figure Dragon(Vector3 cloth)
    {
        var figure = Overall(cloth, Hoods.DragonScales, Hex("#FFEE9C"), Hoods.DragonScales);
        figure.Start("tail", Hoods.DragonScales, gloss: 0.7f);
        figure.Curve(Bone.Tail, new(0, 0.17f, -0.08f), new(0.03f, 0.04f, -0.30f), new(0.20f, 0.20f, -0.33f), 0.09f, 0.06f, 0.022f);
        // The spikes stand on points along the tail curve, so they have to move with it. Each
        // leans sideways by 15% of its root's x, which is about 0.03 for the one at the tip and
        // almost nothing for the first.
        foreach (var root in new Vector3[] { new(0.01f, 0.195f, -0.19f), new(0.07f, 0.165f, -0.27f), new(0.205f, 0.215f, -0.33f) })
            figure.Rod(Bone.Tail, cloth, root, root + new Vector3(root.X * 0.15f, 0.07f, -0.01f), 0.036f, 0.01f);
        foreach (var side in Body.Sides)
        {
            // Each side starts a wing of its own. Its three cones share one root at the back and
            // spread to three tips, like the ribs of a fan.
            figure.Start("wing", Sun);
            foreach (var (x, y) in new[] { (0.30f, 0.37f), (0.30f, 0.29f), (0.23f, 0.23f) })
                figure.Cone(Bone.Chest, new(side * 0.12f, 0.31f, -0.11f), new(side * x, y, -0.15f), 0.032f, 0.012f, 0.04f);
        }
        return figure;
    }

    public static Figure Space(Vector3 cloth)
    {
        var white = Hoods.SpaceWhite;
        var figure = new Body { Arm = white, Hand = cloth, Leg = white, Shoe = cloth, Sole = Steel, ArmRadius = 0.046f, HandRadius = 0.055f }.Build();
        // The belt is paint and not a solid: cloth covers the heights from about 0.148 to 0.182.
        figure.Start("suit", white, gloss: 0.8f, paint: point => MathF.Abs(point.Y - 0.165f) < 0.017f ? cloth : white);
        Torso(figure);
        figure.Start("collar", Steel, gloss: 1);
        figure.Ring(Bone.Chest, new(0, 0.36f, 0), 0.105f, 0.034f);
        figure.Start("panel", cloth, gloss: 1, print: new(-0.025f, 0.255f, 0.038f));
        figure.Box(Bone.Chest, new(0, 0.255f, 0.11f), new(0.078f, 0.05f, 0.028f), 0.022f);
        // The two lamps sit at x = 0.042, on the other side of the panel from its print at x =
        // -0.025.
        figure.Bead(Bone.Chest, Sun, new(0.042f, 0.273f, 0.138f), new(0.015f));
        figure.Bead(Bone.Chest, Leaf, new(0.042f, 0.238f, 0.138f), new(0.015f));
        figure.Start("hose", Sun);
        // The hose leaves the chest beside the panel, bends out past the side and ends at the
        // back, with the same thickness all along.
        figure.Curve(Bone.Chest, new(0.07f, 0.235f, 0.11f), new(0.23f, 0.13f, 0.05f), new(0.09f, 0.22f, -0.11f), 0.015f, 0.015f, 0.015f);
        return figure;
    }

    public static Figure Imp(Vector3 cloth)
    {
        var red = Hex("#E8485F");
        var figure = Overall(cloth, red, Night, Night);
        // The tail ends here, and the two cones below start 0.028 to either side of it and meet
        // 0.075 above it, which makes the pointed tip.
        var tip = new Vector3(0.27f, 0.30f, -0.22f);
        figure.Start("tail", red, gloss: 0.7f);
        figure.Curve(Bone.Tail, new(0, 0.16f, -0.11f), new(0.26f, 0.04f, -0.28f), tip, 0.024f, 0.018f, 0.016f);
        foreach (var side in Body.Sides)
            figure.Cone(Bone.Tail, tip + new Vector3(side * 0.028f, 0, 0), tip + new Vector3(0, 0.075f, 0), 0.028f, 0.008f, 0.01f);
        figure.Start("cape", Night, paint: point => point.Y < 0.2f ? cloth : Night);
        figure.Ball(Bone.Chest, new(0, 0.265f, -0.085f), new(0.165f, 0.115f, 0.075f), 0.02f, new(18, 0, 0));
        return figure;
    }

    private static Figure Overall(Vector3 cloth, Vector3 colour, Vector3 belly, Vector3 hands, Vector3? foot = null)
    {
        var body = new Body { Arm = colour, Hand = hands, Leg = colour, Shoe = cloth, ArmRadius = 0.041f };
        // Without a foot size from the caller the default of Body stays. It has to be read from an
        // instance, so the body is made first and then copied with the chosen foot.
        var figure = (body with { Foot = foot ?? body.Foot }).Build();
        // The tests run from the outside in: the back and all that is outside the large oval get
        // the suit's colour, the small oval gets cloth, and the rest is belly. On the front at x =
        // 0, height 0.232 is cloth and height 0.30 is belly. The print has the same centre as the
        // small oval, so move both together.
        figure.Start("suit", colour, gloss: 0.6f, print: new(0, 0.232f, 0.046f), paint: point =>
            point.Z <= 0 || !InOval(point, 0, 0.235f, 0.10f, 0.108f) ? colour : InOval(point, 0, 0.232f, 0.05f, 0.05f) ? cloth : belly);
        Torso(figure);
        figure.Start("scarf", cloth, gloss: 0.6f);
        figure.Ring(Bone.Chest, new(0, 0.36f, 0.005f), 0.092f, 0.036f, 0.02f, new(8, 0, 0), new(1.12f, 1, 1));
        return figure;
    }

    /// <summary>
    /// Adds solids without a colour, so the caller must start the trunk's part first. The two short
    /// cones belong to the legs' bones and join the trunk to the legs.
    /// </summary>
    private static void Torso(Figure figure)
    {
        figure.Ball(Bone.Chest, new(0, 0.285f, 0), new(0.118f, 0.11f, 0.104f), 0.05f);
        figure.Ball(Bone.Pelvis, new(0, 0.195f, 0), new(0.148f, 0.10f, 0.13f), 0.06f);
        foreach (var side in Body.Sides)
            figure.Cone(Body.Legs(side), new(side * 0.072f, 0.165f, 0), new(side * 0.078f, 0.125f, 0), 0.072f, 0.072f, 0.035f);
    }
}
