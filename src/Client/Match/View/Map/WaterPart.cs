using System.Numerics;
using Kiv.Engine.Drawing;
using Kiv.Simulation.Bubbles;
using Kiv.Simulation.Events;
using Kiv.Simulation.Skills;

namespace Kiv.Client.Match;

/// <summary>
/// Draws the water of bursting bubbles: a splash at each centre and one long strip in each direction, or a row of small splashes if the water
/// breaks through everything. All strips are drawn layer by layer, so that the water of several bubbles looks like one area.
/// </summary>
public sealed class WaterPart : MatchPart
{
    private const float RunSeconds = 0.16f;
    private const float ThinSeconds = 0.1f;
    private const float DrySeconds = 0.6f;

    /// <summary>How far the water flows into an obstacle, measured in cells from the middle of the last free cell.</summary>
    private const float IntoBlock = 0.62f;

    /// <summary>The size of the water when several bubbles burst together. 1 is the normal size.</summary>
    private const float ChainPower = 1.1f;

    /// <summary>The size of the splashes in a row, which are one cell apart.</summary>
    private const float RowPower = 0.72f;

    private const int LastShape = 15;

    private static readonly string[] WayNames = ["", "left", "right", "up", "down"];

    private readonly Arm[] _arms = [.. WayNames.Select(way => new Arm($"arm_{way}", $"tip_{way}"))];
    private readonly Arm[] _blockedArms = [.. WayNames.Select(way => new Arm($"blocked_{way}", $"splash_{way}"))];
    private readonly Sprite?[] _centre = Layers("centre");
    private readonly Sprite? _crown = MatchArt.Load("Ingame/burst/crown");
    private readonly Sprite? _streaks = MatchArt.Load("Ingame/burst/streaks");
    private readonly Sprite?[] _puddles = [.. Enumerable.Range(1, 4).Select(i => MatchArt.Load($"Ingame/burst/puddle_{i}"))];
    private readonly List<Flow> _flows = [];

    public WaterPart(MatchView view) : base(view) => Listen<InvokeBurstEventData>(Add);

    /// <summary>Whether there is still water on the board that can trap players.</summary>
    public bool IsFlowing => _flows.Exists(flow => flow.Age < FallUntil);

    // The water is visible exactly as long as it can trap players.
    private float FallUntil => Core.InGame.BubbleBurstDurationInMs * 0.001f;
    private float HoldUntil => FallUntil - ThinSeconds;
    private float DryUntil => FallUntil + DrySeconds;

    /// <summary>Whether water that can trap players stands on the cell.</summary>
    public bool IsWet(StCellCoord cell) => _flows.Exists(flow => flow.Age < FallUntil && Vector2.Distance(cell.Center,
        Vector2.Clamp(cell.Center, Vector2.Min(flow.From, flow.End), Vector2.Max(flow.From, flow.End))) < 0.5f);

    public override void Update(float delta)
    {
        for (var i = _flows.Count - 1; i >= 0; i--)
        {
            _flows[i] = _flows[i] with { Age = _flows[i].Age + delta };
            if (_flows[i].Age > DryUntil)
                _flows.RemoveAt(i);
        }
    }

    public override void Draw(in Painter painter)
    {
        foreach (var flow in _flows)
        {
            if (flow.Age >= FallUntil - 0.05f)
                DrawPuddles(painter, flow);
            if (flow.Age >= FallUntil)
                continue;
            var thin = flow.Age < HoldUntil ? 1 : 1 - 0.4f * (flow.Age - HoldUntil) / (FallUntil - HoldUntil);
            if (flow.Way == EDirectionType.kNone)
                DrawCentre(painter, flow, thin);
            else
                DrawArm(painter, flow, thin);
        }
    }

    /// <summary>PERF: equal shapes in one layer are drawn one after the other, so that they need few draw calls.</summary>
    private static int Order(int layer, int shape) => layer * (LastShape + 1) + shape;

    private void DrawCentre(in Painter painter, in Flow flow, float thin)
    {
        var grown = flow.Age < 0.08f ? JOVEasing.BackOut(flow.Age, 0.6f, 0.4f, 0.08f) : 1;
        var size = grown * thin * flow.Power;
        for (var layer = 0; layer < _centre.Length; layer++)
            painter.Put(_centre[layer], flow.From, Depth.Water, Order(layer, LastShape), size);
        painter.Put(_crown, flow.From, Depth.Effect((int)flow.From.Y), order: 3, size * (flow.Power > 1 ? 1.04f : 1));
    }

