namespace Kiv.Tables.Economy.Growth;

/// <summary>How a character, a skill, a core or a pet grows, as its table says. Level 0 means that the player doesn't own it yet.</summary>
/// <param name="PieceId">The item that stores the pieces and the level.</param>
/// <param name="Pieces">How many pieces each step costs. Entry n is for rising from level n. The prices have the same form.</param>
public sealed record GrowthPlan(int PieceId, int MaxLevel, int[] Pieces, EMoneyType Money, int[] Prices, GrindingTerms Grinding)
{
    public int PiecesFrom(int level) => Pieces.ElementAtOrDefault(level);

    public int PriceFrom(int level) => Prices.ElementAtOrDefault(level);

    /// <summary>Returns null for an item that isn't a piece or a core.</summary>
    public static GrowthPlan? Of(ItemTable.ItemData item) => (EItemType1)item.Type1 switch
    {
        EItemType1.kCharacterPiece => OfCharacterPiece(item.ID),
        EItemType1.kSkillPiece => OfSkillPiece(item.ID),
        EItemType1.kCore => OfCore(item.ID),
        EItemType1.kPetPiece => OfPet(item.Type2),
        _ => null,
    };

    public static GrowthPlan? OfCharacterPiece(int pieceId) =>
        ConfigCharacterGradeTable.GetTableRow(OwnerOf(pieceId, EItemType1.kCharacterPiece)) is not { } row ? null
            : new(pieceId, row.MaxLevel, row.LevelupCount, (EMoneyType)row.LevelupPriceType, row.LevelupPrice,
                new(EMoneyType.kCharacterPowder, row.GrindingReward, (EMoneyType)row.GrindingPriceType, row.GrindingPrice));

    public static GrowthPlan? OfSkillPiece(int pieceId) =>
        ConfigSkillLevelTable.GetTableRow(OwnerOf(pieceId, EItemType1.kSkillPiece)) is not { } row ? null
            : new(pieceId, row.MaxLevel, row.LevelupCount, (EMoneyType)row.LevelupPriceType, row.LevelupPriceValue,
                new(EMoneyType.kSuperSkillPowder, row.GrindingReward, (EMoneyType)row.GrindingPriceType, row.GrindingPriceValue));

    public static GrowthPlan? OfCore(int coreId) =>
        CoreTable.GetTableRow(coreId) == null || ConfigCoreGradeTable.GetTableRow(ItemTable.GetTableRow(coreId)?.Grade ?? 0) is not { } row ? null
            : new(coreId, row.MaxLevel, row.LevelupCoreCount, (EMoneyType)row.LevelupPriceType, row.LevelupPrice,
                new(EMoneyType.kCorePowder, row.GrindingReward, (EMoneyType)row.GrindingPriceType, row.GrindingPrice));

    public static GrowthPlan? OfPet(int petId) =>
        PetTable.GetTableRow(petId) is not { } row ? null
            : new(row.PieceId, row.PieceCount.Length, row.PieceCount, EMoneyType.kVirir, row.VirirPrice,
                new(EMoneyType.kPetPowder, row.GrindingReward, (EMoneyType)row.GrindingPriceType, row.GrindingPrice));

    /// <summary>
    /// Returns the id of the character, skill or pet to which a piece belongs. If the item is of another kind, returns 0.
    /// </summary>
    public static int OwnerOf(int pieceId, EItemType1 kind) => ItemTable.GetTableRow(pieceId) is { } row && row.Type1 == (int)kind ? row.Type2 : 0;
}

/// <summary>What a player gets and pays for grinding one piece.</summary>
public sealed record GrindingTerms(EMoneyType Dust, int Reward, EMoneyType Money, int Price);
