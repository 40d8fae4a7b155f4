/*
 * Turns a group of searches into a match offer, collects the answers and starts the match once
 * every seat is confirmed. Propose stores the offer in Searches and sets a timer for its end;
 * Answer and the timers of computer players lead to Confirm. RunOut and withdrawals go through
 * GoOnWithout, which gives the seats of a leaving ticket to computer players. Each of these paths
 * ends in BeginWhenAllHaveConfirmed, which drops the offer and raises MatchFound. Timers carry the
 * offer's id instead of the offer, so one that fires after the offer has gone does nothing.
 */
using Kiv.Tables.Characters;
using Kiv.Tables.Match;
using static Kiv.Protocol.MatchConfirmType;

namespace Kiv.Server;

/// <summary>
/// Asks the players of a found match whether they are there. Computer players take the places of those who don't answer.
/// </summary>
internal static class Confirmation
{
    /// <summary>
    /// Random.Next excludes its upper bound, so a bot that fills a place confirms after 200 to 499
    /// ms.
    /// </summary>
    private const int QuickestBotMs = 200, SlowestBotMs = 500;

    public static void Propose(Call call, GameMode mode, List<Ticket> tickets)
    {
        var searches = call.Data.Get<Searches>();
        // Offers and tickets draw their ids from the same counter.
        var id = ++searches.LastId;
        var window = ConfigGlobalTable.GetInt("Lobby:MatchingConfirmTimeoutTime");
        var seats = tickets.SelectMany(ticket => ticket.Members).Select(call.Find).OfType<Account>()
            .Select(account => new OfferedSeat(account.OpenId, account.Profile.Image, account.Profile.Border)).ToList();
        // Computer accounts can be members of a ticket too. They send no answer, so a timer
        // confirms for them.
        foreach (var neighbour in seats.Where(static seat => ComputerAccount.Is(seat.OpenId)))
            ConfirmLater(call, id, neighbour.OpenId, QuickestBotMs);
        var faces = Faces(call, seats.Select(static seat => seat.OpenId));
        // The map is drawn for the people alone, since its size decides how many bots are added
        // below.
        var mapId = RoomLife.DrawMap(call, mode, seats.Count, seats.Select(seat => seat.OpenId));
        var size = RoomLife.SizeOf(mode, mapId);
        while (seats.Count < size)
        {
            // The id ends in the seat's index, which GoOnWithout relies on for its own ids. In
            // offer 7 with 3 people and 12 places, the bots are match-7-3 to match-7-11. The
            // remainder reuses characters if there are fewer than seats.
            var bot = new OfferedSeat($"match-{id}-{seats.Count}", faces[seats.Count % faces.Count], Profile.DefaultBorder);
            seats.Add(bot);
            ConfirmLater(call, id, bot.OpenId, call.Random.Next(QuickestBotMs, SlowestBotMs));
        }

        var offer = new MatchOffer(id, mode, mapId, tickets, seats, NowMs(call) + window)
        {
            IsForOne = tickets.SelectMany(static ticket => ticket.Members).Count(static member => !ComputerAccount.Is(member)) == 1,
        };
        searches.Offers.Add(offer);
        Tell(call, offer, _ => MCT_INITIAL);
        call.Later(TimeSpan.FromMilliseconds(window), later => RunOut(later, id));
    }

    /// <summary>Computer players take the places of players who left. These players are sent no further messages about the match.</summary>
    public static void GoOnWithout(Call call, MatchOffer offer, Ticket left)
    {
        // The ticket goes first, so that Tell skips it, its players no longer count as searching,
        // and their characters are free for bots.
        offer.Tickets.Remove(left);
        var faces = Faces(call, offer.Tickets.SelectMany(static ticket => ticket.Members));
        foreach (var index in left.Members.Select(member => offer.Seats.FindIndex(seat => seat.OpenId == member)))
        {
            // A player whose connection is lost can't answer.
            if (!offer.IsForOne && !offer.Seats[index].HasConfirmed && call.Find(offer.Seats[index].OpenId) is { Client: { IsLost: false } } absent)
                Absences.Note(absent);
            // The new seat counts as confirmed at once and needs no timer. A timer still running
            // for the old player finds no seat with that id.
            offer.Seats[index] = new($"match-{offer.Id}-{index}", faces[index % faces.Count], Profile.DefaultBorder) { HasConfirmed = true };
        }
        BeginWhenAllHaveConfirmed(call, offer);
    }

    /// <summary>
    /// Ignores players without an offer and those who have confirmed already. A player can postpone
    /// once; a further request to postpone changes nothing, but a plain answer still confirms
    /// immediately.
    /// </summary>
    [Handler]
    private static void Answer(Call call, CSMatchConfirm request)
    {
        var me = call.Me.OpenId;
        if (call.Data.Get<Searches>().OfferOf(me) is not { } offer || offer.Seats.Find(seat => seat.OpenId == me) is not { HasConfirmed: false } mine)
            return;
        var delay = ConfigGlobalTable.GetInt("Lobby:MatchingConfirmPostponeTime");
        // A delay that would reach the end of the offer counts as a confirmation now. With an end
        // at 10000 and a delay of 3000, a request at 6999 is postponed, and one at 7000 confirms.
        if (!request.deferred || NowMs(call) + delay >= offer.EndsAt)
        {
            Confirm(call, offer.Id, me);
        }
        else if (mine.DeferredUntil == null)
        {
            mine.DeferredUntil = NowMs(call) + delay;
            ConfirmLater(call, offer.Id, me, delay);
            Tell(call, offer, _ => MCT_UPDATE);
        }
    }

