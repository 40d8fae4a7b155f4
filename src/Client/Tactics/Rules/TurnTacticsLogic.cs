namespace Kiv.Client.Tactics;

/// <summary>The state and the rules of one game of turn tactics. Each cell has one number: column + row × 12.</summary>
public sealed class TurnTacticsLogic
{
    public const int COLS = 12, ROWS = 12, KILLS_TO_WIN = 3, MAX_SKILL_DECK = 6;
    public const int BUBBLE_BURST_TURN = 1, BUBBLE_OUT_TURN = 1, RESURRECT_TURN = 1;

    private const int SKILLS_PER_SKILL = 8;

    /// <summary>The kinds of cards that players get.</summary>
    private static readonly SkillType[] AvailableSkills = [SkillType.ST_SHIELD, SkillType.ST_PURIFY, SkillType.ST_NEEDLE];

    private static readonly (int X, int Y)[] Directions = [(1, 0), (-1, 0), (0, 1), (0, -1)];

    private readonly Random _random;
    private readonly Stack<SkillType> _deck;
    private readonly int[][] _startings;
    private readonly int[] _scores = new int[2];

    /// <param name="players">The players in the order of their turns.</param>
    public TurnTacticsLogic(MapDef map, IEnumerable<InitialPlayerInfo> players, Random random)
    {
        _random = random;
        SkillType[] cards = [.. AvailableSkills.SelectMany(static skill => Enumerable.Repeat(skill, SKILLS_PER_SKILL))];
        random.Shuffle(cards);
        _deck = new(cards);
        var coords = Enumerable.Range(0, COLS * ROWS);
        Cells = [.. coords.Select(map.ObjectAt)];
        _startings = [[.. coords.Where(coord => map.IsStart(coord, 0))], [.. coords.Where(coord => map.IsStart(coord, 1))]];
        foreach (var info in players)
        {
            var starts = _startings[info.Team];
            Players.Add(new(info) { Coord = starts.FirstOrDefault(start => !Players.Exists(other => other.Coord == start), starts[0]) });
            DrawSkill(Players[^1]);
        }
    }

    /// <summary>The players in the order of their turns.</summary>
    public List<Player> Players { get; } = [];

    public ObjectType[] Cells { get; }

    /// <summary>The bubbles in the order in which they were placed.</summary>
    public List<Bubble> Bubbles { get; } = [];

    /// <summary>The number of the current round, beginning with 0.</summary>
    public int Turn { get; private set; }

    public static int GetLogicColumn(int coord) => coord % COLS;

    public static int GetLogicRow(int coord) => coord / COLS;

    public static int GetCoord(int column, int row) => column + row * COLS;

    public int GetTeamScore(int team) => _scores[team];

    public bool CheckFinish() => _scores.Max() >= KILLS_TO_WIN;

    public Bubble? BubbleAt(int coord) => Bubbles.Find(bubble => bubble.Coord == coord);

    /// <summary>Frees a trapped team mate, or pops a trapped rival.</summary>
    public void Touch(Player player, Player target)
    {
        if (!target.InBubble)
            return;
        target.BubbledTurn = null;
        if (target.Team == player.Team)
            return;
        target.DeadTurn = Turn;
        _scores[player.Team]++;
    }

    /// <summary>Bursts all bubbles whose time is over, and those that their water reaches.</summary>
    /// <returns>The cells that show water.</returns>
    public HashSet<int> CommitAction()
    {
        var bursting = Bubbles.FindAll(bubble => Turn >= bubble.PlacedTurn + BUBBLE_BURST_TURN);
        var reached = bursting.Select(static bubble => bubble.Coord).ToHashSet();
        var changed = new HashSet<int>();
        for (var i = 0; i < bursting.Count; i++)
            foreach (var direction in Directions)
                Spread(Line(bursting[i].Coord, direction, bursting[i].Power), reached, changed, bursting);
        reached.ExceptWith(changed);
        foreach (var player in Players.Where(player => player.CanBeBubbled && reached.Contains(player.Coord)))
            player.BubbledTurn = Turn;
        Bubbles.RemoveAll(bursting.Contains);
        return reached;
    }

