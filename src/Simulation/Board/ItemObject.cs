namespace Kiv.Simulation.Board;

/// <summary>An item that lies on a tile until somebody takes it or water destroys it.</summary>
public partial class ItemObject : TileObjectBase
{
    public const int PearlItemID = 3051;
    public const int LastLuckyPearlItemID = 3056;
    public const int FlagItemID = 3061;
    public const int BigPearlItemID = 3062;
    public const int HugePearlItemID = 3063;

    /// <summary>How long an item flies that a player loses.</summary>
    public const float FlightSeconds = 1;

    public ItemObject(UIDProvider provider, int itemID, uint remoteUID)
        : base(provider, remoteUID, UIDBase.Item)
    {
        ItemID = itemID;
        CanStack = true;
        CanPass = true;
        CanPassAir = true;
        HP = 1;
    }

    /// <summary>Makes an item, or a flag if the id is the flag's. With a UID of 0, the item gets a local UID.</summary>
    public static ItemObject Create(UIDProvider provider, int itemID, uint uid) =>
        itemID == FlagItemID ? new FlagItemObject(provider, itemID, uid) : new ItemObject(provider, itemID, uid);

    /// <summary>Whether the item is a pearl. There are normal, lucky, big and huge pearls.</summary>
    public static bool IsPearlID(int itemID) => itemID is >= PearlItemID and <= LastLuckyPearlItemID or BigPearlItemID or HugePearlItemID;

    public int ItemID { get; }

    /// <summary>The UID of the player who took the item; 0 while the item lies there.</summary>
    public uint TakenBy { get; protected set; }

    /// <summary>Whether the item is worth points to the player who takes it.</summary>
    public bool IsPearl => IsPearlID(ItemID);

    public override string? GetCreateSoundClipName() => IngameItemTable.GetTableRow(ItemID)?.ItemSpawnSound;

    public override string ToString() => $"[ItemObject(U:{UID}): ItemID={ItemID}]";
}

/// <summary>The flag in the mode "capture the flag".</summary>
public sealed partial class FlagItemObject(UIDProvider provider, int itemID, uint remoteUID)
    : ItemObject(provider, itemID, remoteUID)
{
    public override bool CanBreak => false;

    public override void OnBurst(int damage)
    {
    }
}
