namespace Kiv.Simulation.World;

/// <summary>Counts down the UIDs that a match gives to the things it makes itself.</summary>
public abstract class UIDProvider
{
    public uint UIDCounter { get; private set; } = uint.MaxValue;

    public uint GetUID() => --UIDCounter;

    public void ResetUID() => UIDCounter = uint.MaxValue;

    /// <summary>Whether the UID is taken, so that a long match doesn't assign it twice.</summary>
    protected internal abstract bool IsUIDInUse(uint uid);
}

/// <summary>Something that others refer to by number.</summary>
public abstract class UIDHolder
{
    public const uint INVALID_UID = 0;

    protected UIDHolder(UIDProvider provider, uint uidBase, uint remoteUID = INVALID_UID)
    {
        UID = NewLocalUID(provider, uidBase);
        if (remoteUID != INVALID_UID)
            UID = remoteUID;
    }

    public uint UID { get; set; }

    /// <summary>The next free local UID of a kind of thing. The kinds lie 100,000 apart.</summary>
    public static uint NewLocalUID(UIDProvider provider, uint uidBase)
    {
        uint uid;
        do
            uid = unchecked(provider.GetUID() + uidBase);
        while (provider.IsUIDInUse(uid));
        return uid;
    }

    public static bool CheckBase(uint uid, uint uidBase) => uidBase == uid / 100000 * 100000;
}

/// <summary>The blocks from which local UIDs are taken.</summary>
public static class UIDBase
{
    public const uint Tile = 0;
    public const uint TileObject = 100000;
    public const uint Bubble = 200000;
    public const uint Item = 300000;
    public const uint Monster = 400000;
    public const uint Player = 500000;
    public const uint ExplosionFromSkill = 700000;
    public const uint SkillObject = 900000;
}
