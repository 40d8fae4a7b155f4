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

    /// <summary>Cells that the water reaches on each side. 0 is the bubble's own cell, less is no water at all.</summary>
    public int Power { get; set; }

    /// <summary>Match time in seconds at which the fuse runs out.</summary>
    public float ExpireGameTime { get; set; }

    public uint ExplodeTimestamp { get; set; }

    public uint CreatedTimestamp { get; set; }

    public uint OwnerUID { get; set; }

    public int Team { get; set; }

    /// <summary>The skill that made it; 0 or less for a plain bubble.</summary>
    public int BubbleItemId { get; private init; }

    /// <summary>Row of the skill's object; 0 for a plain bubble.</summary>
    public int ObjectId { get; private set; }

    /// <summary>The skill's buffs; null for a plain bubble.</summary>
    public List<BuffActivator>? BuffActivatorList { get; private set; }

    /// <summary>Waits for its owner to set it off instead of burning a fuse.</summary>
    public bool IsRemote { get; private set; }

    public bool HasRemoteExplodeTriggered { get; private set; }

    /// <summary>Match time in seconds at which a kicked bubble comes to rest.</summary>
    public float KickingExpiresGameTime { get; set; }

    /// <summary>Takes part in the chains of its team.</summary>
    public bool AllowTeamBubble { get; set; } = true;

    /// <summary>Flies after a throw; until it lands it doesn't burst.</summary>
    public bool BeingThrownState { get; set; }

    public override string ToString() => $"[Bubble(U:{UID})) : Power={Power}]";
}

/// <summary>A bubble that a player asked for and that the judge has not confirmed yet.</summary>
/// <param name="BubbleContext">The bubble shown meanwhile; null for computer players.</param>
/// <param name="ShadowID">Names the request.</param>
public sealed record StPendingBubble(
    Bubble? BubbleContext,
    uint ShadowID,
    uint PlayerUID,
    Vector2 PlayerPosition,
    uint CreatedTimestamp,
    bool IsInvisible);
