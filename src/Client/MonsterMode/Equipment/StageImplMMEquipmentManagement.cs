/*
 * Runs the equipment screen, where the player switches characters, filters the bag and opens a
 * tooltip for a piece. InitializeUI wires the slots and calls ShowCharacter, which draws the hero
 * and then Refresh; Refresh redraws the values, slots, list and open tooltips from the current
 * inventory. Popups are registered through Own, report back by calling Refresh, and are closed in
 * ReleaseUI. Replies can arrive after the screen has closed, so Refresh and ShowCharacter first
 * check that there is still a view.
 */
using Kiv.Client.Growth;
using Kiv.Client.Widgets;
using Kiv.Tables.Characters;
using Kiv.Tables.Monster;
using static Kiv.Client.MonsterMode.MMInventoryHelper;

namespace Kiv.Client.MonsterMode;

/// <summary>Shows the chosen character, the equipment that they wear, and all equipment that the player owns.</summary>
[ScreenOf(StageEnum.kMMLobby)]
public sealed class StageImplMMEquipmentManagement() : MMScreen<ProxyData_MMEquipmentManagement>(UISlotType.kMMEquipment_Main, "MM_BARRACK:WORD_TITLE")
{
    /// <summary>
    /// The position of a name is the number of its EMMItemType, with the entry for all kinds at 0.
    /// RefreshInventory casts between the two, so the order must not change.
    /// </summary>
    private static readonly string[] CategoryNames =
    [
        "MM_BARRACK:WORD_INVEN_ALL", "MM_BARRACK:WORD_INVEN_WEAPON", "MM_BARRACK:WORD_INVEN_VEST", "MM_BARRACK:WORD_INVEN_NECK", "MM_BARRACK:WORD_INVEN_RING",
    ];

    /// <summary>
    /// In the order of the equipment slots, without an entry for all kinds: the slot at index 0 is
    /// the weapon, whose category is 1.
    /// </summary>
    private static readonly int[] ItemMaterialID =
    [
        MMInventoryDataManager.CONST_WEAPON_MATERIAL_ID, MMInventoryDataManager.CONST_VEST_MATERIAL_ID,
        MMInventoryDataManager.CONST_NECKLACE_MATERIAL_ID, MMInventoryDataManager.CONST_RING_MATERIAL_ID,
    ];

    private readonly List<PartialPanelImpl> _popups = [];

    /// <summary>The kind of equipment to list; kNone lists all.</summary>
    private EMMItemType _category;

    private static MMInventoryDataManager.Manager Gear => DataManager.MonsterModeInventory;

    private static int Character => Me.CurrentCharacterId;

    /// <summary>Makes the popup close together with the screen.</summary>
    internal void Own(PartialPanelImpl popup)
    {
        // Popups close without telling the screen, so closed ones are dropped here; otherwise the
        // list would grow with each tooltip.
        _popups.RemoveAll(other => other.AlreadyUnloaded);
        _popups.Add(popup);
    }

    internal void OpenShop(EMMShopCategory category) => Lobby!.OpenShop(category);

    /// <summary>Draws everything again. Called after each reply that may have changed a piece.</summary>
    internal void Refresh()
    {
        if (Proxy is not { } view)
            return;
        var (attack, health) = GetBaseStat(Character);
        (view.AttackPointText.Value, view.VitalPointText.Value) = ($"{attack}", $"{health}");
        // Zip pairs slots and worn items by position, so the worn items must come in slot order,
        // with null for an empty slot.
        foreach (var (index, (slot, item)) in view.EquipmentSlots.Zip(Gear.GetEquipItems(Character)).Index())
        {
            SetEquipItem(slot, item);
            slot.ScrollCount.Value = $"{Gear.GetMaertialItemCount(ItemMaterialID[index])}";
        }
        RefreshInventory(_category);
        // Redraws tooltips that are still open, as the piece behind them may have changed. Their
        // Refresh must not call Own, because changing the list during this loop would throw.
        foreach (var tooltip in _popups.OfType<PopupImplMMItemTooltip>().Where(popup => popup.IsShowing))
            tooltip.Refresh();
    }

