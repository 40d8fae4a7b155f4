/*
 * Shows the hero of a room by copying the simulated player's state onto a character mesh. The
 * constructor dresses, arms and paints the mesh and starts it standing. From then on LevelView
 * calls Play when the simulation records an animation, Update on each update of the room, and Draw
 * when the room is painted. Play and Update share the cheering flag, which lets Update end a cheer
 * that would otherwise go on.
 */
using System.Numerics;
using Kiv.Client.Figures;
using Kiv.Client.Match;
using Kiv.Simulation.MonsterMode;
using static Kiv.Client.Figures.JOVMeshCharacter;

namespace Kiv.Client.MonsterMode;

public sealed class HeroView : UnitView
{
    public const float Size = 1.2f;
    private const float BlinkSeconds = 0.05f;

    private static readonly EState[] Cheers = [EState.kHappy, EState.kPraise, EState.kWin, EState.kLevelUp, EState.kDancing];

    private readonly MMPlayer _hero;
    private readonly JOVMeshCharacter _mesh;
    private bool _isCheering;

    public HeroView(LevelView view, MMPlayer hero) : base(view, hero, Dress(hero.CharacterID, hero.CharacterDecorations))
    {
        (_hero, _mesh) = (hero, (JOVMeshCharacter)Mesh);
        _mesh.AddItem(JOVMeshCreator.Instance.CreateItemResource(hero.Weapon?.Row.ModelID ?? 0));
        _mesh.SetLocalScale(new Vector3(Size));
        // A team's colour would also colour the ring at the hero's feet, and a red ring means danger.
        _mesh.DefaultColor = GetPaint(hero) ?? _mesh.DefaultColor;
        _mesh.SetTeamColorToDefault();
        Play(EMMAnimation.kStand, 1);
    }

    /// <summary>Returns the index of the colour in which the player has painted the character. Null for a character that isn't theirs.</summary>
    public static int? GetPaint(MMPlayer hero) =>
        DataManager.Characters.GetCharacterInfo(hero.CharacterID) is { } own ? TeamColorHelper.GetOwnerColorIndex(own) : null;

    public override Vector2 Head => Ground + new Vector2(0, Height + 0.15f);

    /// <summary>
    /// The default animation is set before the clip, and is kNone for a dead hero, so no standing
    /// or walking pose is set to follow the death. Speeds below 0.1 are raised to 0.1, so a zero or
    /// negative speed never reaches the mesh.
    /// </summary>
    public override void Play(EMMAnimation animation, float speed)
    {
        _isCheering = animation == EMMAnimation.kLevelUp;
        _mesh.SetDefaultAnimation(_hero.IsAlive ? StateOf(_hero.DefaultAnimation) : EState.kNone);
        _mesh.PlayAnimation(StateOf(animation), MathF.Max(0.1f, speed));
    }

    public override void Update(float delta)
    {
        // Some cheering animations loop, so end them here.
        if (_isCheering && !_hero.IsWaitingLevelup)
            Play(_hero.DefaultAnimation, 1);
        Stand(VectorUtil.AngleFromUp(_hero.Facing));
        // Dividing by 0.05 and truncating numbers the blink phases, and even ones are white: at
        // 0.12 s the phase is 2 (white), at 0.17 s it is 3 (plain).
        var blinks = _hero.IsAlive && _hero.HasAbnormality(EAbnormalityType.kInstantInvincible) && (int)(View.Time / BlinkSeconds) % 2 == 0;
        UpdateUnit(delta, Color.White.WithAlpha(blinks ? 1 : 0));
        Wear(EEffect.MMPlayerPoison, _hero.HasAbnormality(EAbnormalityType.kPoison));
        Wear(EEffect.MMInvincible, _hero.HasAbnormality(EAbnormalityType.kInvincible));
        Wear(EEffect.MMDust, _hero.HasAbnormality(EAbnormalityType.kUntouchable));
    }

    public override void Draw(in Painter painter)
    {
        painter.Put(View.Art["Ingame/mark/own_ring"], Ground, Depth.Marks, 4);
        OverHead.Draw(painter, Head);
    }

    /// <summary>
    /// A level-up picks a random cheer on each call, so two calls can give different states.
    /// Animations without a case become kMMStand.
    /// </summary>
    private static EState StateOf(EMMAnimation animation) => animation switch
    {
        EMMAnimation.kWalk => EState.kMMWalk,
        EMMAnimation.kAttack => EState.kMMShot,
        EMMAnimation.kAttackKeeping => EState.kMMShotKeeping,
        EMMAnimation.kDead => EState.kDeath,
        EMMAnimation.kRollingForward => EState.kMMSkill01,
        EMMAnimation.kLevelUp => Cheers[GlobalRandom.Source.Next(Cheers.Length)],
        _ => EState.kMMStand,
    };
}
