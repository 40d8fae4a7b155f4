namespace Kiv.Simulation.Bubbles;

/// <summary>Lets the water of one explosion flow along the lines of the board and through its pipes.</summary>
public ref struct BurstLine(
    IGameWorld world, IExplosive source, uint timestamp, List<IExplosive>? affected, List<StBurst> result)
{
    // Pipes are rare: most explosions never make these.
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
    /// Water that enters one pipe leaves every other one, through all its mouths, with the range it had left.
    /// </summary>
    public void FlowThroughPipes()
    {
        if (_entered == null)
            return;
        // Depth first: the pipes that this water enters come before those that still wait.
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
            // Objects meet this water as if it still flowed the way it entered the pipe.
            if (!FlowInto(cell, mouth, flow.Direction, flow.Power, range, piercing: false))
                return;
        }
    }

    /// <summary>Returns whether the water goes on behind the cell.</summary>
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

    /// <summary>Water that comes round to a pipe it has been through, the same way and as strong, ends there.</summary>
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
    /// <param name="Direction">The opposite of the way it flowed in.</param>
    private readonly record struct PipeFlow(StCellCoord Pipe, int Power, EDirectionType Direction);
}
