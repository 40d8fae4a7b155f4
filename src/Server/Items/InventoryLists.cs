/*
 * Fills the login record with an account's money, items and collection, and answers later requests
 * for clothes, boosters and pieces. The item lists come from the inventory's OfType, which skips
 * whatever has run out or has neither a count nor a grade. A login and a request for clothes also
 * remove expired items for good, while the other lists merely leave them out. Style points are
 * summed anew each time and pushed to the player when a grant or an expiry may have changed them.
 */
using Kiv.Tables.Texts;
using static Kiv.Tables.Items.EItemType1;

namespace Kiv.Server;

/// <summary>Sends players the lists of what they own.</summary>
internal static class InventoryLists
{
    [Listener]
    private static void DescribeMoney(Call call, LoggedIn login)
    {
        var (user, inventory) = (login.User, login.Account.Inventory);
        user.virir = inventory.Virir;
        user.cash = inventory.Cash;
        // Free and paid gems arrive as one sum, because the inventory pools their ids.
        user.diamond = inventory.Diamond;
        user.skill_powder = inventory.SkillPowder;
        user.character_powder = inventory.CharacterPowder;
        (user.core_powder, user.pet_powder) = (inventory.CorePowder, inventory.PetPowder);
        user.exp = inventory.Count(EMoneyType.kExp);
        user.red_virir = inventory.Count(EMoneyType.kRedVirir);
    }

    [Listener]
    private static void DescribeItems(Call call, LoggedIn login)
    {
        var user = login.User;
        var account = login.Account;
        var inventory = login.Account.Inventory;
        // The returned records aren't needed here, since the lists below are read after the
        // removal. The call also posts the mail about lost clothes.
        RemoveExpired(account);
        user.inven.AddRange(List(inventory, kEquip));
        user.etc_inven.AddRange(List(inventory, kMegaphone, kSocialItem, kEmoticon, kBubblePass, kPetFood, kGachaTicket, kBingoTicket));
        // Leaves out the pass points. They are sent with the pass, since the client can't store them earlier.
        user.etc_inven.RemoveAll(item => item.item_id == (int)EBubblePassIds.kBubblePoint);
        user.skill_list.AddRange(List(inventory, kSkillTicket).Select(item => new PbUser.NormalSkill { skill_id = item.item_id, count = item.item_count }));
        user.skill_info = account.DescribeSkills();
        // Pieces alone don't make a character: OfType also returns pieces at grade 0, which the
        // player is still collecting.
        user.character.AddRange(
            inventory.OfType(kCharacterPiece).Where(piece => piece.Holding.Grade > 0).Select(piece => account.DescribeCharacter(piece.Row.Type2)));
        // Comes from the loadout and not from the list above, so it is sent whatever the grade of
        // its pieces.
        user.current_character = account.DescribeCharacter(account.Get<Loadout>().Character);
    }

    [Listener]
    private static void DescribeCollection(Call call, LoggedIn login)
    {
        var (user, inventory) = (login.User, login.Account.Inventory);
        var collection = Collection(inventory);
        user.total_costume_point = collection.total_costume_point;
        user.costume_count = collection.costume_count;
        // Everyone gets the default frame, without an end. The loop skips its id, so it can't
        // appear twice if the inventory holds it too.
        user.profile_box.profile_borders.Add(new() { id = Profile.DefaultBorder });
        foreach (var (row, holding) in inventory.OfType(kProfileBorder).Where(border => border.Row.ID != Profile.DefaultBorder))
            user.profile_box.profile_borders.Add(holding.Expires is { } expires ? new() { id = row.ID, expires = expires } : new() { id = row.ID });
    }

    [Listener]
    private static void TellOfNewCostume(Call call, ItemGranted grant)
    {
        // Grant raises this event after it has changed the holding, so the new item is already in
        // these totals.
        if (grant.Row.CostumePoint > 0)
            grant.Account.Push(Collection(grant.Account.Inventory));
    }

