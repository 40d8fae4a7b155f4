/*
 * Turns random draws into pointer, keyboard, text and pad input for the running game. Each
 * PressAnything collects the targets in reach, reports them to Curiosity, and goes down a chain of
 * weighted cases, from a tutorial's goal or a focused text field to a target that Curiosity picks.
 * WayHome uses the same instance for its presses, so both share one diary and one random sequence.
 * Each gesture writes to the diary before it acts, so a fault's log already names the press that
 * caused an exception.
 */
using System.Numerics;
using Kiv.Client.Stages;
using Kiv.Client.Tutorials;
using Kiv.Engine.Input;
using Kiv.Engine.Scene;
using Kiv.Engine.Ui;
using Kiv.Journeys.Driving;
using Kiv.Journeys.MonsterMode;
using Kiv.Journeys.Tutorials;
using Kiv.Simulation.MonsterMode;

namespace Kiv.Bench.Monkey;

/// <summary>The monkey's input by mouse, keys and game pad.</summary>
internal sealed class Hands(Driver game, Random random, Diary diary)
{
    /// <summary>The longest frame time that the program's clock doesn't clamp.</summary>
    private const float LongFrame = 0.1f;

    /// <summary>
    /// Return is listed twice, so it is drawn in 2 of 9 cases and the others in 1 of 9. Space is
    /// doubled in PlayKeys for the same effect.
    /// </summary>
    private static readonly Key[] MenuKeys = [Key.Escape, Key.Return, Key.Return, Key.Tab, Key.Space, Key.Up, Key.Down, Key.Left, Key.Right];
    private static readonly Key[] PlayKeys = [Key.Up, Key.Down, Key.Left, Key.Right, Key.Space, Key.Space, Key.Z, Key.X, Key.C, Key.D1, Key.D2];

    /// <summary>
    /// Awkward input on purpose: a number too large for an int, a negative one, a lone space, tags
    /// that don't match, a broken format placeholder, quotes, a line break and 300 letters in a
    /// row.
    /// </summary>
    private static readonly string[] Texts =
    [
        "Coco", "Testers", "hello there", "1", "1234", "0", "99999999999", "-5", " ", "a", "한글이름", "สวัสดี", "😀😀", "<b>x</color><quad name=12 />",
        "{0} {", "' \" \\ %", "/w", "/w Ann hi", "two\nlines", new('W', 300),
    ];

    private readonly Curiosity _curiosity = new(random);

    /// <summary>Whether the keys move a figure now.</summary>
    private bool IsPlaying => EventSystem.Current is { UsesKeys: false }
        || Stage is StageEnum.kMMInGame or StageEnum.kPlaza or StageEnum.kMinigame && !game.ShownSlots.Any(slot => slot.IsPopup);

    public static StageEnum Stage => GameStageContainer.Instance.CurrentStage;

    public void PressAnything()
    {
        var targets = Target.AllWithinReach(game);
        // Needed on each turn, even if no target is used in the end: it records where the last
        // chosen press led, and sets the screen under which Choose files the next one.
        _curiosity.Arrive(targets);
        // A failed draw passes on to the next case. While playing in kMMInGame without a goal or
        // focused field, 1/2 of the turns hunt and 11/12 of the rest hold a key, so 1 in 24 gets
        // to the menu keys and targets.
        if (OpenRequest.Current is GoalRequest && random.Next(3) == 0)
            DoAsTold();
        else if (InputField.Focused != null && random.Next(4) != 0)
            Type(random.Next(3) == 0 ? NewName() : Any(Texts));
        else if (IsPlaying && Stage == StageEnum.kMMInGame && random.Next(2) == 0)
            Hunt();
        else if (IsPlaying && random.Next(Stage == StageEnum.kMMInGame ? 12 : 4) != 0)
            Hold(Any(PlayKeys), 2 * random.NextSingle());
        else if (random.Next(7) == 0)
            PressKeyOrPad();
        else if (_curiosity.Choose(targets) is { } target)
            Use(target, targets);
        else
            Wait(1);
    }

    /// <summary>
    /// Averages 0.61 s: 0.65 * 0.4 + 0.15 * 1 + 0.05 * 4. In the other 3 of 20 cases no frame is
    /// stepped here.
    /// </summary>
    public void Rest() => Wait(random.Next(20) switch { < 3 => 0, < 16 => 0.4f, < 19 => 1, _ => 4 });

    public void Click(Target target, int times = 1)
    {
        diary.Press($"{(times > 1 ? "double click" : "click")} {target.Name}");
        game.MovePointer(target.Point);
        for (var i = 0; i < times; i++)
        {
            game.PressPointer();
            game.Release();
        }
    }

    /// <summary>
    /// With 0 seconds Wait makes no step, so the release directly follows the press.
    /// </summary>
    public void Hold(Key key, float seconds = 0)
    {
        diary.Press($"key {key}");
        game.Press(key);
        Wait(seconds);
        game.Release(key);
    }

    public void Type(string text)
    {
        // Cuts long texts in the log. Without Math.Min, the range would throw for texts shorter
        // than 30 characters.
        diary.Press($"type '{text[..Math.Min(text.Length, 30)]}'");
        if (random.Next(4) != 0)
            game.Tell(new KeyEvent(Key.LeftControl, true), new KeyEvent(Key.A, true));
        game.Tell(new KeyEvent(Key.A, false), new KeyEvent(Key.LeftControl, false));
        game.Tell(new TextEvent(text));
        if (random.Next(2) == 0)
            Hold(Key.Return);
    }

