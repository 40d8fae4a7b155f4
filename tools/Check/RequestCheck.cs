using System.Text.RegularExpressions;
using Kiv.Protocol;
using Kiv.Server;
using Kiv.Tables.Texts;
using static Kiv.Protocol.ErrorCode;

namespace Kiv.Check;

/// <summary>Checks that every request of the client has a handler, and that every error code of the server has a text.</summary>
internal static partial class RequestCheck
{
    /// <summary>These codes report a state, which the client handles without showing a message.</summary>
    private static readonly ErrorCode[] States = [EC_OK, EC_FILE_UPDATED, EC_LOGIN_TICKET_NEW, EC_LOGIN_TICKET_PENDING, EC_LOGIN_TICKET_EXPIRE];

    [Check("requests")]
    public static void Run(Findings findings)
    {
        var unhandled = new Handlers([]).Unhandled.Select(request => request.Name).ToHashSet();
        foreach (var (file, line, request) in Find(findings, "src/Client", Request()).Where(use => unhandled.Contains(use.Name)))
            findings.Add(file, line, $"the server has no handler for {request}");
        foreach (var (file, line, code) in Find(findings, "src/Server", Code()))
            if (Enum.TryParse<ErrorCode>(code, out var error) && !States.Contains(error) && !I18N.Contains(code))
                findings.Add(file, line, $"no text has the key {code}");
    }

    private static IEnumerable<(string File, int Line, string Name)> Find(Findings findings, string folder, Regex name) =>
        from file in findings.SourceFiles(folder)
        from line in File.ReadLines(file).Index()
        from match in name.Matches(line.Item)
        select (Path.GetRelativePath(findings.Root, file), line.Index + 1, match.Value);

    [GeneratedRegex(@"\bCS[A-Z]\w+")]
    private static partial Regex Request();

    [GeneratedRegex(@"\bEC_\w+")]
    private static partial Regex Code();
}
