using System.Net;
using System.Security.Cryptography;

namespace Kiv.Server;

/// <summary>A picture, replay or voice memo, or the space reserved for one.</summary>
[Stored("file")]
public sealed class StoredFile
{
    public string Owner { get; set; } = "";

    /// <summary>Names what the feature reserved the file for.</summary>
    public string Purpose { get; set; } = "";

    public int MaxLength { get; set; }
    public bool IsUploaded { get; set; }
    public bool IsKept { get; set; }

    /// <summary>0 for files that earlier versions kept.</summary>
    public long KeptAt { get; set; }

    /// <summary>Null if the file is kept for good.</summary>
    public long? Expires { get; set; }

    /// <summary>The name of the file in the folder. Its content never changes: a new content gets a new name.</summary>
    public string? Name { get; set; }

    public int Length { get; set; }

    /// <summary>The share of the space to which the length was added. See <see cref="Shares"/>.</summary>
    public string Share { get; set; } = "";
}

/// <summary>
/// Files that clients upload and download by HTTP. An address can't be guessed, accepts one upload of a limited size, and is never used
/// again. Store ids instead of addresses: each client may reach the server by another name, and the port may change with every start.
/// The contents are in a folder beside the database. They are written before the database names them, and deleted after it has forgotten them.
/// </summary>
public static class FileStore
{
    public const int MaxLength = 16 << 20;

    private const string Folder = "/files/";
    private const int IdLength = 32;
    private const int MostReserved = 8, MostKeptForTime = 20;
    private const long TimeToUpload = 10 * 60;
    private const long SpaceForShare = 1L << 30;

    /// <summary>
    /// Reserves space for one upload and returns the file's id. The space is freed after ten minutes unless the file is kept.
    /// </summary>
    public static string Reserve(Account owner, string purpose, int maxLength)
    {
        var (call, own) = (owner.Call, owner.Get<OwnFiles>().Ids);
        own.FindAll(old => Find(call, old) == null).ForEach(old => Delete(call, old));
        foreach (var old in own.FindAll(old => Find(call, old) is { IsKept: false }).SkipLast(MostReserved - 1))
            Delete(call, old);
        var id = RandomNumberGenerator.GetHexString(IdLength, lowercase: true);
        own.Add(id);
        var expires = call.Now + TimeToUpload;
        call.Data.Put(id, new StoredFile
        {
            Owner = owner.OpenId, Purpose = purpose, MaxLength = Math.Min(maxLength, MaxLength), Expires = expires, Share = owner.Share(),
        });
        return id;
    }

    /// <summary>
    /// Keeps the file that was uploaded to this address, for a time or for good, and returns its id. Refuses everything but a new upload by
    /// the owner. If the owner has too many files that are kept for a time, the oldest is deleted.
    /// </summary>
    public static string Keep(Account owner, string purpose, string? url, TimeSpan? lifetime = null)
    {
        var (call, id) = (owner.Call, IdOf(url) ?? throw new Refusal(EC_FILE_UPLOAD_INVALID_URL));
        var file = Find(call, id);
        Refusal.Unless(file?.Owner == owner.OpenId && file.Purpose == purpose, EC_FILE_UPLOAD_INVALID_URL);
        Refusal.If(file.IsKept, EC_FILE_UPLOAD_ALREADY_EXIST);
        Refusal.Unless(file.IsUploaded, EC_FILE_UPLOAD_NO_PENDING);
        (file.IsKept, file.KeptAt, file.Expires) = (true, call.Now, call.Now + (long?)lifetime?.TotalSeconds);
        foreach (var old in owner.Get<OwnFiles>().Ids.FindAll(old => Find(call, old) is { IsKept: true, Expires: not null }).SkipLast(MostKeptForTime))
            Delete(call, old);
        return id;
    }

    public static StoredFile? Find(Call call, string id) => call.Data.Find<StoredFile>(id) is { } file && !(file.Expires <= call.Now) ? file : null;

    /// <summary>Opens the file for reading. Returns null if it doesn't exist.</summary>
    public static Stream? Open(Call call, string id)
    {
        try
        {
            return Find(call, id) is { Name: { } name }
                ? new FileStream(PathOf(call.Server, name), FileMode.Open, FileAccess.Read, FileShare.Read | FileShare.Delete) : null;
        }
        catch (IOException)
        {
            return null;
        }
    }

