using System.Collections;
using System.Numerics;

namespace Kiv.Client.Util;

public static class TransformExtension
{
    /// <summary>A routine that throws an object along a parabola through the way point. It always ends at the target, at z 0.</summary>
    public static IEnumerator Throw(this SceneObject thrown, Vector2 target, Vector2 wayPoint, float duration)
    {
        var from = thrown.Transform.Position;
        var start = new Vector2(from.X, from.Y);
        var way = target - start;
        // How much of the way lies before the way point; a throw straight up or down passes it halfway.
        var middle = way.X == 0 ? 0.5f : (wayPoint.X - start.X) / way.X;
        var bend = middle is > 0 and < 1 ? (wayPoint.Y - start.Y - middle * way.Y) / (middle * middle - middle) : 0;
        for (var time = 0f; time < duration && thrown.IsAlive(); time += thrown.Host.Clock.Delta)
        {
            var share = time / duration;
            thrown.Transform.Position = new Vector3(
                start.X + way.X * share, start.Y + way.Y * share + bend * (share * share - share), from.Z);
            yield return null;
        }
        if (thrown.IsAlive())
            thrown.Transform.Position = new Vector3(target, 0);
    }
}
