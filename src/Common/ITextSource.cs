namespace Kiv.Common;

/// <summary>Supplies content by path without extension; letter case is ignored.</summary>
public interface ITextSource
{
    /// <summary>The bytes of the text, or null when there is none.</summary>
    byte[]? Read(string path);

    /// <summary>The paths of all texts in a folder such as "Tables/Json/I18N_All/", in alphabetical order.</summary>
    IEnumerable<string> PathsBelow(string folder);
}
