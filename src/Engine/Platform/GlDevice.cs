/*
 * Keeps textures, frames, programs and meshes in tables under their OpenGL names, and draws them
 * in passes. BeginPass selects the frame and clears it, then Draw and DrawMesh go through Prepare,
 * which only changes the state that differs from the cached fields. With smooth edges, a pass
 * draws into a frame with several samples per pixel. FinishTarget copies such a frame to its
 * texture when the next pass begins, and Finish copies the window's frame. Code that changes the
 * OpenGL state directly must keep the cached fields in step.
 */
using System.Numerics;
using System.Runtime.InteropServices;
using Kiv.Engine.Scene;
using Silk.NET.OpenGL;

namespace Kiv.Engine.Platform;

/// <summary>Draws with OpenGL 3.3. Uses the context that is current on this thread.</summary>
internal sealed unsafe class GlDevice : IGraphicsDevice
{
    /// <summary>
    /// Only the width of a target is compared with this.
    /// </summary>
    private const int LargestSmoothTarget = 2048;

    private readonly GL _gl;
    private readonly Dictionary<int, TextureSpec> _textures = [];
    /// <summary>
    /// Frames that draw straight into a texture, under the texture's name. Some of these names also
    /// have an entry in _smoothTargets, which FrameOf prefers.
    /// </summary>
    private readonly Dictionary<int, GlFrame> _targets = [];
    private readonly Dictionary<int, GlFrame> _smoothTargets = [];
    private readonly Dictionary<int, GlProgram> _programs = [];
    private readonly Dictionary<int, GlMesh> _meshes = [];
    /// <summary>
    /// The one mesh that all sprites share. Send replaces its content.
    /// </summary>
    private readonly GlMesh _stream;
    private readonly bool _smoothEdges;
    private GlFrame? _smoothFrame;
    private DrawPass _pass;
    private int _passNumber;
    /// <summary>
    /// This field and the next three mirror the state of the context. Null makes Prepare select the
    /// program again, and a texture of 0 makes it bind the next texture that isn't 0.
    /// </summary>
    private GlProgram? _program;
    private int _texture;
    private PixelArea _clip;
    private bool _depth;

    /// <param name="smoothEdges">Whether to use several samples per pixel. Null does so only if there is a graphics card, because it is
    /// slow without one.</param>
    public GlDevice(Func<string, nint> findFunction, bool? smoothEdges)
    {
        _gl = GL.GetApi(findFunction);
        // An explicit choice wins. The renderer's name only decides if the choice is null.
        _smoothEdges = smoothEdges ?? !IsSoftware(_gl.GetStringS(StringName.Renderer) ?? "");
        _stream = GlMesh.ForSprites(_gl);
        // Rows of pixels follow each other without gaps. With OpenGL's default alignment of 4, a
        // row of 5 pixels with one byte each would be expected to take 8 bytes.
        _gl.PixelStore(PixelStoreParameter.UnpackAlignment, 1);
        _gl.PixelStore(PixelStoreParameter.PackAlignment, 1);
        _gl.Enable(EnableCap.Blend);
        // Colors must already be multiplied by their alpha, because the source is added in full.
        _gl.BlendFunc(BlendingFactor.One, BlendingFactor.OneMinusSrcAlpha);
        _gl.DepthFunc(DepthFunction.Lequal);
    }

    public GraphicsFacts Facts => new(_gl.GetStringS(StringName.Renderer), _gl.GetStringS(StringName.Vendor), _gl.GetStringS(StringName.Version),
        _gl.GetInteger(GetPName.MaxTextureSize));

    /// <summary>Call this when the size of the window has changed.</summary>
    public void Resize(int width, int height)
    {
        // A frame can't change its size, so it is replaced. While there is none, passes for target
        // 0 draw directly to the window.
        _smoothFrame?.Delete();
        _smoothFrame = _smoothEdges ? GlFrame.ForSamples(_gl, width, height) : null;
    }

