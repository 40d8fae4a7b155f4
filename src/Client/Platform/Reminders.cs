using System.Text.Json;
using static Kiv.Client.Platform.PlatformManager;

namespace Kiv.Client.Platform;

/// <summary>
/// The reminders that the game has registered. The game shows them itself; those that become due while it is closed are shown at the next
/// start.
/// </summary>
public sealed class Reminders : JOVSingleton<Reminders>, IUpdate
{
    private const string Key = "Reminders";

    private readonly Dictionary<int, LocalPushData> _open = Read();
    private readonly List<LocalPushData> _due = [];

    /// <summary>Runs the slow first reading and writing in advance. Called on another thread.</summary>
    public static void Rehearse() => JsonSerializer.Serialize(JsonSerializer.Deserialize<List<LocalPushData>>($$"""[{"{{nameof(LocalPushData.ID)}}":1}]"""));

    public void Register(IEnumerable<LocalPushData?> pushes)
    {
        foreach (var push in pushes.OfType<LocalPushData>())
            _open[push.ID] = push with { Date = push.Date.ToUniversalTime() };
        Save();
    }

    /// <summary>Removes reminders that aren't due yet. Those that are due are still shown.</summary>
    public void Unregister(IEnumerable<int> ids)
    {
        Update();
        foreach (var id in ids)
            _open.Remove(id);
        Save();
    }

    public void UnregisterAll() => Unregister([.. _open.Keys]);

    /// <summary>Returns the reminders to show now, each only once, without those that no longer matter.</summary>
    public LocalPushData[] TakeDue()
    {
        if (_due.Count == 0)
            return [];
        var due = _due.Where(StillMatters).ToArray();
        _due.Clear();
        return due;
    }

    public void Update()
    {
        if (_open.Count == 0 || _open.Values.All(static push => push.Date > ServerTime.UtcNow))
            return;
        var due = _open.Values.Where(static push => push.Date <= ServerTime.UtcNow).OrderBy(static push => push.Date).ToList();
        _due.AddRange(due);
        due.ForEach(push => _open.Remove(push.ID));
        Save();
        if (!Host.Input.HasFocus)
            due.FindAll(StillMatters).ForEach(push => Host.Platform.Notify(push.Title, push.Message));
    }

    private static bool StillMatters(LocalPushData push) => ServerTime.UtcNow - push.Date <= (push.MattersFor ?? TimeSpan.MaxValue);

    private static Dictionary<int, LocalPushData> Read()
    {
        try
        {
            var stored = JsonSerializer.Deserialize<List<LocalPushData>>(Host.Current.Preferences.GetString(Key, "[]")) ?? [];
            return stored.DistinctBy(static push => push.ID).ToDictionary(static push => push.ID);
        }
        catch (JsonException error)
        {
            Debug.LogWarning($"The stored reminders can't be read: {error.Message}");
            return [];
        }
    }

    private void Save() => Host.Current.Preferences.Set(Key, JsonSerializer.Serialize(_open.Values));
}
