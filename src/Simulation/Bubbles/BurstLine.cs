namespace Kiv.Simulation.Bubbles;

/// <summary>Lets the water of one explosion flow along straight lines of the board, and through pipes.</summary>
public ref struct BurstLine(
    IGameWorld world, IExplosive source, uint timestamp, List<IExplosive>? affected, List<StBurst> result)
{
    // These lists are made only when water meets a pipe, which is rare.
    private List<PipeFlow>? _entered;
    private HashSet<PipeFlow>? _knownPipes;

    public void Flow(StCellCoord from, EDirectionType direction, int power, bool piercing)
    {
        var step = direction.ToCellCoord();
        var cell = from;
        for (int range = 1; range <= power; range++)
        {
            cell += step;
            if (!FlowInto(cell, direction, direction, power, range, piercing))
                return;
        }
    }

    /// <summary>
    /// Water that enters a pipe comes out of all other pipes, at every opening. Its range is what was left when it entered.
    /// </summary>
    public void FlowThroughPipes()
    {
        if (_entered == null)
            return;
        // When water from one pipe enters another, that pipe comes next, before the ones that still wait.
        Stack<PipeFlow> waiting = [];
        TakeEntered(waiting);
        while (waiting.TryPop(out var flow))
        {
            foreach (var pipe in world.WaterPipes)
            {
                if (pipe.Coordinate == flow.Pipe)
                    continue;
                for (var mouth = EDirectionType.kLeft; mouth <= EDirectionType.kDown; mouth++)
                {
                    if (pipe.Specialty.HasMouth(mouth))
                        FlowOut(pipe.Coordinate, mouth, flow);
                }
            }
            TakeEntered(waiting);
        }
    }

    private readonly void TakeEntered(Stack<PipeFlow> waiting)
    {
        for (int i = _entered!.Count - 1; i >= 0; i--)
            waiting.Push(_entered[i]);
        _entered.Clear();
    }

    private void FlowOut(StCellCoord from, EDirectionType mouth, PipeFlow flow)
    {
        var step = mouth.ToCellCoord();
        var cell = from;
        for (int range = 1; range <= flow.Power; range++)
        {
            cell += step;
            // The objects here are tested with the direction in which the water entered the pipe, not the one in which it came out.
            if (!FlowInto(cell, mouth, flow.Direction, flow.Power, range, piercing: false))
                return;
        }
    }

    /// <summary>Returns whether the water flows on behind the cell.</summary>
    private bool FlowInto(
        StCellCoord cell, EDirectionType direction, EDirectionType testDirection, int power, int range, bool piercing)
    {
        if (world.TileAt(cell) is not { } tile)
        {
            Add(cell, direction, EBurst.kBlocked, piercing);
            return false;
        }
        var test = tile.TestBurst(testDirection, null);
        switch (test.Result)
        {
            case Tile.TileBurstTestType.kBroken:
                Add(cell, direction, EBurst.kHasBroken, piercing);
                return piercing;
            case Tile.TileBurstTestType.kBlocked:
                Add(cell, direction, EBurst.kBlocked, piercing);
                return false;
            case Tile.TileBurstTestType.kPopulatedByPipe:
                EnterPipe(new PipeFlow(cell, power + 1 - range, direction.Opposite()));
                return false;
            case Tile.TileBurstTestType.kBurst:
                affected?.Add((IExplosive)test.ObjectInstance!);
                break;
        }
        Add(cell, direction, range == power ? EBurst.kEnd : EBurst.kNormal, piercing);
        return true;
    }

    /// <summary>
    /// Notes that water has entered a pipe. If the same pipe was entered before, in the same direction and as
    /// strongly, the water ends there.
    /// </summary>
    private void EnterPipe(PipeFlow flow)
    {
        _knownPipes ??= [];
        if (!_knownPipes.Add(flow))
            return;
        _entered ??= [];
        _entered.Add(flow);
    }

    private readonly void Add(StCellCoord cell, EDirectionType direction, EBurst type, bool piercing) =>
        result.Add(new StBurst(cell, source, direction, type, timestamp, piercing));

    /// <param name="Pipe">The cell of the pipe that the water entered.</param>
    /// <param name="Direction">The direction from which the water came.</param>
    private readonly record struct PipeFlow(StCellCoord Pipe, int Power, EDirectionType Direction);
}
