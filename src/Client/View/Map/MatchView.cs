using Kiv.Client.View.Players;
using Kiv.Engine.Drawing;
using Kiv.Engine.Scene;
using Kiv.Simulation.World;

namespace Kiv.Client.View.Map;

/// <summary>
/// The picture of a running match: made after the match is initialised and its players have joined, drawn until disposed.
/// It follows the match by itself and never changes it.
/// </summary>
public sealed class MatchView : IDisposable
{
    private readonly List<MatchPart> _parts = [];
    private readonly IDisposable _update;

    public MatchView(Host host, GameCore core, MatchViewOptions? options = null)
    {
        (Host, Core, Options) = (host, core, options ?? new MatchViewOptions());
        Art = new MatchArt(core.Theme);
        Root = new SceneObject("Match");
        Camera = new MatchCamera(this);
        Add(new BoardPart(this));
        Add(new ObjectPart(this));
        Add(new DangerPart(this));
        Add(new WaterPart(this));
        Add(new BubblePart(this));
        Players = Add(new PlayerPart(this));
        Root.Add<Canvas>().View = this;
        _update = host.On(FramePhase.Animators, Update, order: -1);
    }

    public Host Host { get; }
    public GameCore Core { get; }
    public MatchViewOptions Options { get; }

    /// <summary>Everything that the view adds to the scene.</summary>
    public SceneObject Root { get; }
    public MatchCamera Camera { get; }
    public PlayerPart Players { get; }
    public MatchArt Art { get; }

    /// <summary>Seconds that the picture has run, for whatever hovers and breathes.</summary>
    public float Time { get; private set; }

    public void Dispose()
    {
        _update.Dispose();
        foreach (var part in _parts)
            part.Dispose();
        Root.Destroy();
    }

    private T Add<T>(T part) where T : MatchPart
    {
        _parts.Add(part);
        return part;
    }

    private void Update()
    {
        var delta = Host.Clock.Delta;
        Time += delta;
        foreach (var part in _parts)
            part.Update(delta);
        Camera.Update(delta);
    }

    private void Draw(Renderer2D renderer)
    {
        var painter = new Painter(renderer);
        foreach (var part in _parts)
            part.Draw(painter);
    }

    private sealed class Canvas : Renderer
    {
        public MatchView View { get; set; } = null!;

        public override void Draw(Renderer2D renderer) => View.Draw(renderer);
    }
}

public sealed record MatchViewOptions
{
    /// <summary>Names over the heads, by the player's UID.</summary>
    public IReadOnlyDictionary<uint, string> Names { get; init; } = new Dictionary<uint, string>();
}
