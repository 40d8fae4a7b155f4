/*
 * Turns the state and the records of one room into figures, effects, texts and camera moves.
 * Update advances the shared clock, drops figures of things that are gone, creates those that are
 * missing and moves the camera; the canvas then paints the result through Draw. Show handles what
 * happens at a moment, such as damage or a level-up, and passes it to the figure, the effects or
 * the camera. Positions are blended between two simulation steps, so everything that must line up
 * with a figure should take its place from PlaceOf.
 */
using System.Numerics;
using Kiv.Client.Match;
using Kiv.Engine.Drawing;
using Kiv.Simulation.MonsterMode;

namespace Kiv.Client.MonsterMode;

/// <summary>Draws one room. It only reads the level, and reacts to the level's records.</summary>
public sealed class LevelView : IDisposable
{
    private const float BoltSeconds = 0.2f;
    private const float HeroRoom = 1.5f;

    /// <summary>
    /// Find fills this when a figure is first asked for, and Update removes and disposes the entry
    /// once its thing is gone.
    /// </summary>
    private readonly Dictionary<MMThing, FigureView> _figures = [];
    /// <summary>
    /// Ordered by Until, because each bolt lives equally long and is added at the current Time.
    /// Update relies on that order.
    /// </summary>
    private readonly List<(Vector2 From, Vector2 To, float Until)> _bolts = [];
    private readonly RoomView _room;
    private readonly ThingPainter _things;
    private readonly ThingLooks _looks;
    private readonly WarningPainter _warnings;
    private float _between;

    /// <summary>
    /// Level and Root are set first because the painters and the canvas receive this view or hang
    /// on Root. The closing Update(0, 0) creates the figures, and its zero delta makes the camera
    /// jump to its target instead of gliding there.
    /// </summary>
    public LevelView(RunArt art, MMGameLevel level)
    {
        (Art, Level, Root) = (art, level, new SceneObject("Room"));
        Effects = new ParticleController(Root, ParticleController.MonsterModeLayer);
        _room = new RoomView(art, level.Map.File, level.Map.DecoTheme, level.Map.MapTheme, level.Map.Stage.StageNo, level.Map.StageNo);
        Camera = new MMCamera(Root, new Vector2(level.Board.Width, level.Board.Height), level.Player.Position);
        Camera.Camera.Background = _room.Sea;
        _things = new ThingPainter(this);
        _looks = new ThingLooks(this);
        _warnings = new WarningPainter(this);
        Root.Add<Canvas>().View = this;
        Update(0, 0);
    }

    public MMGameLevel Level { get; }
    public RunArt Art { get; }
    public SceneObject Root { get; }
    public ParticleController Effects { get; }
    public MMCamera Camera { get; }
    public FlyingTexts Texts { get; } = new();

    /// <summary>The seconds of animation since the view was created.</summary>
    public float Time { get; private set; }

    /// <summary>Whether the camera must be farther away. It always is in the room of a boss, who would stand behind the health bar.</summary>
    private bool NeedsRoom => Level.NeedCameraZoomOut || Level.Map.Stage.IsBoss;

    /// <summary>The middle of the hero's figure.</summary>
    public Vector2 HeroMiddle => PlaceOf(Level.Player) + new Vector2(0, 0.4f);

    /// <summary>
    /// Blends the last two simulated positions: with a previous x of 2, a current x of 3 and
    /// _between at 0.25, the thing appears at x 2.25.
    /// </summary>
    public Vector2 PlaceOf(MMThing thing) => Vector2.Lerp(thing.PreviousPosition, thing.Position, _between);

    /// <summary>The thing's figure; null if the thing has none or is gone.</summary>
    public FigureView? Find(MMThing thing) => _figures.TryGetValue(thing, out var figure) ? figure : thing is MMUnit or MMNPC && !thing.IsGone
        ? _figures[thing] = thing switch { MMPlayer hero => new HeroView(this, hero), MMMonster one => new MonsterView(this, one), _ =>
            new NpcView(this, (MMNPC)thing) }
        : null;

    /// <summary>
    /// The scale is only assigned if Effects.Play returns an effect; on null the whole assignment
    /// is skipped.
    /// </summary>
    public void Play(EEffect effect, Vector2 at, float scale = 1) => Effects.Play(effect, new Vector3(at, Depth.Air))?.Root.Transform.Scale =
        new Vector3(scale);

