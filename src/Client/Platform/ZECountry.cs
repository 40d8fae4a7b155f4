namespace Kiv.Client.Platform;

/// <summary>Countries by their ISO 3166 number. The names are those in the table of hosts.</summary>
public enum ZECountry
{
    Unknown = 0,
    Argentina = 32, Australia = 36, Brazil = 76, Canada = 124, Chile = 152, Taiwan = 158, Colombia = 170, Ecuador = 218,
    France = 250, Germany = 276, HongKong = 344, India = 356, Indonesia = 360, Italy = 380, Japan = 392, Korea = 410,
    Malaysia = 458, Mexico = 484, Netherlands = 528, NewZealand = 554, Peru = 604, Philippines = 608, Poland = 616, Portugal = 620,
    Singapore = 702, VietNam = 704, Spain = 724, Thailand = 764, Turkey = 792, UnitedKingdom = 826, UnitedStates = 840, Uruguay = 858,
}

public readonly record struct LocatedCountry(ZECountry Country, string LetterCode)
{
    // The two-letter codes, in the order of the enumeration.
    private static readonly string[] LetterCodes =
        " AR AU BR CA CL TW CO EC FR DE HK IN ID IT JP KR MY MX NL NZ PE PH PL PT SG VN ES TH TR GB US UY".Split(' ');

    /// <summary>The country in the first of these languages that contains one, such as "ko-KR".</summary>
    public static LocatedCountry Of(IEnumerable<string> languages)
    {
        var code = languages.Select(static name => name.Split('-', '_')).FirstOrDefault(static parts => parts is [_, .., { Length: 2 }])?[^1] ?? "";
        code = code.ToUpperInvariant();
        return new LocatedCountry(Enum.GetValues<ZECountry>()[Math.Max(0, Array.IndexOf(LetterCodes, code))], code);
    }
}
