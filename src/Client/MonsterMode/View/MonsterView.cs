/*
 * Shows a monster by translating its simulated state into mesh animations, height, size, opacity
 * and worn effects. The constructor measures the mesh once at its normal size and derives how far
 * it must shrink and rise to sit in a bubble. Update then reads the monster anew each time, while
 * Play and Shiver are triggered by records that LevelView receives. Several values depend on the
 * order inside Update: the bubble goes first because the height uses its bobbing, and the figure
 * is placed before its opacity and effects are worked out.
 */
using System.Numerics;
using Kiv.Client.Figures;
using Kiv.Client.Match;
using Kiv.Simulation.MonsterMode;
using Kiv.Tables.Monster;
using static Kiv.Client.Figures.JOVMeshMonster;

namespace Kiv.Client.MonsterMode;

public sealed class MonsterView : UnitView
{
    private const float Size = 1.6f;
    /// <summary>
    /// The upper limit for a monster's scale in a bubble; large ones shrink further.
    /// </summary>
    private const float Squeezed = 0.78f;

    /// <summary>The longest diagonal of a monster that fits into a bubble of scale 1 and leaves room to struggle.</summary>
    private const float BubbleRoom = 1.05f;

    private const float BossBulk = 2;
    private const float JumpHeight = 1.7f;
    private const float Tremble = 0.1f;

    /// <summary>The opacity of a boss in front of the hero.</summary>
    private const float OverHero = 0.45f;

    private const float FadeSeconds = 0.25f;

    /// <summary>How high the monster's head rises when it walks.</summary>
    private const float Bounce = 0.3f;

    // The animations that all monsters have, named after what they show.
    private const EState WindUp = EState.kAction1, Land = EState.kAction3, Fly = EState.kAction4, Vanish = EState.kAction5, Appear = EState.kAction6,
        Cast = EState.kAction7;

    private static readonly Color Frost = Color.Parse("#8FE3FF80");

    private readonly MMMonster _monster;
    private readonly JOVMeshMonster _mesh;
    private readonly InBubbleEffectHandler _balloon = new(needProgressFillUp: true);
    private readonly Vector2 _balloonOffset;
    private readonly float _balloonScale, _sizeInBalloon, _liftInBalloon, _halfWidth;
    /// <summary>
    /// The remaining seconds run down in Update. IsInSize chooses whether the trembling changes the
    /// scale or is passed to Stand.
    /// </summary>
    private (bool IsInSize, float Left) _tremble;

    public MonsterView(LevelView view, MMMonster monster)
        : base(view, monster, JOVMeshCreator.Instance.CreateMonster(monster.Row.ModelID), monster.IsBoss ? BossBulk : 1)
    {
        (_monster, _mesh) = (monster, (JOVMeshMonster)Mesh);
        _balloonOffset = JOVMeshCreator.ConvertStringToVector3(monster.Row.BalloonPosOffset).AsVector2();
        // The outline needs a positive border and a colour that parses and isn't fully
        // transparent. The border is in thousandths, so 1500 gives a LineScale of 1.5.
        if (monster.Row.OutlineBorder > 0 && ColorUtility.TryGetRGBAColor(monster.Row.OutlineColorRGBA, out var outline) && outline.A > 0)
        {
            _mesh.DrawOutline(true);
            _mesh.SetColor(JOVMeshShaderProvider.ShaderProperty.kOutlineColor, outline);
            _mesh.SetShaderProperty(JOVMeshShaderProvider.ShaderProperty.kOutlineColorRatio, outline.A);
            LineScale = monster.Row.OutlineBorder / 1000f;
        }
        _mesh.SetIngameShadowFromPath("MonsterMode/MapObjects/shadow_00");
        _mesh.SetLocalScale(new Vector3(Size));
        // Shrink the monster until it fits into its bubble, with claws and wings.
        var area = _mesh.GetSilhouette();
        // Measured after the mesh got its normal scale but without VisualScale, which HidesHero
        // therefore multiplies in.
        _halfWidth = area.Width / 2;
        _balloonScale = 1.1f * monster.Row.BalloonScale / 1000;
        // The diagonal decides. With a BalloonScale of 1000, _balloonScale is 1.1: a silhouette of
        // 1.2 by 1.6 has the diagonal 2 and gets 1.05 * 1.1 / 2, about 0.58, while a diagonal of 1
        // would give 1.16 and is held at 0.78.
        _sizeInBalloon = MathF.Min(Squeezed, BubbleRoom * _balloonScale / area.Size.Length());
        // Brings the centre of the shrunken silhouette to the middle of the bubble. The centre's
        // height above the root shrinks with the monster, hence the multiplication before it is
        // subtracted.
        _liftInBalloon = _balloonOffset.Y + InBubbleEffectHandler.Middle * _balloonScale - _sizeInBalloon * (area.Center.Y - Root.Transform.Position.Y);
        _mesh.SetDefaultAnimation(StateOf(monster.DefaultAnimation));
        _mesh.PlayAnimation(EState.kSpawn);
    }

