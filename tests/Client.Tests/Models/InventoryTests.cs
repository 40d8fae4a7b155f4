/*
 * Checks how item, money and equipment updates from the server end up in the models that screens
 * read. Most tests push records through UpdateItem, UpdateItems or a ServerData field and then
 * look at the derived CustomData, the change notices or the upgrade marks. The marks are also
 * stored per login id, so several tests end with MarksAfterLogin, which resets the models and
 * loads the marks again. The shared ids, such as Hat or Skill, stand for rows that the tests
 * expect to be loaded.
 */
using Kiv.Client.Models;
using Kiv.Protocol;
using Kiv.Tables;
using Kiv.Tables.Economy.Shops;
using Kiv.Tables.Items;
using Xunit;
using static Kiv.Client.Models.InventoryData;

namespace Kiv.Client.Tests.Models;

public sealed class InventoryTests : ModelTest
{
    /// <summary>
    /// Maps an item id to the place where its total must appear and to the id that OnRefreshNewTag
    /// announces, or null when it stays quiet. The counts are functions because they have to be
    /// read after the update, not when the dictionary is built.
    /// </summary>
    private static readonly Dictionary<int, (Func<long> Count, int? Refreshed)> Routes = new()
    {
        [Coins] = (() => User.ServerData.Virir, Coins),
        [RedCoins] = (() => DataManager.MMUser.ServerData.MMVirir, RedCoins),
        [20] = (() => Inventory.GetSkillCount(20), null),
        [50] = (() => Inventory.CustomData.MegaphoneItemCount.Value, null),
        [Core] = (() => Inventory.ServerData.CoreInventory.Value.Single().core_count, Core),
        [SkillPiece] = (() => Inventory.GetSkillPieceInfoFromSkillId(Skill)!.Count, SkillPiece),
        [CharacterPiece] = (() => DataManager.Characters.GetCharacterInfo(Character)!.PieceCount, CharacterPiece),
        [Ring] = (() => Inventory.CustomData.SocialItems.Value[Ring].item_count, null),
        [13010001] = (() => DataManager.BubblePass.ServerData.BubblePassInfo.Value.exp, null),
        [PetPiece] = (() => DataManager.Pet.GetPetPieceCount(Pet), PetPiece),
        [150] = (() => DataManager.Pet.PetFoodCount, null),
        [160] = (() => Inventory.CustomData.GachaTicketItems.Value[Inventory.GetGachaTicketId((ShopGachaType)1)].item_count, null),
        [17011001] = (() => Inventory.GetBingoTicketCount(EBingoItemIds.kKey), null),
    };

    public static TheoryData<int> RoutedItems => [.. Routes.Keys];

    [Theory, MemberData(nameof(RoutedItems))]
    public void An_added_item_sets_its_total_where_screens_read_it(int id)
    {
        var refreshed = Listen(User.CustomData.OnRefreshNewTag);
        // Counts are new totals, not increments, so 9 followed by 4 leaves 4. The unknown id and
        // the record without an item must neither throw nor announce anything, which is why at
        // most two notices are expected.
        Inventory.UpdateItems([Added(id, 9), Added(id, 4), Added(999_999, 1), new PbAddedItem()]);
        Assert.Equal(4, Routes[id].Count());
        Assert.Equal(Routes[id].Refreshed is { } notice ? [notice, notice] : [], refreshed);
    }

    [Fact]
    public void Money_brings_the_level_first_and_the_monster_mode_refreshes_no_marks()
    {
        var heard = new List<string>();
        User.ServerData.Level.OnChanged += level => heard.Add($"level {level}");
        User.ServerData.Diamond.OnChanged += gems => heard.Add($"gems {gems}");
        User.CustomData.OnRefreshNewTag.OnChanged += id => heard.Add($"refresh {id}");
        // The level has to be in place before listeners of the money run, since they may read it.
        // The later kFreeDiamond update adds no gems line, and the monster mode's 5 gems end the
        // list with no refresh behind them.
        Inventory.UpdateItem(new PbAddedItem { item = Added(Gems, 300).item, user_level = 12 });
        User.UpdateMoney(EMoneyType.kFreeDiamond, 10);
        DataManager.MonsterModeInventory.UpdateItem(Added(Gems, 5));
        Assert.Equal(["level 12", "gems 300", "refresh 1009", "refresh 1010", "gems 5"], heard);
    }

    [Fact]
    public void A_part_is_new_once_and_leaves_with_count_zero()
    {
        var marks = Listen(Inventory.CustomData.NewMarkParts);
        // The second record updates the same hat with an expiry, so Single still holds and no
        // second mark is raised. A part that arrives with count 0 is not added at all.
        Inventory.UpdateItems([Added(Hat, 1), new() { item = new() { item_id = Hat, item_count = 1, expires = 99 } }, Added(OtherHat, 0)]);
        Assert.Equal((99, 2), Inventory.CustomData.PartItemList.Value.Select(part => (part.ExpiresOn, part.Grade)).Single());
        Inventory.UpdateItem(Added(Hat, 0));
        Assert.Equal([true, false], marks.Select(mark => mark.IsNew));
        Assert.Equal(-1, Inventory.GetItemIndex(Hat));
    }

