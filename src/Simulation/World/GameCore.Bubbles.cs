namespace Kiv.Simulation.World;

/// <summary>How bubbles are placed, kicked and thrown.</summary>
public abstract partial class GameCore
{
    private const float BUBBLE_RANGE_DEFAULT_DURATION = 0.5f;
    private const int PushMoveDurationInMs = 500;
    private const uint ShadowIDsPerPlayer = 100000;

    private readonly List<StPendingBubble> _pendingBubbles = [];
    private readonly Dictionary<uint, uint> _shadowIDs = [];
    private readonly List<StBurst> _previewBursts = [];

    /// <summary>Whether bubbles show the cells that they will reach. Tutorials switch this on.</summary>
    public bool IsBurstWarningEnabled { get; set; }

    protected virtual bool IsShowBubbleRange => true;

    /// <summary>Asks for a bubble on the player's cell.</summary>
    public PlayerResultType PlaceBubble(Player player)
    {
        var result = CheckPlaceBubbleAt(player, player.TargetCoord, out _);
        if (result == PlayerResultType.kSuccess)
            Events.SendEvent(new PlaceBubbleEventData(player, player.TargetCoord));
        return result;
    }

    public PlayerResultType CheckPlaceBubbleAt(Player player, StCellCoord cell, out Tile? tile)
    {
        tile = null;
        if (GetPlayerByUID(player.UID) != player)
            return PlayerResultType.kInvalidPlayer;
        return player.CanPutBubble ? CanPlaceBubbleAt(cell, out tile) : PlayerResultType.kCannotPlaceBubble;
    }

    public PlayerResultType CanPlaceBubbleAt(StCellCoord cell) => CanPlaceBubbleAt(cell, out _);

    public PlayerResultType CanPlaceBubbleAt(StCellCoord cell, out Tile? tile)
    {
        tile = TileAt(cell);
        if (tile == null)
            return PlayerResultType.kInvalidPosition;
        return tile.ObjectCaches.TrueForAll(static thing => thing.CanPlaceBubble) ? PlayerResultType.kSuccess : PlayerResultType.kCannotPlaceBubble;
    }

    public void AddPendingBubble(StPendingBubble pendingBubble) => _pendingBubbles.Add(pendingBubble);

    public List<StPendingBubble> GetPendingBubbles() => _pendingBubbles;

    /// <summary>Whether a bubble is already shown on the cell, although the judge hasn't allowed it yet.</summary>
    public bool HasPendingBubble(StCellCoord cell)
    {
        foreach (var pending in _pendingBubbles)
        {
            if (pending.BubbleContext?.Coordinate == cell)
                return true;
        }
        return false;
    }

    public bool TryGetAndRemovePendingBubble(
        uint shadowID, uint playerUID, [NotNullWhen(true)] out StPendingBubble? pendingBubble)
    {
        for (int i = 0; i < _pendingBubbles.Count; i++)
        {
            pendingBubble = _pendingBubbles[i];
            if (pendingBubble.ShadowID != shadowID || pendingBubble.PlayerUID != playerUID)
                continue;
            _pendingBubbles.RemoveAt(i);
            return true;
        }
        pendingBubble = null;
        return false;
    }

    /// <summary>Returns a new number for a player's request for a bubble.</summary>
    public uint PublishShadowBubbleID(uint playerUID) =>
        _shadowIDs[playerUID] = unchecked(LastShadowBubbleID(playerUID) + 1);

    /// <summary>Makes sure that new numbers are higher than one that the server already has.</summary>
    public uint TryUpdateShadowBubbleID(uint playerUID, uint seen) =>
        _shadowIDs[playerUID] = Math.Max(LastShadowBubbleID(playerUID), seen);

    /// <summary>Puts a bubble on the board, and shows for a moment how far it will reach.</summary>
    public void PerformPlaceBubble(Tile tile, Bubble bubble, uint placedTimestamp)
    {
        AddObjectIntoTile(tile, bubble);
        InvokeTileObjectChange(bubble, ETileObjectChange.kCreated, placedTimestamp);
        if (!IsShowBubbleRange || !Events.HasCallback<BubbleRangeEventData>())
            return;
        var cells = PreviewBursts(bubble).ConvertAll(static burst => burst.Coordinate).ToArray();
        float duration = MyPlayer?.CalcCoreAbilityValue(
            ECoreAbilityType.kBubbleRangeDurationRatio, BUBBLE_RANGE_DEFAULT_DURATION) ?? BUBBLE_RANGE_DEFAULT_DURATION;
        Events.SendEvent(new BubbleRangeEventData(cells, bubble.UID, duration, placedTimestamp));
    }

    public void EndAllPlacedBubble()
    {
        foreach (var bubble in _bubbles)
            PublishWarning(bubble, bubble.CreatedTimestamp);
    }

    /// <summary>Announces the cells that a bubble will reach, unless the bubble comes from the map.</summary>
    public void PublishWarning(Bubble bubble, uint invokeTimestamp)
    {
        if (!IsBurstWarningEnabled || GetPlayerByUID(bubble.OwnerUID) is not { } owner)
            return;
        var publication = new BurstPublication(owner, bubble, PreviewBursts(bubble).ToArray());
        Events.SendEvent(new BurstWarningEventData(publication, invokeTimestamp));
    }

