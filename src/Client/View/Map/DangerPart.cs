/*
 * Update collects the bursts of bubbles close to expiry, and Draw paints them from that list, so
 * the marks are as fresh as the last Update. Cells reached by several bursts are marked once.
 * TurnFromUp gives the angle of the arrows.
 */
using System.Numerics;
using Kiv.Common;
using Kiv.Engine.Drawing;
using Kiv.Simulation.Bubbles;

namespace Kiv.Client.View.Map;

/// <summary>Marks on the floor where the water of bubbles about to burst will run.</summary>
public sealed class DangerPart(MatchView view) : MatchPart(view)
{
    private const float ShownSeconds = 0.7f;

    private readonly Sprite? _mark = MatchArt.Load("Ingame/mark/danger");
    private readonly Sprite? _arrow = MatchArt.Load("Ingame/mark/danger_arrow");
    private readonly List<StBurst> _bursts = [];
    private readonly HashSet<StCellCoord> _marked = [];

    public override void Update(float delta)
    {
        // AppendBurst adds to the list, so without this the bursts of earlier updates would stay
        // marked.
        _bursts.Clear();
        foreach (var bubble in Core.GetAllBubbles())
            if (!bubble.BeingThrownState && !bubble.IsRemote && bubble.ExpireGameTime - Core.CurrentTime < ShownSeconds)
                bubble.AppendBurst(Core, 0, null, _bursts);
    }

    public override void Draw(in Painter painter)
    {
        _marked.Clear();
        // Pulses between 0.7 and 1, once every 0.35 seconds.
        var alpha = 0.85f + 0.15f * MathF.Cos(View.Time * MathF.Tau / 0.35f);
        foreach (var burst in _bursts)
        {
            // The blocked test comes first so that a blocked burst doesn't claim the cell. Of the
            // others, the first to reach a cell decides its arrow.
            if (burst.BurstType == EBurst.kBlocked || !_marked.Add(burst.Coordinate))
                continue;
            painter.Put(_mark, burst.Coordinate.Center, Depth.Marks, alpha: alpha);
            if (burst.Direction != EDirectionType.kNone)
                painter.Put(_arrow, burst.Coordinate.Center, Depth.Marks, order: 1, turn: burst.Direction.TurnFromUp());
        }
    }
}

internal static class Turns
{
    /// <summary>Degrees counter-clockwise by which a picture that points up is turned to point this way.</summary>
    public static float TurnFromUp(this EDirectionType direction) => direction switch
    {
        EDirectionType.kLeft => 90,
        EDirectionType.kRight => -90,
        EDirectionType.kDown => 180,
        _ => 0,
    };
}
