using Kiv.Client.View.Map;

namespace Kiv.Client.View.Players;

/// <summary>The players and what floats over their heads.</summary>
public sealed class PlayerPart : MatchPart
{
    private readonly List<PlayerView> _players = [];
    private readonly PlayerSprites _sprites = new();

    public PlayerPart(MatchView view) : base(view)
    {
        foreach (var player in Core.Players)
            _players.Add(new PlayerView(view, player, _sprites));
    }

    public override void Update(float delta)
    {
        foreach (var player in _players)
            player.Update(delta);
    }

    public override void Draw(in Painter painter)
    {
        foreach (var player in _players)
            player.Draw(painter);
    }
}
