using Kiv.Client.Lobby;

namespace Kiv.Client.Events;

/// <summary>
/// Shows the attendance calendars one after another. When the player enters the lobby, those with a gift to claim open by themselves.
/// </summary>
[LobbyScreen(ELobbyScreen.kAttendance)]
public sealed class StageImplAttendance : StageImpl, IEntryPopup
{
    private readonly Queue<int> _waiting = [];
    private AttendancePopup? _shown;
    private Action? _openNext;

    public IEnumerable<UISlotType> EntrySlots => [UISlotType.kAttendanceForReturnedUserPopup, UISlotType.kAttendance];

    private static UserData.CustomDataDef User => DataManager.User.CustomData;

    /// <summary>The player's calendars. The server also sends those for higher levels, but doesn't pay them yet.</summary>
    private static IEnumerable<PbTimedEventInfo> Infos => User.AttendanceConsecutiveInfo.Value.List.Concat(User.AttendanceCumulativeInfo.Value.List)
        .Where(static info => DataOf(info) is { } data && HotTimeData.IsInLevel(data));

    public override void Open(StageContext? context)
    {
        if (IsVisible)
            return;
        base.Open(context);
        var id = ((context as LobbyRequest)?.Args as AttendanceCommandArgs)?.Id ?? 0;
        ShowAll(Infos.Where(info => id != 0 ? info.event_id == id : !IsComeback(info)));
    }

    public void ShowAtEntry(UISlotType slot, Action next)
    {
        var isForComeback = slot == UISlotType.kAttendanceForReturnedUserPopup;
        if (IsVisible)
        {
            next();
            return;
        }
        User.IsAttendancePopupShown.Value |= !isForComeback;
        ShowAll(Infos.Where(info => IsComeback(info) == isForComeback && HasGift(info)), next);
    }

    public override bool Close()
    {
        _waiting.Clear();
        _shown?.CloseIfOpen();
        return base.Close();
    }

    private static bool IsComeback(PbTimedEventInfo info) => info.target_user == EventTargetUser.ETU_COMEBACK;

    private static bool HasGift(PbTimedEventInfo info) => info.available_rewards.Contains(true);

    private static PbTimedEventData? DataOf(PbTimedEventInfo info) => User.AttendanceData.Value.List.Find(data => data.event_id == info.event_id);

    private void ShowAll(IEnumerable<PbTimedEventInfo> infos, Action? next = null)
    {
        foreach (var info in infos)
            _waiting.Enqueue(info.event_id);
        (IsVisible, _openNext) = (true, next);
        ShowNext();
    }

    private void ShowNext()
    {
        while (_waiting.TryDequeue(out var id))
        {
            // A new day may have begun while the last calendar was open. Then this one has another gift, or is over.
            if (Infos.FirstOrDefault(info => info.event_id == id) is not { } info)
                continue;
            _shown = new AttendancePopup(DataOf(info)!, IsComeback(info), ShowNext);
            _shown.Show(info);
            return;
        }
        (var next, _openNext, IsVisible) = (_openNext, null, false);
        next.SafeInvoke();
    }
}
