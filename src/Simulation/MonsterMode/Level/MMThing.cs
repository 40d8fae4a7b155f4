namespace Kiv.Simulation.MonsterMode;

/// <summary>A visible object in a level. Its view exists from when it appears in <see cref="MMGameLevel.Things"/> until it is gone.</summary>
public abstract class MMThing(MMGameLevel level, Vector2 position)
{
    public MMGameLevel GameLevel { get; } = level;

    /// <summary>In cells from the board's lower left corner; y grows upwards.</summary>
    public Vector2 Position { get; set; } = position;

    /// <summary>Where it was a step ago, for drawing between steps.</summary>
    public Vector2 PreviousPosition { get; internal set; } = position;

    public float StartTime { get; } = level.Time;

    public float Age => GameLevel.Time - StartTime;

    public bool IsGone { get; private set; }

    public void Remove() => IsGone = true;

    public float DistanceTo(MMThing other) => Vector2.Distance(Position, other.Position);

    public Vector2 DirectionTo(MMThing other) => (other.Position - Position).Unit();

    internal virtual void Update()
    {
    }

    /// <summary>Teleports it, so that nothing is interpolated between the two positions.</summary>
    internal void PlaceAt(Vector2 position) => Position = PreviousPosition = position;
}
