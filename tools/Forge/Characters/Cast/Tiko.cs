/*
 * Models a boy with leaves for hair, a scarf and a two-tone suit. Build asks the body for an extra
 * tail bone, then lets the Add methods append parts to the one Figure, and places the face last.
 * The hair is made in layers from the head outwards: a cap, back leaves and a fringe laid along
 * two Skull shapes, then a crown of leaves that all spring from one point above a tie. Local
 * functions in these methods hold the shading and the leaf shapes, so that leaves differ only in
 * their numbers.
 */
using System.Numerics;
using Kiv.Forge.Characters.Solids;
using static Kiv.Forge.Characters.Solids.Colours;

namespace Kiv.Forge.Characters.Cast;

/// <summary>A boy whose hair is a little palm.</summary>
public static class Tiko
{
    private static readonly Vector3 Skin = Hex("#FFCB9E");
    private static readonly Vector3 Leaf = Hex("#56D264");
    private static readonly Vector3 DarkLeaf = Hex("#27A35C");
    private static readonly Vector3 Lime = Hex("#B4EE6A");
    private static readonly Vector3 Cream = Hex("#FFF9EC");
    private static readonly Vector3 Sun = Hex("#FFD23F");

    public static Figure Build(Vector3 cloth)
    {
        var body = new Body { Arm = Skin, Hand = Skin, Leg = Skin, Shoe = Hex("#FF9F45"), Sole = Hex("#FFF3DC") };
        // The tail bone hangs from the chest just behind the neck. The two loose ends of the scarf
        // start there and are bound to it, so they can swing apart from the body.
        var figure = body.Build(tail: new(Bone.Chest, new(0, 0.35f, -0.09f)));
        AddClothes(figure, cloth);
        AddHead(figure);
        AddHair(figure);
        AddCrown(figure, cloth);
        figure.Face = new(new(0, 0.585f, 0), 0.300f, 0.285f);
        return figure;
    }

    private static void AddClothes(Figure figure, Vector3 cloth)
    {
        // The badge is tested first, because its disc lies wholly in the Cream area: its lowest
        // point is 0.222, above the limit of 0.205. The print argument repeats its centre and
        // radius and must change with it.
        figure.Start("suit", cloth, paint: point =>
        {
            // A badge on the shirt.
            if (point.Z > 0 && new Vector2(point.X, point.Y - 0.262f).Length() < 0.040f)
                return cloth;
            // Cream above 0.205, a thin Sun belt down to 0.192, and cloth below. A point at Y =
            // 0.2 is on the belt.
            return point.Y > 0.205f ? Cream : point.Y > 0.192f ? Sun : cloth;
        }, print: new(0, 0.262f, 0.040f));
        figure.Ball(Bone.Chest, new(0, 0.285f, 0), new(0.108f, 0.105f, 0.095f), 0.05f);
        figure.Ball(Bone.Pelvis, new(0, 0.185f, 0), new(0.130f, 0.082f, 0.112f), 0.06f);
        foreach (var side in Body.Sides)
        {
            figure.Cone(Body.Legs(side), new(side * 0.070f, 0.165f, 0), new(side * 0.077f, 0.120f, 0), 0.070f, 0.074f, 0.035f);
            figure.Ball(Body.Arms(side), new(side * 0.112f, 0.300f, 0), new(0.050f, 0.046f, 0.048f), 0.03f);
        }
        figure.Start("scarf", cloth, gloss: 0.6f);
        figure.Ring(Bone.Chest, new(0, 0.365f, 0.005f), 0.088f, 0.042f, 0.02f, new(8, 0, 0), new(1.1f, 1, 1));
        figure.Curve(Bone.Tail, new(0.02f, 0.35f, -0.10f), new(0.06f, 0.32f, -0.20f), new(0.10f, 0.20f, -0.20f), 0.026f, 0.045f, 0.030f);
        figure.Curve(Bone.Tail, new(-0.02f, 0.35f, -0.10f), new(-0.03f, 0.30f, -0.18f), new(-0.05f, 0.235f, -0.19f), 0.026f, 0.040f, 0.028f);
    }

    private static void AddHead(Figure figure)
    {
        figure.Start("head", Skin, gloss: 0.3f, face: true);
        figure.Ball(Bone.Head, new(0, 0.635f, 0), new(0.272f, 0.235f, 0.245f), 0.05f);
        figure.Ball(Bone.Head, new(0, 0.555f, 0.015f), new(0.288f, 0.170f, 0.24f), 0.10f);
        foreach (var side in Body.Sides)
            figure.Ball(Bone.Head, new(side * 0.288f, 0.560f, -0.01f), new(0.036f, 0.05f, 0.034f), 0.02f);
    }

