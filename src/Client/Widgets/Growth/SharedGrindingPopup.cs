/*
 * Lets the player pick a number of pieces to turn into dust, and shows the dust received in a
 * second popup. A derived popup calls Prepare, fills the returned icon and then calls Open, which
 * needs the limits, prices and money type that Prepare stored. Buttons and text input all change
 * the number through SetCount, which keeps it in range and refreshes price, result, warning and
 * button together. The extract button hands the number to Confirm. The result popup can't be
 * closed until its animation sends a signal.
 */
using Kiv.Tables;
using Kiv.Tables.Economy.Growth;
using Kiv.Tables.Items;
using static Kiv.Client.Widgets.ProxyData_GrindingPopup;
using static Kiv.Client.Widgets.ProxyData_UpgradePopup;

namespace Kiv.Client.Widgets;

/// <summary>Lets the player choose how many pieces to grind into dust.</summary>
public abstract class SharedGrindingPopup() : SharedPopup<ProxyData_GrindingPopup>(UISlotType.kGlobal_GrindingPopup)
{
    /// <summary>
    /// The minimum is 0 or 1 for any piece count from 0 up. _neededForNextStep is 0 at the maximum
    /// level, where no pieces have to be kept.
    /// </summary>
    private int _pricePerUnit, _dustCountPerUnit, _minimumCount, _maximumCount = 1, _neededForNextStep;
    private EMoneyType _moneyType;

    public int CountByInput { get; private set; }

    public override void Open()
    {
        // Resets the number for this opening and replaces the texts of the last popup before it
        // becomes visible.
        SetCount(_minimumCount);
        base.Open();
    }

    /// <summary>
    /// Override it to check the price against another balance than the player's own.
    /// </summary>
    protected virtual long GetAmount(EMoneyType moneyType) => SharedPopupExtension.GetAmount(moneyType);

    protected abstract void Confirm(int count);

    /// <summary>Fills the popup except for the icon of the pieces. Returns the icon's view model for the caller to fill.</summary>
    /// <param name="level">How far the pieces' owner has grown.</param>
    protected TIcon Prepare<TIcon>(EIcon kind, GrowthPlan plan, int level, int pieceCount) where TIcon : ProxyData
    {
        // Has to come first, because it hides the icons of all kinds and one is enabled below.
        InitializeUI();
        SetArguments(plan.Grinding.Price, plan.Grinding.Reward, pieceCount);
        // The maximum level has no next step, so the plan isn't asked for one.
        _neededForNextStep = level < plan.MaxLevel ? plan.PiecesFrom(level) : 0;
        SetMoneyType(plan.Grinding.Money);
        Proxy.DustImage.Value = UIResourceWrapper.LoadItemSprite(plan.Grinding.Dust.ToItemID());
        var source = Proxy.SourceIconSets[(int)kind];
        source.EnableRoot.Value = true;
        return source.Icon.GetProxyData<TIcon>()!;
    }

    protected void InitializeUI()
    {
        // The limits are read at the click, not here, so SetArguments may run after this method.
        Proxy.CounterSets[(int)ECounter.kMinmum].Button.Value = () => SetCount(_minimumCount);
        Proxy.CounterSets[(int)ECounter.kMaximum].Button.Value = () => SetCount(_maximumCount);
        foreach (var (counter, step) in new[] { (ECounter.kDecrease10, -10), (ECounter.kDecrease1, -1), (ECounter.kIncrease1, 1), (ECounter.kIncrease10, 10) })
        {
            Proxy.CounterSets[(int)counter].CountText.Value = $"{step:+0;-0}";
            // May go past a limit, as SetCount corrects it: 25 + 10 with 30 pieces gives 30.
            Proxy.CounterSets[(int)counter].Button.Value = () => SetCount(CountByInput + step);
        }
        Proxy.CancelButton.Value = Close;
        Proxy.ExtractButton.Value = () => Confirm(CountByInput);
        // The view model is shared, so a request of an earlier popup could have left it busy, and
        // SetCount would then keep the button disabled.
        Proxy.ExtractButton.Busy.Value = false;
        foreach (var source in Proxy.SourceIconSets)
            source.EnableRoot.Value = false;
        // Text that isn't a number keeps the current count. With 30 pieces, typing 500 counts as
        // 30 at once, but the text changes to 30 only when the input ends.
        Proxy.CountInput.OnChangeNotify = (text, hasEnded) => SetCount(int.TryParse(text, out var count) ? count : CountByInput, isTyping: !hasEnded);
    }

