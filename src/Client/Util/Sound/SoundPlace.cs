namespace Kiv.Client.Util;

/// <summary>How loud an effect is for the player, and from which side it comes.</summary>
/// <param name="Loudness">A part of the effect volume, from 0 to 1.</param>
/// <param name="Pan">The side, from -1 for left to 1 for right.</param>
public readonly record struct SoundPlace(float Loudness, float Pan)
{
    public static readonly SoundPlace Near = new(1, 0);
}
