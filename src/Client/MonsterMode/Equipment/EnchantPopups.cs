/*
 * Improves a piece of equipment by one level or one tier, after showing what it becomes and what
 * that costs. Each popup fills its view once, in its constructor, from the piece's table row and
 * the inventory at that moment; itemIdx tells the server which copy is meant. Nothing is sent
 * before the player presses the confirming button. Both kinds of reply end in Conclude, which
 * closes the popup and has the equipment screen redraw itself.
 */
using Kiv.Client.Widgets;
using Kiv.Tables.Monster;
using static Kiv.Client.MonsterMode.MMInventoryHelper;

namespace Kiv.Client.MonsterMode;

/// <summary>A popup that improves a piece of equipment. It closes when the server has replied, even if the server refused.</summary>
public abstract class MMEquipmentPopup(UISlotType slot, StageImplMMEquipmentManagement screen) : PopupImpl<AllowBackBtn>(slot)
{
    protected static MMInventoryDataManager.Manager Gear => DataManager.MonsterModeInventory;

    /// <summary>
    /// NeedPriceType is an item ID, which MoneyOf turns into a currency. OpenShop is handed over so
    /// that the payment check itself can lead the player to the shop.
    /// </summary>
    protected bool CanPay(MMPartsTable.MMPartsData row) => MMOutgameHelper.CanPay(MoneyOf(row.NeedPriceType), row.NeedPrice, screen.OpenShop);

    protected void Conclude(ErrorCode result)
    {
        if (result.Succeeded())
            SoundClipController.Instance.PlayFXClip("level_up");
        // The player may have closed the popup or left the screen while the request was under way,
        // so only a popup that is still open is unloaded.
        if (!AlreadyUnloaded)
            Unload();
        screen.Refresh();
    }
}

/// <summary>Raises a piece of equipment to the next level. This costs scrolls and coins.</summary>
public sealed class PopupImplMMLevelupEquipment : MMEquipmentPopup
{
    public PopupImplMMLevelupEquipment(StageImplMMEquipmentManagement screen, MMPartsTable.MMPartsData row, int itemIdx)
        : base(UISlotType.kMMEquipment_LevelupPopup, screen)
    {
        var view = Open<ProxyData_MMLevelupEquipment>();
        // If the material is the same item as the piece, the piece itself is in the count but
        // can't be spent on itself. With three copies in the bag, the popup shows 2; Math.Max
        // keeps the number from falling below 0.
        var owned = Math.Max(0, Gear.GetItemCount(row.NeedMaterialItem) - (row.NeedMaterialItem == row.ID ? 1 : 0));
        view.Before.ShowWithValues(row.ID);
        view.After.ShowWithValues(row.NextID);
        view.PartsMaterialHolder.ShowGear(row.NeedMaterialItem);
        view.PartsMaterialCountText.Value = $"{NameOf(row.NeedMaterialItem)} : {owned} / {row.NeedMaterialCount}";
        view.Price.Show(MoneyOf(row.NeedPriceType), row.NeedPrice);
        view.CancelButton.Value = Unload;
        view.LevelUpButton.Value = () =>
        {
            if (CanPay(row))
                KivGameServerManager.Instance.SendCSSCMMUpgradeItem(new() { item_id = row.ID, item_index = itemIdx }, reply => Conclude(reply.result));
        };
        view.LevelUpButton.Enable = owned >= row.NeedMaterialCount || view.Price.IsAffordable;
    }
}

/// <summary>
/// Raises a piece of equipment to the next tier. This costs coins and a second copy of the piece, if possible one that no character wears.
/// </summary>
public sealed class PopupImplMMUpgradeEquipment : MMEquipmentPopup
{
    public PopupImplMMUpgradeEquipment(StageImplMMEquipmentManagement screen, MMPartsTable.MMPartsData row, int itemIdx)
        : base(UISlotType.kMMEquipment_UpgradePopup, screen)
    {
        var view = Open<ProxyData_MMUpgradeEquipment>();
        // False sorts before true, so MinBy takes a copy that nobody wears and falls back to a
        // worn one only if there is no other. The piece itself is excluded by its index. Without a
        // second copy the result is null.
        var copy = Gear.GetPartsItems(item => item.item_id == row.ID && item.item_idx != itemIdx).MinBy(item => IsEquiped(item.item_idx));
        (view.ShowSlots.Value, view.ShowEmptyInfoText.Value) = (copy != null, copy == null);
        view.Result.Show(row.NextID);
        view.Slot1.Show(row.ID);
        view.Slot2.Show(row.ID);
        view.Price.Show(MoneyOf(row.NeedPriceType), row.NeedPrice);
        (view.CancelButton.Value, view.UpgradeButton.Value) = (Unload, () => Upgrade(new()
        {
            base_item = new() { item_id = row.ID, item_index = itemIdx }, material_item = new() { item_id = row.ID, item_index = copy!.item_idx },
            force_unequip = IsEquiped(copy.item_idx),
        }));
        // The click handler reads copy without testing it for null, so the button has to stay
        // disabled while there is no second copy.
        view.UpgradeButton.Enable = copy != null && view.Price.IsAffordable;
    }

    /// <summary>
    /// Spending a worn copy takes it off its wearer, so the request then waits until the player has
    /// agreed. For a copy that nobody wears it goes out at once.
    /// </summary>
    private void Upgrade(CSMMEvolutionItem request)
    {
        void Send() => KivGameServerManager.Instance.SendCSSCMMEvolutionItem(request, reply => Conclude(reply.result));
        if (request.force_unequip)
            MMOutgameHelper.Ask(I18N.Get("MM_POPUP:MSG_TIER_UP_EQUIPPED"), Send, isLoss: true);
        else
            Send();
    }
}

/// <summary>Shows a piece of equipment with its name, and for a new level also its first two values.</summary>
public sealed class MMPartSlot
{
    public readonly ProxyData.GameControlHolderField ItemSpriteHolder = new();
    public readonly ProxyData.StringField Name = new(), Specification = new();

    public void Show(int itemID)
    {
        ItemSpriteHolder.ShowGear(itemID);
        Name.Value = NameOf(itemID);
    }

    public void ShowWithValues(int itemID)
    {
        Show(itemID);
        // The lines come in the order attack, health, add-on, without empty ones. A piece with
        // attack and health shows these two; a piece with attack only shows attack and its add-on.
        Specification.Value = MMPartsTable.GetTableRow(itemID) is { } row ? string.Join('\n', GetBaseSpecificationStrings(row).Take(2)) : "";
    }
}

public sealed class ProxyData_MMLevelupEquipment : ProxyData
{
    public readonly MMPartSlot Before = new(), After = new();
    public readonly StringField PartsMaterialCountText = new();
    public readonly GameControlHolderField PartsMaterialHolder = new();
    public readonly ButtonField LevelUpButton = new(), CancelButton = new();

    public PriceTag Price { get; set; } = null!;
}

public sealed class ProxyData_MMUpgradeEquipment : ProxyData
{
    public readonly MMPartSlot Result = new(), Slot1 = new(), Slot2 = new();
    public readonly BoolField ShowSlots = new(), ShowEmptyInfoText = new();
    public readonly ButtonField UpgradeButton = new(), CancelButton = new();

    public PriceTag Price { get; set; } = null!;
}
