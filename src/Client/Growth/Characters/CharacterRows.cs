/*
 * Builds and shows the rows of three scroll lists: characters, body region tabs and inventory
 * slots. Each data class describes one row, and the item class paired with it copies that data
 * into its widgets in Show. A click travels back through the callback stored in the data, which
 * receives the row itself. ListAll makes the character rows from the character table and the
 * player's own data. ShowOwned fills an item icon from the item table and the inventory, and the
 * item popup and the bubble slots use it as well as the inventory rows here.
 */
using Kiv.Client.Widgets;
using Kiv.Tables.Characters;
using Kiv.Tables.Items;

namespace Kiv.Client.Growth;

/// <summary>A row for a character, with its grade and pieces. The row's id is the character's id.</summary>
public sealed class CharacterChangeScrollItemData : JOVScrollItemData
{
    /// <summary>
    /// The mode also decides which rows exist: ListAll keeps a guest character that is neither
    /// owned nor has pieces only in kSimpleMode.
    /// </summary>
    public enum EDisplayMode
    {
        /// <summary>
        /// Shows the grade of an owned character, and the effects for characters that can be
        /// acquired or upgraded.
        /// </summary>
        kDescriptionMode,

        /// <summary>Shows neither the grade nor effects.</summary>
        kSimpleMode,
    }

    public EDisplayMode DisplayMode { get; init; }
    public required CharacterData.CharacterInfo Info { get; init; }
    public bool IsOwned { get; init; }
    public bool ActiveUseObject { get; set; }
    public bool ActiveSelectFrame { get; set; }
    public bool ActiveAcquireFx { get; init; }

    /// <summary>Whether the keyboard focus can start here, because the player can unlock the character.</summary>
    public bool IsNextStep { get; set; }

    /// <summary>
    /// Receives the clicked row. When it is null, a click does nothing.
    /// </summary>
    public Action<CharacterChangeScrollItemData>? OnSelectCharacter { get; init; }

    public int CharacterID => Info.Id;

    /// <summary>
    /// All released characters in display order. Guest characters are left out until the player has a piece of them, except in Monster
    /// Mode.
    /// </summary>
    public static List<CharacterChangeScrollItemData> ListAll(EDisplayMode mode, int inUse, int selected, Action<CharacterChangeScrollItemData> onSelect)
    {
        var characters = DataManager.Characters;
        // The ids are sorted in place before the query runs, so the rows come out in display order
        // without a sort of their own.
        var ids = CharacterTable.Get()!.Keys.Where(characters.IsInVersionCharacter).ToList();
        characters.SortCharacterIdList(ids);
        return
        [
            .. from id in ids
               let info = characters.GetCharacterInfo(id)
               let isGuest = CharacterTable.GetTableRow(id)!.IsGuestStar
               where info != null && (characters.IsAvailableCharacter(id) || !isGuest || info.PieceCount > 0 || mode == EDisplayMode.kSimpleMode)
               select new CharacterChangeScrollItemData
               {
                   // DataIndex is the position among the sorted ids before the filter. With ids
                   // 10, 20, 30 and 20 left out, the rows get 0 and 2.
                   ContentsItemId = id, DataIndex = ids.IndexOf(id), DisplayMode = mode, Info = info, IsOwned = characters.IsAvailableCharacter(id),
                   ActiveUseObject = id == inUse, ActiveSelectFrame = id == selected, ActiveAcquireFx = !isGuest && info.IsAcquirable,
                   OnSelectCharacter = onSelect,
               },
        ];
    }
}

public sealed class CharacterChangeScrollItem : JOVScrollItem<CharacterChangeScrollItemData>
{
    public JOVButton Button = null!;
    public JOVImage Picture = null!;
    public JOVText CharacterGradeText = null!, CharacterPieceCountText = null!;
    public JOVSlider CharacterPieceSlider = null!;
    public SceneObject ActiveUseObject = null!, ActiveSelectFrame = null!, ActiveIconLock = null!, ActiveGrade = null!, ActiveAcquireFx = null!,
        ActiveUpgradeFx = null!;

    /// <summary>
    /// The handler reads Data when the click arrives, not when it is attached, so it reports the
    /// row that the widget holds at that moment.
    /// </summary>
    public override void Init() => Button.Clicked += () => Data.OnSelectCharacter?.Invoke(Data);

