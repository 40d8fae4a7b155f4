namespace Kiv.Common;

/// <summary>
/// Starts one step. The step has to call one of the two functions, and only once. Returns an object that cancels the step, or null.
/// </summary>
public delegate IDisposable? AcceptOrRejectDelegate(Action accept, Action<Exception?> reject);

/// <summary>Thrown when a step has failed without an exception.</summary>
public class PromiseAnonymousRejectException : Exception;

/// <summary>Thrown when a step has reported its end more than once.</summary>
public class PromiseInvalidCallbackOperationException : InvalidOperationException;

/// <summary>Thrown when a service is used before it was initialised.</summary>
public class ObjectNotInitializedException(string message) : Exception(message);

/// <summary>Runs asynchronous steps one after another, until all are done or one of them fails.</summary>
public sealed class Promise : IDisposable
{
    private readonly Queue<AcceptOrRejectDelegate> _steps = new();
    private Action? _onComplete;
    private Action<Exception>? _onError;
    private Step? _running;
    private bool _hasFailed;

    public Promise(AcceptOrRejectDelegate? step = null)
    {
        if (step != null)
            _steps.Enqueue(step);
    }

    public bool IsDisposed { get; private set; }

    public Promise Then(AcceptOrRejectDelegate step)
    {
        _steps.Enqueue(step);
        return this;
    }

    /// <summary>Starts the steps. Disposing the returned object cancels them, and then no callback is called any more.</summary>
    public IDisposable Done(Action? onComplete, Action<Exception>? onError = null)
    {
        _onComplete = onComplete;
        _onError = onError;
        Run();
        return this;
    }

    public void Dispose()
    {
        IsDisposed = true;
        Release();
    }

    private void Run()
    {
        if (IsDisposed)
            return;
        try
        {
            Release();
            if (_steps.TryDequeue(out var start))
                new Step(this).Start(start);
            else
                _onComplete?.Invoke();
        }
        catch (Exception e)
        {
            Fail(e);
        }
    }

    private void Release()
    {
        var step = _running;
        _running = null;
        step?.Release();
    }

    private void Fail(Exception exception)
    {
        if (IsDisposed || _hasFailed)
            return;
        _hasFailed = true;
        _steps.Clear();
        if (_onError != null)
            _onError(exception);
        else if (exception is not PromiseAnonymousRejectException)
            Debug.LogException(exception);
    }

    private sealed class Step(Promise owner)
    {
        private IDisposable? _work;
        private bool _hasAnswered;
        private bool _isReleased;

        public void Start(AcceptOrRejectDelegate start)
        {
            owner._running = this;
            _work = start(Accept, Reject);
            // The step may already have ended. Then its work is released at once.
            if (_isReleased)
                Release();
        }

        public void Release()
        {
            _isReleased = true;
            var work = _work;
            _work = null;
            work?.Dispose();
        }

        private void Accept()
        {
            if (CanAnswer())
                owner.Run();
        }

        private void Reject(Exception? exception)
        {
            if (CanAnswer())
                owner.Fail(exception ?? new PromiseAnonymousRejectException());
        }

        private bool CanAnswer()
        {
            if (!_hasAnswered)
                return _hasAnswered = true;
            owner.Release();
            owner.Fail(new PromiseInvalidCallbackOperationException());
            return false;
        }
    }
}
