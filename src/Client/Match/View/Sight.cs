using Kiv.Simulation.Board;
using Kiv.Simulation.Bubbles;
using Kiv.Simulation.Players;
using Kiv.Simulation.Projectiles;
using Kiv.Simulation.World;

namespace Kiv.Client.Match;

/// <summary>
/// What the watching team may see in bushes. Neighbouring bushes are one: a team sees into all of it as soon as one of its
/// players stands in it; shrubs count one by one. Without a team to watch for, everything is seen.
/// </summary>
public sealed class Sight(GameCore core)
{
    private readonly CellGroups _bushes =
        new(core, tileObject => tileObject.IsBushVisual(), tileObject => tileObject.VisualType() == ObjectLook.EVisualType.kBushGroup);
    private readonly List<bool> _isEntered = [];
    private bool _isStale = true;
    private int? _team;

    /// <summary>Set when a match has ended: then bushes hide nobody any more, and all stand in front of them.</summary>
    public bool IsOver { get; set; }

    /// <summary>Bushes came or went.</summary>
    public void MarkStale() => _isStale = true;

    /// <param name="watcher">Whose team's eyes are used; null sees all.</param>
    public void Update(Player? watcher)
    {
        if (_isStale)
            _bushes.Find();
        _isStale = false;
        _team = watcher?.Team;
        _isEntered.Clear();
        for (var i = 0; i < _bushes.Count; i++)
            _isEntered.Add(false);
        foreach (var player in core.Players)
            if ((_team == null || player.Team == _team) && player.State is not Player.PlayerDeadState && BushAt(player.TargetCoord) is >= 0 and var bush)
                _isEntered[bush] = true;
    }

    public bool IsBush(StCellCoord cell) => BushAt(cell) != CellGroups.None;

    /// <summary>Somebody of the watching team is in this bush, or anybody at all when there is no such team.</summary>
    public bool HasFriendIn(StCellCoord cell) => BushAt(cell) is >= 0 and var bush && _isEntered[bush];

    /// <summary>Whether things of others can be seen here: outside bushes always.</summary>
    public bool SeesInto(StCellCoord cell)
    {
        if (_team == null || BushAt(cell) is not (>= 0 and var bush) || _isEntered[bush])
            return true;
        foreach (var tileObject in core.TileAt(cell)!.ObjectCaches)
            if (OwnerTeam(tileObject) is { } team ? team == _team : !tileObject.IsBushVisual() && (tileObject.CanBreak || !tileObject.CanPass))
                return true;
        return false;
    }

    /// <summary>What a player put into a bush is hidden from others.</summary>
    public bool Sees(TileObjectBase tileObject) => OwnerTeam(tileObject) == null || SeesInto(tileObject.Coordinate);

    private int BushAt(StCellCoord cell) => IsOver ? CellGroups.None : _bushes[cell];

    private static int? OwnerTeam(TileObjectBase tileObject) => tileObject switch
    {
        Bubble bubble => bubble.Team,
        SkillTileObject placed => placed.Owner.Team,
        _ => null,
    };
}
