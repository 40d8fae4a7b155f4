namespace Kiv.Simulation.MonsterMode;

/// <summary>Something visible in a stage. The view shows it as long as it is in <see cref="MMGameLevel.Things"/>.</summary>
public abstract class MMThing(MMGameLevel level, Vector2 position)
{
    public MMGameLevel GameLevel { get; } = level;

    /// <summary>In cells, from the lower left corner of the board; y grows upwards.</summary>
    public Vector2 Position { get; set; } = position;

    /// <summary>The position one step ago. From there, the view moves the thing smoothly to the new one.</summary>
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

    /// <summary>Moves the thing at once, so that the view doesn't draw it on the way there.</summary>
    internal void PlaceAt(Vector2 position) => Position = PreviousPosition = position;
}
