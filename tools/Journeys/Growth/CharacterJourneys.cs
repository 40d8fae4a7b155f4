/*
 * Plays through the character screen: choosing, unlocking and raising characters, dressing and
 * painting them, filling their bubble slots and grinding spare pieces. Each journey enters the
 * lobby with an account built for its case, opens the screen, mostly through OpenCharacters, and
 * then acts by mouse or keys. The view it gets back helps to find rows by item id, since their
 * order can change. Results are checked on the client's data, often through Mine, and in places
 * again in the lobby, on the profile or in a match.
 */
using Kiv.Client.Figures;
using Kiv.Client.Growth;
using Kiv.Client.Lobby;
using Kiv.Client.Match;
using Kiv.Client.Models;
using Kiv.Client.Shops;
using Kiv.Client.Ui;
using Kiv.Client.Widgets;
using Kiv.Engine.Input;
using Kiv.Engine.Ui;
using Kiv.Journeys.Interface;
using Kiv.Journeys.Lobby;
using Kiv.Journeys.Profiles;
using Kiv.Journeys.Shops;
using Kiv.Journeys.Widgets;
using Kiv.Protocol;
using Kiv.Server;
using Kiv.Tables;
using Kiv.Tables.Characters;
using Kiv.Tables.Guides;
using Kiv.Tables.Menus;
using Kiv.Tables.Texts;
using static Kiv.Journeys.Growth.GrowthDriver;

namespace Kiv.Journeys.Growth;

internal static class CharacterJourneys
{
    /// <summary>
    /// The item id of a character's pieces is 140000 plus the id of the character, so Nova with 13
    /// has 140013.
    /// </summary>
    private const int Tiko = 1, Twirla = 2, Olo = 3, Pebble = 4, Nova = 13, TikoPiece = 140001, OloPiece = 140003, PebblePiece = 140004, NovaPiece = 140013;
    /// <summary>
    /// Both hats belong to the third region of the costume tab, which the journeys open with row 2.
    /// </summary>
    private const int PartyHat = 120001, Crown = 120002, Melon = 121001, OtherBubble = 121002, LilyPad = 122001, KillEmoji = 124001;

    /// <summary>
    /// Looks up the current character anew on each read, so the same expression tells of another
    /// character once the choice has changed. Inside Until it therefore follows the server's reply.
    /// </summary>
    private static CharacterDataContainer Mine => DataManager.Characters.GetLocalCharacterData(DataManager.Characters.ServerData.CurrentCharacterID)!;

    /// <summary>
    /// Follows one choice through every place that shows it: the character screen, the lobby
    /// figure, and the match that starts afterwards.
    /// </summary>
    [Journey("Growth")]
    private static void Picks_a_character_and_keeps_it(Driver game)
    {
        game.EnterLobby(build: account => account.WithCharacter(Twirla, 3));
        var view = OpenCharacters(game);
        game.RowOf(view.QuickCharList, "CharacterScrollView", Twirla).Click();
        game.Until(() => Mine.Characterid == Twirla, atMost: 2);
        game.Run(1);
        game.Shot("picked");
        game.Hands = Hands.Keys;
        // Starts from the upgrade button, so that Down has to find the card of the chosen
        // character rather than the first or the nearest one.
        game.Steer(game.Find("UpgradeBtn").Object);
        game.Key(Key.Down);
        game.Check(game.Focused!.Object.IsBelow(game.RowOf(view.QuickCharList, "CharacterScrollView", Twirla).Object), "Down leads to the chosen card");
        game.Hands = Hands.Mouse;
        game.Leave();
        game.Until(() => GameStageLobby.Instance.Figures!.PlayerCharacterDeco.GetcharacterID() == Twirla, atMost: 1);
        game.ComeBack();
        // The match must begin with the new character, which shows that the choice holds beyond
        // the screen.
        game.Equal(Twirla, game.StartMatch().CharacterType);
    }

    [Journey("Growth")]
    private static void Keys_lead_from_the_own_character_to_levelling_up(Driver game)
    {
        game.EnterLobby(build: static account => account.Rich().With(TikoPiece, 20));
        var view = OpenCharacters(game);
        game.Hands = Hands.Keys;
        // Tiko is already the current character, so this click changes nothing. It only has to
        // lead the focus on to the upgrade button, which the next press then uses.
        game.RowOf(view.QuickCharList, "CharacterScrollView", Tiko).Click();
        game.Run(0.5f);
        game.Submit();
        game.See(UISlotType.kGlobal_UpgradePopup);
    }

