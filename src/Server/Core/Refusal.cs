using System.Diagnostics.CodeAnalysis;

namespace Kiv.Server;

/// <summary>
/// Ends a request with an error code and undoes its changes. To refuse a request but keep a change, return a reply with the code instead.
/// </summary>
public sealed class Refusal(ErrorCode code) : Exception(code.ToString())
{
    public ErrorCode Code => code;

    public static void Unless([DoesNotReturnIf(false)] bool condition, ErrorCode code) => If(!condition, code);

    public static void If([DoesNotReturnIf(true)] bool condition, ErrorCode code)
    {
        if (condition)
            throw new Refusal(code);
    }
}
