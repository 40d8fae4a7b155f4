/*
 * Turns a player's stored loadout into what they bring into a match, and checks the requests that
 * change it. The handler for waiting rooms gets its room from RoomLife.Waiting and tells the
 * others about each change, while the handlers for use elsewhere go through OutsideRooms and only
 * answer the sender. Both ways lead to the same ChangeCharacter, ChangePet and ChangeSkills, which
 * validate before they write to the Loadout. Equip reads the Loadout again for the match and
 * filters it by the mode's rules and the player's unlocks, so a stored choice may still be left
 * out.
 */
using Kiv.Simulation.Referee;
using Kiv.Tables.Characters;
using Kiv.Tables.Economy;
using Kiv.Tables.Match;
using Kiv.Tables.Skills;
using EContentType = Kiv.Tables.Economy.ContentsUnlockTable.EContentType;

namespace Kiv.Server;

/// <summary>
/// The characters, skills and pets that players may bring into a match, and the requests that change them inside and outside a room.
/// </summary>
public static class Equipment
{
    /// <summary>
    /// Keyed by the piece's Type2, with the grade as the level. Pieces of grade 0 are dropped, so a
    /// key in the result means that the player owns the skill. Two graded pieces with the same
    /// Type2 would make ToDictionary throw.
    /// </summary>
    public static Dictionary<int, int> SuperSkillLevels(this Account account) => account.Inventory.OfType(EItemType1.kSkillPiece)
        .Where(piece => piece.Holding.Grade > 0).ToDictionary(piece => piece.Row.Type2, piece => piece.Holding.Grade);

    /// <summary>The player's own super skill that was equipped last, or else the first one. 0 if they have none.</summary>
    internal static int ChooseOwnSuperSkill(this Account account)
    {
        var (own, last) = (account.SuperSkillLevels().Keys, account.Get<Loadout>().OwnSuperSkill);
        return own.Contains(last) ? last : own.FirstOrDefault();
    }

    /// <summary>
    /// The unlock rules see the player's level and, through OwnedSkills, the inventory. Equip asks
    /// this for slots, ChangeSkills for skills, and Invitations for a game mode.
    /// </summary>
    internal static bool HasUnlocked(this Account account, EContentType type, int id) =>
        ContentsUnlockTable.GetDefault().IsUnlock(type, id, account.Profile.Level, new OwnedSkills(account));

    internal static SCMatchRoomUpdateCharacter DescribeLook(Account account, Room room, Seat seat)
    {
        var user = RoomRecords.Describe(account, room.Mode);
        var update = new SCMatchRoomUpdateCharacter { slot_index = seat.Slot, character_id = (int)user.character_id, char_color = user.char_color };
        update.parts.AddRange(user.parts);
        update.bubbles.AddRange(user.bubbles);
        return update;
    }

