using System.Diagnostics;
using System.Numerics;
using Kiv.Engine.Drawing;
using Kiv.Engine.Meshes;
using Kiv.Tables.Characters;
using static Kiv.Client.Figures.JOVMeshShaderProvider;

namespace Kiv.Client.Figures;

/// <summary>
/// A mesh that is assembled from parts with a common skeleton. Its height is the scale of its object, and its feet are at the object's
/// origin. <see cref="JOVMeshCreator"/> creates these meshes. Destroy their <see cref="Component.Object"/> when they are no longer needed.
/// </summary>
public abstract partial class JOVPartedMesh : Component, IAnimate, IAnchoredMesh
{
    /// <summary>A team index that stands for the mesh's own colour.</summary>
    public const int SYMBOL_ORIGIN_COLOR = -1;

    /// <summary>The rotation of a character that looks at the person in front of the screen.</summary>
    public static readonly Quaternion DEFAULT_CHARACTER_ROT = Quaternion.CreateFromAxisAngle(Vector3.UnitY, MathF.PI);

    /// <summary>How far the camera looks down on characters during a match and on other screens.</summary>
    private static readonly Quaternion MatchTilt = Quaternion.CreateFromAxisAngle(Vector3.UnitX, float.DegreesToRadians(-16));
    private static readonly Quaternion ScreenTilt = Quaternion.CreateFromAxisAngle(Vector3.UnitX, float.DegreesToRadians(-8));

    private static readonly Color Ink = new(0.17f, 0.14f, 0.31f, 1);
    private const float InkRatio = 0.7f;

    /// <summary>
    /// The room for a figure in the interface, as a fraction of its usual height. A figure is drawn smaller if what it wears is higher.
    /// </summary>
    private const float RoomOnScreen = 1.36f;

    // Widths of the outline, as fractions of the character's height.
    private const float MatchOutline = 0.036f;
    private const float ScreenOutline = 0.011f;

    /// <summary>How much wider the outline of a highlighted character is.</summary>
    private const float PickedOutline = 1.3f;

    /// <summary>In degrees. A character that walks sideways turns a little towards the camera, so that its face stays visible.</summary>
    private const float SideTurn = 38;

    // How far one part must be in front of another part to get a line between them, as fractions of the height. With lower values, glasses
    // draw lines on the cheeks. Large figures show where such a line breaks off, so they have lines only between distant parts.
    private const float MatchLineStep = 0.12f;
    private const float ScreenLineStep = 0.35f;

    /// <summary>
    /// PERF: the time per frame that is spent on assembling characters if pictures load in the background. The remaining characters follow
    /// in the next frames.
    /// </summary>
    private static readonly TimeSpan DressingShare = TimeSpan.FromMilliseconds(5);

    private static (long Frame, TimeSpan Spent) _dressing;

    private readonly Dictionary<int, string> _boneNames = [];
    private readonly Dictionary<string, SceneObject> _bones = [];
    private readonly Dictionary<EShadowType, JOVMeshShadow> _shadows = [];
    private readonly HashSet<int> _loadedPresets = [];
    private readonly SkinnedPose _pose = new([]);
    private SceneObject _figure = null!;
    private Vector3 _usualScale;
    private MeshRenderer _renderer = null!;
    private IReadOnlyDictionary<int, IReadOnlyList<int>> _presets = new Dictionary<int, IReadOnlyList<int>>();
    private Quaternion _rotation = DEFAULT_CHARACTER_ROT;
    private SkinnedMesh? _mesh;
    private bool _isStale;
    private string _pelvisName = "";
    private int _pelvis = -1;
    private float _outlineScale = 1;

    public enum EShadowType { kNone, kIngame, kUI }

    public int ID { get; private set; }
    public int ModelID { get; private set; }
    public string ModelName { get; private set; } = "";
    public JOVMeshAnimator MeshAnimator { get; private set; } = null!;

    /// <summary>The index of the team colour, or <see cref="SYMBOL_ORIGIN_COLOR"/>.</summary>
    public int CurrentTeamIndex { get; private set; } = SYMBOL_ORIGIN_COLOR;

