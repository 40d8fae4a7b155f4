namespace Kiv.Client.Widgets;

public interface ISharedMessageBox
{
    /// <summary>Removes all waiting messages without running their actions.</summary>
    void Flush();

    /// <summary>Removes all waiting messages and releases the view.</summary>
    void Terminate();
}

/// <summary>All message boxes and notices that the game has used so far.</summary>
public sealed class SharedMessageBox : Singleton<SharedMessageBox>
{
    private readonly List<ISharedMessageBox> _boxes = [];
    private int _count;

    public static IReadOnlyList<ISharedMessageBox> All => Instance._boxes;

    /// <summary>The number of messages shown so far in all boxes.</summary>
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
