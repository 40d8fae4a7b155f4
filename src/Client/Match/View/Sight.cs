using Kiv.Simulation.Board;
using Kiv.Simulation.Bubbles;
using Kiv.Simulation.Players;
using Kiv.Simulation.Projectiles;
using Kiv.Simulation.World;

namespace Kiv.Client.Match;

/// <summary>
/// Decides what the team of the watched player can see in bushes. Neighbouring bushes form one area. The team sees everything inside this
/// area while one of its players is there. Each shrub is an area of its own. Without a watched player, everything is visible.
/// </summary>
public sealed class Sight(GameCore core)
{
    private readonly CellGroups _bushes =
        new(core, tileObject => tileObject.IsBushVisual(), tileObject => tileObject.VisualType() == ObjectLook.EVisualType.kBushGroup);
    private readonly List<bool> _isEntered = [];
    private bool _isStale = true;
    private int? _team;

    /// <summary>True after the end of the match. Bushes then hide nobody, and all players are drawn in front of them.</summary>
    public bool IsOver { get; set; }

    /// <summary>Call this after bushes have appeared or disappeared.</summary>
    public void MarkStale() => _isStale = true;

    /// <param name="watcher">The player whose team decides what is visible. Null makes everything visible.</param>
    /// <param name="players">Where they are drawn counts, so that a bush doesn't close over somebody who is being popped in it.</param>
    public void Update(Player? watcher, List<PlayerView> players)
    {
        if (_isStale)
            _bushes.Find();
        _isStale = false;
        _team = watcher?.Team;
        _isEntered.Clear();
        for (var i = 0; i < _bushes.Count; i++)
            _isEntered.Add(false);
        foreach (var player in players)
            if ((_team == null || player.Player.Team == _team) && !player.HasVanished && BushAt(new StCellCoord(player.Motion.Position)) is >= 0 and var bush)
                _isEntered[bush] = true;
    }

    public bool IsBush(StCellCoord cell) => BushAt(cell) != CellGroups.None;

    /// <summary>Whether objects of other teams are visible on this cell. Outside of bushes they always are.</summary>
    public bool SeesInto(StCellCoord cell) => _team == null || !IsBush(cell) || IsOpen(cell);

    /// <summary>
    /// Whether something in this bush opens it to the watching team: one of its players or things, or something that breaks or blocks the way.
    /// </summary>
    public bool IsOpen(StCellCoord cell)
    {
        if (BushAt(cell) is >= 0 and var bush && _isEntered[bush])
            return true;
        foreach (var tileObject in core.TileAt(cell)!.ObjectCaches)
            if (OwnerTeam(tileObject) is { } team ? _team == null || team == _team : !tileObject.IsBushVisual() && (tileObject.CanBreak || !tileObject.CanPass))
                return true;
        return false;
    }

    /// <summary>Whether an object is visible. Objects that a player has put into a bush are hidden from other teams.</summary>
    public bool Sees(TileObjectBase tileObject) => OwnerTeam(tileObject) == null || SeesInto(tileObject.Coordinate);

    private int BushAt(StCellCoord cell) => IsOver ? CellGroups.None : _bushes[cell];

    private static int? OwnerTeam(TileObjectBase tileObject) => tileObject switch
    {
        Bubble bubble => bubble.Team,
        SkillTileObject placed => placed.Owner.Team,
        _ => null,
    };
}
