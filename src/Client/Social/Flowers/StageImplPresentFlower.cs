/*
 * Runs the popup for sending flowers to one recipient, from the choice of a number to the server's
 * reply. Open waits for the free flower to be brought up to date, then shows the view, binds its
 * buttons and requests the recipient's profile. The buttons lead to SendFlower, which either sends
 * or, if the player owns too few, goes through OpenFlowerNotEnough and OnBought and back to
 * SendFlower. _view is null while the popup is closed, and the methods that late callbacks reach
 * check it before they touch the view.
 */
using Kiv.Client.Lobby;
using Kiv.Client.MonsterMode;
using Kiv.Client.Widgets;
using Kiv.Tables;
using Kiv.Tables.Economy.Clubs;

namespace Kiv.Client.Social;

/// <summary>
/// Sends flowers to a player: a free one, a bunch, or any number. If the player has too few, they can buy the missing ones.
/// </summary>
[LobbyScreen(ELobbyScreen.kPresentFlower), ScreenOf(StageEnum.kPlaza), ScreenOf(StageEnum.kGameScoreResult), ScreenOf(StageEnum.kMMLobby)]
[ScreenOf(StageEnum.kMatchingRoom), ScreenOf(StageEnum.kScoringMatchingRoom), ScreenOf(StageEnum.kCustomMatchingRoom)]
[ScreenOf(StageEnum.kSurvivalMatchingRoom)]
public sealed class StageImplPresentFlower() : StagePopup(UISlotType.kPresentFlowerPopup)
{
    /// <summary>
    /// FlowerID finds both the player's stock in SocialItems and the price in PartnerItemTable.
    /// MostAtOnce limits the number set by typing or by the counters.
    /// </summary>
    private const int FlowerID = 10010001, MostAtOnce = 9999;

    /// <summary>
    /// Both arrays are paired with the view's arrays by position, so their order must match
    /// EFixedFlowerCount and EFlowerCounterType.
    /// </summary>
    private static readonly int[] Bunches = [1, 10, 100, 1000], Steps = [-1, -10, 1, 10];

    private ProxyData_PresentFlowerPopup? _view;
    private string _loginID = "", _nickname = "";
    private int _flowerCountToSend;
    /// <summary>
    /// Kept so that OnClosing can also close the question about buying more.
    /// </summary>
    private uint _buyMoreTaskID;
    private double _nextSecond;

    private static KivGameServerManager Server => KivGameServerManager.Instance;
    /// <summary>
    /// Free flowers aren't included; they have their own count in FreeFlowerCount. A player without
    /// an entry for the item owns 0.
    /// </summary>
    private static int Owned => DataManager.Inventory.CustomData.SocialItems.Value.GetValueOrDefault(FlowerID)?.item_count ?? 0;

    public override void Open(StageContext? context)
    {
        if (context is not LobbyRequest { Args: PlayerCommandArgs player })
            return;
        var open = UISceneManager.IfStillHere<PlayerCommandArgs>(recipient =>
        {
            // Ends the popup for an earlier recipient before the fields below take the new one.
            Close();
            base.Open(context);
            (_loginID, _nickname) = (recipient.LoginID, recipient.Nickname);
            _view = ShowView<ProxyData_PresentFlowerPopup>();
            InitializeUI(_view);
            Server.SendRequestSocialProfile(_loginID, ShowRecipient);
        });
        Server.EnsureFreeFlowerUpToDate(() => open(player));
    }

    public override void UpdateImpl()
    {
        if (_view == null || Uptime.ElapsedSeconds < _nextSecond)
            return;
        // The time is set before the call, so the next one is a second away however long the
        // callback takes. Apart from the counts, the callback renews the time left until the free
        // flower is recharged.
        _nextSecond = Uptime.ElapsedSeconds + 1;
        Server.EnsureFreeFlowerUpToDate(RefreshCounts);
    }

    protected override void OnClosing()
    {
        SharedOkCancelMessagebox.Instance.CloseTask(_buyMoreTaskID);
        // From here on, late replies from the server leave the view alone.
        _view = null;
    }

