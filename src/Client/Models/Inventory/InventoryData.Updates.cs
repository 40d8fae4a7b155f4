/*
 * Applies item changes from the server to the inventory and to the user and pet models. UpdateItem
 * raises ItemUpdated, puts the item into the ServerData field that GetDelivery names for its kind,
 * and then handles some kinds directly. Pieces go through UpdatePieces to a setter, which stores
 * the new total and lets the mark methods check for a "new" mark if the total has grown.
 * UpdateEtcItem uses the other field of GetDelivery, the one for items owned at login.
 */
using Kiv.Tables.Economy.Growth;
using Kiv.Tables.Items;

namespace Kiv.Client.Models;

public static partial class InventoryData
{
    public sealed partial class Manager
    {
        /// <summary>The player has gained an emoji, and the client has to notify the partner in the party.</summary>
        public event Action? EmoticonGained;

        /// <summary>The player has gained or used up an item.</summary>
        public event Action<PbItem>? ItemUpdated;

        /// <summary>Applies an item that the server granted, used up or took away. The item's count is the new total.</summary>
        public void UpdateItem(PbAddedItem? added)
        {
            // An item that the table doesn't know is dropped here, before any event is raised.
            if (added?.item is not { } item || ItemTable.GetTableRow(item.item_id) is not { } row)
                return;
            // Raised before the models change, so a handler that needs the new total must take it
            // from the item and not from the inventory.
            ItemUpdated.SafeInvoke(item);
            var kind = (EItemType1)row.Type1;
            // Kinds without a field give null, and the assignment is then skipped.
            GetDelivery(kind).Added?.Value = added;
            // This comes on top of the delivery above and doesn't replace it: an emoticon gets
            // both its field and the event, while a costume part has only the field.
            switch (kind)
            {
                case EItemType1.kMoney:
                    DataManager.User.UpdateMoney(added, row);
                    // The new total may change which skills the player can afford.
                    CustomData.AccountEquippedSkill.Announce();
                    break;
                case EItemType1.kProfileBorder:
                    DataManager.User.UpdateProfileBorder(item.item_id, item.expires, item.ShouldSerializeexpires());
                    break;
                case EItemType1.kEmoticon: EmoticonGained.SafeInvoke(); break;
                case EItemType1.kCore: UpdateCorePieceInfo(added); break;
                case EItemType1.kSkillPiece: UpdateSkillPieceInfo(added); break;
                case EItemType1.kCharacterPiece: UpdateCharacterPieceInfo(added); break;
                case EItemType1.kPetPiece: UpdatePetPieceInfo(added); break;
            }
        }

        public void UpdateItems(IEnumerable<PbAddedItem> items)
        {
            // Applied in order, so if an item occurs twice, the later total remains.
            foreach (var item in items)
                UpdateItem(item);
        }

        /// <summary>Applies one of the miscellaneous items that the player owned at login.</summary>
        public void UpdateEtcItem(PbItem item) => GetDelivery(ItemTable.GetItemType(item.item_id)).Held?.Value = item;

        /// <summary>Replaces all costume parts and marks none of them as new.</summary>
        public void SetParts(IEnumerable<PbItem> parts) => CustomData.PartItemList.Value = [.. parts.Select(part => new EquipmentItem(part))];

        public void UpdateCorePieceInfo(PbAddedItem? added) => UpdatePieces(added, SetCorePieceInfo);

        public void UpdateSkillPieceInfo(PbAddedItem? added) => UpdatePieces(added, SetSkillPieceInfo);

        public void UpdateCharacterPieceInfo(PbAddedItem? added) => UpdatePieces(added, SetCharacterPieceInfo);

        public void UpdatePetPieceInfo(PbAddedItem? added) => UpdatePieces(added, SetPetPieceInfo);

        public void SetSkillPieceInfo(int pieceId, int pieceCount)
        {
            // The update carries only a count, so the level is taken from the stored entry, or is
            // 0 for the first pieces.
            var held = GetSkillPieceInfo(pieceId);
            var level = held?.SkillLevel ?? 0;
            // Only a rising total can set a mark: going from 10 to 30 checks for one, spending
            // from 30 to 10 doesn't. The old count has to be compared before the call below
            // overwrites it.
            if (held == null || held.Count < pieceCount)
                OnAddedSkillPiece(GrowthPlan.OwnerOf(pieceId, EItemType1.kSkillPiece), pieceCount, level);
            SetSkillPieceInfo(new PbPieceInfo { id = pieceId, grade = level, piece_count = pieceCount });
        }

        /// <summary>
        /// Stores the level and count as given and sets no mark, unlike the overload that takes
        /// only a count.
        /// </summary>
        public void SetSkillPieceInfo(PbPieceInfo? pieceInfo)
        {
            if (pieceInfo == null)
                return;
            // An existing entry is changed and not replaced, so code that holds the object sees
            // the new numbers.
            var held = CustomData.SkillPieceInfoMap.Value.GetOrAdd(pieceInfo.id, () => new SkillPieceInfo(pieceInfo));
            (held.SkillLevel, held.Count) = (pieceInfo.grade, pieceInfo.piece_count);
            CustomData.SkillPieceInfoMap.Renotify();
        }

