using System.Numerics;
using Kiv.Wire;

namespace Kiv.Client.Net;

// The plaza's messages are sent at once instead of waiting in the queue. Some may get lost, which does no harm because each move contains
// the full position.
public sealed partial class KivGameServerManager
{
    public event Action<SCPlazaJoin>? OnPlazaJoin;
    public event Action<SCPlazaQuit>? OnPlazaQuit;
    public event Action<SCPlazaUpdate>? OnPlazaUpdate;
    public event Action<SCPlazaAction>? OnPlazaAction;
    public event Action<ChatMessage>? OnPlazaChat;

    /// <summary>
    /// Does nothing while an earlier request waits for its reply. A second request would enter the plaza again, and leaving the first visit
    /// would then end both.
    /// </summary>
    public void SendPlazaJoin(Action<SCPlazaJoin>? onReply = null)
    {
        if (!DueReplies.Contains(MessageType.sc_plaza_join))
            Ask(new CSPlazaJoin(), onReply);
    }

    public void SendPlazaQuit() => SendNow(new CSPlazaQuit(), TransportProtocol.kTcp);

    public void SendPlazaMove(Vector2 position) => SendPlazaAction(new() { type = PlazaActionType.PAT_MOVE, pos_x = position.X, pos_y = position.Y });

    public void SendPlazaBoard(Vector2 position, int data) =>
        SendPlazaAction(new() { type = PlazaActionType.PAT_ACT, data = data, pos_x = position.X, pos_y = position.Y });

    /// <summary>The chat window calls this with each line that the plaza may show.</summary>
    public void ReceivedPlazaChat(ChatMessage line) => OnPlazaChat.SafeInvoke(line);

    private void SendPlazaAction(PbPlazaAction action) => SendNow(new CSPlazaAction { action = action }, TransportProtocol.kTcp);

    [PacketBind(MessageType.sc_plaza_join)]
    private void OnPacketReceived(SCPlazaJoin message) => OnPlazaJoin.SafeInvoke(message);

    [PacketBind(MessageType.sc_plaza_quit)]
    private void OnPacketReceived(SCPlazaQuit message) => OnPlazaQuit.SafeInvoke(message);

    [PacketBind(MessageType.sc_plaza_update)]
    private void OnPacketReceived(SCPlazaUpdate message) => OnPlazaUpdate.SafeInvoke(message);

    [PacketBind(MessageType.sc_plaza_action)]
    private void OnPacketReceived(SCPlazaAction message) => OnPlazaAction.SafeInvoke(message);
}