    public static byte[]? Read(Call call, string id)
    {
        using var file = Open(call, id);
        if (file == null)
            return null;
        var bytes = new byte[file.Length];
        file.ReadExactly(bytes);
        return bytes;
    }

    /// <summary>Replaces the content of a reserved file. This waits for the disk, so it is only for small files.</summary>
    public static void Write(Call call, string id, byte[] bytes) =>
        SetContent(call, id, Find(call, id) ?? throw new Refusal(EC_FILE_NOT_FOUND), Save(call.Server, id, bytes), bytes.Length);

    public static void Delete(Call call, string id)
    {
        if (call.Data.Find<StoredFile>(id) is { } file)
        {
            new Account(call, file.Owner).Get<OwnFiles>().Ids.Remove(id);
            SetContent(call, id, file, null, 0);
        }
        call.Data.Remove<StoredFile>(id);
    }

    public static void DeleteAll(Account owner) => owner.Get<OwnFiles>().Ids.ToList().ForEach(id => Delete(owner.Call, id));

    /// <summary>The address at which the client that sent the request can upload or download the file.</summary>
    public static string UrlOf(Call call, string id) => UrlOf(call, call.Client, id);

    public static string UrlOf(Call call, Client viewer, string id) =>
        new UriBuilder("http", viewer.Session.Host, call.Server.FileServer.Port, Folder + id).ToString();

    /// <summary>The id at the end of an address or path, or null if there is none.</summary>
    public static string? IdOf(string? url) =>
        url?.Length >= Folder.Length + IdLength && url[..^IdLength].EndsWith(Folder, StringComparison.Ordinal) ? url[^IdLength..] : null;

    /// <summary>Returns OK if a file of this length may be uploaded under the id.</summary>
    internal static HttpStatusCode CheckUpload(Call call, string? id, long length) => (id == null ? null : Find(call, id)) switch
    {
        null => HttpStatusCode.NotFound,
        { IsUploaded: true } => HttpStatusCode.Conflict,
        var file when length > file.MaxLength => HttpStatusCode.RequestEntityTooLarge,
        var file => HasRoom(call, file, length) ? HttpStatusCode.OK : HttpStatusCode.InsufficientStorage,
    };

    /// <summary>
    /// What is stored of an upload. Cameras add notes to a picture that others mustn't see. Of a file that is no picture, nothing is left.
    /// </summary>
    internal static byte[] Clean(string? purpose, byte[] upload) => purpose == Album.Purpose ? Jpeg.Clean(upload) ?? [] : upload;

    /// <summary>Creates the file for a new content. Any thread may call this. Without a buffer, closing it can't fail on a full disk.</summary>
    internal static FileStream Create(KivServer server, string id)
    {
        var name = $"{id}.{RandomNumberGenerator.GetHexString(8, lowercase: true)}";
        return new(PathOf(server, name), FileMode.CreateNew, FileAccess.ReadWrite, FileShare.Read, bufferSize: 0);
    }

    /// <summary>Writes a content to the disk and returns the name of its file.</summary>
    internal static string Save(KivServer server, string id, byte[] bytes)
    {
        using var file = Create(server, id);
        file.Write(bytes);
        file.Flush(flushToDisk: server.Options.WaitsForDisk);
        return Path.GetFileName(file.Name);
    }

    /// <summary>Accepts an upload that is on the disk. Another one may have come first, or the space may be gone.</summary>
    internal static HttpStatusCode Accept(Call call, string id, string name, int length)
    {
        var status = CheckUpload(call, id, length);
        if (status == HttpStatusCode.OK)
            SetContent(call, id, Find(call, id)!, name, length);
        else
            DeleteContent(call, name);
        return status;
    }