    [Journey("Growth")]
    private static void Left_does_not_lead_down_into_the_row_of_characters(Driver game)
    {
        game.EnterLobby();
        var view = OpenCharacters(game);
        game.RowOf(view.QuickCharList, "CharacterScrollView", Pebble).Click();
        game.Hands = Hands.Keys;
        game.Steer(game.Find("Capsules").Object);
        game.Key(Key.Left);
        // Nothing lies to the left of this button on its own level, so the focus has to stay
        // instead of jumping down to a card.
        game.CheckFocus("Capsules");
    }

    /// <summary>
    /// Dresses a character the player doesn't have yet, then acquires them and checks that they
    /// become the current one.
    /// </summary>
    [Journey("Growth")]
    private static void Tries_a_hat_on_a_stranger_and_acquires_them(Driver game)
    {
        // 12 pieces are two more than Olo costs, so exactly 2 must be left at the end.
        game.EnterLobby(build: account => account.With(OloPiece, 12).With(Crown).With(KillEmoji));
        var view = OpenCharacters(game);
        game.RowOf(view.QuickCharList, "CharacterScrollView", Olo).Click();
        PutOnHat(game);
        // The hat goes only onto the preview. The player's own character must stay as it was.
        game.Check(DataManager.Characters.GetPreviewCharacter(Olo).IsEquiped(Crown) && !Mine.IsEquiped(Crown));
        game.Run(1);
        game.Shot("trying");
        game.Click("ChangeCharacter/Emojis");
        game.Click("Emoji_KILL");
        // Row 0 stands for no emoji, so the first real one is in row 1.
        game.Row(1, "EmojiList").Click();
        game.Run(0.5f);
        game.Shot("trying an emoji");
        // The balloon has to vanish before the same emoji is clicked again. Otherwise the check
        // after the second click could be met by the first balloon.
        game.Until(() => !game.IsShown("balloon_from_right"), atMost: 10);
        game.Row(1, "EmojiList").Click();
        game.Until(() => game.IsShown("balloon_from_right"), atMost: 2);
        game.Row(0, "EmojiList").Click();
        game.Click("ChangeCharacter/Status");
        game.Click("UpgradeBtn");
        game.See(I18N.Get(CharacterTable.GetTableRow(Olo)!.Desc));
        game.Shot("offer of a character");
        game.Click("ButtonGet");
        game.See(UISlotType.kCharacter_UpgradeResultPopup);
        game.Run(1.5f);
        game.Shot("acquired");
        game.Click("Character_UpgradeResult/OkButton");
        // Presses again at the same place right after OK has closed the window, as a double click
        // would. The button now under the pointer must not react.
        game.ClickPointer();
        game.Run(0.5f);
        game.Check(!game.IsShown(UISlotType.kGlobal_UpgradePopup), "a double click doesn't also press 'Level up' below the button");
        // Index 0 is taken by another character who can play, so Olo moves up to index 1, ahead of
        // those still locked.
        game.Equal(Olo, view.QuickCharList.Value![1].ContentsItemId, "characters who can play come first");
        game.Check(game.IsShown(UISlotType.kGlobal_TopUserInfo));
        game.ComeBack();
        game.Equal((Olo, 2), (Mine.Characterid, Owned.GetCharacterPieceInfo(OloPiece)!.Count));
    }

