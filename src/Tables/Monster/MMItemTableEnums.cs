namespace Kiv.Tables.Monster;

public static class MMItemTableEnums
{
    /// <summary>The kinds of the mode's items, in the second type column of the item table.</summary>
    public enum EType2 { kNone, kEquip, kEnchantMaterial, kKey, kGacha }
}
