namespace Kiv.Server;

/// <summary>Voice recordings: those sent with a chat line are kept for a day, and a profile's greeting for good.</summary>
internal static class VoiceMemos
{
    private const string Purpose = "voice";
    private const int LargestFile = 64 << 10, LongestSeconds = 10;

    /// <summary>The public id of a memo that the sender has recorded: the file port and the file's id. Null for any other file.</summary>
    public static string? PublicIdOf(Account sender, string fileId) =>
        FileStore.Find(sender.Call, fileId) is { Purpose: Purpose, IsKept: true } file && file.Owner == sender.OpenId
            ? $"{sender.Call.Server.FileServer.Port}-{fileId}"
            : null;

    [Listener]
    private static void Offer(Call call, UploadAsked asked)
    {
        if (asked.Type == FileUploadType.FUT_VOICE)
            asked.FileIds.Add(FileStore.Reserve(call.Me, Purpose, LargestFile));
    }

    [Listener]
    private static void Keep(Call call, UploadCompleted upload)
    {
        if (upload.Request.file_upload_type != FileUploadType.FUT_VOICE)
            return;
        Refusal.Unless(upload.Request is { upload_url.Count: 1, voice_file_length: >= 0 and <= LongestSeconds }, EC_WRONG_ARGUMENT);
        var isGreeting = upload.Request.is_greeting;
        Refusal.If(isGreeting && call.Me.IsMuted, EC_CANNOT_CREATE_ARTICLE_BY_BAN);
        var file = FileStore.Keep(call.Me, Purpose, upload.Request.upload_url[0], isGreeting ? null : TimeSpan.FromDays(1));
        if (isGreeting)
            SpokenGreeting.Replace(call.Me, file, upload.Request.voice_file_length);
        upload.Reply = new();
    }
}
