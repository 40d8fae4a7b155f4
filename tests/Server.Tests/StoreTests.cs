/*
 * Checks what the server's SQLite file holds after failed requests, crashes, damage, clock jumps
 * and a full disk. A test drives the server through World, which starts, stops and restarts it on
 * Folder, and then compares what players are told with what is stored. GiveToBob is the request
 * behind two of the tests: it changes several things at once, and its coupon text chooses how it
 * ends. FillDisk works on the running server's own connection, while Execute opens a second one as
 * another program would.
 */
using System.Net;
using System.Net.Sockets;
using System.Reflection;
using System.Text.Json.Nodes;
using System.Text.Json.Serialization;
using Kiv.Tables.Characters;
using Microsoft.Data.Sqlite;

namespace Kiv.Server.Tests;

public sealed class StoreTests : ServerTest
{
    private string DatabaseFile => Path.Combine(Folder, "server.db");

    /// <summary>
    /// GiveToBob makes its changes first and then ends as the coupon says, so both failures have
    /// something to undo. They must leave the same state, and differ in the result code and in
    /// whether an error is logged.
    /// </summary>
    [Theory]
    [InlineData("refuse", EC_FRIEND_LIST_FULL)]
    [InlineData("throw", EC_SERVER_ERROR)]
    [InlineData("succeed", EC_OK)]
    public void A_request_happens_whole_or_not_at_all(string ending, ErrorCode result)
    {
        var (ann, bob) = (World.AddPlayer("Ann"), World.AddPlayer("Bob"));
        Assert.Equal(result, ann.Ask<SCRedeemCoupon>(new CSRedeemCoupon { coupon = ending }).result);
        // GiveToBob puts off one coin for Bob by a second. Two seconds let it arrive, so a delayed
        // action that outlived a failed request would show as a balance of 501.
        World.Run(2);

        var done = result == EC_OK ? 1 : 0;
        Assert.Equal(ending == "throw", Errors.TryDequeue(out _));
        Assert.Equal(done, World.Server.Run(call => call.Data.Get<Party>().Size));
        Assert.Equal(done, bob.Inbox.OfType<SCMailNotification>().Count());
        World.Restart();
        Assert.Equal(0, World.Server.Run(call => call.Data.Get<Party>().Size));
        // After a success Ann has 500 - 100 = 400 and Bob 500 + 1 = 501. The 100 coins of the mail
        // aren't in Bob's balance, because they are still attached to it.
        Assert.Equal((500 - 100 * done, 500 + done), (With(ann, one => one.Inventory.Virir), With(bob, one => one.Inventory.Virir)));
        var again = World.Connect();
        again.Login(bob.OpenId);
        var mails = again.Succeed<SCMailList>(new CSMailList { mailbox_type = MailboxType.MBT_GIFT }).mails;
        Assert.Equal(Enumerable.Repeat((100L, "Ann", 100), done), mails.Select(mail => (mail.mail_id, mail.from_nickname, mail.item_list[0].count_delta)));
    }

    [Theory]
    [InlineData("garbage", "can't be read")]
    [InlineData("holes", "can't be read")]
    [InlineData("newer", "newer Kiv")]
    [InlineData("foreign", "another program")]
    public void A_file_that_is_not_sound_is_named_and_left_alone(string damage, string complaint)
    {
        World.Stop();
        var bytes = File.ReadAllBytes(DatabaseFile);
        // Reversed bytes put the SQLite header at the wrong end. The holes keep 8192 bytes and
        // turn the rest to zeros, so the damage lies behind a sound beginning; the file has to be
        // longer than that.
        if (damage is "garbage" or "holes")
            File.WriteAllBytes(DatabaseFile, damage == "garbage" ? [.. bytes.Reverse()] : [.. bytes[..8192], .. new byte[bytes.Length - 8192]]);
        else
            Execute($"PRAGMA user_version = {(damage == "newer" ? 99 : 0)}");
        // Read after the damage, so the last assertion shows that the refused start changed no
        // byte.
        var before = File.ReadAllBytes(DatabaseFile);

        var message = Assert.Throws<ServerStartException>(World.Start).Message;
        Assert.Contains(complaint, message);
        Assert.Contains(DatabaseFile, message);
        Assert.Equal(before, File.ReadAllBytes(DatabaseFile));
    }

