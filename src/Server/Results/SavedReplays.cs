namespace Kiv.Server.Results;

/// <summary>The replays that a player has saved, oldest first. One too many pushes the oldest out.</summary>
[Stored("replays")]
public sealed class SavedReplays
{
    private const int Capacity = 5, LargestInfo = 256 << 10, LargestFile = 4 << 20;
    private const string InfoPurpose = "replay-info", FilePurpose = "replay";

    public List<Entry> Entries { get; set; } = [];

    [Handler]
    private static SCFileUploadUrl Offer(Call call, CSFileUploadUrl request)
    {
        Refusal.Unless(request.file_upload_type == FileUploadType.FUT_REPLAY, EC_WRONG_ARGUMENT);
        var (info, file) = (FileStore.Reserve(call.Me, InfoPurpose, LargestInfo), FileStore.Reserve(call.Me, FilePurpose, LargestFile));
        return new() { upload_url = { FileStore.UrlOf(call, info), FileStore.UrlOf(call, file) } };
    }

    [Handler]
    private static SCFileUploadComplete Keep(Call call, CSFileUploadComplete request)
    {
        Refusal.Unless(request.file_upload_type == FileUploadType.FUT_REPLAY, EC_WRONG_ARGUMENT);
        Refusal.Unless(request.upload_url.Count == 2, EC_FILE_UPLOAD_REPLAY_NEED_TWO_URLS);
        var (info, file) = (FileStore.Keep(call.Me, InfoPurpose, request.upload_url[0]), FileStore.Keep(call.Me, FilePurpose, request.upload_url[1]));
        var entries = call.Me.Get<SavedReplays>().Entries;
        entries.Add(new Entry((int)call.Data.NextId("replay"), info, file));
        if (entries.Count > Capacity)
        {
            FileStore.Delete(call, entries[0].Info);
            FileStore.Delete(call, entries[0].File);
            entries.RemoveAt(0);
        }
        return new() { file_upload_type = request.file_upload_type };
    }

    [Listener]
    private static void Describe(Call call, LoggedIn login) => login.User.current_replay_upload_count = login.Account.Get<SavedReplays>().Entries.Count;

    /// <summary>A replay's number, and the ids of its two files.</summary>
    public sealed record Entry(int Id, string Info, string File);
}