    protected void SetArguments(int pricePerUnit, int dustCountPerUnit, int maximumCount)
    {
        _pricePerUnit = pricePerUnit;
        _dustCountPerUnit = dustCountPerUnit;
        // Without pieces both limits are 0. A fixed minimum of 1 would be above the maximum, and
        // Math.Clamp would throw.
        _minimumCount = Math.Min(maximumCount, 1);
        _maximumCount = maximumCount;
    }

    protected void SetMoneyType(EMoneyType moneyType) => SharedPopupExtension.SetMoneyIcon(_moneyType = moneyType, Proxy.MoneyIcon);

    /// <summary>Limits the count to the number of pieces that the player has.</summary>
    /// <param name="isTyping">Whether the player is still typing the number. Price and result follow, but the text stays as it is.</param>
    protected void SetCount(int count, bool isTyping = false)
    {
        CountByInput = Math.Clamp(count, _minimumCount, _maximumCount);
        // Widened before multiplying, since the product of two ints can exceed the int range:
        // 100,000 pieces at 50,000 each cost 5,000,000,000.
        var price = (long)CountByInput * _pricePerUnit;
        Proxy.SourceText.Value = I18N.Format("CHARACTER:MSG_PIECE_GLIND", CountByInput);
        Proxy.ResultText.Value = I18N.Format("CHARACTER:MSG_POWDER_GET", (long)CountByInput * _dustCountPerUnit);
        if (!isTyping)
            Proxy.CountInput.Value = $"{CountByInput}";
        Proxy.PriceText.Value = $"{price}";
        var isShort = GetAmount(_moneyType) < price;
        // Missing money takes precedence over the warning about pieces, which doesn't block
        // grinding. With 30 pieces and 20 needed for the next step, the warning starts at 11. If
        // nothing is needed, the count can't exceed the maximum and no warning appears.
        Proxy.ShortageText.Value = isShort ? I18N.Get("PET:MSG_NOT_ENOUGH_MONEY")
            : CountByInput > _maximumCount - _neededForNextStep ? I18N.Format("WIDGET:MSG_PIECES_NEEDED", _neededForNextStep) : "";
        Proxy.ExtractButton.Enable = CountByInput >= 1 && !isShort && !Proxy.ExtractButton.Busy;
    }
}

/// <summary>Shows the dust that the player received by grinding. The player can close the popup after its animation.</summary>
public sealed class SharedGrindingResultPopup() : SharedPopup<ProxyData_GrindingResultPopup>(UISlotType.kGlobal_GrindingResultPopup)
{
    public void Open(EMoneyItemIds item, int count)
    {
        Proxy.OkButton.Value = Close;
        // The last popup left this true, which would allow closing before the animation ends.
        Proxy.ActiveOkButton.Value = false;
        Proxy.RootAnimator.OnReceive = ReceiveCondition;
        Proxy.DustImage.Value = UIResourceWrapper.LoadItemSprite((int)item);
        Proxy.Count.Value = $"{count}";
        Proxy.Message.Value = item switch
        {
            EMoneyItemIds.kItem_SuperSkillPowder => I18N.Get("COMMON:SUPERSKILL_POWDER"),
            EMoneyItemIds.kItem_CharacterPowder => I18N.Get("COMMON:CHARACTER_POWDER"),
            EMoneyItemIds.kItem_CorePowder => I18N.Get("COMMON:CORE_POWDER"),
            EMoneyItemIds.kItem_PetPowder => I18N.Get("ITEM:1013"),
            _ => "",
        };
        Open();
    }

    public override bool CanClosePopup() => Proxy.ActiveOkButton;

    /// <summary>
    /// Receives the names of signals from the animator and ignores unknown ones. A renamed
    /// "ShowOkButton" would leave the popup without a way to pass CanClosePopup.
    /// </summary>
    private void ReceiveCondition(string condition)
    {
        if (condition == "PlayGrindingSound")
            SoundClipController.Instance.PlayFXClip("complete_grinding");
        else if (condition == "ShowOkButton")
            Proxy.ActiveOkButton.Value = true;
    }
}