    /// <summary>
    /// A wrong date makes the server end what was still running, and the right date doesn't bring
    /// it back. The copy must therefore come from before the jump, and later jumps mustn't
    /// overwrite it.
    /// </summary>
    [Fact]
    public void What_a_wrong_date_ends_is_still_in_the_copy()
    {
        const int hat = 120001, premium = 13060001, month = 30 * 24 * 60;
        var copy = Path.Combine(Folder, "server-copy.db");
        World.Restart(TimeSpan.FromDays(29));
        Assert.False(File.Exists(copy));
        World.AddPlayer("Ann", account => account.With(hat, month).Rated(RankingMode.RM_LADDER_CASUAL, 2300).With(premium, 1));
        var before = Visit();

        World.Restart(TimeSpan.FromDays(95));
        Assert.NotEqual(before, Visit());
        World.Restart(TimeSpan.FromDays(-95));
        var after = Visit();
        Assert.NotEqual(before, after);
        // A computer with an empty battery starts with the same old date each time, and gets the right one later.
        for (var evening = 1; evening < 4; evening++)
        {
            // The first evening goes back 4001 days and then forward 4002, so each round ends one
            // day later than it began.
            World.Restart(TimeSpan.FromDays(-4000 - evening));
            Visit();
            World.MoveClock(TimeSpan.FromDays(4001 + evening));
            Assert.Equal(after, Visit());
        }

        // A clean stop leaves no log behind that belongs to the old file and could be applied to
        // the copy.
        World.Stop(isCrash: false);
        File.Move(copy, DatabaseFile, overwrite: true);
        World.Start();
        Assert.Equal(before, Visit());
        Assert.Equal((1, 2300, true), before);

        (int Hats, int Rating, bool IsPremium) Visit()
        {
            // The season is asked for before the account is read, so that the server has had its
            // chance to end what has run out.
            var ann = World.Connect();
            ann.Login("id-Ann");
            ann.Succeed<SCCheckRankingSeason>(new CSCheckRankingSeason());
            return With(ann, account => (account.Inventory.Count(hat), account.Get<Standing>().Ladders.Max(ladder => ladder.ladder_rating),
                SeasonPass.Of(account).Status != BubblePassStatus.BUBBLE_PASS_NORMAL));
        }
    }

    /// <summary>
    /// When SQLite opens such a pair, it could work the log into the damaged file or discard it,
    /// and the last changes with it. The server has to refuse before that.
    /// </summary>
    [Theory]
    [InlineData(0)]
    [InlineData(8192)]
    public void The_log_of_a_crashed_run_is_left_alone_with_its_damaged_file(int soundBytes)
    {
        World.Restart();
        World.AddPlayer("Ann");
        // Read while the server runs, because a clean close of the last connection moves the log
        // into the database and deletes it.
        var log = ReadOpenFile(DatabaseFile + "-wal");
        var bytes = ReadOpenFile(DatabaseFile);
        World.Stop();
        bytes = soundBytes == 0 ? [] : [.. bytes[..soundBytes], .. new byte[bytes.Length - soundBytes]];
        File.WriteAllBytes(DatabaseFile, bytes);
        File.WriteAllBytes(DatabaseFile + "-wal", log);

        Assert.Contains(DatabaseFile, Assert.Throws<ServerStartException>(World.Start).Message);
        Assert.Equal(bytes, File.ReadAllBytes(DatabaseFile));
        Assert.Equal(log, File.ReadAllBytes(DatabaseFile + "-wal"));
    }

    /// <summary>
    /// After the crash the log is the trace of earlier accounts, as the files-* folders are deleted
    /// too. The other cases have no log but keep their folders. A fresh database would hide the
    /// loss, so the start must fail.
    /// </summary>
    [Theory]
    [InlineData("missing", true)]
    [InlineData("missing", false)]
    [InlineData("empty", false)]
    public void What_is_left_of_the_accounts_is_not_replaced_by_new_ones(string state, bool isCrash)
    {
        World.Restart();
        World.AddPlayer("Ann");
        var log = ReadOpenFile(DatabaseFile + "-wal");
        World.Stop(isCrash);
        File.Delete(DatabaseFile);
        if (state == "empty")
            File.WriteAllBytes(DatabaseFile, []);
        if (isCrash)
        {
            File.WriteAllBytes(DatabaseFile + "-wal", log);
            foreach (var folder in Directory.GetDirectories(Folder, "files-*"))
                Directory.Delete(folder, recursive: true);
        }
        Assert.Contains($"the file is {state}", Assert.Throws<ServerStartException>(World.Start).Message);
        // The refused start neither deletes the log nor creates a database: each file is there
        // exactly if the test put it there.
        Assert.Equal(isCrash, File.Exists(DatabaseFile + "-wal"));
        Assert.Equal(state == "empty", File.Exists(DatabaseFile));
    }

