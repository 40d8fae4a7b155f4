using System.Numerics;
using Kiv.Client.Match;
using Kiv.Engine.Drawing;
using Kiv.Engine.Ui;
using Kiv.Tables.Characters;
using Kiv.Tables.Economy.Growth;
using Kiv.Tables.Items;
using Kiv.Tables.Monster;
using Kiv.Tables.Skills;

namespace Kiv.Client.Widgets;

/// <summary>
/// The tooltip that all screens share. It appears beside the mouse pointer or the focused control. To use it, call one of the Open methods
/// when the player holds a <c>hold</c> button, and <see cref="CloseTooltip"/> when they release it. Resting the mouse or the focus on the
/// button counts as holding. For an id that isn't in the tables, nothing appears.
/// </summary>
public static class SharedTooltip
{
    private const UISlotType Slot = UISlotType.kGlobal_Tooltip;

    public static ProxyData_GameControl_Tooltip? GetProxy() => KivUIs.Instance.GetProxyBySlotType<ProxyData_GameControl_Tooltip>(Slot);

    public static void CloseTooltip() => KivUIs.Instance.InactivateSlot(Slot);

    public static void Unload() => KivUIs.Instance.UnloadUI(Slot);

    public static void OpenItemTooltip(int itemId, int itemCount)
    {
        if (ItemTable.GetTableRow(itemId) != null)
            OpenMMItemTooltip(itemId, itemCount);
    }

    /// <summary>Opens the tooltip even if the item isn't in the table.</summary>
    public static void OpenMMItemTooltip(int itemID, int itemCount)
    {
        var item = ItemTable.GetTableRow(itemID);
        Open(Translate(item?.Name), Translate(item?.Desc), icon => icon.SetItem(itemID, itemCount));
    }

    public static void OpenCoreTooltip(int coreID, int coreLevel)
    {
        if (CoreTable.GetTableRow(coreID) is { } core && ItemTable.GetTableRow(coreID) is { } item && coreLevel >= 1 && coreLevel <= core.AbilityValue.Length)
            Open(I18N.Get(item.Name), core.GetColoredCoreDescription(core.AbilityValue[coreLevel - 1]), icon => icon.SetCore(coreID));
    }

    /// <param name="leftTime">Null means that the emoji never expires.</param>
    public static void OpenEmoticonTooltip(int emoticonID, TimeSpan? leftTime = null)
    {
        if (EmojiBalloonController.EmojiList.FirstOrDefault(row => row.ID == emoticonID) is not { } emoji)
            return;
        var left = leftTime is not { } time ? I18N.Get("SHOP:WORD_SHELF_LIFE_PERMANENT")
            : time <= TimeSpan.Zero ? I18N.Get("SHOP:WORD_SHELF_LIFE_EXPIRED") : DateTimeUtility.LeftTimeToString(time);
        Open(Translate(emoji.BubbleTextKey), $"{I18N.Get("QUEST:WORD_REMAINING_TIME")} {left}", icon => icon.SetEmoticon(emoticonID));
    }

    public static void OpenSuperSkillTooltip(int skillId)
    {
        if (SkillDescriptionTable.GetTableRow(skillId) is { } skill)
            Open(I18N.Get(skill.Name), SteeringDevice.Describe(skill), icon => icon.SetSuperSkill(skillId));
    }

    public static void OpenGameItemTooltip(int skillId, bool canShowLockedReason)
    {
        if (SkillDescriptionTable.GetTableRow(skillId) is { } skill)
            Open(I18N.Get(skill.Name), I18N.Get(skill.Description), icon => icon.SetGameItem(skillId, canShowLockedReason));
    }

    public static void OpenCharacterTooltip(int characterId)
    {
        if (CharacterTable.GetTableRow(characterId) is { } character)
            Open(I18N.Get(character.DispName), I18N.Get(character.Desc), icon => icon.SetCharacter(characterId, 0));
    }

    public static void OpenPetTooltip(int petID, int petLevel)
    {
        if (PetTable.GetTableRow(petID) is not { } pet)
            return;
        Open(I18N.Get(pet.Name), null, icon => icon.SetGeneralItem(UIResourceWrapper.LoadPetSprite(petID), null, 0), tooltip =>
        {
            tooltip.ActivePetSkill.Value = true;
            foreach (var (index, set) in tooltip.PetSkills.Index())
                PetPopupHelper.SetPetSkill(set, petID, index + 1, petLevel);
        });
    }

    public static void OpenContentsTooltip(Sprite? sprite, string title, string desc) => Open(title, desc, icon => icon.SetContentsItem(sprite));

    public static void OpenUnlockedContentsTooltip(Sprite? sprite, string title, string desc) => Open(title, desc, icon => icon.SetUnlockContentsItem(sprite));

    public static void OpenMMAccountAddOnTooltip(int id)
    {
        if (MMAccountAddOnTable.GetTableRow(id) is { } row && MMAddOnTable.GetTableRow(row.AddOnID) is { } addOn)
            Open(I18N.Get(addOn.Name), I18N.Get(addOn.InGameDescription), icon => icon.SetMMAccountAddOn(id));
    }