    /// <summary>Copies the finished frame to the window, so that it can be shown or read.</summary>
    public void Finish()
    {
        // The last pass may have drawn to a texture, so its copy is finished first. The scissor
        // test is then switched off, because it would also cut the copy to the window.
        FinishTarget();
        _gl.Disable(EnableCap.ScissorTest);
        _smoothFrame?.CopyTo(0, new PixelArea(0, 0, _smoothFrame.Width, _smoothFrame.Height));
        _gl.BindFramebuffer(FramebufferTarget.Framebuffer, 0);
    }

    public int CreateTexture(in TextureSpec spec)
    {
        var texture = _gl.GenTexture();
        _gl.BindTexture(TextureTarget.Texture2D, texture);
        // The binding above bypassed Prepare, so the cached texture is no longer right.
        _texture = 0;
        var (inner, outer) = spec.AlphaOnly ? (InternalFormat.R8, PixelFormat.Red) : (InternalFormat.Rgba8, PixelFormat.Rgba);
        var wrap = (int)(spec.Repeat ? GLEnum.Repeat : GLEnum.ClampToEdge);
        // Tells OpenGL where the levels end: a width of 256 with 2 smaller levels gives 256, 128
        // and 64. Without this, the mipmap filter would need all levels down to a single pixel.
        Parameter(TextureParameterName.TextureMaxLevel, spec.SmallerLevels);
        Parameter(TextureParameterName.TextureMinFilter, (int)(spec.SmallerLevels > 0 ? GLEnum.LinearMipmapNearest : GLEnum.Linear));
        Parameter(TextureParameterName.TextureMagFilter, (int)GLEnum.Linear);
        Parameter(TextureParameterName.TextureWrapS, wrap);
        Parameter(TextureParameterName.TextureWrapT, wrap);
        // Must come after the parameters. Otherwise some drivers reserve memory for all smaller levels.
        for (var level = 0; level <= spec.SmallerLevels; level++)
            _gl.TexImage2D(TextureTarget.Texture2D, level, inner, (uint)(spec.Width >> level), (uint)(spec.Height >> level), 0, outer,
                PixelType.UnsignedByte, null);
        _textures[(int)texture] = spec;
        if (!spec.Target)
            return (int)texture;
        _targets[(int)texture] = GlFrame.ForTexture(_gl, texture, spec.Width, spec.Height);
        // Larger targets would need half a gigabyte, and look smooth enough without several samples per pixel.
        if (_smoothEdges && spec.Width <= LargestSmoothTarget)
            _smoothTargets[(int)texture] = GlFrame.ForSamples(_gl, spec.Width, spec.Height);
        return (int)texture;
    }

    public void WriteTexture(int texture, int level, in PixelArea area, ReadOnlySpan<byte> pixels)
    {
        // The format must match the one chosen in CreateTexture: one byte per pixel for AlphaOnly,
        // otherwise four. A texture that isn't in the table throws.
        var format = _textures[texture].AlphaOnly ? PixelFormat.Red : PixelFormat.Rgba;
        _gl.BindTexture(TextureTarget.Texture2D, (uint)texture);
        _texture = 0;
        fixed (byte* data = pixels)
            _gl.TexSubImage2D(TextureTarget.Texture2D, level, area.X, area.Y, (uint)area.Width, (uint)area.Height, format, PixelType.UnsignedByte, data);
    }

    public void DeleteTexture(int texture)
    {
        // Deleting an unknown texture, or the same one twice, does nothing.
        if (!_textures.Remove(texture))
            return;
        _gl.DeleteTexture((uint)texture);
        if (_targets.Remove(texture, out var target))
            target.Delete();
        if (_smoothTargets.Remove(texture, out var smooth))
            smooth.Delete();
    }

    public int CreateProgram(string name, string vertexSource, string fragmentSource)
    {
        var program = new GlProgram(_gl, name, vertexSource, fragmentSource);
        // Makes the next draw call select its program again, whatever creating this one left in
        // use.
        _program = null;
        _programs[program.Name] = program;
        return program.Name;
    }

