/*
 * Builds the weapon figures from simple solids on the root bone, all laid out along one line that
 * At measures: how far ahead, and how far up. The two guns start from WithGrip and add a barrel
 * and a muzzle, while the watering can starts from an empty accessory. Calls that take a colour
 * bring it along; Ring, Cone, Box and Ball take none and belong to the solid begun by the last
 * Start, so moving them past another Start changes their colour.
 */
using System.Numerics;
using Kiv.Forge.Characters.Solids;
using Kiv.Forge.Wardrobe.Tailoring;
using static Kiv.Forge.Wardrobe.Tailoring.Dyes;

namespace Kiv.Forge.Wardrobe.Accessories;

/// <summary>The weapons of the heroes in Monster Mode. A weapon points down along the resting arm, with its top to the front.</summary>
internal static class Weapons
{
    public static Figure SquirtGun(Vector3 cloth)
    {
        var figure = WithGrip(Orange);
        figure.Rod(Bone.Root, Leaf, At(-0.02f, 0.075f), At(0.17f, 0.075f), 0.052f, 0.042f);
        figure.Rod(Bone.Root, Orange, At(0.19f, 0.075f), At(0.26f, 0.075f), 0.028f, 0.024f);
        figure.Bead(Bone.Root, Water, At(0.04f, 0.15f), new(0.046f, 0.08f, 0.046f), gloss: 1);
        figure.Start("collar", Sun, gloss: 1);
        figure.Ring(Bone.Root, At(0.16f, 0.075f), 0.04f, 0.016f);
        return figure;
    }

    public static Figure FoamBlaster(Vector3 cloth)
    {
        var figure = WithGrip(Night);
        figure.Start("barrel", Grape, gloss: 1, paint: point => InBand(point.Y, 0.09f, 0.25f) ? Cream : Grape);
        figure.Cone(Bone.Root, At(-0.03f, 0.09f), At(0.18f, 0.09f), 0.05f, 0.082f);
        figure.Start("mouth", Sun, gloss: 1);
        figure.Ring(Bone.Root, At(0.225f, 0.09f), 0.07f, 0.026f);
        figure.Start("foam", Vector3.One, gloss: 1);
        // The barrel runs along y, so the circle of foam lies in x and z, 0.03 from its axis.
        foreach (var (sin, cos) in Round(3))
            figure.Ball(Bone.Root, At(0.275f, 0.09f) + new Vector3(sin, 0, cos) * 0.03f, new(0.04f), 0.008f);
        return figure;
    }

    public static Figure WateringCan(Vector3 cloth)
    {
        var figure = Accessory.New();
        figure.Start("handle", Steel, gloss: 1);
        figure.Ring(Bone.Root, At(0.03f, 0.02f), 0.06f, 0.016f, 0.01f, new(0, 0, 90));
        // The box is centred on z = 0.02, so the cream stripe, from 0.002 to 0.038, runs through
        // its middle.
        figure.Start("can", Coral, gloss: 1, paint: point => MathF.Abs(point.Z - 0.02f) < 0.018f ? Cream : Coral);
        figure.Box(Bone.Root, At(0.13f, 0.02f), new(0.07f, 0.08f, 0.085f), 0.045f);
        figure.Rod(Bone.Root, Steel, At(0.19f, -0.01f), At(0.31f, 0.075f), 0.026f, 0.018f);
        figure.Bead(Bone.Root, Sun, At(0.325f, 0.085f), new(0.052f, 0.024f, 0.052f), 1, new(-35, 0, 0));
        return figure;
    }

    private static Figure WithGrip(Vector3 colour)
    {
        var figure = Accessory.New();
        figure.Rod(Bone.Root, colour, At(-0.015f, -0.045f), At(0.015f, 0.06f), 0.028f, 0.026f);
        return figure;
    }

    /// <summary>
    /// Ahead becomes minus y and up becomes z, because the weapon hangs down: At(0.17f, 0.075f)
    /// gives (0, -0.17, 0.075).
    /// </summary>
    private static Vector3 At(float ahead, float up) => new(0, -ahead, up);
}