        /// <summary>
        /// Keeps the known grade, because the update carries only a count. Without an entry the
        /// grade is 0.
        /// </summary>
        public void SetCharacterPieceInfo(int pieceId, int pieceCount) =>
            SetCharacterPieceInfo(new PbPieceInfo { id = pieceId, grade = GetCharacterPieceInfo(pieceId)?.CharacterGrade ?? 0, piece_count = pieceCount });

        public void SetCharacterPieceInfo(PbPieceInfo? pieceInfo)
        {
            if (pieceInfo == null)
                return;
            // Must be worked out before the entry is written: "before" is the same object as
            // "held", so afterwards the counts would be equal. A change of grade alone doesn't
            // count as growth.
            var hasGrown = GetCharacterPieceInfo(pieceInfo.id) is not { } before || before.Count < pieceInfo.piece_count;
            var held = CustomData.CharacterPieceInfoMap.Value.GetOrAdd(pieceInfo.id, () => new CharacterPieceInfo(pieceInfo));
            (held.CharacterGrade, held.Count) = (pieceInfo.grade, pieceInfo.piece_count);
            // Comes after the new numbers are stored, because CanCharacterGrow is given only the
            // character's id and not the count.
            if (hasGrown)
                OnAddedCharacterPiece(pieceInfo);
            CustomData.CharacterPieceInfoMap.Renotify();
        }

        public void SetPetPieceInfo(PbPieceInfo? pieceInfo)
        {
            // Passes on only the id and count; the grade in the message isn't used.
            if (pieceInfo != null)
                SetPetPieceInfo(pieceInfo.id, pieceInfo.piece_count);
        }

        /// <summary>Stores the count in the pet model, which also holds the pieces.</summary>
        public void SetPetPieceInfo(int pieceId, int pieceCount)
        {
            // Type2 of the piece's row is the id of the pet it belongs to. An unknown piece is
            // ignored.
            if (ItemTable.GetTableRow(pieceId) is not { Type2: var petId })
                return;
            var pets = DataManager.Pet.CustomData.PetById;
            // A pet without an entry gets one with 0 pieces, so a first delivery of 5 counts as
            // growth, while a total of 0 doesn't.
            var pet = pets.Value.GetOrAdd(petId, () => new PbPet { pet_id = petId });
            var hasGrown = pet.piece_count < pieceCount;
            pet.piece_count = pieceCount;
            // The count must be stored by now, since the check for a mark reads the pet by its id.
            if (hasGrown)
                OnAddedPetPiece(petId);
            pets.Announce();
        }

        private void SetCorePieceInfo(int coreId, int count)
        {
            var core = FindCore(coreId);
            // Has to come before the core is created, because a missing core counts as growth
            // whatever the total is.
            var hasGrown = core == null || core.core_count < count;
            if (core == null)
                ServerData.CoreInventory.Value.Add(core = new PbCore { core_id = (uint)coreId });
            core.core_count = (uint)count;
            // The mark check reads level and count from this object, so the new count is set
            // first. A core created above starts at level 0.
            if (hasGrown)
                OnAddedCorePiece(core);
            ServerData.CoreInventory.Renotify();
        }

        /// <summary>
        /// Compares an unsigned id with a signed one. C# widens both to long, so a negative id
        /// matches nothing.
        /// </summary>
        private PbCore? FindCore(int coreId) => ServerData.CoreInventory.Value.Find(core => core.core_id == coreId);

        private static void UpdatePieces(PbAddedItem? added, Action<int, int> setCount)
        {
            if (added?.item is not { } item)
                return;
            setCount(item.item_id, item.item_count);
            // Announced after setCount, so that listeners who read the marks find them up to date.
            DataManager.User.CustomData.OnRefreshNewTag.Announce(item.item_id);
        }

        /// <summary>Returns the fields that receive items of this kind: one for items gained later, one for items owned at login.</summary>
        private (DataField<PbAddedItem>? Added, DataField<PbItem>? Held) GetDelivery(EItemType1 kind) => kind switch
        {
            EItemType1.kEquip => (ServerData.AddedEquipParts, null),
            EItemType1.kSkillTicket => (ServerData.AddedSkillTicket, null),
            EItemType1.kBoost => (ServerData.AddedBoosterInfo, null),
            EItemType1.kMegaphone => (ServerData.AddedMegaphoneItemInfo, ServerData.MegaphoneItemInfo),
            EItemType1.kSocialItem => (ServerData.AddedSocialItemInfo, ServerData.SocialItemInfo),
            EItemType1.kEmoticon => (ServerData.AddedEmoticonItemInfo, ServerData.EmoticonItemInfo),
            EItemType1.kBubblePass => (ServerData.AddedBubblePassItemInfo, ServerData.BubblePassItemInfo),
            EItemType1.kPetFood => (ServerData.AddedPetFoodItemInfo, ServerData.PetFoodItemInfo),
            EItemType1.kGachaTicket => (ServerData.AddedGachaTicketItemInfo, ServerData.GachaTicketItemInfo),
            EItemType1.kBingoTicket => (ServerData.AddedBingoTicketItemInfo, ServerData.BingoTicketItemInfo),
            _ => (null, null),
        };
    }
}