    /// <summary>
    /// Sets each widget on every call, including those that end up hidden, so nothing remains from
    /// a row shown earlier. A new widget needs a value for both cases here too.
    /// </summary>
    protected override void Show(CharacterChangeScrollItemData data)
    {
        var info = data.Info;
        var hasEffects = data.DisplayMode == CharacterChangeScrollItemData.EDisplayMode.kDescriptionMode;
        Button.IsDefault = data.IsNextStep;
        Picture.Sprite = UIResourceWrapper.LoadCharacterSprite(info.Id);
        Picture.Color = data.IsOwned ? Color.White : PieceGauge.NotOwned;
        CharacterGradeText.Text = $"{info.Grade}";
        ActiveUseObject.ActiveSelf = data.ActiveUseObject;
        ActiveSelectFrame.ActiveSelf = Button.IsChosen = data.ActiveSelectFrame;
        ActiveIconLock.ActiveSelf = !data.IsOwned;
        // The grade text is written above in both modes. Only this flag hides it, for a character
        // that isn't owned or in kSimpleMode.
        ActiveGrade.ActiveSelf = hasEffects && data.IsOwned;
        ActiveAcquireFx.ActiveSelf = hasEffects && data.ActiveAcquireFx;
        // Unlike the acquire effect, which ListAll works out in advance, this is read from the
        // character's info each time the row is shown.
        ActiveUpgradeFx.ActiveSelf = hasEffects && info.IsUpgradable;
        (CharacterPieceSlider.Value, CharacterPieceCountText.Text) = PieceGauge.Of(info.PieceCount, info.UpgradePieceCount, info.Grade >= info.MaxGrade);
    }
}

/// <summary>A tab for one region of the body. The row's id is the region's number.</summary>
public sealed class DecorateCharacterMenuScrollItemData : JOVScrollItemData
{
    /// <summary>
    /// Ends up in Button.IsChosen, so true marks the tab as the chosen one.
    /// </summary>
    public bool Enable { get; init; }
    public string MenuName { get; init; } = "";
    public bool IsNewitemAdded { get; init; }
    public Action<DecorateCharacterMenuScrollItemData>? OnSelectMenu { get; init; }
}

public sealed class DecorateCharacterMenuScrollItem : JOVScrollItem<DecorateCharacterMenuScrollItemData>
{
    public JOVButton Button = null!;
    public JOVText Label = null!;
    public SceneObject NewTag = null!;

    public override void Init() => Button.Clicked += () => Data.OnSelectMenu?.Invoke(Data);

    protected override void Show(DecorateCharacterMenuScrollItemData data)
    {
        Button.IsChosen = data.Enable;
        Label.Text = data.MenuName;
        NewTag.ActiveSelf = data.IsNewitemAdded;
    }
}

public sealed class InventorySlotScrollItem : JOVScrollItem<InventorySlotScrollItemData>
{
    public JOVGameControlHolder Holder = null!;

    /// <summary>
    /// DefaultLoad comes first because the icon's proxy data is read from the loaded control.
    /// ShowOwned changes nothing for an ID that isn't in the item table, but the two flags after it
    /// are set even then.
    /// </summary>
    protected override void Show(InventorySlotScrollItemData data)
    {
        Holder.DefaultLoad();
        var icon = (ProxyData_GameControl_InventoryItemIcon)Holder.ControlProxyData!;
        icon.ShowOwned(data.ItemID, () => data.OnSelectAction?.Invoke(data));
        (icon.ShowEquipped.Value, icon.ShowNewTag.Value) = (data.IsUsing, data.IsNew);
    }
}

internal static class InventoryIconExtension
{
    /// <summary>The time until the part expires, which is negative afterwards; null for a permanent part.</summary>
    public static TimeSpan? TimeLeft(this InventoryData.EquipmentItem? part) =>
        part is { CanExpire: true } ? ServerTime.Until(part.ExpiresOn) : null;

    /// <summary>
    /// Fills the icon for an item, whether or not the player has a part for it. An ID without a
    /// table row leaves the icon untouched, so callers that reuse icons must hide it themselves. A
    /// null onClick leaves the icon without an action.
    /// </summary>
    public static void ShowOwned(this ProxyData_GameControl_InventoryItemIcon icon, int itemId, Action? onClick)
    {
        if (ItemTable.GetTableRow(itemId) is not { } item)
            return;
        icon.IconImage.Value = UIResourceWrapper.LoadItemSprite(itemId);
        icon.Grade.Value = item.Grade;
        icon.DedicatedCharacterID.Value = item.Type2;
        // Season numbers start at 1 here; anything lower gives an empty text.
        icon.SeasonText.Value = item.SeasonNo < 1 ? "" : $"{item.SeasonNo}";
        icon.Button.Value = onClick;
        icon.UseSeasonTextProps(item);
        // A comparison with null is false, so a permanent or missing part shows neither mark.
        // Exactly zero counts as expired, while two hours left shows the remaining time.
        var left = DataManager.Inventory.GetPartItemById(itemId).TimeLeft();
        icon.ShowExpired.Value = left <= TimeSpan.Zero;
        icon.ShowRemainingTime.Value = left > TimeSpan.Zero;
        icon.RemainingTimeText.Value = left > TimeSpan.Zero ? DateTimeUtility.LeftTimeToString(left.Value) : "";
    }
}
