using System.Numerics;
using Kiv.Wire;

namespace Kiv.Client.Net;

// The plaza's messages bypass the queue, and are lost while the session can't send: each move carries the whole position.
public sealed partial class KivGameServerManager
{
    public event Action<SCPlazaJoin>? OnPlazaJoin;
    public event Action<SCPlazaQuit>? OnPlazaQuit;
    public event Action<SCPlazaUpdate>? OnPlazaUpdate;
    public event Action<SCPlazaAction>? OnPlazaAction;
    public event Action<ChatMessage>? OnPlazaChat;

    /// <summary>The screen waits for the answer. A second one would enter the plaza anew, and its leaving would end the visit on the server.</summary>
    /// <param name="friendID">The player whose plaza to enter; null for any.</param>
    public void SendPlazaJoin(string? friendID = null, Action<SCPlazaJoin>? onReply = null)
    {
        if (!DueReplies.Contains(MessageType.sc_plaza_join))
            Ask(new CSPlazaJoin { open_id = friendID }, onReply);
    }

    public void SendPlazaQuit() => SendNow(new CSPlazaQuit(), TransportProtocol.kTcp);

    public void SendPlazaMove(Vector2 position) => SendPlazaAction(new() { type = PlazaActionType.PAT_MOVE, pos_x = position.X, pos_y = position.Y });

    public void SendPlazaBoard(Vector2 position, int data) =>
        SendPlazaAction(new() { type = PlazaActionType.PAT_ACT, data = data, pos_x = position.X, pos_y = position.Y });

    /// <summary>The chat window hands on the lines that the plaza may show.</summary>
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
