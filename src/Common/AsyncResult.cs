using R3;

namespace Kiv.Common;

/// <summary>The result of an operation that may end only in a later frame.</summary>
public class AsyncResult
{
    /// <summary>An operation that is already over.</summary>
    public static readonly AsyncResult Default = new() { IsPending = false };

    public virtual bool IsPending { get; protected internal set; } = true;
}

public class AsyncResult<TResult> : AsyncResult
{
    public TResult? Result { get; internal set; }

    /// <summary>Creates a result that is available at once.</summary>
    public static AsyncResult<TResult> CreateConclusion(TResult result) => new() { Result = result, IsPending = false };

    public override string ToString() => $"[AsyncResult: IsPending={IsPending}, Result={Result}]";

    /// <summary>The operation uses this object to set its result.</summary>
    public sealed class Concluder
    {
        public AsyncResult<TResult> Request { get; } = new();

        public void Conclude(TResult result)
        {
            if (!Request.IsPending)
                throw new InvalidOperationException("already concluded");
            Request.Result = result;
            Request.IsPending = false;
        }
    }
}

public sealed class AsyncResult<TResult, TOutput> : AsyncResult<TResult>, IDisposable
{
    /// <summary>What the operation has produced. It is gone after this object was disposed.</summary>
    public TOutput? Output { get; private set; }

    public static AsyncResult<TResult, TOutput> CreateConclusion(TResult result, TOutput? output) =>
        new() { Result = result, Output = output, IsPending = false };

    public void Dispose() => Output = default;

    /// <inheritdoc cref="AsyncResult{TResult}.Concluder"/>
    public new sealed class Concluder
    {
        public AsyncResult<TResult, TOutput> Request { get; } = new();

        public void Conclude(TResult result, TOutput? output)
        {
            if (!Request.IsPending)
                throw new InvalidOperationException("already concluded");
            Request.Result = result;
            Request.Output = output;
            Request.IsPending = false;
        }
    }
}

/// <summary>Combines several results. It is pending until any of them is available.</summary>
public sealed class CompositeAsyncResult : AsyncResult, IDisposable
{
    private readonly List<AsyncResult> _results = [];
    private bool _isDisposed;

    // This doesn't wait for all of them, because requests that are dropped together with their session never get a result.
    public override bool IsPending
    {
        get
        {
            ObjectDisposedException.ThrowIf(_isDisposed, this);
            return _results.Count > 0 && _results.TrueForAll(result => result.IsPending);
        }
    }

    public void Add(AsyncResult result)
    {
        ObjectDisposedException.ThrowIf(_isDisposed, this);
        _results.Add(result);
    }

    public void Dispose()
    {
        _isDisposed = true;
        _results.Clear();
    }
}

public static class AsyncResultExtension
{
    /// <summary>Emits one value as soon as the result is available, and then completes.</summary>
    public static Observable<Unit> WaitForComplete(this AsyncResult self) =>
        Observable.EveryValueChanged(self, result => result.IsPending)
            .Prepend(self, result => result.IsPending)
            .Where(isPending => !isPending)
            .Take(1)
            .AsUnitObservable();
}
