namespace Kiv.Server;

// Work for which no player waits, such as the search for traces of deleted accounts.
public sealed partial class KivServer
{
    /// <summary>How long all background work together may take in one turn. Players in a match don't notice it.</summary>
    private static readonly TimeSpan BackgroundTurn = TimeSpan.FromMilliseconds(5);

    private readonly Queue<Func<Call, bool>> _background = new();
    private TimeSpan _backgroundEnd;
    private bool _hasBackgroundTurn;

    /// <summary>Whether background work may go on in this turn.</summary>
    internal bool HasTime => Uptime <= _backgroundEnd;

    /// <summary>
    /// Runs the work again and again, each time as a call of its own, until it returns false. It must return as soon as
    /// <see cref="HasTime"/> is false. Nothing happens if the same work is waiting already.
    /// </summary>
    internal void RunInBackground(Func<Call, bool> work)
    {
        if (!_background.Contains(work))
            _background.Enqueue(work);
        if (!_hasBackgroundTurn)
            Schedule(2 * BackgroundTurn, call => call.AfterCommit(WorkInBackground));
        _hasBackgroundTurn = true;
    }

    private void WorkInBackground()
    {
        (_backgroundEnd, _hasBackgroundTurn) = (Uptime + BackgroundTurn, false);
        for (var left = _background.Count; left > 0 && HasTime; left--)
        {
            var (work, goesOn) = (_background.Dequeue(), false);
            RunGuarded(call => goesOn = work(call));
            if (goesOn)
                _background.Enqueue(work);
        }
        if (_background.TryPeek(out var next))
            RunInBackground(next);
    }
}
