/*
 * Tests the server's file storage over plain HTTP: a message or FileStore reserves an address, a
 * PUT fills it, a GET reads it, and FileStore.Keep ties the file to its owner. The tests steer the
 * World of the base class: World.Network.Caller decides which address later connections come from,
 * World.Run lets the server work, and World.MoveClock ages what is stored. The limits on space,
 * speed and count are tested by what can still be downloaded, by the stored entries and by the
 * files in the folder on disk. The handler at the end gives the tests an address with a known
 * owner, purpose and size limit.
 */
using System.Net;
using System.Text;
using Microsoft.Data.Sqlite;

namespace Kiv.Server.Tests;

public sealed class FileTests : ServerTest
{
    /// <summary>
    /// GiveAddress reserves this many bytes. The first test sends exactly 600,000 bytes, which fit,
    /// and 600,001, which don't.
    /// </summary>
    private const int Limit = 600_000;

    /// <summary>
    /// Single throws if there is no such folder or more than one, so this works only once the
    /// server has made its one folder.
    /// </summary>
    private string FileFolder => Directory.GetDirectories(Folder, "files-*").Single();

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public async Task An_address_takes_one_upload_of_a_limited_size(bool overSockets)
    {
        // The server on real sockets runs on its own thread and has to be told of this class, or
        // nobody there would answer CSQuestionnarieUrl. Without sockets, thread stays null and the
        // World serves.
        using var thread = overSockets ? new ServerThread(new ServerOptions(Folder) { MoreHandlers = [GetType()] }) : null;
        // A proxy set on the machine must not come between the test and its local server.
        using var http = overSockets ? new HttpClient(new SocketsHttpHandler { UseProxy = false }) : new HttpClient(World.Http);
        // The client connects by the name localhost because the address handed out is expected to
        // carry the host name the client used. The StartsWith check below relies on that.
        using var ann = thread == null ? World.Connect() : new(new SocketNetwork(), TimeProvider.System, thread.Address with { Host = "localhost" }, Nap);
        ann.Signup("ann", "Ann");
        var url = ann.Succeed<SCQuestionnarieUrl>(new CSQuestionnarieUrl()).url;
        var bytes = new byte[Limit];
        // The fixed seed gives the same bytes on each run, and varied bytes show a lost or swapped
        // block that zeros would hide.
        new Random(1).NextBytes(bytes);

        Assert.StartsWith(overSockets ? "http://localhost:" : "http://127.0.0.1:", url);
        Assert.Equal(HttpStatusCode.NotFound, (await http.GetAsync(url)).StatusCode);
        // The last 32 characters of an address are the file's id. Replacing them gives an address
        // of the right form that was never reserved.
        Assert.Equal(HttpStatusCode.NotFound, await Put(url[..^32] + new string('0', 32), bytes));
        // The order matters: the refused upload must not use up the address, as the next PUT still
        // succeeds. After that one the address is taken, and the final GET shows that the third
        // PUT changed nothing.
        Assert.Equal(HttpStatusCode.RequestEntityTooLarge, await Put(url, [.. bytes, 0]));
        Assert.Equal(HttpStatusCode.OK, await Put(url, bytes));
        Assert.Equal(HttpStatusCode.Conflict, await Put(url, [1]));
        Assert.Equal(bytes, await http.GetByteArrayAsync(url));

        async Task<HttpStatusCode> Put(string address, byte[] body) => (await http.PutAsync(address, new ByteArrayContent(body))).StatusCode;

        static void Nap() => Thread.Sleep(1);
    }