    /// <summary>
    /// Plays the effect of a shot that hits. Close to the hero, the effect is drawn behind them, so that they stay visible in a crowd.
    /// </summary>
    public void PlayHit(EEffect effect, Vector2 at)
    {
        // The depth follows the hero's drawn position, not the simulated one, so it matches the
        // figure the player sees. At a distance of exactly 1.5 the effect already goes to
        // Depth.Air.
        var depth = Vector2.Distance(at, HeroMiddle) < HeroRoom ? Depth.Walker(PlaceOf(Level.Player).Y) + 0.5f : Depth.Air;
        Effects.Play(effect, new Vector3(at, depth));
    }

    /// <param name="between">How much of the time between the last step and the next has passed, from 0 to 1.</param>
    public void Update(float delta, float between)
    {
        (Time, _between) = (Time + delta, between);
        // Removing entries while enumerating a Dictionary is allowed in current .NET, but adding
        // one would throw. That is why new figures are only created in the next loop.
        foreach (var (thing, figure) in _figures)
            if (thing.IsGone && _figures.Remove(thing))
                figure.Dispose();
        // Find creates a figure on first sight. It returns null for a thing that is gone, so a
        // figure removed just above isn't created again even if its thing is still listed.
        for (var i = 0; i < Level.Things.Count; i++)
            Find(Level.Things[i])?.Update(delta);
        Texts.Update(delta);
        _things.Update();
        _looks.Update();
        _room.Update(delta, Level.Board.HasOpenedStair);
        // The oldest bolt is in front, so the loop can stop at the first one that is still
        // visible.
        while (_bolts.Count > 0 && _bolts[0].Until < Time)
            _bolts.RemoveAt(0);
        // The camera gets the blended position, so that it moves in step with the hero's figure
        // rather than in the jumps of the simulation.
        Camera.Update(delta, PlaceOf(Level.Player), NeedsRoom);
    }

    /// <summary>
    /// Records of a type without a case are ignored. Records about a unit that is already gone lose
    /// their text or animation, because Find returns null for it, but effects placed at a position
    /// still play.
    /// </summary>
    public void Show(MMRecord record)
    {
        switch (record)
        {
            case MMAnimationPlayed played:
                Unit(played.Unit)?.Play(played.Animation, played.Speed);
                break;
            case MMDamaged damaged:
                ShowDamage(damaged.Unit, damaged.Damage);
                break;
            case MMHitEffect hit:
                ShowHit(hit);
                break;
            case MMHealed healed:
                Tell(healed.Unit, $"+{healed.Heal.HealAmount}", MMOverHeadView.HealColor);
                Play(EEffect.MMGain, healed.Unit.Position);
                break;
            case MMAttackAvoided avoided:
                Tell(avoided.Player, I18N.Get("MM_INGAME:WORD_MISSED"), Color.White);
                break;
            case MMComaKilled killed:
                Tell(killed.Unit, I18N.Get("MM_LEVUP:WORD_ABILITY_HEADSHOT"), MMOverHeadView.CriticalDamageColor, isLoud: true);
                break;
            case MMLeveledUp leveled:
                Tell(leveled.Player, I18N.Get("MM:WORD_LEVEL_UP"), MMOverHeadView.LevelUpColor, isLoud: true);
                Play(EEffect.MMLevelUp, leveled.Player.Position);
                break;
            case MMStunShake shake:
                (Find(shake.Monster) as MonsterView)?.Shiver(shake.IsInSize, shake.Seconds);
                break;
            // This must stay above the general MMEffect case, which would take the revival too.
            // Without a figure for the hero, the record falls through to that case and is shown as
            // a summoning.
            case MMEffect { Name: "revival" } when Find(Level.Player) is { } hero:
                Effects.PlayOn(EEffect.MMRevival, hero.Root, hero);
                break;
            case MMEffect effect:
                ShowEffect(effect);
                break;
            case MMShake shake:
                Camera.Shake(shake.Power);
                break;
            case MMZoomStarted zoom:
                // A boss scene holds the camera at the place where the hero is now; any other zoom
                // passes null and keeps following them.
                Camera.Zoom(zoom.Magnification, zoom.Seconds, zoom.IsBoss ? EJOVEasingType.kQuarticOut : EJOVEasingType.kBackOut,
                    zoom.IsBoss ? Level.Player.Position : null);
                break;
            case MMLogged line:
                Debug.Log(line.Text);
                break;
            case MMZoomStopped:
                Camera.StopZoom();
                break;
        }
    }

    /// <summary>
    /// The effects were created on Root, so they are disposed while it still exists.
    /// </summary>
    public void Dispose()
    {
        Effects.Dispose();
        Root.Destroy();
    }

    private UnitView? Unit(MMUnit unit) => Find(unit) as UnitView;

    private void Tell(MMUnit unit, string text, Color color, bool isLoud = false)
    {
        if (Unit(unit) is { } figure)
            Texts.Show(figure, text, color, isLoud);
    }

