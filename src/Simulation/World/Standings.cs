namespace Kiv.Simulation.World;

/// <summary>
/// The places during a match, by the rules of the final result. Sides whose players are all out come last, in the order in which they went.
/// Then the lives left decide between two teams, then the score, and at last which team was popped less often. Equal sides share the lower
/// place, so only a side that is ahead of all others is the first. Players without a team share it if they have equal points, because the pops
/// are visible only in the result, which explains them.
/// In tag, players who got away keep their place.
/// </summary>
public sealed class Standings
{
    private readonly GameCore _core;
    private readonly Dictionary<uint, int> _pops = [];

    /// <summary>
    /// When the players went who are out for good. It is 0 for those who went before the user joined, and the largest number for those who
    /// got away.
    /// </summary>
    private readonly Dictionary<uint, uint> _outAt = [];
    private List<(Player Player, int Place)>? _ranks;

    internal Standings(GameCore core)
    {
        _core = core;
        core.Events.RegisterEventCallback<PlayerDeathEventData>(death =>
        {
            _pops[death.DeadPlayer.UID] = _pops.GetValueOrDefault(death.DeadPlayer.UID) + 1;
            NotePop(death.DeadPlayer, death.IsPermanentDeathEvent, death.TimeStamp);
        });
        core.Events.RegisterEventCallback<PlayerInitiallyDeadEventData>(death => NotePop(death.DeadPlayer, death.IsPermanentDeathEvent, 0));
        core.Events.RegisterEventCallback<ZombieWarpPlayerEscapedEventData>(escape =>
        {
            _outAt[escape.Player.UID] = uint.MaxValue;
            _ranks = null;
        });
        core.Events.RegisterEventCallback<PlayerReviveEventData>(revive =>
        {
            _outAt.Remove(revive.RevivePlayer.UID);
            _ranks = null;
        });
        core.Events.RegisterEventCallback<ScoreInfoEventData>(_ => _ranks = null);
    }

    /// <summary>Whether the player is out for good.</summary>
    public bool IsOut(Player player) => _outAt.ContainsKey(player.UID);

    /// <summary>All players with their places, the best first. The players of a side share its place.</summary>
    public IReadOnlyList<(Player Player, int Place)> Ranks => _ranks?.Count == _core.Players.Count ? _ranks : _ranks = Rank();

    public int GetPlace(Player player)
    {
        foreach (var (other, place) in Ranks)
        {
            if (other == player)
                return place;
        }
        return 0;
    }

    private List<(Player Player, int Place)> Rank()
    {
        var sides = _core.Players.GroupBy(static player => player.OriginTeamId).Select(side => (Standing: Judge([.. side]), Players: side))
            .OrderByDescending(static side => side.Standing).ToList();
        return
        [
            .. from side in sides
               let place = sides.Count(other => other.Standing.CompareTo(side.Standing) >= 0)
               from player in side.Players.OrderByDescending(player => _core.GetUserScore(player.UID))
               select (player, place),
        ];
    }

    private (uint OutAt, int Lives, long Score, int Pops) Judge(List<Player> side) => (
        side.Max(player => _outAt.GetValueOrDefault(player.UID, uint.MaxValue)),
        side.Sum(player => IsOut(player) ? 0
            : player.Life ?? (_core.CurrentGameMode.TeamCount() == 2 && !_core.CurrentGameMode.CanReviveAfterDeath() ? 1 : 0)),
        _core.TryGetScoreInfo(out var scores) ? scores!.GetTeamScore((uint)side[0].OriginTeamId) : 0,
        _core.CurrentGameMode.TeamCount() == 0 ? 0 : -side.Sum(player => _pops.GetValueOrDefault(player.UID)));

    private void NotePop(Player player, bool isOut, uint timestamp)
    {
        if (isOut)
            _outAt.TryAdd(player.UID, timestamp);
        _ranks = null;
    }
}
