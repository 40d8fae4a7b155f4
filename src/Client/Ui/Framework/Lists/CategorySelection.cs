namespace Kiv.Client.Ui;

/// <summary>What a screen keeps for each of its tabs that has categories of its own.</summary>
public interface ICategorySelection
{
    void SetIndex(int index);
    void SetPrevtIndex(int index);
    int GetIndex();
    int GetPrevIndex();
    void Reset(bool includeEvent);

    /// <summary>Rebuilds the rows of the categories.</summary>
    void RefreshCategory(Action<JOVScrollItemData>? categoryClickEvent);

    /// <summary>Redraws what the current category holds.</summary>
    void RefreshViewInCategory(bool includeEvent);

    List<JOVScrollItemData>? GetCategoryList();
}

/// <summary>A tab with its current and previous category. A tab's own class overrides what it has a use for.</summary>
public class CategorySelection<T1, T2> : ICategorySelection where T1 : struct where T2 : struct
{
    public T1 Category { get; set; }
    public T2 Select { get; set; }
    public T2 PrevSelect { get; set; }

    public virtual void SetIndex(int index) { }

    public virtual void SetPrevtIndex(int index) { }

    public virtual int GetIndex() => 0;

    public virtual int GetPrevIndex() => 0;

    public virtual void Reset(bool includeEvent) => Select = PrevSelect = default;

    public virtual void RefreshCategory(Action<JOVScrollItemData>? categoryClickEvent) { }

    public virtual void RefreshViewInCategory(bool includeEvent) { }

    public virtual List<JOVScrollItemData>? GetCategoryList() => null;
}
