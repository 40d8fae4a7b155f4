namespace Kiv.Server;

/// <summary>Requests for services that this server doesn't offer. Each gets the refusal that its client understands.</summary>
internal static class AbsentServices
{
    /// <summary>An account is known by its secret alone: no platform could vouch for a link.</summary>
    [Handler]
    private static SCPlatformLink Link(Call call, CSPlatformLink request) => throw new Refusal(EC_USER_AUTH_INVALID_INFO);

    /// <summary>Promotions pay for watching advertisements, and none runs.</summary>
    [Handler]
    private static SCPromotionReward ClaimPromotion(Call call, CSPromotionReward request) => throw new Refusal(EC_EVENT_NOT_ACTIVE);
}
