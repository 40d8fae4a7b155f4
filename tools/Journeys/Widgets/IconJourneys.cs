/*
 * Checks the common item icon against the whole item table and against its other kinds of content,
 * then the tooltips that explain icons and the layouts of the top bar. Icons are laid out in a
 * grid and reused, so they are unloaded before they take new content, and the setters report
 * success as a bool that the journeys check. The tooltip journeys look at two sides: what makes a
 * tooltip appear, and what must make it disappear. The pointer and held buttons carry over from
 * step to step, so the order of hover, press and release matters.
 */
using System.Numerics;
using Kiv.Client.Models;
using Kiv.Client.Ui;
using Kiv.Client.Util;
using Kiv.Client.Widgets;
using Kiv.Engine.Drawing;
using Kiv.Engine.Input;
using Kiv.Protocol;
using Kiv.Tables;
using Kiv.Tables.Economy;
using Kiv.Tables.Items;
using Kiv.Tables.Texts;

namespace Kiv.Journeys.Widgets;

internal static class IconJourneys
{
    private const string Icon = "UI/Widgets/Icons/item";
    /// <summary>
    /// Used both for the size of the grid and for the chunks of items. Zip stops at the shorter
    /// side, so a grid smaller than a chunk would silently leave items unchecked.
    /// </summary>
    private const int PerSheet = 66;

    [Journey("Widgets")]
    private static void Every_item_has_an_icon(Driver game)
    {
        Showcase.Enter(game);
        var icons = Showcase.Grid<ProxyData_GameControl_CommonItem>(Icon, PerSheet, "103x103");
        // Sorting by type and then by id keeps related items together and the pictures in a stable
        // order. Item 67 is the first on the sheet with index 1, whose picture is called
        // "catalogue 2".
        foreach (var (sheet, items) in ItemTable.Get()!.Rows.OrderBy(item => item.Type1).ThenBy(item => item.ID).Chunk(PerSheet).Index())
        {
            // The last sheet may hold fewer items than the grid, and icons that get no new item
            // would otherwise still show the sheet before.
            icons.ForEach(icon => icon.UnloadAll());
            // Items that can expire get -1 as their amount and others 5. The id in the message
            // tells which table row failed.
            foreach (var (item, icon) in items.Zip(icons))
                game.Check(icon.SetItem(item.ID, item.IsExpirable() ? -1 : 5), $"item {item.ID}");
            game.ShotAtRest($"catalogue {sheet + 1}");
        }
    }

    [Journey("Widgets")]
    private static void One_icon_shows_every_kind_in_turn(Driver game)
    {
        Showcase.Enter(game);
        // Last throws if the table has no row for skills, so the journey needs at least one such
        // unlock.
        var locked = ContentsUnlockTable.GetDefault().Rows.Last(row => row.Category == (int)ContentsUnlockTable.EContentType.kSkill);
        (Func<ProxyData_GameControl_CommonItem, bool> Set, string Words)[] kinds =
        [
            (icon => icon.SetPet(1, 7), "7"),
            (icon => icon.SetItem(1001, 12500), "12500"),
            (icon => icon.SetItem(1001, 300, showIconOnly: true), ""),
            (icon => icon.SetItem(120002, 0), "Forever"),
            (icon => icon.SetItem(120002, 0, showIconOnly: true), ""),
            (icon => icon.SetItem(120007, 90), DateTimeUtility.LeftTimeToString(TimeSpan.FromMinutes(90))),
            (icon => icon.SetItem(120007, 30 * 1440), I18N.Format("TIME:WORD_DAY_HOUR", 30, 0)),
            (icon => icon.SetItem(7000003, -1), ""),
            (icon => icon.SetItem(3011001, 1440), ""),
            (icon => icon.SetItem(13060001, 1), ""),
            (icon => icon.SetItem(13010001, 300, showLocked: true, showReceived: false), "300"),
            (icon => icon.SetItem(1009, 20, showLocked: false, showReceived: true), "20"),
            (icon => icon.SetGameItem(locked.DataId, canShowLockedReason: true), $"Lv. {locked.Value}"),
            (icon => icon.SetItem(locked.DataId, 3), "3"),
            (icon => icon.SetSuperSkill(1101011), ""),
            (icon => icon.SetCharacter(2, 5), "5"),
            (icon => icon.SetCharacterSilhouette(3, 6), ""),
            (icon => icon.SetEmoticon(102), ""),
            (icon => icon.SetCore(6011002), ""),
            (icon => icon.SetUnlockContentsItem(JOVResources.Load<Sprite>("UI/Mark/island")), ""),
        ];
        // There is one icon for each kind and one more at the end. Zip stops after the last kind,
        // so the extra icon is never paired and is free to take on every kind in turn.
        var icons = Showcase.Grid<ProxyData_GameControl_CommonItem>(Icon, kinds.Length + 1, "166x166");
        foreach (var ((set, words), icon) in kinds.Zip(icons))
        {
            // Sets each kind twice: on a fresh icon for the picture, and on the last icon, which
            // has just shown the kind before.
            game.Check(set(icon) && set(icons[^1].UnloadAll()));
            // The whole text must match, so words left over from the former kind would fail. For
            // items with a time the amount is in minutes: 90 reads as an hour and a half, and 30 *
            // 1440 as 30 days and 0 hours.
            game.Equal(words, new Place(game, icons[^1].Object).Text);
        }
        // No icon can be made for id 999, and the setter has to say so by returning false.
        game.Check(!icons[^1].UnloadAll().SetItem(999, 1));
        // Index 4 is the fifth kind, item 120002 with showIconOnly.
        game.Check(new Place(game, icons[4].Object).Has("ItemSprite"), "without a time, the whole picture shows");
        game.ShotAtRest("kinds");
    }

