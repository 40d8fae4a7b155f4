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

/// <summary>The top bar of a room: titles, and none of the lobby's buttons.</summary>
internal static class RoomTopBar
{
    private static ProxyData_TopUserInfo? Bar => KivUIs.Instance.FindProxyBySlotType<ProxyData_TopUserInfo>(UISlotType.kGlobal_TopUserInfo);

    /// <param name="onBack">Without it there is no way out.</param>
    public static ProxyData_TopUserInfo Show(string title, string minorTitle = "", int helpPage = 0, Action? onBack = null)
    {
        var bar = Bar ?? KivUIs.Instance.Open<ProxyData_TopUserInfo>(UISlotType.kGlobal_TopUserInfo);
        KivUIs.Instance.ActivateSlot(UISlotType.kGlobal_TopUserInfo);
        bar.SetAsShopMode(title);
        bar.InactivateMoneyInfoAll();
        bar.MinorTitle.Value = minorTitle;
        bar.MinorTitleActive.Value = bar.MinorTitleDividerActive.Value = minorTitle != "";
        SetLobbyButtons(bar, false);
        (bar.BackStageActive.Value, bar.OnBackStage.Value) = (onBack != null, onBack);
        bar.InfoButtonActive.Value = helpPage != 0;
        bar.OnClickInfoPopup.Value = () => StageImplEncyclopedia.OpenEncyclopedia((StageImplEncyclopedia.EPage)helpPage);
        return bar;
    }

    public static void ForbidBack() => Bar?.BackStageActive.Value = false;

    public static void Hide()
    {
        if (Bar is { } bar)
            (bar.ActiveLeagueMark.Value, bar.Title.ColorValue, bar.OnBackStage.Value) = (false, Color.White, null);
        KivUIs.Instance.InactivateSlot(UISlotType.kGlobal_TopUserInfo);
    }

    private static void SetLobbyButtons(ProxyData_TopUserInfo bar, bool areShown)
    {
        foreach (var button in new[] { bar.MenuButtonActive, bar.ChatButtonActive, bar.MailButtonActive, bar.InvitationCenterButtonActive })
            button.SetValue(areShown, true);
    }
}
