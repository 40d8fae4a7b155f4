/*
 * Loads the pictures for bubbles, bursts and danger marks, and draws them. WaterSprites loads its
 * whole set when its instance is created, and renderers then pick from it by team, remaining cord,
 * cell or direction. A picture may be null, and the lookups pass that on; the extensions in
 * SpriteDrawing skip it, so a missing picture leaves a gap instead of causing an exception. The
 * same extensions turn position, scale and angle into the matrix that Renderer2D takes.
 */
using System.Numerics;
using Kiv.Common;
using Kiv.Client.Util;
using Kiv.Engine.Drawing;

namespace Kiv.Client.View.Water;

/// <summary>The pictures of bubbles and bursts, loaded once for all of them.</summary>
public sealed class WaterSprites : Singleton<WaterSprites>
{
    /// <summary>
    /// The counts must match the numbered files. With 32 steps, a cord that is half left shows
    /// fuse_16; a burnt one would give 32, which Cord clamps to 31.
    /// </summary>
    private const int TeamShapes = 8, CordSteps = 32, PuddleShapes = 4;

    private readonly Sprite?[] _balls = Load("Ingame/Bubble/ball_", TeamShapes);
    private readonly Sprite?[] _hotBalls = [.. Enumerable.Range(0, TeamShapes).Select(team => Load($"Ingame/Bubble/ball_{team}_hot"))];
    private readonly Sprite?[] _cords = [.. Enumerable.Range(0, CordSteps).Select(step => Load($"Ingame/Bubble/fuse_{step:00}"))];
    /// <summary>
    /// These files count from 1, so index 0 holds puddle_1.
    /// </summary>
    private readonly Sprite?[] _puddles = [.. Enumerable.Range(1, PuddleShapes).Select(shape => Load($"Ingame/Burst/puddle_{shape}"))];
    private readonly ArmSprites[] _open = ArmSprites.All("arm", "tip"), _blocked = ArmSprites.All("blocked", "splash");

    public Sprite? BubbleShadow { get; } = Load("Ingame/Bubble/shadow");
    public Sprite? PlainBall { get; } = Load("Ingame/Bubble/ball");
    public Sprite? Spark { get; } = Load("Ingame/Bubble/spark");
    public Sprite? TrapShadow { get; } = Load("Ingame/Bubble/trap_shadow");
    public Sprite? TrapBack { get; } = Load("Ingame/Bubble/trap_back");
    public Sprite? TrapFront { get; } = Load("Ingame/Bubble/trap_front");
    public Sprite? Danger { get; } = Load("Ingame/Mark/danger");
    public Sprite? DangerArrow { get; } = Load("Ingame/Mark/danger_arrow");
    public Sprite? Streaks { get; } = Load("Ingame/Burst/streaks");
    public Sprite? Crown { get; } = Load("Ingame/Burst/crown");

    /// <summary>What lies under the crown, layer by layer as the arms.</summary>
    public IReadOnlyList<Sprite?> Centre { get; } = [Load("Ingame/Burst/centre_edge"), Load("Ingame/Burst/centre_foam"), Load("Ingame/Burst/centre_stream")];

    /// <summary>A team below 0 has none of the shapes.</summary>
    public Sprite? Ball(int team) => team < 0 ? PlainBall : _balls[team % TeamShapes];

    /// <summary>
    /// A negative team gets shape 0, and team 9 wraps around to shape 1.
    /// </summary>
    public Sprite? HotBall(int team) => _hotBalls[Math.Max(0, team) % TeamShapes];

    /// <param name="left">1 for a whole cord, 0 for a burnt one.</param>
    public Sprite? Cord(float left) => _cords[Math.Clamp((int)((1 - left) * CordSteps), 0, CordSteps - 1)];

