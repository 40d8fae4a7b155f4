using Kiv.Client.Widgets;
using Kiv.Tables.Items;
using static Kiv.Tables.Economy.Shops.ShopTable;

namespace Kiv.Client.Shops;

/// <summary>The goods that the shop's character is wearing. Each part of the body has at most one.</summary>
public sealed class FittingRoom
{
    public event Action? Changed;

    public List<ShopData> CurrentPreviewEquips { get; } = [];

    /// <summary>The purchases that the player has put on. The character keeps wearing them until the shop closes.</summary>
    public HashSet<int> Bought { get; } = [];

    public IEnumerable<int> Items => CurrentPreviewEquips.Select(row => row.ItemID);

    /// <inheritdoc cref="ShopUtil.GetCostumePoint"/>
    public int GetCostumePoint(bool isGift) => CurrentPreviewEquips.Sum(row => ShopUtil.GetCostumePoint(row, isGift));

    /// <summary>The functions for a purchase popup. When the player unticks a line, the character takes the goods off.</summary>
    public PopupImplBaseShop.PurchaseActionParameter Hooks => new()
    {
        GetPreviewEquips = () => CurrentPreviewEquips,
        Keeps = Bought.Contains,
        PurchasePopupCheckAction = line => Set(line.ShopDescData, line.ActiveGoods),
    };

    public void Set(ShopData goods, bool isOn)
    {
        if (isOn)
            PutOn(goods);
        else
            TakeOff(goods);
    }

    /// <summary>Puts the goods on. A set replaces everything else.</summary>
    public void PutOn(ShopData goods)
    {
        var pieces = ShopUtil.GetItemIds(goods);
        if (pieces.Count > 1)
            CurrentPreviewEquips.Clear();
        PutOn(pieces);
    }

    /// <summary>Puts single pieces on. Each replaces only the goods at the same part of the body.</summary>
    public void PutOn(List<ShopData> goods)
    {
        var pieces = goods.FindAll(piece => DataTableWrapper.IsWearableItem(piece.ItemID));
        var wearer = pieces.Select(static piece => piece.CharacterID).Where(static id => id != 0).DefaultIfEmpty().Min();
        pieces.RemoveAll(IsForAnother);
        CurrentPreviewEquips.RemoveAll(worn => IsForAnother(worn) || pieces.Exists(piece => PlaceOf(piece.ItemID) == PlaceOf(worn.ItemID)));
        CurrentPreviewEquips.AddRange(pieces);
        Changed?.Invoke();

        // If a set has pieces for several characters, only one of the characters can be shown.
        bool IsForAnother(ShopData row) => wearer != 0 && row.CharacterID != 0 && row.CharacterID != wearer;
    }

    public void TakeOff(ShopData goods)
    {
        CurrentPreviewEquips.RemoveAll(ShopUtil.GetItemIds(goods).Contains);
        Changed?.Invoke();
    }

    public void ResetAction()
    {
        CurrentPreviewEquips.Clear();
        Changed?.Invoke();
    }

    private static (int, int) PlaceOf(int itemId) => ItemTable.GetTableRow(itemId) is { } item ? (item.Type1, item.IsPartsItem() ? item.Type3 : 0) : default;
}
