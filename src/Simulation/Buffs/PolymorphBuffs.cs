namespace Kiv.Simulation.Buffs;

/// <summary>Turns the player into something else, with other skills on the buttons.</summary>
public sealed class PolymorphBuffTask : BuffTask
{
    /// <summary>The index of a parameter. If the parameter is 0, water turns the player back.</summary>
    public const int ReleaseFromBurst = 7;

    private const int Form = 0;
    private const int IgnoresRivals = 1;
    private const int PassiveSkill = 5;
    private const float MeetingInterval = 0.2f;

    private static readonly (EInputType Button, int Param)[] Skills =
    [
        (EInputType.kSuperSkillButton, 4),
        (EInputType.kNormalSkill01Button, 2),
        (EInputType.kNormalSkill02Button, 3),
        (EInputType.kPassiveSkill, PassiveSkill),
        (EInputType.kBubbleButton, 6),
    ];

    /// <summary>The buttons that this buff has changed, with their new skills. When the buff ends, the old skills come back.</summary>
    private readonly List<(EInputType Button, int SkillId)> _changedButtons = [];

    private float _sinceMeeting;

    public enum EPolymorphType
    {
        kUndefined = -1,
        kFlyingBomb = 0,
        kRezozero = 1001,
        kZombie = 1002,
        kZombieTypeB = 1003,
        kZombieTypeC = 1005,
        kZombieTypeA = 1006,
    }

    public override EBuffType Type => EBuffType.kPolymorph;

    private int PolymorphType => Enum.IsDefined((EPolymorphType)Param(Form)) ? Param(Form) : (int)EPolymorphType.kUndefined;

    /// <summary>Whether the passive skill of this form turns the player into yet another form.</summary>
    public static bool HasNextPolymorph(IReadOnlyList<int> parameters)
    {
        return parameters.Count > PassiveSkill && SkillTable.GetTableRow(parameters[PassiveSkill]) is { } skill
            && (IsPolymorph(skill.GetSkillEnemyType01(), skill.BuffID01) || IsPolymorph(skill.GetSkillEnemyType02(), skill.BuffID02));

        static bool IsPolymorph(ESkillEnemyType type, int[] buffs) =>
            type.IsSelfTarget() && Array.Exists(buffs, id => SkillBuffTable.GetTableRow(id).GetBuffType() == EBuffType.kPolymorph);
    }

    public void Show(Player player, uint timestamp) =>
        player.CoreLogic!.PushViewTask(new PlayerViewPolymorphTask(player.UID, PolymorphType, HasNextPolymorph(Row!.Params), timestamp));

    public override void OnBeginAbnormality(Player player, float duration, uint timestamp) => Show(player, timestamp);

    public override void OnEndAbnormality(Player player, bool remainSameType)
    {
        base.OnEndAbnormality(player, remainSameType);
        var core = player.CoreLogic!;
        foreach (var (button, skillId) in _changedButtons)
            core.Events.SendEvent(new ChangePlayerSkillEventData(player, skillId, button, IsReset: true));
        if (HasNextPolymorph(Row!.Params))
            return;
        // Normally the next skill turns the player back. If that skill was cancelled, it happens here, and a flying
        // player lands wherever they are.
        player.TakeOffShape();
        var cell = player.TargetCoord;
        if (PolymorphType == (int)EPolymorphType.kFlyingBomb && core.TileAt(cell)!.Objects.Any(static one => one is TileObject { CanPass: false }))
            core.RemoveAllTileObjects(cell);
    }

    /// <summary>A player who meets a rival on the same cell casts the next skill at once.</summary>
    public override EAbnormalityResult Update(float timeDelta, Player player)
    {
        if (Param(IgnoresRivals) != 0 || player.Role!.IsServerDriven)
            return EAbnormalityResult.kNone;
        _sinceMeeting += timeDelta;
        if (_sinceMeeting <= MeetingInterval)
            return EAbnormalityResult.kNone;
        foreach (var other in player.CoreLogic!.Players)
        {
            if (other.Team == player.Team || other.State is Player.PlayerDeadState || other.TargetCoord != player.TargetCoord)
                continue;
            _sinceMeeting = 0;
            CanRemoveAll = true;
            return EAbnormalityResult.kForceInvokeNextSkill;
        }
        return EAbnormalityResult.kNone;
    }

    protected override bool ActOn(in StBuffCast cast, Player target)
    {
        if (cast.Caster == null)
            return false;
        if (cast.World.CanProcessSkill)
        {
            foreach (var (button, param) in Skills)
            {
                if (SkillTable.GetTableRow(Param(param)) == null)
                    continue;
                _changedButtons.Add((button, Param(param)));
                cast.World.Events.SendEvent(new ChangePlayerSkillEventData(target, Param(param), button));
            }
        }
        cast.World.Events.SendEvent(new PlayerTurnedIntoPolymorphEventData(target, cast.Caster, PolymorphType));
        return true;
    }
}

public sealed class EndPolymorphBuffTask : BuffTask
{
    public override EBuffType Type => EBuffType.kEndPolymorph;

    public override void OnBeginAbnormality(Player player, float duration, uint timestamp) => player.EndPolymorph();

    protected override bool ActOn(in StBuffCast cast, Player target) => cast.Caster != null;
}
