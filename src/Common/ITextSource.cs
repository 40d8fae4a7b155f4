using System.Text;

namespace Kiv.Common;

/// <summary>Reads content files. Their paths have no extension, and upper and lower case don't matter.</summary>
public interface ITextSource
{
    /// <summary>Returns the content as bytes, or null if there is no such text.</summary>
    byte[]? Read(string path);

    /// <summary>Returns the paths of all texts in a folder such as "Tables/Json/I18N_All/", in alphabetical order.</summary>
    IEnumerable<string> PathsBelow(string folder);

    /// <summary>Some editors put a mark before the text, which JSON doesn't allow.</summary>
    public static byte[] WithoutMark(byte[] utf8) => utf8.AsSpan().StartsWith(Encoding.UTF8.Preamble) ? utf8[Encoding.UTF8.Preamble.Length..] : utf8;
}
