namespace Kiv.Client.Util;

/// <summary>How an effect arrives at the ear.</summary>
/// <param name="Loudness">A share of the volume of effects.</param>
/// <param name="Pan">-1 is left, 1 right.</param>
public readonly record struct SoundPlace(float Loudness, float Pan)
{
    public static readonly SoundPlace Near = new(1, 0);
}
