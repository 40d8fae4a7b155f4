/*
 * Checks what the game tells a player about locked content, and that its help pages can be read.
 * Most journeys start from Showcase.Enter, whose level 3 and 1200 virir decide which locks are
 * closed and what can be paid; one logs in to the real lobby instead. They open a popup or page,
 * look for its words, and close it again before the next step, so that old text can't satisfy a
 * later check.
 */
using Kiv.Client.Models;
using Kiv.Client.Stages;
using Kiv.Client.Ui;
using Kiv.Client.Widgets;
using Kiv.Engine.Input;
using Kiv.Engine.Scene;
using Kiv.Engine.Ui;
using Kiv.Protocol;
using Kiv.Tables.Economy;
using Kiv.Tables.Guides;
using static Kiv.Tables.Economy.ContentsUnlockTable;

namespace Kiv.Journeys.Widgets;

internal static class UnlockJourneys
{
    [Journey("Widgets")]
    private static void A_lock_says_what_opens_it(Driver game)
    {
        Showcase.Enter(game);
        var locks = PopupImplLockedContent.Instance;
        // ContentsLockProcess returns true for locked content and then also shows the popup. The
        // open one is asked first, so only the pet's popup is on the screen.
        game.Check(!locks.ContentsLockProcess(EUnlockIdForContents.kCharacter) && locks.ContentsLockProcess(EUnlockIdForContents.kPet));
        game.See("Opens at level 4");
        game.Key(Key.Escape);

        var wanted = 0;
        // With 4 pieces the popup reports 6 missing, so the character costs 10. The click on the
        // piece shop must hand back the id of the piece, not that of the character.
        DataManager.Inventory.SetCharacterPieceInfo(new PbPieceInfo { id = 140003, piece_count = 4 });
        locks.ShowCharacterLockPopup(3, null, piece => wanted = piece);
        game.See("6 missing");
        game.ShotAtRest("locked character");
        game.Click("PieceShop");
        game.Equal(140003, wanted);

        // 12 pieces against a price of 10 leave 2. This goes through the overload that takes an id
        // and a count.
        DataManager.Inventory.SetCharacterPieceInfo(140003, 12);
        locks.ShowCharacterLockPopup(3, null, null);
        game.See(UISlotType.kGlobal_AcquirementPopup);
        game.See("2 to spare");
        game.Key(Key.Escape);
        game.Check(!game.ShownSlots.Any());
    }

    [Journey("Widgets")]
    private static void A_new_player_meets_locks_and_help_in_the_real_lobby(Driver game)
    {
        // This is set before the login, so that the screens passed on the way in aren't shot.
        game.ShootsNewScreens = false;
        game.LogIn();
        game.Check(EUnlockIdForContents.kTraining.IsUnlock() && DataTableWrapper.IsSelectableSkill(2002011));
        game.Check(PopupImplLockedContent.Instance.ContentsLockProcess(EUnlockIdForContents.kJoinClub));
        game.See("Opens at level 6");
        game.Key(Key.Escape);
        StageImplEncyclopedia.OpenEncyclopedia(StageImplEncyclopedia.EPage.kSocial);
        game.See("HELP:SOCIAL_1");
        game.Key(Key.Escape);
        // The real lobby has slots of its own, so only popups must be gone. In the empty lobby the
        // other journeys can ask for no slots at all.
        game.Check(!game.ShownSlots.Any(slot => slot.IsPopup));
    }

    [Journey("Widgets")]
    private static void The_next_level_is_announced(Driver game)
    {
        Showcase.Enter(game);
        GameStageContainer.Instance.CurrentStageComponent!.GetStageImpl<StageImplContentUnlockList>()!.Open(null);
        // The player has level 3, so the list must show what comes at level 4.
        game.See("Opens at level 4");
        game.See("UNLOCK:NAME_MONSTER");
        game.Key(Key.Escape);
        game.Check(!game.ShownSlots.Any());
        // This popup is made straight from its template and not through a slot, so the check for
        // shown slots has to come before it.
        Showcase.Open<ProxyData_NewFeaturePopup>("UI/Widgets/Unlocks/new").SetContent(EContentType.kContents, (int)EUnlockIdForContents.kTreasureIsland);
        game.ShotAtRest("new feature");
    }

