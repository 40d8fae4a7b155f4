namespace Kiv.Common;

/// <summary>Raises events. If a handler fails, the error is logged and the other handlers still run.</summary>
public static class ActionExtension
{
    public static void SafeInvoke(this Action? self)
    {
        foreach (var handler in Delegate.EnumerateInvocationList(self))
        {
            try { handler(); }
            catch (Exception e) { Debug.LogException(e); }
        }
    }

    public static void SafeInvoke<T>(this Action<T>? self, T arg)
    {
        foreach (var handler in Delegate.EnumerateInvocationList(self))
        {
            try { handler(arg); }
            catch (Exception e) { Debug.LogException(e); }
        }
    }

    public static void SafeInvoke<T1, T2>(this Action<T1, T2>? self, T1 arg1, T2 arg2)
    {
        foreach (var handler in Delegate.EnumerateInvocationList(self))
        {
            try { handler(arg1, arg2); }
            catch (Exception e) { Debug.LogException(e); }
        }
    }

    public static void SafeInvoke<T1, T2, T3>(this Action<T1, T2, T3>? self, T1 arg1, T2 arg2, T3 arg3)
    {
        foreach (var handler in Delegate.EnumerateInvocationList(self))
        {
            try { handler(arg1, arg2, arg3); }
            catch (Exception e) { Debug.LogException(e); }
        }
    }

    public static void SafeInvoke<T1, T2, T3, T4>(this Action<T1, T2, T3, T4>? self, T1 arg1, T2 arg2, T3 arg3, T4 arg4)
    {
        foreach (var handler in Delegate.EnumerateInvocationList(self))
        {
            try { handler(arg1, arg2, arg3, arg4); }
            catch (Exception e) { Debug.LogException(e); }
        }
    }
}

/// <summary>Calls a function and returns its result. If it fails, the error is logged and the default is returned.</summary>
public static class FuncExtension
{
    public static T? SafeInvoke<T>(this Func<T>? self)
    {
        try
        {
            return self == null ? default : self();
        }
        catch (Exception e)
        {
            Debug.LogException(e);
            return default;
        }
    }

    public static TReturn? SafeInvoke<TArg, TReturn>(this Func<TArg, TReturn>? self, TArg arg)
    {
        try
        {
            return self == null ? default : self(arg);
        }
        catch (Exception e)
        {
            Debug.LogException(e);
            return default;
        }
    }
}