    /// <summary>The index of the colour that the mesh has without a team.</summary>
    public int DefaultColor { get; internal set; }

    private int CurrentColor => CurrentTeamIndex == SYMBOL_ORIGIN_COLOR ? DefaultColor : CurrentTeamIndex;

    public float Alpha { get; private set; } = 1;

    /// <summary>How far the mesh is above the ground, as a fraction of its height. Its shadow stays on the ground.</summary>
    public float Lift { get; set; }

    public bool IsDrawnOutline { get; private set; }

    /// <summary>Whether the mesh is part of the interface. It has more details and thinner outlines there than on the board.</summary>
    internal bool IsOnScreen => Object.Layer == Layers.Ui;

    /// <summary>Set this for a figure on a board that is much larger than a player. It then has as many details as in the interface.</summary>
    internal bool IsLarge { get; set; }

    private bool IsFine => IsOnScreen || IsLarge;

    internal void Initialize(
        int id, ModelsTable.ModelsData model, MeshKind kind, IReadOnlyDictionary<int, JOVMeshAnimator.State> states,
        IReadOnlyDictionary<int, IReadOnlyList<int>> presets, int defaultColor)
    {
        ID = id;
        ModelID = model.ModelID;
        ModelName = model.Name;
        _pelvisName = model.BonePelvis;
        DefaultColor = defaultColor;
        foreach (var (bone, name) in kind.Bones(model))
            if (AnimationData.IsPresent(name))
                _boneNames[bone] = name;
        _presets = presets;
        _figure = new SceneObject("figure", Object);
        _figure.Transform.Scale = _usualScale = JOVMeshCreator.ConvertStringToVector3(model.SkinningScale);
        _renderer = _figure.Add<MeshRenderer>();
        MeshAnimator = new(_pose, states);
        Turn();
        SetTeamColorToDefault();
        OnInitialized();
    }

    protected virtual void OnInitialized() { }

    // The appearance of the mesh

    /// <summary>The texture with all faces of the character.</summary>
    protected abstract Texture? FaceTexture { get; }

    /// <summary>Returns the parts of which the mesh consists now.</summary>
    private protected abstract IEnumerable<MeshPart> GetParts(bool fine);

    /// <summary>Removes all parts, so that <see cref="GetParts"/> returns none.</summary>
    private protected abstract void ForgetParts();

    /// <summary>Call this after the parts have changed, so that the mesh is assembled again.</summary>
    protected void MarkStale() => _isStale = true;

    public void SetTeamColor(int teamIndex)
    {
        // The team's sign on the clothes is part of the mesh, so the mesh must be assembled again.
        _isStale |= CurrentTeamIndex != teamIndex;
        CurrentTeamIndex = teamIndex;
        JOVMeshCreator.TryGetTeamColor(CurrentColor, out var main, out var overlay);
        SetColor(ShaderProperty.kTeamColor, main);
        SetColor(ShaderProperty.kOverlay, overlay);
        foreach (var shadow in _shadows.Values)
            shadow.SetTeamColor(teamIndex == SYMBOL_ORIGIN_COLOR ? null : main);
    }

    public void SetTeamColorToDefault() => SetTeamColor(SYMBOL_ORIGIN_COLOR);

    /// <summary>Sets the most pixels that the mesh is drawn with on a side. 0 means no limit.</summary>
    public void SetPictureSide(int pixels) => _renderer.PictureSide = pixels;

    public void SetColor(ShaderProperty property, Color color) => _renderer.Material.Set(NameOf(property), color);

    public void SetMaterialEnableKeyword(string keyword) => _renderer.Material.SetKeyword(keyword, true);

    public void SetMaterialDisableKeyword(string keyword) => _renderer.Material.SetKeyword(keyword, false);

    public Color GetColor(ShaderProperty property) => _renderer.Material.GetColor(NameOf(property));

