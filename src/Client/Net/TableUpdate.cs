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
                observer.OnNext(reply.result == ErrorCode.EC_FILE_UPDATED && Apply(table, reply.compressed_file_data ?? []));
                observer.OnCompleted();
            }));
    }

    private static bool Apply(TableDataBase table, byte[] packed)
    {
        try
        {
            return table.SaveLocalFileAndReloadData(GZip.ExtractString(packed));
        }
        catch (Exception error)
        {
            Debug.LogException(error);
            return false;
        }
    }
}
