namespace Kiv.Simulation.MonsterMode;

/// <summary>
/// The requests of a run to the server. Each one gets exactly one answer, also when the server refuses. The answer can
/// come at once or between two steps.
/// </summary>
public interface IMMRunHooks
{
    void InGameLevelUpRequest(int addOnID, Action<SCMMInGameLevelUp> onReply);

    void ReviveRequest(Action<SCMMRevive> onReply);

    void ClearStageRequest(CSMMClearStage request, Action<SCMMClearStage> onReply);

    void ExitStageRequest(CSMMExitGame request, Action<SCMMExitGame> onReply);

    void EncounterNPCRequest(MMObjectType objectType, int index, Action<SCMMEncounterNPC> onReply);
}