    internal static MatchPlayer Equip(Account account, Seat seat, Room room)
    {
        var (loadout, row) = (account.Get<Loadout>(), GameModesTable.GetTableRow((int)room.Mode)!);
        // Uses the rotation stored in the room, not the current one, so a skill that was lent to
        // the waiting players isn't lost if the rotation changes before the start.
        var levels = account.UsableSuperSkills(room.Rotation);
        // The skill may have been lent by a rotation that is over.
        var superSkill = loadout.SuperSkill == 0 || levels.ContainsKey(loadout.SuperSkill) ? loadout.SuperSkill : account.ChooseOwnSuperSkill();
        // Custom rooms admit cores whatever the mode's row says.
        var hasCores = room.IsCustom || row.AcceptedBroughtCore;
        // ChangeCharacter stores only ids that have a row, and this lookup relies on that.
        var character = CharacterTable.GetTableRow(loadout.Character)!;
        var pet = row is { EnablePet: true, AcceptedBroughtPet: true } ? PetTable.GetTableRow(loadout.Pet) : null;
        // Adds up all kinds of pet food. If a pet needs 3 per match and the player holds two kinds
        // with 1 each, the sum is 2, so the pet comes along at level 0. Nothing is consumed here.
        var food = account.Inventory.OfType(EItemType1.kPetFood).Sum(item => item.Holding.Count);
        return new MatchPlayer(character.ID, seat.Team)
        {
            CharacterGrade = account.Inventory.GradeOf(character.CharacterPieceId),
            Skills = new(
                row is { EnableSuperSkill: true, AcceptedBroughtSuperSkill: true } ? In(EUnlockIdForContents.kSuperSkillSlot, superSkill) : 0,
                In(EUnlockIdForContents.kGameItemSlot1, loadout.Skills.ElementAtOrDefault(0)),
                In(EUnlockIdForContents.kGameItemSlot2, loadout.Skills.ElementAtOrDefault(1)),
                character.CharacterSkillId),
            SkillLevels = levels,
            Cores = hasCores ? CoreLab.CoresOf(account) : [],
            PetID = pet?.ID,
            PetLevel = pet == null || food < pet.FoodPerMatch ? 0 : account.Inventory.GradeOf(pet.PieceId),
            PetBlessing = account.Get<Pets>().Blessings.GetValueOrDefault(loadout.Pet),
        };

        // A skill in a slot that isn't unlocked yet becomes 0, but stays in the loadout.
        int In(EUnlockIdForContents slot, int skill) => account.HasUnlocked(EContentType.kContents, (int)slot) ? skill : 0;
    }

    [Handler]
    private static SCMatchChange Change(Call call, CSMatchChange request)
    {
        var (room, seat) = RoomLife.Waiting(call);
        // A ready player's choices are fixed, and an observer brings nothing into the match.
        Refusal.If(seat.IsReady || seat.Slot == Room.Observing, EC_GAME_MATCH_INVALID_SLOT);
        if (request.ShouldSerializecharacter_id())
        {
            ChangeCharacter(call.Me, (int)request.character_id);
            room.Tell(call, DescribeLook(call.Me, room, seat));
        }
        // Asks whether the field was sent, because 0 is a valid value that takes the pet off.
        if (request.ShouldSerializepet_id())
        {
            ChangePet(call.Me, (int)request.pet_id);
            room.Tell(call, new SCMatchRoomUpdatePet { slot_index = seat.Slot, pet_id = (int)request.pet_id });
        }
        if (request.skills != null)
        {
            ChangeSkills(call.Me, request.skills, room.Rotation);
            room.Tell(call, new SCMatchRoomUpdateSkill { slot_index = seat.Slot, skills = call.Me.DescribeSkills() });
        }
        Countdown.GiveTime(room);
        return new();
    }

    [Handler]
    private static SCCharChange Change(Call call, CSCharChange request)
    {
        ChangeCharacter(OutsideRooms(call), request.char_id);
        return new() { char_id = request.char_id };
    }

    [Handler]
    private static SCPetEquip Change(Call call, CSPetEquip request)
    {
        ChangePet(OutsideRooms(call), request.pet_id);
        return new() { pet_id = request.pet_id };
    }

    [Handler]
    private static SCSkillUpdate Change(Call call, CSSkillUpdate request)
    {
        // A request without skills becomes an empty one, which ChangeSkills refuses because it
        // expects exactly two.
        ChangeSkills(OutsideRooms(call), request.skills ?? new(), SkillRotation.Current(call));
        return new() { skills = call.Me.DescribeSkills() };
    }

    /// <summary>
    /// The account of the player who sent the request. Refuses a player in a room: there, the other players must be notified
    /// of changes, and a ready player can't make any.
    /// </summary>
    private static Account OutsideRooms(Call call) => Room.Of(call.Me) == null ? call.Me : throw new Refusal(EC_GAME_MATCH_ALREADY_MATCHED);

