/*
 * Shows the popups of the bingo screen: a cell's details, the retry offer, the start of a season
 * and the sale of keys. Each one calls Load before it uses ProxyRef, fills the fields of its proxy
 * class and binds its buttons. The detail and retry popups only report the player's choice through
 * the callbacks from their constructors. The key popup sends its purchase to the server itself and
 * hands the reply to its owner, which keeps the counts.
 */
using Kiv.Client.Minigames;
using Kiv.Client.Widgets;
using Kiv.Engine.Drawing;
using Kiv.Tables;
using Kiv.Tables.Economy.Events;
using Kiv.Tables.Items;
using Kiv.Tables.Match;

namespace Kiv.Client.Events;

/// <summary>Shows a cell's game, goal and rewards before the player plays it, and the two ways to clear the cell.</summary>
public sealed class PopupImplBingoDetail(BingoGameTable.BingoGameData game, EBingoDifficulty difficulty, int factor, Action onEnter, Action onSweep)
    : PopupImpl<AllowBackBtn>(UISlotType.kBingo_Popup_Enter)
{
    public override void Show()
    {
        Load();
        base.Show();
        var (view, ticket) = ((ProxyData_Bingo_PopupDetail)ProxyRef!, BingoLines.TicketOf(difficulty));
        view.ButtonCancel.Value = Unload;
        // Combined delegates run in order, so the popup is already closed when the callback opens
        // the minigame, a message or another popup.
        view.ButtonEnter.Value = Unload + onEnter;
        view.ButtonSweep.Value = Unload + onSweep;
        view.StringTitle.Value = I18N.Get(game.PopupTitle);
        view.StringDesc.Value = I18N.Get(game.PopupDesc);
        view.SpritePreview.Value = JOVResources.Load<Sprite>(game.PopupImage);
        view.SpriteTicketIcon.Value = UIResourceWrapper.LoadItemSprite((int)ticket);
        view.StringTicketName.Value = I18N.Get(ItemTable.GetTableRow((int)ticket)!.Name);
        view.StringTicketCount.Value = $"{DataManager.Inventory.GetBingoTicketCount(ticket)}";
        // The cell's bonus factor multiplies each amount: a reward of 5 with factor 2 is shown as
        // 10. The with expression makes a changed copy, so the game's own reward entry keeps its
        // count.
        view.Rewards.Show(game.GetRewards().Select(reward => reward with { Count = reward.Count * factor }));
        var type = (Minigame.EMinigameType)game.Minigame;
        // Only these two games have a target score, each under its own settings key. For the
        // others the key is null, and the goal text is hidden.
        var goalKey = type switch { Minigame.EMinigameType.kCatchVop => "ClearScore", Minigame.EMinigameType.kAIBattleSuperLumi => "goal_score", _ => null };
        if (view.BoolStringGoal.Value = goalKey != null)
        {
            // The setting is looked up by game, key and difficulty. A missing one is shown as a
            // goal of 0.
            var goal = ConfigMinigameTable.Get()!.GetSetting($"{type}", goalKey!, (int)difficulty)?.FirstOrDefault() ?? 0;
            view.StringGoal.Value = I18N.Format("BINGO:MSG_RESULT_TARGET_SCORE", goal);
        }
    }
}

public sealed class ProxyData_Bingo_PopupDetail : ProxyData
{
    public readonly StringField StringTitle = new(), StringDesc = new(), StringGoal = new(), StringTicketName = new(), StringTicketCount = new();
    public readonly SpriteField SpritePreview = new(), SpriteTicketIcon = new();
    public readonly BoolField BoolStringGoal = new();
    public readonly ButtonField ButtonCancel = new(), ButtonEnter = new(), ButtonSweep = new();
    public RewardIcons Rewards = null!;
}

/// <summary>
/// Offers the failed cell again and shows how many keys are left. It opens even with 0 keys,
/// because the check belongs to the retry callback.
/// </summary>
public sealed class PopupImplBingoRetry(int keys, Action onRetry) : PopupImpl<AllowBackBtn>(UISlotType.kBingo_Popup_Retry)
{
    public override void Show()
    {
        Load();
        var view = (ProxyData_Bingo_RetryPopup)ProxyRef!;
        (view.RetryWithItemConsumption.Value, view.Cancel.Value) = (Unload + onRetry, Unload);
        view.RetryWithItemConumptionCountText.Value = I18N.Format("INAPPAD:MSG_BUTTON_AD_DICE_LEFT", keys);
        base.Show();
    }
}

public sealed class ProxyData_Bingo_RetryPopup : ProxyData
{
    public readonly StringField RetryWithItemConumptionCountText = new();
    public readonly ButtonField RetryWithItemConsumption = new(), Cancel = new();
}

public sealed class PopupImplBingoSeasonStart(int season) : PopupImpl<AllowBackBtn>(UISlotType.kBingo_Popup_NewSeason)
{
    public override void Show()
    {
        Load();
        var view = (ProxyData_Bingo_PopupSeasonStart)ProxyRef!;
        view.StringSeason.Value = I18N.Format("BINGO:WORD_TITLE", season);
        view.ButtonConfirm.Value = Unload;
        base.Show();
    }
}

