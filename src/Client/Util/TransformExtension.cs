using System.Collections;
using System.Numerics;

namespace Kiv.Client.Util;

public static class TransformExtension
{
    /// <summary>
    /// Throws an object along a parabola through the waypoint. The object always ends at the target, with a z coordinate of 0.
    /// </summary>
    public static IEnumerator Throw(this SceneObject thrown, Vector2 target, Vector2 wayPoint, float duration)
    {
        var from = thrown.Transform.Position;
        var start = new Vector2(from.X, from.Y);
        var way = target - start;
        // The part of the path before the waypoint. If the throw goes straight up or down, this is half of it.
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
