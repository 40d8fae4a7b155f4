/*
 * Declares the view models of reward icons, of the arrows that point to hidden rewards, and of the
 * rows in a ring list. They hold values for their views without logic of their own, apart from
 * Assign, which copies one ring row into another.
 */
namespace Kiv.Client.Widgets;

public sealed class ProxyData_RewardItem : ProxyData
{
    public readonly ButtonField Button = new();
    public readonly GameControlHolderField RewardItemHolder = new();
    /// <summary>
    /// Takes the reward item itself as its argument, so one handler can serve several items and
    /// still tell them apart.
    /// </summary>
    public Action<ProxyData_RewardItem>? OnClickEvent;
}

public sealed class ProxyData_GameControl_RewardIcon : ProxyData
{
    public readonly SpriteField RewardItemImage = new(), MoneyIconImage = new(), CharacterTagImage = new();
    /// <summary>
    /// Picture and money icon have separate flags, and setting a sprite does not switch its flag.
    /// </summary>
    public readonly BoolField ShowRewardItemImage = new(), ShowMoneyIconImage = new(), UnlockLabelGroup = new();
    public readonly StringField CountText = new(), ItemName = new(), UnlockLabelText = new();
}

/// <summary>An arrow that points to a reward outside the visible part of a list.</summary>
public sealed class ProxyData_GameControl_RewardGuide : ProxyData
{
    public readonly BoolField ActiveRight = new(), ActiveLeft = new();
    public readonly AnimatorField RewardGuideAnimator = new();
}

public sealed class ProxyData_GameControl_RingListItem : ProxyData
{
    public readonly AnimatedImageField ItemIcon = new();
    public readonly BoolField ShowCheckMark = new();
    public readonly StringField ItemName = new(), ItemDesc = new(), ItemEffectDesc = new(), ItemCount = new(), PriceAmount = new();
    public readonly SpriteField PriceTypeIcon = new();
    public readonly ButtonField SelectItem = new();

    /// <summary>
    /// Copies the values and not the field objects, so a value set on the other row later does not
    /// show up here. A field added to this class needs a line here too, or the row would keep its
    /// old value.
    /// </summary>
    public void Assign(ProxyData_GameControl_RingListItem other)
    {
        ItemIcon.Value = other.ItemIcon.Value;
        ShowCheckMark.Value = other.ShowCheckMark.Value;
        // The button's action comes along, so selecting this row then does what selecting the
        // other one does.
        SelectItem.Value = other.SelectItem.Value;
        ItemName.Value = other.ItemName.Value;
        ItemDesc.Value = other.ItemDesc.Value;
        ItemEffectDesc.Value = other.ItemEffectDesc.Value;
        ItemCount.Value = other.ItemCount.Value;
        PriceTypeIcon.Value = other.PriceTypeIcon.Value;
        PriceAmount.Value = other.PriceAmount.Value;
    }
}