    /// <summary>
    /// Earlier versions kept the contents in the database, which made each start slow. This moves them out one by one, so it can be cut off
    /// at any moment.
    /// </summary>
    internal static void LeaveDatabase(KivServer server)
    {
        Directory.CreateDirectory(server.FileFolder);
        while (server.Run(MoveOne))
        {
        }

        static bool MoveOne(Call call)
        {
            if (call.Data.Keys<Content>("", 1).Concat(call.Data.Keys<TextualContent>("", 1)).FirstOrDefault() is not { } id)
                return false;
            if (call.Data.Find<StoredFile>(id) is { } file && (call.Data.Find<Content>(id)?.Bytes ?? call.Data.Find<TextualContent>(id)?.Bytes) is { } bytes)
            {
                bytes = file.IsKept ? bytes : Clean(file.Purpose, bytes);
                file.Share = new Account(call, file.Owner).Share();
                SetContent(call, id, file, Save(call.Server, id, bytes), bytes.Length);
            }
            call.Data.Remove<Content>(id);
            call.Data.Remove<TextualContent>(id);
            return true;
        }
    }

    private static string PathOf(KivServer server, string name) => Path.Combine(server.FileFolder, name);

    /// <summary>How many bytes all files take.</summary>
    internal static long SpaceUsed(Call call) => call.Data.Get<Space>().Used;

    private static bool HasRoom(Call call, StoredFile file, long length) =>
        call.Data.Get<Space>().Used + length <= call.Server.Service<FileSpace>().Limit
        && call.Data.Get<Space>(file.Share).Used + length <= SpaceForShare && length <= call.Data.GetRoom();

    private static void SetContent(Call call, string id, StoredFile file, string? name, int length)
    {
        if (file.Name is { } old)
            DeleteContent(call, old);
        foreach (var share in (string[])["", file.Share])
        {
            var space = call.Data.Get<Space>(share);
            space.Used += length - file.Length;
            if (space.Used == 0)
                call.Data.Remove<Space>(share);
        }
        if (length > file.Length)
            call.Server.Service<FileSpace>().Watch(call);
        (file.Name, file.Length, file.IsUploaded) = (name, length, name != null);
    }

    private static void DeleteContent(Call call, string name) => call.AfterCommit(() => File.Delete(PathOf(call.Server, name)));

    [Listener]
    private static void Begin(Call call, ServerStarted started)
    {
        if (call.Data.Find<OwnersKnown>("") == null)
        {
            // Earlier versions didn't store lists of each owner's files, so this creates them.
            foreach (var (id, file) in call.Data.All<StoredFile>())
                call.Find(file.Owner)?.Get<OwnFiles>().Ids.Add(id);
            call.Data.Put("", new OwnersKnown());
        }
        Sweep(call);
        var left = new Queue<string>(Directory.GetFiles(call.Server.FileFolder).Select(static path => Path.GetFileName(path)));
        call.AfterCommit(() => call.Server.RunInBackground(DeleteLeftovers));

        // When a server is killed, it may leave files that the database doesn't name.
        bool DeleteLeftovers(Call part)
        {
            while (part.Server.HasTime && left.TryDequeue(out var name))
                if (part.Data.Find<StoredFile>(name.Split('.')[0])?.Name != name)
                    DeleteContent(part, name);
            return left.Count > 0;
        }
    }

    /// <summary>Deletes the files that have expired, now and every ten minutes.</summary>
    private static void Sweep(Call call)
    {
        var next = "";
        call.AfterCommit(() => call.Server.RunInBackground(DeleteExpired));
        call.Later(TimeSpan.FromMinutes(10), Sweep);

        bool DeleteExpired(Call part)
        {
            var ids = part.Data.Keys<StoredFile>(next, 200);
            foreach (var id in ids.TakeWhile(_ => part.Server.HasTime))
            {
                next = id + ' ';
                if (Find(part, id) == null)
                    Delete(part, id);
            }
            return ids.Count > 0;
        }
    }

    /// <summary>The files that an account has reserved or keeps.</summary>
    [Stored("own-files")]
    private sealed class OwnFiles
    {
        public List<string> Ids { get; set; } = [];
    }

    /// <summary>How many bytes the files of a share take. The key "" stands for all files.</summary>
    [Stored("space")]
    private sealed class Space
    {
        public long Used { get; set; }
    }

    [Stored("owners-known")]
    private sealed class OwnersKnown;

    [Stored("file-bytes")]
    private sealed class Content : RawDocument;

    /// <summary>The content of a file as still earlier versions stored it.</summary>
    [Stored("file-content")]
    private sealed class TextualContent
    {
        public byte[] Bytes { get; set; } = [];
    }
}
