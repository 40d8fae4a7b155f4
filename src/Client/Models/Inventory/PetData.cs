/*
 * Answers what the player can do with pets: own, acquire, level up, feed and sort them. The
 * server's list goes into PetList, whose handler rebuilds PetById, and the manager's methods
 * combine that dictionary with the rows of PetTable. A pet that is missing from either source gets
 * neutral values, such as level 0 or an unreachable price, so callers need no null checks. Food
 * belongs to the inventory model and the Virir balance to the user model, so both must be loaded
 * before hunger or level-ups are asked for.
 */
using Kiv.Tables.Characters;

namespace Kiv.Client.Models;

/// <summary>The player's pets and their pieces. The player doesn't own a pet of level 0 yet.</summary>
public static class PetData
{
    public sealed class ServerDataDef : ServerDataBase
    {
        public readonly DataField<List<PbPet>> PetList = new(Manager.Callbacks.OnSetPetList, true);
    }

    public sealed class CustomDataDef : CustomDataBase
    {
        public readonly DataField<Dictionary<int, PbPet>> PetById = new();
        public readonly DataField<int?> EquipedPetId = new();
    }

    public sealed class Manager : DataManagerImplBase<ServerDataDef, CustomDataDef>
    {
        /// <summary>
        /// Stands for a price that can't be paid. It makes the comparison in CanLevelUp fail for
        /// unknown pets and for pets at the top level without a separate check.
        /// </summary>
        private const int Never = int.MaxValue;

        /// <summary>Setting it doesn't notify anyone, and does nothing if the player has never had food.</summary>
        public int PetFoodCount
        {
            get => Food?.item_count ?? 0;
            set => Food?.item_count = value;
        }

        /// <summary>Whether the player's pet lacks food for a match, and so wouldn't help.</summary>
        public bool IsHungry => CustomData.EquipedPetId.Value is { } pet and not 0 && PetFoodCount < GetPetFoodConsumption(pet);

        public bool IsNewPet => DataManager.Inventory.IsNewTag(InventoryData.ENewTagType.kPet);

        /// <summary>
        /// Takes one entry and not a sum, so the count is that of a single food item. It is null
        /// while the dictionary is empty.
        /// </summary>
        private static PbItem? Food => DataManager.Inventory.CustomData.PetFoodItems.Value.Values.FirstOrDefault();

        public int GetPetLevel(int petId) => CustomData.PetById.Value.GetValueOrDefault(petId)?.level ?? 0;

        public bool HasPet(int petId) => GetPetLevel(petId) > 0;

        public int GetPetPieceCount(int petId) => CustomData.PetById.Value.GetValueOrDefault(petId)?.piece_count ?? 0;

        /// <summary>Returns the largest possible number when the pet has no next level.</summary>
        public int GetPetPieceCountForLevelUp(int petId, int? currentLevel = null) =>
            PetTable.GetTableRow(petId)?.PieceCount.GetOrDefault(currentLevel ?? GetPetLevel(petId), Never) ?? Never;

        /// <summary>
        /// PieceCount alone sets the top level, so the maxed check comes first and keeps a longer
        /// VirirPrice from offering a price beyond it.
        /// </summary>
        public int GetVirirPriceForLevelUp(int petId) =>
            IsPetLevelMaxed(petId) ? Never : PetTable.GetTableRow(petId)?.VirirPrice.GetOrDefault(GetPetLevel(petId), Never) ?? Never;

        /// <summary>
        /// The current level is the index of the next cost. With 5 entries in PieceCount, level 4
        /// still reads the last one and level 5 is maxed. Without a table row the comparison is
        /// with null, which gives false.
        /// </summary>
        public bool IsPetLevelMaxed(int petId) => HasPet(petId) && GetPetLevel(petId) >= PetTable.GetTableRow(petId)?.PieceCount.Length;

        public bool IsPetAcquirable(int petId) => !HasPet(petId) && CanLevelUp(petId);

        public bool IsPetUpgradable(int petId) => HasPet(petId) && CanLevelUp(petId);

        public int GetPetGrade(int petId) => PetTable.GetTableRow(petId)?.Grade ?? 0;

        public int GetPetFoodConsumption(int petId) => PetTable.GetTableRow(petId)?.FoodPerMatch ?? 0;

        public bool IsInVersionPet(int petID) => PetTable.GetTableRow(petID) is { } row && DataManager.Version.IsReleased(row.ContentsVersion);

        /// <summary>
        /// Puts a new list into the caller's variable, so other holders of the old list keep the
        /// old order. Pets that aren't owned come last as level 0, and the id settles ties, which
        /// makes the result independent of the input order.
        /// </summary>
        public void SortPetIdList(ref List<int> idList) =>
            idList = [.. idList.OrderByDescending(GetPetLevel).ThenByDescending(GetPetGrade).ThenByDescending(id => id)];

        internal bool CanLevelUp(int petId) =>
            GetPetPieceCount(petId) >= GetPetPieceCountForLevelUp(petId) && DataManager.User.ServerData.Virir >= GetVirirPriceForLevelUp(petId);

        internal static class Callbacks
        {
            /// <summary>
            /// Replaces the whole dictionary, so pets missing from the new list are gone. Grouping
            /// first lets the last of several records for a pet win, where ToDictionary alone would
            /// throw on the repeated key.
            /// </summary>
            public static void OnSetPetList(List<PbPet> pets) =>
                DataManager.Pet.CustomData.PetById.Value = pets.GroupBy(pet => pet.pet_id).ToDictionary(same => same.Key, same => same.Last());
        }
    }
}
