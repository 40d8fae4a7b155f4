/*
 * Opens shop panels, rows and popups directly in code, since no button leads to them, and takes
 * pictures of them. The first journey works through the cards of PanelImplShopForms in its gift
 * and its purchase form. The second fills spare rows and views with data by hand, with the local
 * Show opening, filling and unloading one view at a time.
 */
using Kiv.Client.Events;
using Kiv.Client.Shops;
using Kiv.Client.Ui;
using Kiv.Client.Widgets;
using Kiv.Engine.Input;
using Kiv.Journeys.Widgets;
using Kiv.Tables;
using Kiv.Tables.Economy.Events;
using Kiv.Tables.Economy.Shops;
using Kiv.Tables.Texts;
using static Kiv.Client.Ui.UISlotType;

namespace Kiv.Journeys.Shops;

/// <summary>Shows the screens of the shops that no button opens.</summary>
internal static class FormJourneys
{
    [Journey("Shops")]
    private static void Cards_with_buttons_try_on_buy_ask_and_give(Driver game)
    {
        game.EnterRich();
        foreach (var sellsGifts in new[] { true, false })
        {
            // The flag decides what the Buy button leads to: the window for presents when true,
            // the one for purchases when false. Ask leads to the same title in both forms.
            new PanelImplShopForms(sellsGifts).Open();
            game.Row(1, "CategoryList").Click();
            game.Row(2, "TabFormCategoryList").Click();
            game.Row(1, "TabFormList").Click("Card");
            game.ShotAtRest("tab-form");
            game.Equal(game.Row(1, "TabFormList").Goods().ItemID, game.TriedOn(kShop_Forms).Single());
            var sale = sellsGifts ? "SHOP:WORD_PRESENT_ITEM" : "SHOP:WORD_PURCHASE";
            foreach (var (button, title) in new[] { ("Ask", "SHOP:WORD_REQUEST_PRESENT"), ("Buy", sale) })
            {
                game.Row(1, "TabFormList").Click(button);
                game.See(title);
                game.Run(0.3f);
                game.Key(Key.Escape);
            }

            // Only the gift panel is closed here. The purchase panel of the second round stays
            // open, because the steps after the loop go on in its CategoryList.
            if (sellsGifts)
                game.Click("Shop_Forms/CloseButton");
        }

        game.Check(game.Row(5, "CategoryList").Object.Get<ShopCostumeTabScrollItem>()!.RedDot.ActiveSelf, "a free draw is due");
        game.Row(5, "CategoryList").Click();
        game.ShotAtRest("gacha-form");
        game.Row(0, "GachaFormList").Click("Single");
        game.See(kGacha_Main);
    }

    [Journey("Shops")]
    private static void Spare_rows_and_views(Driver game)
    {
        Showcase.Enter(game);
        var page = Showcase.Make("template ProxyData_WidgetPage\nbox page fill=8\n"
            + "  list bare at=left+20,0 1020x420 direction=kHorizontal gap=6 =Rows row=UI/Shops/Rows/costumeline");
        // Four costume rows are needed, as the next line changes the entries 1 to 3. Entry 0 stays
        // as it is, so the picture shows a plain line next to one with a check button, one without
        // periods and one marked as owned.
        var lines = ShopTable.Get()!.Rows.Where(row => row is { Category: 2, IsOnSale: true }).Take(4).Select(ShopPurchaseGoodsScrollItemData.Of).ToList();
        (lines[1].BuyCheckBtn, lines[2].IgnorePeriods, lines[3].OwnString) = (_ => { }, true, I18N.Get("SHOP:WORD_OWN"));
        page.Get<ProxyData_WidgetPage>()!.Rows.Value = [.. lines];
        // The amount comes from the promotion table and is used twice: in the name of the
        // advertisement's row and on the reward icon of the confirm popup below.
        var reward = ConfigPromotionTable.GetTableRow("Promotion:PromotionRewardAmount")!.IntValue;
        var name = I18N.Format("CASHSHOP:PRODUCT_DIAMOND_COUNT", reward);
        Showcase.Make("template ProxyData_WidgetPage\nlist bare at=right+30,0 186x330 =Rows row=UI/Shops/Rows/money").Get<ProxyData_WidgetPage>()!.Rows.Value =
            [new MoneyShopGoodsScrollItemData { IsRewardedAd = true, Name = name, GoodsImage = StoreProduct.Find(row => row.BillingShopItemID == 1)!.Picture }];
        game.ShotAtRest("costume-lines-and-advertisement");

        Show<ProxyDataCoreGachaRoom>(kCoreGachaRoom, room =>
        {
            (room.NormalSingleGachaPrice.Value, room.NormalMultipleGachaPrice.Value) = ("500", "2500");
            (room.PremiumSingleGachaPrice.Value, room.PremiumMultipleGachaPrice.Value) = ("30", "150");
            room.TimeLeftTillFreeGacha.Value = I18N.Format("GACHA:WORD_FREE_IN", ShopUtil.GetPeriodString(180));
            room.IsFreeGachaBalloonLabelActive.Value = room.IsPremiumSingleGachaPriceActive.Value = true;
        });
        Show<ProxyData_BoxManagementWidget>(kBoxManagement_Widget, widget =>
            widget.BoxList.Value = [.. BoxCenterTable.Get()!.Rows.Select(row => new BoxScrollItemData(row, () => { }))]);
        Show<ProxyData_RewardedAdBg>(kRewardedAd_BlackBg, ground => ground.EnableCloseButton.Value = true);
        Show<ProxyData_RewardedAdConfirmPopup>(kRewardedAd_ConfirmPopup, question =>
        {
            (question.TitleText.Value, question.MainText.Value) = (I18N.Get("CASHSHOP:WORD_WATCH_AD"), name);
            question.AlertText.Value = I18N.Format("CASHSHOP:WORD_DAILY_FREE_DIAMOND", 5, 3);
            question.RewardHolderActive.Value = question.SkipConfirmUIActive.Value = true;
            question.RewardHolder.ClearedIcon().SetItem(EMoneyType.kDiamond.ToItemID(), reward);
        });

        // The view is filled after it has opened, gets 0.6 seconds to run with its data, and is
        // unloaded so that it does not stay behind the next one. T has to be the proxy type that
        // belongs to the slot.
        void Show<T>(UISlotType slot, Action<T> fill) where T : Client.Ui.ProxyData
        {
            var view = KivUIs.Instance.Open<T>(slot);
            fill(view);
            game.Run(0.6f);
            KivUIs.Instance.UnloadUI(view);
        }
    }
}
