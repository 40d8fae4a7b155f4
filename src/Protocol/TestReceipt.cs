namespace Kiv.Protocol;

/// <summary>
/// The receipt that the test store gives for a purchase. Nobody has paid anything. The server accepts each receipt only once.
/// </summary>
public static class TestReceipt
{
    private const string Mark = "kiv-test";

    public static string Create(string productId) => $"{Mark}:{Guid.NewGuid():N}:{productId}";

    /// <summary>Returns null if the text isn't a receipt of the test store.</summary>
    public static string? ProductOf(string? receipt) => receipt?.Split(':', 3) is [Mark, { Length: 32 }, var productId] ? productId : null;
}
