namespace Kiv.Client.Match;

/// <summary>Stores the messages of a match that arrive before its core has been created.</summary>
public sealed class GamePlayMessageCacher : IDisposable
{
    private readonly Queue<object> _messages = new();
    private IDisposable? _subscription;

    public bool IsDisposed { get; private set; }

    public void Initialize(IRemoteGameCoreServerHandler api)
    {
        if (_subscription != null)
            throw new ArgumentException("GamePlayMessageCacher already initialized");
        _subscription = api.SubscribeSessionMessages(RemoteGameCore.GamePlayMessages, _messages);
    }

    public void Migrate(Queue<object> target)
    {
        ObjectDisposedException.ThrowIf(IsDisposed, this);
        if (_subscription == null)
            throw new InvalidOperationException($"{nameof(Migrate)} comes after {nameof(Initialize)}");
        while (_messages.TryDequeue(out var message))
            target.Enqueue(message);
    }

    public void Dispose()
    {
        IsDisposed = true;
        _subscription?.Dispose();
    }
}
