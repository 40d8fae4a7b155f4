/*
 * Shows one item in a popup and offers what the opening screen allows: buying it, or equipping,
 * improving and selling it. The base class opens the view and fills in the description, then calls
 * SetButtons for the part that differs. A subclass supplies the item through ItemID and must call
 * Refresh itself once its fields are set. The equipment screen calls Refresh again after changes,
 * so everything drawn here has to be repeatable.
 */
using Kiv.Client.Widgets;
using Kiv.Tables.Characters;
using Kiv.Tables.Items;
using Kiv.Tables.Monster;
using static Kiv.Client.MonsterMode.MMInventoryHelper;

namespace Kiv.Client.MonsterMode;

/// <summary>Describes an item, which is usually a piece of equipment. The buttons depend on the screen that opened the popup.</summary>
public abstract class PopupImplMMItemTooltip : PopupImpl<AllowBackBtn>
{
    /// <summary>
    /// The tier that unlocks the first extra ability; each further one needs one tier more. A piece
    /// of tier 4 has the first two open (4 &gt;= 3, 4 &gt;= 4) and the third locked (4 &lt; 5).
    /// </summary>
    private const int FirstExtraTier = 3;

    /// <summary>
    /// Refresh isn't called here, because it reads ItemID and SetButtons of the subclass, whose
    /// constructor body hasn't run yet. The black market popup would still have a null product.
    /// </summary>
    protected PopupImplMMItemTooltip(UISlotType slot) : base(slot)
    {
        View = Open<ProxyData_MMItemTooltip>();
        View.CloseButton.Value = Unload;
    }

    protected ProxyData_MMItemTooltip View { get; }

    protected abstract int ItemID { get; }

    public void Refresh()
    {
        // Without a table row, for instance when the piece has left the inventory and ItemID has
        // become 0, the popup keeps what it last showed.
        if (ItemTable.GetTableRow(ItemID) is not { } item)
            return;
        View.ItemHolder.ShowGear(ItemID);
        View.ItemNameText.Value = I18N.Get(item.Name);
        View.ItemDescText.Value = I18N.Get(item.Desc);
        var row = MMPartsTable.GetTableRow(ItemID);
        View.IsGear.Value = row != null;
        if (row != null)
            ShowAbilities(row);
        SetButtons(row);
    }

    /// <summary>
    /// Runs last in Refresh, so it may overwrite what the description has put on the icon. The row
    /// is null for an item that isn't equipment.
    /// </summary>
    protected abstract void SetButtons(MMPartsTable.MMPartsData? row);

    private void ShowAbilities(MMPartsTable.MMPartsData row)
    {
        View.LevelText.Value = I18N.Format("MM_BARRACK:WORD_EQUIP_INFO_LEV", row.Level, row.MaxLevel);
        View.AbilityText.Value = string.Join('\n', GetBaseSpecificationStrings(row));
        // The order B, A, S has to match the order of the sets in the view, since the lock is
        // worked out from the position alone. An add-on of 0 hides its set.
        foreach (var (index, (set, addOn)) in View.ExtraAbilitySets.Zip([row.AddOnTierB, row.AddOnTierA, row.AddOnTierS]).Index())
        {
            set.EnableRoot.Value = addOn != 0;
            set.AbilityText.Value = GetAddOnItemDescription(addOn);
            set.EnableLockImage.Value = row.Tier < FirstExtraTier + index;
        }
        // A single 0 in EnableCharacter hides the whole group of character signs.
        View.EnableValidCharacterRoot.Value = !row.EnableCharacter.Contains(0);
        // Goes over the signs, not over the characters, so that unused signs are cleared: past the
        // end of EnableCharacter the ID is 0, which finds no character. With two characters the
        // third sign becomes null.
        foreach (var (index, sign) in View.ValidCharacters.Index())
            sign.Value = CharacterTable.GetTableRow(row.EnableCharacter.ElementAtOrDefault(index)) is { } wearer
                ? UIResourceWrapper.LoadItemSlotCharacterTag(wearer.Name) : null;
    }
}

public sealed class PopupImplMMItemToolTipForBlackMarket : PopupImplMMItemTooltip
{
    private readonly PbBlackMarketProduct _product;

    /// <summary>
    /// The purchase button runs both actions in this order: the popup closes first, then the
    /// caller's purchase starts.
    /// </summary>
    public PopupImplMMItemToolTipForBlackMarket(PbBlackMarketProduct product, Action onClickPurchase)
        : base(UISlotType.kMMEquipment_ItemTooltipPopupForBlackMarket)
    {
        (_product, View.PurchaseButton.Value) = (product, Unload + onClickPurchase);
        Refresh();
    }

    protected override int ItemID => _product.reward_item_id;

    protected override void SetButtons(MMPartsTable.MMPartsData? row)
    {
        View.EnableButtonGroupForBlackMarket.Value = true;
        // The amount takes the place of the level on the icon. Refresh has already drawn the icon,
        // so the text set here is the one that stays.
        if (_product.reward_item_amount > 1)
            View.ItemHolder.ShowGear(ItemID).LevelText.Value = $"{_product.reward_item_amount}";
        View.PurchaseButton.Enable = !_product.is_sold_out;
        View.Price.Show(MoneyOf(_product.price_item_id), _product.price, isOwed: false);
    }
}

