/*
 * Pairs up partners among the people who played a match that isn't custom, and marks both of their
 * entries in one step. MatchPay later reads has_partner_bonus for the coins.
 */
using Kiv.Tables.Match;

namespace Kiv.Server;

/// <summary>Partners who finish a match in the same team earn more coins, and their partnership gains experience.</summary>
internal static class PartnerPay
{
    private static int PointsAMatch => ConfigGlobalTable.GetInt("MatchReward:PartnerExp");

    private static bool TryCount(Account account) =>
        account.TryClaim("partner-exp", account.Call.Calendar.Day, ConfigGlobalTable.GetInt("MatchReward:DailyPartnerExp"), PointsAMatch);

    // Runs before the coins are counted.
    [Listener(Order = -10)]
    private static void OnEnded(Call call, MatchEnded end)
    {
        var people = end.Order.Mode.IsCustomType() ? [] : end.PeopleWhoPlayed(call).ToList();
        foreach (var (account, seat, entry) in people)
        {
            var partner = people.Find(other => other.Account.OpenId == account.Get<Circle>().PartnerId && other.Seat.Player.Team == seat.Player.Team);
            // Without a match, Find returns a default tuple whose Account is null. The flag skips
            // the second partner, whose pair was handled already.
            if (partner.Account == null || entry.has_partner_bonus)
                continue;
            // The single & makes both claims run even if the first fails. Points are paid only if
            // both succeed, but the coin bonus applies either way.
            var points = TryCount(account) & TryCount(partner.Account) ? PointsAMatch : 0;
            Partners.Grow(account, points);
            entry.has_partner_bonus = true;
            entry.partner_exp_delta = points;
            partner.Entry.has_partner_bonus = true;
            partner.Entry.partner_exp_delta = points;
        }
    }
}
