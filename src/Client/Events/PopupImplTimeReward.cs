using Kiv.Client.Lobby;
using Kiv.Client.Widgets;
using Kiv.Tables.Economy;
using Kiv.Tables.Economy.Rewards;

namespace Kiv.Client.Events;

/// <summary>
/// Rewards that pile up hour by hour until the player collects them. This class also updates the lobby's button for them.
/// </summary>
[LobbyScreen(ELobbyScreen.kTimeReward)]
public sealed class PopupImplTimeReward() : LobbyPopup<ProxyData_TimeReward>(UISlotType.kTimeReward_Popup), ILobbyPart
{
    /// <summary>The full hours for which the popup shows the rewards.</summary>
    private int _shownHours;

    private static TimeSpan Gathered
    {
        get
        {
            var most = TimeSpan.FromHours(Number("MostHours"));
            var passed = ServerTime.Since(DataManager.User.ServerData.LastTimeBoxRewardTime);
            return passed < most ? passed : most;
        }
    }

    public void Refresh()
    {
        var lobby = Lobby.LobbyUI!;
        lobby.ActiveTimeRewardButton.Value = EUnlockIdForContents.kTimeReward.IsUnlock();
        lobby.TimeRewardButton.Value = () => Lobby.Screens.Open(ELobbyScreen.kTimeReward);
        EachSecond();
    }

    public void EachSecond()
    {
        Lobby.LobbyUI!.ActiveTimeRewardRedDot.Value = FullHours > 0;
        if (View is not { } view)
            return;
        view.CumulativeTimeText.Value = DateTimeUtility.LeftTimeToString(Gathered);
        if (_shownHours != FullHours)
            ShowRewards(view);
    }

    protected override void OnOpened(ProxyData_TimeReward view)
    {
        view.VirirText.Value = I18N.Format("EVENT:MSG_COINS_PER_HOUR", Number("VirirPerHour"));
        view.RandomItemText.Value = I18N.Format("EVENT:MSG_ITEM_PER_HOURS", Number("HoursPerItem"));
        view.ToolTipContents.Value = I18N.Format("EVENT:MSG_TIME_REWARD", Number("MostHours"));
        view.OpenToolTipButton.Value = () => view.ActiveToolTip.Value = true;
        view.CloseToolTipButton.Value = () => view.ActiveToolTip.Value = false;
        view.CloseButton.Value = () => Close();
        view.GetRewardButton.Value = Collect;
        ShowRewards(view);
        EachSecond();
    }

    private static int FullHours => (int)Gathered.TotalHours;

    private static int Number(string name) => ConfigTimeRewardTable.GetTableRow(name)?.IntValue ?? 0;

    private void ShowRewards(ProxyData_TimeReward view)
    {
        _shownHours = FullHours;
        view.GetRewardButton.Enable = FullHours > 0;
        Server.SendCSSCShowTimeReward(new CSShowTimeReward(), reply =>
            view.RewardList.Value = [.. reply.reward_info.Select(entry => MailRewardSlotScrollItemData.Create(entry.item_id, entry.amount))]);
    }

    private void Collect() => Server.SendCSSCGetTimeReward(new CSGetTimeReward(), reply =>
    {
        if (!Tell.Succeeded(reply.result))
            return;
        Close();
        QuestScreens.ShowReceived(reply.rewards);
    });
}

public sealed class ProxyData_TimeReward : ProxyData
{
    public readonly ButtonField CloseButton = new(), GetRewardButton = new(), OpenToolTipButton = new();
    public readonly MiniPopupField CloseToolTipButton = new();
    public readonly ItemDataListField RewardList = new();
    public readonly StringField CumulativeTimeText = new(), ToolTipContents = new(), VirirText = new(), RandomItemText = new();
    public readonly BoolField ActiveToolTip = new();
}