public sealed class PopupImplMMItemToolTipForEquipmentManagement : PopupImplMMItemTooltip
{
    private readonly StageImplMMEquipmentManagement _screen;
    private readonly int _itemIdx;

    public PopupImplMMItemToolTipForEquipmentManagement(StageImplMMEquipmentManagement screen, int itemIdx) : base(UISlotType.kMMEquipment_ItemTooltipPopup)
    {
        (_screen, _itemIdx) = (screen, itemIdx);
        Refresh();
    }

    /// <summary>
    /// Looked up by index on each read, so a piece whose item_id has changed shows its new data at
    /// the next Refresh. It is 0 once the piece is gone.
    /// </summary>
    protected override int ItemID => Item?.item_id ?? 0;

    private PbItem? Item => DataManager.MonsterModeInventory.GetPartsItem(_itemIdx);

    private static int Character => DataManager.MMUser.ServerData.CurrentCharacterId;

    protected override void SetButtons(MMPartsTable.MMPartsData? row)
    {
        if (row == null)
            return;
        // Only the chosen character counts here. A piece that another character wears still gets
        // the equip button.
        var isWorn = Wears(Character, _itemIdx);
        View.EnableButtonGroupForEquipmentManagement.Value = true;
        View.EnableEquipButton.Value = !isWorn;
        View.EnableRemoveButton.Value = isWorn;
        // Exactly one of the two improvement buttons is visible: the tier button in the evolution
        // state, the level button otherwise. Both are disabled when NextID is 0, as there is
        // nothing to grow into.
        View.EnableUpgradeButton.Value = row.IsEvolutionState;
        View.EnableLevelupButton.Value = !row.IsEvolutionState;
        View.EquipButton.Value = () => Change(isEquip: true);
        View.RemoveButton.Value = () => Change(isEquip: false);
        View.SellButton.Value = () => OnSell(row);
        View.LevelupButton.Value = () => _screen.Own(new PopupImplMMLevelupEquipment(_screen, row, _itemIdx));
        View.UpgradeButton.Value = () => _screen.Own(new PopupImplMMUpgradeEquipment(_screen, row, _itemIdx));
        View.EquipButton.Enable = row.CanWear(Character);
        View.LevelupButton.Enable = row.NextID != 0;
        View.UpgradeButton.Enable = row.NextID != 0;
    }

    /// <summary>
    /// The popup closes only after the server has agreed; after a refusal it stays open and the
    /// screen isn't redrawn.
    /// </summary>
    private void Change(bool isEquip) => Equip(Item!, isEquip, () =>
    {
        CloseIfOpen();
        _screen.Refresh();
    });

    private void OnSell(MMPartsTable.MMPartsData row) =>
        MMOutgameHelper.Ask(I18N.Format("MM_BARRACK:MSG_POPUP_SELL_EQUIPMENT", row.SellingRewardCount, I18N.Get(row.Name)), () =>
        {
            // Asked after the first confirmation, and for all characters, since a sale also takes
            // the piece from a character who isn't chosen at the moment.
            if (IsEquiped(_itemIdx))
                MMOutgameHelper.Ask(I18N.Get("MM_POPUP:MSG_SELL_EQUIPPED"), () => Sell(takesOff: true), isLoss: true);
            else
                Sell(takesOff: false);
        }, isLoss: true);

    private void Sell(bool takesOff)
    {
        Unload();
        // ItemID comes from the inventory and not from the view, so it can still be read after
        // Unload. It has to be read before the reply, which may remove the piece.
        var request = new CSMMSellingItem { sell_items = { new() { item_id = ItemID, item_index = _itemIdx } }, force_unequip = takesOff };
        KivGameServerManager.Instance.SendCSSCMMSellingItem(request, reply =>
        {
            if (reply.result.Succeeded(2))
                new PopupImplCommonReward(reply.rewards).Show();
            _screen.Refresh();
        });
    }
}

public sealed class ProxyData_MMItemTooltip : ProxyData
{
    public const int MAX_SIZE_VALID_CHARACTER = 3, MAX_SIZE_EXTRA_ABILITY_SET = 3;

    public readonly GameControlHolderField ItemHolder = new();
    public readonly StringField ItemNameText = new(), ItemDescText = new(), LevelText = new(), AbilityText = new();
    public readonly BoolField IsGear = new(), EnableValidCharacterRoot = new();
    public readonly BoolField EnableButtonGroupForEquipmentManagement = new(), EnableButtonGroupForBlackMarket = new(),
        EnableLevelupButton = new(), EnableUpgradeButton = new(), EnableEquipButton = new(), EnableRemoveButton = new();
    public readonly ButtonField CloseButton = new(), SellButton = new(), LevelupButton = new(), UpgradeButton = new(), EquipButton = new(),
        RemoveButton = new(), PurchaseButton = new();
    [FieldCapacity(MAX_SIZE_VALID_CHARACTER)] public readonly SpriteField[] ValidCharacters = Populate<SpriteField>(MAX_SIZE_VALID_CHARACTER);
    [FieldCapacity(MAX_SIZE_EXTRA_ABILITY_SET)] public readonly ExtraAbilitySet[] ExtraAbilitySets = Populate<ExtraAbilitySet>(MAX_SIZE_EXTRA_ABILITY_SET);

    public PriceTag Price { get; set; } = null!;

    public sealed class ExtraAbilitySet
    {
        public readonly BoolField EnableRoot = new(), EnableLockImage = new();
        public readonly StringField AbilityText = new();
    }
}
