using System.Collections;
using Kiv.Client.Platform;

namespace Kiv.Client.WebImages;

/// <summary>
/// Transfers files by HTTP, outside the session. For an upload, the server sends an address, the client puts the file there, and then
/// reports it. A transfer continues after its screen has closed.
/// </summary>
public static class WebFileTransferManager
{
    private const int LargestDownload = 64 << 20;

    /// <param name="onCompleted">Receives whether the upload succeeded, and the address if the server sent one.</param>
    /// <param name="voiceLength">The length of a voice memo.</param>
    public static void UploadFile(FileUploadType uploadType, string filePath, Action<bool, string?> onCompleted, int voiceLength = 0)
    {
        if (filePath == "")
            return;
        byte[] bytes = [];
        if (WebPictures.TryOnDisk(() => bytes = File.ReadAllBytes(filePath)) && bytes.Length > 0)
            Upload(uploadType, bytes, voiceLength, (reply, url) => onCompleted.SafeInvoke(reply?.result == ErrorCode.EC_OK, url));
        else
            onCompleted.SafeInvoke(false, null);
    }

    public static void DownloadFile(string url, string filePath, Action<bool> onCompleted)
    {
        if (url != "")
            When(Web.Instance.GetFromServerAsync(url, LargestDownload), body =>
                onCompleted.SafeInvoke(body is { IsCompletedSuccessfully: true, Result.Length: > 0 } && WebPictures.WriteFile(filePath, body.Result)));
    }

    /// <param name="onCompleted">Receives the server's last reply and the address. The reply is null if the transfer itself failed.</param>
    internal static void Upload(
        FileUploadType type, byte[] bytes, int voiceLength, Action<SCFileUploadComplete?, string?> onCompleted, bool isGreeting = false)
    {
        var server = KivGameServerManager.Instance;
        server.SendFileUploadUrl(new CSFileUploadUrl { file_upload_type = type }, offer =>
        {
            if (offer is { result: ErrorCode.EC_OK, upload_url: [{ Length: > 0 } url, ..] })
                When(Web.Instance.PutToServerAsync(url, bytes), put => Complete(put is { IsCompletedSuccessfully: true, Result: true }, url));
            else
                onCompleted(offer.result == ErrorCode.EC_OK ? null : new SCFileUploadComplete { result = offer.result }, offer.upload_url.FirstOrDefault());
        });

        void Complete(bool hasArrived, string url)
        {
            var report = new CSFileUploadComplete { file_upload_type = type, upload_url = { url } };
            if (type == FileUploadType.FUT_VOICE)
                (report.voice_file_length, report.is_greeting) = (voiceLength, isGreeting);
            if (hasArrived)
                server.SendFileUploadComplete(report, reply => onCompleted(reply, url));
            else
                onCompleted(null, url);
        }
    }

    /// <summary>Runs the callback on the main thread in a later frame.</summary>
    internal static void When<T>(Task<T> task, Action<Task<T>> onEnded)
    {
        Host.Current.StartRoutine(Steps());

        IEnumerator Steps()
        {
            yield return Wait.Until(() => task.IsCompleted);
            onEnded(task);
        }
    }
}
