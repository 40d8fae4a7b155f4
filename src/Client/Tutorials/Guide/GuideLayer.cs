using System.Numerics;
using Kiv.Engine.Ui;

namespace Kiv.Client.Tutorials;

/// <summary>
/// The layer that a guide draws over the screen: the dark area with holes, the help box, the lock around the highlighted control, the
/// arrows, and the blocker for clicks.
/// </summary>
public sealed class GuideLayer : Component, ILateUpdate, IDisposable
{
    public Spotlight Dark = null!, Locker = null!;
    public SceneObject Holes = null!, Marks = null!, Blocker = null!;
    public UiRect HelpBox = null!, HelpArrow = null!, Prompt = null!;
    public Label HelpText = null!, PromptText = null!;

    private const float PromptMargin = 22, PromptGap = 8;

    /// <summary>Returns the position of the help box for its size. Null hides the box.</summary>
    public Func<Vector2, HelpBoxPlace>? PlaceHelp { get; set; }

    /// <summary>The time at which a text appears that asks the player to continue.</summary>
    public double PromptAt { get; set; } = double.PositiveInfinity;

    public static GuideLayer Create() => GuideSlot.Add<GuideLayer>("layer");

    public void LateUpdate()
    {
        HelpBox.Object.ActiveSelf = PlaceHelp != null;
        // A new text may have another size, and the position of the box depends on its size.
        UiLayout.Settle(HelpBox);
        var place = PlaceHelp?.Invoke(HelpBox.Size);
        HelpArrow.Object.ActiveSelf = place is { Side: var side } && side != Vector2.Zero;
        if (place is { } shown)
        {
            (HelpBox.AnchoredPosition, HelpArrow.AnchoredPosition) = (shown.Box, shown.Mark);
            HelpArrow.Transform.Angle = shown.MarkAngle;
        }
        Prompt.Object.ActiveSelf = Host.Clock.UnscaledTime >= PromptAt;
        if (Prompt.Object.ActiveSelf)
            Prompt.AnchoredPosition = !CoversGuide() ? new(0, PromptMargin)
                // Above the help box, unless the box is below its target.
                : place is { Side.Y: >= 0, Box: var box } ? box + new Vector2(0, (Host.Screen.CanvasSize.Y + HelpBox.Size.Y) / 2 + PromptGap)
                : new(0, Host.Screen.CanvasSize.Y - PromptMargin - Prompt.Size.Y);
    }

    public void Dispose() => GuideSlot.Remove(this);

    /// <summary>Whether the text at the lower edge of the screen would cover a highlighted control or the help box.</summary>
    private bool CoversGuide()
    {
        var (half, top) = (Prompt.Size.X / 2, PromptMargin + Prompt.Size.Y - Host.Screen.CanvasSize.Y / 2);
        return Dark.Lit.Append(HelpBox).Any(part => GuideMark.AreaOf(part.Object) is { } lit && lit.Min.Y < top && lit.Min.X < half && lit.Max.X > -half);
    }
}