public sealed class ProxyData_Bingo_PopupSeasonStart : ProxyData
{
    public readonly ButtonField ButtonConfirm = new();
    public readonly StringField StringSeason = new();
}

/// <summary>Sells keys. Each key costs more than the one that the player bought before it on the same day.</summary>
public sealed class PopupImplBingoTicket(int boughtCount, Action<SCBingoBuyTicket> onBought) : PopupImpl<AllowBackBtn>(UISlotType.kBingo_Popup_PurchaseTicket)
{
    /// <summary>
    /// The number of keys chosen. SetCount is its only writer, so it stays between 0 and what the
    /// player may still buy today.
    /// </summary>
    private int _buyingCount;

    private static BingoConfigTable.DataData Config => BingoConfigTable.Get()!.Row;

    private ProxyData_BingoTicket_PurchasePopup View => (ProxyData_BingoTicket_PurchasePopup)ProxyRef!;

    public override void Show()
    {
        Load();
        base.Show();
        // The price list has one entry for each key that can be bought in a day, so its length is
        // also the daily limit.
        View.LimitTagString.Value = I18N.Format("BINGO:MSG_PURCHASE_LIMIT", Config.DailyTicketBuyPrice.Length);
        View.BuyButton.Value = Buy;
        View.CancelButton.Value = Unload;
        View.Decrease1QuantityButton.Value = () => SetCount(_buyingCount - 1);
        View.Increase1QuantityButton.Value = () =>
        {
            SetCount(_buyingCount + 1);
            View.IncreasePriceAnimator.SendTriggerCondition("Increase_Bubble");
        };
        // Text that isn't a number counts as 0. The text is left alone until the input ends,
        // because rewriting it at each keystroke would disturb typing; then it is replaced with
        // the clamped number. A notification that arrives after closing is ignored.
        View.QuantityInput.OnChangeNotify = (text, isEnd) =>
        {
            if (IsShowing)
                SetCount(int.TryParse(text, out var count) ? count : 0, isTyping: !isEnd);
        };
        // Starts with one key and fills all the fields that depend on the count. If the limit is
        // already reached, clamping makes this 0 and the buy button is disabled.
        SetCount(1);
    }

    /// <param name="isTyping">Whether the player is still typing the number. The price follows, but the text stays as it is.</param>
    private void SetCount(int count, bool isTyping = false)
    {
        // With 5 prices and 3 keys already bought, an input of 9 becomes 2. The inner Max keeps
        // the upper bound from falling below 0, for which Clamp would throw.
        _buyingCount = Math.Clamp(count, 0, Math.Max(0, Config.DailyTicketBuyPrice.Length - boughtCount));
        // The price depends on how many keys came before. With 3 bought and 2 chosen, this asks
        // for 2 keys after the first 3, and the next line for 1 key after the first 5.
        var price = Config.GetKeyPrice(boughtCount, _buyingCount);
        var next = Config.GetKeyPrice(boughtCount + _buyingCount, 1);
        if (!isTyping)
            View.QuantityInput.Value = $"{_buyingCount}";
        View.PriceString.Value = $"{price}";
        View.IncreasePriceStringInBubble.Value = $"{next}";
        // Buying needs at least one key and enough diamonds for the whole price, so the balance is
        // compared again at each change of the count.
        View.BuyButton.Enable = _buyingCount > 0 && DataTableWrapper.GetMoneyQuantity(EMoneyType.kDiamond) >= price;
        // A next price of 0 means that there is no further key to offer, so both the bubble and
        // the plus button go.
        View.ShowIncreaseBubble.Value = next > 0;
        View.Increase1QuantityButton.Enable = next > 0;
        View.Decrease1QuantityButton.Enable = _buyingCount > 0;
    }

    private void Buy() => KivGameServerManager.Instance.SendCSSCBingoBuyTicket(
        new CSBingoBuyTicket { buy_count = _buyingCount }, View.BuyButton.BusyUntil<SCBingoBuyTicket>(reply =>
        {
            // The balances are applied before the result is checked, so a refused purchase also
            // brings the shown money up to date.
            reply.money_results.ForEach(DataManager.User.UpdateMoney);
            if (Tell.Succeeded(reply.result))
            {
                Tell.Line("SHOP:MSG_PURCHASE_SUCCESS", 2);
                onBought(reply);
            }
            // Closes after a refusal too. The limits were computed from the count given at
            // opening, so another purchase needs a new popup.
            CloseIfOpen();
        }));
}

public sealed class ProxyData_BingoTicket_PurchasePopup : ProxyData
{
    public readonly StringField LimitTagString = new(), PriceString = new(), IncreasePriceStringInBubble = new();
    public readonly BoolField ShowIncreaseBubble = new();
    public readonly InputField QuantityInput = new();
    public readonly ButtonField Decrease1QuantityButton = new(), Increase1QuantityButton = new(), BuyButton = new(), CancelButton = new();
    public readonly AnimatorField IncreasePriceAnimator = new();
}
