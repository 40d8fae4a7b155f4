namespace Kiv.Tables.Economy.Shops;

/// <summary>The tag on the card of a product.</summary>
public enum ETagType { kNone, kNew, kPopular, kSale }
