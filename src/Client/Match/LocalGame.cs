namespace Kiv.Client.Match;

/// <summary>Plays local matches, one after another, until the player leaves.</summary>
public sealed class LocalGame(Host host, MatchPlan plan)
{
    private MatchPlan _plan = plan;
    private LocalMatchStage? _stage;

    public LocalMatchStage? Stage => _stage;

    /// <summary>Called when the player stops playing.</summary>
    public Action Leave { get; init; } = host.Quit;

    public void Start()
    {
        _stage = new LocalMatchStage(host, _plan);
        _stage.Ended += OnEnded;
    }

    private void OnEnded(bool isAgain)
    {
        if (!isAgain)
        {
            Leave();
            return;
        }
        _stage?.Dispose();
        _plan = _plan.Then();
        Start();
    }
}
