using System.Collections;
using System.Net;
using System.Net.Http.Headers;
using System.Text.Json;
using Kiv.Client.Platform;
using Kiv.Engine.Content.Packs;
using static Kiv.Client.Launch.EQdPatcherErrorCode;

namespace Kiv.Client.Launch;

/// <summary>
/// Compares the files of a patch list with those on this computer, and downloads the missing ones. Its routines do a little in each frame.
/// </summary>
internal sealed class QDPatcher(Uri address, PatchFolder folder)
{
    private const int LargestList = 4 << 20, BytesEachFrame = 1 << 20;
    private const float Patience = 30;

    private static readonly JsonSerializerOptions Json =
        new(JsonSerializerDefaults.Web) { RespectNullableAnnotations = true, RespectRequiredConstructorParameters = true };

    private readonly byte[] _buffer = new byte[64 << 10];

    public PatchList List { get; private set; } = new([]);

    /// <summary>The files that were missing at the last check and haven't been downloaded since.</summary>
    public List<PatchFile> Missing { get; } = [];

    public long BytesLeft => Missing.Sum(file => file.Size - folder.PartSize(file));

    /// <summary>True if an earlier download stopped in the middle of a file.</summary>
    public bool IsPaused => Missing.Exists(file => folder.PartSize(file) > 0);

    /// <summary>True if the last download was stopped or lost its connection.</summary>
    public bool IsStopped { get; private set; }

    /// <summary>Stops the download. The part that has arrived is kept, and <see cref="StartDownload"/> continues after it.</summary>
    public void StopDownload() => IsStopped = true;

    /// <summary>Opens the page that has the newest client.</summary>
    public void MoveToMarket() => Web.OpenPage(List.Build?.Url);

    public IEnumerable<string> GetFileList() => List.Files.Select(static file => file.Name);

    /// <summary>Returns the place of a downloaded file, or null if it isn't there.</summary>
    public string? GetFilePath(string name) =>
        Path.Combine(folder.Files, name.TrimStart('/')) is var path && GetFileList().Contains(name.TrimStart('/')) && File.Exists(path) ? path : null;

    /// <summary>Deletes everything that was downloaded.</summary>
    public void RemoveAllPatch()
    {
        folder.IsComplete = false;
        folder.RemoveAllBut([]);
    }

    public IEnumerator FetchList()
    {
        var body = Web.Instance.GetAsync(address.AbsoluteUri, LargestList);
        while (!body.IsCompleted)
            yield return null;
        List = JsonSerializer.Deserialize<PatchList>(body.GetAwaiter().GetResult(), Json) is { } list && list.Files.All(static file => file?.IsSound() == true)
            ? list
            : throw new PatchSystemException(CODE_WRONG_FORMAT);
    }

    /// <param name="onVerified">Gets the share of the files that has been read so far. If null, only the sizes are compared.</param>
    public IEnumerator CheckResource(Action<float>? onVerified)
    {
        Missing.Clear();
        foreach (var (index, file) in List.Files.Index())
        {
            if (onVerified == null)
            {
                if (!folder.Has(file, verify: false))
                    Missing.Add(file);
                continue;
            }
            // Read the file on another thread, because a large one takes longer than a frame.
            var reading = Task.Run(() => folder.Has(file, verify: true));
            while (!reading.IsCompleted)
                yield return null;
            if (!reading.GetAwaiter().GetResult())
                Missing.Add(file);
            onVerified((index + 1f) / List.Files.Length);
        }
        if (Missing.Count == 0)
            folder.RemoveAllBut(List.Files);
        folder.IsComplete = Missing.Count == 0;
    }

    public IEnumerator StartDownload(Action<long> onBytesLeft)
    {
        IsStopped = false;
        while (Missing is [var file, ..])
        {
            var others = BytesLeft - (file.Size - folder.PartSize(file));
            yield return Download(file, left => onBytesLeft(others + left));
            if (IsStopped)
                yield break;
            var taking = Task.Run(() => folder.TryTakePart(file));
            while (!taking.IsCompleted)
                yield return null;
            if (!taking.GetAwaiter().GetResult())
                throw new PatchSystemException(CODE_PATCH_FILES_CORRUPTION);
            Missing.RemoveAt(0);
        }
    }

    private IEnumerator Download(PatchFile file, Action<long> onBytesLeft)
    {
        // If the part is already complete, request its last byte again, because servers refuse a range that begins at the end.
        var from = Math.Clamp(folder.PartSize(file), 0, Math.Max(0, file.Size - 1));
        using var request = new HttpRequestMessage(HttpMethod.Get, new Uri(address, file.Name));
        request.Headers.Range = from > 0 ? new RangeHeaderValue(from, null) : null;
        var answering = Web.Instance.Client.SendAsync(request, HttpCompletionOption.ResponseHeadersRead);
        yield return Await(answering);
        if (!answering.IsCompleted)
            yield break;
        using var answer = answering.GetAwaiter().GetResult().EnsureSuccessStatusCode();
        using var body = answer.Content.ReadAsStreamAsync().GetAwaiter().GetResult();
        using var part = folder.OpenPart(file, answer.StatusCode == HttpStatusCode.PartialContent ? from : 0);
        for (var inFrame = 0; part.Position < file.Size && !IsStopped;)
        {
            var reading = body.ReadAsync(_buffer, 0, (int)Math.Min(_buffer.Length, file.Size - part.Position));
            if (!reading.IsCompleted || inFrame >= BytesEachFrame)
            {
                inFrame = 0;
                yield return null;
                yield return Await(reading);
            }
            var count = reading.IsCompletedSuccessfully ? reading.Result : 0;
            part.Write(_buffer, 0, count);
            (inFrame, IsStopped) = (inFrame + count, IsStopped || count == 0);
            onBytesLeft(file.Size - part.Position);
        }
    }

    private IEnumerator Await(Task task)
    {
        for (var left = Patience; !task.IsCompleted && !IsStopped; left -= Host.Current.Clock.UnscaledDelta)
        {
            if (left <= 0)
                throw new PatchSystemException(CODE_TIMEOUT);
            yield return null;
        }
    }
}
