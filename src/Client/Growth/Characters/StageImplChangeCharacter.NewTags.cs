using Kiv.Tables.Items;
using static Kiv.Tables.Items.ItemTableEnums.ItemType3;

namespace Kiv.Client.Growth;

// Marks the items that the player hasn't looked at yet. The marks last until the program ends or another player logs in.
public sealed partial class StageImplChangeCharacter
{
    private readonly HashSet<int> _newItems = [];

    /// <summary>The new items of the chosen region. They keep their marks until the player chooses another region.</summary>
    private readonly HashSet<int> _justSeenItems = [];

    /// <summary>Whether the chosen region keeps its mark until the player leaves it. The region that a tab opens with has none.</summary>
    private bool _hasNewsInRegion;

    /// <summary>
    /// The first bubble slot that an upgrade has unlocked and that the player hasn't seen yet. The key is the character's id.
    /// </summary>
    private readonly Dictionary<int, int> _firstNewBalloonSlot = [];

    public override void InitializeOnce()
    {
        Inventory.CustomData.NewMarkParts.OnChanged += OnUpdateNewMarkParts;
        Server.PlayerChanged += _newItems.Clear;
        Server.PlayerChanged += _justSeenItems.Clear;
        Server.PlayerChanged += _firstNewBalloonSlot.Clear;
        Server.PlayerChanged += _regions.Clear;
    }

    public int CountNews() => _newItems.Count(id => Inventory.GetPartItemById(id) != null && ItemTable.GetTableRow(id)!.Type2 is var owner
        && (owner == 0 || owner == CharacterInUse)) + (_firstNewBalloonSlot.ContainsKey(CharacterInUse) ? 1 : 0);

    /// <summary>Clears an item's "new" mark. Used by shops that have already equipped the item.</summary>
    public void RemoveNewItem(int itemId)
    {
        _newItems.Remove(itemId);
        Lobby.MarkAsUpdateLobbyUI();
    }

    private void OnUpdateNewMarkParts((List<PbAddedItem>? Items, bool IsNew) change)
    {
        var ids = (change.Items ?? []).Select(added => added.item.item_id).Where(id => ItemTable.GetItemType(id) == EItemType1.kEquip);
        if (change.IsNew)
            _newItems.UnionWith(ids);
        else
            _newItems.ExceptWith(ids);
        Lobby.MarkAsUpdateLobbyUI();
    }

    private IEnumerable<int> NewItemsOf(EPartsEquipRegion region) => OwnedItemsOf(region).Select(item => item.ID).Where(_newItems.Contains);

    private void SeeNewItemsOf(EPartsEquipRegion region)
    {
        _justSeenItems.UnionWith(NewItemsOf(region));
        _newItems.ExceptWith(_justSeenItems);
    }

    private void RefreshNewTag()
    {
        foreach (var tab in Enum.GetValues<EChangeCharacterTabType>())
        {
            _view.NewTags[(int)tab].Value = tab == EChangeCharacterTabType.kStatus ? Characters.IsNewCharacter
                : RegionsOf(tab).SelectMany(NewItemsOf).Any()
                    || (tab == EChangeCharacterTabType.kBubble && _firstNewBalloonSlot.ContainsKey(SelectedCharacterID));
        }
    }
}
