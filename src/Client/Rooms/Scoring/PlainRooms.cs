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

/// <summary>The room of the ordinary modes. The lobby sends nobody here at present: all searches end in the scoring room.</summary>
[Stage(StageEnum.kMatchingRoom)]
public class GameStageNormalMatchingRoom : GameStageBaseMatching
{
    private UISlotType _slot;

    protected override UISlotType MainProxySlot => _slot;
    protected virtual int HelpPage => GameModesTable.GetTableRow((int)Room.Mode)?.EncyclopediaID ?? 0;

    public override void EnterStage(StageContext? context)
    {
        var isDuel = GameModesTable.GetTableRow((int)Room.Mode)?.Use1vs1UI == true;
        _slot = isDuel ? UISlotType.kMatchingRoom_1vs1Normal_Main : UISlotType.kMatchingRoom_Standard_Main;
        base.EnterStage(context);
    }

    protected override void Initialize()
    {
        var menu = MainProxy.GetQuickSlotsProxy();
        ComponentList.AddRange([new QuickSlotsComponent(menu), new MatchButtonsComponent(menu)]);
        var kind = GameModesTable.GetTableRow((int)Room.Mode)?.ModeType == 1 ? "COMMON:WORD_STANDARD" : "COMMON:WORD_ARCADE";
        RoomTopBar.Show(StringUtility.ToDisplayName((int)Room.Mode), helpPage: HelpPage);
        MainProxy.ShowMode(Room.Mode);
        MainProxy.MajorMatchTypeLabel.Value = I18N.Get(kind);
        MainProxy.ShowMap(Room.MapId);
    }
}

/// <summary>The room of the survival modes, to which the lobby sends nobody either.</summary>
[Stage(StageEnum.kSurvivalMatchingRoom)]
public sealed class GameStageSurvivalMatchingRoom : GameStageNormalMatchingRoom
{
    protected override UISlotType MainProxySlot => UISlotType.kMatchingRoom_Survival_Main;
    protected override int HelpPage => 10020;
}