    private void ShowDamage(MMUnit unit, StMMDamage damage)
    {
        // A critical hit takes precedence over the damage type, so critical poison damage has the
        // critical colour.
        var color = damage.IsCritical ? MMOverHeadView.CriticalDamageColor : damage.DamageType switch
        {
            EDamageType.kPoison => MMOverHeadView.PoisonDamageColor,
            EDamageType.kLightning => MMOverHeadView.LighteningDamageColor,
            // Otherwise players wouldn't notice their own losses among those of the monsters around them.
            _ => unit is MMPlayer ? MMOverHeadView.CriticalDamageColor : MMOverHeadView.NormalDamageColor,
        };
        Tell(unit, $"-{damage.Damage}", color, damage.IsCritical);
        // Sparks are for direct hits on the hero; poison shows only its number.
        if (unit is not MMPlayer || damage.DamageType == EDamageType.kPoison)
            return;
        Play(EEffect.MMSparks, unit.Position, 1.6f);
    }

    private void ShowHit(MMHitEffect hit)
    {
        var isLightning = hit.DamageType == EDamageType.kLightning;
        Unit(hit.Monster)?.Flash(Color.White);
        PlayHit(isLightning ? EEffect.MMLightning : EEffect.MMHit, hit.Monster.Position - new Vector2(0, 0.2f));
        // Lightning that starts at the monster's own position has no length and no direction, so
        // no bolt is added for it.
        if (isLightning && hit.LightningOrigin != hit.Monster.Position)
            _bolts.Add((hit.LightningOrigin, hit.Monster.Position, Time + BoltSeconds));
    }

    /// <summary>
    /// A blast is scaled by its radius alone, the others by 2.5 times as much: a radius of 2 gives
    /// 2 for a blast and 5 for a landing. Names without a case are shown as a summoning.
    /// </summary>
    private void ShowEffect(MMEffect effect)
    {
        var (id, scale) = effect.Name switch
        {
            "blast" => (EEffect.MMBurst, effect.Radius),
            "landing" => (EEffect.MMLanding, effect.Radius * 2.5f),
            "teleport" => (EEffect.MMTeleport, effect.Radius * 2.5f),
            _ => (EEffect.MMSummon, effect.Radius * 2.5f),
        };
        Play(id, effect.Position - new Vector2(0, 0.2f), scale);
    }

    /// <summary>
    /// The room's things are read from the level, but the figures from _figures, so painting never
    /// creates a figure; that is left to Update and Show.
    /// </summary>
    private void Draw(in Painter painter)
    {
        _room.Draw(painter, Time);
        for (var i = 0; i < Level.Things.Count; i++)
        {
            _warnings.Draw(painter, Level.Things[i]);
            _things.Draw(painter, Level.Things[i]);
        }
        foreach (var figure in _figures.Values)
            figure.Draw(painter);
        Texts.Draw(painter);
        foreach (var (from, to, _) in _bolts)
            DrawBolt(painter, from, to);
    }

    /// <summary>
    /// Draws a zigzag of five pieces. From (0, 0) to (5, 0), the corners lie at x 1, 2, 3 and 4,
    /// shifted by 0.16 to alternating sides, and the last piece ends exactly on the target.
    /// </summary>
    private void DrawBolt(in Painter painter, Vector2 from, Vector2 to)
    {
        const int Pieces = 5;
        var corner = from;
        // The sign of the sine swaps the sides about 19 times a second, which makes the bolt
        // flicker. The added 0.01 keeps the sign from being 0 at Time 0, which would flatten the
        // bolt into a line.
        var aside = (to - from).Unit().TurnClockwise(90) * 0.16f * MathF.Sign(MathF.Sin(Time * 60) + 0.01f);
        for (var i = 1; i <= Pieces; i++, aside = -aside)
        {
            var next = Vector2.Lerp(from, to, (float)i / Pieces) + (i < Pieces ? aside : default);
            WarningPainter.Line(painter, corner, next, 0.14f, MMOverHeadView.LighteningDamageColor, Depth.Air);
            WarningPainter.Line(painter, corner, next, 0.05f, Color.White, Depth.Air, 1);
            corner = next;
        }
    }

    /// <summary>
    /// Lets the engine's rendering reach the private Draw. View has to be set right after the
    /// canvas is added, since Draw uses it without a null check.
    /// </summary>
    private sealed class Canvas : Renderer
    {
        public LevelView View { get; set; } = null!;

        public override void Draw(Renderer2D renderer) => View.Draw(new Painter(renderer));
    }
}
