using System.Collections;
using Kiv.Engine.Scene;
using R3;

namespace Kiv.Client.Util;

public static class ComponentExtension
{
    /// <summary>
    /// Runs a routine until it ends, the component is disabled or the result is disposed; only a routine that ends by itself
    /// tells so. An error in it or in anything it runs is logged and told.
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
