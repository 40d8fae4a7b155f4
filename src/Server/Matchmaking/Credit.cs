using Kiv.Tables.Match;

namespace Kiv.Server;

/// <summary>
/// A player who leaves a match with other people early loses credit, and too little credit locks the ranked modes. Finished matches earn it
/// back. Unranked modes and matches against the computer stay open for this.
/// </summary>
internal static class Credit
{
    [Listener]
    private static void OnQuit(Call call, MatchQuit quit)
    {
        var order = quit.Order;
        if (!quit.IsExcused && !order.Mode.IsCustomType() && !order.Mode.IsAgainstComputer() && !order.IsForOne)
            Change(call, quit.Seat, -ConfigGlobalTable.GetInt("CreditPoint:LostByLeaving"));
    }

    [Listener]
    private static void OnEnded(Call call, MatchEnded ended)
    {
        // Custom matches don't count, since their owner could make them last only seconds.
        if (ended.Order.Mode.IsCustomType())
            return;
        foreach (var (_, seat, _) in ended.PeopleWhoPlayed(call))
            Change(call, seat, ConfigGlobalTable.GetInt("CreditPoint:EarnedByFinishing"));
    }

    [Listener]
    private static void Describe(Call call, ResultSending sending) => sending.Result.credit_point = sending.Account.Profile.CreditPoint;

    [Handler]
    private static SCGetCreditPoint Show(Call call, CSGetCreditPoint request) => new() { credit_point = call.Me.Profile.CreditPoint };

    private static void Change(Call call, MatchSeat seat, int points)
    {
        if (!seat.IsBot && call.Find(seat.OpenId)?.Profile is { } profile)
            profile.CreditPoint = Math.Clamp(profile.CreditPoint + points, 0, ConfigGlobalTable.GetInt("CreditPoint:MaxCreditPoint"));
    }
}