    private static void AddHair(Figure figure)
    {
        Vector3 Dark(Vector3 point) => Mix(DarkLeaf, Leaf, Step(0.48f, 0.88f, point.Y));
        // Turns green later than Dark does: at Y = 0.66 this is still pure DarkLeaf, while Dark is
        // already well on its way to Leaf.
        Vector3 Light(Vector3 point) => Mix(DarkLeaf, Leaf, Step(0.66f, 0.84f, point.Y));
        var front = new Skull(new(0, 0.625f, 0), new(0.285f, 0.245f, 0.255f));
        var back = new Skull(new(0, 0.655f, -0.022f), new(0.300f, 0.248f, 0.272f));

        figure.Start("cap", DarkLeaf, paint: Dark);
        // The cap is moved forward by 0.010 and made deeper by the same amount, so its rear stays
        // at Z = -0.294, level with the back skull, and only its front grows.
        figure.Ball(Bone.Head, back.Centre + new Vector3(0, 0, 0.010f), back.Radii + new Vector3(0, 0, 0.010f), 0.02f);
        figure.Ball(Bone.Head, new(0, 0.50f, 0.22f), new(0.262f, 0.245f, 0.26f), 0.03f, carve: true);
        figure.Ball(Bone.Head, new(0, 0.36f, 0.20f), new(0.5f, 0.14f, 0.36f), 0.03f, carve: true);

        // The outer leaves come first, so that the middle one lies on top.
        foreach (var i in (int[])[-2, 2, -1, 1, 0])
        {
            var away = Math.Abs(i);
            figure.Start("back leaf", Leaf, gloss: 0.6f, paint: Dark);
            // Leaves fan out from the crown to the nape. The middle one runs from (180, 70) to
            // (180, -66), and the one for i = 2 from (208, 70) to (244, -52). Outer tips end
            // higher and get a smaller lift, which keeps them under the middle leaf.
            figure.Lock(Bone.Head, back, new(180 + i * 14, 70), new(180 + i * 32, -66 + 7 * away), 0.045f, 0.086f, 0.016f, 0.84f,
                away switch { 0 => 0.99f, 1 => 0.95f, _ => 0.90f });
        }

        void Fringe(Around from, Around to, float radius, float lift, float tipLift)
        {
            figure.Start("fringe", Leaf, gloss: 0.6f, paint: Light);
            figure.Lock(Bone.Head, front, from, to, 0.05f, radius, 0.012f, lift, tipLift);
        }
        // The lift grows from 0.98 to 1.02 over these calls, so that later locks lie over earlier
        // ones where they cross.
        Fringe(new(30, 70), new(54, 17), 0.070f, 0.98f, 1.03f);
        Fringe(new(-20, 72), new(-56, 15), 0.070f, 0.98f, 1.03f);
        Fringe(new(15, 74), new(22, 22), 0.066f, 1, 1.06f);
        Fringe(new(20, 76), new(-26, 20), 0.076f, 1.02f, 1.09f);
    }

    private static void AddCrown(Figure figure, Vector3 cloth)
    {
        figure.Start("tie", cloth, gloss: 0.8f);
        figure.Ring(Bone.Hair, new(0, 0.893f, -0.03f), 0.045f, 0.030f, 0.01f);

        var top = new Vector3(0, 0.895f, -0.03f);
        Vector3 Crown(Vector3 point)
        {
            var offset = point - top;
            // Measures how far a point is from the root, with height counting half. The root is
            // DarkLeaf. A side leaf's tip, 0.27 out and 0.03 up, gives 0.285, which is past 0.26,
            // so it gets the full 80% of Lime.
            var away = Step(0.03f, 0.26f, MathF.Sqrt(offset.X * offset.X + offset.Z * offset.Z) + offset.Y / 2);
            return Mix(DarkLeaf, Mix(Leaf, Lime, away * 0.8f), Step(0, 0.4f, away));
        }
        void Leaves(float turn, float length, float rise, float drop, float radius)
        {
            var (sin, cos) = MathF.SinCos(float.DegreesToRadians(turn));
            var away = new Vector3(sin, 0, cos) * length;
            figure.Start("crown", Leaf, gloss: 0.7f, paint: Crown);
            // The middle point lies at 45% of the length and well above the tip, which makes the
            // leaf arch and droop. For a turn of 84 it is 0.257 up, and the tip only 0.03.
            figure.Curve(Bone.Hair, top, top + away * 0.45f + new Vector3(0, rise * 1.9f, 0), top + away + new Vector3(0, rise - drop, 0),
                0.028f, radius, 0.016f);
        }
        // Only the leaves at the sides and back are handed to AddLastingHair. The front leaf and
        // the upright one are added directly, so moving a call across this boundary changes its
        // group.
        figure.AddLastingHair(() =>
        {
            Leaves(150, 0.20f, 0.11f, 0.07f, 0.056f);
            Leaves(-150, 0.20f, 0.11f, 0.07f, 0.056f);
            Leaves(84, 0.27f, 0.135f, 0.105f, 0.058f);
            Leaves(-84, 0.27f, 0.135f, 0.105f, 0.058f);
        });
        Leaves(8, 0.16f, 0.125f, 0.075f, 0.058f);
        // The upright leaf is shaded by height instead of by Crown, and its tip at 1.11 is above
        // 1.05, so it reaches the lightest tone.
        figure.Start("crown", Leaf, gloss: 0.7f, paint: point => Mix(DarkLeaf, Mix(Leaf, Lime, 0.9f), Step(0.88f, 1.05f, point.Y)));
        figure.Curve(Bone.Hair, top, top + new Vector3(0, 0.13f, -0.01f), top + new Vector3(-0.085f, 0.215f, 0.02f), 0.030f, 0.056f, 0.012f);
    }
}
