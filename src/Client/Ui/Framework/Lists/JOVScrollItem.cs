namespace Kiv.Client.Ui;

/// <summary>One record of a list. Screens derive classes from it for their rows' data.</summary>
public class JOVScrollItemData
{
    /// <summary>The <see cref="JOVScrollItem.ViewIndex"/> of the row that last showed this record.</summary>
    public int ViewIndex { get; set; }

    /// <summary>The record's index in the list. It is set after the row has shown the record.</summary>
    public int DataIndex { get; set; }

    /// <summary>An id that the screen can use as it likes.</summary>
    public int ContentsItemId { get; set; }

    /// <summary>What the record is about, or null. A click on the row counts although a new record about the same has replaced this one.</summary>
    public virtual object? Subject => ContentsItemId == 0 ? null : ContentsItemId;
}

/// <summary>
/// A row of a list, which shows one record. Rows are reused for other records, so each time they must set everything that they show.
/// </summary>
public abstract class JOVScrollItem : Component
{
    public string Identifier = "";

    /// <summary>The row's number, in the order in which the list created its rows.</summary>
    public int ViewIndex { get; internal set; }

    public int DataIndex { get; internal set; }

    /// <summary>The record that the row has shown last.</summary>
    internal JOVScrollItemData? Record { get; set; }

    /// <summary>False while the row isn't in use.</summary>
    public bool Active { get; internal set; }

    /// <summary>Runs once after the row was created. Attach event handlers here.</summary>
    public virtual void Init() { }

    /// <summary>Runs each time the row has to show a record, even if it is the same record as before.</summary>
    public virtual void RefreshItemView(JOVScrollItemData? itemData) { }
}

/// <summary>A row for records of a single class.</summary>
public abstract class JOVScrollItem<TData> : JOVScrollItem where TData : JOVScrollItemData
{
    /// <summary>The record that the row shows now. The handlers of the row's buttons use it.</summary>
    public TData Data { get; private set; } = null!;

    public sealed override void RefreshItemView(JOVScrollItemData? itemData) => Show(Data = (TData)itemData!);

    protected abstract void Show(TData data);
}
