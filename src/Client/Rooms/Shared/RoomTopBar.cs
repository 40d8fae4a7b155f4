/*
 * Sets up the global top bar for a room and puts it away again. Show opens the bar or reuses the
 * open one and returns it, so that the caller can pass it to Paint. Paint leaves an action in the
 * static _unpaint that knows the earlier colours, and Hide runs it, so each painted bar relies on
 * a later Hide to get its plain titles back.
 */
using Kiv.Client.Widgets;

namespace Kiv.Client.Rooms;

/// <summary>The top bar in a room. It shows titles and none of the lobby's buttons.</summary>
internal static class RoomTopBar
{
    private static Action? _unpaint;

    private static ProxyData_TopUserInfo? Bar => KivUIs.Instance.FindProxyBySlotType<ProxyData_TopUserInfo>(UISlotType.kGlobal_TopUserInfo);

    /// <param name="onBack">Runs when the player presses the back button; null hides the button.</param>
    public static ProxyData_TopUserInfo Show(string title, string minorTitle = "", int helpPage = 0, Action? onBack = null)
    {
        var bar = Bar ?? KivUIs.Instance.Open<ProxyData_TopUserInfo>(UISlotType.kGlobal_TopUserInfo);
        // Needed for a bar that was already open too, because Hide deactivates the slot without
        // closing the bar.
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

    /// <summary>Colours the titles until the bar is hidden.</summary>
    public static void Paint(ProxyData_TopUserInfo bar, GraphicConstant.MatchingRoomColorSet colors)
    {
        var (title, minor, divider) = (bar.Title, bar.MinorTitle, bar.MinorTitleDivider);
        var plain = (title.ColorValue, title.OutlineColorValue, minor.OutlineColorValue, divider.ColorValue);
        // Only the first Paint since the last Hide stores its action. A second one would read
        // colours that are already painted, and Hide would then restore those instead of the plain
        // ones.
        _unpaint ??= () => (title.ColorValue, title.OutlineColorValue, minor.OutlineColorValue, divider.ColorValue) = plain;
        (title.ColorValue, title.OutlineColorValue) = (colors.TitleTextColor, colors.TitleTextOutlineColor);
        (minor.OutlineColorValue, divider.ColorValue) = (colors.LeagueTextOutlineColor, colors.TitleDividerColor);
        bar.LeagueMarkOutline.SetOutlineColor(colors.LeagueIconOutlineColor);
    }

    /// <summary>
    /// Changes only whether the button is visible; its action stays as Show set it. Without a bar
    /// this does nothing.
    /// </summary>
    public static void AllowBack(bool isAllowed) => Bar?.BackStageActive.Value = isAllowed;

    public static void Hide()
    {
        if (Bar is { } bar)
        {
            bar.ActiveLeagueMark.Value = false;
            _unpaint?.Invoke();
            _unpaint = null;
            // Lets go of the room's callback, which would otherwise stay attached to the shared
            // bar.
            bar.OnBackStage.Value = null;
        }
        KivUIs.Instance.InactivateSlot(UISlotType.kGlobal_TopUserInfo);
    }

    private static void SetLobbyButtons(ProxyData_TopUserInfo bar, bool areShown)
    {
        foreach (var button in new[] { bar.MenuButtonActive, bar.ChatButtonActive, bar.MailButtonActive, bar.InvitationCenterButtonActive })
            button.SetValue(areShown, true);
    }
}
