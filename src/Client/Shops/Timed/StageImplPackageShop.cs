/*
 * Sells packages whose rewards are claimed step by step, and keeps the lobby's button for them up
 * to date. Entering the stage or opening the shop sends two requests, one for the package data and
 * one to show the packages, and the reply to the second triggers the redraw. RefreshUI rebuilds
 * the view from the shared model, so the reply handlers hand it no data. Buying and claiming lead
 * back to it too. The chosen tab, the pending purchase question and the picture downloader are
 * kept in fields between redraws.
 */
using Kiv.Client.Lobby;
using Kiv.Client.WebImages;
using Kiv.Client.Widgets;
using Kiv.Engine.Drawing;
using Kiv.Tables;

namespace Kiv.Client.Shops;

/// <summary>
/// The package shop. It sells boxes that give their rewards step by step. This class also updates the lobby's button for them.
/// </summary>
[LobbyScreen(ELobbyScreen.kPackageShop)]
public sealed class StageImplPackageShop() : LobbyPopup<ProxyData_PackageShop>(UISlotType.kPackageShop), ILobbyPart
{
    private const int PictureSize = 180;

    /// <summary>
    /// Opened by the info button. It is unloaded by its own confirm button and also when the shop
    /// closes.
    /// </summary>
    private readonly PopupImpl<AllowBackBtn> _rules = new(UISlotType.kPackageShop_RulePopup);
    /// <summary>
    /// Created by LoadPicture for the first web picture, so a shop with only local pictures never
    /// needs one.
    /// </summary>
    private WebImageDownloader? _pictures;
    /// <summary>
    /// A position in the filtered Boxes list, not a package id. The list can shrink between
    /// redraws, so RefreshUI limits the value before using it.
    /// </summary>
    private int _selectedBoxIndex;
    private uint? _question;
    /// <summary>
    /// True from RequestBoxes until its reply arrives.
    /// </summary>
    private bool _isAsking;

    private static PackageShopData.Manager Model => DataManager.PackageShop;

    /// <summary>
    /// Builds a new list on each access, using the player's current level, so RefreshUI keeps one
    /// copy for the whole redraw. A level 10 player gets a box with min_level 10, but not one with
    /// 11.
    /// </summary>
    private static List<PbPackageInfo> Boxes =>
        Model.ServerData.PackageBoxData.Value.running_package_info.FindAll(box => box.min_level <= DataManager.User.ServerData.Level);

    public override void EnterStage() => RequestBoxes();

    public void Refresh()
    {
        // The lobby's UI must exist before this is called.
        var lobby = Lobby.LobbyUI!;
        lobby.ActivePackageShopButton.Value = !Model.IsClosePackageShop();
        lobby.PackageShopOpen.Value = () => Lobby.Screens.Open(ELobbyScreen.kPackageShop);
    }

    /// <summary>
    /// A null or zero timestamp means that no update is awaited. With a timestamp of 1000, nothing
    /// is sent at 1002, and the request goes out at 1003. The condition stays true until the model
    /// gets a later timestamp, so _isAsking keeps the requests from overlapping.
    /// </summary>
    public void EachSecond()
    {
        // Wait two seconds longer, so that the time has also passed by the server's clock.
        if (Model.CustomData.NextUpdateRemainTimestamp.Value is > 0 and var next && ServerTime.UtcNow.ToTimestamp() > next + 2)
            RequestBoxes();
    }

    protected override void OnOpened(ProxyData_PackageShop view)
    {
        view.CloseButton.Value = () => Close();
        view.InfoButton.Value = () => _rules.Open<ProxyData_PackageShopRulePopup>().ConfirmButton.Value = _rules.Unload;
        _selectedBoxIndex = 0;
        var show = HideUntilReady();
        // The host may have changed the prices since the last request.
        Server.SendCSSCPackageBoxData(new CSPackageBoxData());
        Server.SendCSSCShowPackageBox(new CSShowPackageBox(), reply =>
        {
            // Fills the view before show() reveals it. After an error, the player gets the message
            // and the popup closes without having been shown.
            Conclude(reply.result);
            if (reply.result != ErrorCode.EC_OK)
                Close();
            else
                show();
        });
    }

    protected override void OnClosing()
    {
        Lobby.MarkAsUpdateLobbyUI();
        // The question sits in a shared message box, not in this view, and its OK button would
        // still buy the box after the shop has gone.
        CloseMessageBox();
        _rules.Unload();
        DisposableHelper.Emptify(ref _pictures);
    }

    private void RequestBoxes()
    {
        if (_isAsking || !Server.IsLoggedIn)
            return;
        _isAsking = true;
        Server.SendCSSCPackageBoxData(new CSPackageBoxData());
        // The result isn't checked: lobby and view are redrawn from what the model holds. The flag
        // is cleared after a failure too, so that a later call can ask again.
        Server.SendCSSCShowPackageBox(new CSShowPackageBox(), _ =>
        {
            _isAsking = false;
            Lobby.MarkAsUpdateLobbyUI();
            RefreshUI();
        });
    }

    /// <summary>
    /// The id isn't cleared when the player answers, so CloseTask can also get the id of a question
    /// that is already answered.
    /// </summary>
    private void CloseMessageBox()
    {
        if (_question is { } id)
            SharedOkCancelMessagebox.Instance.CloseTask(id);
        _question = null;
    }

