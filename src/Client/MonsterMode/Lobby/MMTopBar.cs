/*
 * Connects the shared top-bar slot to the mode's lobby for as long as the object lives: the
 * constructor activates the slot and routes its buttons to the lobby's screens, and Dispose
 * switches the slot off again. In between, Update has to be called repeatedly. Each call first
 * credits the keys whose waiting time has passed, then compares a snapshot of the displayed values
 * with the previous one and writes to the bar only if they differ. The key count and its timestamp
 * live in DataManager, so the counting changes shared data and not only the display.
 */
using Kiv.Client.Chat;
using Kiv.Client.Settings;
using Kiv.Client.Social;
using Kiv.Client.Widgets;
using Kiv.Tables;
using Kiv.Tables.Monster;

namespace Kiv.Client.MonsterMode;

/// <summary>
/// The mode's top bar with the level, the money and the keys. Between the server's replies, the client itself counts up the keys.
/// </summary>
internal sealed class MMTopBar : IDisposable
{
    private readonly ProxyData_TopUserInfo _bar = KivUIs.Instance.GetProxyBySlotType<ProxyData_TopUserInfo>(UISlotType.kGlobal_TopUserInfo)!;
    /// <summary>
    /// The values last written to the bar. It is null until the first Update, so that call writes
    /// in any case.
    /// </summary>
    private (int Keys, long Coins, long Gems, long Exp, long Wait)? _shown;

    public MMTopBar(GameStageMMLobby lobby)
    {
        KivUIs.Instance.ActivateSlot(UISlotType.kGlobal_TopUserInfo);
        ShowTitle(null);
        _bar.OnBackStage.Value = lobby.GoBack;
        _bar.OnClickInfoPopup.Value = static () => StageImplEncyclopedia.OpenEncyclopedia(StageImplEncyclopedia.EPage.kMonsterMode);
        _bar.GetMoneyInfo(EMoneyType.kMMTicket).Button.Value = lobby.OpenTicketShop;
        _bar.GetMoneyInfo(EMoneyType.kRedVirir).Button.Value = () => lobby.OpenShop(EMMShopCategory.kMMVirir);
        _bar.GetMoneyInfo(EMoneyType.kDiamond).Button.Value = () => lobby.OpenShop(EMMShopCategory.kDiamond);
        // Adding the delegates runs the handler taken from MiniPopupMenu first and then opens the
        // preferences.
        _bar.OnClickOption.Value = _bar.MiniPopupMenu.Value + (() => lobby.GetStageImpl<StageImplPreferences>()!.Open(null));
        _bar.OnClickChat.Value = lobby.GetStageImpl<StageImplChatWindow>()!.OpenChatWindow;
        _bar.InvitationCenterButtonActive.Value = true;
        _bar.ShowInvitationCenter.Value = () => lobby.GetStageImpl<StageImplInvitationCenter>()!.Open(null);
        var mail = lobby.GetStageImpl<StageImplMail>()!;
        _bar.ShowMail.Value = () =>
        {
            mail.Open(null);
            mail.SetMonsterModeUI();
        };
    }

    private static MMUserData.ServerDataDef Me => DataManager.MMUser.ServerData;

    /// <summary>
    /// Returns the field itself and not its number, so UpdateTicketRefreshTime can raise the shared
    /// count through it.
    /// </summary>
    private static DataField<int> Keys => DataManager.MonsterModeInventory.CustomData.GoldenKeyFromClient;

    private static int MostKeys => MMConfigGeneralTable.GetInt("MMUser:MaxGoldenKeyCount");

    /// <param name="titleKey">The title's text key; null for the lobby's own title.</param>
    public void ShowTitle(string? titleKey)
    {
        // This has to come before the title is written, because it brings back the lobby's own
        // title and would replace the given one.
        _bar.SetAsMMLobbyMode();
        _bar.InfoButtonActive.Value = true;
        if (titleKey != null)
            _bar.Title.Value = I18N.Get(titleKey);
    }

    public void Update()
    {
        // Runs before the snapshot because it can raise the key count that the snapshot reads.
        var wait = UpdateTicketRefreshTime();
        var now = (Keys.Value, Me.MMVirir.Value, DataManager.MMUser.CustomData.Diamond, Me.MMExp.Value, wait);
        if (_shown == now)
            return;
        _shown = now;
        _bar.GetMoneyInfo(EMoneyType.kMMTicket).Text.Value = $"{Keys.Value}/{MostKeys}";
        _bar.GetMoneyInfo(EMoneyType.kRedVirir).Text.Value = $"{Me.MMVirir.Value}";
        _bar.GetMoneyInfo(EMoneyType.kDiamond).Text.Value = $"{now.Diamond}";
        _bar.MMTicketRemainTimeActive.Value = wait > 0;
        // For example, a wait of 754 seconds is shown as 12:34.
        _bar.MMTicketRemainTimeText.Value = $"{wait / 60 % 60:00}:{wait % 60:00}";
        SetUserExp();
    }

    public void Dispose()
    {
        _bar.MenuButtonActive.Value = _bar.MenuPopupActive.Value = _bar.MMProfileActive.Value = _bar.InfoButtonActive.Value = false;
        KivUIs.Instance.InactivateSlot(UISlotType.kGlobal_TopUserInfo);
    }

    /// <returns>The seconds until the player gets the next key; 0 if they already have the maximum.</returns>
    private static long UpdateTicketRefreshTime()
    {
        var since = DataManager.MMUser.CustomData.LastTicketRefreshTsFromClient;
        var now = ServerTime.UtcNow.ToTimestamp();
        var interval = MMConfigGeneralTable.GetInt("MMUser:GoldenKeyIntervalSec");
        // Moves the timestamp by whole intervals and not to the present, so time already waited
        // counts towards the next key. With an interval of 600, a timestamp of 1000 and a present
        // of 2300, it adds two keys, leaves the timestamp at 2200 and returns 500. It stops early
        // at the maximum.
        for (; Keys < MostKeys && since + interval <= now; since.Value += interval)
            Keys.Value++;
        return Keys < MostKeys ? since + interval - now : 0;
    }

    private void SetUserExp()
    {
        // There is no next row at the highest level; then the text is empty and the slider full.
        // Otherwise only the experience since the current level counts: with 350 in total, 300 at
        // the start of the level and 200 needed, the bar shows 50/200 and a quarter.
        var next = MMUserExpTable.GetTableRow(Me.MMLevel + 1);
        var gained = Me.MMExp - (MMUserExpTable.GetTableRow(Me.MMLevel)?.AccrueExp ?? 0);
        _bar.MMLevel.Value = I18N.Format("MM:WORD_LEVEL", Me.MMLevel.Value);
        _bar.MMExpSliderText.Value = next == null ? "" : $"{gained}/{next.NeedExp}";
        _bar.MMExpSlider.Value = next is { NeedExp: > 0 } ? (float)gained / next.NeedExp : 1;
    }
}
