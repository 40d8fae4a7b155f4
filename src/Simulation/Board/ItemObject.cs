namespace Kiv.Simulation.Board;

/// <summary>An item that lies on a tile until somebody takes it or water destroys it.</summary>
public partial class ItemObject : TileObjectBase
{
    public const int PearlItemID = 3051;
    public const int LastLuckyPearlItemID = 3056;
    public const int FlagItemID = 3061;
    public const int BigPearlItemID = 3062;
    public const int HugePearlItemID = 3063;

    public ItemObject(UIDProvider provider, int itemID, uint remoteUID)
        : base(provider, remoteUID, UIDBase.Item)
    {
        ItemID = itemID;
        CanStack = true;
        CanPass = true;
        CanPassAir = true;
        HP = 1;
    }

    /// <summary>Makes the item, or the flag for the flag's id. A UID of 0 gives it a local one.</summary>
    public static ItemObject Create(UIDProvider provider, int itemID, uint uid) =>
        itemID == FlagItemID ? new FlagItemObject(provider, itemID, uid) : new ItemObject(provider, itemID, uid);

    /// <summary>One point, one point with some luck, or several points.</summary>
    public static bool IsPearlID(int itemID) => itemID is >= PearlItemID and <= LastLuckyPearlItemID or BigPearlItemID or HugePearlItemID;

    public int ItemID { get; }

    /// <summary>UID of the player who took it; 0 while it lies there.</summary>
    public uint TakenBy { get; protected set; }

    /// <summary>It is worth points to the player who takes it.</summary>
    public bool IsPearl => IsPearlID(ItemID);

    public override string? GetCreateSoundClipName() => IngameItemTable.GetTableRow(ItemID)?.ItemSpawnSound;

    public override string ToString() => $"[ItemObject(U:{UID}): ItemID={ItemID}]";
}

/// <summary>The flag of capture the flag.</summary>
public sealed partial class FlagItemObject(UIDProvider provider, int itemID, uint remoteUID)
    : ItemObject(provider, itemID, remoteUID)
{
    public override bool CanBreak => false;

    public override void OnBurst(int damage)
    {
    }
}
