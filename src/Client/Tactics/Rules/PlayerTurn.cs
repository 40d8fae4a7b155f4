using static Kiv.Client.Tactics.TurnTacticsLogic;

namespace Kiv.Client.Tactics;

/// <summary>
/// The moves of a player in the current turn. They only count after <see cref="Finish"/>. The player can try all cells in reach for free.
/// Steps are used up only when something happens on a cell, and the reach is then measured from there.
/// </summary>
public sealed class PlayerTurn
{
    private readonly TurnTacticsLogic _logic;
    private readonly List<Player> _touched = [];
    private int _stepsUsed;

    public PlayerTurn(TurnTacticsLogic logic, Player player)
    {
        _logic = logic;
        Player = player;
        Coord = player.Coord;
        Stats = player.Stats;
        Anchor();
    }

    public Player Player { get; }
    public int Coord { get; private set; }
    public Stats Stats { get; private set; }
    public List<Bubble> Bubbles { get; } = [];
    public HashSet<int> TakenItems { get; } = [];

    /// <summary>The cells in reach, each with the number of steps to it. The dictionary is replaced when steps are used up.</summary>
    public Dictionary<int, int> Movable { get; private set; } = [];

    public int SpeedLeft => (Player.InBubble ? 1 : Stats.Speed) - _stepsUsed;
    public int BubbleLeft => Player.InBubble ? 0 : Stats.Bubble - Bubbles.Count - _logic.Bubbles.Count(bubble => bubble.Owner == Player);

    public ObjectType ObjectAt(int coord) => TakenItems.Contains(coord) ? ObjectType.OT_NONE : _logic.Cells[coord];

    public Bubble? BubbleAt(int coord) => _logic.BubbleAt(coord) ?? Bubbles.Find(bubble => bubble.Coord == coord);

    public bool TryMoveTo(int coord)
    {
        if (!Movable.ContainsKey(coord))
            return false;
        if (coord == Coord)
            return true;
        Coord = coord;
        var met = _logic.Players.Where(other => other.Coord == coord && (Player.InBubble ? other.CanBeBubbled : other.InBubble)).Except(_touched).ToList();
        _touched.AddRange(met);
        var findsItem = !Player.InBubble && ObjectAt(coord).IsItem();
        if (findsItem)
        {
            Stats = Stats.With(ObjectAt(coord), Player.CharAttr.Max);
            TakenItems.Add(coord);
        }
        if (findsItem || met.Count > 0)
            Anchor();
        return true;
    }

    public bool TryPutBubble()
    {
        if (BubbleLeft <= 0 || BubbleAt(Coord) != null)
            return false;
        Bubbles.Add(new(Coord, Player, Stats.Power, _logic.Turn));
        Anchor();
        return true;
    }

    public void Finish()
    {
        (Player.Stats, Player.Coord) = (Stats, Coord);
        _logic.Bubbles.AddRange(Bubbles);
        foreach (var coord in TakenItems)
            _logic.Cells[coord] = ObjectType.OT_NONE;
        if (!Player.InBubble)
            _touched.ForEach(other => _logic.Touch(Player, other));
        else if (_touched.Count > 0)
            _logic.Touch(_touched.Find(other => other.Team == Player.Team) ?? _touched[0], Player);
    }

    private void Anchor()
    {
        _stepsUsed += Movable.GetValueOrDefault(Coord);
        Movable = SpeedLeft <= 0 ? [] : _logic.PlayerMovableCells(Coord, SpeedLeft, isBlocked: coord => BubbleAt(coord) != null,
            isStop: coord => ObjectAt(coord).IsItem() || _logic.Players.Exists(other => other.InBubble && other.Coord == coord));
    }
}