    [Theory]
    [InlineData(SkillPiece, ENewTagType.kSuperSkill, Skill)]
    [InlineData(CharacterPiece, ENewTagType.kCharacter, Character)]
    [InlineData(PetPiece, ENewTagType.kPet, Pet)]
    [InlineData(Core, ENewTagType.kCore, Core)]
    public void A_mark_comes_with_the_piece_that_suffices_and_outlasts_the_session(int piece, ENewTagType kind, int marked)
    {
        // An upgrade here needs 10 pieces and 100 of this money. Twelve pieces with 99 are not
        // enough, and after the money arrives the counts 11, 8 and 9 leave no mark standing. The
        // step from 9 to 10 sets it, and 11 does not enter the id twice.
        User.UpdateMoney(EMoneyType.kVirir, 99);
        Inventory.UpdateItem(Added(piece, 12));
        User.UpdateMoney(EMoneyType.kVirir, 100);
        Inventory.UpdateItems([Added(piece, 11), Added(piece, 8), Added(piece, 9)]);
        Assert.False(Inventory.IsNewTag(kind));
        Inventory.UpdateItems([Added(piece, 10), Added(piece, 11)]);
        Assert.Equal([marked], MarksAfterLogin("me", kind));
        // The same device shows nothing to another login id, so stored marks must not leak between
        // accounts.
        Assert.Empty(MarksAfterLogin("you", kind));
    }

    [Fact]
    public void A_piece_that_comes_before_any_screen_has_loaded_the_marks_keeps_the_stored_ones()
    {
        User.UpdateMoney(EMoneyType.kVirir, 100);
        Inventory.UpdateItem(Added(CharacterPiece, 10));
        DataManager.Reset();
        User.ServerData.LoginID.Value = "me";
        // The models are empty after the reset and LoadNewTagList has not run, so this update
        // starts from an empty list. Saving that list as it is would wipe the stored mark.
        Inventory.UpdateItem(Added(CharacterPiece, 1));
        Assert.Equal([Character], MarksAfterLogin("me", ENewTagType.kCharacter));
    }

    [Fact]
    public void A_rebuild_takes_away_marks_that_no_longer_hold_also_on_the_device()
    {
        User.UpdateMoney(EMoneyType.kVirir, 500);
        Inventory.UpdateItems([Added(SkillPiece, 50), Added(CharacterPiece, 50)]);
        Assert.Equal([Skill], Inventory.CustomData.UpgradableSkills.Value[ENewTagType.kSuperSkill]);
        // At grade 2 the same 50 pieces no longer suffice. UpgradableSkills follows at once, while
        // the stored marks are checked after the two rebuild calls: the skill's goes and the
        // character's stays.
        Inventory.SetSkillPieceInfo(new PbPieceInfo { id = SkillPiece, grade = 2, piece_count = 50 });
        Assert.Empty(Inventory.CustomData.UpgradableSkills.Value[ENewTagType.kSuperSkill]);
        Inventory.UpdateSkillNewTags();
        Inventory.UpdateCharacterNewTags();
        Assert.Empty(MarksAfterLogin("me", ENewTagType.kSuperSkill));
        Assert.Equal([Character], MarksAfterLogin("me", ENewTagType.kCharacter));
    }

    [Fact]
    public void Bad_records_are_skipped_and_the_rest_is_taken()
    {
        // GachaIDSingle 77 has no row in the table below, but the entry is still built from
        // GachaIDMulti 2. The last free draw at 1000 plus 3600 seconds gives 4600; the draw is
        // still refused at 4601 and free at 4602.
        Use<ShopGachaListTable>("{'Type':1,'GachaIDSingle':77,'GachaIDMulti':2}");
        Use<GachaTable>("{'ID':2,'FreeInterval':3600}");
        Inventory.ServerData.GachaInfos.Value = [new() { gacha_type = (ShopGachaType)2, last_free_updated_ts = 1000 }];
        var draws = Inventory.CustomData.GachaInfos.Value;
        Assert.Equal((1, false, true), (draws.Infos.Count, draws.CanFreeOpenGachas(4601), draws.CanFreeOpenGachas(4602)));

        // Skills and their counts pair up by index. One assignment fills both the equipped slots
        // and the skill count, and slots without a skill keep their default.
        Inventory.ServerData.EquippedSkill.Value = new PbSkill { super_skill = Skill, skills = { 20 }, skill_counts = { 3 } };
        Assert.Equal(new EquipSkills { SuperSkill = Skill, BasicSkill1 = 20 }, Inventory.CustomData.AccountEquippedSkill.Value);
        Assert.Equal(3, Inventory.GetSkillCount(20));

        // The same pet comes twice, at levels 1 and 2, and has to count as maxed. Pet 9 is still
        // held although the list goes on with other records.
        DataManager.Pet.ServerData.PetList.Value = [new() { pet_id = 9, level = 1 }, new() { pet_id = Pet, level = 1 }, new() { pet_id = Pet, level = 2 }];
        Assert.Equal((true, true, false), (DataManager.Pet.HasPet(9), DataManager.Pet.IsPetLevelMaxed(Pet), DataManager.Pet.IsPetUpgradable(Pet)));
    }