    /// <summary>
    /// Unlocks one character after another by keys alone. The focus must go to a card that can be
    /// unlocked, both when the screen opens and after the first one is done.
    /// </summary>
    [Journey("Growth")]
    private static void Keys_lead_to_a_character_who_can_be_unlocked(Driver game)
    {
        // Olo gets far more pieces than unlocking takes, so that a second press could pay for a
        // grade if it were let through.
        game.EnterLobby(build: static account => account.Rich().With(OloPiece, 40).With(PebblePiece, 10));
        game.Hands = Hands.Keys;
        var view = OpenCharacters(game);
        game.CheckFocus("Character");
        game.Shot("to unlock");
        game.Check(game.Focused!.Object.IsBelow(game.RowOf(view.QuickCharList, "CharacterScrollView", Olo).Object));
        game.Submit();
        game.CheckFocus("UpgradeBtn");
        game.Shot("chosen");
        game.Submit();
        game.See(UISlotType.kGlobal_AcquirementPopup);
        // Slows the replies, so that the second press falls into the time when the first is still
        // unanswered.
        game.Server.Network.Latency = TimeSpan.FromMilliseconds(600);
        game.Submit();
        game.Submit();
        game.See(UISlotType.kCharacter_UpgradeResultPopup);
        // Only the first press may count. A grade above 1 would mean that the second one had
        // bought an upgrade.
        game.Equal(1, DataManager.Characters.GetCharacterInfo(Olo)!.Grade, "a quick second press pays for no further grade");
        game.Server.Network.Latency = TimeSpan.Zero;
        game.Run(1);
        game.Submit();
        game.Run(1);
        // Olo is done, so the focus belongs on Pebble, whose 10 pieces are enough to unlock.
        game.Check(game.Focused!.Object.IsBelow(game.RowOf(view.QuickCharList, "CharacterScrollView", Pebble).Object), "the next one to unlock");
    }

    /// <summary>
    /// Raises Tiko from grade 2 to 3 and then grinds the pieces left over. The check at the end
    /// compares grade, bubble slots and dust together.
    /// </summary>
    [Journey("Growth")]
    private static void Raises_a_grade_and_grinds_the_rest(Driver game)
    {
        game.EnterLobby(build: account => account.Rich().With(Crown).WithCharacter(Tiko, 2).Inventory.Edit(TikoPiece).Count = 47);
        // The dust is read before anything is ground, because the final check expects 35 more than
        // this.
        var (view, dust) = (OpenCharacters(game), DataManager.User.ServerData.CharacterPowder.Value);
        PutOnHat(game);
        game.Click("ChangeCharacter/Status");
        game.Click("Grades");
        game.Shot("grades");
        game.Click("GrowthInfo/Ok");
        game.Click("UpgradeBtn");
        game.See("CHARACTER:MSG_MAX_BUBBLE_UPGRADE");
        game.Shot("offer");
        game.Click("Button_Upgrade_Popup");
        game.See("CHARACTER:MSG_UPGRADE_MAX_BUBBLE");
        game.Run(0.4f);
        game.Shot("raised");
        game.Click("Character_UpgradeResult/OkButton");
        // Grade 3 opens a second bubble slot, so the tab for bubbles must call attention to
        // itself.
        game.Check(view.NewTags[(int)StageImplChangeCharacter.EChangeCharacterTabType.kBubble]);
        game.Click("ChangeCharacter/Grind");
        // Moves the pointer onto the button and presses at once, as somebody would who clicks too
        // quickly after the window has opened. The window must still be there, with its count at
        // 1.
        game.MovePointer(Looks.AreaOf(game.Find("GrindingPopup/Extract").Object).Center);
        game.ClickPointer();
        game.Run(0.5f);
        game.Check(game.IsShown(UISlotType.kGlobal_GrindingPopup), "a hasty press destroys no piece");
        game.Equal("1", KivUIs.Instance.FindProxyBySlotType<ProxyData_GrindingPopup>(UISlotType.kGlobal_GrindingPopup)!.CountInput.Value);
        game.Click("GrindingPopup/COMMON:WORD_MAX");
        // Choosing all pieces includes those that the next grade needs, so the window has to say
        // how many that are.
        game.See(I18N.Format("WIDGET:MSG_PIECES_NEEDED", DataManager.Characters.GetCharacterInfo(Tiko)!.UpgradePieceCount));
        game.GrindAll("grinding");
        game.ComeBack();
        game.Equal((3, 2, dust + 35), (Mine.CharacterGrade, Mine.BalloonSlotReleasedCount, DataManager.User.ServerData.CharacterPowder.Value));
    }

    [Journey("Growth")]
    private static void Recycles_pieces_of_a_guest_who_has_not_joined(Driver game)
    {
        // The pieces alone bring Nova into the list, although the player doesn't have the
        // character. Once all 5 are ground, the row must go.
        game.EnterLobby(build: static account => account.Rich().With(NovaPiece, 5));
        var view = OpenCharacters(game);
        game.RowOf(view.QuickCharList, "CharacterScrollView", Nova).Click();
        game.Click("ChangeCharacter/Grind");
        game.GrindAll("grinding a guest");
        game.Check(!view.QuickCharList.Value!.Exists(static row => row.ContentsItemId == Nova), "the guest leaves the list with the last piece");
    }

