namespace Kiv.Protocol;

/// <summary>What the test store gives for a purchase. It proves no payment, as there is none; a server takes each one once.</summary>
public static class TestReceipt
{
    private const string Mark = "kiv-test";

    public static string Create(string productId) => $"{Mark}:{Guid.NewGuid():N}:{productId}";

    /// <summary>Null when it is no receipt of that store.</summary>
    public static string? ProductOf(string? receipt) => receipt?.Split(':', 3) is [Mark, { Length: 32 }, var productId] ? productId : null;
}
