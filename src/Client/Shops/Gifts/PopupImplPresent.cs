/*
 * Runs one gift or wish from the choice of a friend to the server's answer. Show stores the step
 * and goods, then the base class calls Initialize and Refresh, which builds the lines. ShowStep
 * redraws the card from _step, _friend and the lines, so it must run after a change to them. A
 * gift goes through OnSendPresent, AskForPassword and SendPresent, a wish through
 * OnRequestPresentConfirm, and both end in ShowResult. Replies can arrive after the card has
 * closed, so they carry the _life of the card that sent them.
 */
using Kiv.Client.Launch;
using Kiv.Client.Lobby;
using Kiv.Client.Social;
using Kiv.Client.Widgets;
using Kiv.Tables.Config;
using Kiv.Tables.Economy.Shops;

namespace Kiv.Client.Shops;

/// <summary>Sends goods to a friend, or asks a friend for them. Afterwards the same list shows the result for each product.</summary>
/// <param name="lastFriends">The friends whom the player chose last, for each step. <c>kPresentAll</c> has none.</param>
public sealed class PopupImplPresent(Dictionary<PopupImplPresent.EPresentPopupStep, string> lastFriends) : PopupImplBaseShop
{
    private static readonly PopupImplPassword.ErrorCodeI18nKeyParameter PasswordKeys = new("EC_2ND_PASSWORD_WRONG_PASSWORD", "EC_2ND_PASSWORD_EXCESS_CHANCE");

    private ProxyData_ShopPresentPopup? _view;
    /// <summary>
    /// One lifetime for each opening: Show creates it and Hide ends it. Replies compare it or test
    /// HasEnded to learn whether their card is still there.
    /// </summary>
    private Lifetime _life = new();
    private List<ShopTable.ShopData> _goods = [];
    private EPresentPopupStep _step;
    private FollowFriendInfo? _friend;
    private int _characterId;

    public enum EPresentPopupStep { kPresent, kPresentResult, kRequest, kRequestResult, kPresentAll }

    protected override UISlotType UISlot => UISlotType.kShop_PresentPopup;

    private static KivGameServerManager Server => KivGameServerManager.Instance;

    private static int ShortestMessage => ConfigGlobalTable.GetInt("Shop:PresentBodyMessageMinLength", 2);

    private static string AskForMessage => I18N.Format("GIFT:MSG_POPUP_ENTER_2CHAR", ShortestMessage);

    /// <summary>
    /// Needs an open view. The masked text is what gets sent, while IsReady measures the text as
    /// typed.
    /// </summary>
    private string Message => BannedWordManager.Instance.ReplaceBannedWordToAsterisk(_view!.UserInputMessage.Value);

    /// <summary>
    /// The day limit is divided by 1440, the minutes in a day, without a remainder: 4320 gives 3,
    /// and 2000 gives 1.
    /// </summary>
    public static string GiftErrorString(ErrorCode code) => code switch
    {
        ErrorCode.EC_SHOP_NOT_ENOUGH_VIRIR or ErrorCode.EC_SHOP_NOT_ENOUGH_CASH or ErrorCode.EC_SHOP_NOT_ENOUGH_DIAMOND =>
            I18N.Get("EC_PRESENT_NOT_ENOUGH_SUM"),
        _ when IsOwnedAlready(code) => I18N.Get("EC_GIFT_ALREADY_ACQUIRED"),
        ErrorCode.EC_GIFT_CONDITION_FAIL_LEVEL => I18N.Format("GIFT:MSG_LEVEL_CONDITION", ConfigGlobalTable.GetInt("Gift:LevelLimit")),
        ErrorCode.EC_GIFT_CONDITION_FAIL_TIME => I18N.Format("GIFT:MSG_TIME_CONDITION", ConfigGlobalTable.GetInt("Gift:DayLimit") / (24 * 60)),
        ErrorCode.EC_CHAR_NO_EXIST => I18N.Get("EC_GIFT_NO_CHARACTER"),
        ErrorCode.EC_SHOP_NOT_ENOUGH_LEVEL => I18N.Get("GIFT:MSG_FRIEND_LEVEL"),
        ErrorCode.EC_CONTENT_MAINTENANCE => I18N.Get("COMMON:MSG_INSPECT_CONTENTS"),
        ErrorCode.EC_NOT_FRIEND => I18N.Get("GIFT:MSG_ONLY_FRIENDS"),
        _ => code.ConvertToI18N(),
    };

