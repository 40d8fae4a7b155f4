namespace Kiv.Protocol;

/// <summary>No record says that the computer plays an account: its open id does. Every screen that shows such an account marks it.</summary>
public static class ComputerAccount
{
    public const string Prefix = "computer-";

    public static bool Is(string? openId) => openId?.StartsWith(Prefix, StringComparison.OrdinalIgnoreCase) == true;
}
