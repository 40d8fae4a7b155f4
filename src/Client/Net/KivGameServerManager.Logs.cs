namespace Kiv.Client.Net;

// The client's reports about tutorials and about how the player uses the game, and the check of its files.
public sealed partial class KivGameServerManager
{
    public event Action<SCTutorialLog>? OnTutorialLogReceived;

    /// <param name="onReply">If it is null, neither the player nor the next request waits for the reply.</param>
    public IDisposable SendCSSCTutorialLog(CSTutorialLog request, Action<SCTutorialLog>? onReply)
    {
        Debug.Log($"Sending Tutorial Log! ID : {request.tutorial_id}, Cleared : {request.state == TutorialState.TUTORIAL_FINISH}");
        // OnPacketReceived updates the models.
        return onReply == null ? Report<SCTutorialLog>(request) : Ask(request, onReply);
    }

    /// <summary>Sends at once instead of waiting in the queue. Returns false if the session can't send now.</summary>
    public bool SendCSTutorialLog(CSTutorialLog request, Action<SCTutorialLog>? onReply) => RequestNow(request, onReply);

    public IDisposable SendCSLogTrialField(CSLogTrialField message) => Send(message);

    public IDisposable SendCSSecondTutorialLog(CSSecondTutorialLog message) => Send(message);

    public IDisposable SendCSTutorialEventLog(CSTutorialEventLog message) => Send(message);

    /// <inheritdoc cref="SendCSTutorialLog"/>
    public bool SendCSLogUserBehaviour(CSLogUserBehavior request) => SendNow(request);

    public IDisposable SendCSSCMatchGetMap(Action<SCMatchGetMap>? onReply) => Ask(new CSMatchGetMap(), onReply);

    public IDisposable SendCSSCMatchGetGameConfig(Action<SCMatchGetGameConfig>? onReply) => Ask(new CSMatchGetGameConfig(), onReply);

    public IDisposable SendCSSCCheckFile(string filename, byte[]? fileSHA256SUM, Action<SCCheckFile>? onReply) =>
        Request(new CSCheckFile { filename = filename, file_hash = fileSHA256SUM }, onReply);

    [PacketBind(MessageType.sc_tutorial_log)]
    private void OnPacketReceived(SCTutorialLog reply)
    {
        // A failed reply contains no flags. Storing it would start every tutorial again.
        if (reply.result == ErrorCode.EC_OK)
            DataManager.User.ServerData.TutorialFlags.Value = reply.tutorial_flags;
        OnTutorialLogReceived.SafeInvoke(reply);
    }
}
