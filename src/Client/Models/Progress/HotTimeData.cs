namespace Kiv.Client.Models;

/// <summary>Timed events of one family. Times are Unix seconds.</summary>
public sealed class HotTimeData
{
    public List<PbTimedEventData> List { get; set; } = [];

    /// <summary>The moment when the client has to fetch the list again.</summary>
    public long NextUpdate { get; set; }

    public bool IsUpdateRequired => ServerTime.UtcNow.ToTimestamp() >= NextUpdate;

    /// <summary>The events that are running now for a player of this level.</summary>
    public IEnumerable<PbTimedEventData> CurrentList => List.Where(timed => IsInTime(timed, ServerTime.UtcNow) && IsInLevel(timed));

    public static bool IsInTime(PbTimedEventData timed, DateTime now)
    {
        if (now.ToTimestamp() < timed.begin_ts || now.ToTimestamp() >= timed.end_ts)
            return false;
        // The daily period may pass midnight, and an end of 0 means midnight.
        var second = (uint)now.TimeOfDay.TotalSeconds;
        return timed.begin_sec > timed.end_sec || timed.end_sec == 0
            ? second >= timed.begin_sec || second < timed.end_sec
            : second >= timed.begin_sec && second < timed.end_sec;
    }

    public static bool IsInLevel(PbTimedEventData timed)
    {
        var level = DataManager.User.ServerData.Level.Value;
        return level >= timed.player_level_min && (timed.player_level_max == 0 || level <= timed.player_level_max);
    }
}

/// <summary>The player's progress in the timed events of one type.</summary>
public sealed class HotTimeInfo
{
    public List<PbTimedEventInfo> List { get; set; } = [];

    /// <summary>Whether a push has changed a count since the list was fetched.</summary>
    public bool IsUpdateNotified { get; set; }

    /// <summary>Unix seconds.</summary>
    public long LastUpdate { get; set; }

    public void ApplyProgress(IEnumerable<SCQuestNotification.Update> updates)
    {
        foreach (var update in updates)
            List.Find(timed => timed.event_id == update.event_id)?.count = update.count;
        IsUpdateNotified = true;
    }
}
