using System.Numerics;
using Kiv.Forge.Characters.Cast;
using Kiv.Forge.Characters.Solids;

namespace Kiv.Forge.Wardrobe.Tailoring;

/// <summary>The basic shape that all head costumes share, so that any face fits into any of them.</summary>
internal static class Hood
{
    private static readonly Vector3 Opening = new(0, 0.565f, 0.27f);
    private static readonly Vector3 OpeningSize = new(0.252f, 0.212f, 0.21f);

    /// <summary>Creates a figure that consists only of a hood, with a rim around the face.</summary>
    public static Figure New(Vector3 rim, Paint paint, float gloss = 0.5f)
    {
        var figure = new Body { Arm = rim, Hand = rim, Leg = rim, Shoe = rim }.Build().With([]);
        figure.Start("hood", rim, gloss, paint: point => point.Z > 0.02f && ((point - Opening) / OpeningSize).Length() < 1.16f ? rim : paint(point));
        figure.Ball(Bone.Head, new(0, 0.640f, -0.015f), new(0.338f, 0.268f, 0.292f), 0.03f);
        figure.Ball(Bone.Head, new(0, 0.54f, 0), new(0.318f, 0.175f, 0.27f), 0.08f);
        figure.Ball(Bone.Head, Opening, OpeningSize, 0.035f, carve: true);
        return figure;
    }
}
