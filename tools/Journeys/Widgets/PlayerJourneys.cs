/*
 * Runs small widget scenes through the game driver and checks how they react: emoji balloons,
 * figures in their slots, player cards, shared parts and scroll rows. A journey first calls
 * Showcase.Enter, which sets up an empty lobby and a player with known level and money. It then
 * builds templates, acts on their view models or on the screen, lets time pass with Run, and ends
 * in checks and pictures. The helpers at the end make the sample skills, mails and slot texts.
 */
using Kiv.Client.Models;
using Kiv.Client.Widgets;
using Kiv.Common;
using Kiv.Engine.Scene;
using Kiv.Protocol;
using Kiv.Tables;
using Kiv.Tables.Economy.Rankings;
using Kiv.Tables.Items;
using Kiv.Tables.Paths;
using Kiv.Tables.Texts;
using static Kiv.Client.Widgets.EmojiBalloonController;

namespace Kiv.Journeys.Widgets;

internal static class PlayerJourneys
{
    /// <summary>
    /// Item ids. Melon and BeachBall serve as bubbles, LilyPad and Crown as worn parts. Crown is
    /// also put into a bubble list below, as an entry that the rotation must refuse.
    /// </summary>
    private const int Melon = 121001, BeachBall = 121002, LilyPad = 122001, Crown = 120002;

    [Journey("Widgets")]
    private static void The_words_of_all_emoji_fit_into_their_balloons(Driver game)
    {
        Showcase.Enter(game);
        // Emojis that share a text are shown once, because the picture is about the words. The
        // last page can hold fewer than 24, so the grid is made with page.Length and Zip leaves no
        // emoji out.
        foreach (var page in EmojiList.DistinctBy(static row => row.BubbleTextKey).Chunk(24))
        {
            var talk = Showcase.Grid<ProxyData_GameControl_PlayerSlot_ChatBubbleSet>("UI/Widgets/Slot/talk", page.Length, "190x150");
            foreach (var (emoji, balloon) in page.Zip(talk))
                balloon.OnEventShowEmoticonAll.Invoke((int)BalloonDirection.kFromLeft, emoji.CharacterID, emoji.EmojiID, false);
            // The picture is taken half a second in, while the words can be seen. The other 2.5
            // seconds let the balloons play on before the next page is laid out.
            game.Run(0.5f);
            game.Shot("emoji");
            game.Run(2.5f);
        }
    }

