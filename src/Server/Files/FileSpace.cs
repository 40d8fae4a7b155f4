namespace Kiv.Server;

/// <summary>
/// A replay or picture has to go, since there is little space left for files. The feature to which it belongs deletes it.
/// </summary>
internal sealed record FileGivenUp(Account Owner, string Id);

/// <summary>
/// Frees space before all of it is used, so that players can always upload something: the address whose replays and pictures take the most
/// loses its oldest.
/// </summary>
public sealed class FileSpace
{
    private const double WarnFrom = 0.8, FreeFrom = 0.9, FreeTo = 0.85;

    private readonly List<Kept> _files = [];
    private string _next = "";
    private bool _hasWarned;

    /// <summary>How many bytes all files together may take.</summary>
    public long Limit { get; set; } = 8L << 30;

    /// <summary>A new file takes space.</summary>
    internal void Watch(Call call)
    {
        var (used, limit) = (FileStore.SpaceUsed(call), GetLimit(call));
        if (used > WarnFrom * limit && !_hasWarned)
        {
            _hasWarned = true;
            Debug.LogWarning($"Pictures and replays take {used >> 20} of {limit >> 20} MB. From {FreeFrom:P0} on, the address with the most loses its oldest.");
        }
        if (used > FreeFrom * limit)
            call.AfterCommit(() => call.Server.RunInBackground(Free));
    }

    /// <summary>On a small disk, the files can take less than <see cref="Limit"/>.</summary>
    private long GetLimit(Call call) => Math.Min(Limit, FileStore.SpaceUsed(call) + call.Data.GetRoom());

    private bool Free(Call call)
    {
        if (List(call))
            return true;
        // The disk gets the space back only after this call.
        var limit = GetLimit(call);
        while (_files.Count > 0 && FileStore.SpaceUsed(call) > FreeTo * limit)
        {
            if (!call.Server.HasTime)
                return true;
            var largest = _files.GroupBy(static file => file.Share).MaxBy(static share => share.Sum(static file => (long)file.Length))!;
            var oldest = largest.MinBy(static file => file.At)!;
            _files.Remove(oldest);
            call.Raise(new FileGivenUp(new Account(call, oldest.Owner), oldest.Id));
        }
        _files.Clear();
        _next = "";
        return false;
    }

    /// <summary>Finds the replays and pictures. Returns true if there may be more.</summary>
    private bool List(Call call)
    {
        var ids = call.Data.Keys<StoredFile>(_next, 200);
        foreach (var id in ids.TakeWhile(_ => call.Server.HasTime))
        {
            _next = id + ' ';
            if (FileStore.Find(call, id) is { IsKept: true, Expires: null, Purpose: Album.Purpose or SavedReplays.FilePurpose } file)
                _files.Add(new Kept(id, file.Owner, file.Share, file.Length, file.KeptAt));
        }
        return ids.Count > 0;
    }

    private sealed record Kept(string Id, string Owner, string Share, int Length, long At);
}
