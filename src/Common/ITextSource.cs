namespace Kiv.Common;

/// <summary>Supplies content by path without extension; letter case is ignored.</summary>
public interface ITextSource
{
    /// <summary>The bytes of the text, or null when there is none.</summary>
    byte[]? Read(string path);
}
