using Kiv.Client.Models;
using Kiv.Client.Shops;
using Kiv.Client.Ui.Framework.Lists;
using Kiv.Client.Widgets.Shop;
using Kiv.Journeys.Widgets;
using Kiv.Protocol;
using Kiv.Server;
using Kiv.Server.Testing;
using Kiv.Tables;
using Kiv.Tables.Economy.Shops;
using Kiv.Tables.Items;
using Kiv.Tables.Texts;
using static Kiv.Client.Ui.Framework.Root.UISlotType;
using Layout = Kiv.Client.Shops.ShopRowLayoutScrollItemData.EShopRowItemLayoutType;

namespace Kiv.Journeys.Shops;

internal static class ItemShopJourneys
{
    [Journey("Shops")]
    private static void NoTabIsEmpty(Driver game)
    {
        game.EnterRich();
        game.OpenShop("Set");
        foreach (var (tab, pages, list) in new[]
        {
            ("Set", 1, "GoodsPageList"), ("Costume", 5, "GoodsPageList"), ("Decoration", 4, "GoodsPageList"), ("Etc", 4, "GoodsPageList"),
            ("Piece", 4, "PiecePageList"), ("Money", 3, "MoneyPageList"), ("Package", 1, "PackagePageList"),
        })
        {
            game.Click($"Shop_Main/{tab}");
            for (var page = 0; page < pages; page++)
            {
                if (page > 0)
                    game.Row(page, "SubTabList").Click();
                game.Row(0, list);
                if (page < 2)
                    game.Shot($"{tab}{page}");
            }
        }
    }

    [Journey("Shops")]
    private static void AHatIsTriedOnAndBought(Driver game)
    {
        game.EnterRich();
        game.OpenShop("Costume");
        game.Click("Filter");
        game.ShotAtRest("filter");
        game.Row(0, "Character_FilterDropdown_PopupList").Click();
        var card = game.Card("GoodsPageList", row => row.GetOption(2).Price > 0);
        var hat = card.Goods();
        var (money, before) = ((EMoneyType)hat.SalePriceType, game.Holds((EMoneyType)hat.SalePriceType));
        card.Click();
        game.See(kShop_PurchasePopup);
        game.Click("Period1");
        game.Shot("bill");
        game.Click("PurchasePopup/Buy");
        game.Run(1.5f);
        game.Shot("bought");
        game.Equal(before - hat.GetOption(2).Price, game.Holds(money));
        game.Equal(1, game.Holds(hat.ID));
        WearAndRelaunch(game, hat.ID);
    }

    [Journey("Shops")]
    private static void ASetArrivesAsItsPieces(Driver game)
    {
        game.EnterRich();
        game.OpenShop("Set");
        var card = game.Row(0, "GoodsPageList");
        var (set, before) = (card.Goods(), game.Holds(EMoneyType.kDiamond));
        card.Click("Buy");
        game.See(kShop_PurchasePopup);
        game.Shot("bill");
        game.Click("PurchasePopup/Buy");
        game.Run(1.5f);
        game.Shot("bought");
        game.Equal(before - set.SalePrice1, game.Holds(EMoneyType.kDiamond));
        WearAndRelaunch(game, [.. ShopUtil.GetItemIds(set).Select(piece => piece.ItemID)]);
    }

    [Journey("Shops")]
    private static void AnEmoticonAndAFrameStayOwned(Driver game)
    {
        game.EnterRich();
        foreach (var isBought in new[] { false, true })
        {
            game.OpenShop("Etc");
            for (var page = 1; page <= 2; page++)
            {
                game.Row(page, "SubTabList").Click();
                if (!isBought)
                {
                    game.Row(0, "GoodsPageList").Click("Buy");
                    game.ShotAtRest("tried-on");
                    game.Click("PurchasePopup/Buy");
                    game.Dismiss();
                }

                game.Check(game.Row(0, "GoodsPageList").Shows("SHOP:WORD_OWN"));
            }

            game.Relaunch();
        }
    }