    public void Show(EPresentPopupStep step, List<ShopTable.ShopData> goods, int characterId)
    {
        (_step, _goods, _characterId, _life) = (step, goods, characterId, new());
        // The chosen player may have stopped being a friend since.
        _friend = DataManager.Friend.GetFriendInfo(lastFriends.GetValueOrDefault(step)) is { } last && last.FollowStatus.IsEachOtherFriend() ? last : null;
        // Must come last, because it runs Initialize and Refresh, which read the fields set above.
        Show();
    }

    public override void Hide()
    {
        // Without this test, a second call would answer the wish, end the lifetime and close the
        // slot again.
        if (!IsOpen)
            return;
        DataManager.Mail.AnswerWish(null);
        _life.Dispose();
        base.Hide();
    }

    protected override void Initialize()
    {
        var view = _view ??= KivUIs.Instance.Open<ProxyData_ShopPresentPopup>(UISlot);
        var most = ConfigGlobalTable.GetInt("Shop:PresentBodyMessageMaxLength", 150);
        view.PresentButton.Value = OnSendPresent;
        view.RequestButton.Value = OnRequestPresentConfirm;
        view.SelectTargetUserButton.Value = OnOpenFriendList;
        // The two buttons do the same: closing the result also counts as a cancel and runs
        // OnClickCancel.
        view.CancelButton.Value = view.ConfirmButton.Value = Cancel;
        view.PreviewOnOffButton.Value = () => ShowPreview(!view.ShopPreviewGroupActive);
        view.MessageHint.Value = AskForMessage;
        // Enforces the maximum by writing the text back: at 150, a pasted text of 200 characters
        // keeps its first 150. IsReady therefore tests only the minimum.
        view.UserInputMessage.OnChangeNotify = (text, _) => view.UserInputMessage.Value = text.Length > most ? text[..most] : text;
    }

    protected override void Release()
    {
        _view.Unload();
        // From here on, code that uses the view would fail. That is why late callbacks first test
        // IsOpen or their card's lifetime.
        _view = null;
    }

    protected override void Refresh()
    {
        // Sets are split into their pieces, and a piece that two sets share gets only one line, so
        // it is sent once.
        var rows = _goods.SelectMany(ShopUtil.GetItemIds).Distinct().ToList();
        ShoppingBagScrollList.Clear();
        // Goods with a MinLevel of 100 or more stay in the list with their limit text, but are
        // never charged. With kPresent, a tick runs the shop's own action first and then ShowStep,
        // which updates the bill. In the other steps the lines have no tick and stay chosen.
        ShoppingBagScrollList.AddRange(rows.Select(row => new ShopPurchaseGoodsScrollItemData
        {
            IsGift = true, ShopDescData = row, PurchaseIndex = ShopUtil.DefaultPurchaseIndex(row, ShopUtil.EPurchaseType.kPermanent), IgnorePeriods = true,
            IsPurchasable = row.MinLevel < 100, LimitString = row.MinLevel < 100 ? "" : I18N.Format("SHOP:WORD_LIMIT_LEVEL_{0}", row.MinLevel),
            // A gift can consist of single pieces of a set, but a wish is always for the whole set.
            BuyCheckBtn = _step == EPresentPopupStep.kPresent ? ActionParameter.PurchasePopupCheckAction + (_ => ShowStep()) : null,
        }));
        ShowPreview(false);
        ShowStep();
    }

    /// <summary>
    /// The last case serves kPresentResult, the only step whose title depends on wasSent.
    /// </summary>
    private static string TitleOf(EPresentPopupStep step, bool wasSent) => I18N.Get(step switch
    {
        EPresentPopupStep.kPresent => "SHOP:WORD_PRESENT_ITEM",
        EPresentPopupStep.kRequest => "SHOP:WORD_REQUEST_PRESENT",
        EPresentPopupStep.kPresentAll => "COMMON:WORD_SEND_GIFT",
        EPresentPopupStep.kRequestResult => "GIFT:MSG_SEND_GIFT_COMPLETE",
        _ => wasSent ? "GIFT:WORD_COMPLETE_PRESENT_GIFT" : "GIFT:WORD_NOTHING_SENT",
    });

