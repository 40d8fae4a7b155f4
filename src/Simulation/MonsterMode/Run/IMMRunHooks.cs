namespace Kiv.Simulation.MonsterMode;

/// <summary>What a run asks of the server. Each request is answered once, also when it is refused; now or between two steps.</summary>
public interface IMMRunHooks
{
    void InGameLevelUpRequest(int addOnID, Action<SCMMInGameLevelUp> onReply);

    void ReviveRequest(Action<SCMMRevive> onReply);

    void ClearStageRequest(CSMMClearStage request, Action<SCMMClearStage> onReply);

    void ExitStageRequest(CSMMExitGame request, Action<SCMMExitGame> onReply);

    void EncounterNPCRequest(MMObjectType objectType, int index, Action<SCMMEncounterNPC> onReply);
}
