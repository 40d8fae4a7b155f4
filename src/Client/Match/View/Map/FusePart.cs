using Kiv.Simulation.Bubbles;
using Kiv.Simulation.Events;

namespace Kiv.Client.Match;

/// <summary>
/// Calculates when each bubble will really burst and which cells its water will reach. If the water of another bubble reaches it first, it
/// bursts earlier than its own fuse shows.
/// </summary>
public sealed class FusePart : MatchPart
{
    private readonly Dictionary<uint, Fuse> _fuses = [];
    private readonly Stack<Fuse> _spare = [];
    private readonly List<Bubble> _byTime = [];
    private readonly List<IExplosive> _reached = [];
    private bool _isStale = true;

    public FusePart(MatchView view) : base(view)
    {
        // Each object that appears, disappears or breaks can change where the water goes.
        Listen<TileObjectChangeEventData>(_ => _isStale = true);
    }

    public Dictionary<uint, Fuse>.ValueCollection All => _fuses.Values;

    /// <summary>The seconds until the bubble bursts.</summary>
    public float TimeLeft(Bubble bubble) =>
        MathF.Max(0, (_fuses.TryGetValue(bubble.UID, out var fuse) ? fuse.BurstTime : bubble.ExpireGameTime) - Core.CurrentTime);

    /// <summary>
    /// True if the bubble is in one line with a bubble of a team mate. The water of such bubbles passes through everything.
    /// </summary>
    public bool IsLinked(Bubble bubble) => _fuses.TryGetValue(bubble.UID, out var fuse) && fuse.IsLinked;

    public override void Update(float delta)
    {
        if (!_isStale)
            return;
        _isStale = false;
        foreach (var fuse in _fuses.Values)
            _spare.Push(fuse);
        _fuses.Clear();
        _byTime.Clear();
        foreach (var bubble in Core.GetAllBubbles())
            if (!bubble.BeingThrownState && Core.InBounds(bubble.Coordinate))
                _byTime.Add(bubble);
        _byTime.Sort(static (a, b) => a.ExpireGameTime.CompareTo(b.ExpireGameTime));

        // Begins with the bubble that bursts first. Its time is final then and can be passed on to the bubbles that its water reaches.
        foreach (var bubble in _byTime)
        {
            var fuse = FuseOf(bubble);
            fuse.IsLinked = Core.IsTeamChainBubble(DirectionExtension.Horizontals, bubble) || Core.IsTeamChainBubble(DirectionExtension.Verticals, bubble);
            _reached.Clear();
            bubble.AppendBurst(Core, 0, _reached, fuse.Water);
            foreach (var other in _reached)
                if (other is Bubble reached)
                    FuseOf(reached).BurstTime = MathF.Min(FuseOf(reached).BurstTime, fuse.BurstTime);
        }
    }

    private Fuse FuseOf(Bubble bubble)
    {
        if (_fuses.TryGetValue(bubble.UID, out var fuse))
            return fuse;
        if (!_spare.TryPop(out fuse))
            fuse = new Fuse();
        (fuse.Bubble, fuse.BurstTime) = (bubble, bubble.ExpireGameTime);
        fuse.Water.Clear();
        return _fuses[bubble.UID] = fuse;
    }

    public sealed class Fuse
    {
        public Bubble Bubble { get; set; } = null!;

        /// <summary>The match time in seconds.</summary>
        public float BurstTime { get; set; }
        public bool IsLinked { get; set; }
        public List<StBurst> Water { get; } = [];
    }
}
