namespace Kiv.Server;

/// <summary>Requests for services that this server doesn't offer. Each is refused with an error code that the client can show.</summary>
internal static class AbsentServices
{
    /// <summary>
    /// Only the secret identifies an account, and no platform could confirm that a linked account belongs to the same player.
    /// </summary>
    [Handler]
    private static SCPlatformLink Link(Call call, CSPlatformLink request) => throw new Refusal(EC_USER_AUTH_INVALID_INFO);

    /// <summary>Promotions pay for watching advertisements, and this server has none.</summary>
    [Handler]
    private static SCPromotionReward ClaimPromotion(Call call, CSPromotionReward request) => throw new Refusal(EC_EVENT_NOT_ACTIVE);
}
