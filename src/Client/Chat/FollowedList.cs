namespace Kiv.Client.Chat;

/// <summary>
/// A list that scrolls to each new row. After the player has scrolled back, a new row only shows the button that leads to the end.
/// </summary>
public sealed class FollowedList
{
    private const int MostRows = 2000;

    public readonly ProxyData.ItemDataListField Rows = new();
    public readonly ProxyData.ButtonField GoToLastLine = new();
    public readonly ProxyData.BoolField ShowGoToLastLine = new();

    private bool _isScrollLock, _isKeepPositionScroll;

    /// <summary>
    /// True when the list has grown so long that it should be filled again from the shorter history. False while the player reads older
    /// lines, which would vanish.
    /// </summary>
    public bool IsFull => Rows.Value!.Count > MostRows && !_isKeepPositionScroll;

    public FollowedList() => (Rows.OnScrollPosChanged, GoToLastLine.Value) = (OnScrolled, () => Append([], follows: true));

    public void Replace(IEnumerable<JOVScrollItemData> rows)
    {
        Rows.Value!.Clear();
        Append(rows, follows: true);
    }

    public void Append(IEnumerable<JOVScrollItemData> rows, bool follows)
    {
        (_isScrollLock, _isKeepPositionScroll) = (true, _isKeepPositionScroll && !follows);
        Rows.Add(rows, _isKeepPositionScroll);
        (_isScrollLock, ShowGoToLastLine.Value) = (false, _isKeepPositionScroll);
    }

    public void Remove(IReadOnlyCollection<JOVScrollItemData> rows)
    {
        Rows.Value!.RemoveAll(rows.Contains);
        Append([], follows: false);
    }

    private void OnScrolled(float position, float length)
    {
        if (_isScrollLock)
            return;
        _isKeepPositionScroll = MathF.Round(length) >= 1 && MathF.Round(position) < MathF.Round(length);
        ShowGoToLastLine.Value &= _isKeepPositionScroll;
    }
}
