/*
 * Runs a SessionServer and its clients against each other over a network in memory, with a clock
 * that is set by hand. Run is the engine: each step moves the clock by 10 ms and then updates the
 * server and _client, so nothing arrives until a test calls it. The server's handler echoes each
 * number, and the lists _served, _echoed and _events record what reached which end. Where a real
 * client would behave too well, tests use a raw Connection, for which they choose the sequence
 * numbers, the reading and the opening message themselves.
 */
using System.Globalization;
using System.Net;
using System.Text;

namespace Kiv.Server.Tests;

/// <summary>Tests both ends of a session without the game. The server sends every message back.</summary>
public sealed class WireTests
{
    private readonly HandTime _time = new();
    private readonly KeyPair _keys = KeyPair.Create();
    private readonly MemoryNetwork _network;
    private readonly SessionServer _server;
    private readonly ClientSession _client;
    private readonly List<int> _served = [];
    private readonly List<int> _echoed = [];
    private readonly List<SessionEventType> _events = [];
    /// <summary>
    /// The session that spoke last. It is null until the server has received a message, so tests
    /// send one before they use it.
    /// </summary>
    private ServerSession? _session;

    public WireTests()
    {
        _network = new MemoryNetwork(_time);
        _server = new SessionServer(_network, new IPEndPoint(IPAddress.Loopback, 0), _keys, _time);
        // A handler that a test adds runs after this one, when the echo has already been sent. A
        // message other than CSCheckAlive would fail in the cast.
        _server.Received += (session, envelope, protocol) =>
        {
            _session = session;
            _served.Add(((CSCheckAlive)envelope.ReadMessage()!).check_type);
            session.Send(Message(_served[^1]), protocol);
        };
        _client = Connect(_keys);
        _client.SessionEvent += (type, _) => _events.Add(type);
        // The server sends this client echoes and redirects, so what isn't an echo is answered
        // with CSRedirectAck.
        _client.Received += envelope =>
        {
            if (envelope.ReadMessage() is CSCheckAlive echo)
                _echoed.Add(echo.check_type);
            else
                _client.Send(SessionEnvelope.Of(new CSRedirectAck()));
        };
        Run(0.1);
    }

    [Theory]
    [InlineData(int.MaxValue)]
    [InlineData(7)]
    [InlineData(1)]
    public void Every_message_arrives_once_and_in_order_however_the_line_splits_and_breaks(int longestRead)
    {
        (_network.LongestRead, _network.Latency) = (longestRead, TimeSpan.FromMilliseconds(25));
        // The seed is the number of the case, so a failure can be repeated. A chance of 1 in 20
        // gives about 15 cuts in 300 messages.
        var random = new Random(longestRead);
        for (var number = 0; number < 300; number++)
        {
            _client.Send(Message(number));
            if (random.Next(20) == 0)
                _network.Cut();
            Run(0.02);
            _client.Reconnect();
        }
        Run(1);

        Assert.Equal(Enumerable.Range(0, 300), _served);
        Assert.Equal(_served, _echoed);
        Assert.Contains(SessionEventType.kStopped, _events);
        // Opened once in spite of the cuts: a reconnection goes on with the old session.
        Assert.Single(_events, SessionEventType.kOpened);
    }

    /// <summary>
    /// The numbers are sent as seq. The first may be 7 as well as 1, but after it they must rise by
    /// one: a repeat is skipped, while 3 after 1 ends the connection, and 4 isn't served either.
    /// </summary>
    [Theory]
    [InlineData("1 2 2 1 3", "1 2 3", true)]
    [InlineData("7 8", "7 8", true)]
    [InlineData("1 3 4", "1", false)]
    public void A_repeat_is_dropped_and_a_gap_ends_the_connection(string numbers, string served, bool isKept)
    {
        var raw = OpenRaw();
        foreach (var number in numbers.Split(' ').Select(int.Parse))
            raw.Send(Message(number) with { seq = (uint)number });
        raw.Flush();
        Run(0.1);

        Assert.Equal(served, string.Join(' ', _served));
        Assert.Equal(isKept ? 2 : 1, _server.ConnectionCount);
    }

