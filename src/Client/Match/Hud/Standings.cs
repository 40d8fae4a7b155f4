using Kiv.Simulation.Events;
using Kiv.Simulation.Players;
using R3;

namespace Kiv.Client.Match;

public enum EPlayerObservationStatus { kPlaying, kWatching, kLeft }

/// <summary>
/// The places of the players during a match, by the rules of the final result. Players who are out for good come last, in the order in
/// which they went. Then the score decides, and at last who was popped less often. Equal players share the better place.
/// </summary>
public sealed class Standings : IDisposable
{
    private readonly HudToken _token;
    private readonly bool _hasOneLife;
    private readonly Dictionary<uint, int> _pops = [];
    private readonly Dictionary<uint, EPlayerObservationStatus> _status = [];
    private readonly List<uint> _out = [];
    private readonly IDisposable _held;

    public Standings(HudToken token)
    {
        _token = token;
        _hasOneLife = new ModeGoal(token.Core).HasOneLife;
        var events = token.Core.Events;
        _held = Disposable.Combine(
            events.RegisterEventCallback<PlayerDeathEventData>(death =>
            {
                _pops[death.DeadPlayer.UID] = _pops.GetValueOrDefault(death.DeadPlayer.UID) + 1;
                OnPopped(death.DeadPlayer);
            }),
            events.RegisterEventCallback<PlayerInitiallyDeadEventData>(death => OnPopped(death.DeadPlayer)),
            events.RegisterEventCallback<PlayerReviveEventData>(revive => SetStatus(revive.RevivePlayer.UID, EPlayerObservationStatus.kPlaying)),
            token.Server?.Quits.Subscribe(quit => SetStatus((uint)quit.id, EPlayerObservationStatus.kLeft)) ?? Disposable.Empty);
    }

    /// <summary>Raised when a player is popped, comes back or leaves. Scores have an event of their own.</summary>
    public event Action? Changed;

    /// <summary>All players, the best first.</summary>
    public IEnumerable<Player> Players => _token.Core.Players.OrderByDescending(GetStanding);

    public EPlayerObservationStatus GetStatus(Player player) => _status.GetValueOrDefault(player.UID);

    public int GetPlace(Player player) => 1 + _token.Core.Players.Count(other => GetStanding(other).CompareTo(GetStanding(player)) > 0);

    public void Dispose() => _held.Dispose();

    private void OnPopped(Player player)
    {
        if (player.Life < 1 || _hasOneLife)
            SetStatus(player.UID, EPlayerObservationStatus.kWatching);
        else
            Changed?.Invoke();
    }

    private void SetStatus(uint uid, EPlayerObservationStatus status)
    {
        if (_status.GetValueOrDefault(uid) != EPlayerObservationStatus.kLeft)
            _status[uid] = status;
        if (status == EPlayerObservationStatus.kPlaying)
            _out.Remove(uid);
        else if (!_out.Contains(uid))
            _out.Add(uid);
        Changed?.Invoke();
    }

    private (int OutAs, uint Score, int Pops) GetStanding(Player player) => (_out.IndexOf(player.UID) is >= 0 and var place ? place : int.MaxValue,
        _token.Core.GetUserScore(player.UID), -_pops.GetValueOrDefault(player.UID));
}
