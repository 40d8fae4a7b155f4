/*
 * Fills small cards with sample data straight through their proxy fields and takes pictures of
 * them, with checks where a card works something out itself. Put places a widget template on a
 * showcase page and returns its proxy, and the Show methods then fill the larger cards. List rows
 * are tested with real scroll item data, built by Group or by a local function. Names and
 * descriptions partly come from the game tables, so the ids used here need rows there. One journey
 * also loads its own rows into the add-on tables before it uses them.
 */
using Kiv.Client.Ui;
using Kiv.Client.Widgets;
using Kiv.Common;
using Kiv.Engine.Scene;
using Kiv.Protocol;
using Kiv.Tables.Characters;
using Kiv.Tables.Items;
using Kiv.Tables.Monster;
using Kiv.Tables.Skills;
using Kiv.Tables.Texts;

namespace Kiv.Journeys.Widgets;

/// <summary>Shows the small cards whose fields are filled in by screens.</summary>
internal static class CardJourneys
{
    /// <summary>
    /// These ids are looked up in tables and used to load sprites. The ! after the lookups checks
    /// nothing at run time, so a replacement id needs a table row as well as a picture.
    /// </summary>
    private const int Crown = 120002, Skill = 1101011, Pet = 1, Core = 6021003, Ring = 10020003;

    [Journey("Widgets")]
    private static void Icons_of_wardrobe_shop_and_skills_show_their_marks(Driver game)
    {
        Showcase.Enter(game);
        var page = Showcase.Page();
        var owned = Put<ProxyData_GameControl_InventoryItemIcon>(page, "Icons/inventory", 30, 30, "110x110");
        (owned.IconImage.Value, owned.Grade.Value, owned.DedicatedCharacterID.Value) = (UIResourceWrapper.LoadItemSprite(Crown), 4, 2);
        (owned.ShowEquipped.Value, owned.ShowRemainingTime.Value, owned.RemainingTimeText.Value, owned.ShowNewTag.Value) = (true, true, "6d 4h", true);
        // The tag is not switched on here. It has to follow from the values given to the card,
        // among them the DedicatedCharacterID of 2.
        game.Check(owned.CharacterTagActivation);

        // The offer borrows its picture from the inventory icon above, so that icon must be filled
        // first.
        var offer = Put<ProxyData_GameControl_ShopItemIcon>(page, "Icons/shop", 170, 30, "168x168");
        (offer.ItemIconImage.Value, offer.ItemName.Value, offer.SaleText.Value, offer.OwnedText.Value) = (owned.IconImage.Value, "Crown", "-30%", "Owned");
        offer.ShowSaleTag.Value = offer.ShowNewTag.Value = offer.ShowOwned.Value = offer.ShowCheckMark.Value = true;

        Put<ProxyData_ProfileIcon>(page, "Icons/profile", 370, 30, "110x110").ProfileFrame.Identifier = 7000002;
        Put<ProxyData_GameControl_RewardGuide>(page, "Icons/rewardguide", 500, 50, "104x64").ActiveRight.Value = true;
        var reward = Put<ProxyData_GameControl_RewardIcon>(page, "Icons/namedreward", 620, 30, "120x132");
        (reward.ShowMoneyIconImage.Value, reward.MoneyIconImage.Value) = (true, UIResourceWrapper.LoadItemSprite(1002));
        (reward.CountText.Value, reward.ItemName.Value) = ("25", "Shells");

        var label = Put<ProxyData_GameControl_ShowRoom_UI>(page, "Slot/showroom", 770, 30, "200x130");
        // The chained assignment hands the same true to each flag; EnableGrade is a list, of which
        // only the first entry is lit.
        label.EnableRoot.Value = label.EnableGradeRoot.Value = label.EnableBuyCostumeButton.Value = label.EnableGrade[0].Value = true;
        label.CharacterText.Value = "Tiko";
        var classes = Put<ProxyData_GameControl_CostumePointTooltip>(page, "Tooltips/costumepoints", 980, 40, "280x100");
        (classes.ShowCostumePointTooltip.Value, classes.CostumeCountS.Value, classes.CostumeCountC.Value) = (true, "1", "12");

        // The larger cards are placed by hand so that they don't overlap. The skill card reaches
        // from 220 to 420, the pet card from 430 to 630, and the loadout starts at 634. A change
        // of size means moving its neighbours too.
        ShowSkill(Put<ProxyData_SkillDescription>(page, "Growth/skill", 30, 220, "440x200"));
        ShowPet(Put<ProxyData_PetDescription>(page, "Growth/pet", 30, 430, "440x200"));
        ShowRing(Put<ProxyData_GameControl_RingListItem>(page, "Icons/ring", 560, 230, "520x96"));
        ShowProposal(Put<ProxyData_GameControl_ProposeInfo>(page, "Slot/proposal", 560, 350, "640x120"));
        ShowLoadout(Put<ProxyData_GameControl_BattleDetailEntry>(page, "Slot/loadout", 340, 634, "900x68"));
        game.ShotAtRest("cards");
    }

