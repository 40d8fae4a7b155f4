using System.Numerics;

namespace Kiv.Engine.Platform;

/// <summary>Named values and textures for a shader. Names that the shader doesn't contain are ignored.</summary>
public sealed class ShaderValues
{
    private readonly List<KeyValuePair<string, Vector4>> _vectors = [];
    private readonly List<KeyValuePair<string, int>> _textures = [];

    public IReadOnlyList<KeyValuePair<string, Vector4>> Vectors => _vectors;
    public IReadOnlyList<KeyValuePair<string, int>> Textures => _textures;

    public void Set(string name, Vector4 value) => Set(_vectors, name, value);

    public void SetTexture(string name, int texture) => Set(_textures, name, texture);

    public bool TryGet(string name, out Vector4 value)
    {
        foreach (var (key, found) in _vectors)
        {
            if (key != name)
                continue;
            value = found;
            return true;
        }
        value = default;
        return false;
    }

    public void CopyFrom(ShaderValues other)
    {
        _vectors.Clear();
        _vectors.AddRange(other._vectors);
        _textures.Clear();
        _textures.AddRange(other._textures);
    }

    // PERF: there are only a few entries, so searching through the list is faster than a dictionary, and allocates nothing.
    private static void Set<T>(List<KeyValuePair<string, T>> values, string name, T value)
    {
        var entry = KeyValuePair.Create(name, value);
        for (var i = 0; i < values.Count; i++)
        {
            if (values[i].Key != name)
                continue;
            values[i] = entry;
            return;
        }
        values.Add(entry);
    }
}
