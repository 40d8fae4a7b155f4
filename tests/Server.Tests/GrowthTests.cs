/*
 * Tests what players can improve: characters, pets, skills, cores and levels. Each test prepares
 * an account through the callback of World.AddPlayer, sends the requests a game client would send,
 * and checks the result code or the state that follows. Two theories prepare accounts as they were
 * under earlier rules and log in twice, because a correction has to happen at the first login and
 * not again at the second.
 */
namespace Kiv.Server.Tests;

public sealed class GrowthTests : ServerTest
{
    private const int Experience = 1004;
    /// <summary>
    /// A character and its pieces have different ids: Tiko is character 1, while the pieces that
    /// raise its grade are item 140001.
    /// </summary>
    private const int Tiko = 1, Olo = 3, TikoPiece = 140001, OloPiece = 140003, PimPiece = 110001, Core = 6041001, Hat = 120001, Bubble = 121001;

    [Fact]
    public void What_the_screens_would_not_send_is_refused()
    {
        var ann = World.AddPlayer("Ann", account =>
        {
            // Each item is chosen so that a request below breaks just one rule: nine pieces are
            // too few for Olo, and Tiko has plenty of pieces but is at grade 5 already.
            account.AtLevel(6).Rich().With(OloPiece, 9).With(Hat).With(Bubble).With(TikoPiece, 500).WithCharacter(Tiko, 5).With(Core + 30000, 1);
            (account.Inventory.Edit(Core).Grade, account.Inventory.Edit(PimPiece).Grade) = (1, 4);
        });
        Assert.Equal(EC_NOT_ENOUGH_PIECE_COUNT, ann.Ask<SCCharacterUpgrade>(new CSCharacterUpgrade { piece_id = OloPiece }).result);
        Assert.Equal(EC_CHARACTER_GRADE_MAX, ann.Ask<SCCharacterUpgrade>(new CSCharacterUpgrade { piece_id = TikoPiece }).result);
        // Tiko's piece belongs to a character, so it can't be used to raise a skill.
        Assert.Equal(EC_INVALID_PIECE_ID, ann.Ask<SCSkillUpgrade>(new CSSkillUpgrade { piece_id = TikoPiece }).result);
        // The player has nine pieces, so 10 is the first amount that is too large. Zero and a
        // negative amount must not pass either, and int.MaxValue would show an overflow in the
        // reckoning.
        Assert.All([0, -3, 10, int.MaxValue], amount =>
            Assert.NotEqual(EC_OK, ann.Ask<SCCharacterPieceGrind>(new CSCharacterPieceGrind { piece_id = OloPiece, piece_amount = amount }).result));

        // The player has pieces of Olo and owns the hat, but doesn't have the character Olo.
        Assert.Equal(EC_CHAR_NO_EXIST, Wear(Olo, SlotType.ST_HAT, Hat));
        Assert.Equal(EC_ITEM_INVALID_SLOT, Wear(Tiko, SlotType.ST_BODY, Hat));
        Assert.Equal(EC_ITEM_DO_NOT_HAVE, Wear(Tiko, SlotType.ST_HAT, Hat + 1));
        Assert.Equal(EC_ITEM_INVALID, Wear(Tiko, SlotType.ST_HAT, -1));
        // The bubble is in the second place, which has to be bought first. Once it is, the same
        // bubble in both places is refused for another reason.
        Assert.Equal(EC_ITEM_INVALID_SLOT, ann.Ask<SCBubbleEquip>(CSBubbleEquipFactory.CreateToken(Tiko, [-1, Bubble])).result);
        ann.Succeed<SCBuyBubbleSlot>(new CSBuyBubbleSlot { char_id = Tiko });
        Assert.Equal(EC_ITEM_EQUIPPED, ann.Ask<SCBubbleEquip>(CSBubbleEquipFactory.CreateToken(Tiko, [Bubble, Bubble])).result);
        Assert.Equal(EC_CHAR_INVALID_COLOR, ann.Ask<SCPaintCharacter>(new CSPaintCharacter { char_id = Tiko, char_color = 99 }).result);

        // This item is in the inventory, so having it isn't enough: it also has to be a core that
        // can be set.
        Assert.Equal(EC_NOT_EXIST_CORE, Set(Core + 30000, 0));
        Assert.Equal(EC_INVALID_PAGE_SLOT, Set(Core, 3));
        Assert.Equal(EC_OK, Set(Core, 0));
        // The core already lies in slot 0 from the line before, and one core can't fill two slots.
        Assert.Equal(EC_OVERLAP_CORE, Set(Core, 1));

        Assert.Equal(EC_PET_INVALID_SKILL_INDEX, Bless(1));
        Assert.Equal(EC_OK, Bless(0));
        // The first blessing has left a result that the player must accept or reject before the
        // next one.
        Assert.Equal(EC_PET_NEED_TO_SELECT_BLESSING, Bless(0));
        // Nothing is better than the last result.
        World.Server.Run(call => (call.Find(ann.OpenId)!.Get<Pets>().Blessings[1], call.Find(ann.OpenId)!.Get<Pets>().Rolls[1]) = ([5, -1, -1], [-1, -1, -1]));
        // The line above sets the first blessing to 5 and clears the pending roll. The refusal is
        // therefore about the skill, which can't improve, and no longer about a choice to make.
        Assert.Equal(EC_PET_INVALID_SKILL_INDEX, Bless(0));

        ErrorCode Wear(int character, SlotType slot, int item) =>
            ann.Ask<SCItemEquip>(new CSItemEquip { char_id = character, equip_infos = { new() { equip_slot = slot, item_idx = item } } }).result;

        ErrorCode Set(uint core, uint slot) => ann.Ask<SCSetCore>(new CSSetCore { core_id = core, page_slot = slot }).result;

        ErrorCode Bless(int skill) =>
            ann.Ask<SCPetBless>(new CSPetBless { pet_id = 1, skill_index = skill, blessing_option = PetBlessingOption.PBO_NORMAL }).result;
    }