    private void InitializeUI(ProxyData_PresentFlowerPopup view)
    {
        view.CloseButton.Value = () => Close();
        view.SendFlowerForFree.Value = () => SendFlower(1, isFree: true);
        view.SendFlowerCountedByConter.Value = () => SendFlower(_flowerCountToSend);
        view.OpenToolTipAboutFlower.OnPointerHold = () => view.EnableToolTipAboutFlower.Value = true;
        view.OpenToolTipAboutFlower.OnPointerRelease = () => view.EnableToolTipAboutFlower.Value = false;
        view.FlowerCountTap.Bind(0, ShowTab);
        // The first bunch is enabled here only for a moment: RefreshCounts, called at the end,
        // decides whether its button works.
        foreach (var (count, bunch) in Bunches.Zip(view.FixedFlowerCountSets))
        {
            bunch.FlowerCount.Value = $"{count}";
            bunch.Message.Value = I18N.Format("GIFT:MSG_FLOWER_EFFECT", count);
            (bunch.SendButton.Value, bunch.EnableSendButton.Value) = (() => SendFlower(count), true);
        }
        foreach (var (step, counter) in Steps.Zip(view.FlowerCounters))
        {
            // The format gives positive steps a plus sign: 10 becomes "+10" and -1 becomes "-1".
            counter.CountText.Value = $"{step:+0;-0}";
            counter.OnClick.Value = () => ControlFlowerCountToSend(_flowerCountToSend + step);
        }
        // Text that isn't a number counts as 0, which is then raised to 1. While the player types,
        // the text field isn't rewritten, so they can empty it and enter another number.
        view.FlowerCounterInputField.OnChangeNotify = (text, hasEnded) =>
            ControlFlowerCountToSend(int.TryParse(text, out var count) ? count : 0, isTyping: !hasEnded);
        ShowTab(0);
        // The 0 is raised to 1, so the counter starts with one flower.
        ControlFlowerCountToSend(0);
        RefreshCounts();

        void ShowTab(int tab) => (view.EnableFixedFlowerCountsRoot.Value, view.EnableSetFlowerCountRoot.Value) = (tab == 0, tab == 1);
    }

    private void ShowRecipient(PbUserProfile profile)
    {
        // The reply may belong to an earlier recipient, or come after the popup has closed.
        if (_view == null || profile.openid != _loginID)
            return;
        // The profile's nickname also replaces the one passed to Open, so later messages use it.
        _view.Recipient.Value = I18N.Format("GIFT:WORD_RECIPIENT", _nickname = profile.nickname);
        _view.ActivePartnerLayoutGroup.Value = profile.partner_profile is { } partner && DataManager.User.IsMe(partner.open_id);
    }

    /// <param name="isTyping">Whether the player is still typing the number. The effect follows, but the text stays as it is.</param>
    private void ControlFlowerCountToSend(int count, bool isTyping = false)
    {
        // At 1, the step -10 gives -9 and so stays at 1; a typed 12000 becomes 9999.
        _flowerCountToSend = Math.Clamp(count, 1, MostAtOnce);
        if (!isTyping)
            _view?.FlowerCounterInputField.Value = $"{_flowerCountToSend}";
        _view?.FlowerEffectMessage.Value = I18N.Format("GIFT:MSG_FLOWER_EFFECT", _flowerCountToSend);
    }

    private void RefreshCounts()
    {
        if (_view == null)
            return;
        var free = DataManager.Inventory.ServerData.FreeFlowerCount.Value;
        _view.FlowerCount.Value = $"{Owned}";
        _view.FlowerForFreeCountText.Value = I18N.Format("COMMON:WORD_FREE_REMAINING", free);
        _view.EnableSendFlowerForFree.Value = free > 0;
        // A single flower can be paid for only when no free one is left. With 1 free, the free
        // button works and this one doesn't; with 0, it is the other way round.
        _view.FixedFlowerCountSets[0].EnableSendButton.Value = free < 1;
        _view.DailyFlowerForFreeText.Value = I18N.Format("GIFT:MSG_FREE_FLOWER_RECHARGE_TIME", DateTimeUtility.DailyResetLeftTime());
        _view.ActiveBlockedMark.Value = !DataManager.Maintenance.IsAvailableContent(MaintenanceContent.MC_FLOWER);
    }

