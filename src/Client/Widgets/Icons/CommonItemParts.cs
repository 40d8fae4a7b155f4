/*
 * Declares the view models that the common item icon fills, one for each kind of template, and two
 * abstract bases that inventory and shop icons also build on. Setting DedicatedCharacterID is
 * enough to load and show a character's tag, because the constructor hooks the field's change
 * event. The season number has no such hook: its text and its position are set separately, the
 * latter through UseSeasonTextProps.
 */
using System.Numerics;
using Kiv.Tables.Characters;
using Kiv.Tables.Items;
using static Kiv.Tables.Items.ItemTableEnums.ItemType3;

namespace Kiv.Client.Widgets;

/// <summary>An icon for an item that only one character can use. It shows that character's head.</summary>
public abstract class ProxyData_DedicatedIcon : ProxyData
{
    public readonly ProxyField<int> DedicatedCharacterID = new();
    public readonly SpriteField CharacterTag = new();
    public readonly BoolField CharacterTagActivation = new();

    /// <summary>
    /// An id without a row in the character table clears the sprite and hides the tag.
    /// </summary>
    protected ProxyData_DedicatedIcon() => DedicatedCharacterID.OnChangedEvent = id =>
    {
        var row = CharacterTable.GetTableRow(id);
        CharacterTag.Value = row == null ? null : UIResourceWrapper.LoadItemSlotCharacterTag(row.Name);
        CharacterTagActivation.Value = row != null;
    };
}

/// <summary>An icon that shows the number of the item's season.</summary>
public abstract class ProxyData_SeasonIcon : ProxyData_DedicatedIcon
{
    public readonly StringField SeasonText = new();
    public readonly JOVRectTransformField SeasonRectTransform = new();

    /// <summary>
    /// Type3 is cast without a check, so the item should be one whose Type3 is an equip region.
    /// </summary>
    public void UseSeasonTextProps(ItemTable.ItemData item) => UseSeasonTextProps((EPartsEquipRegion)item.Type3);

    public void UseSeasonTextProps(EPartsEquipRegion region)
    {
        var place = region == EPartsEquipRegion.kProps ? new Vector2(-1, -8) : new Vector2(0, 1);
        // The offset replaces x and y. The z is read back from the field first, so the depth stays
        // as it was.
        SeasonRectTransform.SetValue(JOVRectTransformField.ERectTransformCommand.kLocalPosition, new Vector3(place, SeasonRectTransform.GetLocalPosition().Z));
    }
}

public sealed class ProxyData_GameControl_CommonItem_General : ProxyData_DedicatedIcon
{
    public readonly SpriteField ItemSprite = new(), GradeBg = new();
    /// <summary>
    /// Grade is emptied whenever the icon is filled, and SetMMGeneralItem writes a letter into it
    /// afterwards.
    /// </summary>
    public readonly StringField Count = new(), Grade = new();
}

public sealed class ProxyData_GameControl_CommonItem_Costume : ProxyData_SeasonIcon
{
    public readonly SpriteField ItemSprite = new(), GradeBg = new();
    public readonly AnimatedImageField Animated = new();
    /// <summary>
    /// ActiveItemSprite and ActiveAnimated are set as opposites: a profile border is drawn by
    /// Animated, other costumes by ItemSprite.
    /// </summary>
    public readonly BoolField ActiveItemSprite = new(), ActiveAnimated = new(), ActiveExpiresOn = new();
    public readonly StringField ExpiresOn = new();
}

public sealed class ProxyData_GameControl_CommonItem_Character : ProxyData
{
    public readonly SpriteField ItemSprite = new(), StarSprite = new();
    public readonly BoolField ActiveLevel = new();
    public readonly StringField LevelText = new();
}

public sealed class ProxyData_GameControl_CommonItem_Skill : ProxyData
{
    public readonly SpriteField ItemSprite = new();
    /// <summary>
    /// True for super skills and false for skill tickets. SetMMAccountAddOn uses this model too,
    /// but sets neither this flag nor the count.
    /// </summary>
    public readonly BoolField ActiveSuperSkillFrame = new();
    public readonly StringField Count = new();
}

public sealed class ProxyData_GameControl_CommonItem_Contents : ProxyData
{
    public readonly SpriteField ItemSprite = new();
}

public sealed class ProxyData_GameControl_CommonItem_Core : ProxyData
{
    public readonly SpriteField CoreSprite = new();
}

public sealed class ProxyData_GameControl_CommonItem_Emoticon : ProxyData
{
    public readonly SpriteField EmoticonSprite = new();
}
