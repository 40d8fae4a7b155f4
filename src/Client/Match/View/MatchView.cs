using System.Numerics;
using Kiv.Client.Figures;
using Kiv.Engine.Drawing;
using Kiv.Simulation.Events;
using Kiv.Simulation.Players;
using Kiv.Simulation.World;
using Kiv.Tables.Match;

namespace Kiv.Client.Match;

/// <summary>
/// Draws a running match. Create it after the match has been initialised and its players have joined. It updates itself until it is
/// disposed, and never changes the match.
/// </summary>
public sealed class MatchView : IDisposable
{
    // In seconds. While the view skips a part of a replay, less time lies between an event and its picture.
    private const float OldestShown = 5, OldestSkipped = 2;

    /// <summary>In seconds. Everything that passes by itself, such as water and emoticons, is over after this time.</summary>
    private const float LongestPassing = 4;
    private const float SkipStep = 0.1f;

    /// <summary>In seconds. If the time of the match hasn't changed for so long, the match is paused or over.</summary>
    private const float StillSeconds = 0.25f;

    private static readonly Color ZombieMatchOutline = Color.Parse("#8E1233");

    private readonly List<MatchPart> _parts = [];
    private readonly IDisposable _update;
    private (float Core, float View) _lastStep;

    public MatchView(Host host, GameCore core, MatchViewOptions? options = null)
    {
        (Host, Core, Options) = (host, core, options ?? new MatchViewOptions());
        // The sides of these modes change during the match, so a player's colour must follow the side.
        var areSidesChanging = IsZombieMatch || Core.Type == EGameModeType.kJuggernaut;
        (TeamColorData, Slots) = (areSidesChanging ? StTeamColorData.BlueFirst : Options.TeamColorData, Options.Slots);
        Art = new MatchArt(core.Theme);
        Root = new SceneObject("Match");
        Mode = GameModesTable.GetTableRow((int)core.CurrentGameMode);
        Effects = new ParticleController(Root, theme: Art.Theme);
        Sight = new Sight(core);
        Sight.Update(Seeker, []);
        Motions = Add(new MotionPart(this));
        Fuses = Add(new FusePart(this));
        Add(new BoardPart(this));
        Add(new CoastPart(this));
        Add(new FencePart(this));
        Objects = Add(new ObjectPart(this));
        Items = Add(new ItemPart(this));
        Danger = Add(new DangerPart(this));
        Water = Add(new WaterPart(this));
        Bubbles = Add(new BubblePart(this));
        Roofs = Add(new RoofPart(this));
        Tasks = Add(new TaskPart(this));
        Players = Add(new PlayerPart(this));
        Pets = Add(new PetPart(this));
        Aim = Add(new AimPart(this));
        Charges = Add(new ChargePart(this));
        SkillObjects = Add(new SkillObjectPart(this));
        Projectiles = Add(new ProjectilePart(this));
        Field = Add(new FieldPart(this));
        Zones = Add(new ZonePart(this));
        Flags = Add(new FlagPart(this));
        Drops = Add(new DropPart(this));
        Add(new ReturnPart(this));
        Monsters = Add(new MonsterPart(this));
        Spitters = Add(new SpitPart(this));
        Fog = Add(new FogPart(this));
        Camera = Add(new MatchCamera(this));
        Guides = Add(new GuidePart(this));
        Root.Add<Canvas>().View = this;
        GatherPictures();
        _update = host.On(FramePhase.Animators, () => Update(host.Clock.Delta), order: -1);
        Latest = this;
    }

    /// <summary>The view that was created last. Null after it has been disposed. Only developer tools use this.</summary>
    public static MatchView? Latest { get; private set; }

    public Host Host { get; }
    public GameCore Core { get; }
    public MatchViewOptions Options { get; }

    public StTeamColorData TeamColorData { get; set; }

    /// <summary>The clothes and bubble skins of the players. A change affects only new characters and new bubbles.</summary>
    public IReadOnlyList<StSlotInfo> Slots { get; set; }

    /// <summary>The parent of everything that the view adds to the scene.</summary>
    public SceneObject Root { get; }
    public GameModesTable.GameModesData? Mode { get; }
    public MatchCamera Camera { get; }
    public Sight Sight { get; }
    public MotionPart Motions { get; }
    public FusePart Fuses { get; }
    public ObjectPart Objects { get; }
    public ItemPart Items { get; }
    public BubblePart Bubbles { get; }
    public PlayerPart Players { get; }
    public PetPart Pets { get; }
    public ParticleController Effects { get; }
    public DangerPart Danger { get; }
    public WaterPart Water { get; }
    public SkillObjectPart SkillObjects { get; }
    public ProjectilePart Projectiles { get; }
    public ZonePart Zones { get; }
    public MonsterPart Monsters { get; }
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

    /// <summary>The seconds since the view was created. Animations such as hovering use this time.</summary>
    public float Time { get; private set; }

    /// <summary>The player from whose point of view the match is shown: the user's own, or the one being watched.</summary>
    public Player? Focus { get; set; }

    public Player? Watcher => Focus ?? Core.MyPlayer;

    /// <summary>
    /// The player who decides who is a rival. Null for a spectator without a player in the match.
    /// </summary>
    public Player? Eyes => Core.MyPlayer == null ? null : Watcher;

