using System.Collections;
using R3;

namespace Kiv.Client.Util;

public static class ComponentExtension
{
    /// <summary>
    /// Runs a routine until it ends, the component is disabled, or the returned object is disposed. <paramref name="onComplete"/> runs only
    /// if the routine ends by itself. Errors are logged and shown.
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

    /// <summary>
    /// Runs the same steps. If they throw, they end, and <paramref name="onError"/> receives the error instead of the log.
    /// </summary>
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

    /// <summary>Waits in a routine until a stream ends. An error in the stream ends the routine too.</summary>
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

    /// <summary>Shows or hides an object. Does nothing if the object is null or destroyed.</summary>
    public static void SetActiveSafe(this SceneObject? sceneObject, bool active)
    {
        if (sceneObject.IsAlive())
            sceneObject.ActiveSelf = active;
    }
}
