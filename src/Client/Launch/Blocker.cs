/*
 * Darkens a sprite from clear to opaque black over half a second, and ends on full black whatever
 * the frame length.
 */
using System.Collections;

namespace Kiv.Client.Launch;

internal static class Blocker
{
    private const float FadeTime = 0.5f;

    public static IEnumerator FadeToBlack(this ProxyData.SpriteField blocker)
    {
        for (var time = 0f; time < FadeTime; time += Host.Current.Clock.Delta)
        {
            blocker.ColorValue = new Color(0, 0, 0, time / FadeTime);
            yield return null;
        }
        blocker.ColorValue = new Color(0, 0, 0, 1);
    }
}
