using System.Numerics;
using System.Runtime.InteropServices;

namespace Kiv.Engine.Platform;

/// <summary>A vertex of a flat triangle. Colours are stored as bytes, with red in the lowest one, then green, blue and alpha.</summary>
[StructLayout(LayoutKind.Sequential)]
public struct Vertex
{
    public Vector2 Position;
    public Vector2 Uv;

    /// <summary>Multiplied with the texture. It is already multiplied by its alpha, so an alpha of 0 adds light.</summary>
    public uint Color;

    /// <summary>
    /// A second value, whose meaning depends on the shader. For sprites it is an overlay colour, and its alpha decides how strong it is.
    /// </summary>
    public uint Effect;
}

/// <summary>A vertex of a mesh that bones can move.</summary>
[StructLayout(LayoutKind.Sequential)]
public struct MeshVertex
{
    public Vector3 Position;
    public Vector3 Normal;
    public Vector2 Uv;
    public uint Color;

    /// <summary>The numbers of four bones, with the first one in the lowest byte.</summary>
    public uint Bones;

    /// <summary>The influence of each of the four bones. The four bytes add up to 255.</summary>
    public uint Weights;
}
