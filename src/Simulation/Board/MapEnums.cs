namespace Kiv.Simulation.Board;

/// <summary>The sides of a cell; up is +Y.</summary>
[Flags]
public enum ECellGridSet
{
    kNone = 0,
    kLeft = 1,
    kRight = 2,
    kUp = 4,
    kDown = 8,
    kAll = 15,
}

/// <summary>What a player or an object does on a cell to fire the cell's trigger.</summary>
[Flags]
public enum ETriggerSet
{
    kNone = 0,
    kPlayerEnter = 1,
    kPlayerExit = 2,
    kPlayerStay = 4,
    kObjectEnter = 16,
    kObjectExit = 32,
    kObjectStay = 64,
}

public enum EMapStartingType
{
    kNot = 0,
    kPrimary = 1,
    kSecondary = 2,
}

public enum EMapSurfaceType
{
    kNormal = 0,
    kFlowLeft = 1,
    kFlowRight = 2,
    kFlowUp = 3,
    kFlowDown = 4,
    kIce = 5,
    kRoad = 6,
    kSpikeUp = 7,
}

[Flags]
public enum EMapObjectSpecialty
{
    kNone = 0,
    kWaterLeft = 1,
    kWaterRight = 2,
    kWaterUp = 4,
    kWaterDown = 8,
    kWaterMask = 15,
    kSpikeLeft = 16,
    kSpikeRight = 32,
    kSpikeUp = 64,
    kSpikeDown = 128,
    kSpikeMask = 240,
    kCeiling = 256,
    kPassProjectile = 512,
    kContentTrigger = 1024,
    kWaterMovable = 2048,
    kSpitBubble = 4096,
    kFlagBase = 8192,

    /// <summary>The object shares its hit points with its neighbours. Two bits together mark this.</summary>
    kHpConn = 12288,
    kZombieWarp = 32768,
    kSpikeIn = 262144,
}

/// <summary>What happens to a tile object after its own update.</summary>
public enum ETileUpdateResultType
{
    kSuccess = 0,
    kBubbleBurst = 1,
    kKiVObjectExpired = 2,
}

public enum ETileObjectChange
{
    kUndefined = 0,
    kCreated = 1,
    kDestroyed = 2,
    kMoved = 3,
    kBubbleBouncing = 4,
    kBubbleThrowingInProgress = 5,
    kBubbleThrowingDone = 6,
    kBubbleKicked = 7,
    kBurst = 8,
    kItemTaken = 9,
    kPreview = 10,
}