    /// <summary>The player quits a match, which would count as a defeat, and then leaves the room.</summary>
    [Fact]
    public void A_full_disk_costs_the_rewards_of_a_match_but_holds_nobody_in_it()
    {
        // Bob isn't in the match. The coupon at the end needs him, since its handler looks him up
        // by name.
        var (ann, _) = (World.AddPlayer("Ann"), World.AddPlayer("Bob"));
        World.Server.Run(call => call.Raise(new MatchFound((int)GameMode.GM_21_BOUNTY_3V3, [new(ann.OpenId, 0)], 0)));
        ann.Take<SCMatchRoomJoined>();
        World.Run(21);
        FillDisk();
        ann.Send(new CSQuitMatch());
        Assert.True(ann.Take<SCMatchResult>().is_disk_full);
        ann.Send(new CSQuitMatch { tcp_stats = { new PbLatencyStat { avg_ms = 40, max_ms = 90 } } });
        ann.Until(() => ann.Flavor == "game");
        // The coupon "long" neither refuses nor throws. The error comes from storing the 100,000
        // characters that it puts into Diary.
        Assert.Equal(EC_DBERROR, ann.Ask<SCRedeemCoupon>(new CSRedeemCoupon { coupon = "long" }).result);
        Assert.NotEmpty(Errors);
        Errors.Clear();
        FillDisk(isFull: false);
    }

    /// <summary>Two new players meet. Cid doesn't answer, and the others go on without him.</summary>
    [Fact]
    public void A_full_disk_keeps_nobody_from_a_party_a_match_or_the_island()
    {
        var (ann, bob, cid) = (World.AddPlayer("Ann", static account => account.AtLevel(20)), World.AddPlayer("Bob", static account => account.AtLevel(20)),
            World.AddPlayer("Cid"));
        var dan = World.AddPlayer("Dan", static account =>
            (account.AtLevel(14).Get<TreasureIsland>().LandId, account.Get<TreasureIsland>().NextAction) = (1002, TreasureActionType.TIAT_ENTER_STAGE));
        FillDisk();
        ann.Succeed<SCPairingInvite>(new CSPairingInvite { invitee_id = bob.OpenId });
        bob.Send(new CSPairingAnswer { inviter_id = ann.OpenId });
        ann.Take<SCPairingUpdate>();
        cid.Ask<SCJoinMatch>(new CSJoinMatch { game_mode = GameMode.GM_21_RANDOM_MODE });
        ann.Succeed<SCPairingJoinMatch>(new CSPairingJoinMatch { game_mode = GameMode.GM_21_RANDOM_MODE });
        // Cid has joined too but isn't in this loop, so he never confirms.
        foreach (var player in new[] { ann, bob })
        {
            player.Take<SCMatchConfirm>();
            player.Send(new CSMatchConfirm());
        }
        Assert.Equal(ann.Take<SCMatchRoomJoined>().match_id, bob.Take<SCMatchRoomJoined>().match_id);
        dan.Succeed<SCTreasureIslandEnterLand>(new CSTreasureIslandEnterLand());
        FillDisk(isFull: false);
    }

    [Fact]
    public void A_player_who_leaves_on_a_full_disk_keeps_nobody_waiting()
    {
        var (ann, bob) = (World.AddPlayer("Ann", static account => account.AtLevel(20)), World.AddPlayer("Bob", static account => account.AtLevel(20)));
        FillDisk();
        ann.Succeed<SCPairingInvite>(new CSPairingInvite { invitee_id = bob.OpenId });
        bob.Send(new CSPairingAnswer { inviter_id = ann.OpenId });
        ann.Take<SCPairingUpdate>();
        World.Run(2);
        // Bob leaves while nothing can be stored. Ann must still hear of it, and the failure must
        // reach Errors.
        bob.Send(new CSLogout());
        ann.Take<SCPairingQuit>();
        Assert.True(Errors.TryDequeue(out _));
        FillDisk(isFull: false);
    }

