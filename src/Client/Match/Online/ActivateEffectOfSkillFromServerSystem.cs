using Kiv.Simulation.Buffs;
using Kiv.Simulation.Events;
using Kiv.Simulation.Movement;
using Kiv.Simulation.Players;
using Kiv.Simulation.Skills;
using Kiv.Simulation.World;
using Kiv.Tables.Skills;

namespace Kiv.Client.Match;

/// <summary>
/// Applies the buffs that the server has sent to the listed players, and draws what the skill does to the cells of the board.
/// </summary>
public sealed class ActivateEffectOfSkillFromServerSystem(GameCore core) : GameSystem(core)
{
    private readonly Queue<EffectOfSkillFromServerEventData> _effects = new();

    public override ESystemOrder Order => ESystemOrder.kActivateEffectOfSkillSystem;

    public override void Initailize() => Listen<EffectOfSkillFromServerEventData>(_effects.Enqueue);

    public override void Update(float timeDelta)
    {
        while (_effects.TryDequeue(out var effect))
        {
            if (Core.GetPlayerByUID(effect.CasterUID) is not { } caster || SkillTable.GetTableRow(caster.GetApplySkillId(effect.SkillId)) is not { } row)
                continue;
            GiveBuffs(caster, row, effect);
            if (SkillObjectTable.GetTableRow(row.ObjectID) == null)
                ActOnCells(caster, row, effect);
        }
    }

    private void GiveBuffs(Player caster, SkillTable.SkillData row, EffectOfSkillFromServerEventData effect)
    {
        var cast = new EffectOfSkillEventData(caster.UID, row.ID, effect.SkillLevel, effect.TargetCoord, ScopeAreaData.EmptyAreaData);
        foreach (var (group, targets) in effect.BuffMap)
        {
            foreach (var (uid, buffIds) in targets)
            {
                if (Core.GetPlayerByUID(uid) is not { } target)
                    continue;
                // A player who is forced to run goes in the direction that the server has sent, even if they have turned meanwhile.
                if (effect.DirectionType != EDirectionType.kNone && ForceMovementBuffTask.IsAmong(buffIds))
                    target.SetFacingAngle(StFacingAngle.FromDirectionType(effect.DirectionType), stopped: true);
                var buffs = BuffActivator.Create(Core, caster, row, cast, group);
                if (row.ObjectID == ActivateEffectOfSkillSystem.PullingObject && target == caster)
                    buffs.BuffDurationSec = ActivateEffectOfSkillSystem.PullWait;
                buffs.BeginNamedBuffs(Core, caster, target, buffIds, effect.EventTimestamp);
            }
        }
    }

    private void ActOnCells(Player caster, SkillTable.SkillData row, EffectOfSkillFromServerEventData effect)
    {
        var direction = effect.DirectionType == EDirectionType.kNone ? caster.Facing : effect.DirectionType;
        var cells = SkillScopes.GetOpenCells(Core, effect.TargetCoord, SkillScopes.Calculate(Core, row, effect.TargetCoord, direction, effect.SkillLevel));
        var cast = new StBuffCast(Core, caster, row.ID, effect.TargetCoord, Explosives: null);
        foreach (var task in row.BuffID01.Concat(row.BuffID02).Select(BuffTaskFactory.Create).OfType<BuffTask>())
        {
            foreach (var cell in cells)
                task.ActiveToCell(cast, cell);
        }
    }
}
