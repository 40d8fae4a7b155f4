namespace Kiv.Client.Models;

/// <summary>A "new" tag kept on the device. Once seen it stays seen, however often it is added.</summary>
internal static class StoredTag
{
    private const int Unseen = 0;
    private const int Seen = 1;

    public static bool IsUnseen(string key) => DeviceStore.Instance.GetInt(key, Seen) == Unseen;

    public static void Add(string key)
    {
        if (!DeviceStore.Instance.Has(key))
            DeviceStore.Instance.Set(key, Unseen);
    }

    public static void MarkSeen(string key)
    {
        if (DeviceStore.Instance.Has(key))
            DeviceStore.Instance.Set(key, Seen);
    }
}