    [Fact]
    public void Idle_strangers_stop_neither_an_upload_that_runs_nor_the_next_request()
    {
        var url = new Uri(World.AddPlayer("Ann").Succeed<SCQuestionnarieUrl>(new CSQuestionnarieUrl()).url);
        var bait = new Uri(World.AddPlayer("Troll").Succeed<SCQuestionnarieUrl>(new CSQuestionnarieUrl()).url);
        // Two bytes are announced and one is sent, so this upload stays open while the strangers
        // arrive.
        var upload = Open($"PUT {url.AbsolutePath} HTTP/1.1\r\nContent-Length: 2\r\n\r\nh");
        World.Network.Caller = IPAddress.Parse("192.0.2.1");
        // Three kinds of stranger take turns: i = 0 never ends its request line, i = 1 asks
        // properly but never reads the answer, and i = 2 leaves an upload one byte short.
        for (var i = 0; i < 500; i++)
            Open(i % 3 == 0 ? "GET" : i % 3 == 1 ? "GET / HTTP/1.1\r\n\r\n" : $"PUT {bait.AbsolutePath} HTTP/1.1\r\nContent-Length: 2\r\n\r\nh");
        World.Network.Caller = IPAddress.Loopback;
        upload.Send("i"u8);
        World.Run();
        // The body was complete with "hi". What comes after the announced length must not get into
        // the file, which the download below checks.
        upload.Send("This is too much."u8);
        Assert.StartsWith("HTTP/1.1 200", Answer(upload));
        Assert.EndsWith("\r\n\r\nhi", Answer(Open($"GET {url.AbsolutePath} HTTP/1.1\r\n\r\n")));

        // The upload is written on another thread, so this waits in real time.
        string Answer(IStreamLink link)
        {
            var (answer, length) = (new byte[1000], 0);
            // Receive gives 0 as long as nothing has arrived, so each round runs the server once
            // and tries again, for 20 seconds at most.
            Assert.True(SpinWait.SpinUntil(() =>
            {
                World.Run();
                return (length = link.Receive(answer)) > 0;
            }, TimeSpan.FromSeconds(20)));
            // A second read adds what is waiting behind the first part, such as a body sent
            // separately from its headers.
            return Encoding.ASCII.GetString(answer, 0, length + link.Receive(answer.AsSpan(length)));
        }

        IStreamLink Open(string text)
        {
            var link = World.Network.Connect(url.Host, url.Port);
            link.Send(Encoding.ASCII.GetBytes(text));
            World.Run();
            return link;
        }
    }

    [Fact]
    public async Task Downloads_leave_room_on_the_line_and_each_address_gets_its_part()
    {
        using var http = new HttpClient(World.Http);
        var ann = World.AddPlayer("Ann");
        // The file has 8 MiB, far more than GiveAddress allows, so the test reserves it directly
        // with FileStore.
        var url = new Uri(With(ann, account => FileStore.UrlOf(account.Call, account.Client!, FileStore.Reserve(account, "replay", 8 << 20))));
        Assert.Equal(HttpStatusCode.OK, (await http.PutAsync(url, new ByteArrayContent(new byte[8 << 20]))).StatusCode);
        World.Network.Caller = IPAddress.Parse("192.0.2.1");
        // ToList opens the 15 connections now. Select alone would wait until the first read, when
        // Caller has already changed.
        var crowd = Enumerable.Range(0, 15).Select(_ => Download()).ToList();
        World.Network.Caller = IPAddress.Parse("192.0.2.2");
        var honest = Download();
        World.Network.Caller = IPAddress.Loopback;
        var local = Download();
        var (others, own, near) = (0, 0, 0);
        // 180 steps of 1/60 second make 3 seconds, hence the division by 3.0 below.
        for (var i = 0; i < 180; i++)
        {
            World.Run(1 / 60.0);
            others += crowd.Sum(Read);
            own += Read(honest);
            near += Read(local);
        }
        // All remote downloads together get about 1 MiB a second, give or take a tenth.
        Assert.InRange((others + own) / 3.0, 0.9 * (1 << 20), 1.1 * (1 << 20));
        // The line is shared by address and not by connection: the single download gets about
        // half, where an equal share among 16 connections would be only a sixteenth.
        Assert.InRange(own / 3.0, 0.45 * (1 << 20), 0.55 * (1 << 20));
        // The host's own program isn't on the line.
        Assert.True(near > 8 << 20);

        IStreamLink Download()
        {
            var link = World.Network.Connect(url.Host, url.Port);
            link.Send(Encoding.ASCII.GetBytes($"GET {url.AbsolutePath} HTTP/1.1\r\n\r\n"));
            return link;
        }

        static int Read(IStreamLink link)
        {
            // Reads until nothing is waiting, so each call returns all that arrived since the last
            // one.
            var (sum, buffer) = (0, new byte[64 << 10]);
            for (int length; (length = link.Receive(buffer)) > 0;)
                sum += length;
            return sum;
        }
    }

