/*
 * Writes what the server reports into the player's CustomData: skill tickets, equipped skills,
 * boosters, tickets, emojis, costume parts and draws. The handlers share one store, reached
 * through Held, and keep no state themselves. Many of them change a dictionary or list in place,
 * which assigns nothing to the field, so they then call Renotify or Announce to tell its
 * listeners. Item counts are new totals, so they overwrite the old count and are never added to
 * it.
 */
using Kiv.Tables.Economy.Shops;
using Kiv.Tables.Items;

namespace Kiv.Client.Models;

public static partial class InventoryData
{
    public sealed partial class Manager
    {
        internal static class Callbacks
        {
            private const int BasicSkillSlots = 2;

            /// <summary>
            /// Looked up on each use instead of being stored, so the handlers follow whatever
            /// DataManager.Inventory currently holds.
            /// </summary>
            private static CustomDataDef Held => DataManager.Inventory.CustomData;

            public static void InitializeSkillTickets(List<PbUser.NormalSkill> tickets)
            {
                // SetTickets touches only the ids it is given. Without the reset, a skill missing
                // from the new list would keep its earlier count.
                Held.Skills.Reset();
                foreach (var ticket in tickets)
                    SetTickets(ticket.skill_id, ticket.count);
                // Notifies once after the loop, so that listeners see the complete set and not a
                // half-filled one.
                Held.Skills.Renotify();
            }

            public static void UpdateEquipSkill(PbSkill? skills)
            {
                if (skills == null)
                    return;
                // ElementAtOrDefault gives 0 for a basic skill that the message lacks: [7] becomes
                // BasicSkill1 = 7 and BasicSkill2 = 0.
                Held.AccountEquippedSkill.Value = new EquipSkills
                {
                    SuperSkill = skills.super_skill,
                    BasicSkill1 = skills.skills.ElementAtOrDefault(0),
                    BasicSkill2 = skills.skills.ElementAtOrDefault(1),
                };
                UpdateChangeEquipSkill(skills);
            }

            public static void UpdateChangeEquipSkill(PbSkill? skills)
            {
                if (skills == null)
                    return;
                // Zip stops at the shorter list, so an id without a count is ignored. Ids [7, 9,
                // 11] with counts [3, 5] set skill 7 to 3 and skill 9 to 5.
                foreach (var (id, count) in skills.skills.Zip(skills.skill_counts).Take(BasicSkillSlots))
                    SetTickets(id, (int)count);
                Held.Skills.Renotify();
            }

            public static void ReceiveSkillTicket(PbItem item)
            {
                SetTickets(item.item_id, item.item_count);
                Held.Skills.Renotify();
            }

            public static void UpdateBoosterInfo(List<PbBoosterInfo> boosters)
            {
                // Merges into the stored boosters: those that the list leaves out keep their
                // entry, and of two with the same id the last one wins.
                foreach (var booster in boosters)
                    Held.BoosterInfos.Value[booster.booster_id] = GameStageCopyUtility.Copy(booster);
                Held.BoosterInfos.Renotify();
            }

            public static void RecevieBoosterInfo(PbItem item) =>
                UpdateBoosterInfo([new PbBoosterInfo { booster_id = item.item_id, booster_expires = (uint)item.expires }]);

            public static void UpdateMegaphoneItemCount(PbItem item) => Held.MegaphoneItemCount.Value = item.item_count;

            public static void UpdateSocialItem(PbItem item) => Held.SocialItems.Value[item.item_id] = item;

            public static void UpdatePetFoodItem(PbItem item) => Upsert(Held.PetFoodItems, item);

            public static void UpdateGachaTicketItem(PbItem item) => Upsert(Held.GachaTicketItems, item);

            public static void UpdateBingoTicketItem(PbItem item) => Upsert(Held.BingoTicketItems, item);

            public static void UpdateEmoticonInfo(PbItem item)
            {
                // An item whose table row leads to no emoji is ignored.
                if (EmoticonItemInfo.FindEmoji(item.item_id) is not { } emoji)
                    return;
                // The key is the emoji's id, so two items for the same emoji share one entry and
                // the later replaces it. ExpireTime is null when the message carries no expiry,
                // which keeps that case apart from a time of 0. The new object also starts with
                // CanUseAfterExpire false.
                Held.Emoticons.Value[emoji.ID] = new EmoticonItemInfo
                {
                    ID = emoji.ID,
                    CharacterID = emoji.CharacterID,
                    ItemID = item.item_id,
                    EmojiType = emoji.EmojiID,
                    ExpireTime = item.ShouldSerializeexpires() ? item.expires : null,
                };
            }

            public static void UpdateBubblePassItem(PbItem item)
            {
                // Bubble points are the experience of the pass and not a token, so the count goes
                // to the pass model and the method ends before the item is stored.
                if (item.item_id == (int)EBubblePassIds.kBubblePoint)
                {
                    var pass = DataManager.BubblePass.ServerData.BubblePassInfo;
                    pass.Value.exp = item.item_count;
                    pass.Announce();
                    return;
                }
                Held.BubblePassItems.Value[item.item_id] = item;
                Held.BubblePassItems.Announce();
            }