    [Theory]
    [InlineData("VER:1\nLEN:999999999\n\n", 1)]
    [InlineData("VER:1\nLEN:-5\n\n", 1)]
    [InlineData("VER:2\nLEN:0\n\n", 1)]
    [InlineData("LEN:0\n\n", 1)]
    [InlineData("VER:1\n\n", 1)]
    [InlineData("VER:1\nLEN:1\nC:999999999\n\nx", 1)]
    [InlineData("VER:1\nLEN:0\nENC:104-zz\n\n", 1)]
    [InlineData("VER:1\nLEN:0\nENC:104-0000000000000000000000000000000000000000000000000000000000000000\n\n", 1)]
    [InlineData("GET / HTTP/1.1\r\n", 5000)]
    [InlineData("VER:1\nLEN:200000\n\n", 1)]
    public void Garbage_ends_its_own_connection_at_once(string text, int times)
    {
        // The 5000 request lines make 80,000 characters without the blank line that ends a header,
        // so the server has to give up without seeing an end.
        _network.Connect("server", _server.Port).Send(Encoding.ASCII.GetBytes(string.Concat(Enumerable.Repeat(text, times))));
        _client.Send(Message(1));
        Run(0.1);

        Assert.Equal(1, _server.ConnectionCount);
        Assert.Equal([1], _echoed);
    }

    /// <summary>
    /// One client expects another server key, the other connects and stays silent. Neither may hold
    /// a connection once OpeningTime has passed.
    /// </summary>
    [Fact]
    public void A_client_with_the_wrong_key_or_without_a_word_gets_no_session()
    {
        var deceived = Connect(KeyPair.Create());
        _network.Connect("server", _server.Port);
        deceived.Send(Message(1));
        Run(SessionServer.OpeningTime + 1, deceived.Update);

        Assert.Equal("", deceived.Id);
        Assert.Empty(_served);
        Assert.Equal(1, _server.ConnectionCount);
    }

    /// <summary>
    /// The raw connection isn't read again after its opening, so the thousand echoes pile up on the
    /// server's side.
    /// </summary>
    [Fact]
    public void A_client_that_never_reads_loses_its_session()
    {
        var raw = OpenRaw();
        for (var number = 1; number <= 1000; number++)
            raw.Send(Message(number) with { seq = (uint)number });
        raw.Flush();
        Run(3);

        Assert.True(_session!.IsClosed);
        Assert.Equal(1, _server.ConnectionCount);
    }

    [Fact]
    public void A_crowd_of_strangers_keeps_no_player_from_a_redirect()
    {
        // The first message makes _session known, and the Player sets it apart from the strangers.
        _client.Send(Message(0));
        Run(0.1);
        _session!.Player = "Ann";
        for (var i = 0; i < SessionServer.MaxPeers + 100; i++)
            _network.Connect("server", _server.Port);
        Run(0.5);
        _session.Redirect("pvp");
        // More strangers arrive in each step, so the client has to get its place for the redirect
        // in competition with them.
        while (!_client.IsRedirecting)
            Run(0.01, () => _network.Connect("server", _server.Port));
        Run(0.2, () => _network.Connect("server", _server.Port));

        Assert.Equal((SessionEventType.kRedirectSucceeded, SessionServer.MaxPeers), (_events[^1], _server.ConnectionCount));
    }

