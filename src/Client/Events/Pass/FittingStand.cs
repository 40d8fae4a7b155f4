/*
 * Dresses a preview character in rewards and plays its emotions. TryOn picks the character and
 * either lets it wear items through Wear or perform through Emote; both end in Dress, which draws
 * it and records the outfit. The record and the walking flag are static, so they outlive the
 * short-lived instances that callers create, and ShowLast can rebuild the same look on another
 * holder until Forget clears the record.
 */
using Kiv.Client.Widgets;
using Kiv.Tables.Characters;
using Kiv.Tables.Items;
using static Kiv.Client.Figures.JOVMeshCharacter;
using static Kiv.Client.Widgets.ProxyData_GameControl_PlayerSlot_DecorationSet;
using static Kiv.Tables.Items.ItemTableEnums.ItemType3;

namespace Kiv.Client.Events;

/// <summary>Shows a character that wears the rewards of the pass.</summary>
internal sealed class FittingStand(ProxyData.GameControlHolderField holder)
{
    /// <summary>
    /// Holds copies of the lists made in Dress. Null means that nothing has been shown since
    /// Forget, and ShowLast then falls back to the player's own character.
    /// </summary>
    private static (int Character, List<int> Parts, List<int> Balloons)? _last;
    private static bool _walks;

    private ProxyData_GameControl_PlayerSlot Slot => holder.GetProxyData<ProxyData_GameControl_PlayerSlot>()!;

    private ProxyData_GameControl_PlayerSlot_DecorationSet Stand => Slot.HolderDecorationSet.GetProxyData<ProxyData_GameControl_PlayerSlot_DecorationSet>()!;

    private static int CurrentCharacter => DataManager.Characters.ServerData.CurrentCharacterID;

    public static bool CanShow(int itemId) => ItemTable.GetItemType(itemId) is EItemType1.kEquip or EItemType1.kEmoticon;

    /// <summary>
    /// An item without a table row fails the pattern and counts as no balloon.
    /// </summary>
    public static bool IsBalloon(int itemId) => ItemTable.GetTableRow(itemId) is { Type1: (int)EItemType1.kEquip, Type3: (int)EPartsEquipRegion.kBubble };

    /// <summary>Forgets what the character wore on the screen before.</summary>
    public static void Forget() => _last = null;

    public void ShowPlayer()
    {
        _walks = false;
        ShowAsOwned(CurrentCharacter);
    }

    /// <summary>Shows the character as the tab before has left it.</summary>
    public void ShowLast()
    {
        if (_last is var (character, parts, balloons))
        {
            Dress(character, parts, balloons);
            // Follows Dress because the gait is not part of _last and must be applied to the
            // character just shown.
            Walk(_walks);
        }
        else
        {
            ShowPlayer();
        }
    }

    /// <param name="isSilent">True if another character plays the sound of an emotion at the same time.</param>
    /// <returns>Whether the player owns the character on which the reward is shown.</returns>
    public bool TryOn(ItemCount clicked, IEnumerable<ItemCount> set, bool isSilent = false)
    {
        var items = set.Select(item => item.ItemID).ToList();
        // The first item made for one character decides. Items with the dedicated characters 0, 12
        // and 7 give 12; if all give 0 or have no row, the player's current character is used.
        var character = items.Select(id => ItemTable.GetTableRow(id)?.GetDedicatedCharacterID() ?? 0).FirstOrDefault(id => id > 0, CurrentCharacter);
        // An emotion is performed in the character's own clothes. A clicked balloon is shown
        // alone; any other item brings the whole set.
        if (ItemTable.GetItemType(clicked.ItemID) == EItemType1.kEmoticon)
            Emote(character, clicked.ItemID, isSilent);
        else
            Wear(character, IsBalloon(clicked.ItemID) ? [clicked.ItemID] : items);
        return DataManager.Characters.IsAvailableCharacter(character);
    }

    private void ShowAsOwned(int character)
    {
        // Without local data for the character, it is shown with no parts and no balloons.
        var own = DataManager.Characters.GetLocalCharacterData(character);
        Dress(character, own?.PartIDs ?? [], own?.BalloonIDs);
    }

    private void Wear(int character, List<int> items)
    {
        Dress(character, items.Where(id => !IsBalloon(id)), items.Where(IsBalloon));
        // One item with an after-image is enough to make the character walk. Items without a row
        // in the part table do not count.
        Walk(items.Exists(id => CharacterPartTable.GetTableRow(id)?.IsAfterImageEffect == true));
    }

    /// <summary>Makes the character walk or stand. The trail of some equipment is only visible while the character walks.</summary>
    private void Walk(bool walks)
    {
        _walks = walks;
        Stand.CharacterAncAnimator.SendTriggerCondition(walks ? KEY_CHARACTER_ANC_ANIM_WALK : KEY_CHARACTER_ANC_ANIM_STAND);
        Stand.GetDecoration().GetCharacter()?.SetDefaultAnimation(walks ? EState.kWalk : EState.kStand, ignorePrevious: true);
    }

    private void Dress(int character, IEnumerable<int> parts, IEnumerable<int>? balloons)
    {
        // Copies the sequences, since Wear passes lazy queries and the record must last longer
        // than this call.
        _last = (character, [.. parts], [.. balloons ?? []]);
        var decoration = Stand.GetDecoration();
        decoration.PictureSideKey = "Preview:BubblePass_RenderTextureSize";
        decoration.Show(
            character, parts, balloons, DataManager.Pet.CustomData.EquipedPetId, DataManager.Characters.GetLocalCharacterData(character)?.GetColorIndex());
    }

    private void Emote(int character, int itemId, bool isSilent)
    {
        ShowAsOwned(character);
        // If the item has no emoji, the character stays dressed but does nothing. A name that is
        // no EState skips only the pose; the balloon still appears.
        if (InventoryData.EmoticonItemInfo.FindEmoji(itemId) is not { } emoji)
            return;
        if (Enum.TryParse<EState>(emoji.AnimationState, ignoreCase: true, out var pose))
            Stand.GetDecoration().PlayAnimation(pose);
        Slot.HolderChatBubbleSet.GetProxyData<ProxyData_GameControl_PlayerSlot_ChatBubbleSet>()?.OnEventShowEmoticonAll
            .Invoke(EmojiBalloonController.BalloonDirection.kNoDirection, emoji.CharacterID, emoji.EmojiID, !isSilent);
    }
}