    /// <summary>
    /// Returns the centre of a tooltip beside the pointer. The first place with enough room is used: above, left, right, or over the
    /// pointer. The y axis points upwards.
    /// </summary>
    public static Vector2 GetPlace(Vector2 pointer, Vector2 size, Vector2 view)
    {
        var gap = size.X / 10;
        var nearest = size / 2;
        var inside = Vector2.Max(nearest, Vector2.Min(pointer, view - nearest));
        return pointer.Y + size.Y + gap <= view.Y ? inside with { Y = pointer.Y + size.Y / 2 + gap }
            : pointer.X - size.X - gap >= 0 ? inside with { X = pointer.X - size.X / 2 - gap }
            : pointer.X + size.X + gap <= view.X ? inside with { X = pointer.X + size.X / 2 + gap }
            : inside;
    }

    /// <summary>
    /// Returns the centre of a tooltip beside a focused control. It appears above or below the control, or else beside it on the side of
    /// the view's middle.
    /// </summary>
    public static Vector2 GetPlace(Rect control, Vector2 size, Vector2 view)
    {
        var (gap, center) = (size.X / 10, control.Center);
        if (control.Top + size.Y + gap <= view.Y)
            center.Y = control.Top + size.Y / 2 + gap;
        else if (control.Bottom - size.Y - gap >= 0)
            center.Y = control.Bottom - size.Y / 2 - gap;
        else
            center.X = center.X > view.X / 2 ? control.Left - size.X / 2 - gap : control.Right + size.X / 2 + gap;
        var nearest = size / 2;
        return Vector2.Max(nearest, Vector2.Min(center, view - nearest));
    }

    /// <summary>Moves a tooltip beside the pointer or the focused control.</summary>
    /// <param name="frame">The part of the tooltip that is moved.</param>
    public static void SetTooltipPosition(ProxyData tooltip, ProxyData.JOVRectTransformField frame)
    {
        UiLayout.Rebuild(tooltip.Object.Get<UiRect>()!);
        var (screen, rect) = (tooltip.Host.Screen, frame.GetRect());
        var size = new Vector2(rect.Width, rect.Height);
        var place = GetPlace(tooltip.Host, size, screen.CanvasSize);
        frame.SetTranslateToScreenPosition(new Vector3(place * screen.CanvasScale, 0));
    }

    private static string Translate(string? key) => string.IsNullOrEmpty(key) ? "" : I18N.Get(key);

    private static void Open(string title, string? desc, Action<ProxyData_GameControl_CommonItem> setIcon, Action<ProxyData_GameControl_Tooltip>? more = null)
    {
        if (GetProxy() is not { } tooltip)
            return;
        KivUIs.Instance.ActivateSlot(Slot);
        tooltip.ActiveCharacterStat.Value = tooltip.ActivePetSkill.Value = false;
        tooltip.Title.Value = title;
        tooltip.Desc.Value = desc;
        tooltip.ActiveDesc.Value = desc != null;
        setIcon(tooltip.HolderIcon.ClearedIcon());
        more?.Invoke(tooltip);
        SetTooltipPosition(tooltip, tooltip.TransformField);
    }

    private static Vector2 GetPlace(Host host, Vector2 size, Vector2 view)
    {
        // The tooltip belongs beside the focused control only if the player holds that control. Otherwise it belongs beside the mouse.
        if (EventSystem.Current is not { ShowsFocus: true, Selected: { } selected }
            || selected.Get<JOVButtonEx>() is not { IsHeld: true } || selected.Get<UiRect>() is not { } control)
            return GetPlace(host.Screen.ToCanvas(host.Input.Touches is [.., var last] ? last.Position : host.Input.PointerPosition), size, view);
        var area = control.GetWorldArea();
        return GetPlace(area with { X = area.X + view.X / 2, Y = area.Y + view.Y / 2 }, size, view);
    }
}

public sealed class ProxyData_GameControl_Tooltip : ProxyData
{
    public const int PET_SKILL_MAX_COUNT = 3;

    public readonly JOVRectTransformField TransformField = new();
    public readonly GameControlHolderField HolderIcon = new();
    public readonly StringField Title = new(), Desc = new(), StringBalloonCount = new(), StringPower = new(), StringSpeed = new();
    public readonly BoolField ActiveDesc = new(), ActiveCharacterStat = new(), ActivePetSkill = new();
    [FieldCapacity(PET_SKILL_MAX_COUNT)] public readonly PetSkillSet[] PetSkills = Populate<PetSkillSet>(PET_SKILL_MAX_COUNT);
}

/// <summary>The tooltip that shows how many costumes of each class a player has. The profile screen fills and positions it.</summary>
public sealed class ProxyData_GameControl_CostumePointTooltip : ProxyData
{
    public readonly JOVRectTransformField TransformField = new();
    public readonly BoolField ShowCostumePointTooltip = new();
    public readonly StringField CostumeCountS = new(), CostumeCountA = new(), CostumeCountB = new(), CostumeCountC = new(), CostumeCountD = new();
}
