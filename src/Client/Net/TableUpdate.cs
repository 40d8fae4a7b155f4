using Kiv.Tables;
using R3;

namespace Kiv.Client.Net;

public static class TableUpdate
{
    /// <summary>
    /// Each subscription asks the server whether the table is up to date, and emits whether a newer version has replaced its rows.
    /// </summary>
    public static Observable<bool> TryUpdateFile<T>(this DataTableLoader loader, T? table) where T : Table<T>
    {
        ArgumentNullException.ThrowIfNull(table);
        return Observable.Create<bool>(observer =>
            KivGameServerManager.Instance.SendCSSCCheckFile(table.GetServerFileName(), loader.GetEncryptionLocalFileHash<T>(), reply =>
            {
                observer.OnNext(Take(table, reply));
                observer.OnCompleted();
            }));
    }

    /// <summary>A request to bring the table up to date, which can be sent together with others.</summary>
    public static RequestEntry Check(TableDataBase table)
    {
        var request = new CSCheckFile { filename = table.GetServerFileName(), file_hash = EncryptionUtility.Sha256Sum(table.GetLocalFileBytes()) };
        return RequestEntry.Of<SCCheckFile>(request, reply => Take(table, reply));
    }

    /// <summary>Returns whether the reply contains a newer version, which then replaces the table's rows.</summary>
    private static bool Take(TableDataBase table, SCCheckFile reply)
    {
        if (reply.result != ErrorCode.EC_FILE_UPDATED)
            return false;
        try
        {
            return table.SaveLocalFileAndReloadData(GZip.ExtractString(reply.compressed_file_data ?? []));
        }
        catch (Exception error)
        {
            Debug.LogException(error);
            return false;
        }
    }
}