    [Journey("Widgets")]
    private static void A_lock_with_a_price_can_be_bought_off(Driver game)
    {
        // Unlisted gets no row in the table below, to test a lock that the table doesn't know.
        const int Cheap = 1, Dear = 2, Unlisted = 3;
        Showcase.Enter(game);
        const string Pets = """
            "Category": 1, "Name": "UNLOCK:NAME_PET", "ContentsDescrption": "UNLOCK:DESC_PET", "Spritepath": "UI/Icon/pets", "Condition": 1, "MoneyType": 1
            """;
        // The prices sit on both sides of the player's 1200 virir: one is exactly payable, the
        // other is one too high. With two dollar signs, double braces insert values and single
        // ones stay part of the JSON.
        GetDefault().LoadDataFromText($$"""
            [{"Id": 1, "Data_Id": {{Cheap}}, {{Pets}}, "Value": 9, "Price": 1200, "UnlockNotify": true},
             {"Id": 2, "Data_Id": {{Dear}}, {{Pets}}, "Value": 12, "Price": 1201}]
            """);
        var (locks, bought) = (PopupImplLockedContent.Instance, new List<int>());
        locks.ContentsLockProcess(EContentType.kContents, Dear, (_, id) => bought.Add(id));
        game.Check(!KivUIs.Instance.FindProxyBySlotType<ProxyData_ContentLockedPopup>(locks.SlotType)!.PurchaseButton.Enable);
        game.Click("Close");
        locks.ContentsLockProcess(EContentType.kContents, Cheap, (_, id) => bought.Add(id));
        game.ShotAtRest("lock with a price");
        game.Click("PurchaseButton");
        // Only the cheap lock may have been bought. Both calls add to the same list, so a purchase
        // of the dear one would make Single fail.
        game.Equal(Cheap, bought.Single());

        locks.ShowContentsLockPopup(EContentType.kContents, Unlisted);
        // The last popup showed this name and price. They must not remain when the content has no
        // row.
        game.Check(!game.IsShown("UNLOCK:NAME_PET") && !game.IsShown("1,200"));
        game.Click("Confirm");

        GameStageContainer.Instance.CurrentStageComponent!.GetStageImpl<StageImplContentUnlockList>()!.Open(null);
        // Level 9 is the nearest one ahead, before 12, and its row is the one marked with
        // UnlockNotify.
        game.See("Opens at level 9");
        game.See("UNLOCK:DESC_PET");
        game.ShotAtRest("one thing coming up");
    }

    [Journey("Widgets")]
    private static void Every_page_of_the_help_can_be_read(Driver game)
    {
        Showcase.Enter(game);
        StageImplEncyclopedia.OpenEncyclopedia(StageImplEncyclopedia.EPage.kNone);
        game.Click("HELP:FIELD_ITEMS");
        game.See("HELP:FIELD_ITEMS_1");
        game.Key(Key.Right);
        game.ShotAtRest("help on items");
        // The arrow key must have moved the focus to something that holds exactly one scrolling
        // list. An enabled canvas inside that list could be drawn over the focus ring.
        game.Check(game.Focused?.Object.FindAll<ScrollRect>() is [var list] && !list.Object.FindAll<Canvas>().Exists(static front => front.Enabled),
            "no entry covers the ring around the list");
        game.Wheel("ContentList", 20);
        game.Run(1);
        var entries = game.Find("ContentList").Object.Find<ScrollRect>()!;
        // The vertical position runs from 1 at the top to 0 at the bottom. The same list object is
        // read again after the next click, when it must be back at the top.
        game.Check(entries.NormalizedPosition.Y < 0.01f);
        game.Click("HELP:PLAY");
        game.Run(0.2f);
        game.Check(entries.NormalizedPosition.Y > 0.99f, "another page begins at its top");
        StageImplEncyclopedia.OpenEncyclopedia(StageImplEncyclopedia.EPage.kNone);
        game.See("WIDGET:MSG_HELP_COVER");
        StageImplEncyclopedia.OpenEncyclopedia(StageImplEncyclopedia.EPage.kFieldItem);
        game.See("HELP:FIELD_ITEMS_1");
        // A French keyboard has other letters in the places of W and A.
        var letters = ((HeadlessPlatform)game.Host.Platform).KeyNames;
        (letters[Key.W], letters[Key.A]) = ("Z", "Q");
        // W and A now have the names Z and Q, while S and D keep theirs. The new names stay for
        // the rest of the journey, so later texts must be looked up through DeviceWords too.
        game.Check(DeviceWords.Get(Device.Keys, "HELP:PLAY_1_TEXT").Contains(" Z Q S D ", StringComparison.Ordinal));
        // GetValues returns the values in order, so Skip(1) drops kNone, the cover, as long as it
        // has the lowest value. A page without a table row makes First throw.
        foreach (var page in Enum.GetValues<StageImplEncyclopedia.EPage>().Skip(1))
        {
            StageImplEncyclopedia.OpenEncyclopedia(page);
            game.See(DeviceWords.Get(EncyclopediaContentsTable.Get()!.Rows.First(row => row.PageID == (int)page).Description));
            if (page is StageImplEncyclopedia.EPage.kHowToPlay or StageImplEncyclopedia.EPage.kGameItem or StageImplEncyclopedia.EPage.kPet
                or StageImplEncyclopedia.EPage.kTag or StageImplEncyclopedia.EPage.kPractice)
                game.ShotAtRest($"help {page}");
        }
        game.Key(Key.Down);
        // This depends on the page that the loop opened last, so a new last page in the enum can
        // change the expected entry.
        game.Equal("Training", game.Focused?.Text);
        StageImplEncyclopedia.OpenEncyclopedia(StageImplEncyclopedia.EPage.kCharacter);
        game.Wheel("ContentList", 6);
        game.See("SKILL:DESC_EARLY_BIRD");
        game.ShotAtRest("talents of the characters");
        game.Key(Key.Escape);
        game.Check(!game.ShownSlots.Any());
    }
}
