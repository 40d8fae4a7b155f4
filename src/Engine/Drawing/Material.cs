using Kiv.Engine.Platform;

namespace Kiv.Engine.Drawing;

/// <summary>
/// A shader, and the values, textures and keywords that it uses. Items with the same material can be drawn in one call, so share a material
/// where all values are equal.
/// </summary>
public sealed class Material(string shader)
{
    private readonly SortedSet<string> _keywords = new(StringComparer.Ordinal);
    private readonly Dictionary<string, Texture> _textures = [];
    private string _shader = shader;

    public string Shader
    {
        get => _shader;
        set
        {
            _shader = value;
            Program = 0;
        }
    }

    public IReadOnlyCollection<string> Keywords => _keywords;

    internal ShaderValues Values { get; } = new();

    // PERF: a loop over an interface would allocate for each mesh in each frame.
    internal Dictionary<string, Texture> Textures => _textures;

    /// <summary>The compiled shader, or 0 until the material is drawn. The next property is the renderer that compiled it.</summary>
    internal int Program { get; set; }
    internal Shaders? Owner { get; set; }

    public void Set(string name, float value) => Values.Set(name, new(value, 0, 0, 0));

    public void Set(string name, Color value) => Values.Set(name, value);

    public void Set(string name, Texture texture) => _textures[name] = texture;

    public float GetFloat(string name) => Values.TryGet(name, out var value) ? value.X : 0;

    public Color GetColor(string name) => Values.TryGet(name, out var value) ? (Color)value : Color.White;

    public void SetKeyword(string keyword, bool on)
    {
        if (on ? _keywords.Add(keyword) : _keywords.Remove(keyword))
            Program = 0;
    }

    public Material Copy()
    {
        var copy = new Material(Shader);
        copy.Values.CopyFrom(Values);
        foreach (var (name, texture) in _textures)
            copy._textures[name] = texture;
        copy._keywords.UnionWith(_keywords);
        return copy;
    }
}
