using System.Runtime.InteropServices;
using System.Runtime.Versioning;

namespace Kiv.Engine.Text;

/// <summary>
/// Finds the places at which a line can end, with the ICU library of Windows. Its functions have no version number in their names.
/// </summary>
[SupportedOSPlatform("windows")]
internal sealed unsafe partial class WindowsWords
{
    private const string Library = "icu";
    private const int Lines = 2;
    private const int Done = -1;

    private readonly nint _iterator;

    public WindowsWords(string language)
    {
        var status = 0;
        _iterator = ubrk_open(Lines, language, null, 0, ref status);
        if (status > 0)
            throw new InvalidOperationException($"ICU has no line breaks: error {status}.");
    }

    public IEnumerable<int> Find(string text)
    {
        var places = new List<int>();
        // ICU doesn't copy the text, so the text must stay in its place until the search has finished.
        fixed (char* characters = text)
        {
            var status = 0;
            ubrk_setText(_iterator, characters, text.Length, ref status);
            for (var place = status > 0 ? Done : ubrk_next(_iterator); place != Done; place = ubrk_next(_iterator))
                places.Add(place);
        }
        return places;
    }

    // ICU does nothing if the status already contains an error.
    [LibraryImport(Library, StringMarshalling = StringMarshalling.Utf8)]
    private static partial nint ubrk_open(int type, string locale, char* text, int length, ref int status);

    [LibraryImport(Library)]
    private static partial void ubrk_setText(nint iterator, char* text, int length, ref int status);

    [LibraryImport(Library)]
    private static partial int ubrk_next(nint iterator);
}
