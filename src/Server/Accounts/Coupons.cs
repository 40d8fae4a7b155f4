namespace Kiv.Server;

/// <summary>A code that the operator has given out, and what it is good for. Every account may use it once.</summary>
[Stored("coupon")]
public sealed class Coupon
{
    private const int Unknown = 1115, Used = 1116, TooManyTries = 1117, DailyTries = 20;

    public List<ItemCount> Items { get; set; } = [];

    /// <summary>Case doesn't matter. Refuses a code that has been given out: players know what it is good for.</summary>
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

    // Refuses by its reply and not by throwing, since a failed try must still count.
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
