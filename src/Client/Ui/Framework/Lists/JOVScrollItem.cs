namespace Kiv.Client.Ui;

/// <summary>One record of a list. Screens derive their rows' data from it.</summary>
public class JOVScrollItemData
{
    /// <summary>The <see cref="JOVScrollItem.ViewIndex"/> of the row that last showed this record.</summary>
    public int ViewIndex { get; set; }

    /// <summary>The record's place in the list, written after the row has shown it.</summary>
    public int DataIndex { get; set; }

    /// <summary>Free for the screen.</summary>
    public int ContentsItemId { get; set; }
}

/// <summary>Shows one record. A row is used again for other records, so it must set everything it shows each time.</summary>
public abstract class JOVScrollItem : Component
{
    public string Identifier = "";

    /// <summary>Counts the rows of a list in the order they were made.</summary>
    public int ViewIndex { get; internal set; }

    public int DataIndex { get; internal set; }

    /// <summary>False while the row waits to be used again.</summary>
    public bool Active { get; internal set; }

    /// <summary>Once, after the row was made: the place to attach handlers.</summary>
    public virtual void Init() { }

    /// <summary>Each time the row gets a record to show, also when it is the same again.</summary>
    public virtual void RefreshItemView(JOVScrollItemData? itemData) { }
}

/// <summary>A row whose records are all of one class.</summary>
public abstract class JOVScrollItem<TData> : JOVScrollItem where TData : JOVScrollItemData
{
    /// <summary>The record shown now, for the handlers of the row's buttons.</summary>
    public TData Data { get; private set; } = null!;

    public sealed override void RefreshItemView(JOVScrollItemData? itemData) => Show(Data = (TData)itemData!);

    protected abstract void Show(TData data);
}
