using System.Numerics;
using Kiv.Engine.Drawing;
using Kiv.Simulation.Board;
using Kiv.Simulation.Bubbles;
using Kiv.Simulation.Events;
using Kiv.Tables.Paths;
using Kiv.Tables.Skills;

namespace Kiv.Client.Match;

/// <summary>
/// Draws the bubbles on the board with their burning fuses. The edge around a bubble shows whose it is, whatever skin it has: the user's own
/// has a golden ring, a friend's has waves in the team's colour, and a rival's has spikes. A friend's plain bubble is also paler.
/// </summary>
public sealed class BubblePart : MatchPart
{
    private const int FuseSteps = 32;
    private const float HotSeconds = 0.4f;

    /// <summary>The opacity of a new bubble that the server hasn't confirmed yet.</summary>
    private const float PreviewAlpha = 0.25f;

    /// <summary>The size of a skin on the ball behind it.</summary>
    private const float SkinOnBall = 0.84f;

    private static readonly Color Hot = Color.Parse("#FFC9B0");
    private static readonly Color OwnRing = Color.Parse("#FFD23F");
    private static readonly Look Pale = Look.Plain with { Overlay = Color.White.WithAlpha(0.45f) };

    private readonly Sprite? _shadow = MatchArt.Load("Ingame/bubble/shadow");
    private readonly Sprite? _spark = MatchArt.Load("Ingame/bubble/spark");
    private readonly Sprite? _link = MatchArt.Load("Ingame/effect/ring");
    private readonly Sprite? _ownRing = MatchArt.Load("Ingame/bubble/ring_own");
    private readonly Sprite? _friendsRing = MatchArt.Load("Ingame/bubble/ring_friend");
    private readonly Sprite? _rivalsRing = MatchArt.Load("Ingame/bubble/ring_rival");
    private readonly Sprite? _nobodysBall = MatchArt.Load("Ingame/bubble/ball");
    private readonly Sprite? _nobodysHotBall = MatchArt.Load("Ingame/bubble/ball_hot");
    private readonly Sprite?[] _balls = MatchArt.LoadAll("Ingame/bubble/ball", MatchArt.TeamCount);
    private readonly Sprite?[] _hotBalls = MatchArt.LoadAll("Ingame/bubble/ball", MatchArt.TeamCount, "_hot");
    private readonly Sprite?[] _teams = MatchArt.LoadAll("Ingame/mark/team", MatchArt.TeamCount);
    private readonly Dictionary<uint, Sprite?> _looks = [];

    /// <summary>For each player, the number of bubbles that were placed with the player's own skins.</summary>
    private readonly Dictionary<uint, int> _turns = [];
    private readonly Sprite?[] _fuses = [.. Enumerable.Range(0, FuseSteps).Select(step => MatchArt.Load($"Ingame/bubble/fuse_{step:00}"))];

    public BubblePart(MatchView view) : base(view) => Listen<TileObjectChangeEventData>(OnChange);

    /// <summary>Whether the fuses show how much time the bubbles have left. Some trainings hide this.</summary>
    public bool ShowsFuses { get; set; } = true;

    /// <summary>Whether the user sees this bubble. Bushes and roofs hide some.</summary>
    public bool Shows(TileObjectBase bubble) => View.Sight.Sees(bubble) && !View.Roofs.Covers(bubble.Coordinate);

    /// <summary>
    /// The skin of a bubble, which comes from its skill, its item or its owner's own skins. Null for a plain bubble in the colour of its
    /// team.
    /// </summary>
    public Sprite? LookOf(Bubble bubble) => _looks.TryGetValue(bubble.UID, out var look) ? look : _looks[bubble.UID] = ChooseLook(bubble);

    /// <summary>The skin that an item gives to bubbles. Null for the plain bubble.</summary>
    public Sprite? SkinOf(int itemId) => itemId > 0 && ResourcePathBubblesTable.GetTableRow(itemId) is { } row ? Art.Picture(row.SpritePath) : null;

    public override void Draw(in Painter painter)
    {
        foreach (var bubble in Core.GetAllBubbles())
            if (IsSeen(bubble))
                Draw(painter, bubble);
        foreach (var pending in Core.GetPendingBubbles())
            if (pending is { BubbleContext: { } bubble, IsInvisible: false })
                DrawPreview(painter, bubble);
    }

    /// <summary>Whether the bubble is drawn. One that is thrown or kicked into a bush is visible until it gets there.</summary>
    public bool IsSeen(Bubble bubble) => View.Sight.Sees(bubble) || bubble.BeingThrownState
        || View.Motions.Place(bubble, out var height) is var at && (height > 0 || View.Sight.SeesInto(new StCellCoord(at)));

    private void DrawPreview(in Painter painter, Bubble bubble) =>
        painter.Put(_balls[ColorOf(bubble)], bubble.Coordinate.Center, Depth.Bubble(bubble.Coordinate.Y), alpha: PreviewAlpha);

    private void Draw(in Painter painter, Bubble bubble)
    {
        var ground = View.Motions.Place(bubble, out var height);
        var at = ground + new Vector2(0, height);
        var z = Depth.Bubble((int)MathF.Floor(ground.Y)) - (height > 0 ? Depth.Row : 0);
        var left = View.Fuses.TimeLeft(bubble);
        var age = Core.CurrentTime - bubble.CreatedTimestamp * 0.001f;
        var burns = ShowsFuses && !bubble.IsRemote;
        var heat = burns ? Math.Clamp(1 - left / HotSeconds, 0, 1) : 0;

        painter.Put(_shadow, ground, z);
        if (burns && height == 0)
            DrawFuse(painter, at, z, age, Math.Clamp(left / Core.GetBubbleExplodeTime(), 0, 1));
        if (View.Fuses.IsLinked(bubble))
            painter.Put(_link, at, z, order: 1, scale: 1.05f + 0.08f * MathF.Sin(View.Time * 8), alpha: 0.8f);
        DrawBall(painter, bubble, at, z, Shape(age, left) * (1 + 0.1f * heat), heat);
    }

