namespace Kiv.Simulation.Bots;

/// <summary>What a behaviour tree works on.</summary>
internal readonly record struct StBtParam(AIView AIData);

/// <summary>One step of a behaviour tree.</summary>
internal abstract class BTNode
{
    /// <summary>Returns true if the step has dealt with this tick, and false if it doesn't apply.</summary>
    public abstract bool Process(StBtParam param);
}

/// <summary>A step that does something itself.</summary>
internal abstract class BTBaseNode : BTNode
{
    public sealed override bool Process(StBtParam param) => Process(param.AIData);

    protected abstract bool Process(AIView ai);
}

internal abstract class CompositeNode(BTNode[] childrens) : BTNode
{
    protected BTNode[] Childrens => childrens;
}

/// <summary>Tries its steps in turn until one applies.</summary>
internal class Selector(params BTNode[] childrens) : CompositeNode(childrens)
{
    public override bool Process(StBtParam param)
    {
        foreach (var child in Childrens)
        {
            if (child.Process(param))
                return true;
        }
        return false;
    }
}

/// <summary>Takes its steps in turn until one doesn't apply.</summary>
internal sealed class Sequence(params BTNode[] childrens) : CompositeNode(childrens)
{
    public override bool Process(StBtParam param)
    {
        foreach (var child in Childrens)
        {
            if (!child.Process(param))
                return false;
        }
        return true;
    }
}

/// <summary>
/// Once a second, goes through the priorities of the player's AI type, one in each tick, until the player has done something. Each child acts only for its own
/// priority.
/// </summary>
internal sealed class SpecialActionNodeSelector(params BTNode[] childrens) : Selector(childrens)
{
    private const float Pause = 1;

    private float _interval;

    public override bool Process(StBtParam param)
    {
        var ai = param.AIData;
        _interval += ai.Core.Environment.FrameDelta;
        if (_interval <= Pause || ai.IsForcedToDiveIntoDanger || ai.IsForcedToMove)
            return false;
        var hasActed = base.Process(param);
        if (hasActed && !ai.IsForcedToMove && !ai.IsForcedToStopCharacter)
            ai.ResetTargetCoord();
        if (ai.IncreasePriorityIndex() && !hasActed)
            return false;
        _interval = 0;
        return true;
    }
}
