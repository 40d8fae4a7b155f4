using Kiv.Engine.Ui;
using Kiv.Tables.Match;

namespace Kiv.Client.Rooms;

/// <summary>
/// Shows the time until the start. In the last seconds, large digits replace the quick menu. If the start is cancelled, it returns.
/// </summary>
public sealed class CountDownComponent(ProxyData_BaseMatchingRoom view) : BaseMatchingComponent
{
    public override void Init() => view.GetQuickSlotsProxy().EnableRoot.Value = true;

    public override void OnRefresh(MatchDataContainer data)
    {
        // Whether players are still on their way. Only the countdown shows this, because places are taken before their players arrive.
        var isSomebodyOnTheWay = DataManager.Match.CustomData.CountDown.Value.Type == CountDownType.CDT_JOIN;
        if (isSomebodyOnTheWay || data.PlayerCount >= data.Mode.PlayerCount())
            view.EnableWaitingUserMessage.Value = isSomebodyOnTheWay;
    }

    public override void OnCountDown(MatchData.StMatchCountDown countdown) => Show(countdown, IsCommitted(countdown));

    public override void OnDestory() => EventSystem.Current?.UsesKeys = true;

    public void Show(MatchData.StMatchCountDown countdown, bool isCommitted)
    {
        view.CountdownText.Value = countdown.Display ? $"{countdown.Count / 60:00}:{countdown.Count % 60:00}" : "";
        view.EnableRemainedTime.Value = IsRunning(countdown);
        view.EnableWaitingUserMessage.Value = !IsRunning(countdown);
        view.EnableGameStartMessage.Value = isCommitted;
        view.GetQuickSlotsProxy().EnableRoot.Value = !isCommitted;
        // Only explanations are left then. The focus would move there and open one over the players.
        EventSystem.Current?.UsesKeys = !isCommitted;
        if (!isCommitted)
            return;
        view.LastSecondsText.Value = countdown.Count < 1 ? I18N.Get("ROOM:WORD_GO") : $"{countdown.Count}";
        view.Beat.SendTriggerCondition("Beat");
        SoundClipController.Instance.PlayFXClip(countdown.Count < 1 ? "matchingroom_count_done" : "matchingroom_count");
    }
}
