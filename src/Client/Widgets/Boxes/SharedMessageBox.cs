namespace Kiv.Client.Widgets;

public interface ISharedMessageBox
{
    /// <summary>Drops what waits without calling anybody's action.</summary>
    void Flush();

    /// <summary>Flushes and lets go of the view.</summary>
    void Terminate();
}

/// <summary>All message boxes and toasts that have been used.</summary>
public sealed class SharedMessageBox : Singleton<SharedMessageBox>
{
    private readonly List<ISharedMessageBox> _boxes = [];
    private int _count;

    public static IReadOnlyList<ISharedMessageBox> All => Instance._boxes;

    /// <summary>How much has been said in them so far.</summary>
    public static int Count => Instance._count;

    public static void Register(ISharedMessageBox singleton) => Instance._boxes.Add(singleton);

    public static void OnMessage() => Instance._count++;

    public static void Flush()
    {
        foreach (var box in All)
            box.Flush();
    }

    public static void Terminate()
    {
        foreach (var box in All)
            box.Terminate();
    }
}