    /// <summary>
    /// The first address has no placeholder and stays the same. The second puts the number into its
    /// fourth group, so the callers have different /64 networks within one /48.
    /// </summary>
    [Theory]
    [InlineData("192.0.2.1")]
    [InlineData("2001:db8:1:{0:x}::1")]
    public void A_crowd_of_players_behind_one_address_keeps_nobody_else_out(string address)
    {
        _server.Received += (session, _, _) => session.Player ??= $"{Guid.NewGuid()}";
        _client.Send(Message(0));
        // Together with _client these fill the server to MaxPeers. They are begun first and opened
        // together, because OpenRaw would move the clock for each one.
        var crowd = Enumerable.Range(1, SessionServer.MaxPeers - 1).Select(number =>
        {
            _network.Caller = IPAddress.Parse(string.Format(CultureInfo.InvariantCulture, address, number));
            return BeginRaw();
        }).ToList();
        Run(0.2);
        crowd.ForEach(raw => Open(raw, Message(1) with { seq = 1 }));
        Run(0.2);
        _network.Caller = IPAddress.Parse("192.0.2.2");
        var newcomer = Connect(_keys);
        // The players behind the first address go on trying to connect.
        Run(1, () =>
        {
            _network.Caller = IPAddress.Parse(string.Format(CultureInfo.InvariantCulture, address, Random.Shared.Next(1, 10_000)));
            newcomer.Update();
            _network.Connect("server", _server.Port);
        });

        Assert.True(newcomer.IsConnected);
        Assert.True(_client.IsConnected);
        // The server is still exactly full, so the newcomer has got in at the expense of the
        // crowd.
        Assert.Equal(SessionServer.MaxPeers, _server.ConnectionCount);
    }

    [Theory]
    [InlineData("192.0.2.1", 1)]
    [InlineData("192.168.0.1", 2)]
    public void A_client_whose_replies_fill_the_line_waits_and_others_of_its_address_go_on(string address, int greedyClients)
    {
        // Numbers above 0 bring 4000 characters on top of the echo. The greedy clients therefore
        // send 1, and the modest one sends -1.
        _server.Received += static (session, envelope, _) =>
        {
            session.Player ??= $"{Guid.NewGuid()}";
            if (envelope.ReadMessage() is CSCheckAlive { check_type: > 0 })
                session.Send(SessionEnvelope.Of(new SCCheatMessage { msg = new string('x', 4000) }));
        };
        _network.Caller = IPAddress.Parse(address);
        var greedy = Enumerable.Range(0, greedyClients).Select(_ => Connect(_keys)).ToList();
        var modest = Connect(_keys);
        var (bytes, answers) = (0, 0);
        greedy.ForEach(client => client.Received += envelope => bytes += envelope.ReadMessage() is SCCheatMessage ? 4000 : 0);
        modest.Received += _ => answers++;
        Run(1, Update);

        for (var number = 1; number <= 50; number++)
        {
            greedy.ForEach(static client => Enumerable.Repeat(1, 20).ToList().ForEach(one => client.Send(Message(one))));
            modest.Send(Message(-1));
            Run(0.1, Update);
            // The modest client has its answer within the same tenth of a second, however much
            // waits for the greedy ones.
            Assert.Equal(number, answers);
        }
        // In five seconds each greedy client has asked for 50 * 20 * 4000 = 4,000,000 characters,
        // but got between 600,000 and 1,700,000. The rest is held back, not dropped, and arrives
        // in the next 20 seconds.
        Assert.InRange(bytes, greedyClients * 600_000, greedyClients * 1_700_000);
        Run(20, Update);
        Assert.Equal(greedyClients * 50 * 20 * 4000, bytes);

        void Update()
        {
            greedy.ForEach(static client => client.Update());
            modest.Update();
        }
    }

