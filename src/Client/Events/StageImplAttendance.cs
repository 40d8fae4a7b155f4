using Kiv.Client.Lobby;

namespace Kiv.Client.Events;

/// <summary>
/// Shows one attendance calendar, if possible one with a gift to claim. When the player enters the lobby, it opens by itself only if it has one.
/// </summary>
[LobbyScreen(ELobbyScreen.kAttendance)]
public sealed class StageImplAttendance : StageImpl, IEntryPopup
{
    private AttendancePopup? _shown;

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
        Show(id != 0 ? Infos.FirstOrDefault(info => info.event_id == id)
            : Infos.Where(static info => !IsComeback(info)).OrderByDescending(HasGift).FirstOrDefault());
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
        Show(Infos.FirstOrDefault(info => IsComeback(info) == isForComeback && HasGift(info)), next);
    }

    public override bool Close()
    {
        _shown?.CloseIfOpen();
        return base.Close();
    }

    private static bool IsComeback(PbTimedEventInfo info) => info.target_user == EventTargetUser.ETU_COMEBACK;

    private static bool HasGift(PbTimedEventInfo info) => info.available_rewards.Contains(true);

    private static PbTimedEventData? DataOf(PbTimedEventInfo info) => User.AttendanceData.Value.List.Find(data => data.event_id == info.event_id);

    private void Show(PbTimedEventInfo? info, Action? next = null)
    {
        if (info == null)
        {
            next.SafeInvoke();
            return;
        }
        IsVisible = true;
        _shown = new AttendancePopup(DataOf(info)!, IsComeback(info), () =>
        {
            IsVisible = false;
            next.SafeInvoke();
        });
        _shown.Show(info);
    }
}
