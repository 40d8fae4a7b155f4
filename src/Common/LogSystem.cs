using System.Diagnostics;

namespace Kiv.Common;

public enum ELogLevel
{
    kNone,
    kAssert,
    kError,
    kWarning,
    kLog,
}

public enum ELogCategory
{
    kNone,
    kSkill,
    kTest,
    kEventManager,
}

/// <summary>
/// Writes log messages, with a separate level for each category. In builds without the symbol ENABLE_LOGGING the compiler leaves these
/// calls out, together with their arguments.
/// </summary>
public static class LogSystem
{
    private static readonly ELogLevel[] Levels = new ELogLevel[Enum.GetValues<ELogCategory>().Length];

    static LogSystem() => Initialize();

    /// <summary>Makes every category write all of its messages again.</summary>
    public static void Initialize()
    {
        Array.Fill(Levels, ELogLevel.kLog);
        Levels[(int)ELogCategory.kNone] = ELogLevel.kNone;
    }

    public static ELogLevel GetCurrentLogLevel(ELogCategory category) => Levels[(int)category];

    /// <summary>Returns the name of the category as it appears in the log.</summary>
    public static string GetDisplayString(ELogCategory category) => category == ELogCategory.kNone ? nameof(ELogCategory.kNone) : category.ToString()[1..];

    public static void SetLogLevel(ELogCategory category, ELogLevel level) => Levels[(int)category] = level;

    public static bool IsLogAllowed(ELogCategory category, ELogLevel level) =>
        level != ELogLevel.kNone && level <= Levels[(int)category];

    [Conditional("ENABLE_LOGGING")]
    public static void Log(ELogCategory category, string message) => Write(category, ELogLevel.kLog, message);

    [Conditional("ENABLE_LOGGING")]
    public static void LogWarning(ELogCategory category, string message) => Write(category, ELogLevel.kWarning, message);

    [Conditional("ENABLE_LOGGING")]
    public static void LogError(ELogCategory category, string message) => Write(category, ELogLevel.kError, message);

    [Conditional("ENABLE_LOGGING")]
    public static void LogAssert(ELogCategory category, string message) => Write(category, ELogLevel.kAssert, message);

    private static void Write(ELogCategory category, ELogLevel level, string message)
    {
        if (!IsLogAllowed(category, level))
            return;
        var entry = $"{GetDisplayString(category)}: {message}";
        if (level == ELogLevel.kLog)
            Debug.Log(entry);
        else if (level == ELogLevel.kWarning)
            Debug.LogWarning(entry);
        else
            Debug.LogError(entry);
    }
}
