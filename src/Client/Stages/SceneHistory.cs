namespace Kiv.Client.Stages;

/// <summary>A stage or screen in the history, with the data for returning to it.</summary>
internal sealed record HistoryMeta(IJOVUILayer SceneRef)
{
    public StageContext? SceneParams { get; set; }

    /// <summary>True if the entry is removed together with the one before it.</summary>
    public bool GroupedWithPrev { get; init; }

    public bool IgnoreGlobalBackBtnVisibility { get; init; }
    public Action? OpenImplHandler { get; init; }
    public Action? CloseImplHandler { get; init; }

    public GameStage? Stage => SceneRef as GameStage;
    public StageEnum StageType => Stage?.MyStage ?? StageEnum.kNone;

    /// <summary>Closes the screen. Returns false if the screen refuses. A stage has nothing to close.</summary>
    public bool Close()
    {
        if (SceneRef is not StageImpl screen)
            return true;
        CloseImplHandler.SafeInvoke();
        return CloseImplHandler != null || screen.Close();
    }

    public void Reopen()
    {
        if (OpenImplHandler != null)
            OpenImplHandler.SafeInvoke();
        else
            (SceneRef as StageImpl)?.Open(SceneParams);
    }
}

/// <summary>The stages and screens that the player has come through, with the oldest first.</summary>
internal sealed class SceneHistory : List<HistoryMeta>
{
    /// <summary>The first entry of the last group; null if the history is empty.</summary>
    public HistoryMeta? PeekLast() => Count == 0 ? null : this[LastGroup];

    public int IndexOf(StageEnum stage) => FindLastIndex(entry => entry.StageType == stage);

    public int LastStage => FindLastIndex(static entry => entry.Stage != null);

    /// <summary>Removes the last group and returns it.</summary>
    public List<HistoryMeta> PopLast()
    {
        var group = this[LastGroup..];
        RemoveRange(Count - group.Count, group.Count);
        return group;
    }

    /// <summary>Removes all entries after this one, and closes their screens.</summary>
    public void CloseThenPop(int stopIndex)
    {
        while (Count > stopIndex + 1)
            PopLast()[0].Close();
    }

    private int LastGroup => Math.Max(0, FindLastIndex(static entry => !entry.GroupedWithPrev));
}
