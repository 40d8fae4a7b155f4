/*
 * Passes a run's requests on to KivGameServerManager, which it looks up anew for each request.
 * Exit and NPC requests also hand over an error handler, which builds a reply with nothing but
 * result set.
 */
using Kiv.Simulation.MonsterMode;

namespace Kiv.Client.MonsterMode;

/// <summary>Sends a run's requests to the game server. If the server refuses, the callback still gets a reply.</summary>
internal sealed class ServerHooks : IMMRunHooks
{
    private static KivGameServerManager Server => KivGameServerManager.Instance;

    public void InGameLevelUpRequest(int addOnID, Action<SCMMInGameLevelUp> onReply) => Server.SendCSSCMMInGameLevelUp(addOnID, onReply);

    public void ReviveRequest(Action<SCMMRevive> onReply) => Server.SendCSSCMMRevive(onReply);

    public void ClearStageRequest(CSMMClearStage request, Action<SCMMClearStage> onReply) => Server.SendCSSCMMClearStage(request, onReply);

    /// <summary>
    /// On an error the same onReply gets this bare reply, so a caller must check result before it
    /// uses the other fields.
    /// </summary>
    public void ExitStageRequest(CSMMExitGame request, Action<SCMMExitGame> onReply) =>
        Server.SendCSSCMMExitGame(request, onReply, error => onReply(new() { result = error }));

    public void EncounterNPCRequest(MMObjectType objectType, int index, Action<SCMMEncounterNPC> onReply) =>
        Server.SendCSSCMMEncounterNPC(objectType, index, onReply, error => onReply(new() { result = error }));
}