    protected override void InitializeUI(ProxyData_MMEquipmentManagement view, StageContext? context)
    {
        // Has to be set before ShowCharacter, whose Refresh lists the pieces of this category.
        _category = EMMItemType.kNone;
        view.StatInfoButton.Value = () => Own(new PopupImplMMStatDetail(Character));
        foreach (var (index, slot) in view.EquipmentSlots.Index())
        {
            slot.EmptySlotButton.Value = () =>
            {
                // Slots count from 0 but categories of equipment from 1: the necklace slot has
                // index 2 and lists category 3.
                RefreshInventory((EMMItemType)index + 1);
                view.InventoryList.LeadOn();
            };
            slot.Scroll.OnPointerHold = () => SharedTooltip.OpenMMItemTooltip(ItemMaterialID[index], 0);
            slot.Scroll.OnPointerRelease = SharedTooltip.CloseTooltip;
        }
        ShowCharacter();
        // Only possible after ShowCharacter, which fills the character list.
        view.CharacterList.JumpTo(Character);
    }

    protected override void ReleaseUI()
    {
        // A popup can outlive its own use in this list, so those already closed are skipped. The
        // list is cleared after the loop, not during it.
        foreach (var popup in _popups.Where(popup => !popup.AlreadyUnloaded))
            popup.Unload();
        _popups.Clear();
        Lobby?.LoadCharacter();
    }

    protected override void OnMailReceived() => Refresh();

    private void ShowCharacter()
    {
        if (Proxy is not { } view)
            return;
        view.Hero.ShowHero(Character, hasBubble: true);
        SoundClipController.Instance.PlayFXClip($"emo_praise_{CharacterTable.GetTableRow(Character)?.Name}");
        view.CharacterList.Refill(
            CharacterChangeScrollItemData.ListAll(CharacterChangeScrollItemData.EDisplayMode.kSimpleMode, Character, Character, OnClickQuickSelectCharacter));
        Refresh();
    }

    /// <summary>
    /// A click on the character already chosen does nothing. The screen changes only after the
    /// server has agreed, and ShowCharacter then reads the current ID again, so the ID must be
    /// updated before this callback runs.
    /// </summary>
    private void OnClickQuickSelectCharacter(CharacterChangeScrollItemData row)
    {
        if (!row.IsOwned)
            Tell.Line(ErrorCode.EC_MM_CHARACTER_NO_EXIST);
        else if (row.CharacterID != Character)
            Server.SendCSSCMMSelectCharacter(new() { character_id = row.CharacterID }, reply =>
            {
                if (!reply.result.Succeeded())
                    return;
                DataManager.Characters.CustomData.NewMarkCharacters.Value.Remove(reply.char_id);
                ShowCharacter();
            });
    }

    private void SetEquipItem(ProxyData_MMEquipmentManagement.EquipSlot slot, PbItem? item)
    {
        // An empty slot looks up the ID 0, which finds no row, so a missing item and an unknown
        // one both show as an empty slot.
        var row = MMPartsTable.GetTableRow(item?.item_id ?? 0);
        (slot.ShowEmptySlot.Value, slot.ShowEquipSlot.Value) = (row == null, row != null);
        // Leaves the price out: the arrow says that the material is there, even if the coins are
        // not.
        slot.ShowLevelUpImage.Value = row != null && IsUpgradeable(row, checkPrice: false);
        if (row == null)
            return;
        var icon = slot.EquipItem.ShowGear(row.ID);
        icon.ShowEvolution.Value = IsEvolutionable(row, checkPrice: false);
        icon.Button.Value = () => OpenTooltip(item!);
    }

    /// <summary>
    /// Passes the index and not the item, so that the tooltip can look up the piece's latest state.
    /// </summary>
    private void OpenTooltip(PbItem item) => Own(new PopupImplMMItemToolTipForEquipmentManagement(this, item.item_idx));

