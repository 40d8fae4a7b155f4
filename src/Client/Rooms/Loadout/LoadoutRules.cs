using System.Collections;
using System.Numerics;
using Kiv.Client.Hud.Dev;
using Kiv.Client.Models;
using Kiv.Client.Net;
using Kiv.Client.Stages;
using Kiv.Client.Ui.Framework.Binding;
using Kiv.Client.Ui.Framework.Controls;
using Kiv.Client.Ui.Framework.Lists;
using Kiv.Client.Ui.Framework.Root;
using Kiv.Client.Ui.Framework.Texts;
using Kiv.Client.Util;
using Kiv.Client.Util.Sound;
using Kiv.Client.View.Mesh;
using Kiv.Client.Widgets;
using Kiv.Client.Widgets.Boxes;
using Kiv.Client.Widgets.Characters;
using Kiv.Client.Widgets.Help;
using Kiv.Client.Widgets.Parts;
using Kiv.Client.Widgets.Popups;
using Kiv.Client.Widgets.Rows;
using Kiv.Client.Widgets.Tooltips;
using Kiv.Client.Widgets.TopBar;
using Kiv.Client.Widgets.Unlocks;
using Kiv.Common;
using Kiv.Engine.Drawing;
using Kiv.Engine.Input;
using Kiv.Engine.Scene;
using Kiv.Engine.Ui;
using Kiv.Protocol;
using Kiv.Tables.Characters;
using Kiv.Tables.Chat;
using Kiv.Tables.Economy;
using Kiv.Tables.Economy.Growth;
using Kiv.Tables.Guides;
using Kiv.Tables.Items;
using Kiv.Tables.Match;
using Kiv.Tables.Skills;
using Kiv.Tables.Texts;
using R3;

namespace Kiv.Client.Rooms;

/// <summary>What a room lets its players take along.</summary>
/// <param name="CountsItems">Whether basic skills cost a ticket, so that their stock is shown and must do.</param>
public sealed record LoadoutRules(bool HasSuperSkill, bool HasPet, bool HasCores, bool CountsItems, Func<int, bool> IsBanned)
{
    /// <summary>Outside any room.</summary>
    public static readonly LoadoutRules Everything = new(true, true, true, true, _ => false);

    public static bool AllowsSuperSkill(GameMode mode, bool isScoring) =>
        isScoring ? GameModesTable.GetTableRow((int)mode)?.AcceptedBroughtSuperSkill == true : mode.IsSuperSkillEnabled();

    public static LoadoutRules Of(GameMode mode, bool isScoring)
    {
        var row = GameModesTable.GetTableRow((int)mode) ?? new();
        var isClassic = mode == GameMode.GM_21_CLASSIC_3V3;
        return isScoring
            ? new(row.AcceptedBroughtSuperSkill, row.AcceptedBroughtPet, row.AcceptedBroughtCore && !isClassic, true, _ => false)
            : new(mode.IsSuperSkillEnabled(), mode.IsPetEnabled(), !isClassic, !mode.IsCustomType(), id => PlayerLabels.IsBanned(mode, id));
    }
}

/// <summary>What the quick menu shows as chosen.</summary>
public readonly record struct StInitData(int Level, int CharacterID, int? PetID, int SuperSkill, int SuperSkillLv, int GameItemSlot1, int GameItemSlot2)
{
    public static StInitData Of(PlayerSlotData? slot) => slot == null ? default
        : new(slot.UserLevel, slot.Character.Id, slot.Character.PetID, slot.Skill.SuperSkill, slot.Skill.SuperSkillLevel, slot.Skill.Slot1, slot.Skill.Slot2);
}
