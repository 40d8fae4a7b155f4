using Kiv.Client.Hud;
using Kiv.Client.Rooms;
using System.Collections;
using Kiv.Client.Lobby;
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
using Kiv.Client.Widgets.Parts;
using Kiv.Client.Widgets.Popups;
using Kiv.Client.Widgets.Rows;
using Kiv.Client.Widgets.Tooltips;
using Kiv.Client.Widgets.TopBar;
using Kiv.Common;
using Kiv.Engine.Drawing;
using Kiv.Engine.Scene;
using Kiv.Protocol;
using Kiv.Tables;
using Kiv.Tables.Config;
using Kiv.Tables.Economy.Growth;
using Kiv.Tables.Economy.Rankings;
using Kiv.Tables.Economy.Rewards;
using Kiv.Tables.Items;
using Kiv.Tables.Match;
using Kiv.Tables.Menus;
using Kiv.Tables.Texts;
using R3;

namespace Kiv.Client.Results;

/// <summary>The result of a tutorial's match. The tutorial hands it over, waits for the level-up popup, starts the panel, and leads on from there.</summary>
[Stage(StageEnum.kGuideResult)]
public sealed class GameStageGuideResult : GameStage
{
    private readonly CompositeDisposable _held = [];
    private PanelImplResult? _panel;
    private PopupImplLevelUp? _levelUp;

    public bool IsLevelupPopupVisible => _levelUp is { IsShowing: true };

    public override void EnterStage(StageContext? context)
    {
        base.EnterStage(context);
        KivUIs.Instance.InactivateSlot(UISlotType.kGlobal_TopUserInfo);
        if (StageTutorials.Current is { } tutorials)
            StartRoutine(tutorials.Run(StageEnum.kGuideResult, _held));
    }

    public override void ExitStage()
    {
        base.ExitStage();
        _panel?.CloseIfOpen();
        _levelUp?.CloseIfOpen();
        (_panel, _levelUp) = (null, null);
        _held.Clear();
    }

    public void ApplyMatchResult(MatchResultData result)
    {
        SoundClipController.Instance.StopBGM();
        var (match, me) = (result.ToMatch(), result.MyPlayerInfo);
        (_panel, _levelUp) = (PanelImplResult.Create(match, this), new PopupImplLevelUp());
        StartRoutine(_levelUp.Present(me.PrevLevel, me.CurrentLevel, match.Primary.Character, match.Backdrop));
    }

    /// <summary>Shows the panel. The routine is done when the player has confirmed it to its end.</summary>
    public Routine PostProcesses() => StartRoutine(_panel!.Present());
}
