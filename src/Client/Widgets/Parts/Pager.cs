namespace Kiv.Client.Widgets;

/// <summary>Two arrows around "2 / 5": <c>use UI/Widgets/Parts/pager</c>. Pages count from 0.</summary>
public sealed class Pager : Component
{
    private int _count = 1;

    public JOVButton Previous = null!, Next = null!;
    public JOVText Number = null!;

    /// <summary>The player has turned to this page.</summary>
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