    public override Vector2 Head => Ground + new Vector2(0, Lift + Height * _monster.VisualScale + Bounce);

    /// <summary>
    /// Created when WearIce first needs it, so a monster that never freezes has no such object.
    /// </summary>
    private SceneObject Ice => field ??= new SceneObject("Ice", Root);

    public override void Play(EMMAnimation animation, float speed)
    {
        _mesh.SetDefaultAnimation(_monster.IsDead ? EState.kNone : StateOf(_monster.DefaultAnimation));
        var clip = StateOf(animation);
        if (animation == EMMAnimation.kDead)
        {
            // The speed fits the clip to the time the simulation gives the death: a clip of length
            // 1 with a DeathTime of 0.5 plays at speed 2. The speed passed in is ignored here.
            _mesh.PlayAnimation(clip, _mesh.MeshAnimator.GetAnimationLength((int)clip) / _monster.DeathTime);
            View.Play(EEffect.MMBurst, Ground, MathF.Sqrt(Bulk));
        }
        // Animations for standing and walking don't interrupt the monster's arrival.
        else if (_mesh.MeshAnimator.CurrentState != (int)EState.kSpawn || clip is not (EState.kStand or EState.kWalk))
            _mesh.PlayAnimation(clip, speed);
    }

    public void Shiver(bool isInSize, float seconds) => _tremble = (isInSize, seconds);

    /// <summary>
    /// UpdateBalloon must come before GetLift, which reads the bubble's Bob, and Stand before
    /// HidesHero, which compares the hero with the monster's current place and Lift.
    /// </summary>
    public override void Update(float delta)
    {
        Root.ActiveSelf = !_monster.IsInTeleport;
        UpdateBalloon(delta);
        // Swings between -0.1 and 0.1, about eleven times a second, until the time has run out.
        var tremble = (_tremble.Left -= delta) > 0 ? Tremble * MathF.Sin(View.Time * 70) : 0;
        _mesh.SetShadow(_monster.IsDead ? JOVPartedMesh.EShadowType.kNone : JOVPartedMesh.EShadowType.kIngame);
        Stand(VectorUtil.AngleFromUp(_monster.Facing), GetLift(), _tremble.IsInSize ? 0 : tremble);
        // In a bubble the fitted size replaces VisualScale instead of being multiplied with it.
        _mesh.SetLocalScale(new Vector3(Size * (_monster.IsInBalloon ? _sizeInBalloon : _monster.VisualScale) * (1 + (_tremble.IsInSize ? tremble : 0))));
        // Moves the opacity by at most delta / 0.25 towards its goal, so it doesn't pop. With a
        // delta of 0.05, a boss fades from 1 to 0.8, 0.6 and then 0.45.
        _mesh.SetAlpha(_mesh.Alpha + Math.Clamp((HidesHero() ? OverHero : 1) - _mesh.Alpha, -delta / FadeSeconds, delta / FadeSeconds));
        UpdateUnit(delta, _monster.IsFrozen ? Frost : Color.White.WithAlpha(0));
        Wear(EEffect.MMPoison, _monster.HasAbnormality(EAbnormalityType.kPoison));
        // The block of ice also needs CanBeHit, whereas the frosty tint above depends on IsFrozen
        // alone.
        WearIce(_monster.IsFrozen && _monster.CanBeHit);
        Wear(EEffect.MMStun, _monster.IsPlayingStun);
        Wear(EEffect.MMGlitter, _monster is MMGoldGgomul { IsDead: false });
    }