    private void DrawBall(in Painter painter, Bubble bubble, Vector2 at, float z, Vector2 size, float heat)
    {
        // Bubbles that the board itself throws belong to no team.
        var (isOwn, isRivals, isNobodys, team) = (IsOwn(bubble), IsRivals(bubble), bubble.Team < 0, ColorOf(bubble));
        // The ring is behind the fuse, which shows below the ball.
        var ring = isOwn ? OwnRing : isNobodys ? MatchArt.Nobodys : GraphicConstant.Instance.GetTeamColor(team);
        painter.Put(isOwn ? _ownRing : isRivals ? _rivalsRing : _friendsRing, at, size, z, 0, 0, new Look(ring));
        if (LookOf(bubble) is { } skin)
        {
            // Players often wear the same skin, so the edge of the team's ball stays visible around it. Bubbles of skills have their own shapes.
            var hasBall = !isNobodys && SkillObjectTable.GetTableRow(bubble.ObjectId) == null;
            if (hasBall)
                painter.Put(_balls[team], at, size, z, 2, 0, Look.Plain);
            painter.Put(skin, at, hasBall ? size * SkinOnBall : size, z, 3, 0, new Look(Color.Lerp(Color.White, Hot, heat)));
            if (!isNobodys)
                painter.Put(_teams[team], at + new Vector2(0.24f, -0.14f) * size, size * 1.3f, z, 5, 0, Look.Plain);
            return;
        }
        var ball = isNobodys ? _nobodysBall : _balls[team];
        painter.Put(ball, at, size, z, 3, 0, isOwn || isRivals || View.Eyes == null ? Look.Plain : Pale);
        painter.Put(isNobodys ? _nobodysHotBall : _hotBalls[team], at, size, z, 3, 0, new Look(Color.White.WithAlpha(heat)));
    }

    private bool IsOwn(Bubble bubble) => View.Eyes is { } eyes && bubble.OwnerUID == eyes.UID;

    private bool IsRivals(Bubble bubble) => View.Eyes is { } eyes
        && (Core.GetPlayerByUID(bubble.OwnerUID) is { } owner ? View.IsRival(owner) : bubble.Team != eyes.Team);

    private int ColorOf(Bubble bubble) => View.TeamColorData.ColorOf(bubble.OwnerUID, bubble.Team);

    private Sprite? ChooseLook(Bubble bubble)
    {
        if (SkillObjectTable.GetTableRow(bubble.ObjectId) is { } made)
            return Art.Picture(made.ResourcePath);
        // The server sends 0 for bubbles that no skill has created.
        if (bubble.BubbleItemId > 0 && ResourcePathBubblesTable.GetTableRow(bubble.BubbleItemId) != null)
            return SkinOf(bubble.BubbleItemId);
        if (View.FindSlot(bubble.OwnerUID)?.BalloonIDs.Where(static id => id >= 0).ToList() is not { Count: > 0 } owned)
            return null;
        var turn = _turns.GetValueOrDefault(bubble.OwnerUID);
        _turns[bubble.OwnerUID] = turn + 1;
        return SkinOf(owned[turn % owned.Count]);
    }

    private void OnChange(TileObjectChangeEventData change)
    {
        if (change.TileObj is not Bubble bubble)
            return;
        if (change.ChangeType == ETileObjectChange.kDestroyed)
            _looks.Remove(bubble.UID);
        if (change.ChangeType != ETileObjectChange.kCreated)
            return;
        LookOf(bubble);
        if (SkillObjectTable.GetTableRow(bubble.ObjectId) is { } made && View.IsRecent(change))
            View.PlaySound(made.SpawnSound.Length > 0 ? made.SpawnSound : "bubble_put", bubble.Coordinate.Center);
    }

    /// <summary>Draws the fuse as a cord on the floor. Two sparks run along it, from behind the bubble to its front.</summary>
    private void DrawFuse(in Painter painter, Vector2 at, float z, float age, float fuse)
    {
        painter.Put(_fuses[Math.Min((int)((1 - fuse) * FuseSteps), FuseSteps - 1)], at, z, order: 1);
        // The sparks are behind the bubble until they have passed its sides.
        var order = fuse > 0.62f ? 2 : 4;
        for (var side = -1; side < 2; side += 2)
        {
            var (sin, cos) = MathF.SinCos(float.DegreesToRadians(90 + side * MathF.Min(179.9f, 180 * fuse)));
            painter.Put(_spark, at + new Vector2(29 * cos, 1 - 22.5f * sin) / 64, z, order, 0.9f + 0.2f * MathF.Sin(age * 40 + side), side * 20);
        }
    }

    /// <summary>
    /// Returns the size of a bubble. It is flat when it lands, bounces back, and then pulses faster and faster until it bursts.
    /// </summary>
    private static Vector2 Shape(float age, float left)
    {
        const float Landing = 0.18f;
        if (age < Landing)
        {
            var back = JOVEasing.BackOut(MathF.Max(0, age), 0, 1, Landing);
            return new Vector2(1 + 0.16f * (1 - back), 1 - 0.18f * (1 - back));
        }
        var breath = MathF.Sin((age - Landing) * MathF.Tau / (left < 0.9f ? 0.3f : 0.6f));
        return new Vector2(1 + 0.045f * breath, 1 - 0.045f * breath);
    }
}