    private static void WearAndRelaunch(Driver game, params int[] items)
    {
        game.Confirm();
        game.Run(1);
        game.Shot("worn");
        game.Relaunch();
        var wearer = DataManager.Characters.GetLocalCharacterData(DataManager.Characters.ServerData.CurrentCharacterID)!;
        game.Check(items.All(wearer.PartIDs.Contains), "he wears what was bought");
    }

    [Journey("Shops")]
    private static void PiecesAreBoughtByTheHeap(Driver game)
    {
        game.EnterRich();
        game.OpenShop("Piece");
        var card = game.Row(0, "PiecePageList");
        var piece = card.Goods();
        card.Click("Buy");
        game.See(kShop_MassPurchasePopup);
        game.Click("Max");
        game.Shot("max");
        game.Click("MassPurchasePopup/Buy");
        game.Run(1.5f);
        game.Shot("bought");
        game.Check(game.Holds(piece.ID) > 1);
    }

    [Journey("Shops")]
    private static void AGiftAndAWishReachAFriend(Driver game)
    {
        EnterWithFriend(game);
        game.OpenShop("Costume");
        game.Click("SwitchGiftShop");
        game.Click("Shop_Main/Costume");
        foreach (var (index, button, box) in new[] { (0, "PresentButton", MailboxType.MBT_GIFT), (1, "RequestButton", MailboxType.MBT_REQUEST) })
        {
            game.Row(index, "GoodsPageList").Click("Buy");
            game.See(kShop_PresentPopup);
            game.Click("ChooseFriend");
            game.Click("SelectFriendPopup/Choose");
            game.Type("Message", "For you!");
            game.Shot("card");
            game.Click(button);
            game.Confirm();
            if (box == MailboxType.MBT_GIFT)
                ChoosePassword(game);
            game.Run(1);
            game.Shot("sent");
            game.Server.Server.Run(call => game.Equal("For you!", call.FindByNickname("Friend")!.Get<Mailbox>().In(box).Single().body));
            game.Click("PresentPopup/ConfirmButton");
        }
    }

    [Journey("Shops")]
    private static void AWishIsPaidFromItsMail(Driver game)
    {
        var friend = EnterWithFriend(game);
        var hat = ShopTable.Get()!.Rows.First(row => row.Category == 2 && row.IsOnGift);
        game.Server.Server.Run(call => call.FindByNickname(Driver.Nickname)!.PostMail(MailboxType.MBT_REQUEST,
            new PbMail { shop_id = hat.ID, subtype = hat.GetDefaultChoice(), body = "Please!" }, [], call.Find(friend.OpenId)));
        game.Click("TopUserInfo/Mail");
        game.Click("Mail_Main/Wishes");
        game.Row(0, "Mails").Click("Open");
        game.Click("DetailMail/Grant");
        game.See(kShop_PresentPopup);
        game.Type("Message", "Here you are");
        game.Click("PresentButton");
        game.Confirm();
        ChoosePassword(game);
        game.Server.Server.Run(call =>
        {
            game.Equal(hat.ItemID, call.Find(friend.OpenId)!.Get<Mailbox>().In(MailboxType.MBT_GIFT).Single().item_list.Single().item_id);
            game.Equal(0, call.FindByNickname(Driver.Nickname)!.Get<Mailbox>().In(MailboxType.MBT_REQUEST).Count);
        });
    }

    private static ProtocolClient EnterWithFriend(Driver game)
    {
        var player = game.Server.AddPlayer("Friend", account => account.AtLevel(12));
        game.EnterRich(me =>
        {
            var friend = me.Call.FindByNickname("Friend")!;
            me.Get<Circle>().Followed.Add(friend.OpenId);
            friend.Get<Circle>().Followed.Add(me.OpenId);
        });
        return player;
    }

    private static void ChoosePassword(Driver game)
    {
        game.Type("PwSetInputField", "secret1");
        game.Type("PwSetReInputField", "secret1");
        game.Click("OKButton");
        game.Confirm();
        game.Type("PwInputField", "secret1");
        game.Click("OKButton");
        game.Dismiss();
    }

