namespace Kiv.Client.Widgets;

/// <summary>
/// Two arrows with the current page between them, such as "2 / 5". Pages are numbered from 0 in the code. Templates insert it with <c>use
/// UI/Widgets/Parts/pager</c>.
/// </summary>
public sealed class Pager : Component
{
    private int _count = 1;

    public JOVButton Previous = null!, Next = null!;
    public JOVText Number = null!;

    /// <summary>Called with the new page when the player turns to it.</summary>
    public Action<int>? OnTurned { get; set; }

    public int Page { get; private set; }

    public void Show(int page, int count)
    {
        _count = Math.Max(1, count);
        Page = Math.Clamp(page, 0, _count - 1);
        Number.Text = $"{Page + 1} / {_count}";
        Previous.Interactable = Page > 0;
        Next.Interactable = Page < _count - 1;
    }

    public void TurnBack() => Turn(-1);

    public void TurnOn() => Turn(1);

    private void Turn(int step)
    {
        Show(Page + step, _count);
        OnTurned?.Invoke(Page);
    }
}