    [Journey("Growth")]
    private static void Hears_that_only_coins_are_missing(Driver game)
    {
        // Plenty of pieces but none of the riches that other journeys add, so coins are all that
        // stands in the way.
        game.EnterLobby(build: account => account.With(TikoPiece, 100));
        OpenCharacters(game);
        game.Click("UpgradeBtn");
        game.Shot("short of coins");
        // The button looks disabled but still answers a click, with the reason.
        game.Click("DisabledUpgradeButton");
        game.See("PET:MSG_NOT_ENOUGH_MONEY");
        // Closes this offer, so that the same message further down has to come from the grinding
        // window.
        game.Key(Key.Escape);
        game.Click("ChangeCharacter/Grind");
        game.Click("GrindingPopup/COMMON:WORD_MAX");
        game.See("PET:MSG_NOT_ENOUGH_MONEY");
        game.Shot("dust is dear");
    }

    /// <summary>
    /// Receives mail while the costume tab is open, and checks that the marks for news appear
    /// without leaving the screen.
    /// </summary>
    [Journey("Growth")]
    private static void Gets_coins_and_a_crown_by_mail_meanwhile(Driver game)
    {
        game.EnterLobby(build: static account => account.With(TikoPiece, 100).PostMail(RegularMailing.MAINTENANCE, MailContentType.MCT_NONE,
            [new(EMoneyType.kVirir.ToItemID(), 100_000), new(Crown, 1440)]));
        var view = OpenCharacters(game);
        game.Click("ChangeCharacter/Costume");
        game.Row(2, "Regions").Click();
        // The pieces are enough for a grade but the coins are not, so there is nothing to point
        // out yet.
        game.Check(!view.NewTags[(int)StageImplChangeCharacter.EChangeCharacterTabType.kStatus]);
        game.Click("TopUserInfo/Mail");
        game.Click("Mail_Main/ReceiveAll");
        game.Click("ReceiveSuccess/Ok");
        game.Click("Mail_Main/Close");
        // The coins from the mail make the upgrade affordable, and the mark has to follow at once.
        game.Check(view.NewTags[(int)StageImplChangeCharacter.EChangeCharacterTabType.kStatus]);
        // The costume tab is the one being looked at, so the tab itself gets no mark. The crown in
        // its list is marked as new instead.
        game.Check(!view.NewTags[(int)StageImplChangeCharacter.EChangeCharacterTabType.kCostume]);
        game.Check(view.ItemslotList.Value is [InventorySlotScrollItemData { IsNew: true }]);
        game.Shot("after the mail");
    }

    [Journey("Growth")]
    private static void Stands_on_the_lily_pad_at_once(Driver game)
    {
        game.EnterLobby(build: static account => account.With(LilyPad));
        // Opens the screen at the clothes by a lobby command instead of the button, so the view
        // has to be fetched by its slot afterwards.
        GameStageLobby.Instance.ExecuteLobbyCommand(ELobbyCommandType.kOpenCharacterClothes);
        game.See(UISlotType.kChangeCharacter_Main);
        var view = KivUIs.Instance.FindProxyBySlotType<ProxyData_ChangeCharacter>(UISlotType.kChangeCharacter_Main)!;
        game.Click("ChangeCharacter/Decoration");
        game.Row(2, "Regions").Click();
        game.Run(0.5f);
        game.RowOf(view.ItemslotList, "Items", LilyPad).Click();
        game.Click("PutOn");
        game.Run(1.5f);
        game.Shot("stand");
        var slot = KivUIs.Instance.FindProxyBySlotType<ProxyData_CharacterChangeBackground>(UISlotType.kBackground_ChangeCharacter_CharacterSlot)!;
        // The character stands in the background window, which has a view of its own. Its foothold
        // must be active as soon as the pad is put on, without leaving the screen.
        game.Check(slot.CharacterSlot.OwnFootholdAnc.GetObject()!.IsActive);
    }

