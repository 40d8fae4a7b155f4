using Kiv.Engine.Drawing;
using Kiv.Tables;

namespace Kiv.Client.Widgets;

/// <summary>Asks the player a question. The back key counts as Cancel. Open questions are removed when the stage changes.</summary>
public sealed class SharedOkCancelMessagebox()
    : StackedMessageBox<SharedOkCancelMessagebox, ProxyData_OKCancelMessageBox>(UISlotType.kGlobal_OkCancelMessageBox)
{
    /// <summary>The button's action runs after the question has closed.</summary>
    /// <returns>The question's id. <c>CloseTask</c> removes the question by this id.</returns>
    public uint Add(string title, string message, Action? onOkButtonClicked, Action? onCancelButtonClicked = null, OptionalParamter? optionalParam = null)
    {
        var id = IssueID();
        var options = optionalParam ?? new OptionalParamter();
        var (confirm, cancel) = (Answer(onOkButtonClicked), Answer(onCancelButtonClicked));
        Push(new Task(id, box => box.Set(title, message, confirm, cancel, options),
            options.OnBack != null ? Answer(options.OnBack) : options.CanClosePopup ? cancel : null));
        return id;

        Action Answer(Action? action) => () =>
        {
            CloseTask(id);
            action.SafeInvoke();
        };
    }

    public sealed class OptionalParamter
    {
        /// <summary>At most six prices are shown.</summary>
        public PriceInfo[]? Prices { get; init; }
        public bool EnableConfirmButton { get; init; } = true;
        /// <summary>Whether the player can close the question with the back key.</summary>
        public bool CanClosePopup { get; init; } = true;
        /// <summary>What the back key does after closing the question. With null, the key counts as Cancel.</summary>
        public Action? OnBack { get; init; }
        /// <summary>
        /// True if confirming destroys something. The confirming button is then red, and the Enter key selects Cancel at first.
        /// </summary>
        public bool PrefersCancel { get; init; }
        public string ConfirmButtonString { get; init; } = "";
        public string CancelButtonString { get; init; } = "";
        public bool ActiveAdditionalMessage { get; init; }
        public string AdditionalMessage { get; init; } = "";
        public Color AdditionalMessageColor { get; init; } = Color.Parse("#4E5D84");
    }

    public sealed record PriceInfo(Sprite? PriceTypeSprite, long Price)
    {
        public PriceInfo(EMoneyType money, long price) : this(UIResourceWrapper.LoadItemSprite(money.ToItemID()), price) =>
            CanPay = DataTableWrapper.GetMoneyQuantity(money) >= price;

        /// <summary>Whether the player has enough money.</summary>
        public bool CanPay { get; } = true;
        public string PriceString => $"{Price}";
    }
}

public sealed class ProxyData_OKCancelMessageBox : ProxyData
{
    public readonly StringField TittleText = new(), Message = new(), PriceInfoText = new(), ConfirmText = new(), CancelText = new(), AdditionalMessage = new();
    public readonly ButtonField Confirm = new(), Cancel = new();
    public readonly BoolField HasTitle = new(), PriceInfoGroupActive = new(), ActiveAdditionalMessage = new(), IsLoss = new();
    [FieldIndexer(typeof(EMessageBoxPriceInfoIndex))] public readonly PriceInfo[] PriceInfos = Populate<PriceInfo, EMessageBoxPriceInfoIndex>();

    public enum EMessageBoxPriceInfoIndex { kPrice1, kPrice2, kPrice3, kPrice4, kPrice5, kPrice6 }

    public void Set(string title, string message, Action? onConfirm, Action? onCancel, SharedOkCancelMessagebox.OptionalParamter? options = null)
    {
        options ??= new();
        TittleText.Value = title;
        Message.Value = message;
        Confirm.Value = onConfirm;
        Cancel.Value = onCancel;
        HasTitle.Value = !string.IsNullOrEmpty(title);
        ConfirmText.Value = options.ConfirmButtonString is { Length: > 0 } confirm ? confirm : I18N.Get("COMMON:WORD_OK");
        CancelText.Value = options.CancelButtonString is { Length: > 0 } cancel ? cancel : I18N.Get("COMMON:WORD_CANCEL");
        Confirm.Enable = options.EnableConfirmButton;
        Cancel.IsDefault.Value = IsLoss.Value = options.PrefersCancel;
        SetPrices(options.Prices ?? []);
        ActiveAdditionalMessage.Value = options.ActiveAdditionalMessage;
        AdditionalMessage.Value = options.AdditionalMessage;
        AdditionalMessage.ColorValue = options.AdditionalMessageColor;
    }

    private void SetPrices(SharedOkCancelMessagebox.PriceInfo[] prices)
    {
        PriceInfoText.Value = I18N.Get("SHOP:WORD_TOTAL_PRICE");
        PriceInfoGroupActive.Value = prices.Length > 0;
        foreach (var (index, line) in PriceInfos.Index())
        {
            var price = prices.ElementAtOrDefault(index);
            line.Active.Value = price != null;
            line.PriceText.Value = price?.PriceString;
            line.PriceTypeSprite.Value = price?.PriceTypeSprite;
        }
    }

    public sealed class PriceInfo
    {
        public readonly BoolField Active = new();
        public readonly StringField PriceText = new();
        public readonly SpriteField PriceTypeSprite = new();
    }
}
