using System.Numerics;
using Kiv.Engine.Drawing;
using Kiv.Engine.Templates;

namespace Kiv.Client.Figures;

/// <summary>
/// Defines how the trail of fading copies looks that a character leaves behind. It is part of the template of an item that the character
/// wears.
/// </summary>
[TemplateKind("afterimage")]
public sealed class JOVMeshAfterImage : Component
{
    public enum EAlphaByLifetimeMode { kUseLinearBetweenFloats, kUseAnimationCurve, kUseFixedEaseMethod }

    /// <summary>If several worn items have a trail, the one with the highest priority is shown.</summary>
    [Authored] public int Priority { get; set; }

    [Authored("lifetime")] public float EmitLifetimeInSec { get; set; } = 0.4f;

    /// <summary>
    /// How far the character moves before the next copy appears, as a fraction of its height. In the interface the distance is a sixth of
    /// that, because there is less space.
    /// </summary>
    [Authored("distance")] public float EmitDistance { get; set; } = 0.25f;

    [Authored("most")] public int MaxEmitAtOnce { get; set; } = 5;

    // The colours of each list are shown in turn within its interval. Each one varies randomly by up to the given range.
    [Authored] public Color[] OverlayColors { get; set; } = [];
    [Authored("overlayinterval")] public float OverlayColorIntervalInSec { get; set; }
    [Authored("overlayrange")] public Color RandomAddOverlayColorVibrationRange { get; set; }
    [Authored] public Color[] TintColors { get; set; } = [];
    [Authored("tintinterval")] public float TintColorIntervalInSec { get; set; }
    [Authored("tintrange")] public Color RandomAddTintColorVibrationRange { get; set; }
    [Authored] public Color[] TeamColors { get; set; } = [];
    [Authored("teaminterval")] public float TeamColorIntervalInSec { get; set; }
    [Authored("teamrange")] public Color RandomAddTeamColorVibrationRange { get; set; }

    [Authored] public float Alpha { get; set; } = 1;
    [Authored("fade")] public EAlphaByLifetimeMode AlphaByLifetimeMode { get; set; } = EAlphaByLifetimeMode.kUseFixedEaseMethod;

    /// <summary>
    /// How much a copy has faded, as values at equal distances over its lifetime. The curve defines the same with times from 0 to 1.
    /// </summary>
    [Authored] public float[] AlphaByLifetime { get; set; } = [];
    [Authored] public Curve? AlphaByLifetimeCurve { get; set; }
    [Authored("ease")] public EJOVEasingType AlphaEasingMethod { get; set; } = EJOVEasingType.kSinusoidalInOut;

    [Authored("vehicles")] public bool InfectEffectsToVehicles { get; set; } = true;
    [Authored("pet")] public bool InfectEffectsToPet { get; set; } = true;

    /// <summary>
    /// Returns the trail with the highest priority. If several have the same priority, the first one is used. Hidden objects don't count.
    /// </summary>
    public static JOVMeshAfterImage? FindAfterImageOption(IEnumerable<SceneObject> items) =>
        items.SelectMany(item => item.FindAll<JOVMeshAfterImage>()).MaxBy(option => option.Priority);

    /// <summary>Gives the character this trail and replaces the previous one. Null removes the trail.</summary>
    public static void ApplyEffect(JOVPartedMesh mesh, JOVMeshAfterImage? option)
    {
        if (option != null)
            mesh.Object.GetOrAdd<JOVAfterImageMeshStaticBatchedEffect>().Refresh(mesh, option);
        else
            mesh.Object.Get<JOVAfterImageMeshStaticBatchedEffect>()?.Destroy();
    }

    /// <summary>
    /// Returns the colour at this time. The colours blend into each other, and the last one blends into the first. Without any colours the
    /// result is transparent.
    /// </summary>
    public static Color GetColorFromKeyframe(double time, double total, ReadOnlySpan<Color> keys)
    {
        if (keys.IsEmpty || total <= 0)
            return keys.IsEmpty ? default : keys[0];
        var place = time % total / total * keys.Length;
        return Color.Lerp(keys[(int)place % keys.Length], keys[((int)place + 1) % keys.Length], (float)(place % 1));
    }

    public static float GetFloatForLifetime(float ratio, ReadOnlySpan<float> keys)
    {
        if (keys.IsEmpty)
            return 0;
        var place = MathF.Max(0, ratio * keys.Length);
        return float.Lerp(keys[Math.Min((int)place, keys.Length - 1)], keys[Math.Min((int)place + 1, keys.Length - 1)], place % 1);
    }

    /// <param name="left">The remaining lifetime of the copy, from 1 at its start to 0 at its end.</param>
    public float GetAlpha(float left) => Alpha * AlphaByLifetimeMode switch
    {
        EAlphaByLifetimeMode.kUseFixedEaseMethod => JOVEasing.GetFunctionByType(AlphaEasingMethod)(left, 0, 1, 1),
        EAlphaByLifetimeMode.kUseAnimationCurve when AlphaByLifetimeCurve != null => 1 - AlphaByLifetimeCurve.At(1 - left),
        EAlphaByLifetimeMode.kUseLinearBetweenFloats when AlphaByLifetime.Length > 0 => 1 - GetFloatForLifetime(1 - left, AlphaByLifetime),
        _ => left,
    };

    internal Color GetOverlayColor(double time) =>
        Shake(GetColorFromKeyframe(time, OverlayColorIntervalInSec, OverlayColors), RandomAddOverlayColorVibrationRange);

    internal Color GetTintColor(double time) =>
        Shake(GetColorFromKeyframe(time, TintColorIntervalInSec, TintColors), RandomAddTintColorVibrationRange);

    internal Color GetTeamColor(double time, Color own) =>
        Shake(TeamColors.Length == 0 ? own : GetColorFromKeyframe(time, TeamColorIntervalInSec, TeamColors), RandomAddTeamColorVibrationRange);

    private static Color Shake(Color color, Color range)
    {
        static float Either() => GlobalRandom.Range(-1f, 1f);
        return range == default ? color : (Color)((Vector4)color + (Vector4)range * new Vector4(Either(), Either(), Either(), Either()));
    }
}
