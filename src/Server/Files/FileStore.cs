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

    /// <summary>Null if the file is kept for good.</summary>
    public long? Expires { get; set; }
}

/// <summary>
/// Files that clients upload and download by HTTP. An address can't be guessed, accepts one upload of a limited size, and is never used
/// again. Store ids instead of addresses: each client may reach the server by another name, and the port may change with every start.
/// </summary>
public static class FileStore
{
    public const int MaxLength = 16 << 20;

    private const string Folder = "/files/";
    private const int IdLength = 32;
    private const int MostReserved = 8;
    private const long TimeToUpload = 10 * 60;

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
        call.Data.Put(id, new StoredFile { Owner = owner.OpenId, Purpose = purpose, MaxLength = Math.Min(maxLength, MaxLength), Expires = expires });
        return id;
    }

    /// <summary>
    /// Keeps the file that was uploaded to this address, for a time or for good, and returns its id. Refuses everything but a new upload by
    /// the owner.
    /// </summary>
    public static string Keep(Account owner, string purpose, string? url, TimeSpan? lifetime = null)
    {
        var id = IdOf(url) ?? throw new Refusal(EC_FILE_UPLOAD_INVALID_URL);
        var file = Find(owner.Call, id);
        Refusal.Unless(file?.Owner == owner.OpenId && file.Purpose == purpose, EC_FILE_UPLOAD_INVALID_URL);
        Refusal.If(file.IsKept, EC_FILE_UPLOAD_ALREADY_EXIST);
        Refusal.Unless(file.IsUploaded, EC_FILE_UPLOAD_NO_PENDING);
        (file.IsKept, file.Expires) = (true, owner.Call.Now + (long?)lifetime?.TotalSeconds);
        return id;
    }

    public static StoredFile? Find(Call call, string id) => call.Data.Find<StoredFile>(id) is { } file && !(file.Expires <= call.Now) ? file : null;

    public static byte[]? Read(Call call, string id) =>
        Find(call, id) == null ? null : call.Data.Find<Content>(id)?.Bytes ?? call.Data.Find<TextualContent>(id)?.Bytes;

    /// <summary>Replaces the content of a reserved file, for example with a cleaned copy of a picture.</summary>
    public static void Write(Call call, string id, byte[] bytes)
    {
        (Find(call, id) ?? throw new Refusal(EC_FILE_NOT_FOUND)).IsUploaded = true;
        call.Data.Put(id, new Content { Bytes = bytes });
    }

    public static void Delete(Call call, string id)
    {
        if (call.Data.Find<StoredFile>(id) is { } file)
            new Account(call, file.Owner).Get<OwnFiles>().Ids.Remove(id);
        call.Data.Remove<StoredFile>(id);
        call.Data.Remove<Content>(id);
        call.Data.Remove<TextualContent>(id);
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
        _ => call.Data.HasRoomFor(length) ? HttpStatusCode.OK : HttpStatusCode.InsufficientStorage,
    };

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
        Sweep(call, "");
    }

    /// <summary>Deletes expired files. Each call checks only a part of them.</summary>
    private static void Sweep(Call call, string from)
    {
        const int atOnce = 200;
        var ids = call.Data.Keys<StoredFile>(from, atOnce + 1);
        foreach (var id in ids.Take(atOnce).Where(id => Find(call, id) == null))
            Delete(call, id);
        if (ids.Count > atOnce)
            call.Later(TimeSpan.FromSeconds(1), later => Sweep(later, ids[atOnce]));
        else
            call.Later(TimeSpan.FromMinutes(10), later => Sweep(later, ""));
    }

    /// <summary>The files that an account has reserved or keeps.</summary>
    [Stored("own-files")]
    private sealed class OwnFiles
    {
        public List<string> Ids { get; set; } = [];
    }

    [Stored("owners-known")]
    private sealed class OwnersKnown;

    [Stored("file-bytes")]
    private sealed class Content : RawDocument;

    /// <summary>The content of a file as earlier versions stored it.</summary>
    [Stored("file-content")]
    private sealed class TextualContent
    {
        public byte[] Bytes { get; set; } = [];
    }
}
