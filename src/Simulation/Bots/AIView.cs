namespace Kiv.Simulation.Bots;

/// <summary>
/// One computer player. It looks at the board now and then, decides where to go and what to do there, and walks in
/// between. It acts on its player directly, as a user's buttons would.
/// </summary>
public sealed partial class AIView : IAIView, IDisposable
{
    private readonly AISystem _board;
    private readonly SimRandom _random;
    private AILevelTable.AILevelData _level = new();
    private float _nextThought;

    /// <param name="type">Row of the AI types: what the player likes to do.</param>
    /// <param name="time">Row of the AI times: its level in each tenth of the match.</param>
    /// <param name="level">Row of the AI levels, where the times don't tell one.</param>
    public AIView(GameCore core, Player player, int type, int time, int level)
    {
        Core = core;
        Player = player;
        _board = (AISystem)core.AICommonDataProvider!;
        _random = core.Environment.Random;
        player.SetAIPattern(isAI: true, (uint)type, (uint)time, (uint)level);
        SetAiLevel(level);
        core.AddAIView(this);
    }

    public GameCore Core { get; }

    public Player Player { get; }

    /// <summary>Off, the player stands where it is.</summary>
    public bool IsActive { get; set; } = true;

    public void SetAiLevel(int level) => _level = AILevelTable.GetTableRow(level) ?? _level;

    public void Dispose() => Core.RemoveAIView(this);

    public void UpdateInSystem()
    {
        if (!IsActive || Player.State is not { CanProcessMove: true })
        {
            _path.Clear();
            return;
        }
        if (Core.CurrentTime >= _nextThought)
            Think();
        Walk();
    }

    private bool Chance(int perMille) => _random.Next(1000) < perMille;

    private void Think()
    {
        _nextThought = Core.CurrentTime + _level.CheckInterval.MsToSec() * (0.7f + 0.6f * _random.NextFloat());
        _board.Search.Run(Player, Player.TargetCoord, int.MaxValue, (uint)_level.WarningTimestampMargin);
        if (Player.IsInBalloonState)
            return;
        if (_board.IsThreatened(_board.IndexOf(Player.TargetCoord)))
        {
            Flee();
            return;
        }
        if (GoTouch() || IsOnItsWay())
            return;
        ChooseGoal();
    }
}
