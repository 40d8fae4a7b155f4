namespace Kiv.Simulation.World;

/// <summary>Gives out the UIDs for things that a match creates by itself, from the highest number down.</summary>
public abstract class UIDProvider
{
    public uint UIDCounter { get; private set; } = uint.MaxValue;

    public uint GetUID() => --UIDCounter;

    public void ResetUID() => UIDCounter = uint.MaxValue;

    /// <summary>Whether something already has this UID. Without this check, a long match could use one twice.</summary>
    protected internal abstract bool IsUIDInUse(uint uid);
}

/// <summary>Something with a number, by which other things refer to it.</summary>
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

    /// <summary>Returns the next free local UID for this kind of thing. Each kind has a block of 100,000 numbers.</summary>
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

/// <summary>Where the block of local UIDs begins for each kind of thing.</summary>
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