    [Handler]
    private static SCInventoryList Costumes(Call call, CSInventoryList request)
    {
        var reply = new SCInventoryList();
        reply.expired_list.AddRange(RemoveExpired(call.Me));
        // Expired clothes, emoticons and frames no longer count, so the client needs new totals.
        // An expired booster triggers the push as well, with totals that it didn't change.
        if (reply.expired_list.Count > 0)
            call.Me.Push(Collection(call.Me.Inventory));
        reply.inventory.AddRange(List(call.Me.Inventory, kEquip));
        return reply;
    }

    [Handler]
    private static SCBoosterList Boosters(Call call, CSBoosterList request)
    {
        // Both this time and the ends of the boosters are in seconds, so the time left is their
        // difference: 1000 now and an end at 1600 leave 600 seconds.
        var reply = new SCBoosterList { now_ts = (uint)call.Now };
        reply.booster_list.AddRange(
            List(call.Me.Inventory, kBoost).Select(item => new PbBoosterInfo { booster_id = item.item_id, booster_expires = (uint)item.expires }));
        return reply;
    }

    [Handler]
    private static SCSkillPieceList SkillPieces(Call call, CSSkillPieceList request)
    {
        var reply = new SCSkillPieceList();
        // A skill whose pieces are used up is still listed, with a count of 0, as long as it has a
        // grade.
        reply.piece_infos.AddRange(Pieces(call.Me.Inventory, kSkillPiece));
        return reply;
    }

    [Handler]
    private static SCCharacterPieceList CharacterPieces(Call call, CSCharacterPieceList request)
    {
        var reply = new SCCharacterPieceList();
        reply.piece_infos.AddRange(Pieces(call.Me.Inventory, kCharacterPiece));
        return reply;
    }

    /// <summary>The style points of all clothes, emoticons and frames.</summary>
    public static SCCostumeInfoUpdate Collection(Inventory inventory)
    {
        // Each item counts once, however many the player has. Items of 10, 10 and 30 points at
        // grades 1, 1 and 3 give 50 points, a d_grade of 2 and a b_grade of 1.
        var costumes = inventory.OfType(kEquip, kEmoticon, kProfileBorder).Select(item => item.Row).ToList();
        return new()
        {
            total_costume_point = costumes.Sum(row => row.CostumePoint),
            costume_count = new() { d_grade = Count(1), c_grade = Count(2), b_grade = Count(3), a_grade = Count(4), s_grade = Count(5) },
        };

        int Count(int grade) => costumes.Count(row => row.Grade == grade);
    }

    /// <summary>Removes what has run out. One mail names the clothes and frames, because the player would miss them.</summary>
    private static List<PbAddedItem> RemoveExpired(Account account)
    {
        var expired = account.Inventory.RemoveExpired();
        var language = I18N.ToClientType(account.Profile.Language);
        // The holdings are gone by now, so the names come from the item table, in the player's
        // language and one per line. Boosters and other things that can't be worn are removed
        // without being named.
        var names = string.Join('\n', expired.Select(static gone => ItemTable.GetTableRow(gone.item.item_id))
            .Where(static row => row?.IsWearable() == true).Select(row => I18N.Get(row!.Name, language)));
        if (names != "")
            account.PostMail(MailboxType.MBT_SYSTEM, new() { from_nickname = "SYSTEM", subject = "MAILBOX:MSG_TIME_OVER", body = names }, []);
        return expired;
    }

    /// <summary>
    /// Describe adds what the row lacks: the count, the end of a time limit and, for clothes, the
    /// slot and the characters wearing them.
    /// </summary>
    private static IEnumerable<PbItem> List(Inventory inventory, params EItemType1[] types) =>
        inventory.OfType(types).Select(item => inventory.Describe(item.Row.ID));

    private static IEnumerable<PbPieceInfo> Pieces(Inventory inventory, EItemType1 type) =>
        inventory.OfType(type).Select(piece => new PbPieceInfo { id = piece.Row.ID, grade = piece.Holding.Grade, piece_count = piece.Holding.Count });
}
