namespace Kiv.Tables.Monster;

public static class MMItemTableEnums
{
    /// <summary>The kinds of items in Monster Mode. They are the values of the column Type2 in the table of items.</summary>
    public enum EType2 { kNone, kEquip, kEnchantMaterial, kKey, kGacha }
}