    /// <summary>
    /// The id of the mail with the friend's wish, if the gift goes to that friend and contains everything that they wished for. Otherwise
    /// 0.
    /// </summary>
    private static long FindGrantedWish(CSSendGift gift)
    {
        var wish = DataManager.Mail.CustomData;
        // The wish may name a set, so it is split into pieces like the lines of the gift. If a set
        // of three was wished for and only two pieces are sent, the result is 0.
        var wished = ShopUtil.GetItemIds(ShopTable.GetTableRow(wish.PesteredShopID));
        return gift.target_open_id == wish.PestererLoginID && wished.TrueForAll(piece => gift.id.Contains(piece.ID)) ? wish.PesterMailID : 0;
    }

    /// <summary>
    /// Besides choosing the error text, this decides whether a refused piece still counts as
    /// granted for a wish.
    /// </summary>
    private static bool IsOwnedAlready(ErrorCode refusal) => refusal is ErrorCode.EC_SHOP_ALREADY_HAS_PARTS or ErrorCode.EC_GIFT_CANNOT_SEND_DUPLICATE;

    private void ShowPreview(bool isShown)
    {
        _view!.ShopPreviewGroupActive.Value = isShown;
        _view.RightPanelActive.Value = !isShown;
        _view.PreviewOnOffString.Value = I18N.Get(isShown ? "GIFT:WORD_BACK_TO_CARD" : "SHOP:WORD_TRY_ON");
        if (!isShown)
            return;
        var preview = _view.Preview.GetProxyData<ProxyData_ShopPreview>()!;
        // Takes ticked lines even if they can't be bought, so the player can still try on goods
        // that are barred by their level.
        var rows = ShoppingBagScrollList.FindAll(line => line.ActiveGoods);
        preview.AlwaysShowsProfile = false;
        preview.Show(_characterId, rows.Select(line => line.ShopDescData.ItemID));
        preview.ShowCostumePoint(rows.Sum(line => ShopUtil.GetCostumePoint(line.ShopDescData, isGift: true)));
    }

    /// <summary>
    /// Derives the card from the step. kPresentAll shows both buttons, kPresent and kRequest one
    /// each, and the two result steps none, which turns on ConfirmActive instead.
    /// </summary>
    private void ShowStep()
    {
        var view = _view!;
        // ShowResult makes refused lines unpurchasable, so in a result a line that is still
        // charged is one that was sent.
        view.TitleString.Value = TitleOf(_step, ShoppingBagScrollList.Exists(line => line.IsCharged));
        view.PresentActive.Value = _step is EPresentPopupStep.kPresent or EPresentPopupStep.kPresentAll;
        view.RequestActive.Value = _step is EPresentPopupStep.kRequest or EPresentPopupStep.kPresentAll;
        view.RequestButton.IsDefault.Value = !view.PresentActive;
        view.EditingActive.Value = view.PresentActive || view.RequestActive;
        view.ConfirmActive.Value = !view.EditingActive;
        view.FillTargetUserActive.Value = _friend != null;
        view.EmptyTargetUserActive.Value = _friend == null;
        if (_friend is { } friend)
        {
            var picture = friend.Picture();
            view.TargetUser.Show(new PlayerCardInfo(friend.NickName, (int)friend.Level, picture) { Tier = friend.GetHigherTier(), Gender = friend.Gender });
        }

        // The pattern matches only a list of exactly one line. With two lines it is false, even if
        // just one of them is charged.
        view.ParcelActive.Value = ShoppingBagScrollList is [{ IsCharged: true }];
        // Uses the flags set above and must run before the list is handed to the view. Nothing is
        // owed for a wish or in a result.
        ShoppingBagScrollList.ForEach(line =>
            (line.ReceiverOpenID, line.ActiveContentsBlock, line.IsOwed) = (_friend?.OpenID ?? "", view.ConfirmActive, view.PresentActive));
        view.PresentItemDataList.SetValueExtension([.. ShoppingBagScrollList], new StRefreshConfig(true));
        // The bill must be filled before the next two lines read it.
        BillPaper.Set(ShoppingBagScrollList);
        view.Bill.Show(BillPaper, isEmpty: !BillPaper.IsPurchasable, isOwed: view.PresentActive);
        view.PresentButton.Enable = view.RequestButton.Enable = BillPaper.IsPurchasable;
        // Redraws an open preview, so that it follows the ticks, and returns to the card when a
        // result is shown.
        ShowPreview(view.ShopPreviewGroupActive && view.EditingActive);
    }

