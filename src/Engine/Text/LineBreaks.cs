using Icu;

namespace Kiv.Engine.Text;

/// <summary>Finds the places at which a line can end.</summary>
public static class LineBreaks
{
    // Thread-safe, because a text may need the dictionary while another thread is still opening it.
    private static readonly Lazy<Func<string, IEnumerable<int>>?> Dictionary = new(Open);

    /// <summary>Opens the dictionary before its first use. Can be called on any thread.</summary>
    public static void Prepare() => _ = Dictionary.Value;

    /// <summary>Sets <paramref name="allowed"/>[i] to true if a new line can begin with character i.</summary>
    internal static void Find(string text, Span<bool> allowed)
    {
        allowed.Clear();
        if (!HasOnlySimpleLetters(text) && FindWithDictionary(text, allowed))
            return;
        for (var i = 1; i < text.Length; i++)
            allowed[i] = MayBreak(text[i - 1], text[i]);
    }

    /// <summary>Punctuation and symbols, such as … and ★, don't need the dictionary either. Opening it takes as long as three frames.</summary>
    private static bool HasOnlySimpleLetters(string text)
    {
        foreach (var character in text)
            if (character is >= '\u0E00' and not (>= '\u2000' and < '\u2E80'))
                return false;
        return true;
    }

    /// <summary>Thai has no spaces between words. The words are found with a dictionary of the system's ICU library.</summary>
    private static bool FindWithDictionary(string text, Span<bool> allowed)
    {
        if (Dictionary.Value is not { } find)
            return false;
        foreach (var boundary in find(text))
            if (boundary > 0 && boundary < text.Length && !BelongTogether(text[boundary - 1], text[boundary]))
                allowed[boundary] = true;
        return true;
    }

    /// <summary>Returns null if the system has no such library.</summary>
    private static Func<string, IEnumerable<int>>? Open()
    {
        try
        {
            Func<string, IEnumerable<int>> find = OperatingSystem.IsWindows() ? new WindowsWords("th").Find : OpenDictionary();
            // The library reads the dictionary only when it finds the first Thai letters.
            _ = find("กก").Count();
            return find;
        }
        catch (Exception error) when (error is FileLoadException or DllNotFoundException or TypeInitializationException or EntryPointNotFoundException
            or InvalidOperationException)
        {
            return null;
        }
    }

    private static Func<string, IEnumerable<int>> OpenDictionary()
    {
        var iterator = BreakIterator.CreateLineInstance(new Locale("th"));
        return text =>
        {
            iterator.SetText(text);
            return iterator.Boundaries;
        };
    }

    /// <summary>
    /// Korean words aren't divided, even if they begin with a number, a name or a quotation. The Thai sign for a repeated word stays with
    /// its word.
    /// </summary>
    private static bool BelongTogether(char before, char after) =>
        IsHangul(after) && !(char.IsWhiteSpace(before) || before is '\u200B' or '-' or '/' or '·')
        || IsHangul(before) && char.IsLetterOrDigit(after) || after == 'ๆ';

    private static bool IsHangul(char character) => character is >= '\uAC00' and < '\uD7B0';

    private static bool MayBreak(char before, char after)
    {
        // A gain such as "+1" stays with its word, and a dot between two entries with the first.
        if (before is ' ' or '\u200B')
            return after is not (' ' or '+' or '·');
        if (before == '-')
            return char.IsLetter(after);

        // Between Chinese characters a line can end anywhere, except before closing and after opening punctuation.
        return (IsIdeograph(before) || IsIdeograph(after)) && !"、。，．！？）」』】》：；ー・%,.!?)".Contains(after) && !"（「『【《(".Contains(before);
    }

    private static bool IsIdeograph(char character) => character is >= '\u2E80' and < '\uA000' or >= '\uF900' and < '\uFB00' or >= '\uFF00' and < '\uFFEF';
}
