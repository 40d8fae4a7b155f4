using System.Numerics;
using Kiv.Simulation.Events;
using Kiv.Simulation.World;
using Kiv.Tables.Skills;

namespace Kiv.Client.Match;

/// <summary>
/// Shakes the camera for a moment when a skill is cast or hits, and when the user is trapped or popped or pops somebody. A new shake replaces
/// the current one.
/// </summary>
internal sealed class CameraShake : MatchPart
{
    private readonly Random _random = new(1);
    private float _left;
    private float _power;
    private Vector2 _ways;

    public CameraShake(MatchView view) : base(view)
    {
        Listen<CameraShakeEventData>(OnShake);
        Listen<InBubbledEventData>(trapped => ShakeFor(trapped, trapped.TargetPlayer.IsMe, 0.2f));
        Listen<PlayerDeathEventData>(death =>
            ShakeFor(death, death.DeadPlayer.IsMe || death.PlayerWhoKilled?.IsMe == true, death.DeadPlayer.IsMe ? 0.2f : 0.175f));
    }

    /// <summary>How far the camera is now from its place.</summary>
    public Vector2 Offset { get; private set; }

    public void Start(float seconds, float power, Vector2 ways)
    {
        if (seconds > 0 && power > 0 && ways != Vector2.Zero)
            (_left, _power, _ways) = (seconds, power, ways);
    }

    public void Stop() => _left = 0;

    public override void Update(float delta)
    {
        Offset = Vector2.Zero;
        if (_left <= 0)
            return;
        _left -= delta;
        var (sin, cos) = MathF.SinCos(_random.NextSingle() * MathF.Tau);
        Offset = new Vector2(cos, sin) * _random.NextSingle() * _power * _ways;
    }

    /// <summary>Returns the axes on which this type of shake moves the camera; zero if it doesn't move.</summary>
    private static Vector2 Ways(ECameraShakeType type, EDirectionType direction) => type switch
    {
        ECameraShakeType.kAllDirection => Vector2.One,
        ECameraShakeType.kVertical => Vector2.UnitY,
        ECameraShakeType.kHorizontal => Vector2.UnitX,
        ECameraShakeType.kPlayerDirection when direction.IsHorizontal() => Vector2.UnitX,
        ECameraShakeType.kPlayerDirection when direction.IsVertical() => Vector2.UnitY,
        ECameraShakeType.kPlayerDirection => Vector2.One,
        _ => Vector2.Zero,
    };

    private void OnShake(CameraShakeEventData shake)
    {
        if (!View.IsRecent(shake) || View.Camera.IsZooming)
            return;
        var (type, milliseconds, power) = shake.CameraShakeEventType switch
        {
            ECameraShakeEventType.kSkillCast when SkillCameraShakeTable.GetTableRow(shake.CameraShakeTableDataId) is { } row =>
                ((ECameraShakeType)row.ShakeType, row.DurationMs, row.Power),
            ECameraShakeEventType.kHitBySkill when SkillHitCameraShakeTable.GetTableRow(shake.CameraShakeTableDataId) is { } row =>
                ((ECameraShakeType)row.ShakeType, row.DurationMs, row.Power),
            ECameraShakeEventType.kSkillCast or ECameraShakeEventType.kHitBySkill => (ECameraShakeType.kNone, 0, 0),
            _ => (ECameraShakeType.kAllDirection, shake.CameraShakeEventType == ECameraShakeEventType.kTouch ? 175 : 200, 150),
        };
        Start(milliseconds * 0.001f, power * 0.001f, Ways(type, View.Camera.Following?.Player.Facing ?? EDirectionType.kNone));
    }

    private void ShakeFor(ITimeBaseEvent eventData, bool concernsMe, float seconds)
    {
        if (concernsMe && !View.Camera.IsZooming && View.IsRecent(eventData))
            Start(seconds, 0.15f, Vector2.One);
    }
}