    private static void ConfirmLater(Call call, int offerId, string openId, int delayMs) =>
        call.Later(TimeSpan.FromMilliseconds(delayMs), later => Confirm(later, offerId, openId));

    private static void Confirm(Call call, int offerId, string openId)
    {
        // A player who has put off the answer may have left since then.
        if (Find(call, offerId) is not { } offer || offer.Seats.Find(seat => seat.OpenId == openId) is not { } confirming)
            return;
        (confirming.HasConfirmed, confirming.DeferredUntil) = (true, null);
        Tell(call, offer, _ => MCT_UPDATE);
        BeginWhenAllHaveConfirmed(call, offer);
    }

    /// <summary>
    /// Does nothing while a seat is open. If the last ticket has left, the offer is dropped without
    /// a match, even though its bots have all confirmed.
    /// </summary>
    private static void BeginWhenAllHaveConfirmed(Call call, MatchOffer offer)
    {
        if (offer.Tickets.Count > 0 && !offer.Seats.TrueForAll(seat => seat.HasConfirmed))
            return;
        // The offer is removed before the event is raised, so listeners no longer find these
        // players in a search, and RunOut finds nothing to end.
        call.Data.Get<Searches>().Offers.Remove(offer);
        if (offer.Tickets.Count == 0)
            return;
        Tell(call, offer, _ => MCT_DONE);
        // The ticket's position becomes the party number, which keeps friends in one team: tickets
        // with 2 and 1 members give 0, 0, 1.
        var players = offer.Tickets.SelectMany((ticket, party) => ticket.Members.Select(member => new FoundPlayer(member, party)));
        call.Raise(new MatchFound((int)offer.Mode, [.. players], BotLevel: 0)
        {
            MapId = offer.MapId,
            BotCharacters = [.. offer.Seats.Where(seat => !players.Any(player => player.OpenId == seat.OpenId)).Select(seat => seat.Image)],
        });
    }

    private static void RunOut(Call call, int offerId)
    {
        if (Find(call, offerId) is not { } offer)
            return;
        // One silent member makes the whole ticket fail. FindAll makes a new list, which is needed
        // because GoOnWithout removes tickets from the offer.
        var silent = offer.Tickets.FindAll(ticket => offer.Seats.Exists(seat => !seat.HasConfirmed && ticket.Members.Contains(seat.OpenId)));
        // The failure must be sent before the tickets are removed, since Tell only reaches tickets
        // in the offer. The match can't begin until the last silent ticket is replaced, because
        // the others still have unconfirmed seats.
        Tell(call, offer, ticket => silent.Contains(ticket) ? MCT_FAILED : null);
        silent.ForEach(ticket => GoOnWithout(call, offer, ticket));
    }

    /// <summary>The characters for the computer players of a match. Those that its people play come last.</summary>
    private static List<int> Faces(Call call, IEnumerable<string> people)
    {
        var taken = Bots.CharactersOf(people.Select(openId => new Account(call, openId)));
        // False sorts before true, so characters that nobody plays come first, and the random
        // number shuffles within both groups.
        return [.. AIFakeUserAsiaTable.Get()!.Rows.Select(row => row.CharacterId).Distinct().Where(face => CharacterTable.GetTableRow(face) != null)
            .OrderBy(face => (taken.Contains(face), call.Random.Next()))];
    }

    /// <summary>
    /// Sends each ticket the state of all seats. A ticket for which typeFor returns null gets no
    /// message.
    /// </summary>
    private static void Tell(Call call, MatchOffer offer, Func<Ticket, MatchConfirmType?> typeFor)
    {
        foreach (var ticket in offer.Tickets)
        {
            if (typeFor(ticket) is not { } type)
                continue;
            var message = new SCMatchConfirm
            {
                match_id = offer.Id.ToString(),
                type = type,
                time_left = (int)Math.Max(0, offer.EndsAt - NowMs(call)),
                // For a random match, the client is sent the mode only after all players have confirmed.
                game_mode = type == MCT_DONE ? offer.Mode : ticket.Mode,
            };
            message.info.AddRange(offer.Seats.Select(seat => Describe(call, seat)));
            call.PushTo(ticket, message);
        }
    }

    private static SCMatchConfirm.MatchConfirmInfo Describe(Call call, OfferedSeat seat)
    {
        var info = new SCMatchConfirm.MatchConfirmInfo
        {
            open_id = seat.OpenId, confirmed = seat.HasConfirmed, profile_image_index = seat.Image, profile_border = seat.Border,
            uploaded_picture_url = Album.AddressOf(call, call.Find(seat.OpenId)?.Profile.PhotoId),
        };
        // Clients get the time that remains, not the time on the server's clock. Confirm clears
        // the value, so a confirmed seat sends none.
        if (seat.DeferredUntil is { } due)
            info.deferred_left = (int)Math.Max(0, due - NowMs(call));
        return info;
    }

    private static MatchOffer? Find(Call call, int id) => call.Data.Get<Searches>().Offers.Find(offer => offer.Id == id);

    /// <summary>
    /// EndsAt and DeferredUntil use this clock. They can't be compared with call.Now, which counts
    /// seconds since 1970.
    /// </summary>
    private static long NowMs(Call call) => (long)call.Server.Uptime.TotalMilliseconds;
}