    [Journey("Widgets")]
    private static void Rows_of_proposals_and_rings(Driver game)
    {
        Showcase.Enter(game);
        // The local function at the end of the method captures accepted, so a click on a row can
        // write into it.
        var (accepted, ring) = ("", new PartnerRingScrollItemData());
        // The same method fills a card on a page and the data of a list row, because RingItemData
        // has the type of the card's proxy.
        ShowRing(ring.RingItemData);
        Showcase.List("ring", "at=bottom+0,20 560x140", ring);
        Showcase.List("proposal", "at=top+0,20 860x300", Proposal("Lulu", "Partners? We never lose!"), Proposal("Nemi", ""));
        // Nemi's letter is empty while Lulu's is not, so the default greeting can only come from
        // Nemi's row.
        game.See("PARTNER:MSG_GREETING_DEFAULT");
        game.See(ring.RingItemData.ItemName.Value!);
        // Both rows come from the same function, and the name that arrives shows which one was
        // hit: the first, Lulu's.
        game.Click("Accept");
        game.Equal("Lulu", accepted);
        game.ShotAtRest("partner rows");

        // Builds one row from a message whose date lies 26 hours before the server's present time,
        // so its age doesn't depend on when the journey runs. The accept action reads the name
        // from the row it receives, not from the parameter, which also proves that the row passes
        // itself along.
        ReceivedProposeScrollItemData Proposal(string name, string letter) => new(new()
        {
            profile = new() { nickname = name, level = 14, gender = Gender.GENDER_FEMALE, profile_image = 2, profile_border = 7000004 },
            ring_id = Ring,
            love_letter = letter,
            propose_date_ts = ServerTime.UtcNow.AddHours(-26).ToTimestamp(),
        })
        { OnAcceptAction = row => accepted = row.ProposeInfo.profile.nickname };
    }