    [Journey("Shops")]
    private static void PetFoodIsBoughtOnceByADoubleClick(Driver game)
    {
        game.EnterRich();
        game.Click("PetOpen");
        game.Click("Pet_MainUI/Food");
        game.Click("MassPurchasePopup/Buy");
        game.PressPointer();
        game.Release();
        game.Run(1);
        var food = ShopTable.GetTableRow(11000001)!;
        game.Equal(food.SaleCount1, game.Holds(food.ItemID));
    }

    [Journey("Shops")]
    private static void SectionsOfRecommendations(Driver game)
    {
        Showcase.Enter(game);
        var page = Showcase.Make("template ProxyData_WidgetPage\nbox page fill=8\n  list fill=16 gap=10 =Rows row=UI/Shops/Rows/section");
        var goods = ShopTable.Get()!.Rows.Where(row => row.Category == 1).ToList();
        var bundle = StoreProduct.Find(row => row.BillingShopItemID == 12)!;
        page.Get<ProxyData_WidgetPage>()!.Rows.Value =
        [
            Section(Layout.kGrid, [.. goods.Select(row => ShopGoodsScrollItemData.Of(row))]),
            Section(Layout.kHrizontal, [.. goods.Select(row => ShopGoodsScrollItemData.Of(row))]),
            Section(Layout.kPackage, [new ShopPackageGoodScrollItemData { Product = bundle }]),
            Section(Layout.kBanner, [new ShopBannerScrollItemData { Banner = bundle.Picture!.Texture, BillingPID = bundle.Row.PID, PlacementID = "summer" }]),
        ];
        game.ShotAtRest("grid");
        page.FindAll<JOVScrollView>()[0].ScrollPosition = 3 * 570;
        game.See("Bought 0/2");
        game.ShotAtRest("banner");

        Showcase.Make("template ProxyData_WidgetPage\nbox page at=right 230x380\n  list bare fill=22 =Rows row=UI/Shops/Rows/money")
            .Get<ProxyData_WidgetPage>()!.Rows.Value =
            [new MoneyShopGoodsScrollItemData { IsRewardedAd = true, Name = bundle.Name, GoodsImage = bundle.Picture }];
        game.ShotAtRest("advertisement");

        static ShopRowLayoutScrollItemData Section(Layout layout, List<JOVScrollItemData> cards) =>
            new() { DisplayLayoutType = layout, LayoutTitle = I18N.Get("CASHSHOP:WORD_OFFERS"), Cards = cards };
    }

    [Journey("Shops")]
    private static void OtherScreensBorrowPopups(Driver game)
    {
        game.EnterRich();
        var hat = ShopTable.Get()!.Rows.First(row => row.Category == 2);
        new PopupImplPreviewCharacterCostumePopup { CurrentPreviewItemData = ItemTable.GetTableRow(hat.ID)! }.Show();
        game.See(kCostume_PreviewPopup);
        game.ShotAtRest("costume");
        game.Click("ButtonClose");
        var points = new PopupImplPurchaseBubblePoint();
        points.ApplyData(GoodsItems.Of(ShopGoodsScrollItemData.Of(ShopTable.GetTableRow(11000001)!)));
        points.Show();
        game.See(kBubblePass_PurchaseBubblePointPopup);
        game.ShotAtRest("points");
        game.Click("CancelButton");
        DataManager.BubblePass.ServerData.PriceInfo.Value = new PbPremiumPriceInfo
        {
            price_type = (ShopPriceType)EMoneyType.kDiamond, premium_real_price = 300, premium_display_price = 300,
            premium_plus_real_price = 600, premium_plus_display_price = 800,
        };
        new PopupImplPurchasePremiumPass().Show();
        game.See(kBubblePass_PurchasePremiumPassPopup);
        game.ShotAtRest("pass");
        game.Click("ButtonClose");
        var isTaken = false;
        new PopupImplPicturePreview(StoreProduct.Find(row => row.BillingShopItemID == 12)!.Picture!.Texture, () => isTaken = true).Load();
        game.See(kProfile_PicUploadPopup);
        game.ShotAtRest("picture");
        game.Click("OKButton");
        game.Until(() => isTaken);
    }
}