    /// <summary>The levels of the super skills that the player may use: their own at the real level, and lent ones at level 1.</summary>
    private static Dictionary<int, int> UsableSuperSkills(this Account account, SkillRotation rotation)
    {
        var levels = account.SuperSkillLevels();
        // TryAdd keeps the player's own level: a lent skill that they own at level 5 stays at 5,
        // and one that they don't own gets 1.
        foreach (var row in SkillChoice.GetSkills(ESkillClassType.kSuperSkill, KivServer.ContentVersion))
        {
            if (rotation.Lends(row.ID, account.Profile.Level))
                levels.TryAdd(row.ID, 1);
        }
        return levels;
    }

    private static void ChangeCharacter(Account account, int id)
    {
        var row = CharacterTable.GetTableRow(id) ?? throw new Refusal(EC_CHAR_NO_EXIST);
        Refusal.Unless(account.Inventory.GradeOf(row.CharacterPieceId) > 0, EC_CHAR_LOCKED);
        var (loadout, profile) = (account.Get<Loadout>(), account.Profile);
        // The player's picture goes with the character, unless the player has chosen another picture.
        if (profile.Image == Profile.PictureOf(loadout.Character) && profile.Image != Profile.PictureOf(id))
            account.Push(new SCProfileChange { profile_image_idx = profile.Image = Profile.PictureOf(id) });
        // Must come after the picture check, which compares with the previous character.
        loadout.Character = id;
    }

    private static void ChangePet(Account account, int id)
    {
        // 0 means no pet and needs no ownership.
        Refusal.Unless(id == 0 || PetTable.GetTableRow(id) is { } pet && account.Inventory.GradeOf(pet.PieceId) > 0, EC_PET_NOT_IN_POSSESSION);
        account.Get<Loadout>().Pet = id;
    }

    /// <summary>A skill that is already equipped may stay, even if the player couldn't choose it now.</summary>
    private static void ChangeSkills(Account account, PbSkill wanted, SkillRotation rotation)
    {
        var loadout = account.Get<Loadout>();
        var offered = SkillChoice.GetSkills(ESkillClassType.kNormalSkill, KivServer.ContentVersion);
        // Exactly two entries are needed, and only 0, the empty slot, may appear twice: [0, 0] and
        // [5, 0] pass, [5, 5] doesn't.
        Refusal.Unless(wanted.skills is [var first, var second] && (first != second || first == 0), EC_SKILL_INVALID_ID);
        Refusal.Unless(wanted.super_skill == loadout.SuperSkill || account.UsableSuperSkills(rotation).ContainsKey(wanted.super_skill), EC_SKILL_LOCKED);
        // Only newly chosen skills are checked. With 3 and 7 equipped, a wish for 7 and 9 checks
        // just 9.
        foreach (var id in wanted.skills.Except([0, .. loadout.Skills]))
        {
            Refusal.Unless(offered.Exists(row => row.ID == id), EC_SKILL_INVALID_ID);
            Refusal.Unless(account.HasUnlocked(EContentType.kSkill, id), EC_SKILL_LOCKED);
        }
        // Notes the outgoing skill if it is the player's own, before it is overwritten. After own
        // skill A, own skill B and a lent one, B is noted, and ChooseOwnSuperSkill returns to it
        // once the lending ends.
        if (account.SuperSkillLevels().ContainsKey(loadout.SuperSkill))
            loadout.OwnSuperSkill = loadout.SuperSkill;
        (loadout.SuperSkill, loadout.Skills) = (wanted.super_skill, [.. wanted.skills]);
    }

    /// <summary>
    /// Lets the unlock table query the account without knowing the inventory.
    /// </summary>
    private sealed class OwnedSkills(Account account) : ISkillInventory
    {
        public bool HasSuperSkill(int skillId) => account.SuperSkillLevels().ContainsKey(skillId);
        public int GetSkillCount(int skillId) => account.Inventory.Count(skillId);
        public bool IsInFreePass(int skillId) => SkillFees.IsFree(account, HotTimes.Describe(account.Call), skillId);
    }
}