    [Fact]
    public void A_new_pet_brings_food()
    {
        var ann = World.AddPlayer("Ann", account => account.Rich().With(PimPiece, 30));
        var hatched = ann.Succeed<SCPetUpgrade>(new CSPetUpgrade { piece_id = PimPiece });
        Assert.Equal((1, 20), (hatched.pet_info.level, Assert.Single(hatched.bonus_items).item.item_count));
        // Only the upgrade that hatches the pet brings food. The second one raises a pet that is
        // already there.
        Assert.Empty(ann.Succeed<SCPetUpgrade>(new CSPetUpgrade { piece_id = PimPiece }).bonus_items);
    }

    /// <summary>High levels needed less experience once.</summary>
    [Theory]
    [InlineData(5, 400, 400)]
    [InlineData(40, 40000, 68270)]
    public void An_old_account_keeps_its_level(int level, int experience, int raised)
    {
        var ann = World.AddPlayer("Ann", account =>
        {
            // The account is set back to the time before the new levels: HasNewLevels is false and
            // the experience is as given. At level 5, 400 stays 400, while at level 40, 40,000 is
            // raised to 68,270.
            account.Inventory.Edit(Experience).Count = experience;
            (account.Profile.Level, account.Profile.HasNewLevels) = (level, false);
        });
        // The second login must find the same numbers, so the raise isn't applied twice.
        for (var login = 0; login < 2; login++)
        {
            var user = World.Connect().Login(ann.OpenId);
            Assert.Equal((level, raised), (user.level, user.exp));
        }
    }

    /// <summary>For some time, the gift of level 4 was without the first pet, and that of level 5 without cores.</summary>
    [Theory]
    [InlineData(true, 0, 1)]
    [InlineData(true, 1, 0)]
    [InlineData(false, 0, 0)]
    public void A_player_who_has_claimed_a_gift_without_its_core_gets_the_core_by_mail(bool hasClaimed, int cores, int mails)
    {
        // Hides the constant of the same name in the class, as this test is about another core.
        const int Core = 6011002;
        var ann = World.AddPlayer("Ann", account =>
        {
            account.AtLevel(6).Profile.HasEarlyGifts = false;
            // The pet pieces are there in each case, so only the claimed level and the number of
            // cores make a difference.
            account.With(PimPiece, 10).With(Core, cores);
            // Level 5 is the gift with cores. Who hasn't claimed it is owed nothing, and who has
            // claimed it and owns the core needs no mail.
            account.Get<LevelQuests>().RewardedLevels = hasClaimed ? [2, 3, 4, 5] : [2, 3, 4];
        });
        for (var login = 0; login < 2; login++)
        {
            World.Connect().Login(ann.OpenId);
            var sent = World.Server.Run(call => call.FindByNickname("Ann")!.Get<Mailbox>().In(MailboxType.MBT_SYSTEM).ToList());
            // The count is the same after the second login, so the mail is sent only once.
            Assert.Equal(mails, sent.Count);
            // Single also fails if the mail holds more than the four cores. Where no mail is
            // expected, Assert.All has nothing to check.
            Assert.All(sent, static mail => Assert.Equal((Core, 4), mail.item_list.Select(static item => ((int)item.item_id, (int)item.count_delta)).Single()));
        }
    }

    [Fact]
    public void A_grade_that_cannot_be_paid_keeps_its_pieces()
    {
        // The pieces would do for the next grade, but the account has only the coins of a new one.
        var ann = World.AddPlayer("Ann", account => account.Inventory.Edit(TikoPiece).Count = 20);
        Assert.Equal(EC_SHOP_NOT_ENOUGH_VIRIR, ann.Ask<SCCharacterUpgrade>(new CSCharacterUpgrade { piece_id = TikoPiece }).result);
        // Asks the server again instead of trusting the refusal: pieces taken before the price was
        // checked would be missing here.
        var pieces = ann.Succeed<SCCharacterPieceList>(new CSCharacterPieceList()).piece_infos.Single();
        Assert.Equal((1, 20), (pieces.grade, pieces.piece_count));
    }

    [Fact]
    public void A_skill_that_is_no_longer_lent_gives_way_to_an_own_one()
    {
        // The account gets this skill in its loadout without owning or borrowing it, as if the
        // loan had ended.
        var ann = World.AddPlayer("Ann", account => account.Get<Loadout>().SuperSkill = 1102011);
        ann.Send(new CSResetExpiredSkill());
        Assert.Equal(1101011, ann.Take<SCResetExpiredSkill>().skills.super_skill);
    }
}
