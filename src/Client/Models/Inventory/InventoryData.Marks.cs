/*
 * Keeps a list of marked ids for each ENewTagType in CustomData.NewTagList and a copy of it as
 * text in PlayerPreferences. When pieces are added, the OnAdded methods mark the owner only if it
 * can be upgraded now, while the Update methods recompute a whole list through Remark. Both ways
 * end in Mark, which loads the list if needed, adds the ids, notifies and saves. The IsNewTag
 * methods only read memory, so they report nothing for a type that hasn't been loaded.
 */
using Kiv.Tables.Characters;
using Kiv.Tables.Economy;
using Kiv.Tables.Economy.Growth;
using Kiv.Tables.Items;
using Kiv.Tables.Skills;

namespace Kiv.Client.Models;

public static partial class InventoryData
{
    /// <summary>
    /// "New" marks on things that the player can acquire or upgrade. They are stored on this device until a screen removes them.
    /// </summary>
    public sealed partial class Manager
    {
        public bool IsNewTag(ENewTagType type) => CustomData.NewTagList.Value.GetValueOrDefault(type) is { Count: > 0 };

        public bool IsNewTag(ENewTagType type, int id) => CustomData.NewTagList.Value.GetValueOrDefault(type)?.Contains(id) == true;

        public bool IsNewCore(int coreId) => IsNewTag(ENewTagType.kCore, coreId);

        /// <summary>Loads the stored marks, unless they are already loaded.</summary>
        public void LoadNewTagList(ENewTagType listType) => CustomData.NewTagList.Value.TryAdd(listType,
        [
            .. PlayerPreferences.GetString(NewTagListKey(listType)).Split(',')
                .Select(text => int.TryParse(text, out var id) ? id : (int?)null).OfType<int>(),
        ]);

        public void SaveNewTagList(ENewTagType listType)
        {
            // Writes a comma after each id, so [3, 8] becomes "3,8,". Loading skips the empty text
            // after the last comma, because it isn't a number. The list has to be in memory before
            // this call: an absent list counts as empty, and an empty list removes the stored key.
            if (IsNewTag(listType))
                PlayerPreferences.Set(NewTagListKey(listType), string.Concat(Marks(listType).Select(id => $"{id},")));
            else
                DeleteNewTagList(listType);
        }

        public void DeleteNewTagList(ENewTagType listType) => PlayerPreferences.Remove(NewTagListKey(listType));

        public void AddNewMarkSkill(ENewTagType type, IEnumerable<int> newList) => Mark(type, newList);

        /// <summary>Removes the marks until the program ends. To remove them for good, save the list afterwards.</summary>
        public void RemoveNewMarkSkill(ENewTagType type, IReadOnlyCollection<int> seen) =>
            CustomData.NewTagList.Value.GetValueOrDefault(type)?.RemoveAll(seen.Contains);

        /// <summary>
        /// The count and level come from the caller, so this works before the new count is stored.
        /// If the skill can't be upgraded, Mark gets an empty list and adds nothing.
        /// </summary>
        public void OnAddedSkillPiece(int skillId, int pieceCount, int skillLevel) =>
            Mark(ENewTagType.kSuperSkill, IsUpgradableSkill(skillId, pieceCount, skillLevel) ? [skillId] : []);

        public void OnAddedCharacterPiece(PbPieceInfo piece) =>
            Mark(ENewTagType.kCharacter, new[] { GrowthPlan.OwnerOf(piece.id, EItemType1.kCharacterPiece) }.Where(CanCharacterGrow));

        public void OnUnlockedSkills(IEnumerable<int> skillIds) => Mark(ENewTagType.kGameItem, skillIds);

        /// <summary>
        /// CanLevelUp is given only the id, so the new count must already be in the pet model.
        /// </summary>
        public void OnAddedPetPiece(int petId) => Mark(ENewTagType.kPet, DataManager.Pet.CanLevelUp(petId) ? [petId] : []);

        public void OnAddedCorePiece(PbCore core) => Mark(ENewTagType.kCore, IsUpgradableCore(core) ? [(int)core.core_id] : []);