    private void OnOpenFriendList() => _life.Own(new PopupImplSelectFriendPopupUI()).Show(friend =>
    {
        _friend = friend;
        // The dictionary belongs to the caller, and Show reads it at the next opening. For
        // kPresentAll nothing is stored, so that step starts without a friend.
        if (_step != EPresentPopupStep.kPresentAll)
            lastFriends[_step] = friend.OpenID;
        ShowStep();
    });

    /// <summary>Whether a friend is chosen and the message is long enough. If not, shows what is missing.</summary>
    private bool IsReady(string withoutFriend)
    {
        var isShort = _view!.UserInputMessage.Value.Length < ShortestMessage;
        if (_friend == null || isShort)
        {
            // Leaves the preview, so that the player sees the panel again. If both things are
            // missing, only the friend is mentioned.
            ShowPreview(false);
            Tell.Words(_friend == null ? I18N.Get(withoutFriend) : AskForMessage);
        }

        return _friend != null && !isShort;
    }

    private void OnRequestPresentConfirm()
    {
        if (!IsReady("EC_GIFT_NO_GIVER"))
            return;

        // Uses the goods as passed to Show, not the lines, because those are already split into
        // pieces. Only the first goods are asked for.
        var row = _goods[0];
        // Built before the question is shown, so the player confirms exactly the friend and
        // message of this moment.
        var request = new CSShopPester
        {
            target_open_id = _friend!.OpenID, shop_id = row.ID, subtype = ShopUtil.DefaultPurchaseIndex(row, ShopUtil.EPurchaseType.kPermanent), body = Message,
        };
        _life.Confirm("", I18N.Format("GIFT:MSG_POPUP_CONFIRM_REQUEST_PRESENT", TypedText.Plain(_friend.NickName)), () =>
        {
            // Kept now, because _life may belong to another card when the reply comes.
            var card = _life;
            Server.SendCSSCPester(request, reply =>
            {
                if (reply.result == ErrorCode.EC_NOT_FRIEND)
                    Tell.Words(GiftErrorString(reply.result));
                else if (reply.result != ErrorCode.EC_OK)
                    Tell.Line(reply.result);
                else
                    ShowResult(card, EPresentPopupStep.kRequestResult, []);
            });
        });
    }

    /// <summary>
    /// Also runs as a callback of the password popup and its message box, so every check is
    /// repeated. IsOpen must be tested before IsReady, which needs the view.
    /// </summary>
    private void OnSendPresent()
    {
        if (DataManager.Preferences.IsSecondaryPassLock())
            Tell.Box(PasswordKeys.PasswordLock);
        else if (DataManager.User.ServerData.Level < ConfigGlobalTable.GetInt("Gift:LevelLimit"))
            Tell.Words(GiftErrorString(ErrorCode.EC_GIFT_CONDITION_FAIL_LEVEL));
        else if (IsOpen && IsReady("EC_GIFT_NO_RECIPIENT"))
            _life.Confirm("SHOP:WORD_PRESENT_ITEM", I18N.Format("GIFT:MSG_POPUP_CONFIRM_PRESENT", TypedText.Plain(_friend!.NickName)), AskForPassword,
                new()
                {
                    Prices = [.. BillPaper.Totals.Select(sum => new SharedOkCancelMessagebox.PriceInfo(sum.Money, sum.Total))],
                });
    }

    /// <summary>
    /// A player without a secondary password sets one first and then confirms it in the same popup.
    /// The last callback in both modes leads back to OnSendPresent, so the gift has to be confirmed
    /// again.
    /// </summary>
    private void AskForPassword()
    {
        var popup = _life.Own(new PopupImplPassword());
        if (DataManager.Preferences.ServerData.NeedSecondaryPass)
            popup.Open(PopupImplPassword.EMode.kSetting, PasswordKeys, (_, _) => Confirm(),
                () => SharedOkMessageBox.Instance.Add(I18N.Get("EC_2ND_PASSWORD_REQUIRED_PRESENT"), OnSendPresent));
        else
            Confirm();

        void Confirm() => popup.Open(PopupImplPassword.EMode.kConfirm, PasswordKeys, OnPassword, OnSendPresent);

        void OnPassword(ErrorCode result, string password)
        {
            // Any failed result closes the whole card. The test of IsOpen protects SendPresent,
            // which reads the message from the view.
            if (result != ErrorCode.EC_OK)
                Hide();
            else if (IsOpen)
                SendPresent(password);
        }
    }