    [Journey("Growth")]
    private static void Wears_takes_off_and_loses_what_runs_out(Driver game)
    {
        // The party hat is given a short life and runs out while the journey is under way. The
        // crown lasts.
        game.EnterLobby(build: account => account.With(PartyHat, 1).With(Crown));
        GameStageLobby.Instance.ExecuteLobbyCommand(ELobbyCommandType.kOpenCharacterClothes);
        game.See(UISlotType.kChangeCharacter_Main);
        var view = KivUIs.Instance.FindProxyBySlotType<ProxyData_ChangeCharacter>(UISlotType.kChangeCharacter_Main)!;
        game.Row(2, "Regions").Click();
        game.Hands = Hands.Keys;
        game.Find("ChangeCharacter/Costume").Hover();
        game.Key(Key.Down);
        game.Check(game.Focused?.Object.Get<Selectable>()?.IsChosen == true, "from the tab, the focus moves to the chosen region");
        game.Steer(game.RowOf(view.ItemslotList, "Items", PartyHat).Find("Button").Object);
        game.Key(Key.Right);
        // There are two items, so two presses go past the end of the row from either of them. The
        // focus must stay in the list.
        game.Key(Key.Right);
        game.Check(game.Focused!.Object.IsBelow(game.Find("Items").Object), "at the last item, Right doesn't lead to the tabs above");
        game.Hands = Hands.Mouse;
        game.RowOf(view.ItemslotList, "Items", Crown).Click();
        game.See("SHOP:WORD_SHELF_LIFE_PERMANENT");
        // A click on an item only opens its card. Nothing is worn until PutOn is pressed.
        game.Check(!Mine.IsEquiped(Crown), "the card comes first");
        game.Click("PutOn");
        game.Until(() => Mine.IsEquiped(Crown), atMost: 2);
        game.Click("Worn_kHeadTop/Button");
        game.Click("TakeOff");
        game.Until(() => !Mine.IsEquiped(Crown), atMost: 2);
        game.RowOf(view.ItemslotList, "Items", PartyHat).Click();
        game.Click("PutOn");
        game.Run(1);
        game.Shot("worn");
        // Opens the card of the worn hat and leaves it open, so that the hat runs out before the
        // player's eyes. The wait allows 70 seconds for it.
        game.RowOf(view.ItemslotList, "Items", PartyHat).Click();
        game.See("SHOP:WORD_SHELF_LIFE_EXPIRED", atMost: 70);
        // The hat must leave both the character and the list, where only the crown remains of the
        // two items.
        game.Until(() => !Mine.IsEquiped(PartyHat) && view.ItemslotList.Value!.Count == 1, atMost: 5);
        game.Shot("expired");
        // The card of the expired hat still has its button, and pressing it must close the card.
        game.Click("TakeOff");
        game.Check(!game.IsShown(UISlotType.kChangeCharacter_ItemInformationPopup));
        game.Click("ChangeCharacter_Main/Decoration");
        game.Row(1, "Regions").Click();
        game.Run(0.5f);
        game.Shot("no props yet");
    }

    [Journey("Growth")]
    private static void Paints_and_is_offered_the_shop_without_gems(Driver game)
    {
        // Sets the gems to exactly 40, enough for the first colour but not for a second one.
        game.EnterLobby(build: account => account.Inventory.Edit(EMoneyType.kDiamond.ToItemID()).Count = 40);
        OpenCharacters(game);
        game.Click("ChangeCharacter/Paint");
        // Opens and closes the paints by mouse first, then enters them again by keys, so that the
        // focus is also checked on a second visit.
        game.Key(Key.Escape);
        game.Hands = Hands.Keys;
        game.Click("ChangeCharacter/Paint");
        game.Run(0.5f);
        game.Shot("own colour");
        game.Check(game.Find("Paints").Find("Using").Object.IsBelow(game.Focused!.Object), "the focus begins at the character's colour");
        game.Hands = Hands.Mouse;
        game.Click("TopUserInfo/Back");
        game.Click("ChangeCharacter/Paint");
        Paint(3);
        game.See("CHARACTER:MSG_DEFAULT_COLOR_CHANGED");
        Paint(5);
        game.See("COMMON:MSG_NOT_ENOUGH_DIAMOND");
        game.Click("OkCancel/Cancel");
        game.ComeBack();
        // Rows count from 0 and colours from 1, so swatch 3 gives colour 4. The refused swatch 5
        // must have changed nothing.
        game.Equal(4, Mine.ColorID);
        game.OpenMyProfile();
        game.Run(1);
        game.Shot("painted on the profile");
        // The colour must show on all figures in the scene, not just on the one that was painted.
        game.Check(game.Host.Root.FindAll<JOVMeshCharacter>().All(static figure => figure.CurrentTeamIndex == Mine.GetColorIndex()));

        // Chooses a swatch and confirms it twice, on the page and in the window that asks. What
        // follows differs, so the callers check the message.
        void Paint(int swatch)
        {
            game.Row(swatch, "Paints").Click();
            game.Shot($"paint {swatch}");
            game.Click("ConfirmPainting");
            game.Click("OkCancel/Confirm");
        }
    }

