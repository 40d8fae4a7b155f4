using System.Numerics;
using Kiv.Client.Figures;
using Kiv.Client.Match;
using Kiv.Simulation.MonsterMode;

namespace Kiv.Client.MonsterMode;

/// <summary>
/// A figure with a mesh. It is drawn a little below its position, so that the position is in the middle of its body, where shots hit.
/// </summary>
public abstract class FigureView : IDisposable
{
    /// <param name="bulk">The size of the figure's shadow and effects. 1 for the hero and common monsters.</param>
    protected FigureView(LevelView view, MMThing thing, JOVPartedMesh mesh, float bulk = 1)
    {
        View = view;
        Thing = thing;
        Mesh = mesh;
        Bulk = bulk;
        Root = new SceneObject(mesh.ModelName, view.Root);
        Root.Transform.Scale = new Vector3(bulk);
        mesh.IsLarge = bulk > 1;
        mesh.SetParent(Root);
        mesh.SetLayerAll(Layers.Default);
        mesh.SetSortingOrder(0);
        mesh.SetPlazaShadow();
        mesh.SetShadow(JOVPartedMesh.EShadowType.kIngame);
        mesh.SetActive(true);
    }

    public MMThing Thing { get; }
    public JOVPartedMesh Mesh { get; }
    public SceneObject Root { get; }
    public float Bulk { get; }

    /// <summary>The position of the figure's shadow.</summary>
    public Vector2 Ground => View.PlaceOf(Thing) - new Vector2(0, 0.22f * Bulk);

    protected LevelView View { get; }

    protected float LineScale { get; init; } = 1;

    /// <summary>The figure's height above its shadow, in cells.</summary>
    protected float Lift { get; private set; }

    public abstract void Update(float delta);

    public virtual void Draw(in Painter painter)
    {
    }

    public void Dispose()
    {
        View.Effects.StopAll(this);
        Root.Destroy();
    }

    /// <param name="yaw">The direction in which the figure looks, in degrees clockwise from up.</param>
    protected void Stand(float yaw, float lift = 0, float aside = 0)
    {
        // Large figures have the same thin outline as the hero, also when the camera zooms in. The corners of a thick line would be visible.
        Mesh.SetShaderProperty(JOVMeshShaderProvider.ShaderProperty.kOutlineScale,
            LineScale / MathF.Max(1, View.Camera.Magnification) / MathF.Max(1, Mesh.Height / HeroView.Size));
        Lift = lift;
        Mesh.Lift = lift / (Bulk * Mesh.Transform.Scale.Y);
        Root.Transform.Position = new Vector3(Ground + new Vector2(aside, lift), Depth.Walker(View.PlaceOf(Thing).Y));
        Mesh.SetCharacterRotation(Quaternion.CreateFromAxisAngle(Vector3.UnitY, float.DegreesToRadians(yaw)));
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

/// <summary>The view of the hero or a monster. It shows the unit's health, and flashes when the unit is hit.</summary>
public abstract class UnitView(LevelView view, MMUnit unit, JOVPartedMesh mesh, float bulk = 1) : FigureView(view, unit, mesh, bulk)
{
    private const float FlashSeconds = 0.16f;

    private (Color Color, float Left) _flash;
    private Color _tint;
    private float? _height;

    /// <summary>The position of the health bar.</summary>
    public abstract Vector2 Head { get; }

    /// <summary>The position at which the texts above the unit stop.</summary>
    public Vector2 TextRest => Head + new Vector2(0, unit is MMPlayer ? 1.1f : 0.85f);

    /// <summary>The height of the standing figure, from the feet to the top of the hair or hat.</summary>
    protected float Height => _height ??= Mesh.GetSilhouette().Top - Root.Transform.Position.Y;

    protected MMOverHeadView OverHead { get; } = new(showsNumbers: unit is MMPlayer);

    public abstract void Play(EMMAnimation animation, float speed);

    public void Flash(Color color) => _flash = (color, FlashSeconds);

    /// <param name="tint">The figure's colour while it doesn't flash.</param>
    protected void UpdateUnit(float delta, Color tint)
    {
        OverHead.Update(delta, unit.HP, unit.MaxHP);
        _flash.Left -= delta;
        tint = _flash.Left > 0 ? _flash.Color.WithAlpha(0.8f * _flash.Left / FlashSeconds) : tint;
        if (tint != _tint)
            Mesh.SetColor(JOVMeshShaderProvider.ShaderProperty.kTintColor, _tint = tint);
    }
}
