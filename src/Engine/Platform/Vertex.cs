using System.Numerics;
using System.Runtime.InteropServices;

namespace Kiv.Engine.Platform;

/// <summary>A corner of a flat triangle. Colours are bytes red, green, blue, alpha from the lowest.</summary>
[StructLayout(LayoutKind.Sequential)]
public struct Vertex
{
    public Vector2 Position;
    public Vector2 Uv;

    /// <summary>Multiplies the texture; already multiplied by its alpha, so alpha 0 adds light.</summary>
    public uint Color;

    /// <summary>A second value whose meaning the shader decides: for sprites a colour laid over the texture, as strong as its alpha.</summary>
    public uint Effect;
}

/// <summary>A corner of a mesh that bones may move.</summary>
[StructLayout(LayoutKind.Sequential)]
public struct MeshVertex
{
    public Vector3 Position;
    public Vector3 Normal;
    public Vector2 Uv;
    public uint Color;

    /// <summary>Four bone numbers, the first in the lowest byte.</summary>
    public uint Bones;

    /// <summary>How strongly each of the bones pulls; the four bytes add up to 255.</summary>
    public uint Weights;
}