    public override void Draw(in Painter painter)
    {
        if (_monster.IsTargeted)
            painter.Put(View.Art["MonsterMode/Things/target"], Ground, Depth.Marks, 5, Bulk * (1.15f + 0.06f * MathF.Sin(View.Time * 9)));
        _balloon.Draw(painter, Ground + _balloonOffset, Root.Transform.Position.Z, scale: _balloonScale);
        if (_monster is { IsBoss: false, IsInTeleport: false, IsDead: false })
            OverHead.Draw(painter, Head);
    }

    /// <summary>Whether the monster is so large that it would cover the whole hero, who is behind it.</summary>
    private bool HidesHero()
    {
        // Takes the hero's middle relative to the monster's raised feet and tests it against the
        // monster's scaled width and height. A larger Y means farther back, so only a hero behind
        // the boss counts.
        var hero = View.HeroMiddle - Ground - new Vector2(0, Lift);
        return _monster is { IsBoss: true, IsInBalloon: false, IsDead: false } && View.Level.Player.Position.Y > _monster.Position.Y
            && MathF.Abs(hero.X) < _halfWidth * _monster.VisualScale && hero.Y > 0 && hero.Y < Height * _monster.VisualScale;
    }

    /// <summary>
    /// A jump follows a parabola: at a progress of 0.25 it adds 1.275, at 0.5 the full 1.7, and
    /// nothing at 0 and 1. Flying adds 0.19 to 0.31, shifted by StartTime so that monsters don't
    /// all bob in step. In a bubble none of this applies.
    /// </summary>
    private float GetLift() => _monster.IsInBalloon ? _liftInBalloon + _balloon.Bob
        : _monster.AerialHeight + 4 * JumpHeight * _monster.JumpProgress * (1 - _monster.JumpProgress)
            + (_monster.MovementType == EMMMonsterMovementType.kFlying ? 0.25f + 0.06f * MathF.Sin(View.Time * 4 + _monster.StartTime) : 0);

    /// <summary>Shows or removes the block of ice, which is large enough for the whole monster.</summary>
    private void WearIce(bool isWanted)
    {
        // The block is measured and placed only when the effect is about to start, and keeps that
        // size while it plays.
        if (isWanted && !View.Effects.IsPlaying(EEffect.MMIce, this))
        {
            var area = _mesh.GetSilhouette().Grow(0.17f * Bulk);
            Ice.Transform.WorldPosition = new Vector3(area.Center, Root.Transform.Position.Z);
            Ice.Transform.Scale = new Vector3(area.Size, 1);
        }
        Wear(EEffect.MMIce, isWanted, Ice);
    }

    private void UpdateBalloon(float delta)
    {
        // This runs on every update, so the check of IsActive keeps the effect from starting over
        // each time.
        if (_monster.IsInBalloon && !_balloon.IsActive)
            _balloon.StartEffect(null);
        else if (!_monster.IsInBalloon)
            _balloon.StopEffect();
        _balloon.Progress = _monster.BalloonProgress;
        _balloon.Update(delta);
    }

    /// <summary>
    /// The same action number can mean different things depending on the monster's state, so the
    /// pairs with a state must come before the general range. The range maps by distance, kAction4
    /// to WindUp + 3 for example, and so relies on both enums numbering their actions
    /// consecutively.
    /// </summary>
    private EState StateOf(EMMAnimation animation) => (animation, _monster.State) switch
    {
        (EMMAnimation.kAction1, MMMStateTeleport) => Vanish,
        (EMMAnimation.kAction1, MMMStateSummon) => Cast,
        (EMMAnimation.kAction2, MMMStateJump) => Fly,
        (EMMAnimation.kAction3, MMMStateTeleport) => Appear,
        (EMMAnimation.kAction3, _) => Land,
        ( >= EMMAnimation.kAction1 and <= EMMAnimation.kAction7, _) => WindUp + (animation - EMMAnimation.kAction1),
        (EMMAnimation.kWalk, _) => EState.kWalk,
        (EMMAnimation.kAttack, _) => EState.kAttack,
        (EMMAnimation.kBeHit, _) => EState.kHit,
        (EMMAnimation.kDead, _) => EState.kDeath,
        (EMMAnimation.kLocked, _) => EState.kLock,
        _ => EState.kStand,
    };
}
