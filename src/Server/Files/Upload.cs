using System.Buffers;
using System.Collections.Concurrent;
using System.Net;

namespace Kiv.Server;

/// <summary>The thread that writes uploads to the disk. On the server's own thread, players in a match would notice the wait.</summary>
internal sealed class DiskThread : IDisposable
{
    private readonly BlockingCollection<Action> _work = [];
    private readonly Thread _thread;

    public DiskThread()
    {
        _thread = new Thread(Loop) { Name = "Uploads", IsBackground = true };
        _thread.Start();
    }

    public void Add(Action work) => _work.Add(work);

    public void Dispose()
    {
        _work.CompleteAdding();
        _thread.Join();
        _work.Dispose();
    }

    private void Loop()
    {
        foreach (var work in _work.GetConsumingEnumerable())
            work.SafeInvoke();
    }
}

/// <summary>An upload that is being written to the disk while it arrives.</summary>
/// <param name="answer">Called on the server's thread when the file is stored or refused.</param>
internal sealed class Upload(KivServer server, string id, int length, Action<HttpStatusCode> answer) : IDisposable
{
    private readonly DiskThread _disk = server.Service<DiskThread>();
    private readonly string _purpose = server.Run(call => FileStore.Find(call, id)!.Purpose);
    private int _missing = length;
    private int _bytesHeld;

    // Only the disk thread uses these two.
    private FileStream? _file;
    private bool _hasFailed;

    public string Id => id;

    /// <summary>Everything has arrived, but may still wait for the disk.</summary>
    public bool IsComplete => _missing == 0;

    /// <summary>How many bytes wait for the disk.</summary>
    public int BytesHeld => _bytesHeld;

    public void Add(ReadOnlySpan<byte> arrived)
    {
        // PERF: new buffers would keep the garbage collector busy.
        var (count, part) = (Math.Min(arrived.Length, _missing), ArrayPool<byte>.Shared.Rent(arrived.Length));
        arrived[..count].CopyTo(part);
        _missing -= count;
        Interlocked.Add(ref _bytesHeld, count);
        Queue(() => Write(part, count));
        if (IsComplete)
            Queue(Finish);
    }

    /// <summary>Gives the upload up if it isn't complete.</summary>
    public void Dispose()
    {
        if (!IsComplete)
            Queue(Delete);
    }

    /// <summary>Lets the disk thread do this. If it fails, for example because the disk is full, the upload is refused.</summary>
    private void Queue(Action work) => _disk.Add(() =>
    {
        try
        {
            if (!_hasFailed)
                work();
        }
        catch (Exception error)
        {
            Debug.LogException(error);
            _hasFailed = true;
            Delete();
            server.Post(call => call.AfterCommit(() => answer(HttpStatusCode.InsufficientStorage)));
        }
    });

    private void Write(byte[] part, int count)
    {
        Interlocked.Add(ref _bytesHeld, -count);
        _file ??= FileStore.Create(server, id);
        _file.Write(part, 0, count);
        ArrayPool<byte>.Shared.Return(part);
    }

    private void Finish()
    {
        if (_purpose == Album.Purpose)
            Clean(_file!);
        _file!.Flush(flushToDisk: server.Options.WaitsForDisk);
        var (name, size) = (Path.GetFileName(_file.Name), (int)_file.Length);
        _file.Dispose();
        server.Post(call =>
        {
            var status = FileStore.Accept(call, id, name, size);
            call.AfterCommit(() => answer(status));
        });
    }

    private void Delete()
    {
        _file?.Dispose();
        if (_file != null)
            File.Delete(_file.Name);
    }

    private static void Clean(FileStream file)
    {
        var picture = new byte[file.Length];
        file.Position = 0;
        file.ReadExactly(picture);
        file.SetLength(0);
        file.Write(FileStore.Clean(Album.Purpose, picture));
    }
}
