using Kiv.Client.Lobby;
using Kiv.Client.Widgets;
using Kiv.Tables.Economy;

namespace Kiv.Client.Events;

/// <summary>
/// Shows the attendance calendars one after another. When the player enters the lobby, only one opens, and only if it has something to claim.
/// </summary>
[LobbyScreen(ELobbyScreen.kAttendance)]
public sealed class StageImplAttendance : StageImpl, IEntryPopup
{
    private readonly Queue<PbTimedEventInfo> _waiting = [];
    private AttendancePopup? _shown;
    private Action? _openNext;

    public IEnumerable<UISlotType> EntrySlots => [UISlotType.kAttendanceForReturnedUserPopup, UISlotType.kAttendance];

    private static UserData.CustomDataDef User => DataManager.User.CustomData;

    /// <summary>The player's calendars. The server also sends those for higher levels, but doesn't pay them yet.</summary>
    private static IEnumerable<PbTimedEventInfo> Infos => User.AttendanceConsecutiveInfo.Value.List.Concat(User.AttendanceCumulativeInfo.Value.List)
        .Where(static info => User.AttendanceData.Value.List.Find(data => data.event_id == info.event_id) is { } data && HotTimeData.IsInLevel(data));

    public override void Open(StageContext? context)
    {
        if (IsVisible)
            return;
        base.Open(context);
        var id = ((context as LobbyRequest)?.Args as AttendanceCommandArgs)?.Id ?? 0;
        ShowAll(Infos.Where(info => id != 0 ? info.event_id == id : !IsComeback(info)), null);
    }

    public void ShowAtEntry(UISlotType slot, Action next)
    {
        var isForComeback = slot == UISlotType.kAttendanceForReturnedUserPopup;
        if (IsVisible || !EUnlockIdForContents.kEventCenter.IsUnlock())
        {
            next();
            return;
        }
        User.IsAttendancePopupShown.Value |= !isForComeback;
        // One window at a time is enough. The red dot of the events button also leads to the calendar.
        if (!isForComeback && LobbyPace.HasInterrupted)
        {
            next();
            return;
        }
        var calendars = Infos.Where(info => IsComeback(info) == isForComeback && info.available_rewards.Contains(true));
        // Only one calendar opens by itself. The others are in the event center.
        ShowAll(isForComeback ? calendars : calendars.Take(1), next);
    }

    public override bool Close()
    {
        _waiting.Clear();
        _shown?.CloseIfOpen();
        return base.Close();
    }

    private static bool IsComeback(PbTimedEventInfo info) => info.target_user == EventTargetUser.ETU_COMEBACK;

    private void ShowAll(IEnumerable<PbTimedEventInfo> infos, Action? next)
    {
        foreach (var info in infos)
            _waiting.Enqueue(info);
        (IsVisible, _openNext) = (true, next);
        ShowNext();
    }

    private void ShowNext()
    {
        while (_waiting.TryDequeue(out var info))
        {
            if (User.AttendanceData.Value.List.Find(data => data.event_id == info.event_id) is not { } data)
                continue;
            _shown = new AttendancePopup(data, IsComeback(info), ShowNext);
            _shown.Show(info);
            return;
        }
        (var next, _openNext, IsVisible) = (_openNext, null, false);
        next.SafeInvoke();
    }
}
