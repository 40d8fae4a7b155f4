using System.Collections;
using R3;

namespace Kiv.Client.Util;

public static class ComponentExtension
{
    /// <summary>
    /// Runs a routine until it ends, the component is disabled or the result is disposed; only a routine that ends by itself
    /// says so. An error in it or in anything it runs is logged and shown.
    /// </summary>
    public static IDisposable StartDisposableRoutine(
        this Component component, IEnumerator steps, Action<Exception>? onError = null, Action? onComplete = null)
    {
        var hasCompleted = false;
        var routine = component.StartRoutine(Steps());
        component.Host.StartRoutine(Watch());
        return Disposable.Create(routine.Stop);

        IEnumerator Steps()
        {
            yield return steps;
            hasCompleted = true;
        }

        IEnumerator Watch()
        {
            yield return routine;
            if (routine.Error != null)
                onError?.Invoke(routine.Error);
            else if (hasCompleted)
                onComplete?.Invoke();
        }
    }

    /// <summary>The same steps, but an error in them or in what they run ends only these, and is told in place of being logged.</summary>
    public static IEnumerator Catch(this IEnumerator steps, Action<Exception> onError)
    {
        var nested = new Stack<IEnumerator>([steps]);
        try
        {
            while (nested.TryPeek(out var current))
            {
                try
                {
                    if (!current.MoveNext())
                    {
                        (nested.Pop() as IDisposable)?.Dispose();
                        continue;
                    }
                }
                catch (Exception error)
                {
                    onError(error);
                    yield break;
                }
                if (current.Current is IEnumerator inner)
                    nested.Push(inner);
                else
                    yield return current.Current;
            }
        }
        finally
        {
            while (nested.TryPop(out var open))
                (open as IDisposable)?.Dispose();
        }
    }

    /// <summary>Lets a routine wait for the end of a stream; an error of the stream ends the routine.</summary>
    public static IEnumerator WaitForEnd<T>(this Observable<T> stream)
    {
        var hasEnded = false;
        Exception? error = null;
        using var subscription = stream.Subscribe(static _ => { }, resumed => error ??= resumed, result =>
        {
            error ??= result.Exception;
            hasEnded = true;
        });
        while (!hasEnded && error == null)
            yield return null;
        if (error != null)
            throw new InvalidOperationException("The awaited stream has failed.", error);
    }

    /// <summary>Switches an object that may be missing or destroyed.</summary>
    public static void SetActiveSafe(this SceneObject? sceneObject, bool active)
    {
        if (sceneObject.IsAlive())
            sceneObject.ActiveSelf = active;
    }
}