    public int CreateMesh(ReadOnlySpan<MeshVertex> vertices, ReadOnlySpan<int> indices)
    {
        var mesh = GlMesh.ForMeshes(_gl);
        mesh.Write(MemoryMarshal.AsBytes(vertices), indices, BufferUsageARB.StaticDraw);
        _meshes[mesh.Name] = mesh;
        return mesh.Name;
    }

    public void DeleteMesh(int mesh)
    {
        if (_meshes.Remove(mesh, out var found))
            found.Delete();
    }

    public void BeginPass(in DrawPass pass)
    {
        // Must come before _pass is replaced, because it reads the target and viewport of the
        // previous pass.
        FinishTarget();
        _pass = pass;
        _passNumber++;
        _program = null;
        _texture = 0;
        var view = pass.Viewport;
        _gl.BindFramebuffer(FramebufferTarget.Framebuffer, FrameOf(pass.Target)?.Name ?? 0);
        _gl.Viewport(view.X, view.Y, (uint)view.Width, (uint)view.Height);
        _gl.Enable(EnableCap.ScissorTest);
        // Clearing obeys the scissor area, so setting it first keeps the rest of the frame
        // unchanged.
        SetClip(view);
        // The mask applies to clearing too. If a mesh had left it off, the depth buffer would keep
        // its old values.
        _gl.DepthMask(true);
        if (pass.NeedsDepth)
            _gl.Clear(ClearBufferMask.DepthBufferBit);
        if (pass.Clear is { } color)
        {
            // Multiplied by alpha to suit the blending: red with an alpha of 0.5 is cleared as
            // (0.5, 0, 0, 0.5).
            _gl.ClearColor(color.X * color.W, color.Y * color.W, color.Z * color.W, color.W);
            _gl.Clear(ClearBufferMask.ColorBufferBit);
        }
        _gl.Disable(EnableCap.DepthTest);
        _depth = false;
    }

    /// <summary>
    /// Target 0 is the window, and null stands for its own framebuffer. Any other number must be a
    /// texture created as a target, or the lookup throws.
    /// </summary>
    private GlFrame? FrameOf(int target) => target == 0 ? _smoothFrame : _smoothTargets.GetValueOrDefault(target) ?? _targets[target];

    /// <summary>Copies the result of the last pass, which has several samples per pixel, to the texture that other passes read.</summary>
    private void FinishTarget()
    {
        if (!_smoothTargets.TryGetValue(_pass.Target, out var smooth))
            return;
        _gl.Disable(EnableCap.ScissorTest);
        smooth.CopyTo(_targets[_pass.Target].Name, _pass.Viewport);
        // Target becomes 0, which has no entry in _smoothTargets, so a second call doesn't copy
        // again.
        _pass = default;
    }

    /// <summary>
    /// The FirstIndex of later Draw calls counts within these indices, so Send must come before
    /// them.
    /// </summary>
    public void Send(ReadOnlySpan<Vertex> vertices, ReadOnlySpan<int> indices) =>
        _stream.Write(MemoryMarshal.AsBytes(vertices), indices, BufferUsageARB.StreamDraw);

    public void Draw(in DrawCall call)
    {
        Prepare(call.Program, call.Texture, call.Values, call.Clip, depth: false);
        _stream.Draw(call.FirstIndex, call.IndexCount);
    }

    public void DrawMesh(in MeshCall call)
    {
        Prepare(call.Program, call.Texture, call.Values, call.Clip, depth: true);
        // Needs the program that Prepare has just selected.
        _program!.SetBones(call.Bones.Span, call.Depth);
        _gl.Viewport(call.Viewport.X, call.Viewport.Y, (uint)call.Viewport.Width, (uint)call.Viewport.Height);
        // BackFaces turns culling on, so one side of each triangle is left out. It is switched off
        // again after drawing, so that it doesn't affect sprites.
        if (call.BackFaces)
            _gl.Enable(EnableCap.CullFace);
        _gl.CullFace(IsMirrored(call.Bones.Span) ? TriangleFace.Front : TriangleFace.Back);
        _meshes[call.Mesh].Draw();
        _gl.Disable(EnableCap.CullFace);
    }

