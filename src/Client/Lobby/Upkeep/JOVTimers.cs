namespace Kiv.Client.Lobby;

/// <summary>Keeps when the player's items and profile frames expire. Each is reported once.</summary>
public sealed class JOVTimers : Singleton<JOVTimers>
{
    private readonly Dictionary<int, (kTimerType Type, long TargetTime)> _timeDatas = [];
    private readonly HashSet<(int Key, long TargetTime)> _reported = [];

    public enum kTimerType { kItem, kProfileBorder }

    public void DataUpdateForItem(List<InventoryData.EquipmentItem> items) =>
        Replace(kTimerType.kItem, items.Where(item => item.CanExpire).Select(item => (item.ItemID, item.ExpiresOn)));

    public void DataUpdateForProfileBoxBorders(List<PbProfileBox.PbProfileBorder> borders) =>
        Replace(kTimerType.kProfileBorder, borders.Where(border => border.ShouldSerializeexpires()).Select(border => (border.id, (long)border.expires)));

    /// <summary>The ids of this kind that have expired since the last call.</summary>
    /// <param name="currentTime">The time in seconds since 1970.</param>
    public List<int> TakeExpired(kTimerType type, long currentTime)
    {
        List<int> expired = [];
        foreach (var (key, timer) in _timeDatas)
            if (timer.Type == type && timer.TargetTime > 0 && timer.TargetTime <= currentTime && _reported.Add((key, timer.TargetTime)))
                expired.Add(key);
        return expired;
    }

    /// <summary>
    /// Replaces all timers of this kind. Items that are missing from the list have become permanent or belong to another player.
    /// </summary>
    private void Replace(kTimerType type, IEnumerable<(int Key, long TargetTime)> timers)
    {
        foreach (var (key, timer) in _timeDatas)
            if (timer.Type == type)
                _timeDatas.Remove(key);
        foreach (var (key, targetTime) in timers)
            _timeDatas[key] = (type, targetTime);
    }
}
