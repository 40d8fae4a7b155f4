namespace Kiv.Simulation.World;

/// <summary>The parts of a match that rules, skills, buffs and computer players use.</summary>
public interface IGameWorld
{
    IAICommonDataProvider? AICommonDataProvider { get; set; }

    EventManager Events { get; }

    SimEnvironment Environment { get; }

    InGameConfigTable Constants { get; }

    /// <summary>The players, in the order in which they joined. Only the match may change the list.</summary>
    List<Player> Players { get; }

    /// <summary>All tiles, column by column from the lower left corner.</summary>
    IEnumerable<Tile> Tiles { get; }

    IReadOnlyList<TileObject> WaterPipes { get; }

    int Width { get; }

    int Height { get; }

    float CurrentTime { get; }

    uint CurrentTimestamp { get; }

    uint LastReceiveMessageTimestamp { get; }

    float GameDuration { get; }

    bool CanProcessSkill { get; }

    IReadOnlyList<GameCore.StSpoutWaveData> GetSortedSpoutWaveDataList { get; }

    UIDProvider GetUIDProvider();

    Player? GetPlayerByUID(uint uid);

    StCellCoord GetMyPlayerCoord();

    List<Player> FindTeamPlayers(Player player);

    List<Player> FindEnemyPlayers(Player player);

    bool InBounds(StCellCoord cell);

    Tile? TileAt(StCellCoord cell);

    bool TryGetTileObject(uint uid, [NotNullWhen(true)] out TileObjectBase? tileObject);

    T? GetTileObject<T>(uint uid)
        where T : class;

    T? GetTileObject<T>(StCellCoord cell)
        where T : class;

    IEnumerable<T> GetTileObjects<T>(StCellCoord cell)
        where T : class;

    IEnumerable<T> GetTileObjects<T>()
        where T : class;

    /// <summary>The match's own list, not a copy, with the oldest bubble first.</summary>
    List<Bubble> GetAllBubbles();

    void CacheUIDToTileObject(TileObjectBase tileObject);

    void RemoveUIDToTileObject(TileObjectBase tileObject);

    void AddObjectIntoTile(Tile? tile, TileObjectBase tileObject);

    bool RemoveObjectFromTile(Tile? tile, TileObjectBase tileObject, bool isRemoveInMatch);

    void PerformTileObjectPush(
        TileObjectBase tileObject, Tile from, Tile to, EDirectionType direction, uint invokeTimestamp);

    bool CanMoveThroughTile(StCellCoord cell, bool inTheAir, bool ignoreBubble, out TileObjectBase? obstacle);

    bool IsOtherPlayerAt(Player? excluded, StCellCoord cell, bool checkPassAir);

    List<Tile> FindRandomEmptyTile(int count);

    PlayerResultType CanPlaceBubbleAt(StCellCoord cell, out Tile? tile);

    void PerformPlaceBubble(Tile tile, Bubble bubble, uint placedTimestamp);

    uint PublishShadowBubbleID(uint playerUID);

    void AddPendingBubble(StPendingBubble pendingBubble);

    bool HasPendingBubble(StCellCoord cell);

    bool TryGetAndRemovePendingBubble(
        uint shadowID, uint playerUID, [NotNullWhen(true)] out StPendingBubble? pendingBubble);

    List<StPendingBubble> GetPendingBubbles();

    /// <summary>Returns the seconds from placing a bubble until it bursts.</summary>
    float GetBubbleExplodeTime();

    bool IsTeamChainBubble(ReadOnlySpan<EDirectionType> directions, Bubble bubble);

    void AppendCalcAllBurstReservedInWorld(List<StBurst> result);

    void PublishWarning(Bubble bubble, uint invokeTimestamp);

    void EndAllPlacedBubble();

    void KickBubbleFromBuff(Player player, Bubble bubble, EDirectionType direction);

    void PushViewTask(ViewTask viewTask);

    void UpdateAIView();
}

/// <summary>A computer player.</summary>
public interface IAIView
{
    void UpdateInSystem();
}

/// <summary>What computer players know about the board. The hints for users need this as well.</summary>
public interface IAICommonDataProvider
{
    /// <summary>Whether water will reach the cell, or already stands there.</summary>
    bool IsWarningCoord(StCellCoord cell);

    /// <summary>Returns the seconds until water reaches the cell, or -1 when none comes.</summary>
    float GetWarningRemainTime(StCellCoord cell);

    /// <summary>Whether the closing field covers the cell, or will do so with the step that has begun.</summary>
    bool IsInsideMagneticField(StCellCoord cell);
}
