using System.Numerics;
using System.Text.RegularExpressions;
using Kiv.Client.Match;
using Kiv.Client.Ui;
using Kiv.Engine.Scene;
using Kiv.Engine.Ui;

namespace Kiv.Journeys.Driving;

/// <summary>Finds things on a screen that would look broken to players.</summary>
public static partial class Looks
{
    /// <summary>How far rims, shadows and rounding errors may reach beyond a control, in canvas units.</summary>
    private const float Slack = 3;

    public static IEnumerable<string> FindFlaws(SceneObject screen) => FindTextFlaws(screen).Concat(FindLostControls(screen))
        .Concat(FindOverlaps(screen.FindAll<Selectable>())).Concat(FindHoles(screen));

    public static IEnumerable<string> FindTextFlaws(SceneObject screen)
    {
        foreach (var label in screen.FindAll<Label>().Where(static label => label.Text.Trim() != "" && IsVisible(label)))
            if (FindFlaw(label) is { } flaw)
                yield return $"\"{(label.Text.Length > 40 ? label.Text[..40] : label.Text).ReplaceLineEndings(" ")}\" ({label.Object.Name}) {flaw}";
    }

    /// <summary>Finds controls outside the view. Controls in a scroll area don't count, since players can scroll to them.</summary>
    public static IEnumerable<string> FindLostControls(SceneObject screen) =>
        from control in screen.FindAll<Selectable>()
        where control.Object.FindAbove<Mask>() == null && IsVisible(control) && IsOutside(AreaOf(control.Object).Grow(-4 * Slack), screen)
        select $"{control.Object.Name} lies outside the view";

    /// <summary>
    /// Finds controls that overlap. A control on a larger one is intended, such as a button on a
    /// card. So is a list or a sheet that covers others.
    /// </summary>
    public static IEnumerable<string> FindOverlaps(IEnumerable<Selectable> controls)
    {
        var all = controls.Where(static control => IsVisible(control) && control is not Slider { Interactable: false })
            .Where(static control => control.Object.FindAbove<JOVMiniPopup>() == null)
            .Select(static control => (control.Object, Area: SeenAreaOf(control.Object).Grow(-Slack)))
            .Where(static one => !one.Area.IsEmpty).ToList();
        for (var i = 0; i < all.Count; i++)
            foreach (var (other, area) in all.Skip(i + 1))
                if (all[i].Area.Overlaps(area) && !other.IsBelow(all[i].Object) && !Holds(all[i].Area.Grow(3 * Slack), area)
                    && !LiesOnSheetOver(other, all[i].Object))
                    yield return $"{all[i].Object.Name} and {other.Name} overlap";
    }

    private static bool LiesOnSheetOver(SceneObject upper, SceneObject lower)
    {
        for (var at = upper.Parent; at != null && !lower.IsBelow(at); at = at.Parent)
            if (at.Get<Selectable>() == null && at.Children.Any(child => child.Get<Image>() is { IsHit: true } && child.Get<Selectable>() == null
                && Holds(AreaOf(child).Grow(Slack), AreaOf(upper))))
                return true;
        return false;
    }

    public static bool IsKey(string text) => Key().IsMatch(text);

    public static bool IsVisible(Component component)
    {
        for (var at = component.Object; at != null; at = at.Parent)
            if (at.Get<Fade>() is { Enabled: true, Alpha: < 0.05f } || at.Transform.Scale.X == 0)
                return false;
        return component.IsActive && component is not Graphic { Color.A: 0 };
    }

    /// <summary>The area of an element in canvas units, from the middle of the view.</summary>
    public static Rect AreaOf(SceneObject element) => ToWorld(element.Get<UiRect>()!.Rect, element);

    public static bool IsInView(Vector2 point, SceneObject element) => !IsOutside(Rect.Around(point, Vector2.Zero), element);

    private static string? FindFlaw(Label label)
    {
        var layout = label.GetLayout();
        if (IsKey(label.Text))
            return "is a raw key";
        if (label.IsCut)
            return label.Overflow == TextOverflow.Dots ? null : "is cut off";
        // Typed and rolling texts move behind a mask, so they may be longer than their area.
        if (label.Object.FindAbove<Mask>() != null && (label.Object.FindAbove<InputField>() != null || label.Object.Get<JOVTextTweener>() != null))
            return null;
        if (layout.Lines.Skip(1).Any(line => IsInWord(layout.PlainText, line.Start)))
            return "breaks a word";
        if (label.Rect.Width > 0 && layout.Size.X > label.Rect.Width + Slack || layout.Lines.Count > 1 && layout.Size.Y > label.Rect.Height + 2 * Slack)
            return "overflows its place";
        // Texts over a figure may leave the view together with the figure.
        var mayLeave = label.Object.FindAbove<Mask>() != null || label.Object.FindAbove<GameSpeechBubble>() != null;
        return !mayLeave && IsOutside(ToWorld(label.TextArea, label.Object).Grow(-Slack), label.Object)
            ? "reaches out of the view" : null;
    }

    /// <summary>
    /// Whether a break at this place would be inside a word. This is only so for Latin letters, since other scripts break
    /// without spaces. A row of equal letters is no word.
    /// </summary>
    private static bool IsInWord(string text, int index) =>
        index > 0 && index < text.Length && char.IsAsciiLetter(text[index - 1]) && char.IsAsciiLetter(text[index]) && text[index - 1] != text[index];

    private static IEnumerable<string> FindHoles(SceneObject screen) =>
        from image in screen.FindAll<JOVImage>()
        where image is { Sprite: null, ProxyField: not null } && image.Color == Color.White && IsVisible(image)
        select $"{image.Object.Name} has no picture";

    private static Rect SeenAreaOf(SceneObject element)
    {
        var area = AreaOf(element);
        for (var mask = element.Parent?.FindAbove<Mask>(); mask != null; mask = mask.Object.Parent?.FindAbove<Mask>())
            area = area.Intersect(AreaOf(mask.Object));
        return area;
    }

    private static Rect ToWorld(Rect area, SceneObject element)
    {
        var (a, b) = (Vector2.Transform(area.Min, element.Transform.World), Vector2.Transform(area.Max, element.Transform.World));
        return Rect.Between(Vector2.Min(a, b), Vector2.Max(a, b));
    }

    private static bool IsOutside(Rect area, SceneObject element) => !Holds(Rect.Around(Vector2.Zero, element.Host.Screen.CanvasSize), area);

    private static bool Holds(Rect outer, Rect inner) =>
        inner.Left >= outer.Left && inner.Right <= outer.Right && inner.Bottom >= outer.Bottom && inner.Top <= outer.Top;

    [GeneratedRegex("^[A-Z][A-Z0-9_]+:[A-Z][A-Z0-9_]+$")]
    private static partial Regex Key();
}
