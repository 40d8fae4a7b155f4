/*
 * Checks rules behind the widgets: where a tooltip goes, which picture belongs to an id and when a
 * shop popup sends its purchase. The tooltip tests only calculate, while the others call Prepare
 * on the host first because they read tables, sprites and user data. Purchase is a small shop
 * popup with a fixed bill that stands in for a real shop.
 */
using System.Numerics;
using Kiv.Client.Models;
using Kiv.Client.Shops;
using Kiv.Client.Ui;
using Kiv.Client.Widgets;
using Kiv.Common;
using Kiv.Engine.Drawing;
using Kiv.Protocol;
using Kiv.Tables;
using Kiv.Tables.Characters;
using Kiv.Tables.Economy.Growth;
using Kiv.Tables.Economy.Rankings;
using Kiv.Tables.Items;
using Xunit;

namespace Kiv.Client.Tests.Widgets;

public sealed class WidgetRuleTests : IDisposable
{
    private readonly ClientHost _game = new();

    public void Dispose() => _game.Dispose();

    /// <summary>
    /// Y grows upwards and the expected point is the tooltip's centre. With a size of 300x100 and a
    /// gap of 30, a pointer at (640, 300) gives 300 + 30 + 50 = 380. At y = 700 that would leave
    /// the view of 720, so the left side is tried, 640 - 30 - 150 = 460, with y held at 720 - 50 =
    /// 670. At x = 100 the left side has no room either, so the right is taken.
    /// </summary>
    [Theory]
    [InlineData(640, 300, 1280, 640, 380)] // above the pointer
    [InlineData(20, 300, 1280, 150, 380)] // above the pointer, pushed inside
    [InlineData(640, 700, 1280, 460, 670)] // left of the pointer
    [InlineData(100, 700, 1280, 280, 670)] // right of the pointer
    [InlineData(200, 700, 400, 200, 670)] // over the pointer
    public void A_tooltip_takes_the_first_place_that_fits(float x, float y, float viewWidth, float expectedX, float expectedY) =>
        Assert.Equal(new Vector2(expectedX, expectedY), SharedTooltip.GetPlace(new Vector2(x, y), new Vector2(300, 100), new Vector2(viewWidth, 720)));

    /// <summary>
    /// Here the gap starts at the control's edge: a centre of 300 and a height of 100 give 350 + 30
    /// + 50 = 430. A control 600 high leaves no room above or below, so the tooltip goes beside it,
    /// towards the middle of the view: 400 + 50 + 30 + 150 = 630, or 900 - 230 = 670.
    /// </summary>
    [Theory]
    [InlineData(640, 300, 100, 640, 430)] // above the pointer
    [InlineData(40, 690, 50, 150, 585)] // below the pointer, pushed inside
    [InlineData(400, 360, 600, 630, 360)] // beside the pointer
    [InlineData(900, 360, 600, 670, 360)]
    public void A_tooltip_leaves_the_focused_control_in_view(float x, float y, float height, float expectedX, float expectedY) =>
        Assert.Equal(
            new Vector2(expectedX, expectedY),
            SharedTooltip.GetPlace(Rect.Around(new(x, y), new(100, height)), new Vector2(300, 100), new Vector2(1280, 720)));

    [Fact]
    public void Icons_follow_their_overrides_and_a_circle_of_them_is_reported()
    {
        _game.Prepare();
        // Item 1 reaches its icon over two steps, 2 and then 6011002, while 3 and 4 point at each
        // other. Item 5 has no override, and 9 is missing from the rows.
        ItemTable.Get()!.LoadDataFromText("""
            [{"ID": 1, "Type1": 12, "OverrideIconID": 2}, {"ID": 2, "OverrideIconID": 6011002}, {"ID": 6011002, "Type1": 6},
             {"ID": 3, "OverrideIconID": 4}, {"ID": 4, "OverrideIconID": 3}, {"ID": 5, "Type1": 7}]
            """);
        Assert.Same(UIResourceWrapper.LoadCoreSprite(6011002)!, UIResourceWrapper.LoadItemSprite(1));
        // A known item without a picture gets the mask, but an unknown one gets null.
        Assert.Same(UIResourceWrapper.IconMask!, UIResourceWrapper.LoadItemSprite(5));
        Assert.Null(UIResourceWrapper.LoadItemSprite(9));
        // The error has to be announced before the load that reports it.
        _game.ExpectError("leads round in a circle");
        Assert.Null(UIResourceWrapper.LoadItemSprite(3));
    }

