using System.Collections;
using Kiv.Common;
using Kiv.Engine.Scene;

namespace Kiv.Engine.Drawing.Animation;

/// <summary>Gradual changes. Start them as routines, or yield them inside a routine.</summary>
public static class Tween
{
    /// <summary>
    /// Calls <paramref name="change"/> in each frame with the eased progress from 0 to 1. The last call always has the value 1.
    /// </summary>
    public static IEnumerator Over(float seconds, Action<float> change, EJOVEasingType ease = EJOVEasingType.kLinear, bool unscaled = false)
    {
        var clock = Host.Current.Clock;
        for (var time = 0f; time < seconds; time += unscaled ? clock.UnscaledDelta : clock.Delta)
        {
            change(JOVEasing.Filter01(ease, time / seconds));
            yield return null;
        }
        change(JOVEasing.Filter01(ease, 1));
    }
}