    [Journey("Widgets")]
    private static void Tooltips_come_with_hover_hold_and_focus(Driver game)
    {
        Showcase.Enter(game);
        Showcase.List("reward", "at=center 520x460", MailRewardSlotScrollItemData.Create(1009, 30), MailRewardSlotScrollItemData.Create(120002, 10080));
        game.ShootsNewScreens = false;
        game.Row(0).Hover("Reward");
        game.See("ITEM:DESC_GEM", atMost: 1);
        // The press is held and not released, to reach the tooltip by holding. It must be the one
        // of row 1, so the gem's description has to be gone.
        game.Row(1).Press("Reward");
        game.Run(0.5f);
        game.Check(game.IsShown(UISlotType.kGlobal_Tooltip) && !game.IsShown("ITEM:DESC_GEM"));
        game.Release();
        game.Check(!game.IsShown(UISlotType.kGlobal_Tooltip));
        // Moves the pointer off the rows first, so that the tooltip after the Up key can only come
        // from the focus.
        game.MovePointer(new Vector2(500, 0));
        game.Key(Key.Up);
        game.See(UISlotType.kGlobal_Tooltip, atMost: 1);
        game.ShotAtRest("tooltip on focus");
    }

    [Journey("Widgets")]
    private static void A_tooltip_goes_with_the_popup_that_it_explains(Driver game)
    {
        Showcase.Enter(game);
        game.ShootsNewScreens = false;
        // The first round only hovers; the second also holds the button down while the popup
        // closes.
        foreach (var isPressed in new[] { false, true })
        {
            new PopupImplCommonReward([new() { item = Showcase.Item(1009, 5) }]).Show();
            game.Row(0).Hover("Reward");
            if (isPressed)
                game.Row(0).Press("Reward");
            game.See(UISlotType.kGlobal_Tooltip, atMost: 1);
            // The popup closes while the pointer still rests on the reward, so no leaving of the
            // icon can hide the tooltip. The release afterwards also lets the next round start
            // with no button held.
            PopupImplCommonReward.CloseAll();
            game.Release();
            game.Check(!game.IsShown(UISlotType.kGlobal_Tooltip), isPressed ? "held" : "hovered");
        }
    }

