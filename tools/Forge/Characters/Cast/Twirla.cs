/*
 * Models a girl in a scalloped dress whose hair rises in a two-coloured twist. Build makes a body
 * with its own limb sizes, then adds dress, head and twist to the same Figure, and passes the bow
 * as a callback to AddHeadwear. The twist is computed from a spiral instead of being placed by
 * hand, and is split between AddLastingHair and AddHeadwear, so that its lower turns are treated
 * apart from the rest.
 */
using System.Numerics;
using Kiv.Forge.Characters.Solids;
using static Kiv.Forge.Characters.Solids.Colours;

namespace Kiv.Forge.Characters.Cast;

/// <summary>A girl whose hair looks like soft ice cream.</summary>
public static class Twirla
{
    private static readonly Vector3 Skin = Hex("#B9744A");
    private static readonly Vector3 Pink = Hex("#FF9CC4");
    private static readonly Vector3 Cream = Hex("#FFF0DE");

    public static Figure Build(Vector3 cloth)
    {
        // ShoulderSide and the sleeves in AddDress depend on each other: the sleeves sit at 0.100,
        // just outside the shoulders at 0.095.
        var body = new Body
        {
            Arm = Skin, Hand = Skin, Leg = Skin, Shoe = Pink, Sole = Hex("#FFF3DC"),
            ArmRadius = 0.033f, HandRadius = 0.046f, LegRadius = 0.050f, ShoulderSide = 0.095f,
        };
        var figure = body.Build();
        AddDress(figure, cloth);
        AddHead(figure);
        AddTwist(figure);
        figure.AddHeadwear(() => AddBow(figure, cloth));
        figure.Face = new(new(0, 0.585f, 0), 0.300f, 0.28f);
        return figure;
    }

