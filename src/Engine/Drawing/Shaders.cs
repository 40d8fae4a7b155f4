using System.Text;
using Kiv.Engine.Platform;

namespace Kiv.Engine.Drawing;

/// <summary>
/// Finds shaders by name, and compiles them once for each set of keywords. A shader is a text with a `main` function that sets `result`.
/// <see cref="ShaderText"/> shows which values it can read.
/// </summary>
public sealed class Shaders(IGraphicsDevice device)
{
    private readonly Dictionary<string, int> _programs = [];

    /// <summary>Returns the text of a shader that isn't part of the engine, or null.</summary>
    public Func<string, string?> Find { get; set; } = _ => null;

    internal int Program(Material material)
    {
        if (material.Program != 0 && material.Owner == this)
            return material.Program;
        material.Owner = this;
        return material.Program = Program(material.Shader, material.Keywords);
    }

    internal int Program(string name, IReadOnlyCollection<string> keywords)
    {
        var key = keywords.Count == 0 ? name : $"{name} {string.Join(' ', keywords)}";
        if (!_programs.TryGetValue(key, out var program))
            _programs[key] = program = Compile(name, keywords);
        return program;
    }

    private int Compile(string name, IReadOnlyCollection<string> keywords)
    {
        var defines = new StringBuilder("#version 330 core\n");
        foreach (var keyword in keywords)
            defines.Append("#define ").Append(keyword).Append('\n');

        // If the shader doesn't exist, the item is drawn like a sprite, so that it stays visible.
        var body = ShaderText.Find(name) ?? Find(name) ?? ShaderText.Sprite;
        var (vertex, inputs) = body.StartsWith("// MESH", StringComparison.Ordinal) ? (ShaderText.MeshVertex, ShaderText.MeshInputs)
            : (ShaderText.SpriteVertex, ShaderText.SpriteInputs);
        return device.CreateProgram(name, defines + vertex, defines + inputs + body);
    }
}
