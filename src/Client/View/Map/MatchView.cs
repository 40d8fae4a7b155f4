using System.Numerics;
using Kiv.Client.Util;
using Kiv.Client.View.Effects;
using Kiv.Client.View.Modes;
using Kiv.Client.View.Overlays;
using Kiv.Client.View.Players;
using Kiv.Client.View.Skills;
using Kiv.Client.View.Tasks;
using Kiv.Engine.Drawing;
using Kiv.Engine.Scene;
using Kiv.Engine.Templates;
using Kiv.Simulation.Events;
using Kiv.Simulation.Players;
using Kiv.Simulation.World;

namespace Kiv.Client.View.Map;

/// <summary>
/// The picture of a running match: made after the match is initialised and its players have joined, drawn until disposed.
/// It follows the match by itself and never changes it.
/// </summary>
public sealed class MatchView : IDisposable
{
    private const float OldestShown = 5;

    private readonly List<MatchPart> _parts = [];
    private readonly IDisposable _update;

    public MatchView(Host host, GameCore core, MatchViewOptions? options = null)
    {
        (Host, Core, Options) = (host, core, options ?? new MatchViewOptions());
        (TeamColorData, Slots) = (Options.TeamColorData, Options.Slots);
        Art = new MatchArt(core.Theme);
        Root = new SceneObject("Match");
        Templates = new TemplateFactory(host.Resources, typeof(SpriteRenderer).Assembly);
        Sight = new Sight(core);
        Motions = Add(new MotionPart(this));
        Fuses = Add(new FusePart(this));
        Add(new BoardPart(this));
        Add(new CoastPart(this));
        Objects = Add(new ObjectPart(this));
        Items = Add(new ItemPart(this));
        Add(new DangerPart(this));
        Add(new WaterPart(this));
        Bubbles = Add(new BubblePart(this));
        Effects = Add(new EffectPart(this));
        Tasks = Add(new TaskPart(this));
        Players = Add(new PlayerPart(this));
        Add(new PetPart(this));
        Aim = Add(new AimPart(this));
        Charges = Add(new ChargePart(this));
        Add(new SkillObjectPart(this));
        Field = Add(new FieldPart(this));
        Add(new ZonePart(this));
        Flags = Add(new FlagPart(this));
        Drops = Add(new DropPart(this));
        Add(new ReturnPart(this));
        Add(new MonsterPart(this));
        Roofs = Add(new RoofPart(this));
        Spitters = Add(new SpitPart(this));
        Fog = Add(new FogPart(this));
        Camera = Add(new MatchCamera(this));
        Guides = Add(new GuidePart(this));
        Root.Add<Canvas>().View = this;
        GatherPictures();
        _update = host.On(FramePhase.Animators, Update, order: -1);
    }

    public Host Host { get; }
    public GameCore Core { get; }
    public MatchViewOptions Options { get; }

    public StTeamColorData TeamColorData { get; set; }

    /// <summary>Counts for the figures made from now on, and for the next bubbles.</summary>
    public IReadOnlyList<StSlotInfo> Slots { get; set; }

    /// <summary>Everything that the view adds to the scene.</summary>
    public SceneObject Root { get; }
    public TemplateFactory Templates { get; }
    public MatchCamera Camera { get; }
    public Sight Sight { get; }
    public MotionPart Motions { get; }
    public FusePart Fuses { get; }
    public ObjectPart Objects { get; }
    public ItemPart Items { get; }
    public BubblePart Bubbles { get; }
    public PlayerPart Players { get; }
    public EffectPart Effects { get; }
    public AimPart Aim { get; }
    public ChargePart Charges { get; }
    public TaskPart Tasks { get; }
    public FieldPart Field { get; }
    public DropPart Drops { get; }
    public FlagPart Flags { get; }
    public RoofPart Roofs { get; }
    public SpitPart Spitters { get; }
    public FogPart Fog { get; }
    public GuidePart Guides { get; }
    public MatchArt Art { get; }

    /// <summary>Seconds that the picture has run, for whatever hovers and breathes.</summary>
    public float Time { get; private set; }

    /// <summary>The player whose eyes the picture uses: one's own, or whoever is watched.</summary>
    public Player? Focus { get; set; }

    public StSlotInfo? FindSlot(uint uid) => Slots.FirstOrDefault(slot => slot.UID == uid);

    /// <summary>With or without the effect with which they arrive.</summary>
    public void ShowPlayers(bool withEffect)
    {
        foreach (var player in Players.All)
            player.Show(withEffect);
    }

    public void HidePlayers()
    {
        foreach (var player in Players.All)
            player.IsHidden = true;
    }

    /// <summary>What happened longer ago, before a pause or while the connection was gone, isn't shown any more.</summary>
    public bool IsRecent(ITimeBaseEvent eventData) => IsRecent(eventData.EventTimestamp);

    /// <param name="timestamp">Match time in milliseconds.</param>
    public bool IsRecent(uint timestamp) => Core.CurrentTime - OldestShown < timestamp * 0.001f;

    /// <summary>Asks for a sound at a place of the board.</summary>
    public void PlaySound(string clip, Vector2? at = null)
    {
        if (clip.Length > 0 && Core.Events.HasCallback<PlayGameSoundEventData>())
            Core.Events.SendEvent(new PlayGameSoundEventData(clip, at));
    }

    public void Dispose()
    {
        _update.Dispose();
        foreach (var part in _parts)
            part.Dispose();
        Root.Destroy();
    }

    /// <summary>
    /// PERF: what stands between the players must share a texture, or each player would break the drawing into more calls.
    /// So it gets its room first. The arms of water just fit on another one, the tall ones before the wide.
    /// </summary>
    private void GatherPictures()
    {
        if (Host.Graphics.Renderer is not { } renderer)
            return;
        Prepare($"ingame/map/{Art.Theme}/object", $"ingame/map/{Art.Theme}/item", "ingame/bubble", "ingame/effect", "ingame/mark", "ingame/burst/puddle",
            "ingame/burst/crown", "models/characters/shadows");
        Prepare($"ingame/map/{Art.Theme}/tile");
        Prepare("ingame/burst");
        Prepare("ingame/mode");

        void Prepare(params string[] folders)
        {
            foreach (var sprite in folders.SelectMany(Host.Resources.PathsBelow).Select(MatchArt.Load).OfType<Sprite>()
                .OrderByDescending(sprite => sprite.Texture.Height))
                renderer.Prepare(sprite.Texture);
        }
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
        Sight.Update(Focus ?? Core.MyPlayer);
        foreach (var part in _parts)
            Host.Guard((part, delta), static call => call.part.Update(call.delta));
    }

    private void Draw(Renderer2D renderer)
    {
        var painter = new Painter(renderer);
        foreach (var part in _parts)
            Host.Guard((part, painter), static call => call.part.Draw(call.painter));
    }

    private sealed class Canvas : Renderer
    {
        public MatchView View { get; set; } = null!;

        public override void Draw(Renderer2D renderer) => View.Draw(renderer);
    }
}
