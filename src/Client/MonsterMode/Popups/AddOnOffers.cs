/*
 * Builds the windows that offer abilities during a run: a choice of cards after a new level or
 * from the angel, and the devil's trade of one ability for a price. Each constructor opens its
 * view, fills it and ties the buttons to the caller's callback, which has to apply the result. The
 * level-up and angel windows share Offer, while the devil's window shows a single card and has
 * separate buttons for the answer. The angel and the devil pause the run through FrozenPopup; the
 * level-up window doesn't.
 */
using Kiv.Client.Results;
using Kiv.Client.Widgets;
using Kiv.Engine.Drawing;
using Kiv.Engine.Ui;
using Kiv.Tables.Monster;

namespace Kiv.Client.MonsterMode;

/// <summary>Lets the player choose an ability after a new level. The fight continues behind the popup.</summary>
public sealed class MMLevelUpPopup : PopupImpl<DiscardBackBtn>
{
    public MMLevelUpPopup(int level, IReadOnlyList<int> addOns, Action<int> choose) : base(UISlotType.kMMIngame_LevelUp)
    {
        // After two levels in a row, hide the picture of the first ability, because it would cover the words "Level up!" above the hero.
        KivUIs.Instance.InactivateSlot(UISlotType.kMMIngame_AddOnSplash);
        var view = Open<ProxyData_MMIngameEvent_LevelUp>();
        view.LevelUpDescText.Value = I18N.Format("MM_INGAME:MSG_CHOOSE_LEVUP_ABILITY", level, MMConfigGeneralTable.GetInt("MMLevelUp:HealRate"));
        ProxyData_MMIngameEvent_BuffItemEntry.Offer(view.RewardSlots, addOns, this, choose);
        // FrozenPopup sets the focus in Load, but this class doesn't derive from it and has to do
        // so itself, once the cards are filled.
        EventSystem.Current?.FocusDefault();
    }
}

public sealed class MMAngelPopup : FrozenPopup
{
    public MMAngelPopup(IReadOnlyList<int> addOns, Action<int> choose) : base(UISlotType.kMMIngame_Angel)
    {
        var view = Open<ProxyData_MMIngameEvent_Angel>();
        EventCharacter.Of(MMObjectType.MMO_ANGEL).ShowOn(view.Visitor);
        ProxyData_MMIngameEvent_BuffItemEntry.Offer(view.AngelAddOnSlots, addOns, this, choose);
    }
}

public sealed class MMDevilPopup : FrozenPopup
{
    /// <param name="answer">Gets 1 if the player accepts, 0 if they refuse.</param>
    public MMDevilPopup(int addOn, int price, Action<int> answer) : base(UISlotType.kMMIngame_Devil)
    {
        var view = Open<ProxyData_MMIngameEvent_Devil>();
        EventCharacter.Of(MMObjectType.MMO_DEVIL).ShowOn(view.Visitor);
        view.DevilAddOnSlot.GetProxyData<ProxyData_MMIngameEvent_BuffItemEntry>()!.Show(addOn);
        view.DevilHPText.Value = I18N.Format("MM_INGAME:MSG_DEVIL_TRADE_2", price);
        // Closing lets only the first answer through: after a click on one button the window is
        // unloaded, and the other button does nothing.
        view.RefuseButton.Value = Closing(() => answer(0));
        view.AcceptButton.Value = Closing(() => answer(1));
    }
}

public sealed class ProxyData_MMIngameEvent_BuffItemEntry : ProxyData
{
    /// <summary>
    /// How long the message of Announce stays, in seconds.
    /// </summary>
    private const float AnnounceSeconds = 2;

    public readonly ButtonField Button = new();
    public readonly SpriteField AddOnImage = new();
    public readonly StringField AddOnText = new(), AddOnDescText = new();

    /// <summary>
    /// Shows a card for each ability and hides the remaining slots. A click on a card closes the window and chooses its ability.
    /// </summary>
    public static void Offer(GameControlHolderField[] slots, IReadOnlyList<int> addOns, PartialPanelImpl window, Action<int> choose)
    {
        // With two abilities and three slots, the third slot is hidden.
        foreach (var slot in slots.Skip(addOns.Count))
            slot.Inactivate();
        // Zip stops at the shorter list, so abilities beyond the number of slots aren't offered.
        // The index is the position in addOns, and this position goes to choose, not the ability's
        // ID.
        foreach (var (index, (slot, addOn)) in slots.Zip(addOns).Index())
        {
            var card = slot.GetProxyData<ProxyData_MMIngameEvent_BuffItemEntry>()!;
            card.Show(addOn);
            card.Button.Value = () =>
            {
                // The window closes before the choice is passed on, so choose can open another
                // window without this one in the way. For the angel this also ends the window's
                // pause first.
                window.Unload();
                choose(index);
            };
        }
    }

    /// <summary>
    /// Hands the ability's name, description and icon to the shared message popup. An ID without a
    /// table row shows no message.
    /// </summary>
    public static void Announce(int addOn)
    {
        if (MMAddOnTable.GetTableRow(addOn) is { } row)
            SharedMMAddOnMessagePopup.Instance.AddTask(I18N.Get(row.Name), I18N.Get(row.InGameDescription), AnnounceSeconds,
                JOVResources.Load<Sprite>(row.IconPath));
    }

    /// <summary>
    /// Offer and the devil's window both fill their cards here. An ID without a table row leaves
    /// the card's fields as they are.
    /// </summary>
    public void Show(int addOn)
    {
        if (MMAddOnTable.GetTableRow(addOn) is { } row)
        {
            AddOnImage.Value = JOVResources.Load<Sprite>(row.IconPath);
            AddOnText.Value = I18N.Get(row.Name);
            AddOnDescText.Value = I18N.Get(row.InGameDescription);
        }
    }
}

public sealed class ProxyData_MMIngameEvent_LevelUp : ProxyData
{
    /// <summary>
    /// Sets both the declared capacity and the array's length, and is the highest number of
    /// abilities that Offer can show here.
    /// </summary>
    public const int REWARDS_COUNT = 3;

    [FieldCapacity(REWARDS_COUNT)] public readonly GameControlHolderField[] RewardSlots = Populate<GameControlHolderField>(REWARDS_COUNT);
    public readonly StringField LevelUpDescText = new();
}

public sealed class ProxyData_MMIngameEvent_Angel : ProxyData
{
    public const int ADDON_COUNT = 2;

    [FieldCapacity(ADDON_COUNT)] public readonly GameControlHolderField[] AngelAddOnSlots = Populate<GameControlHolderField>(ADDON_COUNT);
    public readonly ResultPlace Visitor = new();
}

public sealed class ProxyData_MMIngameEvent_Devil : ProxyData
{
    /// <summary>
    /// The card only shows the ability; its own button gets no handler, because the answer comes
    /// from the two buttons below.
    /// </summary>
    public readonly GameControlHolderField DevilAddOnSlot = new();
    public readonly StringField DevilHPText = new();
    public readonly ButtonField AcceptButton = new(), RefuseButton = new();
    public readonly ResultPlace Visitor = new();
}