    [Journey("Widgets")]
    private static void Every_kind_has_a_tooltip(Driver game)
    {
        Showcase.Enter(game);
        game.ShootsNewScreens = false;
        DataManager.Inventory.SetCharacterPieceInfo(new PbPieceInfo { id = 140001, grade = 1 });
        game.MovePointer(new Vector2(-380, -60));
        // Neither a core with 0 as its second argument nor an unknown item may open a tooltip.
        SharedTooltip.OpenCoreTooltip(6011002, 0);
        SharedTooltip.OpenItemTooltip(999, 1);
        game.Check(!game.IsShown(UISlotType.kGlobal_Tooltip));
        (string Name, Action Open)[] kinds =
        [
            ("core", () => SharedTooltip.OpenCoreTooltip(6011002, 3)),
            ("emoticon", () => SharedTooltip.OpenEmoticonTooltip(105, TimeSpan.FromHours(30))),
            ("skill", () => SharedTooltip.OpenSuperSkillTooltip(1101011)),
            ("character", () => SharedTooltip.OpenCharacterTooltip(4)),
            ("pet", () => SharedTooltip.OpenPetTooltip(1, 6)),
        ];
        foreach (var (index, (name, open)) in kinds.Index())
        {
            open();
            // The second tooltip alternates with the index: even ones use type 0 with id 1, odd
            // ones type 1 with id 1102011. It has a slot of its own, so both tooltips must be
            // visible together.
            QuickToolTipExtension.ShowTooltip("Lobby", (QuickToolTipExtension.EToolTipType)(index % 2), index % 2 == 0 ? 1 : 1102011);
            game.Check(game.IsShown(UISlotType.kGlobal_Tooltip) && game.IsShown(UISlotType.kTooltip), name);
            game.ShotAtRest($"tooltip {name}");
        }
    }

    [Journey("Widgets")]
    private static void The_top_bar_changes_its_layout(Driver game)
    {
        game.Hands = Hands.Mouse;
        Showcase.Enter(game);
        game.ShootsNewScreens = false;
        var bar = KivUIs.Instance.Open<ProxyData_TopUserInfo>(UISlotType.kGlobal_TopUserInfo);
        (bar.Nickname.Value, bar.Level.Value, bar.UserLvExpSlider.Value, bar.ProfileBorderImage.Identifier) = ("<b>Nemi", "Lv. 23", 0.6f, 7000000);
        (bar.MMLevel.Value, bar.MMExpSliderText.Value, bar.MMExpSlider.Value, bar.MMTicketRemainTimeText.Value) = ("Lv. 4", "30/80", 0.4f, "04:12");
        bar.NewMarkMailBoxActive.Value = bar.ActiveNextReward.Value = bar.MMTicketRemainTimeActive.Value = true;
        bar.NextRewardControlHolder.ClearedIcon().SetItem(120001, 0, showIconOnly: true);
        bar.GetMoneyInfo(EMoneyType.kVirir).Text.Value = "12,480";
        // Toggles by negating the present state, so the clicks on Menu below open, close and open
        // the menu again. The last of them is needed so that Mail finds it open.
        bar.OnClickMenuButton.Value = () => bar.MenuPopupActive.Value = !bar.MenuPopupActive;
        bar.MiniPopupMenu.Value = () => bar.MenuPopupActive.Value = false;

        (bar.ClassSprtite.Value, bar.TierSprite.Value) = (UIResourceWrapper.LoadClassSprite(23), UIResourceWrapper.LoadLadderSprite(8));
        (bar.ActiveLeagueMark.Value, bar.LadderRatingLabel.Value) = (true, "1,742");
        bar.SetAsLobbyMode();
        game.Click("Menu");
        game.ShotAtRest("bar of the lobby");
        game.Click("Menu");
        game.Check(!bar.MenuPopupActive);
        game.Click("Menu");
        game.Click("TopUserInfo/Mail");
        game.Check(!bar.MenuPopupActive, "another button of the bar closes the menu");
        bar.SetAsMMLobbyMode();
        game.ShotAtRest("bar of Monster Mode");
        // The amount was set for the lobby and is still stored in the bar, but this mode must not
        // show it.
        game.Check(!game.IsShown("12,480"));
        bar.SetAsLobbyMode();
        bar.SetAsShopMode("Piece shop");
        // Comes after SetAsShopMode, to narrow the bar to the listed currencies once the shop
        // layout is in place.
        bar.ShowOnlyMoney(EMoneyType.kSuperSkillPowder, EMoneyType.kCharacterPowder, EMoneyType.kCorePowder, EMoneyType.kPetPowder, EMoneyType.kDiamond);
        game.ShotAtRest("bar of a shop");
        bar.SetAsArcadeCenterMode();
        game.ShotAtRest("bar of the arcade");
        game.Click("Info");
        game.See("HELP:PLAY_1");
    }
}