    public void ReadPixels(in PixelArea area, Span<byte> pixels)
    {
        // Samples can't be read directly. Finish copies them to the window's framebuffer and
        // leaves that one bound for reading.
        if (_pass.Target == 0)
            Finish();
        fixed (byte* data = pixels)
            _gl.ReadPixels(area.X, area.Y, (uint)area.Width, (uint)area.Height, PixelFormat.Rgba, PixelType.UnsignedByte, data);
        // OpenGL returns the lowest row first. Afterwards the first row is the top one, with four
        // bytes per pixel.
        FlipRows(pixels, area.Width * 4);
    }

    public void Dispose()
    {
        // Loops over a copy of the keys, because DeleteTexture removes entries from the table. It
        // also deletes the frames that belong to each texture.
        foreach (var texture in _textures.Keys.ToList())
            DeleteTexture(texture);
        foreach (var mesh in _meshes.Values)
            mesh.Delete();
        foreach (var program in _programs.Keys)
            _gl.DeleteProgram((uint)program);
        _stream.Delete();
        _smoothFrame?.Delete();
        _gl.Dispose();
    }

    private void Prepare(int program, int texture, ShaderValues? values, in PixelArea clip, bool depth)
    {
        if (_program?.Name != program)
        {
            _program = _programs[program];
            _program.Use(_passNumber, _pass.View);
        }
        if (_texture != texture)
        {
            _gl.ActiveTexture(TextureUnit.Texture0);
            _gl.BindTexture(TextureTarget.Texture2D, (uint)texture);
            _texture = texture;
        }
        if (values != null)
            _program.Set(values);
        // A width of 0 means that the call has no clip of its own, so the whole viewport of the
        // pass is used.
        SetClip(clip.Width == 0 ? _pass.Viewport : clip);
        if (_depth == depth)
            return;
        _depth = depth;
        if (depth)
            _gl.Enable(EnableCap.DepthTest);
        else
            _gl.Disable(EnableCap.DepthTest);
    }

    private void SetClip(in PixelArea clip)
    {
        if (_clip == clip)
            return;
        _clip = clip;
        // OpenGL rejects negative sizes, and a cast would turn them into huge ones. An area with a
        // width of -5 becomes empty, and nothing is drawn.
        _gl.Scissor(clip.X, clip.Y, (uint)Math.Max(0, clip.Width), (uint)Math.Max(0, clip.Height));
    }

    /// <summary>
    /// The z axis of the world points away from the viewer, and that of OpenGL towards the viewer. This reverses the order of all
    /// triangles. A mirrored mesh reverses it once more.
    /// </summary>
    private static bool IsMirrored(ReadOnlySpan<Matrix4x4> bones) => bones.Length > 0 && bones[0].GetDeterminant() < 0;

    /// <summary>
    /// Parts of the names of renderers that draw on the processor. The comparison is
    /// case-sensitive, and any other name counts as a graphics card.
    /// </summary>
    private static bool IsSoftware(string renderer) =>
        renderer.Contains("llvmpipe") || renderer.Contains("softpipe") || renderer.Contains("SwiftShader") || renderer.Contains("Basic Render");

    private void Parameter(TextureParameterName name, int value) => _gl.TexParameter(TextureTarget.Texture2D, name, value);

    private static void FlipRows(Span<byte> pixels, int stride)
    {
        var row = new byte[stride];
        // Swaps rows from the outside inwards. With three rows of 4 bytes, the rows at 0 and 8 are
        // swapped, then both positions are 4 and the middle row stays. An empty span skips the
        // loop.
        for (int top = 0, bottom = pixels.Length - stride; top < bottom; top += stride, bottom -= stride)
        {
            pixels.Slice(top, stride).CopyTo(row);
            pixels.Slice(bottom, stride).CopyTo(pixels.Slice(top, stride));
            row.CopyTo(pixels.Slice(bottom, stride));
        }
    }
}