    [Journey("Growth")]
    private static void Buys_an_emoji_for_a_moment(Driver game)
    {
        game.EnterLobby(build: static account => account.Rich());
        OpenCharacters(game);
        game.Click("ChangeCharacter/Emojis");
        game.Click("Emoji_KILL");
        game.ShotAtRest("no emoji");
        game.Row(0, "EmojiList").Find("COMMON:WORD_NOT_EQUIP");
        // Looks up the page of emojis by its name key, so the journey doesn't depend on the order
        // of the pages in the shop.
        var pages = ShopPage.Of(EShopCategory.kEtc);
        GameStageLobby.Instance.ExecuteLobbyCommand(ELobbyCommandType.kOpenShop,
            new ShopCommandArgs(pages[0].Category, Array.FindIndex(pages, static page => page.NameKey == "EMOTICON:WORD_EMOTICON")));
        game.See(UISlotType.kShop_Main);
        game.ShotAtRest("emojis for sale");
        game.Card("GoodsPageList", static row => row.ItemID == KillEmoji).Click();
        game.ShotAtRest("an emoji for a moment");
        game.Click("PurchasePopup/Buy");
        game.Confirm();
        // The purchase alone must put the emoji on, since nothing is clicked after it.
        game.Until(() => Mine.IsEquiped(KillEmoji), atMost: 5);
    }

    /// <summary>
    /// Fills one slot, opens a second and swaps bubbles between them. The order is checked on the
    /// character and then in a match.
    /// </summary>
    [Journey("Growth")]
    private static void Fills_and_swaps_bubbles_and_chooses_an_emoji(Driver game)
    {
        game.EnterLobby(build: account => account.Rich().With(Melon).With(OtherBubble).With(KillEmoji));
        var view = OpenCharacters(game);
        game.Click("ChangeCharacter/Bubbles");
        game.RowOf(view.ItemslotList, "Items", Melon).Click();
        game.Click("PutOn");
        game.Click("BubbleSlot0/Fill");
        game.Until(() => Mine.IsEquiped(Melon), atMost: 2);
        game.RowOf(view.ItemslotList, "Items", Melon).Click();
        game.Shot("a bubble in the only slot");
        // The bubble already fills the only open slot, so there is nowhere else to put it.
        game.Check(!game.IsShown("PutOn"), "no other slot is open for the bubble");
        game.Click("TakeOff");
        game.Until(() => !Mine.IsEquiped(Melon), atMost: 2);
        // Slot 1 is still closed, so slot 4 can't be opened yet and only brings a message.
        game.Click("BubbleSlot4/Unlock");
        game.See("MBUBBLE:MSG_SLOTS_IN_TURN");
        game.Shot("a later slot");
        game.Click("BubbleSlot1/Unlock");
        game.Click("OkCancel/Confirm");
        game.See("MBUBBLE:MSG_PURCHASE_SLOT_CONFIRM");
        Fill(Melon, "BubbleSlot0/Fill");
        Fill(OtherBubble, "BubbleSlot1/Fill");
        // The slot is taken, so its button is used instead of Fill, and the two bubbles change
        // places: Melon and OtherBubble become OtherBubble and Melon.
        Fill(Melon, "BubbleSlot1/Button");
        game.Shot("bubbles");
        game.RowOf(view.ItemslotList, "Items", Melon).Click();
        game.Shot("a bubble in use");
        game.Click("TakeOff");
        game.Until(() => !Mine.IsEquiped(Melon), atMost: 2);
        Fill(Melon, "BubbleSlot1/Fill");
        game.Click("ChangeCharacter/Emojis");
        // Marks the emoji as new directly in the client's data. This has to happen before its list
        // opens, or the list would be filled without the mark.
        DataManager.Inventory.CustomData.NewMarkParts.Value = ([new() { item = new() { item_id = KillEmoji } }], true);
        game.Click("Emoji_KILL");
        game.See("WIDGET:WORD_NEW");
        game.Shot("emoji list");
        game.Row(1, "EmojiList").Click();
        game.Run(0.6f);
        game.Shot("emoji");
        game.ComeBack();
        // Melon was taken off and put back into slot 1, so the order is still the one from the
        // swap.
        game.Check(Mine.BalloonIDs is [OtherBubble, Melon] && Mine.IsEquiped(KillEmoji));
        game.StartMatch();
        game.Check(DataManager.Match.CustomData.Data.Value.MySlot!.Character.Balloons is [OtherBubble, Melon]);

        // Puts a bubble into a slot through its card. The caller passes the part of the slot to
        // click: Fill when it is empty, Button when it holds a bubble.
        void Fill(int bubble, string slot)
        {
            game.RowOf(view.ItemslotList, "Items", bubble).Click();
            game.Click("PutOn");
            game.Click(slot);
            game.Run(0.3f);
        }
    }

