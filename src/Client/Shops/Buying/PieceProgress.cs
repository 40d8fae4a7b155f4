using Kiv.Tables.Characters;
using Kiv.Tables.Economy.Growth;
using Kiv.Tables.Items;
using Kiv.Tables.Skills;

namespace Kiv.Client.Shops;

/// <summary>The player's pieces of a character, skill, core or pet, and the number that the next level needs.</summary>
/// <param name="Level">The current level; 0 if the player doesn't own it yet.</param>
/// <param name="Needed">The pieces that the next level needs; null after the highest level.</param>
public readonly record struct PieceProgress(int Held, int Level, int? Needed)
{
    public bool IsEnough => Held >= Needed;

    /// <summary>The progress for a kind of piece; null if the item isn't a piece.</summary>
    public static PieceProgress? Of(int itemId)
    {
        var (inventory, item) = (DataManager.Inventory, ItemTable.GetTableRow(itemId));
        switch ((EItemType1?)item?.Type1)
        {
            case EItemType1.kCharacterPiece:
                var character = inventory.GetCharacterPieceInfo(itemId);
                var grades = ConfigCharacterGradeTable.GetTableRow(item!.Type2);
                return Of(character?.Count, character?.CharacterGrade, grades?.LevelupCount, grades?.MaxLevel);
            case EItemType1.kSkillPiece:
                var skill = inventory.GetSkillPieceInfo(itemId);
                var levels = ConfigSkillLevelTable.GetTableRow(item!.Type2);
                return Of(skill?.Count, skill?.SkillLevel, levels?.LevelupCount, levels?.MaxLevel);
            case EItemType1.kCore:
                var core = inventory.ServerData.CoreInventory.Value.Find(own => own.core_id == itemId);
                var steps = ConfigCoreGradeTable.GetTableRow(item!.Grade);
                return Of((int?)core?.core_count, (int?)core?.core_level, steps?.LevelupCoreCount, steps?.MaxLevel);
            case EItemType1.kPetPiece:
                var pet = item!.Type2;
                return Of(DataManager.Pet.GetPetPieceCount(pet), DataManager.Pet.GetPetLevel(pet), PetTable.GetTableRow(pet)?.PieceCount, int.MaxValue);
            default:
                return null;
        }
    }

    private static PieceProgress Of(int? held, int? level, int[]? steps, int? maxLevel) =>
        new(held ?? 0, level ?? 0, (level ?? 0) < Math.Min(steps?.Length ?? 0, maxLevel ?? 0) ? steps![level ?? 0] : null);
}
