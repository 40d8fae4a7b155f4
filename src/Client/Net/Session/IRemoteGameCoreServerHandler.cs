using Kiv.Wire;

namespace Kiv.Client.Net;

/// <summary>What an online match needs from the server. A replay implements it too.</summary>
public interface IRemoteGameCoreServerHandler
{
    /// <inheritdoc cref="ClientSession.HearsDatagrams"/>
    bool HearsDatagrams { get; }

    /// <summary>Adds every message of these types to the end of the queue, until the returned object is disposed.</summary>
    IDisposable SubscribeSessionMessages(IEnumerable<MessageType> messageTypes, Queue<object> targetQueue);

    IDisposable SendReliableMessage<TRequest>(MessageType requestMessageType, TRequest requestBody, Action? onComplete = null) where TRequest : class;

    /// <summary>Only adds the message to the queue. The caller sends it with <see cref="TransmissionContext.TryTrigger"/>.</summary>
    TransmissionContext EnqueueSendMessage<TRequest>(
        Queue<TransmissionContext> queue, MessageType requestMessageType, TRequest requestBody, Action? onComplete, TransportProtocol protocol)
        where TRequest : class;
}
