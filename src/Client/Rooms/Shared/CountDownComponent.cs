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

/// <summary>The time until the start. In its last seconds the quick menu makes way for large digits; a start that is called off brings it back.</summary>
public sealed class CountDownComponent(ProxyData_BaseMatchingRoom view) : BaseMatchingComponent
{
    public override void Init() => view.GetQuickSlotsProxy().EnableRoot.Value = true;

    public override void OnRefresh(MatchDataContainer data)
    {
        if (data.PlayerCount >= data.Mode.PlayerCount())
            view.EnableWaitingUserMessage.Value = false;
    }

    public override void OnCountDown(MatchData.StMatchCountDown countdown) => Show(countdown, IsCommitted(countdown));

    public override void OnMatchStart() => view.EnableRemainedTime.Value = view.GetQuickSlotsProxy().EnableRoot.Value = false;

    public void Show(MatchData.StMatchCountDown countdown, bool isCommitted)
    {
        view.CountdownText.Value = countdown.Display ? $"{countdown.Count / 60:00}:{countdown.Count % 60:00}" : "";
        (view.EnableRemainedTime.Value, view.EnableWaitingUserMessage.Value) = (IsRunning(countdown), !IsRunning(countdown));
        (view.EnableGameStartMessage.Value, view.GetQuickSlotsProxy().EnableRoot.Value) = (isCommitted, !isCommitted);
        if (!isCommitted)
            return;
        view.LastSecondsText.Value = countdown.Count < 1 ? I18N.Get("ROOM:WORD_GO") : $"{countdown.Count}";
        view.Beat.SendTriggerCondition("Beat");
        SoundClipController.Instance.PlayFXClip(countdown.Count < 1 ? "matchingroom_count_done" : "matchingroom_count");
    }
}