        public void UpdateSkillNewTags()
        {
            // A skill without a piece entry is skipped, since its count and level are unknown.
            Remark(ENewTagType.kSuperSkill,
                from row in SkillChoice.GetSkills(ESkillClassType.kSuperSkill, DataManager.Version.ServerData.ContentVersion)
                let piece = GetSkillPieceInfoFromSkillId(row.ID)
                where piece != null && IsUpgradableSkill(piece.SkillId, piece.Count, piece.SkillLevel)
                select row.ID);
            // Refreshes the separate UpgradableSkills list from the same pieces, so that both
            // follow the current state.
            Callbacks.OnUpdatedSkillPieceInfo(CustomData.SkillPieceInfoMap);
        }

        public void UpdateCharacterNewTags() => Remark(ENewTagType.kCharacter,
            (CharacterTable.Get()?.Keys ?? []).Where(id => GetCharacterPieceInfoByCharacterID(id) != null && CanCharacterGrow(id)));

        public void UpdatePetNewTags() => Remark(ENewTagType.kPet, (PetTable.Get()?.Keys ?? []).Where(DataManager.Pet.CanLevelUp));

        public void UpdateCoreNewTags() => Remark(ENewTagType.kCore, (CoreTable.Get()?.Keys ?? []).Where(IsUpgradableCore));

        /// <summary>
        /// A core that the player doesn't own is not upgradable.
        /// </summary>
        public bool IsUpgradableCore(int coreId) => FindCore(coreId) is { } core && IsUpgradableCore(core);

        /// <summary>
        /// The level must have a price: with 5 prices, levels 0 to 4 pass and level 5 is the
        /// highest. The level is tested before CanLevelUp is asked.
        /// </summary>
        public bool IsUpgradableCore(PbCore core) => ItemTable.GetTableRow((int)core.core_id) is { } item
            && ConfigCoreGradeTable.GetTableRow(item.Grade) is { } growth && core.core_level < growth.LevelupPrice.Length
            && growth.CanLevelUp((int)core.core_level, (int)core.core_count, DataManager.User);

        /// <summary>
        /// Tests the maximum level before asking for the pieces of the next one, so a skill at the
        /// top never gets that far. The last test looks at the player's money, so the answer can
        /// change without any new pieces.
        /// </summary>
        private static bool IsUpgradableSkill(int skillId, int pieceCount, int level) =>
            SkillTable.GetTableRow(skillId) is { } skill && DataManager.Version.IsReleased(skill.ContentsVersion)
            && ConfigSkillLevelTable.GetTableRow(skillId) is { } growth && level < growth.MaxLevel && pieceCount >= growth.GetNextLevelNeedPieceCount(level)
            && growth.CanUpgradeUserWallet(level, DataManager.User.ServerData.Virir, DataManager.User.ServerData.Cash, out _);

        /// <summary>A guest star can't be upgraded by the player.</summary>
        private static bool CanCharacterGrow(int characterId) => CharacterTable.GetTableRow(characterId) is { IsGuestStar: false }
            && DataManager.Characters.GetCharacterInfo(characterId) is { IsAcquirable: true } or { IsUpgradable: true };

        private static string NewTagListKey(ENewTagType type) => $"NewTagList-{type}";

        /// <summary>
        /// Loads the list first if no screen has done so yet. Otherwise saving a new mark would overwrite the stored ones.
        /// </summary>
        private List<int> Marks(ENewTagType type)
        {
            if (!CustomData.NewTagList.Value.ContainsKey(type))
                LoadNewTagList(type);
            // Returns the stored list itself and not a copy, because Mark and Remark change it
            // directly.
            return CustomData.NewTagList.Value[type];
        }

        private void Mark(ENewTagType type, IEnumerable<int> ids)
        {
            var marks = Marks(type);
            // Except drops ids that are already marked, and repeated ones too: marks [3, 8] with
            // ids [8, 9, 9] gain only 9. The query runs to its end before the list grows.
            marks.AddRange([.. ids.Except(marks)]);
            CustomData.NewTagList.Renotify();
            SaveNewTagList(type);
        }

        private void Remark(ENewTagType type, IEnumerable<int> ids)
        {
            // The ids may be a lazy query that runs only after this line, so it must not read the
            // marks. Clearing doesn't notify; listeners hear of the change from Mark, once the new
            // list is complete. A mark that a screen removed returns if its id is still in the
            // query.
            Marks(type).Clear();
            Mark(type, ids);
        }
    }
}
