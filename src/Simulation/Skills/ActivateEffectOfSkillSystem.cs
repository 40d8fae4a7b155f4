namespace Kiv.Simulation.Skills;

/// <summary>
/// Carries out the skills that players have cast. Players in reach get the buffs at once. Projectiles, bubbles
/// and objects carry them to others.
/// </summary>
public sealed class ActivateEffectOfSkillSystem(GameCore core) : GameSystem(core)
{
    public const int PullingObject = 9;

    /// <summary>How many seconds a player waits for a projectile that pulls its target.</summary>
    public const float PullWait = 1;

    private readonly Queue<EffectOfSkillEventData> _effects = new();

    public override ESystemOrder Order => ESystemOrder.kActivateEffectOfSkillSystem;

    public override void Initailize() => Listen<EffectOfSkillEventData>(_effects.Enqueue);

    public override void Update(float timeDelta)
    {
        while (_effects.TryDequeue(out var effect))
        {
            if (Core.GetPlayerByUID(effect.CasterUID) is not { } caster
                || SkillTable.GetTableRow(caster.GetApplySkillId(effect.SkillId)) is not { } row)
                continue;
            if (SkillObjectTable.GetTableRow(row.ObjectID) != null)
            {
                LaunchObjects(caster, row, effect);
                // Any further skills of this tick are handled in the next one, when the new objects are in their places.
                return;
            }
            var direction = caster.Facing;
            if (row.DelayTimeAfterCharging < 1)
                Activate(caster, row, effect, direction);
            else
                Core.Environment.Delay(row.DelayTimeAfterCharging.MsToSec(), () => Activate(caster, row, effect, direction));
        }
    }

    private void Activate(Player caster, SkillTable.SkillData row, EffectOfSkillEventData effect, EDirectionType direction)
    {
        // The caster may have left the match during the delay.
        if (caster.IsDisposed)
            return;
        if (Core.Events.HasCallback<SkillActivatedEventData>())
            Core.Events.SendEvent(new SkillActivatedEventData(caster, row.ID, effect.SkillLevel, effect.TargetCoord, direction, Core.CurrentTimestamp));
        try
        {
            foreach (var group in (ReadOnlySpan<EBuffGroupType>)[EBuffGroupType.kGroup1, EBuffGroupType.kGroup2])
                BuffActivator.Create(Core, caster, row, effect, group).BeginBuffTask(Core, caster, null, null);
        }
        catch (Exception error)
        {
            // Otherwise one faulty skill would end the match for everybody.
            Core.Environment.LogError($"The effect of skill {row.ID} failed", error);
        }
    }

    private void LaunchObjects(Player caster, SkillTable.SkillData row, EffectOfSkillEventData effect)
    {
        List<BuffActivator> activators =
        [
            BuffActivator.Create(Core, caster, row, effect, EBuffGroupType.kGroup1),
            BuffActivator.Create(Core, caster, row, effect, EBuffGroupType.kGroup2),
        ];
        var cells = effect.AreaData.Cells ?? [];
        for (var i = 0; i < cells.Count; i++)
        {
            Core.PerformProjectileOrInstalledObject(new()
            {
                UID = UIDHolder.NewLocalUID(Core, UIDBase.SkillObject),
                Owner = caster,
                FromCoord = cells[i],
                ToDir = row.GetSkillDirectionType(caster.Facing, caster.TargetCoord, cells[i]),
                BuffActivatorList = activators,
                SkillData = row,
                CurrentIndex = i,
                MaxIndex = cells.Count,
                InvokeTimestamp = Core.CurrentTimestamp,
            });
        }
        var own = BuffActivator.Create(Core, caster, row, effect, EBuffGroupType.kGroup2);
        if (row.ObjectID == PullingObject)
            own.BuffDurationSec = PullWait;
        own.BeginBuffTask(Core, caster, null, null);
    }
}