    /// <summary>Returns the player's bubbles that wait for a skill to set them off.</summary>
    public IEnumerable<Bubble> FindRemoteBubble(Player player, int objectId) =>
        _bubbles.Where(bubble => objectId != 0 && bubble.ObjectId == objectId && bubble.OwnerUID == player.UID);

    /// <summary>Gives remote bubbles the usual fuse when their owner can't set them off any more.</summary>
    /// <param name="skillId">The skill that has placed them; 0 for any.</param>
    public void LightRemoteBubbles(Player owner, int skillId = 0)
    {
        foreach (var bubble in _bubbles)
        {
            if (bubble is { IsRemote: true, HasRemoteExplodeTriggered: false, IsLit: false } && bubble.OwnerUID == owner.UID
                && (skillId == 0 || bubble.BubbleItemId == skillId))
                bubble.LightFuse(this);
        }
    }

    /// <summary>Called when a bubble is gone, so that its owner can place another one.</summary>
    public void RefundBubbleToOwner(Bubble bubble)
    {
        if (!bubble.IsRemote)
            GetPlayerByUID(bubble.OwnerUID)?.BubbleDone();
    }

    /// <summary>
    /// Whether the bubble is in an unbroken row of its team's bubbles, with one from a team-mate. Its water then breaks through obstacles.
    /// </summary>
    public bool IsTeamChainBubble(ReadOnlySpan<EDirectionType> directions, Bubble bubble)
    {
        foreach (var direction in directions)
        {
            var step = direction.ToCellCoord();
            for (var cell = bubble.Coordinate + step; TileAt(cell) is { } tile; cell += step)
            {
                if (FindTeamBubble(tile) is not { } next || next.Team != bubble.Team)
                    break;
                if (next.OwnerUID != bubble.OwnerUID)
                    return true;
            }
        }
        return false;
    }

    /// <summary>Adds the water of every bubble on the board, as if each of them burst now and alone.</summary>
    public void AppendCalcAllBurstReservedInWorld(List<StBurst> result)
    {
        foreach (var bubble in _bubbles)
            bubble.AppendBurst(this, CurrentTimestamp, null, result);
    }

    /// <summary>Throws the bubble on which the player stands.</summary>
    public PlayerResultType ThrowBubble(Player player)
    {
        var result = CheckThrowBubble(player, out var bubble);
        if (result == PlayerResultType.kSuccess)
        {
            Events.SendEvent(
                new ThrowBubbleEventData(bubble!, player, ThrowBubbleEventData.EStatus.kQueued, CurrentTimestamp));
        }
        return result;
    }

    public PlayerResultType CheckThrowBubble(Player player, out Bubble? bubble)
    {
        bubble = null;
        if (GetPlayerByUID(player.UID) != player)
            return PlayerResultType.kInvalidPlayer;
        if (!Player.CanThrowInGame(player))
            return PlayerResultType.kCannotThrow;
        bubble = TileAt(player.TargetCoord)?.Find<Bubble>();
        return bubble == null ? PlayerResultType.kBubbleNotFound : PlayerResultType.kSuccess;
    }

    /// <summary>Makes a computer player kick the bubble into which they have walked.</summary>
    public bool TryKickBubble(Player player, TileObjectBase? blockingObject, EDirectionType direction)
    {
        if (player.IsPushing || blockingObject is not Bubble bubble || !Player.CanKickInGame(player))
            return false;
        PerformKickBubble(player, bubble, direction);
        return true;
    }

    public void KickBubbleFromBuff(Player player, Bubble bubble, EDirectionType direction) =>
        PerformKickBubble(player, bubble, direction);

    /// <summary>Asks for a kick. A bubble that is still sliding can't be kicked.</summary>
    public PlayerResultType PerformKickBubble(Player player, Bubble bubble, EDirectionType direction)
    {
        if (direction == EDirectionType.kNone)
            return PlayerResultType.kUndefined;
        if (bubble.CheckKicked(this))
            return PlayerResultType.kCannotKick;
        Events.SendEvent(new ReqKickBubbleEventData(player, bubble, direction, CurrentTimestamp));
        return PlayerResultType.kUndefined;
    }

    /// <summary>Returns whether a bubble bursts now.</summary>
    public abstract ETileUpdateResultType DetermineBubbleExplode(Bubble bubble);

    private static Bubble? FindTeamBubble(Tile tile)
    {
        foreach (var tileObject in tile.ObjectCaches)
        {
            if (tileObject is Bubble { AllowTeamBubble: true } bubble)
                return bubble;
        }
        return null;
    }

    private uint LastShadowBubbleID(uint playerUID) =>
        _shadowIDs.TryGetValue(playerUID, out uint last)
            ? last
            : unchecked(playerUID * ShadowIDsPerPlayer + ShadowIDsPerPlayer);

    private List<StBurst> PreviewBursts(Bubble bubble)
    {
        _previewBursts.Clear();
        bubble.AppendBurst(this, CurrentTimestamp, null, _previewBursts);
        _previewBursts.RemoveAll(static burst => burst.BurstType == EBurst.kBlocked);
        return _previewBursts;
    }
}