    [Journey("Widgets")]
    private static void Players_stand_in_their_slots_and_talk(Driver game)
    {
        Showcase.Enter(game);
        var slots = Showcase.Grid<ProxyData_GameControl_PlayerSlot>("UI/Widgets/Slot/slot", 4, "300x640");
        var figures = slots.ConvertAll(slot => slot.HolderDecorationSet.GetProxyData<ProxyData_GameControl_PlayerSlot_DecorationSet>()!.GetDecoration());
        var talk = slots.ConvertAll(slot => slot.HolderChatBubbleSet.GetProxyData<ProxyData_GameControl_PlayerSlot_ChatBubbleSet>()!);
        // Crown stands between the two real bubbles, so the rotation has to pass over it. The list
        // is kept in a variable because it is changed in place further down.
        List<int> bubbles = [Melon, Crown, BeachBall];
        figures[0].Show(1, [Crown, LilyPad, Melon], bubbles, petId: 1);
        figures[1].Show(2, [120007, 122002], teamColor: 0);
        figures[2].Show(9, [120009], [BeachBall], petId: 3, teamColor: 1);
        // Only the first three slots get a name and skills; the fourth shows just its custom match
        // button.
        foreach (var (index, slot) in slots.Take(3).Index())
            Describe(slot.HolderInfomationSet.GetProxyData<ProxyData_GameControl_MatchPlayerSlot_InformationSet>()!, index);
        // The ranges split the buttons of a custom match: the third slot shows all but the first,
        // the fourth shows only the first.
        foreach (var (slot, buttons) in new[] { (slots[2], 1..), (slots[3], ..1) })
        {
            var host = slot.HolderCustomMatchSet.GetProxyData<ProxyData_GameControl_MatchPlayerSlot_CustomSet>()!;
            host.Active.Value = true;
            Array.ForEach(host.CustomMatchButton[buttons], button => button.Active.Value = true);
        }
        var turning = slots[0].Object.Find<MultiBalloonUIComponent>()!;
        // This component is held on to, so that the checks below can tell whether the same one is
        // still turning or was replaced.
        game.Run(2.6f);
        game.Equal(BeachBall, turning.ShownID);
        // The order counts: the jump to Melon must come before ShownID is read. The jump to Crown
        // must return false, as Crown is not among the turning bubbles.
        game.Check(figures[0].GotoAndReplayBalloonRotation(Melon) && turning.ShownID == Melon && !figures[0].GotoAndReplayBalloonRotation(Crown));

        talk[0].OnEventShowEmoticonAll.Invoke((int)BalloonDirection.kFromLeft, 1, 2, true);
        talk[1].BubbleSet[0].Bubble.SetText(TypedText.WithEmoji("<b>Let's go!</b> %3"));
        talk[2].OnEventShowAutoEmoji.Invoke(BalloonDirection.kFromRight, 9, 124001, false);
        game.Run(0.5f);
        game.ShotAtRest("slots");
        // At this point 0.8 seconds have passed, 0.5 here and 0.3 in ShotAtRest. Without this
        // check, the wait below would also pass if the emoji had never appeared.
        game.Check(slots[0].Object.Find<EmojiBalloonController>() != null);
        game.Until(() => slots[0].Object.Find<EmojiBalloonController>() == null, atMost: 3);

        // The first emoji is gone by now. If anything left over from it could still end a balloon,
        // this one would vanish before its two seconds are over.
        talk[0].OnEventShowEmoticonAll.Invoke((int)BalloonDirection.kFromLeft, 1, 3, false);
        game.Run(2);
        game.Check(slots[0].Object.Find<EmojiBalloonController>() != null, "a second emoji has its whole time");

        figures[0].SetBalloons(bubbles);
        game.Check(turning.IsAlive(), "the same bubbles keep turning");
        // This changes the very list that was handed over before. SetBalloons must notice the
        // missing Melon all the same, which would fail if it compared the list with a kept
        // reference to itself.
        bubbles.Remove(Melon);
        figures[0].SetBalloons(bubbles);
        figures[0].EquipParts([]);
        // The old rotation must be gone, and with no parts equipped the head top must report item
        // 0, so the Crown from the first Show is off.
        game.Check(!turning.IsAlive() && figures[0].GetCharacter()!.GetItem(ItemTableEnums.ItemType3.EPartsEquipRegion.kHeadTop) == 0);
    }

    [Journey("Widgets")]
    private static void Every_foothold_and_bubble_fits_the_stand(Driver game)
    {
        Showcase.Enter(game);
        var bubbles = ItemTable.Get()!.Rows.Where(item => item.CheckBalloonItem()).ToList();
        var footholds = ResourcePathDecorationUIsTable.Get()!.Rows;
        // There is one stand for each bubble, and footholds start again from the first when they
        // run out. Pets go round in sixes: index 5 gets pet 6, index 6 gets pet 1 again.
        var stands = Showcase.Grid<ProxyData_GameControl_PlayerSlot_DecorationSet>("UI/Widgets/Slot/stand", bubbles.Count, "240x330");
        foreach (var (index, stand) in stands.Index())
        {
            stand.GetDecoration().Show(index + 1, [footholds[index % footholds.Count].ItemID], [bubbles[index].ID], petId: index % 6 + 1);
            game.Check(stand.ActiveOwnFoothold && stand.Object.Find<MultiBalloonUIComponent>()!.ShownID == bubbles[index].ID);
        }
        game.Run(2);
        game.Shot("stands");
    }