    /// <summary>
    /// The player from whom bushes, roofs and capes hide rivals. Null if they hide nobody, for a spectator and when several people play on this
    /// screen.
    /// </summary>
    public Player? Seeker => Options.KeepsWholeBoard ? null : Eyes;

    /// <summary>Always 1, because the view is complete as soon as it has been created.</summary>
    public float LoadProgress => 1;

    /// <summary>True while the time of the match advances.</summary>
    public bool IsRunning => Time - _lastStep.View < StillSeconds;

    /// <summary>True while a part of the match runs that the user neither sees nor hears.</summary>
    public bool IsSkipping { get; private set; }

    public bool IsZombieMatch => Core.ScoringMatchType == ScoringMatchType.SMT_ZOMBIE;

    public int ColorOf(Player player) => TeamColorData.ColorOf(player);

    /// <summary>Whether the user or another person at this screen steers the player.</summary>
    public bool IsPlayedHere(Player player) => player.IsMe || Options.People.Contains(player.UID);

    /// <summary>
    /// Whether the player is a rival of the watched player. Spectators have no rivals. In a game of tag, hunters and runners are rivals,
    /// whatever their teams are.
    /// </summary>
    public bool IsRival(Player player) =>
        Eyes is { } eyes && (IsZombieMatch ? eyes.HasZombiePolymorphBuff != player.HasZombiePolymorphBuff : eyes.Team != player.Team);

    /// <summary>
    /// The outline of a rival, in a dark tone of the team's colour. A red outline for all rivals would look like the colour of a team.
    /// </summary>
    public Color? OutlineOf(Player player) =>
        !IsRival(player) ? null
        : IsZombieMatch ? ZombieMatchOutline
        : Color.Lerp(GraphicConstant.Instance.GetTeamColor(ColorOf(player)), Color.Black, 0.4f);

    /// <summary>Plays an animation that shows an emotion. All animations of the match itself replace it.</summary>
    public void AnimateCharacterByEmotion(uint uid, JOVMeshCharacter.EState state) => Players.Find(uid)?.Figure.Play(state, usingPriority: true);

    /// <summary>Stops the moving water in the bubble of a decoy. Lessons use this.</summary>
    public void HoldCharacterBombBubbleEffect(uint uid) => SkillObjects.FindBomb(uid)?.Bubble.HoldBubbleEffect();

    public StSlotInfo? FindSlot(uint uid) => Slots.FirstOrDefault(slot => slot.UID == uid);

    /// <summary>Shows the players, with or without the effect of their arrival.</summary>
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

    /// <summary>
    /// Whether an event has just happened. Older events, for example from before a pause or a lost connection, are no longer shown.
    /// </summary>
    public bool IsRecent(ITimeBaseEvent eventData) => IsRecent(eventData.EventTimestamp);

    /// <param name="timestamp">The match time in milliseconds.</param>
    public bool IsRecent(uint timestamp) => Core.CurrentTime - (IsSkipping ? OldestSkipped : OldestShown) < timestamp * 0.001f;

    /// <summary>Requests a sound, at a position on the board or without one.</summary>
    public void PlaySound(string clip, Vector2? at = null)
    {
        if (clip.Length > 0 && !IsSkipping && Core.Events.HasCallback<PlayGameSoundEventData>())
            Core.Events.SendEvent(new PlayGameSoundEventData(clip, at));
    }

    /// <summary>
    /// Skips a part of the match. Afterwards the view shows what has lasted, such as bubbles and trapped players, but nothing that has passed.
    /// </summary>
    /// <param name="run">Runs the match to the time at which the user sees it again.</param>
    public void Skip(Action run)
    {
        IsSkipping = true;
        run();
        for (var passed = 0f; passed < LongestPassing; passed += SkipStep)
            Update(SkipStep);
        Effects.Skip();
        IsSkipping = false;
    }

    public void Dispose()
    {
        _update.Dispose();
        foreach (var part in _parts)
            part.Dispose();
        Effects.Dispose();
        Root.Destroy();
        if (Latest == this)
            Latest = null;
    }

    /// <summary>
    /// PERF: puts the pictures of all things that stand among the players into one texture. Otherwise each of them would need an extra draw
    /// call.
    /// </summary>
    private void GatherPictures()
    {
        var theme = $"ingame/map/{Art.Theme}";
        string[] folders =
        [
            $"{theme}/object", $"{theme}/item", $"{theme}/tile", "ingame/bubble", "ingame/burst", "ingame/effect", "ingame/mark", "ingame/mode",
            "ingame/skill", "ingame/map/forest/monster", "models/characters/shadows", "models/cv_00001/characters/shadows",
            "models/accessories/sprites",
        ];
        Host.Graphics.Renderer?.Gather(folders.SelectMany(Host.Resources.PathsBelow).Select(MatchArt.Load).OfType<Sprite>().Select(sprite => sprite.Texture));
    }

    private T Add<T>(T part) where T : MatchPart
    {
        _parts.Add(part);
        return part;
    }

    private void Update(float delta)
    {
        Time += delta;
        if (Core.CurrentTime != _lastStep.Core)
            _lastStep = (Core.CurrentTime, Time);
        Sight.Update(Seeker, Players.All);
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