    public void EndTurn()
    {
        var taken = new HashSet<int>();
        foreach (var player in Players)
        {
            if (Turn >= player.BubbledTurn + BUBBLE_OUT_TURN)
                player.BubbledTurn = null;
            if (Turn >= player.DeadTurn + RESURRECT_TURN)
                (player.DeadTurn, player.Coord) = (null, DrawStart(_startings[player.Team], taken));
            if (!player.IsDead && player.SkillsInHand.Count < MAX_SKILL_DECK)
                DrawSkill(player);
        }
        Turn++;
    }

    /// <summary>
    /// Returns all cells within this number of steps, each with its distance. The start is always included, even if it is blocked.
    /// </summary>
    /// <param name="isBlocked">Returns true for additional cells that can't be entered. Cells with blocks and bubbles can never be
    /// entered.</param>
    /// <param name="isStop">Returns true for cells that can be entered but not crossed.</param>
    public Dictionary<int, int> PlayerMovableCells(int from, int range, Predicate<int> isBlocked, Predicate<int> isStop)
    {
        var depths = new Dictionary<int, int> { [from] = 0 };
        for (var open = new Queue<int>([from]); open.TryDequeue(out var coord) && depths[coord] < range;)
            foreach (var next in Directions.SelectMany(direction => Line(coord, direction, 1)))
                if (Cells[next].CanPass() && BubbleAt(next) == null && !isBlocked(next) && depths.TryAdd(next, depths[coord] + 1) && !isStop(next))
                    open.Enqueue(next);
        return depths;
    }

    private static IEnumerable<int> Line(int start, (int X, int Y) direction, int length) =>
        from step in Enumerable.Range(1, length)
        let column = GetLogicColumn(start) + step * direction.X
        let row = GetLogicRow(start) + step * direction.Y
        where column is >= 0 and < COLS && row is >= 0 and < ROWS
        select GetCoord(column, row);

    /// <summary>
    /// Spreads the water in one direction. Cells that other water has already reached don't stop it, even if there was a box.
    /// </summary>
    private void Spread(IEnumerable<int> arm, HashSet<int> reached, HashSet<int> changed, List<Bubble> bursting)
    {
        foreach (var coord in arm.Where(coord => !reached.Contains(coord)))
        {
            var thing = Cells[coord];
            if (thing != ObjectType.OT_NONE && !thing.CanBreak())
                return;
            reached.Add(coord);
            if (BubbleAt(coord) is { } bubble)
                bursting.Add(bubble);
            if (thing == ObjectType.OT_NONE)
                continue;
            changed.Add(coord);
            Cells[coord] = thing.IsItem() ? ObjectType.OT_NONE : ObjectType.OT_POWER + _random.Next(4);
            return;
        }
    }

    private int DrawStart(int[] starts, HashSet<int> taken)
    {
        for (var draw = 0; draw < starts.Length; draw++)
            if (starts[_random.Next(starts.Length)] is var start && taken.Add(start))
                return start;
        return starts[_random.Next(starts.Length)];
    }

    private void DrawSkill(Player player)
    {
        if (!_deck.TryPop(out var card))
            return;
        player.SkillsInHand.Add(card);
        player.SkillsInHand.Sort();
    }

    /// <param name="Team">0 for the left team and 1 for the right team.</param>
    public sealed record InitialPlayerInfo(int ID, int Team, CharacterType CharType, string Name);

    public sealed record Bubble(int Coord, Player Owner, int Power, int PlacedTurn);

    public sealed class Player(InitialPlayerInfo info)
    {
        public InitialPlayerInfo Info => info;
        public int Team => info.Team;
        public CharInitAttr CharAttr => CharInitAttr.Get(info.CharType);
        public Stats Stats { get; set; } = CharInitAttr.Get(info.CharType).Min;
        public int Coord { get; set; }
        public int? BubbledTurn { get; set; }
        public int? DeadTurn { get; set; }

        /// <summary>True while a skill has stunned the player. No skill in this game does that yet.</summary>
        public bool IsStunned { get; set; }

        public List<SkillType> SkillsInHand { get; } = [];

        public bool InBubble => BubbledTurn != null;
        public bool IsDead => DeadTurn != null;
        public bool CanBeBubbled => !InBubble && !IsDead;
    }
}