    private void SendFlower(int count, bool isFree = false)
    {
        // Free flowers skip this check, because they don't come out of the stock that Owned
        // counts.
        if (!isFree && Owned < count)
        {
            OpenFlowerNotEnough(count);
            return;
        }
        // Taken before the request, because the popup may be open for someone else when the reply
        // arrives.
        var nickname = TypedText.Plain(_nickname);
        Server.SendRequestSendFlower(_loginID, new CSSendFlower { target_open_id = _loginID, flower_count = count, is_free = isFree }, reply =>
        {
            if (reply.result != ErrorCode.EC_OK)
            {
                Tell.Line(reply.result, isModal: false);
                return;
            }
            List<string> lines = [I18N.Format("GIFT:MSG_FLOWER_SENT_SUCCESSFULLY", nickname, count)];
            if (reply.target_charisma_delta > 0)
                lines.Add(I18N.Format("COMMON:WORD_FLOWERGIFT_CHARM_POINTS", reply.target_charisma_delta));
            if (reply.partner_exp_delta > 0)
                lines.Add(I18N.Format("COMMON:WORD_FLOWERGIFT_PARTNER_EXP", reply.partner_exp_delta));
            SharedTitledOkMessageBox.Instance.Add("", string.Join('\n', lines));
            SoundClipController.Instance.PlayFXClip("shop_purchase");
            // Does nothing if the popup has closed meanwhile; the message and the sound still
            // come.
            RefreshCounts();
        });
    }

    private void OpenFlowerNotEnough(int countToSend)
    {
        // Only the shortfall is bought. To send 100 with 30 owned, 70 are missing, and at a price
        // of 5 the total is 350.
        var missing = countToSend - Owned;
        var total = missing * (PartnerItemTable.GetTableRow(FlowerID)?.Price ?? 0);
        _buyMoreTaskID = SharedOkCancelMessagebox.Instance.Add("", I18N.Format("GIFT:MSG_FLOWER_BUY_MORE", missing, total),
            () => Server.SendRequestBuyFlower(new CSBuyFlower { flower_count = missing }, reply => OnBought(reply.result, countToSend)),
            optionalParam: new() { Prices = [new(EMoneyType.kDiamond, total)] });
    }

    private void OnBought(ErrorCode result, int countToSend)
    {
        switch (result)
        {
            case ErrorCode.EC_OK:
                // Sends the full number that the player first chose, not only the flowers just
                // bought. SendFlower compares it with the stock again.
                SendFlower(countToSend);
                break;
            case ErrorCode.EC_SHOP_NOT_ENOUGH_VIRIR or ErrorCode.EC_SHOP_NOT_ENOUGH_CASH:
                Tell.Box("SHOP:MSG_PURCHASE_FAIL_MONEY");
                break;
            case ErrorCode.EC_SHOP_NOT_ENOUGH_DIAMOND:
                // The way to the shop depends on the stage under the popup. Stages other than
                // these two lobbies pass null instead of an action.
                Tell.LackOfGems(Stage switch
                {
                    GameStageLobby lobby => () => lobby.Shops.OpenMoneyShop(),
                    GameStageMMLobby lobby => () => lobby.OpenShop(EMMShopCategory.kDiamond),
                    _ => null,
                });
                break;
            default:
                Tell.Line(result, isModal: false);
                break;
        }
    }
}

public sealed class ProxyData_PresentFlowerPopup : ProxyData
{
    public readonly ButtonField CloseButton = new(), SendFlowerForFree = new(), SendFlowerCountedByConter = new(), OpenToolTipAboutFlower = new();
    public readonly StringField Recipient = new(), FlowerCount = new(), FlowerForFreeCountText = new(), FlowerEffectMessage = new(),
        DailyFlowerForFreeText = new();
    public readonly BoolField EnableSendFlowerForFree = new(), EnableFixedFlowerCountsRoot = new(), EnableSetFlowerCountRoot = new(),
        ActivePartnerLayoutGroup = new(), ActiveBlockedMark = new(), EnableToolTipAboutFlower = new();
    public readonly ToggleGroupField FlowerCountTap = new();
    public readonly InputField FlowerCounterInputField = new();
    /// <summary>
    /// RefreshCounts relies on index 0 being the bunch of one flower.
    /// </summary>
    [FieldIndexer(typeof(EFixedFlowerCount))]
    public readonly FixedFlowerCountToPresentSet[] FixedFlowerCountSets = Populate<FixedFlowerCountToPresentSet, EFixedFlowerCount>();
    [FieldIndexer(typeof(EFlowerCounterType))] public readonly FlowerCounterSet[] FlowerCounters = Populate<FlowerCounterSet, EFlowerCounterType>();

    public enum EFixedFlowerCount { kOne, kTen, kHundred, kThousand }

    public enum EFlowerCounterType { kDecrease1, kDecrease10, kIncrease1, kIncrease10 }

    public sealed class FixedFlowerCountToPresentSet
    {
        public readonly StringField FlowerCount = new(), Message = new();
        public readonly BoolField EnableSendButton = new();
        public readonly ButtonField SendButton = new();
    }

    public sealed class FlowerCounterSet
    {
        public readonly StringField CountText = new();
        public readonly ButtonField OnClick = new();
    }
}