    [Journey("Growth")]
    private static void A_slot_without_a_price_opens_only_with_the_grade(Driver game)
    {
        game.EnterLobby();
        // Loads slots that name no price, after the login because the current character's id is
        // needed, and before the screen opens so that it shows them. The second one asks for grade
        // 3.
        BalloonSlotTable.Get()!.LoadDataFromText($$"""
            [{"Id": 1, "Character_Id": {{Mine.Characterid}}, "Character_Level": 1, "Slot_Number": 1, "Lock_Message": "CHARACTER:MSG_SLOT_LOCKED"},
            {"Id": 2, "Character_Id": {{Mine.Characterid}}, "Character_Level": 3, "Slot_Number": 2, "Lock_Message": "CHARACTER:MSG_SLOT_LOCKED"}]
            """);
        OpenCharacters(game);
        game.Click("ChangeCharacter/Bubbles");
        game.Run(0.3f);
        game.Shot("a slot that only the grade opens");
        // Buttons count from 0, so this is slot number 2 in the table. With no price to pay, the
        // window that asks for a purchase must stay away.
        game.Click("BubbleSlot1/Unlock");
        game.Run(0.5f);
        game.Check(!game.IsShown("OkCancel/Confirm"));
    }

    [Journey("Growth")]
    private static void Each_screen_opens_its_own_help(Driver game)
    {
        game.EnterLobby();
        // Pairs each lobby button with the help page its screen must open. The titles are compared
        // in the player's language, through the same table.
        foreach (var (button, page) in new[] { ("CharacterChange", 10002), ("SkillOpen", 10003), ("CoreLabOpen", 10005), ("PetOpen", 10023) })
        {
            game.Click($"Lobby/{button}");
            game.Click("TopUserInfo/Info");
            game.Equal(I18N.Get(EncyclopediaPagesTable.GetTableRow(page)!.TitleText),
                KivUIs.Instance.FindProxyBySlotType<ProxyData_Encyclopedia>(UISlotType.kGlobal_Encyclopedia)!.TitleText.Value);
            game.Key(Key.Escape);
            game.Leave();
        }
    }

    [Journey("Growth")]
    private static void A_double_click_on_the_way_in_selects_no_other_character(Driver game)
    {
        // Set before entering, so that the pointer still rests where it clicked the lobby button
        // when the screen opens.
        game.Hands = Hands.Mouse;
        game.EnterLobby();
        var view = OpenCharacters(game);
        var name = view.CharacterName.Value;
        game.ClickPointer();
        game.Run(0.5f);
        game.Equal(name, view.CharacterName.Value);
        // Clicks at the very same place after a pause. That this one selects proves that a card
        // lies there, so the first click was really held back.
        game.ClickPointer();
        game.Run(0.5f);
        game.Check(name != view.CharacterName.Value, "a later click at the same place selects");
    }

    /// <summary>
    /// Opens the screen from the lobby and returns its view, whose lists let the callers find rows
    /// by item id.
    /// </summary>
    private static ProxyData_ChangeCharacter OpenCharacters(Driver game) =>
        game.Open<ProxyData_ChangeCharacter>("CharacterChange", UISlotType.kChangeCharacter_Main);

    /// <summary>
    /// Puts on the first item of the hat region, so the account must own a hat. It leaves the
    /// costume tab open and doesn't wait for the result, which is up to the caller.
    /// </summary>
    private static void PutOnHat(Driver game)
    {
        game.Click("ChangeCharacter/Costume");
        game.Row(2, "Regions").Click();
        game.Row(0, "Items").Click();
        game.Click("PutOn");
    }
}
