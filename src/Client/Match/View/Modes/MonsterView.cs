using System.Numerics;
using Kiv.Engine.Drawing;
using Kiv.Simulation.Monsters;
using Kiv.Tables.Match;
using Kiv.Tables.Paths;
using static Kiv.Simulation.Monsters.Monster;

namespace Kiv.Client.Match;

/// <summary>
/// Draws one monster. Each animation has two pictures, which are shown in turn. The state of the
/// monster adds movements such as jumping and fading.
/// </summary>
public sealed class MonsterView(MatchView view, Monster monster)
{
    private const float SpawnSeconds = 0.6f;
    private const float EscapeSeconds = 0.5f;
    private const float DeathSeconds = 0.9f;

    private static readonly Vector2 Ground = new(0, -0.36f);

    private readonly InBubbleEffectHandler _bubble = new(view.Core.CurrentGameMode.CheckNeedFillBubbleUp());
    private readonly Sprite? _shadow = MatchArt.Load("Ingame/mark/shadow");
    private readonly Sprite? _star = MatchArt.Load("Ingame/effect/star");
    private readonly Dictionary<EAnimation, Sprite[]> _frames = [];
    private EMonsterState _state;
    private float _age;

    /// <summary>The animations of a monster. Their values are the ids in its table.</summary>
    public enum EAnimation { kNone, kFront, kFrontWalk, kBack, kBackWalk, kLeft, kLeftWalk, kRight, kRightWalk, kSpawn, kDeath, kEscape, kLock, kStand, kStun }

    public EAnimation Animation => _state switch
    {
        EMonsterState.kStand => Side,
        EMonsterState.kWalk => Side + 1,
        EMonsterState.kStun => EAnimation.kStun,
        EMonsterState.kLock => EAnimation.kLock,
        EMonsterState.kEscape => EAnimation.kEscape,
        EMonsterState.kDeath => EAnimation.kDeath,
        _ => EAnimation.kSpawn,
    };

    /// <summary>Null if the table or the content files don't contain the picture.</summary>
    public Sprite? Picture =>
        FramesOf(Animation) is { Length: > 0 } frames ? frames[(int)(_age * (_state == EMonsterState.kStand ? 2 : 5)) % frames.Length] : null;

    private EAnimation Side => monster.FacingAngle.ToDirection() switch
    {
        EDirectionType.kUp => EAnimation.kBack,
        EDirectionType.kLeft => EAnimation.kLeft,
        EDirectionType.kRight => EAnimation.kRight,
        _ => EAnimation.kFront,
    };

    public void Update(float delta)
    {
        _age += delta;
        if (monster.State != _state)
            Enter(monster.State);
        _bubble.Update(delta);
    }

    public void Draw(in Painter painter)
    {
        var (at, z) = (monster.Position, Depth.Walker(monster.Position.Y));
        var (size, rise, alpha) = Shape();
        if (!_bubble.IsActive)
            painter.Put(_shadow, at + Ground, z + 0.6f, scale: size.X, alpha: alpha);
        painter.Put(Picture, at + Ground + new Vector2(0, rise), size, z, 0, 0, new Look(Color.White.WithAlpha(alpha)));
        _bubble.Draw(painter, at, z, scale: 0.9f);
        for (var i = 0; _state == EMonsterState.kStun && i < 3; i++)
        {
            var (sin, cos) = MathF.SinCos(_age * 6 + i * MathF.Tau / 3);
            painter.Put(_star, at + new Vector2(0.32f * sin, 0.6f - 0.08f * cos), z, cos > 0 ? 1 : -1, 0.6f);
        }
    }

    private (Vector2 Size, float Rise, float Alpha) Shape()
    {
        static Vector2 Squashed(float by) => new(1 + by, 1 - by);
        return _state switch
        {
            EMonsterState.kSpawn => (new Vector2(JOVEasing.BackOut(MathF.Min(_age, SpawnSeconds), 0, 1, SpawnSeconds)), 0, 1),
            EMonsterState.kWalk => (Squashed(0.06f * MathF.Sin(_age * 5 * MathF.PI)), 0, 1),
            EMonsterState.kLock => (Squashed(0.04f * MathF.Sin(_age * 14)) * 0.8f, 0.2f + _bubble.Bob, 1),
            EMonsterState.kEscape => (Vector2.One, 0.45f * MathF.Sin(MathF.Min(1, _age / EscapeSeconds) * MathF.PI), 1),
            EMonsterState.kDeath => (Squashed(0.45f * MathF.Min(1, _age * 5)), 0, Math.Clamp(2 * (1 - _age / DeathSeconds), 0, 1)),
            _ => (Squashed(0.025f * MathF.Sin(_age * 4)), 0, 1),
        };
    }

    private void Enter(EMonsterState state)
    {
        (_state, _age) = (state, 0);
        _bubble.StopEffect();
        if (state == EMonsterState.kLock)
            _bubble.StartEffect(() => 1 - _age * 1000 / MathF.Max(1, view.Core.GameModeConfig.WormInBubbleTime));
    }

    private Sprite[] FramesOf(EAnimation animation) => _frames.TryGetValue(animation, out var frames) ? frames : _frames[animation] = Load(animation);

    private Sprite[] Load(EAnimation animation) =>
        AnimatableSpriteTable.GetTableRow(monster.MonsterID) is { } row
            && AnimatableSpriteTable.Get()!.GetTriggers(row).TryGetValue((int)animation, out var trigger)
            ? [.. new[] { trigger, trigger + "_2" }.Select(frame => Find($"monster/{row.TemplatePath}/{frame}")).OfType<Sprite>()]
            : [];

    /// <summary>Returns the picture of the map's theme. A theme without monsters of its own has those of the forest.</summary>
    private Sprite? Find(string picture) => MatchArt.Load($"Ingame/Map/{view.Art.Theme}/{picture}") ?? MatchArt.Load($"Ingame/Map/forest/{picture}");
}
