namespace Kiv.Simulation.Skills;

/// <summary>Carries out what the judge has answered to requests for skills. The judge is in this match or on a server.</summary>
public sealed class SkillResultSystem(GameCore core) : GameSystem(core)
{
    private readonly Queue<PreparedSkillEventData> _prepared = new();
    private readonly Queue<CastedSkillEventData.StData> _casted = new();
    private readonly Queue<CanceledSkillEventData> _canceled = new();

    public override ESystemOrder Order => ESystemOrder.kSkillSystem;

    public override void Initailize()
    {
        Listen<PreparedSkillEventData>(_prepared.Enqueue);
        Listen<CastedSkillEventData>(casted =>
        {
            foreach (var data in casted.CastedDataList)
                _casted.Enqueue(data);
        });
        Listen<CanceledSkillEventData>(_canceled.Enqueue);
    }

    public override void Update(float timeDelta)
    {
        while (_prepared.TryDequeue(out var prepared))
            Prepare(prepared);
        while (_casted.TryDequeue(out var casted))
            Cast(casted);
        while (_canceled.TryDequeue(out var canceled))
            Core.GetPlayerByUID(canceled.CasterUID)?.CancelSkills(canceled.CanceledSkillIdList);
    }

    private void Prepare(PreparedSkillEventData prepared)
    {
        if (Core.GetPlayerByUID(prepared.CasterUID) is not { } player)
            return;
        var skill = player.GetPrepareKivSkill(prepared.SkillId);
        // A player on this device may have cast or cancelled the skill before this answer, and must not start to charge it again.
        if (skill == null && player.Role!.IsServerDriven)
            skill = player.AddSkillUse(new(prepared.SkillId, IsSendPacket: false));
        if (skill == null)
            return;
        if (prepared.IsSuccess)
            skill.BeginSkillPrepare(prepared.Timestamp);
        else if (skill.CurrentSkillState != KivSkill.ESkillState.kActivate)
            skill.Cancel(KivSkill.ESkillCancelReason.kForce);
    }

    private void Cast(CastedSkillEventData.StData casted)
    {
        if (Core.GetPlayerByUID(casted.CasterUID) is not { } player
            || SkillTable.GetTableRow(player.GetApplySkillId(casted.SkillId)) is not { } row)
            return;
        if (casted.IsSuccess && row.GetSkillClassType() == ESkillClassType.kPetSkill)
            player.PetSkillCountLeft--;
        if (casted.DirectionType != EDirectionType.kNone && row.CastAnimState != 0)
            player.SetFacingAngleForce(StFacingAngle.FromDirectionType(casted.DirectionType));
        player.RemoveAbnormalityContainerIfHasCanRemoveBuff(row.ID);

        // This loop has a copy of the list, because a cast sends records at once, and their handlers can add skills to it.
        var isTaken = false;
        foreach (var skill in player.ActivedSkillList.ToArray())
        {
            skill.UpdateWaitNextSkillState(casted.SkillId);
            if (skill.Param.InitialSkillId != casted.SkillId)
                continue;
            Begin(skill, casted);
            isTaken = true;
        }
        // The skills of players on other devices aren't in the list yet, so add them now.
        if (!isTaken && player.AddSkillUse(
            new(casted.SkillId, casted.SkillLevel, IsSendPacket: false, TargetCoord: casted.TargetCoord)) is { } remote)
        {
            Begin(remote, casted);
        }
    }

    private static void Begin(KivSkill skill, CastedSkillEventData.StData casted)
    {
        skill.UpdateSkillCastState();
        if (casted.IsSuccess)
            skill.BeginSkillCast(casted.TargetCoord, casted.SkillLevel, casted.CooltimeMs + casted.Timestamp, casted.Timestamp);
        else
            skill.Cancel(KivSkill.ESkillCancelReason.kForce);
    }
}
