/*
 * Keeps a player's saved replays as pairs of files in FileStore, with a list of entries that holds
 * their ids. An upload takes two steps: Offer reserves an id for each file, and once the upload is
 * complete, Keep takes both files over and adds an entry. The other listeners read this list to
 * fill in profiles and logins, or change it when a file is given up or players are deleted. An
 * entry and its two files belong together, so every removal goes through Delete.
 */
using System.Text;
using System.Text.Json;
using System.Text.Json.Nodes;

namespace Kiv.Server;

/// <summary>The replays that a player has saved, the oldest first. When there are too many, the oldest is deleted.</summary>
[Stored("replays")]
public sealed class SavedReplays
{
    /// <summary>
    /// The two sizes are the limits given to FileStore.Reserve: 64 &lt;&lt; 10 is 65,536 and 4
    /// &lt;&lt; 20 is 4,194,304.
    /// </summary>
    private const int Capacity = 5, LargestInfo = 64 << 10, LargestFile = 4 << 20;
    private const string InfoPurpose = "replay-info";
    internal const string FilePurpose = "replay";

    public List<Entry> Entries { get; set; } = [];

    public static void Delete(Account account, int id)
    {
        var entries = account.Get<SavedReplays>().Entries;
        // An unknown id is refused here, before a file is deleted, so a refused request changes
        // nothing.
        var entry = entries.Find(one => one.Id == id) ?? throw new Refusal(EC_FILE_UPLOAD_INVALID_INDEX);
        FileStore.Delete(account.Call, entry.Info);
        FileStore.Delete(account.Call, entry.File);
        entries.Remove(entry);
    }

    /// <summary>
    /// Without game_data nothing is listed, and the urls aren't even made, because ?. skips the
    /// arguments too.
    /// </summary>
    [Listener]
    private static void List(Call call, ProfileDescribed shown) => shown.Profile.game_data?.replay_list.AddRange(
        shown.Account.Get<SavedReplays>().Entries.Select(entry => new PbUserProfile.GameData.ReplayInfo
        {
            replay_id = entry.Id, replay_info_url = FileStore.UrlOf(call, entry.Info), replay_binary_url = FileStore.UrlOf(call, entry.File),
        }));

    [Listener]
    private static void Offer(Call call, UploadAsked asked)
    {
        // The description comes first and the replay second. Keep reads the urls in the same
        // order, so both must change together.
        if (asked.Type == FileUploadType.FUT_REPLAY)
            asked.FileIds.AddRange([FileStore.Reserve(call.Me, InfoPurpose, LargestInfo), FileStore.Reserve(call.Me, FilePurpose, LargestFile)]);
    }

    [Listener]
    private static void Keep(Call call, UploadCompleted upload)
    {
        if (upload.Request is not { file_upload_type: FileUploadType.FUT_REPLAY } request)
            return;
        // The two urls are read by index below, so any other number is refused first.
        Refusal.Unless(request.upload_url.Count == 2, EC_FILE_UPLOAD_REPLAY_NEED_TWO_URLS);
        var info = FileStore.Keep(call.Me, InfoPurpose, request.upload_url[0]);
        var file = FileStore.Keep(call.Me, FilePurpose, request.upload_url[1]);
        var entries = call.Me.Get<SavedReplays>().Entries;
        entries.Add(new Entry((int)call.Data.NextId("replay"), info, file));
        // One replay is added at a time, so deleting one is enough: the sixth makes the count 6,
        // and entries[0], the oldest, goes. If Capacity is lowered, longer lists don't shrink,
        // since each upload still adds one and deletes one.
        if (entries.Count > Capacity)
            Delete(call.Me, entries[0].Id);
        upload.Reply = new();
    }

    [Listener]
    private static void GiveUp(Call call, FileGivenUp given)
    {
        // Only the id of the replay itself is compared, not that of its description. A match
        // deletes both files and the entry, and other ids are ignored.
        if (given.Owner.Get<SavedReplays>().Entries.Find(entry => entry.File == given.Id) is { } replay)
            Delete(given.Owner, replay.Id);
    }

    [Listener]
    private static void Describe(Call call, LoggedIn login) => login.User.current_replay_upload_count = login.Account.Get<SavedReplays>().Entries.Count;

    /// <summary>Removes the names of deleted players from the replays' descriptions, which hold all names that a replay shows.</summary>
    [Listener]
    private static void Forget(Call call, TracesRemoved removed)
    {
        // The descriptions are read as bytes, so the ids are turned into UTF-8 once and can be
        // searched for without decoding each file.
        var ids = removed.DeletedIds.Select(Encoding.UTF8.GetBytes).ToList();
        foreach (var entry in removed.Account.Get<SavedReplays>().Entries)
        {
            // PERF: searching for the ids is much faster than parsing the description.
            if (FileStore.Read(call, entry.Info) is { } info && ids.Exists(id => info.AsSpan().IndexOf(id) >= 0)
                && Without(removed.DeletedIds, info) is { } changed)
            {
                // Each call rewrites at most one description and then reports that it is
                // unfinished. When the event comes again, Without returns null for the
                // descriptions already done, so the search moves on to the next one.
                FileStore.Write(call, entry.Info, changed);
                removed.IsUnfinished = true;
                return;
            }
        }
    }

    /// <summary>
    /// Returns the description without these players, or null if it doesn't name them. Clients write the
    /// descriptions, so this one may contain anything.
    /// </summary>
    private static byte[]? Without(HashSet<string> openIds, byte[] description)
    {
        try
        {
            var replay = JsonNode.Parse(description);
            var seats = replay?["SlotDatas"]?.AsArray()
                .Where(slot => openIds.Contains((string?)slot?["PlatformId"] ?? "") && (string?)slot?["Nickname"] != AccountDeleted.FormerName).ToList() ?? [];
            // The match results are compared by nickname, so the old names must be collected
            // before the seats are overwritten below. A seat without a nickname adds null, which
            // the loop skips.
            var names = seats.Select(static seat => (string?)seat!["Nickname"]).ToHashSet();
            foreach (var result in replay?["MatchResultToken"]?["results"]?.AsArray() ?? [])
            {
                if ((string?)result?["nickname"] is { } name && names.Contains(name))
                    result["nickname"] = AccountDeleted.FormerName;
            }
            foreach (var seat in seats)
            {
                seat!["Nickname"] = AccountDeleted.FormerName;
                seat["ClubName"] = null;
                seat["UploadedPicture"] = "";
                seat["ProfileImageIndex"] = Profile.PlainImage;
            }
            return seats.Count == 0 ? null : Encoding.UTF8.GetBytes(replay!.ToJsonString());
        }
        catch (Exception error) when (error is JsonException or InvalidOperationException or ArgumentException)
        {
            // Broken JSON, or a value of another kind than expected, such as an object instead of
            // a list, counts as naming nobody. The file then stays as it is, and Forget goes on
            // with the next replay.
            return null;
        }
    }

    /// <summary>A replay's number, and the ids of its two files: the description and the replay itself.</summary>
    public sealed record Entry(int Id, string Info, string File);
}