    [Fact]
    public async Task Before_all_space_is_used_the_address_with_the_most_loses_its_oldest_replays()
    {
        using var http = new HttpClient(World.Http);
        // There is room for 50 files of 1000 bytes, while the test saves 1 + 20 * 4 + 2 = 83.
        World.Server.Service<FileSpace>().Limit = 50_000;
        var ann = World.AddPlayer("Ann");
        // Ann's first file is the oldest of all. If age alone decided, it would be the first to
        // go.
        var honest = await Save(ann, 1);
        World.Network.Caller = IPAddress.Parse("192.0.2.1");
        var crowd = Enumerable.Range(0, 20).Select(number => World.AddPlayer($"Troll{number}")).ToList();
        foreach (var troll in crowd)
        {
            // Moving the clock gives each troll's replays a later time than those of the one
            // before, so it is clear which are the oldest.
            World.MoveClock(TimeSpan.FromSeconds(1));
            await Save(troll, 4);
            World.Run(0.5);
        }
        await Save(ann, 2);
        var left = crowd.ConvertAll(troll => With(troll, static account => account.Get<SavedReplays>().Entries.Count));
        // The first troll has lost all four replays and the last one none.
        Assert.Equal((0, 4), (left[0], left[^1]));
        Assert.Equal(3, With(ann, static account => account.Get<SavedReplays>().Entries.Count));
        Assert.NotNull(World.Server.Run(call => FileStore.Find(call, honest)));

        async Task<string> Save(ProtocolClient player, int count)
        {
            var id = "";
            for (var i = 0; i < count; i++)
            {
                // The id is assigned within the call, so that the address and the id returned
                // belong to the same reservation.
                var url = With(player, account => FileStore.UrlOf(account.Call, account.Client!, id = FileStore.Reserve(account, "replay", 1000)));
                Assert.Equal(HttpStatusCode.OK, (await http.PutAsync(url, new ByteArrayContent(new byte[1000]))).StatusCode);
                // An upload alone is not yet a saved replay: Keep claims the file for the player,
                // and its result goes into the entry that the test counts later.
                World.Server.Run(call => new Account(call, player.OpenId).Get<SavedReplays>().Entries.Add(
                    new(i, "", FileStore.Keep(new Account(call, player.OpenId), "replay", url))));
            }
            return id;
        }
    }

    [Fact]
    public async Task Only_its_owner_keeps_a_file_and_what_nobody_keeps_goes()
    {
        var (ann, bob) = (World.AddPlayer("Ann"), World.AddPlayer("Bob"));
        using var http = new HttpClient(World.Http);
        var (kept, left) = (Reserve(), Reserve());
        // Nothing has been uploaded yet, so even the owner can't keep the file.
        Assert.Equal(EC_FILE_UPLOAD_NO_PENDING, Assert.Throws<Refusal>(() => Keep(ann)).Code);
        await http.PutAsync(kept, new ByteArrayContent([1]));
        await http.PutAsync(left, new ByteArrayContent([2]));
        // By now the upload is there, so the refusal is due to the player, who isn't the owner.
        Assert.Equal(EC_FILE_UPLOAD_INVALID_URL, Assert.Throws<Refusal>(() => Keep(bob)).Code);
        Keep(ann);

        World.MoveClock(TimeSpan.FromHours(1));
        Assert.Equal([1], await http.GetByteArrayAsync(kept));
        Assert.Equal(HttpStatusCode.NotFound, (await http.GetAsync(left)).StatusCode);
        for (var i = 0; i < 20; i++)
            Reserve();
        // One document is the kept file. Of the 20 new reservations only 8 remain, so asking again
        // and again can't pile them up.
        Assert.Equal(1 + 8, World.Server.Run(call => call.Data.Keys<StoredFile>().Count));

        string Reserve() => ann.Succeed<SCQuestionnarieUrl>(new CSQuestionnarieUrl()).url;

        string Keep(ProtocolClient player) => With(player, one => FileStore.Keep(one, "test", kept));
    }