    [Theory]
    [InlineData("192.0.2.1", 1, 300)]
    [InlineData("192.168.0.1", 1, 300)]
    [InlineData("192.0.2.1", 20, 10)]
    public void What_clients_never_confirm_cant_fill_the_line_again_and_again_but_all_of_it_arrives(string address, int players, int count)
    {
        const int length = 10_000;
        // One message makes the server send count long texts. Each is a number padded with spaces,
        // which int.Parse skips, so the texts can be told apart on arrival.
        _server.Received += (session, _, _) =>
        {
            session.Player ??= $"{Guid.NewGuid()}";
            for (var number = 0; number < count; number++)
                session.Send(SessionEnvelope.Of(new SCCheatMessage { msg = $"{number}".PadRight(length) }));
        };
        _network.Caller = IPAddress.Parse(address);
        var (arrived, bytes) = (new List<int>(), 0L);
        var clients = Enumerable.Range(0, players).Select(_ => Connect(_keys)).ToList();
        clients.ForEach(client => client.Received += envelope =>
        {
            if (envelope.ReadMessage() is SCCheatMessage message)
                arrived.Add(int.Parse(message.msg, CultureInfo.InvariantCulture));
        });
        Run(0.1, Update);
        clients.ForEach(static client => client.Send(Message(1)));
        // A session id travels as 16 bytes in the order of its text, hence big-endian.
        var ids = clients.ConvertAll(static client => Guid.Parse(client.Id).ToByteArray(bigEndian: true));
        // Update is left out here, so the clients neither read nor confirm what has been sent to
        // them.
        Run(0.02);

        // Other programs take the sessions over, and read without a confirmation.
        for (var attempt = 0; attempt < 100; attempt++)
        {
            var raws = ids.ConvertAll(_ => BeginRaw());
            Run(0.02);
            foreach (var (raw, id) in raws.Zip(ids))
            {
                raw.Receive();
                raw.Send(new SessionEnvelope { msgtype = SessionMessages.Empty, sid = id });
                raw.Flush();
            }
            Run(0.08, () => bytes += raws.Sum(Drain));
            raws.ForEach(static raw => raw.Dispose());
        }
        // In the first case 300 * 10,000 = 3,000,000 characters are due. A hundred takeovers that
        // each got them again would make 300,000,000; four times the first amount is the limit.
        Assert.InRange(bytes, players * count * length, 4 * players * count * length);

        // The line breaks every second.
        for (var second = 0; second < 30; second++)
        {
            clients.ForEach(static client => client.Stop());
            clients.ForEach(static client => client.Reconnect());
            Run(1, Update);
        }
        // With 20 players the sorted list is twenty times 0, twenty times 1 and so on, so nothing
        // is lost and nothing comes twice.
        Assert.Equal(Enumerable.Range(0, count).SelectMany(number => Enumerable.Repeat(number, players)), arrived.Order());

        void Update() => clients.ForEach(static client => client.Update());
    }

    [Theory]
    [InlineData("192.0.2.1")]
    [InlineData("192.168.0.1")]
    public void A_player_who_logs_in_again_and_again_cant_fill_the_line(string address)
    {
        const int length = 600_000;
        // Player is set after the check, so the first message of a login prepares the session and
        // the second can bring the large reply.
        _server.Received += static (session, _, _) =>
        {
            if (session.IsTrusted)
                session.Send(SessionEnvelope.Of(new SCCheatMessage { msg = new string('x', length) }));
            session.Player = "Ann";
        };
        _network.Caller = IPAddress.Parse(address);
        var bytes = 0L;
        for (var login = 0; login < 100; login++)
        {
            var raw = BeginRaw();
            Run(0.02);
            Open(raw, Message(1) with { seq = 1 }, Message(2) with { seq = 2 });
            Run(0.08, () => bytes += Drain(raw));
            raw.Dispose();
        }
        // A hundred logins ask for 60,000,000 characters in all, of which at most 12,000,000 may
        // go out.
        Assert.InRange(bytes, length, 20 * length);
    }

    [Fact]
    public void A_client_that_keeps_the_server_busy_waits_for_the_others()
    {
        // Each message from the busy client takes the server 20 ms.
        _server.Received += (_, envelope, _) => _time.Ticks += ((CSCheckAlive)envelope.ReadMessage()!).check_type > 1 ? TimeSpan.TicksPerMillisecond * 20 : 0;
        var busy = OpenRaw();
        // These 98 messages would take the server almost two seconds if it served them in one go.
        // The other client's message has to get through within 30 ms.
        for (var number = 2; number < 100; number++)
            busy.Send(Message(number) with { seq = (uint)number });
        busy.Flush();
        Run(0.1);
        _client.Send(Message(1));
        Run(0.03);

        Assert.InRange(_served.Count, 2, 20);
        Assert.Contains(1, _served);
    }

