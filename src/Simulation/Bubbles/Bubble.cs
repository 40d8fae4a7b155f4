namespace Kiv.Simulation.Bubbles;

/// <summary>A water bubble on the board.</summary>
public sealed partial class Bubble : TileObjectBase, IExplosive, IUpdatableTileObject
{
    public const int PlainBubble = -1;

    private const uint KindBit = 8;

    private Bubble(UIDProvider provider, uint remoteUID)
        : base(provider, remoteUID, UIDBase.Bubble)
    {
        CanPlaceBubble = false;
        CanPassKickedBubble = false;
        HP = 1;
        SelfBitFlag = KindBit;
    }

    /// <summary>
    /// How many cells the water reaches on each side. With 0 it covers only the bubble's own cell; below 0 there is no water.
    /// </summary>
    public int Power { get; set; }

    /// <summary>When the fuse runs out, as match time in seconds.</summary>
    public float ExpireGameTime { get; set; }

    public uint ExplodeTimestamp { get; set; }

    public uint CreatedTimestamp { get; set; }

    public uint OwnerUID { get; set; }

    public int Team { get; set; }

    /// <summary>The skill that made the bubble; 0 or less for a plain bubble.</summary>
    public int BubbleItemId { get; private init; }

    /// <summary>The row of the skill's object; 0 for a plain bubble.</summary>
    public int ObjectId { get; private set; }

    /// <summary>The skill's buffs; null for a plain bubble.</summary>
    public List<BuffActivator>? BuffActivatorList { get; private set; }

    /// <summary>Whether the bubble has no fuse, but waits until its owner sets it off.</summary>
    public bool IsRemote { get; private set; }

    public bool HasRemoteExplodeTriggered { get; private set; }

    /// <summary>Whether this is a remote bubble that has the usual fuse by now.</summary>
    public bool IsLit { get; private set; }

    /// <summary>When a kicked bubble comes to rest, as match time in seconds.</summary>
    public float KickingExpiresGameTime { get; set; }

    /// <summary>Whether the bubble can form a chain with other bubbles of its team.</summary>
    public bool AllowTeamBubble { get; set; } = true;

    /// <summary>Whether the bubble is in the air after a throw. It can't burst before it lands.</summary>
    public bool BeingThrownState { get; set; }

    public override string ToString() => $"[Bubble(U:{UID})) : Power={Power}]";
}

/// <summary>What <see cref="Bubble.Create"/> needs. The members mean the same as those of the bubble.</summary>
public readonly record struct StNewBubble()
{
    public required StCellCoord Coordinate { get; init; }

    public int BubbleItemId { get; init; } = Bubble.PlainBubble;

    public int Power { get; init; }

    /// <summary>The UID from the server or the judge; 0 gives the bubble a local one.</summary>
    public uint RemoteUID { get; init; }

    public uint CreatedTimestamp { get; init; }

    public uint OwnerUID { get; init; }

    public float ExpireGameTime { get; init; }

    public int Team { get; init; }
}

/// <summary>A bubble that a player has asked for, and that the judge has not confirmed yet.</summary>
/// <param name="BubbleContext">The bubble that is shown until then; null for computer players.</param>
/// <param name="ShadowID">The number of the request.</param>
public sealed record StPendingBubble(
    Bubble? BubbleContext,
    uint ShadowID,
    uint PlayerUID,
    Vector2 PlayerPosition,
    uint CreatedTimestamp,
    bool IsInvisible);
