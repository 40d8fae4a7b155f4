using System.Numerics;
using Kiv.Client.Match;
using Kiv.Simulation.MonsterMode;

namespace Kiv.Client.MonsterMode;

/// <summary>A thing with a mesh. It stands a little below its place, so that its body is where it is hit.</summary>
public abstract class FigureView : IDisposable
{
    private const float TurnSpeed = 18;

    private float _yaw = 180;

    /// <param name="bulk">1 for hero and common monsters; shadow and effects grow with it.</param>
    protected FigureView(LevelView view, MMThing thing, JOVPartedMesh mesh, float bulk = 1)
    {
        View = view;
        Thing = thing;
        Mesh = mesh;
        Bulk = bulk;
        Root = new SceneObject(mesh.ModelName, view.Root);
        Root.Transform.Scale = new Vector3(bulk);
        mesh.SetParent(Root);
        mesh.SetLayerAll(Layers.Default);
        mesh.SetSortingOrder(0);
        mesh.SetShadow(JOVPartedMesh.EShadowType.kNone);
        mesh.SetActive(true);
    }

    public MMThing Thing { get; }
    public JOVPartedMesh Mesh { get; }
    public SceneObject Root { get; }
    public float Bulk { get; }

    /// <summary>Where its shadow lies.</summary>
    public Vector2 Ground => View.PlaceOf(Thing) - new Vector2(0, 0.22f * Bulk);

    protected LevelView View { get; }

    /// <summary>How much thinner its line is than its height would make it.</summary>
    protected virtual float LineBulk => 1;

    protected float LineScale { get; init; } = 1;

    /// <summary>Cells above its shadow.</summary>
    protected float Lift { get; private set; }

    public abstract void Update(float delta);

    public virtual void Draw(in Painter painter)
    {
        if (Root.ActiveSelf)
            painter.Put(View.Art.Shadow, Ground, Depth.Marks, 3, 1.1f * Bulk / (1 + 0.25f * Lift));
    }

    public void Dispose()
    {
        View.Effects.StopAll(this);
        Root.Destroy();
    }

    /// <param name="yaw">Degrees clockwise from up.</param>
    protected void Stand(float delta, float yaw, float lift = 0, float aside = 0)
    {
        // Large on the screen, a figure would have a thick line that shows its corners.
        Mesh.SetShaderProperty(JOVMeshShaderProvider.ShaderProperty.kOutlineScale, LineScale / MathF.Max(1, View.Camera.Magnification * LineBulk));
        _yaw += float.Ieee754Remainder(yaw - _yaw, 360) * MathF.Min(1, TurnSpeed * delta);
        Lift = lift;
        Root.Transform.Position = new Vector3(Ground + new Vector2(aside, lift), Depth.Walker(View.PlaceOf(Thing).Y));
        Mesh.SetCharacterRotation(Quaternion.CreateFromAxisAngle(Vector3.UnitY, float.DegreesToRadians(_yaw)));
    }

    /// <summary>Shows the effect on the figure while <paramref name="isWanted"/> is true.</summary>
    protected void Wear(EEffect effect, bool isWanted, SceneObject? on = null)
    {
        if (isWanted == View.Effects.IsPlaying(effect, this))
            return;
        if (isWanted)
            View.Effects.PlayOn(effect, on ?? Root, this);
        else
            View.Effects.Stop(effect, this);
    }

    protected static JOVMeshCharacter Dress(int characterID, IEnumerable<int> items)
    {
        var mesh = JOVMeshCreator.Instance.CreateCharacter(characterID) ?? throw new InvalidDataException($"character {characterID} has no model");
        JOVMeshCreator.Instance.MatchCharacterMeshByItemList(items, mesh);
        return mesh;
    }
}

/// <summary>Hero or monster: it has health, and flashes when it is hit.</summary>
public abstract class UnitView(LevelView view, MMUnit unit, JOVPartedMesh mesh, float bulk = 1) : FigureView(view, unit, mesh, bulk)
{
    private const float FlashSeconds = 0.16f;

    private (Color Color, float Left) _flash;
    private Color _tint;
    private float? _height;

    /// <summary>Where its gauge stands.</summary>
    public abstract Vector2 Head { get; }

    /// <summary>Where the texts that fly up from it come to rest.</summary>
    public Vector2 TextRest => Head + new Vector2(0, unit is MMPlayer ? 1.1f : 0.85f);

    /// <summary>From its feet to the top of its hair or hat, while it stands.</summary>
    protected float Height => _height ??= Mesh.GetSilhouette().Top - Root.Transform.Position.Y;

    protected MMOverHeadView OverHead { get; } = new(showsNumbers: unit is MMPlayer);

    public abstract void Play(EMMAnimation animation, float speed);

    public void Flash(Color color) => _flash = (color, FlashSeconds);

    /// <param name="tint">Laid over it while it doesn't flash.</param>
    protected void UpdateUnit(float delta, Color tint)
    {
        OverHead.Update(delta, unit.HP, unit.MaxHP);
        _flash.Left -= delta;
        tint = _flash.Left > 0 ? _flash.Color.WithAlpha(0.8f * _flash.Left / FlashSeconds) : tint;
        if (tint != _tint)
            Mesh.SetColor(JOVMeshShaderProvider.ShaderProperty.kTintColor, _tint = tint);
    }
}
