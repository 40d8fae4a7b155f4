using System.Numerics;
using Kiv.Engine.Input;
using Kiv.Engine.Scene;
using Kiv.Engine.Ui;
using Keys = Kiv.Engine.Input.Key;

namespace Kiv.Journeys.Driving;

public partial class Driver
{
    /// <summary>How many seconds a journey waits for a control to appear, for example while a popup opens.</summary>
    internal const float Patience = 5;

    private Vector2 _pointer;

    /// <summary>Everything on the screen.</summary>
    public Place View => new(this, Host.Root);

    /// <inheritdoc cref="Place.Find"/>
    public Place Find(string path) => View.Find(path);

    /// <inheritdoc cref="Place.Row"/>
    public Place Row(int index, string? list = null) => View.Row(index, list);

    public void Click(string path) => View.Click(path);

    /// <summary>Sends all these clicks in one frame, as after a slow frame.</summary>
    public void ClickInOneFrame(params Place[] places) => Tell([.. places.SelectMany(place => ClickAt(Looks.AreaOf(place.Object).Center))]);

    public void Hover(string path) => View.Hover(path);

    /// <summary>Presses the mouse button on a control and keeps it down.</summary>
    public void Press(string path) => View.Press(path);

    public void Release()
    {
        if (_heldKey is { } key)
        {
            _heldKey = null;
            Release(key);
        }
        else
            Tell(new PointerButtonEvent(PointerButton.Left, false, _pointer));
    }

    /// <summary>
    /// Moves the pointer by this many pixels, x to the right and y up. All moves come in one frame,
    /// in several small steps, as from a fast mouse.
    /// </summary>
    public void Drag(Vector2 by) => Tell([.. Enumerable.Range(0, 8).Select(_ => new PointerMoveEvent(_pointer += by / 8))]);

    /// <summary>Drags a control by this many pixels. This always needs the mouse.</summary>
    public void Drag(string path, Vector2 by)
    {
        View.PointAt(path);
        PressPointer();
        Drag(by);
        Release();
    }

    /// <summary>Turns the mouse wheel over a control. Positive steps move down the list.</summary>
    public void Wheel(string path, float steps)
    {
        View.PointAt(path);
        Tell(new WheelEvent(new Vector2(0, -steps)));
    }

    public void Key(Key key)
    {
        Settle();
        if (key == Keys.Return)
            RestBeforeSubmit();
        Press(key);
        Release(key);
    }

    public void Press(Key key) => Tell(new KeyEvent(key, IsDown: true));

    public void Release(Key key) => Tell(new KeyEvent(key, IsDown: false));

    public void Pad(PadButton button)
    {
        Settle();
        if (button == PadButton.South)
            RestBeforeSubmit();
        Tell(new PadButtonEvent(0, button, IsDown: true));
        Tell(new PadButtonEvent(0, button, IsDown: false));
    }

    /// <summary>Types into the text field that has the caret.</summary>
    public void Type(string text)
    {
        AwaitCaret();
        Tell(new TextEvent(text));
    }

    /// <summary>Clicks a text field and replaces its content.</summary>
    public void Type(string path, string text)
    {
        // With keys, the field may have the caret already. Then a click by Return would send its content.
        if (Hands != Hands.Keys || !Wait(static () => InputField.Focused != null, 0.5f) || Find(path).Object != InputField.Focused!.Object)
            Click(path);
        AwaitCaret();
        Press(Engine.Input.Key.LeftControl);
        Key(Engine.Input.Key.A);
        Release(Engine.Input.Key.LeftControl);
        Key(Engine.Input.Key.Delete);
        Type(text);
    }

    // Waits for the caret. If the client was waiting for the server during the click, the click takes effect only after that.
    private void AwaitCaret() => Await(static () => InputField.Focused == null ? "No input is being written in" : null);

    /// <summary>Sends events as the platform would, and runs the frame that handles them.</summary>
    public void Tell(params InputEvent[] events)
    {
        if (Hands == Hands.Pad)
            events = Array.ConvertAll(events, ToPad);
        if (Host.Input.Pads.Count == 0 && events.Any(static one => one is PadButtonEvent))
            events = [new PadConnectionEvent(0, IsConnected: true), .. events];
        ((HeadlessPlatform)Host.Platform).Events.AddRange(events);
        Run();
    }

    /// <summary>Waits until a text on the screen contains these words, or the text with this key.</summary>
    public void See(string text, float atMost = Patience)
    {
        if (!Wait(() => View.Shows(text), atMost) && !Forgives(text))
            throw Failure($"Nothing says \"{Words(text)[0]}\". There is: {string.Join(" | ", View.Texts.Take(40))}");
    }

    public bool IsShown(string path) => View.Has(path);

    /// <summary>Waits until <paramref name="problem"/> returns null.</summary>
    internal void Await(Func<string?> problem)
    {
        if (!Wait(() => problem() == null, Patience))
            throw Failure(problem() + ".");
    }

    /// <param name="world">The position in canvas units, from the middle of the view.</param>
    public void MovePointer(Vector2 world) => Tell(new PointerMoveEvent(_pointer = ToPixel(world)));

    internal InputEvent[] ClickAt(Vector2 world) =>
        [new PointerButtonEvent(PointerButton.Left, true, ToPixel(world)), new PointerButtonEvent(PointerButton.Left, false, ToPixel(world))];

    private Vector2 ToPixel(Vector2 world) =>
        (world + Host.Screen.CanvasSize / 2) * Host.Screen.CanvasScale + new Vector2(Host.Screen.View.X, Host.Screen.View.Y);

    /// <summary>Clicks where the pointer is.</summary>
    public void ClickPointer()
    {
        PressPointer();
        Release();
    }

    public void RightClick() =>
        Tell(new PointerButtonEvent(PointerButton.Right, true, _pointer), new PointerButtonEvent(PointerButton.Right, false, _pointer));

    public void PressPointer()
    {
        NotePress();
        Tell(new PointerButtonEvent(PointerButton.Left, true, _pointer));
    }
}
