namespace Kiv.Client.Ui;

/// <summary>The selected category of each tab on a screen.</summary>
public interface ICategorySelection
{
    void SetIndex(int index);
    void SetPrevtIndex(int index);
    int GetIndex();
    int GetPrevIndex();
    void Reset(bool includeEvent);

    /// <summary>Builds the rows of the categories again.</summary>
    void RefreshCategory(Action<JOVScrollItemData>? categoryClickEvent);

    /// <summary>Redraws the content of the selected category.</summary>
    void RefreshViewInCategory(bool includeEvent);

    List<JOVScrollItemData>? GetCategoryList();
}

/// <summary>A tab with its current and its previous category. Derived classes override only the methods that they need.</summary>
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
