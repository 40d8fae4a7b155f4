using System.Numerics;
using Kiv.Engine.Ui;

namespace Kiv.Client.Tutorials;

/// <summary>The overlay of a guide: the dimming with its spotlight holes, the help box, the input lock around a target, the marks and the blocker.</summary>
public sealed class GuideLayer : Component, ILateUpdate, IDisposable
{
    public Spotlight Dark = null!, Locker = null!;
    public SceneObject Holes = null!, Marks = null!, Blocker = null!, Prompt = null!;
    public UiRect HelpBox = null!, HelpArrow = null!;
    public Label HelpText = null!, PromptText = null!;

    /// <summary>Where the help box belongs, by its size; null hides it.</summary>
    public Func<Vector2, HelpBoxPlace>? PlaceHelp { get; set; }

    /// <summary>The real time from which the player is asked to go on.</summary>
    public double PromptAt { get; set; } = double.PositiveInfinity;

    public static GuideLayer Create() => GuideSlot.Add<GuideLayer>("layer");

    public void LateUpdate()
    {
        Prompt.ActiveSelf = Host.Clock.UnscaledTime >= PromptAt;
        var place = PlaceHelp?.Invoke(HelpBox.Size);
        HelpBox.Object.ActiveSelf = place != null;
        HelpArrow.Object.ActiveSelf = place is { Side: var side } && side != Vector2.Zero;
        if (place is not { } shown)
            return;
        (HelpBox.AnchoredPosition, HelpArrow.AnchoredPosition) = (shown.Box, shown.Mark);
        HelpArrow.Transform.Angle = shown.MarkAngle;
    }

    public void Dispose() => GuideSlot.Remove(this);
}
