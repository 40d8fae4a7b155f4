namespace Kiv.Client.Stages;

/// <summary>A stage or screen in the history, with what it takes to come back to it.</summary>
internal sealed record HistoryMeta(IJOVUILayer SceneRef)
{
    public StageContext? SceneParams { get; set; }

    /// <summary>Popped together with the entry before it.</summary>
    public bool GroupedWithPrev { get; init; }

    public bool IgnoreGlobalBackBtnVisibility { get; init; }
    public Action? OpenImplHandler { get; init; }
    public Action? CloseImplHandler { get; init; }

    public GameStage? Stage => SceneRef as GameStage;
    public StageEnum StageType => Stage?.MyStage ?? StageEnum.kNone;

    /// <summary>False when the screen refuses. A stage has nothing to close.</summary>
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

/// <summary>The stages and screens that led here, the oldest first.</summary>
internal sealed class SceneHistory : List<HistoryMeta>
{
    /// <summary>The first entry of the last group.</summary>
    public HistoryMeta? PeekLast() => Count == 0 ? null : this[LastGroup];

    public int IndexOf(StageEnum stage) => FindLastIndex(entry => entry.StageType == stage);

    public int LastStage => FindLastIndex(static entry => entry.Stage != null);

    /// <summary>Takes the last group off.</summary>
    public List<HistoryMeta> PopLast()
    {
        var group = this[LastGroup..];
        RemoveRange(Count - group.Count, group.Count);
        return group;
    }

    /// <summary>Drops all above an entry, and closes the screens among them.</summary>
    public void CloseThenPop(int stopIndex)
    {
        while (Count > stopIndex + 1)
            PopLast()[0].Close();
    }

    private int LastGroup => Math.Max(0, FindLastIndex(static entry => !entry.GroupedWithPrev));
}
