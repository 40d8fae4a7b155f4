/*
 * Counts pops and rescues per player UID from the death and escape events of the core, and sends
 * an honour event on the same bus when one is earned. The totals last as long as the object, and
 * being popped doesn't reset them.
 */
namespace Kiv.Simulation.Referee;

/// <summary>Gives players honours for pops and rescues, when the match is judged on this machine or on the server.</summary>
public sealed class LocalHonorProvider : IDisposable
{
    private const float DoublePopSeconds = 1;
    private const int RescuesForHonor = 5;

    private readonly GameCore _core;
    private readonly IDisposable[] _callbacks;
    private readonly Dictionary<uint, int> _kills = [];
    private readonly Dictionary<uint, int> _saves = [];
    private readonly Dictionary<uint, float> _lastKillTimes = [];

    public LocalHonorProvider(GameCore core)
    {
        _core = core;
        _callbacks = [core.Events.RegisterEventCallback<PlayerDeathEventData>(OnDeath), core.Events.RegisterEventCallback<PlayerEscapedEventData>(OnEscape)];
    }

    public void Dispose()
    {
        foreach (var callback in _callbacks)
            callback.Dispose();
    }

    private void OnDeath(PlayerDeathEventData death)
    {
        if (death.PlayerWhoKilled is not { UID: var uid })
            return;
        var count = _kills[uid] = _kills.GetValueOrDefault(uid) + 1;
        // The fourth pop gives MHT_KILL_THREE + 1, so the enum values for three to five pops must
        // stay consecutive.
        if (count is >= 3 and <= 5)
            Award(MatchHonorType.MHT_KILL_THREE + (count - 3), uid);
        if (_lastKillTimes.TryGetValue(uid, out var last) && _core.CurrentTime - last <= DoublePopSeconds)
            Award(MatchHonorType.MHT_LEGENDARY, uid);
        // Stored after the check, or each pop would be compared with itself. Pops at 10, 10.8 and
        // 11.6 seconds earn the honour twice.
        _lastKillTimes[uid] = _core.CurrentTime;
    }

    private void OnEscape(PlayerEscapedEventData escape)
    {
        // Without a saviour, the count doesn't go up.
        if (escape.Saviour is { UID: var uid } && (_saves[uid] = _saves.GetValueOrDefault(uid) + 1) >= RescuesForHonor)
            Award(MatchHonorType.MHT_SAVE_FIVE, uid);
    }

    private void Award(MatchHonorType honor, uint uid) => _core.Events.SendEvent(new HonerAchieveEventData((int)honor, uid, 0));
}
