using System.Runtime.InteropServices;
using Icu.Collation;

namespace Kiv.Engine.Text;

/// <summary>
/// Sorts names in the order of a language, with the system's ICU library. Where the library is missing, capital letters and accents keep
/// the order of their codes.
/// </summary>
public static partial class NameOrder
{
    private const string Library = "icu";

    private static (string Language, IComparer<string> Comparer) _last = ("", StringComparer.OrdinalIgnoreCase);

    /// <param name="language">Such as "ko" or "zh-Hans".</param>
    public static IComparer<string> Of(string language)
    {
        if (language != _last.Language)
            _last = (language, Open(language));
        return _last.Comparer;
    }

    private static IComparer<string> Open(string language)
    {
        try
        {
            return OperatingSystem.IsWindows() ? OpenOnWindows(language) : Collator.Create(language, Collator.Fallback.FallbackAllowed);
        }
        catch (Exception error) when (error is FileLoadException or DllNotFoundException or TypeInitializationException or EntryPointNotFoundException
            or ArgumentException)
        {
            return StringComparer.OrdinalIgnoreCase;
        }
    }

    private static IComparer<string> OpenOnWindows(string language)
    {
        var status = 0;
        var collator = ucol_open(language, ref status);
        return status > 0 ? StringComparer.OrdinalIgnoreCase
            : Comparer<string>.Create((one, other) => ucol_strcoll(collator, one, one.Length, other, other.Length));
    }

    [LibraryImport(Library, StringMarshalling = StringMarshalling.Utf8)]
    private static partial nint ucol_open(string locale, ref int status);

    [LibraryImport(Library, StringMarshalling = StringMarshalling.Utf16)]
    private static partial int ucol_strcoll(nint collator, string source, int sourceLength, string target, int targetLength);
}
