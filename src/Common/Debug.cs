namespace Kiv.Common;

public enum LogKind
{
    Info,
    Warning,
    Error,
    Exception,
}

/// <summary>Writes the log. For exceptions that were caught, use <see cref="LogException"/>.</summary>
public static class Debug
{
    private static readonly bool PrintsAll = Environment.GetEnvironmentVariable("KIV_LOG") is { Length: > 0 };

    /// <summary>Raised for every entry, on the thread that has written it.</summary>
    public static event Action<LogKind, string>? Written;

    public static void Log(string message) => Write(LogKind.Info, message);

    public static void LogWarning(string message) => Write(LogKind.Warning, message);

    public static void LogError(string message) => Write(LogKind.Error, message);

    public static void LogException(Exception exception) => Write(LogKind.Exception, exception.ToString());

    private static void Write(LogKind kind, string message)
    {
        // If writing the log fails, there is no place to report that.
        try
        {
            if (kind != LogKind.Info || PrintsAll)
                Console.Error.WriteLine(kind == LogKind.Info ? message : $"{kind}: {message}");
            Written?.Invoke(kind, message);
        }
        catch (Exception failure)
        {
            Console.Error.WriteLine(failure);
        }
    }
}
