using Kiv.Server.Rooms;
using Kiv.Tables.Match;
using static Kiv.Protocol.MatchConfirmType;

namespace Kiv.Server.Matchmaking;

/// <summary>Asks the members of a found match whether they are there. If one isn't, the others are told to search again.</summary>
internal static class Confirmation
{
    private const int QuickestBotMs = 200, SlowestBotMs = 800;

    public static void Propose(Call call, GameMode mode, List<Ticket> tickets)
    {
        var searches = call.Data.Get<Searches>();
        var id = ++searches.LastId;
        var window = ConfigGlobalTable.GetInt("Lobby:MatchingConfirmTimeoutTime");
        var seats = tickets.SelectMany(ticket => ticket.Members).Select(call.Find).OfType<Account>()
            .Select(account => new Seat(account.OpenId, account.Profile.Image, account.Profile.Border)).ToList();
        foreach (var neighbour in seats.Where(seat => ComputerAccount.Is(seat.OpenId)))
            ConfirmLater(call, id, neighbour.OpenId, QuickestBotMs);
        // A computer player's picture has the number of its character.
        var faces = AIFakeUserAsiaTable.Get()!.Rows.Select(row => row.CharacterId).Distinct().OrderBy(_ => call.Random.Next()).ToList();
        var mapId = RoomLife.DrawMap(call, mode, seats.Count);
        var size = RoomLife.SizeOf(mode, mapId);
        while (seats.Count < size)
        {
            var bot = new Seat($"match-{id}-{seats.Count}", faces[seats.Count % faces.Count], Profile.DefaultBorder);
            seats.Add(bot);
            ConfirmLater(call, id, bot.OpenId, call.Random.Next(QuickestBotMs, SlowestBotMs));
        }

        var proposal = new Proposal(id, mode, mapId, tickets, seats, NowMs(call) + window);
        searches.Proposals.Add(proposal);
        Tell(call, proposal, _ => MCT_INITIAL);
        call.Later(TimeSpan.FromMilliseconds(window), later => RunOut(later, id));
    }

    /// <summary>Those who declined get no further messages about it.</summary>
    public static void Decline(Call call, Proposal proposal, Ticket declining)
    {
        call.Data.Get<Searches>().Proposals.Remove(proposal);
        Tell(call, proposal, ticket => ticket == declining ? null : MCT_RETRY);
    }

    [Handler]
    private static void Answer(Call call, CSMatchConfirm request)
    {
        var me = call.Me.OpenId;
        if (call.Data.Get<Searches>().ProposalOf(me) is not { } proposal || proposal.Seats.Find(seat => seat.OpenId == me) is not { HasConfirmed: false } mine)
            return;
        var delay = ConfigGlobalTable.GetInt("Lobby:MatchingConfirmPostponeTime");
        if (!request.deferred || NowMs(call) + delay >= proposal.EndsAt)
        {
            Confirm(call, proposal.Id, me);
        }
        else if (mine.DeferredUntil == null)
        {
            mine.DeferredUntil = NowMs(call) + delay;
            ConfirmLater(call, proposal.Id, me, delay);
            Tell(call, proposal, _ => MCT_UPDATE);
        }
    }

    private static void ConfirmLater(Call call, int proposalId, string openId, int delayMs) =>
        call.Later(TimeSpan.FromMilliseconds(delayMs), later => Confirm(later, proposalId, openId));

    private static void Confirm(Call call, int proposalId, string openId)
    {
        if (Find(call, proposalId) is not { } proposal)
            return;
        var confirming = proposal.Seats.First(seat => seat.OpenId == openId);
        (confirming.HasConfirmed, confirming.DeferredUntil) = (true, null);
        Tell(call, proposal, _ => MCT_UPDATE);
        if (!proposal.Seats.TrueForAll(seat => seat.HasConfirmed))
            return;
        call.Data.Get<Searches>().Proposals.Remove(proposal);
        Tell(call, proposal, _ => MCT_DONE);
        var players = proposal.Tickets.SelectMany((ticket, party) => ticket.Members.Select(member => new FoundPlayer(member, party)));
        call.Raise(new MatchFound((int)proposal.Mode, [.. players], BotLevel: 0)
        {
            MapId = proposal.MapId,
            BotCharacters = [.. proposal.Seats.Where(seat => !players.Any(player => player.OpenId == seat.OpenId)).Select(seat => seat.Image)],
        });
    }

    private static void RunOut(Call call, int proposalId)
    {
        if (Find(call, proposalId) is not { } proposal)
            return;
        call.Data.Get<Searches>().Proposals.Remove(proposal);
        Tell(call, proposal, ticket => proposal.Seats.Exists(seat => !seat.HasConfirmed && ticket.Members.Contains(seat.OpenId)) ? MCT_FAILED : MCT_RETRY);
    }

    private static void Tell(Call call, Proposal proposal, Func<Ticket, MatchConfirmType?> typeFor)
    {
        foreach (var ticket in proposal.Tickets)
        {
            if (typeFor(ticket) is not { } type)
                continue;
            var message = new SCMatchConfirm
            {
                match_id = proposal.Id.ToString(),
                type = type,
                time_left = (int)Math.Max(0, proposal.EndsAt - NowMs(call)),
                // The mode of a random match is hidden until all have confirmed.
                game_mode = type == MCT_DONE ? proposal.Mode : ticket.Mode,
            };
            message.info.AddRange(proposal.Seats.Select(seat => Describe(call, seat)));
            call.PushTo(ticket, message);
        }
    }

    private static SCMatchConfirm.MatchConfirmInfo Describe(Call call, Seat seat)
    {
        var info = new SCMatchConfirm.MatchConfirmInfo
        {
            open_id = seat.OpenId, confirmed = seat.HasConfirmed, profile_image_index = seat.Image, profile_border = seat.Border,
            uploaded_picture_url = Album.AddressOf(call, call.Find(seat.OpenId)?.Profile.PhotoId),
        };
        if (seat.DeferredUntil is { } due)
            info.deferred_left = (int)Math.Max(0, due - NowMs(call));
        return info;
    }

    private static Proposal? Find(Call call, int id) => call.Data.Get<Searches>().Proposals.Find(proposal => proposal.Id == id);

    private static long NowMs(Call call) => (long)call.Server.Uptime.TotalMilliseconds;
}