    /// <summary>
    /// Derives the shape from the cell, so a cell keeps its puddle from frame to frame. The mask
    /// applies to the whole sum and clears the sign bit, as a negative index would throw. Cell (2,
    /// 1) gives 17 % 4 = 1, which is puddle_2.
    /// </summary>
    public Sprite? Puddle(StCellCoord cell) => _puddles[(cell.X * 7 + cell.Y * 3 & int.MaxValue) % PuddleShapes];

    public ArmSprites Arm(EDirectionType direction, bool isBlocked) => (isBlocked ? _blocked : _open)[(int)direction];

    internal static Sprite? Load(string path) => JOVResources.Load<Sprite>(path);

    private static Sprite?[] Load(string path, int count) => [.. Enumerable.Range(0, count).Select(number => Load(path + number))];
}

/// <summary>An arm of water in one direction: edge, foam and stream, and what flies ahead of it.</summary>
public sealed record ArmSprites(IReadOnlyList<Sprite?> Layers, Sprite? Front)
{
    /// <summary>
    /// Arm indexes the result with the enum's number, so a change to EDirectionType must be
    /// repeated in this list. Indexes 0 and 3 both use the pictures for up.
    /// </summary>
    internal static ArmSprites[] All(string arm, string front) =>
    [
        .. new[] { "up", "left", "right", "up", "down" }.Select(way => new ArmSprites( // in the order of EDirectionType
            [WaterSprites.Load($"Ingame/Burst/{arm}_{way}_edge"), WaterSprites.Load($"Ingame/Burst/{arm}_{way}_foam"), WaterSprites.Load($"Ingame/Burst/{arm}_{way}_stream")],
            WaterSprites.Load($"Ingame/Burst/{front}_{way}"))),
    ];
}

internal static class SpriteDrawing
{
    public static void Draw(this Renderer2D renderer, Sprite? sprite, Vector2 position, SortKey sort, float scale = 1, float angle = 0, float alpha = 1) =>
        renderer.Draw(sprite, position, sort, new Vector2(scale), angle, alpha);

    /// <summary>
    /// The scale is required here, so that a call without one resolves to the overload above.
    /// </summary>
    public static void Draw(this Renderer2D renderer, Sprite? sprite, Vector2 position, SortKey sort, Vector2 scale, float angle = 0, float alpha = 1)
    {
        if (sprite != null)
            renderer.Draw(sprite, Place(position, scale, angle), sort, new Look(Color.White.WithAlpha(alpha)));
    }

    /// <summary>Draws what lies inside a window around the pivot.</summary>
    public static void DrawPart(this Renderer2D renderer, Sprite? sprite, Rect window, in Matrix3x2 world, SortKey sort, float alpha = 1)
    {
        if (sprite == null)
            return;
        var (whole, uv) = (sprite.Bounds, sprite.Uv);
        // The window is in the sprite's own units, before world is applied, so the cut edge turns
        // and scales with the sprite.
        var part = whole.Intersect(window);
        if (part.IsEmpty)
            return;
        // Texture units per sprite unit. If the bounds are 2 wide and the uv 0.5 wide, u is 0.25,
        // and a part that starts 1 unit from the left edge starts 0.25 into the uv.
        var (u, v) = (uv.Width / whole.Width, uv.Height / whole.Height);
        renderer.Draw(sprite.Texture, part, new Rect(uv.Left + (part.Left - whole.Left) * u, uv.Bottom + (part.Bottom - whole.Bottom) * v, part.Width * u, part.Height * v),
            world, sort, new Look(Color.White.WithAlpha(alpha)));
    }

    /// <summary>
    /// Vectors multiply from the left, so scale applies first, then rotation in degrees, then the
    /// move. In another order the position itself would be scaled or turned.
    /// </summary>
    public static Matrix3x2 Place(Vector2 position, Vector2 scale, float angle = 0) =>
        Matrix3x2.CreateScale(scale) * Matrix3x2.CreateRotation(angle * MathF.PI / 180) * Matrix3x2.CreateTranslation(position);
}