    /// <summary>
    /// A client that confirms a redirect nobody asked for is cut off after its first message. One
    /// that was asked, confirms and then stays is served for a while, but not for all of its 999
    /// messages.
    /// </summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Replies_do_not_pile_up_for_a_client_that_never_moves(bool wasAsked)
    {
        var raw = OpenRaw();
        raw.Send(Message(1) with { seq = 1 });
        raw.Flush();
        Run(0.1);
        if (wasAsked)
            _session!.Redirect("pvp");
        raw.Send(SessionEnvelope.Of(new CSRedirectAck()) with { seq = 2 });
        for (var number = 3; number <= 1000; number++)
            raw.Send(Message(number) with { seq = (uint)number });
        raw.Flush();
        Run(3);

        Assert.False(_session!.IsConnected);
        Assert.InRange(_served.Count, 1, wasAsked ? 600 : 1);
    }

    [Fact]
    public void A_redirect_without_a_token_takes_over_no_session()
    {
        var raw = OpenRaw();
        // The message asks to take over a session but doesn't say which. _client must keep its own
        // and still get its echo.
        raw.Send(new SessionEnvelope { msgtype = SessionMessages.RedirectConnect, seq = 1 });
        raw.Flush();
        _client.Send(Message(1));
        Run(0.1);

        Assert.Equal([1], _echoed);
        Assert.Equal(2, _server.ConnectionCount);
    }

    [Fact]
    public void What_is_changed_or_played_again_is_not_taken()
    {
        KeyPair client = KeyPair.Create();
        byte[] salt = new byte[Cipher.SaltLength], otherSalt = [.. salt[1..], 1];
        var (sender, receiver) = (Cipher.ForClient(client, _keys.PublicKey, salt), Cipher.ForServer(_keys, client.PublicKey, salt));
        Frame early = sender.Seal(Message(1), true), late = sender.Seal(Message(2), true), stream = sender.Seal(Message(3), false);
        // Copying the record alone would share the Body array. With an array of its own, no
        // attempt can change the frame for the next one.
        Frame Copy(Frame frame) => frame with { Body = [.. frame.Body] };

        // The failed attempt mustn't use the frame up, as the unchanged one is opened successfully
        // further down.
        Assert.Throws<WireException>(() => receiver.Open(stream with { Body = [.. stream.Body[..^1], (byte)~stream.Body[^1]] }, false));
        Assert.Throws<WireException>(() => Cipher.ForServer(_keys, client.PublicKey, otherSalt).Open(Copy(stream), false));
        // The later datagram comes first, because datagrams may overtake one another. Each frame
        // still opens just once.
        foreach (var (frame, isDatagram) in new[] { (late, true), (early, true), (stream, false) })
        {
            Assert.Equal("cs_check_alive", receiver.Open(Copy(frame), isDatagram).Name);
            Assert.Throws<WireException>(() => receiver.Open(Copy(frame), isDatagram));
        }
    }

    [Fact]
    public void A_dead_line_is_noticed_by_its_pings_and_the_session_is_kept_for_five_minutes()
    {
        _network.Latency = TimeSpan.FromMilliseconds(50);
        Run(5);
        // Twice 50 ms makes 100, and the steps of 10 ms add a little.
        Assert.InRange(_client.PingTime, 100, 130);

        _network.IsDown = true;
        // A ping goes out every 4 seconds and may take 7, so 12 seconds are enough to notice the
        // dead line.
        Run(12);
        Assert.Equal(SessionEventType.kStopped, _events[^1]);

        _network.IsDown = false;
        // With the 12 seconds before, the client comes back about 8 seconds before KeepingTime is
        // over.
        Run(SessionServer.KeepingTime - 20);
        _client.Reconnect();
        Run(1);
        Assert.Equal(SessionEventType.kConnected, _events[^1]);

        _client.Stop();
        Run(SessionServer.KeepingTime + 2);
        _client.Reconnect();
        Run(1);
        Assert.Equal(SessionEventType.kClosed, _events[^1]);
    }

