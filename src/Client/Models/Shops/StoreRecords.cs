using System.Text.Json;

namespace Kiv.Client.Models;

/// <summary>A product as the platform's store describes it.</summary>
public sealed record QDPGuxBillingProduct
{
    /// <summary>1 if the player can buy the product.</summary>
    public int valid { get; init; }
    public string type { get; init; } = "";
    public string productId { get; init; } = "";
    public string skuDetailJsonStr { get; init; } = "";
    public string localizedTitle { get; init; } = "";
    public string localizedDescription { get; init; } = "";
    public string localizedPrice { get; init; } = "";
    public long priceAmountMicros { get; init; }
    public string priceCurrencyCode { get; init; } = "";
}

/// <summary>A purchase as the platform's store describes it.</summary>
public sealed record QDPGuxBillingTransaction
{
    public enum State
    {
        Initialized = 0,
        PromotionInitialized = 2,
        RecoverInitialized = 3,
        VendorChecked = 5,
        Issued = 10,
        VendorPurchased = 15,
        Purchased = 20,
        Consumed = 30,
        PaymentCompleted = 35,
        Verified = 40,
        Finished = 50,
        Canceled = 93,
        Failed = 99,
    }

    public State state { get; init; }
    public string productId { get; init; } = "";
    public string stampId { get; init; } = "";

    /// <summary>The store's receipt.</summary>
    public string stampToken { get; init; } = "";
    public string servicePayload { get; init; } = "";
}

public sealed record ProductData(
    bool IsValid, string Type, string ProductId, string SkuDetailJsonString, string LocalizedTitle, string LocalizedDesc, string LocalizedPrice,
    long PriceAmountMicros, string PriceCurrencyCode);

/// <summary>The data of an order that the client sends to the store.</summary>
/// <param name="ZESN">The player's login id.</param>
public sealed record PaymentData(string ZESN, string NickName, int ContentsId, string ProductId)
{
    public string PayloadValue => JsonSerializer.Serialize(new PayloadData(ContentsId, ProductId));

    /// <summary>Returns null if one of the texts is empty.</summary>
    public static PaymentData? Create(string zesn, string nickName, int contentsId, string productId) =>
        new PaymentData(zesn, nickName, contentsId, productId) is var data && IsValid(data) ? data : null;

    public static bool IsValid(PaymentData? data) => data is { ZESN.Length: > 0, NickName.Length: > 0, ProductId.Length: > 0 };
}

/// <summary>
/// The client gives this to the store with each purchase and gets it back later. So it can tell what was bought even after a restart.
/// </summary>
public sealed record PayloadData(int ContentsId = 0, string ProdcutId = "")
{
    /// <summary>
    /// Reads the text of a <see cref="PayloadContainer"/>, which may follow other text from the store. Returns an empty object for any
    /// other text.
    /// </summary>
    public static PayloadData FromJson(string? text)
    {
        var start = text?.IndexOf('{') ?? -1;
        var container = start < 0 ? null : JsonHelper.ReadOrDefault<PayloadContainer>(text![start..]);
        return JsonHelper.ReadOrDefault<PayloadData>(container?.PayloadKey) ?? new PayloadData();
    }
}

/// <param name="PayloadKey">The JSON of a <see cref="PayloadData"/>.</param>
public sealed record PayloadContainer(string? PayloadKey);

public sealed record PaymentResult(string ProductId, string StampId, string StampToken, string PayloadString)
{
    public PayloadData Payload => PayloadData.FromJson(PayloadString);
}
