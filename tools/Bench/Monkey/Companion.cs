/*
 * Plays a second client that disturbs the first player through the server. Each call of Act sends
 * at most one request: an answer to what has arrived or, failing that, now and then a random whim.
 * LogIn creates the account on first use and later only reconnects to it. Random choices come from
 * the random passed in, and the diary records each deed before it is sent.
 */
using Kiv.Client.Models;
using Kiv.Journeys.Driving;
using Kiv.Protocol;
using Kiv.Server;

namespace Kiv.Bench.Monkey;

/// <summary>
/// A second online player who invites the first one, answers, writes and leaves at inconvenient
/// moments. The server refuses many of these requests.
/// </summary>
internal sealed class Companion(Driver game, Random random, Diary diary)
{
    /// <summary>
    /// LogIn finds the new account by OpenId, so this must match the ID that AddPlayer gives to
    /// Name.
    /// </summary>
    private const string Name = "Ann", OpenId = "id-" + Name;
    private const int WhimEvery = 8;
    private const int Ring = 10020002, Flower = 10010001, Megaphone = 5000001;

    private ProtocolClient? _client;

    private static string Monkey => DataManager.User.ServerData.LoginID;

    public void Act()
    {
        if (game.Server.Network.IsDown || !DataManager.User.IsValid)
            return;
        if (_client is not { Session.IsConnected: true })
            LogIn();
        // Only the last message that calls for an answer gets one. The inbox is then emptied, so
        // earlier ones stay unanswered.
        var answer = _client!.Inbox.Select(AnswerTo).LastOrDefault(one => one != null);
        _client.Inbox.Clear();
        // A whim comes up only without an answer, in one of eight such calls on average.
        if ((answer ?? (random.Next(WhimEvery) == 0 ? random.GetItems(Whims(), 1)[0] : null)) is not { } deed)
            return;
        diary.Note($"{Name} sends {deed.GetType().Name}");
        _client.Send(deed);
    }

    private void LogIn()
    {
        if (_client == null)
        {
            _client = game.Server.AddPlayer(Name, ann => ann.AtLevel(15).Rich().With(Ring, 9).With(Flower, 999).With(Megaphone, 99).InClub());
            // The first player follows the companion directly on the server, and the request below
            // adds the other direction, so both follow each other.
            game.Server.Server.Run(call => call.Find(Monkey)?.Follow(call.Find(OpenId)!));
        }
        else
        {
            _client.Dispose();
            _client = game.Server.Connect();
            _client.Ask<SCLogin>(ProtocolClient.LoginOf(OpenId));
        }
        _client.Send(new CSFollowUser { follow_open_id = Monkey });
    }

    /// <summary>
    /// Null means that the message needs no answer, as for a match start with an error. In a room,
    /// chance decides between inviting the first player and toggling ready.
    /// </summary>
    private object? AnswerTo(object heard) => heard switch
    {
        SCPairingReceiveInvitation => new CSPairingAnswer { inviter_id = Monkey },
        SCMatchReceiveInvitation => new CSMatchInviteAnswer { inviter_id = Monkey, answer = InviteAnswer.INVITE_ACCEPT },
        SCMatchConfirm => new CSMatchConfirm(),
        SCMatchRoomJoined => random.Next(2) == 0 ? new CSMatchInvite { invitee_id = Monkey } : new CSToggleMatchReady(),
        SCMatchRoomUpdateReady => new CSMatchStart(),
        SCMatchStart { result: ErrorCode.EC_OK } => new CSMatchLoadingComplete(),
        _ => null,
    };

    /// <summary>
    /// Building the list also draws from random, for the slot (1 or 2) and a chat channel, even if
    /// another deed is picked. A change here therefore shifts all later draws of a run with the
    /// same seed.
    /// </summary>
    private object[] Whims() =>
    [
        new CSPairingInvite { invitee_id = Monkey }, new CSPairingQuit(),
        new CSJoinMatch { game_mode = GameMode.GM_STANDARD_CUSTOM }, new CSJoinMatch { game_mode = GameMode.GM_21_CASUAL_MODE }, new CSCancelJoinMatch(),
        new CSMatchInvite { invitee_id = Monkey }, new CSMatchKickUser { slot = random.Next(1, 3) }, new CSQuitMatch(), new CSPlazaJoin(),
        new CSSendFlower { target_open_id = Monkey, flower_count = 3 }, new CSCreateArticle { target_open_id = Monkey, content = "Good <b>game</b>!" },
        new CSProposePartner { target_open_id = Monkey, ring_id = Ring, love_letter = "Be my partner!" }, new CSClubArticleCreate { content = "Hello" },
        Line(ChatType.CT_FRIEND), Line(random.GetItems(Enum.GetValues<ChatType>(), 1)[0]),
    ];

    private static CSChatMessage Line(ChatType channel) => new() { chat_type = channel, to_open_id = Monkey, chat_msg = new() { msg = "Hi {0} <b>" } };
}