    [Fact]
    public void A_redirect_changes_the_id_and_loses_nothing_either_way()
    {
        _network.Latency = TimeSpan.FromMilliseconds(25);
        _client.Send(Message(0));
        Run(0.1);
        var (id, session) = (_client.Id, _session!);
        _events.Clear();

        session.Redirect("pvp");
        while (!_client.IsRedirecting)
            Run(0.01);
        // Both ends send in the middle of the redirect. The 1 starts at the server and needs one
        // way, the 2 has to go there and back, so the echoes read 0, 1, 2.
        _client.Send(Message(2));
        session.Send(Message(1));
        Run(1);

        Assert.Equal([SessionEventType.kRedirectStarted, SessionEventType.kRedirectSucceeded], _events);
        Assert.Equal([0, 1, 2], _echoed);
        Assert.NotEqual(id, _client.Id);
        // The id is new, but the server goes on with the same session object.
        Assert.Equal((session, "pvp", 1), (_session, session.Flavor, _server.ConnectionCount));
    }

    /// <param name="after">The seconds from the start of the redirect until the connection is cut.</param>
    [Theory]
    [InlineData(0, 12, true)]
    [InlineData(0.1, 30, true)]
    [InlineData(0.22, 30, true)]
    [InlineData(0, 100, false)]
    public void A_redirect_outlasts_a_cut_line_but_not_for_ever(double after, double cut, bool succeeds)
    {
        _network.Latency = TimeSpan.FromMilliseconds(50);
        _client.Send(Message(0));
        Run(0.2);
        _session!.Redirect("pvp");
        while (!_client.IsRedirecting)
            Run(0.01);
        // With 50 ms each way, the three delays put the cut at different stages of the redirect.
        Run(after);
        _network.IsDown = true;
        // Sent into a dead line, so it has to be kept and sent again after the redirect. If the
        // redirect fails, it is lost with the session.
        _client.Send(Message(1));
        Run(cut);
        _network.IsDown = false;
        Run(11);

        Assert.Equal((succeeds ? SessionEventType.kRedirectSucceeded : SessionEventType.kRedirectFailed, !succeeds), (_events[^1], _session.IsClosed));
        Assert.Equal(succeeds ? [0, 1] : [0], _echoed);
    }

    [Fact]
    public void Datagrams_follow_a_new_socket_and_their_loss_touches_nothing_else()
    {
        foreach (var number in new[] { 1, 2, 3 })
        {
            // CloseUdp makes each number leave from a new socket. Number 2 is dropped and not
            // repeated, unlike a message on the stream.
            _network.DropsDatagram = () => number == 2;
            _client.CloseUdp();
            _client.Send(Message(number), TransportProtocol.kUdp);
            _network.OpenDatagrams(new IPEndPoint(IPAddress.Loopback, 0)).Send("VER:1\nLEN:0\n\n"u8, new IPEndPoint(IPAddress.Loopback, _server.Port));
            Run(0.1);
        }

        Assert.Equal([1, 3], _echoed);
        Assert.DoesNotContain(SessionEventType.kStopped, _events);
    }

    [Fact]
    public void A_datagram_from_elsewhere_leads_no_answer_there()
    {
        var raw = OpenRaw();
        using var elsewhere = _network.OpenDatagrams(new IPEndPoint(IPAddress.Parse("192.0.2.1"), 0));
        // The datagram is sealed with the cipher of a real connection, but sent from another
        // address. It is neither served nor answered, or replies could be steered to somebody
        // else.
        elsewhere.Send(raw.Cipher!.Seal(Message(1), isDatagram: true).ToBytes(), new IPEndPoint(IPAddress.Loopback, _server.Port));
        Run(0.1);

        Assert.Empty(_served);
        Assert.False(elsewhere.TryReceive(new byte[1000], out _, out _));
    }

