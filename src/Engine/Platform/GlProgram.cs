/*
 * Compiles and links a vertex and a fragment shader, then sends uniforms to the resulting program.
 * Use must come first, because the uniform calls act on the program in use. Uniforms keep their
 * values between draws, so the class remembers the last pass number, the last ShaderValues and the
 * starting values of vectors that Set overwrites. Find caches the location of each name, with -1
 * for a name that the program lacks.
 */
using System.Numerics;
using Silk.NET.OpenGL;

namespace Kiv.Engine.Platform;

/// <summary>A compiled shader. Texture 0 is the picture to draw, and the named textures follow.</summary>
internal sealed unsafe class GlProgram
{
    public const int MostBones = 64;

    private readonly GL _gl;
    private readonly uint _program;
    private readonly Dictionary<string, int> _places = [];
    private readonly Dictionary<string, Vector4> _defaults = [];
    private readonly Vector4[] _bones = new Vector4[MostBones * 3];
    private ShaderValues? _last;
    private int _passNumber = -1;

    public GlProgram(GL gl, string name, string vertexSource, string fragmentSource)
    {
        _gl = gl;
        _program = gl.CreateProgram();
        var vertex = Compile(ShaderType.VertexShader, name, vertexSource);
        var fragment = Compile(ShaderType.FragmentShader, name, fragmentSource);
        gl.AttachShader(_program, vertex);
        gl.AttachShader(_program, fragment);
        gl.LinkProgram(_program);
        if (gl.GetProgram(_program, ProgramPropertyARB.LinkStatus) == 0)
            throw new InvalidOperationException($"Shader {name}: {gl.GetProgramInfoLog(_program)}");
        // OpenGL keeps attached shaders until the program lets go of them, so the linked program
        // still works.
        gl.DeleteShader(vertex);
        gl.DeleteShader(fragment);
    }

    public int Name => (int)_program;

    public void Use(int passNumber, in Matrix4x4 view)
    {
        _gl.UseProgram(_program);
        // The view stays in the program, so one upload per pass number is enough. UseProgram comes
        // before this check because another program may have been in use since.
        if (_passNumber == passNumber)
            return;
        _passNumber = passNumber;
        SetMatrices("view", new ReadOnlySpan<Matrix4x4>(in view));
    }

    public void Set(ShaderValues values)
    {
        // This compares references. If the last object set "tint" and the new one doesn't, "tint"
        // gets its default back. The values themselves are sent on every call, so changes within
        // the same object still arrive.
        if (_last != values)
            foreach (var (name, value) in _defaults)
                if (!values.TryGet(name, out _))
                    _gl.Uniform4(Find(name), value);
        _last = values;
        var vectors = values.Vectors;
        for (var i = 0; i < vectors.Count; i++)
        {
            var (name, value) = vectors[i];
            if (Find(name) is not (>= 0 and var place))
                continue;
            // Must run before the upload, or the material's value would be saved as the default.
            KeepDefault(name, place);
            _gl.Uniform4(place, value);
        }
        // Names that the shader lacks take no unit: if the second of three is missing, the others
        // get units 1 and 2.
        var unit = 1;
        var textures = values.Textures;
        for (var i = 0; i < textures.Count; i++)
        {
            var (name, texture) = textures[i];
            if (Find(name) is not (>= 0 and var place))
                continue;
            _gl.ActiveTexture(TextureUnit.Texture0 + unit);
            _gl.BindTexture(TextureTarget.Texture2D, (uint)texture);
            _gl.Uniform1(place, unit++);
        }
        _gl.ActiveTexture(TextureUnit.Texture0);
    }

    public void SetMatrices(string name, ReadOnlySpan<Matrix4x4> values)
    {
        if (values.Length == 0 || Find(name) is not (>= 0 and var place))
            return;
        fixed (Matrix4x4* first = values)
            _gl.UniformMatrix4(place, (uint)values.Length, false, (float*)first);
    }

    public void SetBones(ReadOnlySpan<Matrix4x4> bones, Vector2 depth)
    {
        var count = Math.Min(bones.Length, MostBones);
        for (var i = 0; i < count; i++)
        {
            ref readonly var bone = ref bones[i];
            // Each vector holds one column of the matrix, so its dot product with (x, y, z, 1)
            // gives one coordinate. A move of 5 along x is in M41, and so in the w of the first
            // vector. The fourth column isn't sent, so it must be (0, 0, 0, 1).
            _bones[i * 3] = new Vector4(bone.M11, bone.M21, bone.M31, bone.M41);
            _bones[i * 3 + 1] = new Vector4(bone.M12, bone.M22, bone.M32, bone.M42);
            _bones[i * 3 + 2] = new Vector4(bone.M13, bone.M23, bone.M33, bone.M43);
        }
        fixed (Vector4* first = _bones)
            _gl.Uniform4(Find("bones"), (uint)(count * 3), (float*)first);
        _gl.Uniform2(Find("depth"), depth);
    }

    /// <summary>Remembers the default value of a uniform, so that it can be restored for materials that don't set it.</summary>
    private void KeepDefault(string name, int place)
    {
        if (_defaults.ContainsKey(name))
            return;
        // OpenGL writes as many floats as the uniform has. For a smaller uniform, the rest stay
        // zero.
        var value = Vector4.Zero;
        _gl.GetUniform(_program, place, (float*)&value);
        _defaults[name] = value;
    }

    private int Find(string name)
    {
        if (!_places.TryGetValue(name, out var place))
            _places[name] = place = _gl.GetUniformLocation(_program, name);
        return place;
    }

    private uint Compile(ShaderType type, string name, string source)
    {
        var shader = _gl.CreateShader(type);
        _gl.ShaderSource(shader, source);
        _gl.CompileShader(shader);
        if (_gl.GetShader(shader, ShaderParameterName.CompileStatus) == 0)
            throw new InvalidOperationException($"Shader {name}, {type}: {_gl.GetShaderInfoLog(shader)}");
        return shader;
    }
}