    [Fact]
    public void Every_row_has_the_pictures_that_are_found_by_its_id()
    {
        _game.Prepare();
        Assert.All(Enum.GetValues<GameMode>(), mode => IsDrawn(UIResourceWrapper.LoadGameModeLockIcon(mode)));
        Assert.All(UserExpTable.Get()!.Rows, row => IsDrawn(UIResourceWrapper.LoadClassSprite(row.Level)));
        Assert.All(LadderTable.Get()!.Rows, row => IsDrawn(UIResourceWrapper.LoadLadderSprite(row.Id)));
        Assert.All(PetTable.Get()!.Rows, pet => Assert.All([1, 2, 3], part => IsDrawn(UIResourceWrapper.LoadPetEggSprite(pet.ID, part))));
        Assert.All(PetTable.Get()!.Rows.SelectMany(pet => pet.SkillList), skill => IsDrawn(UIResourceWrapper.LoadPetSkillSlotSprite(skill)));
        Assert.All(CharacterTable.Get()!.Rows, row => Assert.All(
            [UIResourceWrapper.LoadIngameSimpleCharacterIcon(row.ID), UIResourceWrapper.LoadItemSlotCharacterTag(row.Name)], IsDrawn));
        IsDrawn(UIResourceWrapper.LoadSkillSlotSprite(100));
        Assert.All([UIResourceWrapper.UnknownProfileTexture, UIResourceWrapper.NoSelfUploadedProfileTexture], Assert.NotNull);

        // A missing picture can come back as the mask instead of null, so both are ruled out.
        static void IsDrawn(Sprite? sprite) => Assert.True(sprite != null && sprite != UIResourceWrapper.IconMask);
    }

    [Fact]
    public void A_purchase_is_sent_only_when_the_bill_can_be_paid_and_counts_only_ticked_lines()
    {
        _game.Prepare();
        var (popup, sent) = (new Purchase(), 0);
        popup.OnClickBuy = () => sent++;
        popup.ApplyData(new GoodsItems());
        // One less than the bill of 300: nothing is sent, the popup stays open and a message
        // appears.
        DataManager.User.ServerData.Virir.Value = 299;
        popup.Show();
        popup.Buy();
        Assert.Equal((0, true, true), (sent, popup.IsOpen, SharedOkMessageBox.Instance.IsShowing));

        // Having exactly the price is enough, and a purchase that is sent closes the popup.
        DataManager.User.ServerData.Virir.Value = 300;
        popup.Buy();
        Assert.Equal((1, false), (sent, popup.IsOpen));
    }

    private sealed class Purchase : PopupImplBaseShop
    {
        protected override UISlotType UISlot => UISlotType.kUndefined;

        /// <summary>
        /// The second line is switched off and has the higher MinLevel. It stays in the bag during
        /// the purchase, which must go through all the same.
        /// </summary>
        protected override void Initialize() => ShoppingBagScrollList.AddRange(
            new() { ShopDescData = new() { ID = 1, MinLevel = 4 } }, new() { ShopDescData = new() { ID = 2, MinLevel = 9 }, ActiveGoods = false });

        protected override void Release() => ShoppingBagScrollList.Clear();

        /// <summary>
        /// The bill is fixed and not summed from the bag, so the test knows the exact limit.
        /// </summary>
        protected override void Refresh() => BillPaper.Moneys[(int)EMoneyType.kVirir] = 300;
    }
}