    [Fact]
    public void An_envelope_is_the_protobuf_record_that_peers_expect()
    {
        // The bytes are written out, because a mere round trip would still pass if writing and
        // reading changed together.
        var bytes = (SessionEnvelope.Of(new CSHeartbeat()) with { seq = 1, ack = 2 }).ToBytes();
        Assert.Equal("1801200230A506AA3200", Convert.ToHexString(bytes));
        Assert.IsType<CSHeartbeat>(SessionEnvelope.Read(bytes).ReadMessage());
        Assert.Equal("_ack", SessionEnvelope.Read(new byte[] { 0x20, 5 }).Name);
        Assert.Throws<WireException>(() => SessionEnvelope.Read(new byte[] { 0x0A, 0xFF, 0xFF, 0xFF, 0xFF, 0x7F }));
        // The text follows the bytes as they stand, whereas the usual byte order of Guid would
        // reverse each of the first three groups.
        Assert.Equal("00010203-0405-0607-0809-0a0b0c0d0e0f", SessionEnvelope.StringifySessionID([.. Enumerable.Range(0, 16).Select(i => (byte)i)]));
    }

    /// <summary>Reads everything that has arrived, and returns its length.</summary>
    private static long Drain(Connection raw)
    {
        var length = 0L;
        try
        {
            // Receive returns null when nothing more is waiting. What was counted before an
            // IOException still goes into the result.
            while (raw.Receive() is { } envelope)
                length += envelope.Body.Length;
        }
        catch (IOException)
        {
            // The server has ended the connection.
        }
        return length;
    }

    private static SessionEnvelope Message(int number) => SessionEnvelope.Of(new CSCheckAlive { check_type = number });

    /// <summary>
    /// Only begins to connect. The caller has to use Run, and has to pass it the Update of any
    /// client other than _client. The ping times add up to 11 seconds, on which the test of the
    /// dead line relies.
    /// </summary>
    private ClientSession Connect(KeyPair keys)
    {
        var client = new ClientSession("server", new SessionOption(_network, _time, Convert.ToHexString(keys.PublicKey)));
        client.Connect(_server.Port, new TransportOption { PingInterval = 4, PingTimeout = 7 });
        return client;
    }

    private Connection BeginRaw() => Connection.ToServer(_network.Connect("server", _server.Port), "server", _keys.PublicKey);

    /// <summary>
    /// The first Run lets the server's opening reach the raw connection before Open answers it, the
    /// second lets the server take in the answer.
    /// </summary>
    private Connection OpenRaw()
    {
        var raw = BeginRaw();
        Run(0.02);
        Open(raw);
        Run(0.02);
        return raw;
    }

    /// <summary>
    /// Takes in what the server has sent, then opens a new session with an empty message that names
    /// no id. The clock must have moved since BeginRaw.
    /// </summary>
    private static void Open(Connection raw, params SessionEnvelope[] messages)
    {
        raw.Receive();
        raw.Send(new SessionEnvelope { msgtype = SessionMessages.Empty });
        Array.ForEach(messages, raw.Send);
        raw.Flush();
    }

    /// <summary>
    /// Run(0.1) makes ten steps. The action comes last in each, so it sees what the server sent in
    /// the same step if the line has no delay.
    /// </summary>
    private void Run(double seconds, Action? also = null)
    {
        for (var step = 0; step < seconds * 100; step++)
        {
            _time.Ticks += TimeSpan.TicksPerMillisecond * 10;
            _server.Update();
            _server.Flush();
            _client.Update();
            also?.Invoke();
        }
    }

    /// <summary>
    /// Replaces the timestamps but not the time of day. A timestamp is a count of ticks, so adding
    /// TicksPerMillisecond * 10 is exactly 10 ms for whoever measures with it.
    /// </summary>
    private sealed class HandTime : TimeProvider
    {
        public long Ticks { get; set; }
        public override long TimestampFrequency => TimeSpan.TicksPerSecond;
        public override long GetTimestamp() => Ticks;
    }
}
