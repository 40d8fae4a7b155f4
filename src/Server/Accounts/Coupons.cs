namespace Kiv.Server;

/// <summary>A code from the operator and the items that it gives. Every account may use the code once.</summary>
[Stored("coupon")]
public sealed class Coupon
{
    private const int Unknown = 1115, Used = 1116, TooManyTries = 1117, DailyTries = 20;

    public List<ItemCount> Items { get; set; } = [];

    /// <summary>
    /// Creates a coupon. Refuses a code that exists already, since players know what it gives. Upper and lower case are the same.
    /// </summary>
    public static bool TryIssue(Call call, string code, params IEnumerable<ItemCount> items)
    {
        var key = code.ToUpperInvariant();
        if (call.Data.Find<Coupon>(key) != null)
            return false;
        call.Data.Put(key, new Coupon { Items = [.. items] });
        return true;
    }

    [Listener]
    private static void Welcome(Call call, WorldCreated created) => TryIssue(call, "WELCOME", new ItemCount(EMoneyType.kVirir.ToItemID(), 300));

    // Returns a refusal in the reply instead of throwing it, so that a failed try still counts.
    [Handler]
    private static SCRedeemCoupon Redeem(Call call, CSRedeemCoupon request)
    {
        var code = (request.coupon ?? "").Trim().ToUpperInvariant();
        if (!call.Me.TryClaim("coupon", call.Calendar.Day, DailyTries))
            return No(TooManyTries);
        if (call.Data.Find<Coupon>(code) is not { } coupon)
            return No(Unknown);
        if (!call.Me.Get<Redeemed>().Codes.Add(code))
            return No(Used);
        call.Me.PostMail(RegularMailing.REDEEM_COUPON_REWARD, MailContentType.MCT_COUPON, coupon.Items);
        return new();

        static SCRedeemCoupon No(int reason) => new() { result = EC_COUPON_VERIFICATION_FAIL, result_code = reason };
    }

    [Stored("coupons-used")]
    private sealed class Redeemed
    {
        public HashSet<string> Codes { get; set; } = [];
    }
}