    /// <summary>
    /// Needs an open view, which Refresh checks and which the buttons imply. Also remembers the
    /// category, so that later calls of Refresh keep the player's filter.
    /// </summary>
    private void RefreshInventory(EMMItemType category)
    {
        var (view, items) = (Proxy!, Gear.GetPartsItems());
        // Pieces ready for the next tier come first, then those that the chosen character can
        // wear. The index settles ties, so equal pieces don't change places between two refreshes.
        // Each piece needs a row in MMPartsTable.
        var rows =
            from item in items
            let row = MMPartsTable.GetTableRow(item.item_id)!
            where category == EMMItemType.kNone || row.Type == (int)category
            orderby IsEvolutionable(row, checkPrice: false) descending, row.CanWear(Character) descending, row.Order descending, item.item_idx
            select new MMInventoryScrollItemData
            {
                ContentsItemId = item.item_idx, ItemID = row.ID, IsUsing = Wears(Character, item.item_idx),
                IsEvolutionable = IsEvolutionable(row, checkPrice: true), OnSelectAction = _ => OpenTooltip(item),
            };
        // Compares with the old category, so this has to come before the assignment below. A
        // redraw of the same category keeps the scroll position; going from all pieces to rings
        // does not.
        view.InventoryList.SetValueExtension([.. rows], new StRefreshConfig(KeepPosition: category == _category));
        _category = category;
        view.ShowEmptyItemText.Value = view.InventoryList.Value!.Count == 0;
        // Counts all pieces, whatever the filter, while the text for an empty list depends on the
        // filtered rows.
        view.InventoryLimitText.Value = I18N.Format("MM_BARRACK:WORD_INVEN_LIMIT_2", items.Count, GetMaxItemCountInInventory());
        view.InventoryCategoryList.Refill(CategoryNames.Select((name, index) => new DecorateCharacterMenuScrollItemData
        {
            ContentsItemId = index + 1, MenuName = I18N.Get(name), Enable = index == (int)category,
            OnSelectMenu = _ => RefreshInventory((EMMItemType)index),
        }));
    }
}

public sealed class ProxyData_MMEquipmentManagement : ProxyData
{
    /// <summary>
    /// Must equal the number of entries in ItemMaterialID, which is read with the slot's index.
    /// </summary>
    private const int SlotCount = 4;

    public readonly ItemDataListField CharacterList = new(), InventoryCategoryList = new(), InventoryList = new();
    public readonly BoolField ShowEmptyItemText = new();
    public readonly StringField InventoryLimitText = new(), AttackPointText = new(), VitalPointText = new();
    public readonly ButtonField StatInfoButton = new();
    public readonly GameControlHolderField Hero = new();

    /// <summary>The slots for weapon, vest, necklace and ring. Each also shows the scrolls for its kind.</summary>
    [FieldCapacity(SlotCount)] public readonly EquipSlot[] EquipmentSlots = Populate<EquipSlot>(SlotCount);

    public sealed class EquipSlot
    {
        public readonly BoolField ShowEmptySlot = new(), ShowEquipSlot = new(), ShowLevelUpImage = new();
        public readonly ButtonField EmptySlotButton = new(), Scroll = new();
        public readonly GameControlHolderField EquipItem = new();
        public readonly StringField ScrollCount = new();
    }
}

public sealed class MMInventoryScrollItemData : InventorySlotScrollItemData
{
    public bool IsEvolutionable { get; init; }
}

public sealed class MMInventoryScrollItem : JOVScrollItem<MMInventoryScrollItemData>
{
    public JOVGameControlHolder Holder = null!;

    protected override void Show(MMInventoryScrollItemData data)
    {
        // Loads the control first, because its proxy data is used right after without a null
        // check.
        Holder.DefaultLoad();
        var icon = ((ProxyData_GameControl_InventoryItemIcon)Holder.ControlProxyData!).ShowGear(data.ItemID);
        // ShowGear doesn't touch these two marks, so they are set for each row; otherwise an item
        // used for another row could keep the old ones.
        icon.ShowEquipped.Value = data.IsUsing;
        icon.ShowEvolution.Value = data.IsEvolutionable;
        icon.Button.Value = () => data.OnSelectAction?.Invoke(data);
    }
}