    /// <summary>An author has taken out all characters but the first. The computer players still have the others.</summary>
    [Fact]
    public void A_new_server_starts_and_finds_matches_without_the_characters_of_its_computer_players()
    {
        // The loader's table is shared, so the full one is put back in the finally block.
        // Otherwise later tests would find a single character.
        var (all, one) = (CharacterTable.Get()!, new CharacterTable());
        var rows = JsonNode.Parse(DataTableLoader.Instance.Texts.Read(all.GetLocalDataPath())!)!.AsArray();
        one.LoadDataFromText($"[{rows[0]!.ToJsonString()}]");
        DataTableLoader.Instance.SetTableData(one);
        try
        {
            var ann = World.AddPlayer("Ann");
            World.Server.Run(call => call.Raise(new MatchFound((int)GameMode.GM_21_BOUNTY_3V3, [new(ann.OpenId, 0)], 0)));
            Assert.All(ann.Take<SCMatchRoomJoined>().users, user => Assert.Equal(1u, user.character_id));
        }
        finally
        {
            DataTableLoader.Instance.SetTableData(all);
        }
    }

    /// <summary>
    /// Walks through the server's stored classes by reflection and lists the members whose values
    /// JSON would lose. A new stored class is checked without being named here.
    /// </summary>
    [Fact]
    public void No_two_stored_classes_share_a_kind_and_none_holds_what_would_not_come_back()
    {
        var stored = typeof(KivServer).Assembly.GetTypes().Where(type => type.IsDefined(typeof(StoredAttribute))).ToList();
        Assert.Distinct(stored.Select(type => type.GetCustomAttribute<StoredAttribute>()!.Kind));
        // Ends the recursion for classes that contain themselves, and keeps a shared class from
        // being reported twice.
        HashSet<Type> seen = [];
        Assert.Empty(stored.SelectMany(LostIn).ToList());

        IEnumerable<string> LostIn(Type type)
        {
            if (type.IsEnum || !seen.Add(type))
                return [];
            var within = (type.IsArray ? [type.GetElementType()!] : type.GenericTypeArguments).SelectMany(LostIn);
            // The members of a value tuple are fields, which System.Text.Json leaves out by
            // default, so (1, 2) would become {}.
            if (type.FullName!.StartsWith("System.ValueTuple"))
                return [$"{type} is stored empty: take a record"];
            // Types from elsewhere aren't taken apart, but their type arguments are: a
            // Dictionary<string, X> still leads to X.
            if (type.Assembly != typeof(KivServer).Assembly)
                return within;
            var kept = type.GetProperties().Where(property => !property.IsDefined(typeof(JsonIgnoreAttribute))).ToLookup(CanComeBack);
            var fields = type.GetRuntimeFields().Select(field => field.Name);
            // A property that can't be set is a loss only if it holds a value itself, which its
            // backing field shows. A computed one such as Total => A + B has none and passes.
            var holders = kept[false].Where(property => fields.Contains($"<{property.Name}>k__BackingField"));
            return holders.Concat<MemberInfo>(type.GetFields(BindingFlags.Instance | BindingFlags.Public))
                .Select(member => $"{type.Name}.{member.Name} needs a public setter")
                .Concat(within).Concat(kept[true].SelectMany(property => LostIn(property.PropertyType)));
        }

        // GetSetMethod finds public setters, init among them. JsonInclude lets the serializer use
        // one that isn't public.
        static bool CanComeBack(PropertyInfo property) => property.GetSetMethod() != null || property.IsDefined(typeof(JsonIncludeAttribute));
    }