    [Journey("Widgets")]
    private static void Cards_show_every_tier_and_frame(Driver game)
    {
        Showcase.Enter(game);
        var tiers = LadderTable.Get()!.Rows;
        var frames = ItemTable.Get()!.Rows.Where(item => item.Type1 == (int)EItemType1.kProfileBorder).ToList();
        var page = Showcase.Make($"box\n  box page fill=8\n  grid fill=40 cell=380x80 gap=24\n    each i in {tiers.Count}\n      use UI/Widgets/Parts/playercard");
        // Zip pairs cards and tiers by order and stops at the shorter side without an error.
        // Inactive cards are included so that a hidden one can't shift the pairs.
        foreach (var (tier, card) in tiers.Zip(page.FindAll<PlayerCard>(includeInactive: true)))
        {
            // The values are derived from the tier's id to vary the cards. Id 17 gives the number
            // 35 and the picture 2, and the frame is taken from the list by remainder, so that it
            // wraps.
            card.Show(new(I18N.Get(tier.Name), 1 + tier.Id * 2, new(1 + tier.Id % 16, frames[tier.Id % frames.Count].ID)) { Tier = tier.Id });
            game.Check(card.Tier.Object.ActiveSelf);
        }
        game.ShotAtRest("tiers and frames");
    }

    [Journey("Widgets")]
    private static void The_shared_parts_work(Driver game)
    {
        Showcase.Enter(game);
        var parts = Showcase.Open<ProxyData_WidgetParts>("lab/parts");
        parts.Cards[0].Show(new("Nemi", 23, new(1, 7000000)) { Status = EPlayerStatus.kOnline, Gender = Gender.GENDER_FEMALE, Tier = 3 });
        // The markup in this name is there on purpose. No check covers it, so look at the picture
        // to see how a card treats it.
        parts.Cards[1].Show(new("<size=90>Pip", 7, new(5, 7000003)) { Status = EPlayerStatus.kPlaying, Gender = Gender.GENDER_MALE });
        parts.Cards[2].Show(new("Taro", 48, new(9, 7000006)) { Status = EPlayerStatus.kOffline, Note = "3 hours ago" });
        parts.Cards[3].Show(new("Bolt", 5, new(0, 0)) { IsComputer = true });
        parts.Rewards[0].Show(1001, 500, isReceived: true);
        parts.Rewards[1].Show(140002, 5);
        parts.Rewards[2].Show(Crown, 0, isLocked: true);
        parts.Prices[0].Show(EMoneyType.kVirir, 1180, oldPrice: 2600);
        parts.Prices[1].Show(EMoneyType.kDiamond, 45);
        parts.Prices[2].Show(EMoneyType.kDiamond, 0);
        parts.Stand.GetProxyData<ProxyData_GameControl_PlayerSlot_DecorationSet>()!.GetDecoration().Show(3, [120014], petId: 2);
        // Showcase.Enter gives 1200 virir and 40 diamonds, so 1180 virir can be paid and 45
        // diamonds can't. Changing the money there breaks this check.
        game.Check(parts.Prices[0].IsAffordable && !parts.Prices[1].IsAffordable);

        parts.Editor.Show("", maxLength: 8, minLength: 2, "Name of your club");
        // An empty text is shorter than the minimum of 2, so the editor starts out invalid.
        game.Check(!parts.Editor.IsValid);
        game.Type("Editor", "Splash brothers");
        // Fifteen characters are typed and the limit is 8, so the text ends after the b: six
        // letters, a space and one more letter.
        game.Equal(("Splash b", true, "8/8"), (parts.Editor.Text, parts.Editor.IsValid, game.Find("Counter").Text));

        // Pages count from 0. With two pages, one click reaches page 1, the last, where Next must
        // be disabled.
        parts.Pager.Show(0, 2);
        game.Click("Next");
        game.Check(parts.Pager is { Page: 1, Next.Interactable: false });

        var (requests, ended) = (new List<Action<int>>(), 0);
        // BusyUntil returns the callback that ends the waiting. The list keeps these callbacks, so
        // its length is the number of times the button really fired.
        parts.Send.Value = () => requests.Add(parts.Send.BusyUntil<int>(null));
        game.Click("Send");
        game.Key(Engine.Input.Key.Return);
        parts.Clock.Until(ServerTime.UtcNow.AddSeconds(5), () => ended++);
        game.ShotAtRest("parts");
        // Single fails unless there is exactly one request, which proves that the Return key did
        // nothing while the button was busy. Calling it delivers the answer and frees the button
        // for the second click.
        requests.Single()(0);
        game.Click("Send");
        // Six seconds take the clock past its end at five. The count must be 1, so the end is
        // reported once and not again while time goes on.
        game.Run(6);
        game.Check(requests.Count == 2 && ended == 1);
    }