    [Fact]
    public async Task Files_survive_the_move_out_of_the_database_and_others_are_cleared_away()
    {
        var ann = World.AddPlayer("Ann");
        using var http = new HttpClient(World.Http);
        // Each id stands for one old form of the content: raw bytes cast to text under
        // 'file-bytes', and Base64 within JSON under 'file-content'. Both hold the bytes FF 00 FE.
        var ids = (string[])[new('a', 32), new('b', 32)];
        World.Stop();
        // The server is stopped while the test writes to its database. Without pooling, disposing
        // the connection really closes the file before the server opens it again.
        using (var database = new SqliteConnection($"Data Source={Path.Combine(Folder, "server.db")};Pooling=false"))
        {
            database.Open();
            using var command = database.CreateCommand();
            // This is what earlier versions stored.
            command.CommandText = string.Concat(ids.Select(id =>
                $$"""INSERT INTO documents VALUES ('file', '{{id}}', '{"Owner":"{{ann.OpenId}}","Purpose":"picture","IsUploaded":true,"IsKept":true}');"""))
                + $$"""
                INSERT INTO documents VALUES ('file-bytes', '{{ids[0]}}', CAST(x'FF00FE' AS TEXT));
                INSERT INTO documents VALUES ('file-content', '{{ids[1]}}', '{"Bytes":"/wD+"}');
                """;
            command.ExecuteNonQuery();
        }
        // An earlier start was killed just after it had written this file.
        var leftover = Path.Combine(FileFolder, $"{ids[0]}.00000000");
        // The name begins with an id that is about to be moved, but the content differs. The
        // server must neither serve this byte nor leave the file behind.
        File.WriteAllBytes(leftover, [1]);
        World.Start();
        // UrlOf needs a client that is online, which Online.First() finds below.
        World.Connect().Login(ann.OpenId);
        World.Run(0.1);

        foreach (var id in ids)
            Assert.Equal([0xFF, 0x00, 0xFE], await http.GetByteArrayAsync(World.Server.Run(call => FileStore.UrlOf(call, World.Server.Online.First(), id))));
        // One file for each id is left.
        Assert.Equal(2, Directory.GetFiles(FileFolder).Length);
        Assert.False(File.Exists(leftover));
    }

    [Fact]
    public async Task Twenty_voice_memos_of_a_player_are_kept()
    {
        var ann = World.AddPlayer("Ann");
        using var http = new HttpClient(World.Http);
        var urls = new List<string>();
        // Two more than the twenty that are kept, so the memos 0 and 1 have to go.
        for (var i = 0; i < 22; i++)
        {
            urls.Add(ann.Succeed<SCFileUploadUrl>(new CSFileUploadUrl { file_upload_type = FileUploadType.FUT_VOICE }).upload_url[0]);
            await http.PutAsync(urls[i], new ByteArrayContent([(byte)i]));
            // The memo counts as the player's only after this message, so the upload has to come
            // first.
            ann.Succeed<SCFileUploadComplete>(new CSFileUploadComplete { file_upload_type = FileUploadType.FUT_VOICE, upload_url = { urls[i] } });
        }
        var left = new List<HttpStatusCode>();
        foreach (var url in urls)
            left.Add((await http.GetAsync(url)).StatusCode);
        Assert.Equal([HttpStatusCode.NotFound, HttpStatusCode.NotFound, .. Enumerable.Repeat(HttpStatusCode.OK, 20)], left);
        // Memos that are dropped also leave the disk and don't just lose their address.
        Assert.Equal(20, Directory.GetFiles(FileFolder).Length);
    }

    /// <summary>
    /// Answers for the tests above. The purpose "test" is the same that the tests pass to
    /// FileStore.Keep.
    /// </summary>
    [Handler]
    private static SCQuestionnarieUrl GiveAddress(Call call, CSQuestionnarieUrl request) =>
        new() { url = FileStore.UrlOf(call, FileStore.Reserve(call.Me, "test", Limit)) };
}