    private static void AddDress(Figure figure, Vector3 cloth)
    {
        figure.Start("dress", cloth, print: new(0, 0.235f, 0.060f));
        figure.Cone(Bone.Chest, new(0, 0.320f, 0), new(0, 0.165f, 0), 0.080f, 0.158f, 0.03f);
        // Cuts the rounded bottom off the dress at about Y = 0.135. The balls of the hem, at
        // 0.138, cover the cut.
        figure.Box(Bone.Chest, new(0, 0.02f, 0), new(0.5f, 0.115f, 0.5f), 0.01f, 0.03f, carve: true);
        // The sleeves aren't part of the dress, so they turn with the arms and always cover the shoulders.
        foreach (var side in Body.Sides)
        {
            figure.Start("sleeve", cloth);
            figure.Ball(Body.Arms(side), new(side * 0.100f, 0.302f, -0.004f), new(0.050f, 0.044f, 0.046f));
        }

        figure.Start("hem", Cream);
        for (var i = 0; i < 12; i++)
        {
            // Steps of 30 degrees on a circle of 0.150 put neighbours about 0.078 apart. Each ball
            // is 0.088 wide, so they overlap into a closed hem. Fewer or smaller balls would leave
            // gaps.
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / 12);
            figure.Ball(Bone.Chest, new(sin * 0.150f, 0.138f, cos * 0.150f), new(0.044f, 0.030f, 0.044f), 0.012f);
        }
        figure.Start("button", Hex("#FFD23F"), gloss: 0.8f);
        figure.Ball(Bone.Chest, new(0, 0.345f, 0.085f), new(0.03f, 0.03f, 0.022f), 0.01f);
    }

    private static void AddHead(Figure figure)
    {
        figure.Start("head", Skin, gloss: 0.35f, face: true);
        figure.Ball(Bone.Head, new(0, 0.635f, 0), new(0.268f, 0.235f, 0.245f), 0.05f);
        figure.Ball(Bone.Head, new(0, 0.555f, 0.015f), new(0.280f, 0.170f, 0.24f), 0.10f);

        Vector3 Hair(Vector3 point) => Mix(Pink, Hex("#FFC3DA"), Step(0.55f, 0.9f, point.Y));
        figure.Start("cap", Pink, paint: Hair);
        figure.Ball(Bone.Head, new(0, 0.655f, -0.015f), new(0.302f, 0.250f, 0.285f), 0.02f);
        figure.Ball(Bone.Head, new(0, 0.50f, 0.22f), new(0.255f, 0.245f, 0.26f), 0.03f, carve: true);
        figure.Ball(Bone.Head, new(0, 0.34f, 0.05f), new(0.5f, 0.11f, 0.5f), 0.03f, carve: true);
        // Adds scoops around the back of the neck.
        for (var i = 0; i < 7; i++)
        {
            // The angles run from 78 to 282 degrees, evenly about 180, where the back is. The
            // front stays free for the face.
            var (sin, cos) = MathF.SinCos(float.DegreesToRadians(78 + i * 34));
            figure.Ball(Bone.Head, new(sin * 0.245f, 0.470f, cos * 0.225f - 0.02f), new(0.082f, 0.070f, 0.082f), 0.03f);
        }

        var skull = new Skull(new(0, 0.625f, 0), new(0.280f, 0.245f, 0.255f));
        figure.Start("fringe", Hex("#FFD3E2"));
        // The two locks start on opposite sides of the middle from where they end or at it, so
        // their roots overlap and no gap shows at the parting.
        figure.Lock(Bone.Head, skull, new(-10, 72), new(60, 14), 0.05f, 0.086f, 0.022f, 1, 1.05f);
        figure.Start("fringe", Pink, paint: Hair);
        figure.Lock(Bone.Head, skull, new(0, 72), new(-60, 10), 0.05f, 0.082f, 0.022f, 1, 1.04f);
    }

    private static void AddTwist(Figure figure)
    {
        const int Pieces = 30;
        // A party hat stands in the lowest turns, and larger hats cover them.
        const int LowestTurns = 11;
        // Both strands follow the same spiral, half a turn apart, so the flavours alternate on
        // each side.
        foreach (var (flavour, start) in new[] { (Pink, 0f), (Cream, MathF.PI) })
        {
            (Vector3 Place, float Radius) At(int piece)
            {
                // The cast avoids integer division, which would give 0 for each piece before the
                // last.
                var t = (float)piece / Pieces;
                var (sin, cos) = MathF.SinCos(t * 2.1f * MathF.Tau + start);
                // The radius shrinks to 0 at t = 1, so both strands meet in one tip at height
                // 1.09. The second factor draws the start inwards, and the height begins 0.03
                // lower, which tucks the loose ends into the hair.
                var away = Mix(0.135f, 0, MathF.Pow(t, 0.85f)) * Step(-0.06f, 0.10f, t);
                var height = 0.850f + t * 0.240f - 0.03f * (1 - Step(0, 0.12f, t));
                return (new(sin * away, height, cos * away - 0.02f), Mix(0.072f, 0.018f, t));
            }
            void Add(int from, int to)
            {
                figure.Start("twist", flavour, gloss: 0.7f);
                // Each cone reaches to At(i + 1), so a group that stops at 11 ends exactly where
                // the next one begins, and the split leaves no gap. At(Pieces) is the tip.
                for (var i = from; i < to; i++)
                    figure.Cone(Bone.Hair, At(i).Place, At(i + 1).Place, At(i).Radius, At(i + 1).Radius, 0.008f);
            }
            figure.AddLastingHair(() => Add(0, LowestTurns));
            figure.AddHeadwear(() => Add(LowestTurns, Pieces));
        }
    }

    private static void AddBow(Figure figure, Vector3 cloth)
    {
        // All of the bow is placed relative to this point, so changing it moves the loops and knot
        // together.
        var place = new Vector3(0.175f, 0.845f, 0.12f);
        figure.Start("bow", cloth, gloss: 0.7f);
        figure.Ball(Bone.Hair, place + new Vector3(0.060f, 0.038f, -0.02f), new(0.066f, 0.050f, 0.036f), 0.01f, new(0, 20, 38));
        figure.Ball(Bone.Hair, place + new Vector3(-0.058f, 0.020f, 0.03f), new(0.066f, 0.050f, 0.036f), 0.01f, new(0, 20, -18));
        // Scaling the cloth's colour gives a darker knot that suits any cloth: white would become
        // (0.85, 0.8, 0.95).
        figure.Start("knot", cloth * new Vector3(0.85f, 0.8f, 0.95f), gloss: 0.7f);
        figure.Ball(Bone.Hair, place + new Vector3(0, 0.014f, 0.022f), new(0.030f, 0.034f, 0.032f), 0.01f);
    }
}