    private void DrawArm(in Painter painter, in Flow flow, float thin)
    {
        var run = flow.Length * (flow.Age < RunSeconds ? JOVEasing.QuadraticOut(flow.Age, 0, 1, RunSeconds) : 1);
        var isBlocked = flow.IsBlocked && flow.Age >= RunSeconds * 0.8f;
        var arm = (isBlocked ? _blockedArms : _arms)[(int)flow.Way];
        var shape = (int)flow.Way + (isBlocked ? _arms.Length : 0);
        var step = flow.Way.ToVector2();
        var end = flow.From + step * run;
        var across = thin * flow.Power;
        var scale = flow.Way.IsHorizontal() ? new Vector2(1, across) : new Vector2(across, 1);

        // The strip is positioned by its far end. The part that would stick out behind the centre is cut off.
        var behind = Behind(flow.Way, run);
        for (var layer = 0; layer < arm.Layers.Length; layer++)
            painter.PutPart(arm.Layers[layer], behind, default, end, scale, Depth.Water, Order(layer, shape), 0);

        var front = isBlocked ? -12 / 64f : 4 / 64f;
        var slide = new Vector2(0, flow.Age * 5 % 1);
        painter.PutPart(_streaks, new Rect(-1, -run, 2, run + front), slide, end, new Vector2(across, 1), Depth.Water, Order(3, 0), flow.Way.TurnFromUp());
        painter.Put(arm.Front, end, Depth.Water, Order(4, shape));
    }

    /// <summary>Draws puddles where the water was. They can't trap players.</summary>
    private void DrawPuddles(in Painter painter, in Flow flow)
    {
        var size = 1 - Math.Clamp((flow.Age - FallUntil) / (DryUntil - FallUntil), 0, 1);
        var step = flow.Way.ToVector2();
        var first = flow.Way == EDirectionType.kNone ? 0 : 1;
        for (var i = first; i <= (int)flow.Length; i++)
        {
            var at = flow.From + step * i;
            painter.Put(_puddles[((int)at.X * 3 + (int)at.Y) % _puddles.Length], at, Depth.Marks, order: 5, scale: size, alpha: 0.6f);
        }
    }

    private static Rect Behind(EDirectionType way, float run) => way switch
    {
        EDirectionType.kRight => new Rect(-run, -2, run + 2, 4),
        EDirectionType.kLeft => new Rect(-2, -2, run + 2, 4),
        EDirectionType.kUp => new Rect(-2, -run, 4, run + 2),
        _ => new Rect(-2, -2, 4, run + 2),
    };

    /// <summary>Combines the cells with water into centres and strips. Strips that come out of pipes have no centre.</summary>
    private void Add(InvokeBurstEventData bursts)
    {
        var list = bursts.BurstList;
        var centres = 0;
        for (var i = 0; i < list.Count; i++)
        {
            var burst = list[i];
            if (!View.IsRecent(burst.InvokeTimestamp))
                continue;
            // Piercing skills show an effect of their own instead of water.
            if (burst.Explosive is ExplosionFromSkill { IsPiercing: true } strike)
                View.Effects.Play((EEffect)strike.ParticleId, burst.Coordinate);
            else if (burst.Direction == EDirectionType.kNone)
                AddSplash(burst, centres++ > 0 ? ChainPower : 1);
            else if (!burst.Piercing)
                i = AddArm(list, i, centres);
            else if (burst.BurstType is EBurst.kNormal or EBurst.kEnd)
                AddSplash(burst, RowPower);
        }
    }

    private void AddSplash(StBurst burst, float power) => _flows.Add(new Flow(burst.Coordinate.Center, EDirectionType.kNone, 0, false, power));

    /// <summary>Combines the cells of one line into a strip. Returns the index of the last cell in the list.</summary>
    private int AddArm(IReadOnlyList<StBurst> list, int start, int centres)
    {
        var first = list[start];
        var step = first.Direction.ToVector2();
        var end = start + 1;
        while (end < list.Count && list[end].Direction == first.Direction && list[end].Explosive == first.Explosive
            && list[end].Coordinate == first.Coordinate + step * (end - start))
            end++;
        var isBlocked = list[end - 1].BurstType is EBurst.kBlocked or EBurst.kHasBroken;
        var power = centres > 1 ? ChainPower : 1;
        var length = end - start - (isBlocked ? 1 - IntoBlock : 0);
        _flows.Add(new Flow(first.Coordinate.Center - step, first.Direction, length, isBlocked, power));
        return end - 1;
    }

    private static Sprite?[] Layers(string name) =>
        [MatchArt.Load($"Ingame/burst/{name}_edge"), MatchArt.Load($"Ingame/burst/{name}_foam"), MatchArt.Load($"Ingame/burst/{name}_stream")];

    private sealed class Arm(string name, string front)
    {
        public Sprite?[] Layers { get; } = WaterPart.Layers(name);
        public Sprite? Front { get; } = MatchArt.Load("Ingame/burst/" + front);
    }

    /// <summary>One strip of water. Without a direction it is a centre.</summary>
    private readonly record struct Flow(Vector2 From, EDirectionType Way, float Length, bool IsBlocked, float Power, float Age = 0)
    {
        public Vector2 End => From + Way.ToVector2() * Length;
    }
}
