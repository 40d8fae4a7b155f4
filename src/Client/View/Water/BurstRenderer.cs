using System.Numerics;
using Kiv.Common;
using Kiv.Engine.Drawing;
using Kiv.Engine.Scene;
using Kiv.Simulation.Bubbles;

namespace Kiv.Client.View.Water;

/// <summary>
/// All bursts of a match: arms that rush out, hold and thin away, crowns on their centres, and puddles that dry. Its object
/// stands at the board's lower left corner.
/// </summary>
public sealed class BurstRenderer : Renderer, IUpdate
{
    private const float RushTime = 0.16f, ThinTime = 0.1f, DryTime = 0.6f;

    /// <summary>Lines of water lie right above the floor of all rows, below everything that stands on it.</summary>
    private const float WaterZ = 183;

    /// <summary>Cells a second.</summary>
    private const float StreamSpeed = 5;

    private readonly List<(List<Burst> Bursts, float Age)> _chains = [];

    /// <summary>Seconds that water stays dangerous.</summary>
    public float Duration { get; set; } = 0.5f;

    /// <summary>Shows the water of one event of the match.</summary>
    /// <param name="age">Seconds since it burst.</param>
    public void Show(IEnumerable<StBurst> cells, float age = 0) => _chains.Add((Burst.Of(cells), age));

    public void Clear() => _chains.Clear();

    public void Update()
    {
        for (var i = _chains.Count - 1; i >= 0; i--)
        {
            var (bursts, age) = _chains[i];
            _chains[i] = (bursts, age += Host.Clock.Delta);
            if (age > Duration + DryTime)
                _chains.RemoveAt(i);
        }
    }

    public override void Draw(Renderer2D renderer)
    {
        foreach (var (bursts, age) in _chains)
            foreach (var burst in bursts)
            {
                if (age > Duration - ThinTime)
                    DrawPuddles(renderer, burst, Math.Clamp((age - Duration) / DryTime, 0, 1));
                if (age >= burst.Delay && age < Duration)
                    DrawWater(renderer, burst, age - burst.Delay, Duration - age);
            }
    }

    private void DrawWater(Renderer2D renderer, Burst burst, float age, float left)
    {
        var sprites = WaterSprites.Instance;
        var center = Origin + burst.Center.Center;
        var run = 1 - MathF.Pow(1 - Math.Min(1, age / RushTime), 2.4f);
        var power = (1 + 0.12f * (1 - run)) * (0.6f + 0.4f * Math.Min(1, left / ThinTime));
        var alpha = Math.Min(1, left / (ThinTime * 0.4f));

        for (var layer = 0; layer < 3; layer++)
        {
            var sort = new SortKey(SortingLayer, WaterZ, layer);
            renderer.Draw(sprites.Centre[layer], center, sort, power, alpha: alpha);
            foreach (var arm in burst.Arms)
                DrawArm(renderer, sprites.Arm(arm.Direction, arm.IsBlocked).Layers[layer], center, arm.Direction, arm.Length * run, power, sort, alpha);
        }
        foreach (var arm in burst.Arms)
        {
            var tip = center + Step(arm.Direction) * arm.Length * run;
            DrawStreaks(renderer, tip, arm, arm.Length * run, power, age, alpha);
            if (!arm.IsJoined || run < 0.9f)
                renderer.Draw(sprites.Arm(arm.Direction, arm.IsBlocked).Front, tip, new SortKey(SortingLayer, WaterZ, 4), alpha: alpha * run);
        }

        // The crown stands up: it covers what belongs to its row.
        var opening = age < 0.06f ? 0.7f + 0.42f * age / 0.06f : 1 + 0.12f * Math.Max(0, 1 - (age - 0.06f) / 0.1f);
        renderer.Draw(sprites.Crown, center, new SortKey(SortingLayer, 3 * burst.Center.Y - 1.2f), opening * power, alpha: alpha);
    }

    /// <summary>A strip has its pivot at the tip: the window ends at the middle of the burst.</summary>
    private static void DrawArm(Renderer2D renderer, Sprite? strip, Vector2 center, EDirectionType direction, float length, float power, SortKey sort, float alpha)
    {
        const float far = 20;
        var window = direction switch
        {
            EDirectionType.kRight => new Rect(-length, -far, length + far, 2 * far),
            EDirectionType.kLeft => new Rect(-far, -far, length + far, 2 * far),
            EDirectionType.kUp => new Rect(-far, -length, 2 * far, length + far),
            _ => new Rect(-far, -far, 2 * far, length + far),
        };
        var width = direction.IsHorizontal() ? new Vector2(1, power) : new Vector2(power, 1);
        renderer.DrawPart(strip, window, SpriteDrawing.Place(center + Step(direction) * length, width), sort, alpha);
    }

    /// <summary>The pattern repeats after each cell, so that it may wander under its window for ever.</summary>
    private void DrawStreaks(Renderer2D renderer, Vector2 tip, BurstArm arm, float length, float power, float age, float alpha)
    {
        var ahead = arm.IsBlocked ? -0.19f : 0.06f;
        var wander = age * StreamSpeed % 1;
        var angle = arm.Direction switch { EDirectionType.kUp => 0, EDirectionType.kLeft => 90, EDirectionType.kDown => 180, _ => -90 };
        var window = new Rect(-1, -length - wander, 2, length + ahead);
        var world = Matrix3x2.CreateTranslation(0, wander) * SpriteDrawing.Place(tip, new Vector2(power, 1), angle);
        renderer.DrawPart(WaterSprites.Instance.Streaks, window, world, new SortKey(SortingLayer, WaterZ, 3), alpha);
    }

    private void DrawPuddles(Renderer2D renderer, Burst burst, float dry)
    {
        foreach (var cell in burst.Wet)
            renderer.Draw(WaterSprites.Instance.Puddle(cell), Origin + cell.Center, new SortKey(SortingLayer, WaterZ + 0.5f), (cell == burst.Center ? 1.1f : 0.95f) * (1 - dry));
    }

    private Vector2 Origin => Transform.World.Flat().Translation;

    private static Vector2 Step(EDirectionType direction) => CellCoordUtil.ToVector2(direction.ToCellCoord());
}