    /// <summary>Sets a value of the material. The scale of the outline is a factor for its usual width.</summary>
    public void SetShaderProperty(ShaderProperty property, float value)
    {
        if (property == ShaderProperty.kOutlineScale)
            _outlineScale = value;
        else
            _renderer.Material.Set(NameOf(property), value);
    }

    /// <summary>
    /// Highlights a character by a wider outline in the outline colour. Otherwise each character has a thin dark outline.
    /// </summary>
    public void DrawOutline(bool drawn)
    {
        IsDrawnOutline = drawn;
        SetShaderProperty(ShaderProperty.kOutlineColorRatio, drawn ? 1 : InkRatio);
        if (drawn)
            return;
        _outlineScale = 1;
        SetColor(ShaderProperty.kOutlineColor, Ink);
    }

    public void SetAlpha(float alpha)
    {
        Alpha = alpha;
        SetShaderProperty(ShaderProperty.kAlpha, alpha);
        foreach (var shadow in _shadows.Values)
            shadow.SetAlpha(alpha);
        foreach (var attached in Attached)
            attached.SetAlpha(alpha);
    }

    /// <summary>Sets whether the mesh can be transparent. Changing it to opaque also resets its opacity.</summary>
    public void SetShader(ShaderType type)
    {
        if (type == ShaderType.kOpaque)
            SetAlpha(1);
    }

    public void SetLayerAll(int layer)
    {
        Object.SetLayerBelow(layer);
        _isStale = true;
        Turn();
    }

    public void SetSortingOrder(int order)
    {
        _renderer.SortOrder = order;
        foreach (var shadow in _shadows.Values)
            shadow.SetSortingOrder(order);
    }

    // The position of the mesh

    public void SetParent(SceneObject? parent) => Object.SetParent(parent, keepWorld: false);

    public void SetLocalPosition(Vector3 position) => Transform.Position = position;

    public void SetLocalEulerAngles(Vector3 angles) => Transform.Rotation = RectAngles.ToRotation(angles);

    public void SetLocalScale(Vector3 scale) => Transform.Scale = scale;

    public virtual void SetCharacterRotation(Quaternion rotation)
    {
        _rotation = rotation;
        Turn();
    }

    public virtual Quaternion GetCharacterRotation() => _rotation;

    public virtual void SetActive(bool active) => Object.ActiveSelf = active;

    public bool IsActivated => Object.ActiveSelf;

    /// <summary>
    /// Returns an object that follows the bone, so that other objects can be attached to it. Null if the skeleton doesn't have this bone.
    /// </summary>
    public SceneObject? FindBone(int bone) => BoneNameOf(bone) is { } name ? FindBone(name) : null;

    protected string? BoneNameOf(int bone) => _boneNames.GetValueOrDefault(bone);

    public SceneObject? FindBone(string name)
    {
        Refresh();
        if (_bones.TryGetValue(name, out var known) && known.IsAlive())
            return known;
        var number = _pose.Find(name);
        if (number < 0)
            return null;
        var bone = _bones[name] = new SceneObject(name, _figure);
        Place(bone, number);
        return bone;
    }

    // The shadows of the mesh

    internal void AddShadow(EShadowType type, string path, string position, string scale)
    {
        var ring = type == EShadowType.kIngame ? JOVResources.Load<Sprite>("Models/Characters/Shadows/team_ring") : null;
        var shadow = new JOVMeshShadow(Object, JOVMeshCreator.ConvertStringToVector3(position), JOVMeshCreator.ConvertStringToVector3(scale), ring);
        shadow.SetSprite(JOVResources.Load<Sprite>(path));
        _shadows[type] = shadow;
    }

    /// <summary>Shows the shadow of this type and hides the others.</summary>
    public void SetShadow(EShadowType type)
    {
        foreach (var (kind, shadow) in _shadows)
            shadow.SetVisible(kind == type);
    }

    /// <summary>Gives the shadow the colour that shadows have on the boards of this theme.</summary>
    public void SetIngameShadow(string theme) => SetIngameShadowFromPath($"Ingame/Map/{theme}/item/shadow_00");