    /// <summary>
    /// A failed start must give back what it had taken, so both folders are opened once more when
    /// the first server is gone.
    /// </summary>
    [Fact]
    public void A_second_server_on_the_same_data_or_port_says_so_and_holds_nothing()
    {
        var other = Path.Combine(Folder, "other");
        using (var first = new ServerThread(new ServerOptions(Folder)))
        {
            Assert.Contains("running already", Assert.Throws<ServerStartException>(() => new ServerThread(new ServerOptions(Folder))).Message);
            var samePort = new ServerOptions(other) { Address = new IPEndPoint(IPAddress.Loopback, first.Address.Port) };
            var error = Assert.Throws<ServerStartException>(() => new ServerThread(samePort));
            Assert.Contains($"{first.Address.Port}", error.Message);
            Assert.IsType<SocketException>(error.InnerException);
        }
        new ServerThread(new ServerOptions(Folder)).Dispose();
        new ServerThread(new ServerOptions(other)).Dispose();
    }

    [Fact]
    public void No_other_program_can_lock_the_accounts_of_a_running_server()
    {
        World.AddPlayer("Ann");
        Assert.Contains("locked", Assert.Throws<SqliteException>(() => Execute("CREATE TABLE x (y)")).Message);
    }

    /// <summary>
    /// Makes its changes before the refusal and the exception, so that a failure has something to
    /// take back. Texts other than "refuse" and "throw" succeed. A player named Bob must exist.
    /// </summary>
    [Handler]
    private static SCRedeemCoupon GiveToBob(Call call, CSRedeemCoupon request)
    {
        var bob = call.FindByNickname("Bob")!;
        call.Me.Inventory.Charge(EMoneyType.kVirir, 100);
        bob.PostMail(MailboxType.MBT_GIFT, new PbMail(), [new(Coins, 100)], call.Me);
        call.Data.Get<Party>().Size++;
        if (request.coupon == "long")
            call.Data.Get<Diary>().Text = new string('x', 100_000);
        call.Later(TimeSpan.FromSeconds(1), later => later.FindByNickname("Bob")!.Inventory.Grant(Coins, 1));
        Refusal.If(request.coupon == "refuse", EC_FRIEND_LIST_FULL);
        return request.coupon == "throw" ? throw new InvalidOperationException("A fault of the test's own.") : new();
    }

    /// <summary>
    /// File.ReadAllBytes doesn't share the file with writers, so on Windows it fails while the
    /// server has it open.
    /// </summary>
    private static byte[] ReadOpenFile(string path)
    {
        using var file = new FileStream(path, FileMode.Open, FileAccess.Read, FileShare.ReadWrite);
        var bytes = new byte[file.Length];
        file.ReadExactly(bytes);
        return bytes;
    }

    /// <summary>Allows the server's database no more pages than it has, and makes each change need more of them.</summary>
    private void FillDisk(bool isFull = true)
    {
        const BindingFlags inner = BindingFlags.Instance | BindingFlags.NonPublic;
        // A temporary trigger and max_page_count belong to one connection, so they are set on the
        // server's own, reached through its private fields. Renaming _database or _connection
        // breaks this.
        var database = typeof(KivServer).GetField("_database", inner)!.GetValue(World.Server)!;
        using var command = ((SqliteConnection)database.GetType().GetField("_connection", inner)!.GetValue(database)!).CreateCommand();
        // SQLite raises a limit below the current size to that size, so 1 means no growth. Free
        // pages could still take a small change, hence the extra row of 1,000,000 bytes.
        command.CommandText = !isFull ? "DROP TRIGGER ballast; PRAGMA max_page_count = 1000000" : """
            CREATE TEMP TRIGGER ballast BEFORE INSERT ON main.documents BEGIN INSERT INTO documents VALUES ('ballast', '', zeroblob(1000000)); END;
            PRAGMA max_page_count = 1
            """;
        command.ExecuteNonQuery();
    }

    private void Execute(string sql)
    {
        // Without pooling, Dispose really closes the file, and tests can replace it. The short
        // timeout saves the locking test from waiting the default 30 seconds.
        using var connection = new SqliteConnection($"Data Source={DatabaseFile};Pooling=false;Default Timeout=1");
        connection.Open();
        using var command = new SqliteCommand(sql, connection);
        command.ExecuteNonQuery();
    }

    [Stored("test-diary")]
    private sealed class Diary
    {
        public string Text { get; set; } = "";
    }

    [Stored("test-party", IsTransient = true)]
    private sealed class Party
    {
        public int Size { get; set; }
    }
}
