using System.Collections;

namespace Kiv.Common;

/// <summary>Lets a routine wait for an operation that reports its end through a callback.</summary>
public sealed class WaitForCallback : IEnumerator
{
    private bool _isWaiting = true;
    private Exception? _failure;
    private Exception? _timeoutFailure;
    private double _timeLeft;
    private double _lastUptime;

    public WaitForCallback(Action<Action>? operation) => Start(operation == null ? null : () => operation(() => _isWaiting = false));

    /// <summary>With the second callback, the operation makes the waiting routine fail. Only the first call counts.</summary>
    public WaitForCallback(Action<Action, Action<Exception>>? operation) =>
        Start(operation == null ? null : () => operation(Accept, Fail));

    object? IEnumerator.Current => null;

    public static WaitForCallback WithError(Action<Action, Action<Exception>> operation) => new(operation);

    /// <summary>
    /// Makes the routine fail if there is no answer after this many seconds of real time. They count from its first step.
    /// </summary>
    public WaitForCallback Timeout(double seconds) => Timeout(seconds, new TimeoutException());

    /// <inheritdoc cref="Timeout(double)"/>
    /// <param name="exception">The failure of the routine. With null, it waits for ever.</param>
    public WaitForCallback Timeout(double seconds, Exception? exception)
    {
        _timeLeft = seconds;
        _timeoutFailure = exception;
        _lastUptime = double.NaN;
        return this;
    }

    public bool MoveNext()
    {
        if (_failure != null)
        {
            _isWaiting = false;
            throw _failure;
        }
        if (_isWaiting && _timeoutFailure != null)
        {
            var uptime = Uptime.ElapsedSeconds;
            _timeLeft -= double.IsNaN(_lastUptime) ? 0 : uptime - _lastUptime;
            _lastUptime = uptime;
            if (_timeLeft <= 0)
                _failure = _timeoutFailure;
        }
        return _isWaiting;
    }

    void IEnumerator.Reset() { }

    private void Start(Action? operation)
    {
        if (operation == null)
        {
            _isWaiting = false;
            return;
        }
        try
        {
            operation();
        }
        catch (Exception e)
        {
            Fail(e);
        }
    }

    private void Accept()
    {
        if (_failure == null)
            _isWaiting = false;
    }

    private void Fail(Exception exception)
    {
        if (_isWaiting)
            _failure ??= exception;
    }
}

/// <summary>Brings a value from a routine to the code that has started it.</summary>
public sealed class RoutineResult<T>
{
    public T? Value { get; set; }

    public static implicit operator T?(RoutineResult<T> result) => result.Value;
}

public static class ForeachAsyncIEnumerableExtension
{
    /// <summary>Goes through a sequence. The operation for each element gets a callback, with which it starts the next one.</summary>
    public static void ForeachAsync<T>(this IEnumerable<T> self, Action<T, Action> each, Action? onComplete = null)
    {
        var elements = self.GetEnumerator();
        Step();

        void Step()
        {
            if (!elements.MoveNext())
            {
                elements.Dispose();
                onComplete?.Invoke();
                return;
            }
            try
            {
                each(elements.Current, Step);
            }
            catch (Exception e)
            {
                Debug.LogException(e);
            }
        }
    }
}