    private void RefreshUI()
    {
        // The question names a box and a price that this redraw may replace.
        CloseMessageBox();
        var boxes = Boxes;
        if (View == null || boxes.Count == 0)
        {
            Close();
            return;
        }

        // If index 2 was chosen and only two boxes remain, Min(2, 1) picks the new last one. The
        // list can't be empty here.
        var shown = boxes[Math.Min(_selectedBoxIndex, boxes.Count - 1)];
        // Comes before the tabs are built, because they ask IsShowNewTag for their red dots.
        Model.RemoveNewTag(shown);
        // Each tab's action joins two delegates that run in order: the index is stored first, so
        // RefreshUI already sees the new choice.
        View.PackageBoxList.Value =
        [
            .. boxes.Select((box, index) => new ShopCostumeTabScrollItemData
            {
                TabName = box.package_name, IsSelect = box == shown, HasRedDot = Model.IsShowNewTag(box),
                TabAction = (() => _selectedBoxIndex = index) + (Action)RefreshUI,
            }),
        ];
        RefreshPackageBoxUI(View, shown);
    }

    /// <param name="address">A web address or the path of a resource.</param>
    private Sprite? LoadPicture(string? address) => address?.Contains("://") != true ? JOVResources.Load<Sprite>(address)
        : new Sprite((_pictures ??= WebImageDownloader.Create("Packages")!).GetTexture(address, PictureSize, PictureSize));

    private void RefreshPackageBoxUI(ProxyData_PackageShop view, PbPackageInfo box)
    {
        // The player's own copy of the box, or null if they haven't bought it. When present, it
        // replaces the shop's copy in the quest rows.
        var bought = Model.ServerData.MyPackageBox.Value.buying_package_info.Find(own => own.package_id == box.package_id);
        var money = box.price_type == ShopPriceType.SPT_VIRIR ? EMoneyType.kVirir : EMoneyType.kCash;
        view.EventPeriod.Value = DateTimeUtility.PeriodWithTimeToString(
            DateTimeExtension.FromUtcTimestamp(box.start_ts), DateTimeExtension.FromUtcTimestamp(box.end_ts));
        view.BoxName.Value = box.package_name;
        // An address with "://" is downloaded. Anything else, null included, is passed on as the
        // path of a resource.
        view.BoxIcon.Value = LoadPicture(box.package_image);
        view.ActivePurchased.Value = bought != null;
        view.ActiveForSale.Value = bought == null;
        view.Price.Show(money, box.price);
        // Read after Show, so that it judges the price just set.
        view.PurchaseButton.Enable = view.Price.IsAffordable;
        view.PurchaseButton.Value = () => _question = SharedOkCancelMessagebox.Instance.Add(
            I18N.Get("SHOP:WORD_PURCHASE_CONFIRM"), I18N.Format("SHOP:MSG_PURCHASE_CONFIRM", box.package_name),
            () => Server.SendCSSCBuyPackageBox(new CSBuyPackageBox { package_id = box.package_id }, reply =>
            {
                // Runs after a refusal too, so that the view matches the model before the player
                // is told the result.
                RefreshUI();
                if (reply.result == ErrorCode.EC_OK)
                {
                    ShopUtil.TellResult(reply.result);
                    return;
                }
                SoundClipController.Instance.PlayFXClip(PopupImplBaseShop.CONST_FAILED_SOUNDFX);
                Tell.Line(reply.result);
            }), null, new() { Prices = [new(money, box.price)] });
        // One row for each reward. The step counts from 0 and goes to the server unchanged as
        // reward_index.
        view.QuestList.Value =
        [
            .. box.reward_info.Select((_, step) => new PackageShopQuestScrollItemData
            {
                Box = bought ?? box, Step = step, IsPurchased = bought != null, OnRewardButton = () => Claim(box, step),
            }),
        ];
    }

    private void Claim(PbPackageInfo box, int step) => Server.SendCSSCGetPackageReward(new() { package_id = box.package_id, reward_index = step }, reply =>
    {
        Conclude(reply.result);
        if (reply.result != ErrorCode.EC_OK)
            return;
        // The popup's own sound is turned off, because the clip below is played with it.
        new PopupImplCommonReward(reply.rewards, canPlaySound: false).Show();
        SoundClipController.Instance.PlayFXClip("quest_daily_reward");
    });

    private void Conclude(ErrorCode result)
    {
        if (result == ErrorCode.EC_OK)
            RefreshUI();
        else
            Tell.Line(result);
    }
}

public sealed class ProxyData_PackageShop : ProxyData
{
    public readonly ButtonField InfoButton = new(), CloseButton = new(), PurchaseButton = new();
    public readonly ItemDataListField PackageBoxList = new(), QuestList = new();
    public readonly StringField EventPeriod = new(), BoxName = new();
    public readonly SpriteField BoxIcon = new();
    public readonly BoolField ActivePurchased = new(), ActiveForSale = new();

    public PriceTag Price { get; set; } = null!;
}

public sealed class ProxyData_PackageShopRulePopup : ProxyData
{
    public readonly ButtonField ConfirmButton = new();
}
