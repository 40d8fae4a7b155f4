using System.Numerics;
using Kiv.Engine.Drawing;
using Kiv.Engine.Templates;

namespace Kiv.Client.Match;

/// <summary>
/// Can be added to the root of an effect's template. It adapts the effect to the skill or player for which it has just been started.
/// </summary>
public interface ICustomActivatedParticle
{
    void CustomizeFromSkillCast(SkillCast cast) { }

    void CustomizeFromMaintainBuffEffect(PlayerView player) { }
}

/// <param name="Cells">The cells that the skill covers.</param>
public readonly record struct SkillCast(ParticleController Effects, EDirectionType Direction, StCellCoord Target, IReadOnlyList<StCellCoord> Cells);

/// <summary>
/// A wave that points up in its template. The child "Middle" is stretched over all cells of the skill, and the child "End" is placed on the
/// last cell.
/// </summary>
public sealed class WaterWaveParticle : Component, ICustomActivatedParticle, IUpdate
{
    private SpriteRenderer? _middle;
    private float _age;

    [Authored] public float MiddleAlphaBeginDelayTime { get; set; } = 0.1f;
    [Authored] public float MiddleAlphaTime { get; set; } = 0.9f;

    public void CustomizeFromSkillCast(SkillCast cast)
    {
        if (Object.FindName("Middle", includeInactive: true) is not { } middle || Object.FindName("End", includeInactive: true) is not { } end)
            return;
        middle.ActiveSelf = end.ActiveSelf = cast.Cells.Count > 0;
        var length = 1f;
        foreach (var cell in cast.Cells)
            length = MathF.Max(length, Vector2.Dot(cell.Center - cast.Target.Center, cast.Direction.ToVector2()));
        middle.Transform.Scale = middle.Transform.Scale with { Y = length };
        middle.Transform.Position = middle.Transform.Position with { Y = length / 2 + 0.2f };
        end.Transform.Position = end.Transform.Position with { Y = length };
        (_middle, _age) = (middle.Get<SpriteRenderer>(), 0);
    }

    public void Update()
    {
        _age += Host.Clock.Delta;
        var faded = (_age - MiddleAlphaBeginDelayTime) / MiddleAlphaTime;
        _middle?.Color = Color.White.WithAlpha(faded is >= 0 and < 1 ? 1 - faded : 0);
    }
}

/// <summary>
/// Streaks behind a riding player who dashes. They point up in the template and are rotated in the direction of the dash.
/// </summary>
public sealed class OstrichDashParticle : Component, ICustomActivatedParticle
{
    public void CustomizeFromSkillCast(SkillCast cast) => Transform.Angle = cast.Direction.TurnFromUp();

    public void CustomizeFromMaintainBuffEffect(PlayerView player) => Transform.Angle = -player.Player.FacingAngle.ToAngle();
}

/// <summary>
/// An object that stays behind after a warp. It appears with splinters and stays upright, whatever direction the player faces.
/// </summary>
public sealed class WarpObjectParticle : Component, ICustomActivatedParticle
{
    [Authored] public int BreakParticle { get; set; } = (int)EEffect.ObjectBreak;

    public void CustomizeFromSkillCast(SkillCast cast)
    {
        Transform.Angle = 0;
        cast.Effects.Play((EEffect)BreakParticle, Transform.WorldPosition - Vector3.UnitZ);
    }
}
