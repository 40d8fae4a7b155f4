using Kiv.Client.Ui.Framework.Controls;
using Kiv.Client.Ui.Framework.Texts;
using Kiv.Common;
using Kiv.Engine.Scene;
using Kiv.Tables;
using Kiv.Tables.Texts;

namespace Kiv.Client.Widgets.Parts;

/// <summary>A price with the sign of its money: <c>use UI/Widgets/Parts/price</c>. It is red while the player can't pay it.</summary>
public sealed class PriceTag : Component, IUpdate
{
    private static readonly Color TooDear = Color.Parse("#B3204D");

    private Color? _usual;
    private EMoneyType _money;
    private long _price;
    private bool _showsAffordable = true;

    public JOVImage MoneyIcon = null!;
    public JOVText Amount = null!, OldAmount = null!;

    public bool IsAffordable => DataTableWrapper.GetMoneyQuantity(_money) >= _price;

    /// <param name="oldPrice">Shown struck out when it is higher.</param>
    public void Show(EMoneyType money, long price, long oldPrice = 0)
    {
        (_money, _price) = (money, price);
        _usual ??= Amount.Color;
        (MoneyIcon.Object.ActiveSelf, MoneyIcon.Sprite) = (price > 0, UIResourceWrapper.LoadItemSprite(money.ToItemID()));
        Amount.Text = price > 0 ? $"{price:N0}" : I18N.Get("WIDGET:WORD_FREE");
        (OldAmount.Object.ActiveSelf, OldAmount.Text) = (oldPrice > price, $"{oldPrice:N0}");
        Update();
    }

    public void Update()
    {
        if (_usual is { } usual && IsAffordable != _showsAffordable)
            Amount.Color = (_showsAffordable = IsAffordable) ? usual : TooDear;
    }
}
