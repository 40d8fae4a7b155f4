using System.Numerics;
using Kiv.Engine.Platform;
using Kiv.Engine.Templates;

namespace Kiv.Engine.Drawing;

/// <summary>The position of a mesh: its bones in the world, and the range of depth that the mesh fills around its middle.</summary>
public readonly record struct MeshPlace(ReadOnlyMemory<Matrix4x4> Bones, float Z, float Reach)
{
    /// <summary>
    /// Whether the mesh is drawn in the same picture as the previous one. Their parts can then hide each other, and both are sorted as one
    /// item.
    /// </summary>
    internal bool JoinsLast { get; init; }
    internal bool BackFaces { get; init; }

    /// <summary>
    /// How transparent the finished picture is, from 0 to 1. It fades as a whole, so that no hidden parts of the mesh become visible.
    /// </summary>
    internal float Faded { get; init; }

    /// <summary>A colour over the finished picture.</summary>
    internal Color Overlay { get; init; }
    internal MeshStill? Still { get; init; }
    internal int Side { get; init; }
}

/// <summary>
/// Draws a mesh that is moved by bones. The mesh is sorted like a flat picture at the z of its object, and depth matters only among its own
/// parts. The <see cref="Material"/> has these colours: _TeamColor, _Overlay, _Tint, _OutlineColor and _EmphasizingColor. Its numbers are
/// _Alpha, _Outline (the width of the outline in world units), _OutlineColorRatio and _EmphasizingPow.
/// </summary>
[TemplateKind("mesh")]
public sealed class MeshRenderer : Renderer
{
    private static readonly string[] DecalNames = ["_DecalTex", "_Decal2Tex", "_Decal3Tex", "_Decal4Tex"];

    private readonly Material _outline = new("Mesh");
    private readonly List<MeshRenderer> _riders = [];
    private Matrix4x4[] _bones = [];
    private MeshStill? _still;

    public MeshRenderer()
    {
        Material.Set("_Alpha", 1f);
        _outline.SetKeyword("OUTLINE", true);
    }

    /// <summary>The vertices of the triangles. If null, nothing is drawn.</summary>
    public MeshVertex[]? Vertices { get; set; }
    public int[] Indices { get; set; } = [];
    public Texture? Texture { get; set; }

    /// <summary>The pictures that <see cref="Meshes.DecalPrint"/> has printed on the mesh. The vertices refer to them by number.</summary>
    public IReadOnlyList<Texture> Decals
    {
        get;
        set
        {
            field = value;
            Material.SetKeyword("ENABLE_DECAL", value.Count > 0);
            for (var i = 0; i < value.Count; i++)
                Material.Set(DecalNames[i], value[i]);
        }
    } = [];

    public Material Material { get; set; } = new("Mesh");

    /// <summary>
    /// How each bone moves the vertices from their resting pose, in the object's own coordinates. Without bones the mesh keeps its shape.
    /// </summary>
    public ReadOnlyMemory<Matrix4x4> Skin { get; set; }

    /// <summary>The mesh on which this one sits. Both are drawn together, and each can hide parts of the other.</summary>
    public MeshRenderer? Carrier
    {
        get;
        set
        {
            field?._riders.Remove(this);
            field = value;
            field?._riders.Add(this);
        }
    }

    /// <summary>The distance from the mesh's origin to its farthest point, in the mesh's own units.</summary>
    public float Reach { get; set; } = 2;

    /// <summary>The most pixels on a side that the mesh is drawn with, before it is stretched to its size on the screen. 0 means no limit.</summary>
    public int PictureSide { get; set; }

    public override Rect? Bounds
    {
        get
        {
            var world = Transform.World;
            return Rect.Around(new Vector2(world.M41, world.M42), new Vector2(2 * Reach * ScaleOf(world)));
        }
    }

    /// <summary>
    /// Call this when the mesh won't move any more. Its picture is then drawn once and reused. Only the transparency and the overlay
    /// colours can still change. Call it again after any other change.
    /// </summary>
    public void HoldStill() => (_still ??= new MeshStill()).Slot = -1;

    public override void Draw(Renderer2D renderer)
    {
        if (Carrier is { IsActive: true })
            return;
        var place = PlaceOf(Transform.World);
        Draw(renderer, place, SortKey);
        foreach (var rider in _riders)
            if (rider.IsActive)
                rider.Draw(renderer, place with { JoinsLast = true }, SortKey);
    }

    protected override void OnDisable()
    {
        _still?.Slot = -1;
        base.OnDisable();
    }

    /// <param name="place">The depth at which the mesh is drawn. The bones are replaced by those of this mesh.</param>
    private void Draw(Renderer2D renderer, MeshPlace place, SortKey sort)
    {
        var alpha = Material.GetFloat("_Alpha");
        if (Vertices == null || alpha <= 0)
            return;
        PlaceBones(Transform.World);
        place = place with { Bones = _bones, Faded = 1 - alpha, Still = _still, Side = PictureSide };
        var laid = LayColors();
        if (_still == null)
            Material.Values.Set("laid", laid);
        else if (laid.W < 1)
            place = place with { Overlay = (Color)new Vector4(laid.AsVector3() / (1 - laid.W), 1 - laid.W) };
        var hasRim = Material.GetFloat("_Outline") > 0;
        if (hasRim)
        {
            _outline.Values.CopyFrom(Material.Values);
            renderer.DrawMesh(Vertices, Indices, null, place with { BackFaces = true }, sort, _outline);
        }
        renderer.DrawMesh(Vertices, Indices, Texture, place with { JoinsLast = place.JoinsLast || hasRim }, sort, Material);
    }

    private MeshPlace PlaceOf(in Matrix4x4 world) =>
        new(_bones, world.M43, Reach * MathF.Max(1e-4f, new Vector3(world.M13, world.M23, world.M33).Length()));

    /// <summary>Combines all colours that lie over the mesh into one.</summary>
    private Vector4 LayColors()
    {
        var laid = new Vector4(0, 0, 0, 1);
        Lay("_Overlay", 1);
        Lay("_Tint", 1);
        Lay("_EmphasizingColor", Material.GetFloat("_EmphasizingPow"));
        return laid;

        void Lay(string name, float power)
        {
            if (!Material.Values.TryGet(name, out var color))
                return;
            var share = Math.Clamp(color.W * power, 0, 1);
            laid = Vector4.Lerp(laid, color with { W = 0 }, share);
        }
    }

    private void PlaceBones(in Matrix4x4 world)
    {
        var skin = Skin.Span;
        if (_bones.Length != Math.Max(1, skin.Length))
            _bones = new Matrix4x4[Math.Max(1, skin.Length)];
        if (skin.Length == 0)
            _bones[0] = world;
        for (var i = 0; i < skin.Length; i++)
            _bones[i] = skin[i] * world;
    }

    private static float ScaleOf(in Matrix4x4 world) =>
        MathF.Sqrt(MathF.Max(new Vector3(world.M11, world.M12, world.M13).LengthSquared(), new Vector3(world.M21, world.M22, world.M23).LengthSquared()));
}