            public static void UpdateEquipParts(PbAddedItem added)
            {
                if (added.item is not { } item)
                    return;
                var parts = Held.PartItemList.Value;
                var index = parts.FindIndex(part => part.ItemID == item.item_id);
                // Compares the new total with the list. The flag in NewMarkParts is true for a
                // gained part and false for a lost one. A part that is neither held now nor before
                // matches no case, so the list stays as it is.
                switch (IsHeld: item.item_count > 0, WasHeld: index >= 0)
                {
                    case (false, true):
                        Held.NewMarkParts.Value = ([added], false);
                        parts.RemoveAt(index);
                        break;
                    case (true, false):
                        Held.NewMarkParts.Value = ([added], true);
                        parts.Add(new EquipmentItem(item));
                        break;
                    case (true, true):
                        // EquipmentItem can't be changed after creation, so a new expiry or slot
                        // needs a new object. It keeps its place in the list and gets no new mark.
                        parts[index] = new EquipmentItem(item);
                        break;
                }
                Held.PartItemList.Renotify();
            }

            public static void UpdateCostumeCount(PbCostumeCount? counts)
            {
                var byGrade = Held.CostumeCountByGrade.Value;
                // Gives each grade an entry, so that readers find 0 instead of a missing key.
                // TryAdd leaves existing counts alone, so a null message keeps the earlier
                // numbers.
                foreach (var grade in EnumUtility.GetEnumEntries<EItemGrade>())
                    byGrade.TryAdd(grade, 0);
                if (counts != null)
                {
                    byGrade[EItemGrade.kSGrade] = counts.s_grade;
                    byGrade[EItemGrade.kAGrade] = counts.a_grade;
                    byGrade[EItemGrade.kBGrade] = counts.b_grade;
                    byGrade[EItemGrade.kCGrade] = counts.c_grade;
                    byGrade[EItemGrade.kDGrade] = counts.d_grade;
                }
                Held.CostumeCountByGrade.Announce();
            }

            /// <summary>
            /// Rebuilds the list from the tables, with up to two entries for a machine: its single
            /// and its multi draw. Ids without a GachaTable row are dropped. A draw that the server
            /// doesn't list gets a last free time of 0, so at any present-day time its interval is
            /// long over and it counts as free, provided that FreeInterval isn't 0.
            /// </summary>
            public static void UpdateGachaInfoList(List<PbGachaInfo> lastDraws) => Held.GachaInfos.Value = new GachaInfoList
            {
                LastGachaInfoChangedTime = ServerTime.UtcNow.ToTimestamp(),
                Infos =
                [
                    .. from machine in ShopGachaListTable.Get()?.Rows ?? []
                       from id in new[] { machine.GachaIDSingle, machine.GachaIDMulti }
                       let row = GachaTable.GetTableRow(id)
                       where row != null
                       let lastDraw = lastDraws.Find(draw => (int)draw.gacha_type == id)?.last_free_updated_ts ?? 0
                       select new GachaInfoList.GachaInfo((ShopGachaType)id, row.FreeInterval != 0, row.FreeInterval, lastDraw),
                ],
            };

            public static void UpdateGachaInfo(PbGachaInfo draw)
            {
                // Changes only the time of the last free draw. A type that isn't in the list
                // changes nothing, but listeners are notified all the same.
                Held.GachaInfos.Value.Infos.Find(info => info.Type == draw.gacha_type)?.LastFreeUpdateTs = draw.last_free_updated_ts;
                Held.GachaInfos.Announce();
            }

            public static void ReceiveSkillPieceInfos(List<PbPieceInfo> pieces) => Refill(Held.SkillPieceInfoMap, pieces, piece => new(piece));

            public static void ReceiveCharacterPieceInfos(List<PbPieceInfo> pieces) => Refill(Held.CharacterPieceInfoMap, pieces, piece => new(piece));

            public static void OnUpdatedSkillPieceInfo(Dictionary<int, SkillPieceInfo> pieces)
            {
                // Rebuilds the ids under kSuperSkill from the pieces given. Distinct is needed
                // because the map is keyed by piece, and two pieces could name the same skill.
                var upgradable = Held.UpgradableSkills.Value.GetOrAdd(ENewTagType.kSuperSkill);
                upgradable.Clear();
                upgradable.AddRange(pieces.Values
                    .Where(piece => IsUpgradableSkill(piece.SkillId, piece.Count, piece.SkillLevel)).Select(piece => piece.SkillId).Distinct());
                Held.UpgradableSkills.Renotify();
            }

            /// <summary>
            /// A new entry gets its id only through Set, so the key and the item's ID stay equal.
            /// </summary>
            private static void SetTickets(int skillId, int count) =>
                Held.Skills.Value.GetOrAdd(skillId, () => new SkillInventoryItem(ESimpleSkillType.kNormalSkill)).Set(skillId, count);

            /// <summary>
            /// An item whose total is 0 stays in the dictionary, so readers have to check the count
            /// and not just the key.
            /// </summary>
            private static void Upsert(DataField<Dictionary<int, PbItem>> items, PbItem item)
            {
                items.Value[item.item_id] = item;
                items.Renotify();
            }

            private static void Refill<T>(DataField<Dictionary<int, T>> map, List<PbPieceInfo> pieces, Func<PbPieceInfo, T> create)
            {
                // Empties the map first, so pieces that the server no longer lists disappear. The
                // dictionary object itself stays the same.
                map.Value.Clear();
                foreach (var piece in pieces)
                    map.Value[piece.id] = create(piece);
                map.Renotify();
            }
        }
    }
}
