namespace Kiv.Server;

/// <summary>Checks the pictures that players upload, without decoding them.</summary>
internal static class Jpeg
{
    private const byte Marker = 0xFF, Start = 0xD8, End = 0xD9, Scan = 0xDA, Baseline = 0xC0, Progressive = 0xC2, FirstNote = 0xE1;
    private const int LongestSide = 1024;

    /// <summary>
    /// Returns the picture without its comments, the camera's notes and anything after its end. Null
    /// if this is no JPEG or its size isn't allowed.
    /// </summary>
    public static byte[]? Clean(ReadOnlySpan<byte> file)
    {
        if (file is not [Marker, Start, .. var rest])
            return null;
        List<byte> clean = [Marker, Start];
        var hasFrame = false;
        while (rest is [Marker, var kind, var high, var low, ..] && (high << 8) + low + 2 is >= 4 and var length && length <= rest.Length)
        {
            if (kind == Scan)
                return hasFrame && rest.IndexOf([Marker, End]) is var end && end > length ? [.. clean, .. rest[..(end + 2)]] : null;
            if (kind is >= Baseline and <= Progressive)
            {
                if (length < 9 || !Fits(rest[5..]) || !Fits(rest[7..]))
                    return null;
                hasFrame = true;
            }
            if (kind < FirstNote)
                clean.AddRange(rest[..length]);
            rest = rest[length..];
        }
        return null;

        static bool Fits(ReadOnlySpan<byte> side) => (side[0] << 8) + side[1] is > 0 and <= LongestSide;
    }
}