    [Journey("Widgets")]
    private static void Rows_show_mail_skills_and_choices(Driver game)
    {
        Showcase.Enter(game);
        Showcase.List("mail", "at=top-left+8,8 800x420", Mail(EMailType.kSystem, "Maintenance on Monday"),
            Mail(EMailType.kSystem, "Your weekly reward", Showcase.Item(1001, 500), Showcase.Item(1009, 5)),
            Mail(EMailType.kGift, "A present for you", Showcase.Item(Crown, 10080)), Mail(EMailType.kRequested, "Could you?", Showcase.Item(1009, 20)));
        var skills = Enum.GetValues<QuickSlotItemData.EQuickSlotMode>().Select(mode => Skill(2002011, mode)).ToList();
        // The tuple below uses indexes up to 7, so at least five slot modes must exist besides
        // these three. With exactly five, indexes 5 to 7 are the skills added here.
        skills.AddRange([Skill(1101011, default), Skill(1102011, default), Skill(2003011, default)]);
        (skills[5].SkillLevelActive, skills[5].IsSelected.Value, skills[6].IsLocked, skills[7].IsDisabled.Value) = (true, true, true, true);
        Showcase.List("quickslot group=kMulti", "at=top-right+8,8 450x220", skills);
        var chosen = new List<int>();
        Showcase.List("filter", "at=top-right+8,236 450x190", Enumerable.Range(0, 3).Select(index => new SimpleFilterScrollItemData
            { NameText = $"Channel {index}", ContentsItemId = index, Selected = index == 0, OnSelected = entry => chosen.Add(entry.ContentsItemId) }));
        Showcase.List("macro", "at=bottom-left+8,8 330x276", new MacroListScrollItemData { ChatText = "Well played! %2" },
            new MacroListScrollItemData { ChatText = "Stay together and watch the corner on the left %5" });
        Showcase.List("emoji group=kMulti", "at=bottom-left+346,8 330x276",
            Enumerable.Range(101, 6).Select(id => new EmojiListScrollItemData { EmojiSprite = UIResourceWrapper.LoadEmoticonSprite(id) }));
        Showcase.List("autoemoji", "at=bottom-right+8,8 588x276", new CharacterAutoEmojiScrollItemData { ItemID = -1, NameText = "None" },
            new CharacterAutoEmojiScrollItemData { ItemID = 124001, NameText = "Splash", Selected = true, IsNew = true });
        // Channel 0 is selected from the start, so clicking it must report nothing. Only the click
        // on Channel 2 may reach the list, or Single fails.
        game.Click("Channel 0");
        game.Click("Channel 2");
        game.Equal(2, chosen.Single());
        // Some text must be cut short with an ellipsis. The second macro, the longest text here,
        // is the likely one to need it.
        game.See("…");
        game.ShotAtRest("rows");
    }