    [Journey("Widgets")]
    private static void Small_cards_and_groups_of_rewards(Driver game)
    {
        Showcase.Enter(game);
        var page = Showcase.Page();
        var debuff = Put<ProxyData_GameControl_Debuff>(page, "Slot/debuff", 40, 60, "40x40");
        (debuff.Icon.Value, debuff.TimeLeftLabel.Value) = (UIResourceWrapper.LoadSkillSlotSprite(2002011), "3.5");
        var line = Put<ProxyData_GameControl_MMPartsSpecification>(page, "Slot/specification", 120, 64, "300x32");
        (line.SpecificationText.Value, line.ValueText.Value, line.ShowValueText.Value) = ("Attack", "+25", true);
        var reward = Put<ProxyData_RewardItem>(page, "Icons/rewarditem", 470, 30, "100x100");
        reward.RewardItemHolder.ClearedIcon().SetItem(1009, 15);
        Put<ProxyData_GameControl_BalloonSlotUnlockEffect>(page, "Slot/unlock", 620, 30, "100x100");

        // Makes six account add-ons in slots 1, 2, 3, 4, 5 and 10, which all point to add-on 1.
        // Both tables must be loaded before the icons below ask for these ids.
        MMAccountAddOnTable.Get()!.LoadDataFromText($"[{string.Join(',', Enumerable.Range(1, 6).Select(slot => AddOn(slot, slot < 6 ? slot : 10)))}]");
        MMAddOnTable.Get()!.LoadDataFromText("""[{"ID": 1, "Name": "UNLOCK:NAME_PET", "InGameDescription": "UNLOCK:DESC_PET"}]""");
        // The horizontal positions run 30, 140, 250 and so on to 580, which leaves a gap of 10
        // between icons 100 wide.
        for (var id = 1; id <= 6; id++)
            game.Check(Put<ProxyData_GameControl_CommonItem>(page, "Icons/item", id * 110 - 80, 170, "100x100").SetMMAccountAddOn(id), $"add-on {id}");

        // The first group has six rewards with the amounts 1 to 6, so the amounts double as
        // positions: seeing "5" but not "6" means that the row stops after five.
        var groups = Showcase.List("rewardgroup", "at=bottom-left+30,30 620x260", Group(1001, 1009, 140002, Core, 16000007, 1002), Group(1002, Ring));
        game.Check(game.Row(0).Shows("5") && !game.Row(0).Shows("6"), "five rewards fit");
        game.ShotAtRest("small cards");
        groups.Value = [Group(1001)];
        // The list now gets a single group with a single reward. Comparing the whole text of the
        // row, and not just looking for "1", proves that no amount of the former six was left
        // behind.
        game.Equal("1", game.Row(0).Text);
        game.ShootsNewScreens = false;
        game.Row(0).Hover("Reward");
        game.See(UISlotType.kGlobal_Tooltip, atMost: 1);
        SharedTooltip.OpenMMAccountAddOnTooltip(1);
        // The description is reached through both tables loaded above: account add-on 1 leads to
        // add-on 1, which holds this text key.
        game.See("UNLOCK:DESC_PET");

        // With two dollar signs, only double braces insert a value and single ones stay as JSON.
        // For the last add-on this gives {"ID": 6, "AccountAddOnSlotIndex": 10, "AddOnID": 1}.
        static string AddOn(int id, int slot) => $$"""{"ID": {{id}}, "AccountAddOnSlotIndex": {{slot}}, "AddOnID": 1}""";
    }

    /// <summary>
    /// Amounts count up from 1 in the order of the arguments: Group(1002, Ring) holds one of item
    /// 1002 and two rings.
    /// </summary>
    private static RewardGroupScrollItemData Group(params int[] items)
    {
        var group = new RewardGroupScrollItemData();
        group.RewardItemDatas.AddRange(items.Select((item, index) => MailRewardSlotScrollItemData.Create(item, index + 1)));
        return group;
    }

    /// <summary>
    /// Builds a holder from a two-line layout text and finds the proxy inside it. For the ring card
    /// the second line becomes "holder at=top-left+560,230 520x96 UI/Widgets/Icons/ring". T must be
    /// the proxy type that the template carries: should Find give null, the ! lets it through and
    /// the caller fails at its first use.
    /// </summary>
    private static T Put<T>(SceneObject page, string template, int x, int y, string size) where T : ProxyData =>
        Showcase.Make($"template ProxyData_WidgetPage\nholder at=top-left+{x},{y} {size} UI/Widgets/{template}", page).Find<T>()!;

    private static void ShowSkill(ProxyData_SkillDescription card)
    {
        // The icon is a widget of its own inside the card, so its proxy has to be fetched before
        // its fields can be set.
        var (row, icon) = (SkillDescriptionTable.GetTableRow(Skill)!, card.Icon.GetProxyData<ProxyData_SkillIcon>()!);
        (icon.ItemSprite.Value, icon.PieceSlider.Value, icon.PieceCountString.Value) = (UIResourceWrapper.LoadSkillSlotSprite(Skill), 0.4f, "8/20");
        icon.SuperSkillBackFrameSpriteActive.Value = icon.PieceSliderActive.Value = icon.PieceCountStringActive.Value = true;
        (card.SkillNameString.Value, card.SkillDescString.Value) = (I18N.Get(row.Name), I18N.Get(row.Description));
        (card.CooltimeString.Value, card.SkillMsg01String.Value) = ("Ready again in 18 s", "Lasts 3.2 s");
        // Texts and their visibility are separate fields, so a text set above needs its Active
        // flag as well.
        card.SkillDescStringActive.Value = true;
        card.CooltimeStringActive.Value = card.SkillMsg01StringActive.Value = true;
    }

