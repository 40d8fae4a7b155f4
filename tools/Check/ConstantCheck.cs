using System.Text.Json;
using Kiv.Client.Util;
using Kiv.Engine.Content;

namespace Kiv.Check;

/// <summary>Checks that the game knows every name in the file of the shared colours and sizes. A misspelled one would have no effect.</summary>
internal static class ConstantCheck
{
    private const string Path = "Configs/GraphicConstant";

    [Check("constants")]
    public static void Run(Findings findings)
    {
        try
        {
            GraphicConstant.Read(new TextResource(findings.Texts.Read(Path) ?? []).Text, refusesUnknownNames: true);
        }
        catch (JsonException error)
        {
            var (name, isUnknown) = (error.Path?.TrimStart('$', '.'), error.Message.Contains("could not be mapped"));
            findings.Add(Path, (int)(error.LineNumber ?? 0) + 1, isUnknown ? $"nothing reads {name}" : $"{name}: {error.Message.Split(" Path: ")[0]}");
        }
    }
}