    [Journey("Widgets")]
    private static void A_recycled_row_forgets_its_skill(Driver game)
    {
        Showcase.Enter(game);
        var (old, next) = (Skill(1101011, default), Skill(1102011, default));
        // Replacing the list's value hands the existing row a new record. The row must then stop
        // listening to the old one.
        Showcase.List("quickslot", "at=center 200x200", old).Value = [next];
        var row = game.Row(0).Object.Get<QuickSlotItem>()!;
        old.IsSelected.Value = true;
        game.Check(!row.SelectedSpriteImage.ActiveSelf);
        // The click sets IsSelected on the new record through OnSelectMsg. The sprite lighting up
        // shows that the row does follow its record, so the check before it means something.
        game.Row(0).Click("Skill");
        game.Check(row.SelectedSpriteImage.ActiveSelf);
    }

    /// <summary>
    /// Makes a skill record at level 3. Ids below 2000000 count as super skills, so 1101011 is one
    /// and 2002011 is a normal skill. A click selects the record by itself and never unselects
    /// another.
    /// </summary>
    private static QuickSlotItemData Skill(int id, QuickSlotItemData.EQuickSlotMode mode)
    {
        UIResourceWrapper.GetSkillLevelDispAndLoadBgSprite(id, 3, false, out var level, out var tag);
        return new QuickSlotItemData
        {
            ContentsItemId = id,
            SlotModeType = mode,
            SkillType = id < 2000000 ? InventoryData.ESimpleSkillType.kSuperSkill : InventoryData.ESimpleSkillType.kNormalSkill,
            FreePassStatus = InventoryData.EGameItemFreePassStatus.kByHotTime,
            Count = 12,
            NeedCheckImage = true,
            SkillLevelDispStr = level,
            SkillLevelBgSprite = tag,
            SlotSprite = { Value = UIResourceWrapper.LoadSkillSlotSprite(id) },
            OnSelectMsg = skill => skill.IsSelected.Value = true,
        };
    }

    /// <summary>
    /// Makes a mail whose reward count follows from the items. It is marked new only with two or
    /// more items, and its date is three hours before the server's time, in seconds since the Unix
    /// epoch, so its age is the same on each run.
    /// </summary>
    private static MailScrollItemData Mail(EMailType type, string title, params PbItem[] items)
    {
        var mail = new MailInfo(new PbMail());
        mail.ItemList.AddRange(items);
        return new MailScrollItemData
        {
            CachedMailInfo = mail,
            MailType = type,
            TitleText = title,
            FromText = "Lulu",
            ProfileImageIndex = 3,
            RewardCount = items.Length,
            IsNew = items.Length > 1,
            SendDate = (uint)(ServerTime.UtcNow.AddHours(-3) - DateTime.UnixEpoch).TotalSeconds,
        };
    }

    /// <summary>
    /// Fills one slot so that the three differ: index 0 is the player and leader, index 1 is ready
    /// and has costume points, index 2 has neither.
    /// </summary>
    private static void Describe(ProxyData_GameControl_MatchPlayerSlot_InformationSet slot, int index)
    {
        var name = slot.NameSets[0];
        slot.Active.Value = name.Active.Value = slot.LevelLabelActive.Value = slot.ActiveQuickSlotRoot.Value = slot.ClubLabelActive.Value = true;
        slot.ActiveMeTag.Value = slot.ActiveMeFrame.Value = slot.ActiveLeaderTag.Value = index == 0;
        slot.ActiveReadyEffect.Value = slot.ActiveCostumPointRoot.Value = slot.CostumePointSets[0].Active.Value = index == 1;
        (name.Name.Value, slot.LevelLabel.Value, slot.ClubLabel.Value, slot.CostumePointSets[0].PointLabel.Value) = ("Nemi", "Lv. 12", "Splashers", "140");
        // The first skill changes with the slot, 1101011, 1102011 and 1103011, while the other two
        // stay the same. Zip stops at three, so further item slots are left alone.
        foreach (var (skill, id) in slot.GameItemSlots.Zip([1101011 + index * 1000, 2001011, 2002011]))
            (skill.Active.Value, skill.Image.Value) = (true, UIResourceWrapper.LoadSkillSlotSprite(id));
    }
}