    public void SetPlazaShadow() => SetIngameShadowFromPath("Ingame/Plaza/shadow");

    /// <summary>Replaces the picture of the shadow in matches and the plaza. If there is no such picture, the shadow stays as it is.</summary>
    public void SetIngameShadowFromPath(string path)
    {
        if (_shadows.TryGetValue(EShadowType.kIngame, out var shadow) && JOVResources.Load<Sprite>(path) is { } sprite)
            shadow.SetSprite(sprite);
    }

    // The animations of the mesh

    /// <summary>Loads the clips of these presets. Presets that are loaded already are skipped.</summary>
    public void SetAnimations(params IEnumerable<int> presets) =>
        MeshAnimator.LoadClips(presets.Where(_loadedPresets.Add).SelectMany(preset => _presets.GetValueOrDefault(preset, [])).Distinct());

    public void PlayAnimation(int stateId) => MeshAnimator.PlayAnimation(stateId);

    public void RemoveAnimationClips()
    {
        MeshAnimator.RemoveAllClips();
        _loadedPresets.Clear();
    }

    public void FreezeAnimating() => MeshAnimator.FreezeAnimating();

    public void ReleaseAnimating() => MeshAnimator.ReleaseAnimating();

    public virtual void Animate()
    {
        // PERF: loading the parts and joining them are separate steps. If loading takes too long, joining waits for the next frame.
        if (_isStale && HasTimeToDress())
            Dress(static figure => figure.GetParts(figure.IsFine).ToList());
        if (_isStale && HasTimeToDress())
            Dress(static figure => figure.Refresh());
        foreach (var attached in Attached)
            attached.Bend(_pose);
        // Characters in the interface keep moving while the match behind them is paused.
        MeshAnimator.Update(IsOnScreen && Host.Clock.IsPaused ? Host.Clock.UnscaledDelta : Host.Clock.Delta);
        foreach (var attached in Attached)
            attached.Follow(this);
        foreach (var bone in _bones.Values)
            if (bone.IsAlive())
                Place(bone, _pose.Find(bone.Name));

        // The y axis of textures points down.
        _renderer.Material.Set("_FaceUV", new Color(MeshAnimator.FaceUV.X, -MeshAnimator.FaceUV.Y, 0, 0));
        var (line, step) = IsOnScreen ? (ScreenOutline, ScreenLineStep) : (MatchOutline, MatchLineStep);
        line *= _outlineScale * (IsDrawnOutline ? PickedOutline : 1);
        _renderer.Material.Set(NameOf(ShaderProperty.kOutlineScale), new Color(Height * line, Height * step, 0, 0));
        foreach (var shadow in _shadows.Values)
            shadow.Update(BodyHeight, Lift, BodyWay);
    }

    /// <summary>
    /// Places this mesh on the seat of another one. Both use the same depth buffer, so each one hides the parts of the other that are
    /// behind it.
    /// </summary>
    protected void SitOn(JOVPartedMesh carrier, SceneObject seat)
    {
        var scale = _figure.Transform.Scale;
        _figure.Transform.SetWorld(seat.Transform.World);
        _figure.Transform.Scale = scale;
        _renderer.Carrier = carrier._renderer;
    }

    protected void StandUp()
    {
        _figure.Transform.Position = Vector3.Zero;
        _renderer.Carrier = null;
        Turn();
    }

    protected override void OnEnable() => MeshAnimator?.RewindAnimation();

    /// <summary>How far the hips are above their normal height.</summary>
    private float BodyHeight => BodyMove.Y;

    /// <summary>How far the hips have moved over the ground, as the picture shows it.</summary>
    private Vector2 BodyWay => Vector3.Transform(BodyMove with { Y = 0 } * _figure.Transform.Scale, _figure.Transform.Rotation).AsVector2();

    private Vector3 BodyMove => _pelvis < 0 ? default : _pose.Places[_pelvis].Translation - _pose.Bones[_pelvis].Place;

