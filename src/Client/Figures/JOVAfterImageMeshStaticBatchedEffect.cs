using System.Numerics;
using Kiv.Engine.Drawing;
using static Kiv.Client.Figures.JOVMeshShaderProvider;

namespace Kiv.Client.Figures;

/// <summary>
/// Leaves a trail of fading copies behind a moving character. Each copy keeps the pose that the character had at that moment. The copies
/// share the character's mesh and are reused, so a trail of full length allocates nothing. Each copy is drawn once and then shown as a
/// still picture.
/// </summary>
public sealed class JOVAfterImageMeshStaticBatchedEffect : Component, ILateUpdate
{
    /// <summary>
    /// The distance in depth between the character and its copies. They are behind a character that faces the camera, and in front of one
    /// that walks away.
    /// </summary>
    private const float DepthOffset = 0.2f;

    private readonly List<Copy> _shown = [];
    private readonly Stack<Copy> _unused = [];
    private JOVPartedMesh _mesh = null!;
    private JOVMeshAfterImage _option = null!;
    private SceneObject? _holder;
    private Vector2? _lastPlace;

    /// <summary>Whether trails are shown at all. Some screens switch them off, because trails would distract from the screen.</summary>
    public static bool EnableGlobally { get => Switch.Instance.IsOn; set => Switch.Instance.IsOn = value; }

    /// <summary>The copies that are visible now, the oldest first.</summary>
    public IEnumerable<MeshRenderer> Copies => _shown.Select(copy => copy.Renderer);

    internal void Refresh(JOVPartedMesh mesh, JOVMeshAfterImage option) => (_mesh, _option) = (mesh, option);

    public void LateUpdate()
    {
        // If the character has changed clothes, the old meshes no longer exist on the graphics card, so copies that use them are removed.
        while (_shown.Count > 0 && (!EnableGlobally || LifeLeft(_shown[0]) <= 0 || _shown[0].Renderer.Vertices != _mesh.Renderer.Vertices))
            WithdrawOldest();
        if (EnableGlobally && HasMovedOn())
            Deploy();
        foreach (var copy in _shown)
            Paint(copy);
    }

    protected override void OnDisable()
    {
        while (_shown.Count > 0)
            WithdrawOldest();
    }

    protected override void OnDestroy() => _holder?.Destroy();

    private bool HasMovedOn()
    {
        var place = Transform.WorldPosition.AsVector2();
        _lastPlace ??= place;
        if (Vector2.Distance(place, _lastPlace.Value) <= _option.EmitDistance * _mesh.Height / (_mesh.IsOnScreen ? 6 : 1))
            return false;
        _lastPlace = place;
        return true;
    }

    private void Deploy()
    {
        var source = _mesh.Renderer;
        var copy = _unused.Count > 0 ? _unused.Pop() : CreateCopy();
        if (copy.Skin.Length != source.Skin.Length)
            copy.Skin = new Matrix4x4[source.Skin.Length];
        source.Skin.CopyTo(copy.Skin);
        copy.Start = Host.Clock.Time;

        var renderer = copy.Renderer;
        renderer.Vertices = source.Vertices;
        renderer.Indices = source.Indices;
        renderer.Texture = source.Texture;
        renderer.Decals = source.Decals;
        renderer.Skin = copy.Skin;
        renderer.Material.Set("_FaceUV", source.Material.GetColor("_FaceUV"));
        renderer.Transform.SetWorld(source.Transform.World);
        renderer.Object.Layer = Object.Layer;
        renderer.SortOrder = source.SortOrder - 1;
        // The limit is five degrees beyond sideways, so a character that looks to the side counts as facing the camera.
        copy.LooksDown = Vector3.Transform(Vector3.UnitZ, _mesh.GetCharacterRotation()).Z < 0.087f;
        renderer.DepthOffset = copy.LooksDown ? DepthOffset : -DepthOffset;
        renderer.Object.ActiveSelf = true;
        renderer.HoldStill();
        _shown.Add(copy);
        while (_shown.Count > _option.MaxEmitAtOnce)
            WithdrawOldest();
    }

    private Copy CreateCopy()
    {
        _holder ??= new SceneObject($"{Object.Name} (AfterImage)");
        return new(new SceneObject("copy", _holder).Add<MeshRenderer>());
    }

    private void Paint(Copy copy)
    {
        var (material, now) = (copy.Renderer.Material, Host.Clock.Time);
        var alpha = Math.Clamp(_option.GetAlpha(LifeLeft(copy)) * _mesh.Alpha, 0, 1);
        material.Set(NameOf(ShaderProperty.kAlpha), alpha);
        var team = _option.GetTeamColor(now, _mesh.GetColor(ShaderProperty.kTeamColor));
        if (team != material.GetColor(NameOf(ShaderProperty.kTeamColor)))
        {
            material.Set(NameOf(ShaderProperty.kTeamColor), team);
            copy.Renderer.HoldStill();
        }
        material.Set(NameOf(ShaderProperty.kTintColor), _option.GetTintColor(now));
        material.Set(NameOf(ShaderProperty.kOverlay), _option.GetOverlayColor(copy.Start));
        if (!copy.LooksDown)
            SinkBehindYounger(copy, alpha);
    }

    /// <summary>
    /// Moves a copy back while it fades. Otherwise the oldest copy behind a character that walks away would cover all others.
    /// </summary>
    private void SinkBehindYounger(Copy copy, float alpha)
    {
        var (nearest, farthest) = (float.MaxValue, float.MinValue);
        foreach (var other in _shown)
            if (!other.LooksDown)
                (nearest, farthest) = (MathF.Min(nearest, other.Z), MathF.Max(farthest, other.Z));
        copy.Renderer.DepthOffset = float.Lerp(nearest, farthest, 1 - alpha) - copy.Z - DepthOffset;
    }

    private float LifeLeft(Copy copy) => _option.EmitLifetimeInSec <= 0 ? 0 : 1 - (float)(Host.Clock.Time - copy.Start) / _option.EmitLifetimeInSec;

    private void WithdrawOldest()
    {
        var copy = _shown[0];
        _shown.RemoveAt(0);
        copy.Renderer.Object.ActiveSelf = false;
        _unused.Push(copy);
    }

    private sealed class Switch : Singleton<Switch>
    {
        public bool IsOn { get; set; } = true;
    }

    private sealed class Copy(MeshRenderer renderer)
    {
        public MeshRenderer Renderer => renderer;
        public Matrix4x4[] Skin { get; set; } = [];
        public double Start { get; set; }
        public bool LooksDown { get; set; }
        public float Z => renderer.Transform.Position.Z;
    }
}
