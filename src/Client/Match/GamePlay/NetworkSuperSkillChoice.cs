using Kiv.Client.Growth;
using Kiv.Client.Widgets;
using Kiv.Tables.Skills;

namespace Kiv.Client.Match;

/// <summary>
/// The super skills that the user owns or may borrow in this match. A choice is sent to the server, which makes the change.
/// </summary>
public sealed class NetworkSuperSkillChoice : ISuperSkillChoice
{
    public IReadOnlyList<int> Candidates { get; } =
    [
        .. DataTableWrapper.GetSkillDescriptionTableData(ESkillClassType.kSuperSkill).Select(static row => row.ID)
            .Where(static id => (DataManager.Inventory.HasSuperSkill(id) || DataManager.Match.CheckInRotation(id)) && !SkillLockWrapper.GetSkillLock(id)),
    ];

    public int GetLevel(int skillId) => DataManager.Match.GetSkillLevel(skillId);

    public void Request(int skillId) => KivGameServerManager.Instance.SendCSMatchChangeSkill(new CSMatchChangeSkill { super_skill_id = (uint)skillId });
}
