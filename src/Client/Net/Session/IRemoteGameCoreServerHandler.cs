using Kiv.Wire;

namespace Kiv.Client.Net;

/// <summary>What a networked match needs of its server, or of the replay that stands in for it.</summary>
public interface IRemoteGameCoreServerHandler
{
    /// <summary>From now on, puts every message of these types at the end of the queue.</summary>
    IDisposable SubscribeSessionMessages(IEnumerable<MessageType> messageTypes, Queue<object> targetQueue);

    IDisposable SendReliableMessage<TRequest>(MessageType requestMessageType, TRequest requestBody, Action? onComplete = null) where TRequest : class;

    /// <summary>Only appends to the queue: the caller sends from it, by <see cref="TransmissionContext.TryTrigger"/>.</summary>
    TransmissionContext EnqueueSendMessage<TRequest>(
        Queue<TransmissionContext> queue, MessageType requestMessageType, TRequest requestBody, Action? onComplete, TransportProtocol protocol)
        where TRequest : class;
}