    private static void ShowPet(ProxyData_PetDescription card)
    {
        var pet = PetTable.GetTableRow(Pet)!;
        card.PetIconHolder.ClearedIcon().SetPet(Pet, 5);
        (card.NameString.Value, card.PieceSprite.Value) = (I18N.Get(pet.Name), UIResourceWrapper.LoadItemSprite(pet.PieceId));
        (card.PieceSliderBool.Value, card.PieceSlider.Value, card.PieceCountString.Value) = (true, 0.5f, "60/120");
        // The index of a group on the card also picks the skill from the pet's list, so the list
        // must be at least as long as the card has groups. The group at index 2 is shown locked.
        foreach (var (index, group) in card.SkillGroups.Index())
        {
            var skill = PetSkillDescriptionTable.GetTableRow(pet.SkillList[index])!;
            (group.SkillInfoBool.Value, group.SkillLockedBool.Value, group.LimitLevelString.Value) = (true, index == 2, "Lv. 10");
            (group.NameString.Value, group.IconSprite.Value) = (I18N.Get(skill.Name), UIResourceWrapper.LoadPetSkillSlotSprite(skill.ID));
            // The helper is given a skill number that starts at 1, hence index + 1. The last 5
            // repeats the number given to SetPet above, so that icon and text agree.
            group.ProbabilityString.Value = PetPopupHelper.GetSkillDescWithMyBlessing(Pet, index + 1, 5);
        }
    }

    /// <summary>
    /// Name and description come from the item table, while effect and price are sample texts. The
    /// journey with the rows reads the name back from the filled data, so it doesn't repeat the
    /// wording.
    /// </summary>
    private static void ShowRing(ProxyData_GameControl_RingListItem card)
    {
        var ring = ItemTable.GetTableRow(Ring)!;
        (card.ItemIcon.Value, card.ItemName.Value, card.ItemDesc.Value) = (UIResourceWrapper.LoadItemSprite(Ring), I18N.Get(ring.Name), I18N.Get(ring.Desc));
        (card.ItemEffectDesc.Value, card.PriceTypeIcon.Value, card.PriceAmount.Value) = ("Partner points +150", UIResourceWrapper.LoadItemSprite(1002), "60");
    }

    private static void ShowProposal(ProxyData_GameControl_ProposeInfo card)
    {
        (card.Lv.Value, card.Nickname.Value, card.ProposeMessage.Value, card.ElapsedTime.Value) = ("Lv. 14", "Lulu", "Partners? We never lose!", "2h ago");
        (card.ProposeRingImage.Value, card.ProfileBorder.Identifier) = (UIResourceWrapper.LoadItemSprite(Ring), 7000004);
        // The icons are indexed by the enum's value, and only the matching one is switched on.
        card.ShowGenderIcon[(int)Gender.GENDER_FEMALE].Value = true;
    }

    /// <summary>
    /// Only the first core is filled; the other places on the card keep the state that the template
    /// gives them.
    /// </summary>
    private static void ShowLoadout(ProxyData_GameControl_BattleDetailEntry card)
    {
        (card.PlayerNameLabel.Value, card.AchievementLabel.Value, card.BoolDarkerBg.Value) = ("Nemi", "7 pops, 3 rescues", true);
        (card.CharacterIcon.Value, card.CharacterStarLabel.Value, card.HasPet.Value) = (UIResourceWrapper.LoadCharacterSprite(2), "3", true);
        (card.PetIcon.Value, card.SuperSkillIcon.Value) = (UIResourceWrapper.LoadPetSprite(Pet), UIResourceWrapper.LoadSkillSlotSprite(Skill));
        (card.Skill1Icon.Value, card.Skill2Icon.Value) = (UIResourceWrapper.LoadSkillSlotSprite(2001011), UIResourceWrapper.LoadSkillSlotSprite(2002011));
        (card.Cores[0].Active.Value, card.Cores[0].Icon.Value, card.Cores[0].GradeLabel.Value) = (true, UIResourceWrapper.LoadCoreSprite(Core), "4");
    }
}