    public string NewName() => $"Ape{random.Next(100_000)}";

    /// <summary>Lets the journeys' bot do the task, since random input never completes a lesson.</summary>
    public void DoAsTold()
    {
        diary.Note("does the task");
        // The bot stops once the open request is no longer the one from the start, or after 20
        // seconds of the game's time, so a task it can't finish doesn't hold up the run.
        var (task, start) = (OpenRequest.Current, game.Time.GetTimestamp());
        new PlayerBot(game) { FailsOnce = false, ShootsLines = false, ShootsTasks = false }
            .PlayUntil(() => OpenRequest.Current != task || game.Time.GetElapsedTime(start).TotalSeconds > 20);
    }

    public void Wait(float seconds)
    {
        // Wait(0.25f) steps 0.1, 0.1 and 0.05 s. The limit of 0.001 keeps a rounding remainder
        // from costing an extra frame.
        for (; seconds > 0.001f; seconds -= LongFrame)
            game.Step(Math.Min(seconds, LongFrame));
    }

    /// <summary>Kills the monsters or moves the hero to the next target, since random input never clears a room of Monster Mode.</summary>
    private void Hunt()
    {
        if (game.Launcher.Run is not { IsOver: false })
            return;
        if (random.Next(25) == 0)
        {
            diary.Note("falls");
            game.Fall();
            return;
        }
        diary.Note("gets on in the room");
        // Loops over a copy, since damage may remove a monster from the room, and a list mustn't
        // change during foreach.
        foreach (var monster in game.Room.Monsters.ToArray())
        {
            monster.ApplyDamage(new(monster.HP, EDamageType.kNormal));
            if (monster.IsInBalloon)
                monster.Position = game.Hero.Position;
        }
        // Goes to an NPC in only 2 of 3 cases. The rest fall through to the stairs, so an NPC who
        // stays can't keep the hero in the room forever.
        if (game.Room.Things.OfType<MMNPC>().FirstOrDefault(npc => !npc.IsLeaving && !npc.IsGone) is { } host && random.Next(3) != 0)
            game.Hero.Position = host.Position;
        else if (game.Room.Phase == MMGameLevel.EPhase.StairOpen)
        {
            game.Hero.Position = game.Room.Board.Corridor.Center;
            Hold(Key.Right, 1);
        }
    }

    /// <summary>
    /// The array must not be empty: Next(0) returns 0, and all[0] would throw.
    /// </summary>
    private T Any<T>(T[] all) => all[random.Next(all.Length)];

    private void PressKeyOrPad()
    {
        var (key, button) = (Any(random.Next(8) == 0 ? Enum.GetValues<Key>() : MenuKeys), Any(Enum.GetValues<PadButton>()));
        var isPad = random.Next(3) == 0;
        for (var times = random.Next(5) == 0 ? 2 : 1; times > 0; times--)
        {
            if (!isPad)
            {
                Hold(key);
                continue;
            }
            diary.Press($"pad {button}");
            game.Pad(button);
        }
    }

    private void Use(Target target, List<Target> others)
    {
        // One draw from 0 to 19 decides. A target that isn't clicked gets the wheel or a drag,
        // half and half, and a clickable slider is dragged. Others are dragged at 0, combined with
        // a key at 1, clicked twice in a frame at 2, double-clicked at 3 to 5, and clicked once in
        // the remaining 70 %.
        var how = random.Next(20);
        if (!target.IsClicked && how < 10)
            Turn(target);
        else if (!target.IsClicked || target.Object.Get<Slider>() != null || how == 0)
            Drag(target);
        else if (how == 1)
            ClickWithKey(target, Any([Key.Escape, Key.Return]));
        else if (how == 2)
            ClickInOneFrame(target, random.Next(2) == 0 ? target : Any([.. others]));
        else
            Click(target, how < 6 ? 2 : 1);
    }

    private void Turn(Target target)
    {
        diary.Press($"wheel {target.Name}");
        game.MovePointer(target.Point);
        // Draws -12 to 7, so -2.5 on average. Repeated turns thus drift in one direction instead
        // of cancelling out.
        game.Tell(new WheelEvent(new Vector2(0, random.Next(-12, 8))));
    }

    private void Drag(Target target)
    {
        diary.Press($"drag {target.Name}");
        game.MovePointer(target.Point);
        game.PressPointer();
        // Waits 0 or 1 second, so half of the drags begin as a long press.
        Wait(random.Next(2));
        for (var i = 0; i < 2; i++)
            game.Drag(new Vector2(random.Next(-200, 200), random.Next(-200, 200)));
        game.Release();
    }

    /// <summary>Sends two clicks in the same frame. This happens when a player clicks twice during a slow frame.</summary>
    private void ClickInOneFrame(Target first, Target second)
    {
        diary.Press($"in one frame {first.Name} and {second.Name}");
        // Both points were found before the first click, so the second click may hit something
        // that the first one changed.
        game.Tell([.. game.ClickAt(first.Point), .. game.ClickAt(second.Point)]);
    }

    /// <summary>Presses a key while the mouse button is down, since this may change the screen under the pointer.</summary>
    private void ClickWithKey(Target target, Key key)
    {
        diary.Press($"hold {target.Name} with {key}");
        game.MovePointer(target.Point);
        game.PressPointer();
        if (random.Next(2) == 0)
            Hold(key);
        else
            ((HeadlessPlatform)game.Host.Platform).Events.AddRange(new KeyEvent(key, true), new KeyEvent(key, false));
        game.Release();
    }
}
