using System.Numerics;
using Kiv.Engine.Input;
using Kiv.Engine.Scene;
using Kiv.Engine.Ui;
using Keys = Kiv.Engine.Input.Key;

namespace Kiv.Journeys.Driving;

public enum Hands { Mouse, Keys, Pad }

public partial class Driver
{
    private const int MostSteps = 300;

    private bool _isSubmitHeld;

    /// <summary>What clicks are made with. Keys and pads walk the focus to the control, and press Enter or the lower button.</summary>
    public Hands Hands { get; set; }

    /// <summary>The control with the focus ring, or null.</summary>
    public Place? Focused => EventSystem.Current is { ShowsFocus: true, Selected: { } selected } ? new Place(this, selected) : null;

    public void Submit() => Press(Keys.Return, PadButton.South);

    public void Back() => Press(Keys.Escape, PadButton.East);

    /// <summary>Presses and releases the key or the pad button, depending on which device the player uses.</summary>
    public void Press(Key key, PadButton button)
    {
        if (Hands == Hands.Pad)
            Pad(button);
        else
            Key(key);
    }

    public void PressArrow(Vector2 way)
    {
        var (key, button) = way.X > 0 ? (Keys.Right, PadButton.Right) : way.X < 0 ? (Keys.Left, PadButton.Left)
            : way.Y > 0 ? (Keys.Up, PadButton.Up) : (Keys.Down, PadButton.Down);
        Press(key, button);
    }

    internal void Steer(SceneObject target)
    {
        for (var steps = 0; Focused?.Object != target; steps++)
        {
            var stops = FocusStop.Collect();
            if (FocusScope.Current is { } menu && !target.IsBelow(menu.Object) && !stops.Exists(stop => stop.Object == target))
                Back();
            else if (stops.Find(stop => stop.Object == target) is { } goal)
                StepTowards(goal, stops);
            else
                Run();
            Check(steps < MostSteps && target.IsAlive(), $"the focus gets to {target}; it is on {Focused?.Object}");
        }
    }

    /// <summary>One step into a list, or along it.</summary>
    internal void Leaf(ScrollRect list, bool backwards)
    {
        var stops = FocusStop.Collect();
        if (Focused?.Object.IsBelow(list.Object) == true)
            PressArrow((list.Vertical ? -Vector2.UnitY : Vector2.UnitX) * (backwards ? -1 : 1));
        else
            StepTowards(stops.Find(stop => stop.Scroller == list) ?? throw Failure($"The focus can't get into {list.Object}."), stops);
    }

    internal void HoldSubmit(bool isDown)
    {
        _isSubmitHeld = isDown;
        Tell(Hands == Hands.Pad ? new PadButtonEvent(0, PadButton.South, isDown) : new KeyEvent(Keys.Return, isDown));
    }

    private void StepTowards(FocusStop goal, List<FocusStop> stops)
    {
        if (Hands == Hands.Keys && InputField.Focused != null)
            Back();
        else if (stops.Find(stop => stop.Object == EventSystem.Current!.Selected) is { } from && from != goal)
            PressArrow(new FocusMap(stops).GetWay(from, goal) ?? throw Failure($"No arrows lead from {from.Object} to {goal.Object}."));
        else
            PressArrow(Vector2.UnitY);
    }

    private void JudgeReach()
    {
        if (_options.OnOutOfReach is { } report && EventSystem.Current is { UsesKeys: true })
            foreach (var flaw in Reach.FindFlaws(Host.Root))
                report(flaw);
    }
}