    [Fact]
    public void The_token_beats_the_ticket_and_the_ticket_the_event()
    {
        User.CustomData.HotTimeData.Value.List =
            [new() { timed_event_type = TimedEventType.TET_HOTTIME_FREE_PASS, end_ts = uint.MaxValue, free_skills = { 20 } }];
        Assert.Equal(EGameItemFreePassStatus.kNotInFreePass, Inventory.CheckInFreePass(21));
        Assert.Equal(EGameItemFreePassStatus.kByHotTime, Inventory.CheckInFreePass(20));
        Inventory.ServerData.FreepassTicket.Value = 1;
        // Event, ticket and token now all apply to skill 20, so the result shows the precedence.
        // The token expires 10 seconds from now; after 10.1 seconds the ticket takes over,
        // although the event is still running.
        Inventory.UpdateEtcItem(new PbItem { item_id = (int)EBubblePassIds.kFreePassToken, item_count = 1, expires = Now + 10 });
        Assert.Equal(EGameItemFreePassStatus.kByPremiumPlusPass, Inventory.CheckInFreePass(20));
        Pass(10.1);
        Assert.Equal(EGameItemFreePassStatus.kByFreePassTicket, Inventory.CheckInFreePass(20));
    }

    [Fact]
    public void Trying_on_replaces_the_part_of_that_region_in_a_copy()
    {
        var characters = DataManager.Characters;
        characters.ServerData.AddCharacter.Value = new PbCharacter { char_id = Character, item_hat = new() { item_id = Hat } };
        characters.ServerData.CurrentCharacterID.Value = Character;
        var copy = characters.GetCurrentCharacter()!;
        // Works on the copy only: the new hat pushes out the old one there, while
        // GetEquippedCharacterId still finds the old hat on the character itself.
        copy.EquipEphemeralPartItem(OtherHat);
        Assert.Equal([OtherHat], copy.CreatePartsDictionary().Values.Where(id => id > 0));
        Assert.Equal([Character], characters.GetEquippedCharacterId(Hat));
        List<int> ids = [99, 6, Character];
        characters.SortCharacterIdList(ids);
        Assert.Equal([Character, 6, 99], ids);
    }

    /// <summary>
    /// A count of 0 alone does not remove the item; it takes a negative count_delta as well. That
    /// is why the field is left unset, not set to 0, in the cases without a delta.
    /// </summary>
    [Theory]
    [InlineData(1, null, 1)]
    [InlineData(0, null, 1)]
    [InlineData(0, -1, 0)]
    public void Monster_equipment_goes_only_when_the_server_took_it(int count, int? delta, int held)
    {
        var gear = DataManager.MonsterModeInventory;
        // The ring slot refers to the inventory entry through item_idx 8. GetEquipItems resolves
        // it, so the fourth slot becomes null once the entry is gone.
        gear.ServerData.Init.Value = new PbMMUser
        {
            equip_inventory = { new() { item_id = Sword, item_idx = 8, item_count = 1 } },
            characters = { new() { char_id = Character, mm_ring = new() { item_idx = 8 } } },
        };
        var update = new PbItem { item_id = Sword, item_idx = 8, item_count = count };
        if (delta != null)
            update.count_delta = delta.Value;
        gear.UpdateMMItem(update);
        Assert.Equal(held, gear.GetItemCount(Sword));
        Assert.Equal([null, null, null, held > 0 ? update : null], gear.GetEquipItems(Character));
    }

    /// <summary>
    /// Reads the marks as a fresh login would. The reset must come first, so that nothing in memory
    /// can pass for a stored mark, and the login id must be set before loading, since it selects
    /// the stored list. The current models are lost, so callers check them beforehand.
    /// </summary>
    private static List<int> MarksAfterLogin(string loginID, ENewTagType kind)
    {
        DataManager.Reset();
        User.ServerData.LoginID.Value = loginID;
        Inventory.LoadNewTagList(kind);
        return Inventory.CustomData.NewTagList.Value[kind];
    }
}
