namespace Kiv.Protocol;

/// <summary>
/// Recognises accounts that a computer plays. Nothing but their open id shows this. Every screen with such an account marks it.
/// </summary>
public static class ComputerAccount
{
    public const string Prefix = "computer-";

    public static bool Is(string? openId) => openId?.StartsWith(Prefix, StringComparison.OrdinalIgnoreCase) == true;
}
