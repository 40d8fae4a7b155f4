
/*
 * Translates property values into the material keys that JOVPartedMesh reads and writes.
 */
namespace Kiv.Client.Figures;

/// <summary>The names of the values in a mesh's material.</summary>
public static class JOVMeshShaderProvider
{
    /// <summary>
    /// JOVPartedMesh.SetShader acts only on kOpaque, which resets the opacity to 1.
    /// </summary>
    public enum ShaderType { kOpaque, kTransparency }

    public enum ShaderProperty
    {
        kTeamColor, kOverlay, kAlpha, kTintColor, kOutlineScale, kOutlineColor, kOutlineColorRatio, kEmphasizingColor, kEmphasizingPow,
    }

    /// <summary>
    /// The keys can't be derived from the member names: kTintColor gives _Tint. A new member needs
    /// its own arm, or it gets an empty key without an error.
    /// </summary>
    public static string NameOf(ShaderProperty property) => property switch
    {
        ShaderProperty.kTeamColor => "_TeamColor",
        ShaderProperty.kOverlay => "_Overlay",
        ShaderProperty.kAlpha => "_Alpha",
        ShaderProperty.kTintColor => "_Tint",
        ShaderProperty.kOutlineScale => "_Outline",
        ShaderProperty.kOutlineColor => "_OutlineColor",
        ShaderProperty.kOutlineColorRatio => "_OutlineColorRatio",
        ShaderProperty.kEmphasizingColor => "_EmphasizingColor",
        ShaderProperty.kEmphasizingPow => "_EmphasizingPow",
        _ => "",
    };
}
