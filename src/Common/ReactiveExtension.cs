using R3;

namespace Kiv.Common;

public static class ReactiveExtension
{
    /// <summary>Always follows the stream that belongs to the newest value. If there is no such stream, emits nothing.</summary>
    public static Observable<TOut> SelectSwitch<TIn, TOut>(this Observable<TIn> self, Func<TIn, Observable<TOut>?> selector) =>
        self.Select(value => value == null ? Observable.Never<TOut>() : selector(value) ?? Observable.Never<TOut>()).Switch();

    /// <summary>Disposes this object together with the composite.</summary>
    public static T DisposeWith<T>(this T self, CompositeDisposable composer) where T : IDisposable
    {
        composer.Add(self);
        return self;
    }

    /// <summary>Runs an action when the composite is disposed.</summary>
    public static void AddDisposer(this CompositeDisposable self, Action action) => self.Add(Disposable.Create(action));
}

public static class DisposableHelper
{
    /// <summary>Disposes the object in the field, and sets the field to null. Returns false if it already was null.</summary>
    public static bool Emptify<T>(ref T? member) where T : class, IDisposable
    {
        if (member == null)
            return false;
        member.Dispose();
        member = null;
        return true;
    }
}