    private void SendPresent(string password)
    {
        var request = new CSSendGift { target_open_id = _friend!.OpenID, body = Message, secondary_pass = password };
        // The two lists are parallel: the first id belongs to the first subtype, and so on. Both
        // need the same filter and order.
        request.id.AddRange(ShoppingBagScrollList.Where(line => line.IsCharged).Select(line => line.ShopDescData.ID));
        request.subtype.AddRange(ShoppingBagScrollList.Where(line => line.IsCharged).Select(line => line.PurchaseIndex));
        // The player may open another card before the server replies.
        var (card, wish, onSent) = (_life, FindGrantedWish(request), OnClickBuy);
        // Unlike Buy in the base class, this keeps the card open until the reply. A lack of money
        // is reported here, as an error code.
        Server.SendCSSCSendGift(request, reply =>
        {
            if (reply.result != ErrorCode.EC_OK)
            {
                // The card still shows the old price.
                if (reply.result == ErrorCode.EC_FILE_UPDATED && card == _life)
                    Hide();
                Tell.Words(GiftErrorString(reply.result), reply.result == ErrorCode.EC_CONTENT_MAINTENANCE ? 1.5f : 1);
                return;
            }

            // Runs only after success, with the callback that was set when the gift was sent.
            onSent.SafeInvoke();
            // Refused pieces that the friend already owns don't keep the wish open. With two
            // pieces sent and one owned, it is closed; with one refused for the friend's level, it
            // stays.
            if (wish != 0 && reply.gift_items.Count > 0 && reply.failed_gift.TrueForAll(failed => IsOwnedAlready(failed.reason)))
                GameStageLobby.Instance.GetStageImpl<StageImplMail>()!.CloseRequest(wish);
            ShowResult(card, EPresentPopupStep.kPresentResult, reply.failed_gift, wasSent: reply.gift_items.Count > 0);
        });
    }

    /// <summary>Shows the result on the popup. If the player has closed it, shows a short message instead.</summary>
    private void ShowResult(Lifetime card, EPresentPopupStep step, List<SCSendGift.FailedGift> failures, bool wasSent = true)
    {
        if (card.HasEnded)
        {
            // Lists only the refused goods, one on each line. Without failures the text is empty
            // and the title alone tells the result.
            var reasons = failures.Select(failed =>
                ShopTable.GetTableRow(failed.shop_id) is { } row ? $"{ShopUtil.GetShopItemString(row, row.Name)}: {GiftErrorString(failed.reason)}" : "");
            Shared1LineMessagePopup.Instance.AddTask(TitleOf(step, wasSent), string.Join('\n', reasons), 1.5f, isModal: false);
            return;
        }

        _step = step;
        // A refused line is no longer charged, which ShowStep relies on. If one of three lines
        // fails, the title still reports a sent gift; if all fail, it says that nothing was sent.
        foreach (var line in ShoppingBagScrollList)
            if (failures.Find(failed => failed.shop_id == line.ShopDescData.ID) is { } failure)
                (line.IsPurchasable, line.PurchaseLimitedString) = (false, GiftErrorString(failure.reason));
        ShowStep();
    }
}

/// <summary>
/// Holds what the popup writes to its window. ShopPreviewGroupActive and RightPanelActive are
/// opposites, as are FillTargetUserActive and EmptyTargetUserActive, and each pair must be changed
/// together.
/// </summary>
public sealed class ProxyData_ShopPresentPopup : ProxyData
{
    public readonly StringField TitleString = new(), PreviewOnOffString = new(), MessageHint = new();
    public readonly BoolField RightPanelActive = new(), ShopPreviewGroupActive = new(), FillTargetUserActive = new(), EmptyTargetUserActive = new(),
        PresentActive = new(), RequestActive = new(), EditingActive = new(), ConfirmActive = new(), ParcelActive = new();
    public readonly ItemDataListField PresentItemDataList = new();
    public readonly InputField UserInputMessage = new();
    public readonly ButtonField SelectTargetUserButton = new(), PreviewOnOffButton = new(), PresentButton = new(), RequestButton = new(),
        CancelButton = new(), ConfirmButton = new();
    public readonly GameControlHolderField Preview = new();

    public PlayerCard TargetUser { get; set; } = null!;
    public BillView Bill { get; set; } = null!;
}