    /// <summary>The height of the mesh in world units.</summary>
    internal float Height => Vector3.TransformNormal(Vector3.UnitY, _figure.Transform.World).Length();

    /// <summary>The highest point of the mesh with all that it wears, in its resting pose, as a fraction of its height.</summary>
    public float Top { get; private set; }

    /// <summary>Returns the area that the mesh covers in its resting pose. This is slow, because it reads each vertex.</summary>
    public Rect GetSilhouette()
    {
        Refresh();
        var low = new Vector2(float.MaxValue);
        var high = new Vector2(float.MinValue);
        var world = _figure.Transform.World;
        foreach (ref readonly var vertex in _renderer.Vertices.AsSpan())
        {
            var seen = Vector3.Transform(vertex.Position, world).AsVector2();
            (low, high) = (Vector2.Min(low, seen), Vector2.Max(high, seen));
        }
        return low.X > high.X ? default : Rect.Between(low, high);
    }

    private void Turn()
    {
        if (_figure == null)
            return;
        var aside = IsOnScreen ? 0 : Vector3.Transform(Vector3.UnitZ, _rotation).X;
        var turned = Quaternion.Concatenate(_rotation, Quaternion.CreateFromAxisAngle(Vector3.UnitY, float.DegreesToRadians(SideTurn * aside)));
        _figure.Transform.Rotation = Quaternion.Concatenate(turned, IsOnScreen ? ScreenTilt : MatchTilt);
    }

    private void Place(SceneObject bone, int number)
    {
        if (number < 0 || !Matrix4x4.Decompose(_pose.Places[number], out var scale, out var rotation, out var position))
            return;
        bone.Transform.Position = position;
        bone.Transform.Rotation = rotation;
        bone.Transform.Scale = scale;
    }

    /// <summary>
    /// Releases the large arrays now. A closed screen may still refer to this mesh and would otherwise keep them in memory.
    /// </summary>
    protected override void OnDestroy()
    {
        _renderer?.Carrier = null;
        _renderer?.Vertices = null;
        _renderer?.Indices = [];
        ReleaseMesh();
        ForgetParts();
    }

    private void ReleaseMesh()
    {
        if (_mesh != null && JoinedMeshes.Release(_mesh))
            Host.Graphics.Renderer?.UnloadMesh(_mesh.Vertices);
        _mesh = null;
    }

    private void Dress(Action<JOVPartedMesh> step)
    {
        var start = Stopwatch.GetTimestamp();
        step(this);
        _dressing.Spent += Stopwatch.GetElapsedTime(start);
    }

    private bool HasTimeToDress()
    {
        if (_dressing.Frame != Host.Clock.Frame)
            _dressing = (Host.Clock.Frame, TimeSpan.Zero);
        return _dressing.Spent < DressingShare || Host.Graphics.Renderer is not { Streams: true };
    }

    /// <summary>
    /// Joins the parts again if they have changed. Call this for a new mesh that replaces a visible one. Otherwise it may stay invisible
    /// for some frames.
    /// </summary>
    internal void Refresh()
    {
        if (!_isStale || GetParts(IsFine).ToList() is not { Count: > 0 } parts)
            return;
        _isStale = false;
        var mesh = JoinedMeshes.Join(parts, CurrentColor % PictureSheet.Signs);
        ReleaseMesh();
        _mesh = mesh;
        (_renderer.Vertices, _renderer.Indices) = (mesh.Vertices, mesh.Indices);
        _renderer.Texture = FaceTexture;
        _renderer.Decals = [.. JoinedMeshes.DecalsOf(parts).Select(static decal => JOVResources.Load<Texture>(decal.Path)!)];
        Top = mesh.Vertices.Max(static vertex => vertex.Position.Y);
        _figure.Transform.Scale = _usualScale * (IsOnScreen ? MathF.Min(1, RoomOnScreen / Top) : 1);
        _pose.Bones = mesh.Bones;
        _pelvis = _pose.Find(_pelvisName);
        _renderer.Skin = _pose.Skin;
    }
}
