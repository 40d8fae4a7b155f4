using System.Numerics;
using Kiv.Client.Ui;
using Kiv.Engine.Input;
using Kiv.Engine.Scene;
using Kiv.Engine.Ui;
using Kiv.Tables.Texts;

namespace Kiv.Journeys.Driving;

/// <summary>An object on the screen and everything below it.</summary>
public sealed class Place(Driver game, SceneObject top)
{
    public SceneObject Object => top;

    public IEnumerable<string> Texts =>
        top.FindAll<Label>().Where(Looks.IsVisible).Select(static label => label.GetLayout().PlainText).Where(text => text != "");

    public string Text => string.Join(" ", Texts);

    /// <summary>Whether a text in this place contains these words, or the text with this key.</summary>
    public bool Shows(string text) => Driver.Words(text).Concat(Translations.Around(text)).Any(words =>
        top.FindAll<Label>().Exists(label => Looks.IsVisible(label) && (label.Text.Contains(words) || label.GetLayout().PlainText.Contains(words))));

    public bool Has(string path) => Search(path).Count > 0;

    /// <summary>
    /// Waits for the object with this path, such as "Shop/Buy", and returns it. Each step of the path is found anywhere below the previous
    /// one. A step can be the name of an object (with or without "Button"), a part of a slot's name, a text, or a text's key.
    /// </summary>
    public Place Find(string path)
    {
        game.Await(() => Has(path) ? null : $"There is no '{path}'");
        var found = Search(path);
        return new Place(game, found.Find(static one => Obstacle(one) == null) ?? found[0]);
    }

    /// <summary>Scrolls to the row of a record with the wheel or the arrow keys, and returns it.</summary>
    /// <param name="list">Needed only if there are several lists.</param>
    public Place Row(int index, string? list = null)
    {
        game.Settle();
        var within = list == null ? top : Find(list).Object;
        JOVScrollView? FindList() => within.FindAll<JOVScrollView>().FindLast(view => view.NumberOfItems > index && Obstacle(view.Object) == null);
        if (FindList() == null)
            game.PutKeyboardAway();
        game.Await(() => FindList() == null ? $"No list within reach has a row {index}" : null);
        var view = FindList()!;
        for (var turns = 0; ; turns++)
        {
            var row = view.ActiveItemViews.FirstOrDefault(item => item.DataIndex == index);
            if (row != null && view.Scroller.Rect.ContainsWorld(Looks.AreaOf(row.Object).Center))
                return new Place(game, row.Object);
            game.Check(turns < 5000, $"row {index} can be scrolled to");
            var isBefore = 2 * index < view.StartDataIndex + view.EndDataIndex;
            if (game.Hands != Hands.Mouse)
            {
                game.Leaf(view.Scroller, isBefore);
                continue;
            }
            game.MovePointer(Looks.AreaOf(view.Object).Center);
            game.Tell(new WheelEvent(new Vector2(0, isBefore ? 1 : -1)));
        }
    }

    /// <summary>
    /// Clicks the target. Fails if the target stays missing, outside the view, covered or disabled.
    /// Without a path, the target is this place itself.
    /// </summary>
    /// <param name="evenDisabled">Whether the target may be disabled, for example because it then says why.</param>
    public void Click(string path = "", bool evenDisabled = false)
    {
        Press(path, evenDisabled);
        game.Release();
    }

    public void Press(string path = "", bool evenDisabled = false)
    {
        // On a new screen, the focus may still move by itself. So a hand on keys rests before it steers, and one on the mouse where it arrives.
        if (game.Hands != Hands.Mouse)
            game.RestHand();
        var control = Reach(path, mustWork: !evenDisabled, game.Hands);
        game.RestHand();
        if (game.Hands == Hands.Mouse)
            game.PressPointer();
        else
            game.HoldKeyOf(control);
    }

    public void Hover(string path = "") => Reach(path, mustWork: false, game.Hands);

    internal void PointAt(string path) => Reach(path, mustWork: false, Hands.Mouse);

    internal IEnumerable<string> UsableNames() =>
        top.FindAll<Selectable>().Where(static control => control.Interactable && Obstacle(control.Object) == null)
            .Select(static control => control.Object.Name);

    private SceneObject Reach(string path, bool mustWork, Hands hands)
    {
        string? Problem(SceneObject target) =>
            Obstacle(target) ?? (!mustWork ? null : ControlOf(target).Get<Selectable>() is { Interactable: false } ? "is disabled"
                : EventSystem.Current?.IsNew(target) == true ? "has only just appeared" : null);
        game.Settle();
        if (!Search(path).Exists(static one => Obstacle(one) == null))
            game.PutKeyboardAway();
        game.Await(() => Search(path) switch
        {
            [] => $"There is no '{path}'",
            var found => found.Exists(one => Problem(one) == null) ? null : $"'{path}' {Problem(found[0])}",
        });
        var control = ControlOf(Search(path).Find(one => Problem(one) == null)!);
        if (hands == Hands.Mouse)
            Follow(control);
        else if (!Driver.HasOwnKey(control))
            game.Steer(StopFor(control));
        return control;
    }

    /// <summary>Returns where the focus goes for this control. A button that takes no focus has the same effect as the card around it.</summary>
    private static SceneObject StopFor(SceneObject control) => (control.Get<Selectable>() switch
    {
        null => FocusStop.GetHit(Looks.AreaOf(control).Center)?.FindAbove<Selectable>(),
        { TakesFocus: false } => control.Parent?.FindAbove<Selectable>(),
        var own => own,
    })?.Object ?? control;

    // Follows a control that is still sliding in. Otherwise the pointer would no longer be on it when the button is released.
    private void Follow(SceneObject control)
    {
        for (var frames = 0; frames < 60; frames++)
        {
            var aim = Looks.AreaOf(control).Center;
            game.MovePointer(aim);
            if (!control.IsAlive() || Vector2.Distance(aim, Looks.AreaOf(control).Center) < 4)
                return;
        }
    }

    // If the target is a caption, returns its button.
    private static SceneObject ControlOf(SceneObject target) => target.Get<Label>() != null ? target.FindAbove<Selectable>()?.Object ?? target : target;

    private static string? Obstacle(SceneObject target)
    {
        target = ControlOf(target);
        if (target.Get<UiRect>() == null)
            return "is no part of the interface";
        if (!Looks.IsInView(Looks.AreaOf(target).Center, target))
            return "lies outside the view";
        var hits = new List<Graphic>();
        EventSystem.Current?.RaycastAll(Looks.AreaOf(target).Center, hits);
        return hits.Count == 0 ? "takes no pointer"
            : hits[0].Object.IsBelow(target.Get<Selectable>() == null ? target.FindAbove<Selectable>()?.Object ?? target : target) ? null
            : $"is covered by {hits[0].Object}";
    }

    /// <summary>Finds the objects with this path. Controls come first.</summary>
    private List<SceneObject> Search(string path)
    {
        List<SceneObject> found = top.IsActive ? [top] : [];
        foreach (var step in path.Split('/', StringSplitOptions.RemoveEmptyEntries))
        {
            var below = found.SelectMany(Below).Distinct().ToList();

            // One translation may belong to several English texts. So if there is an object with this name, only the name counts.
            var words = I18N.Locale != I18N.Localization.kEnglish && below.Exists(one => one.Name == step) ? [] : Driver.Words(step);
            found = below.FindAll(one => IsCalled(one, step) || words.Contains(one.Get<Label>()?.Text));
        }
        return [.. found.OrderBy(static one => ControlOf(one).Get<Selectable>() == null)];
    }

    private static IEnumerable<SceneObject> Below(SceneObject at) =>
        at.Children.Where(static child => child.IsActive).SelectMany(static child => Below(child).Prepend(child));

    private static bool IsCalled(SceneObject one, string name) =>
        one.Name.Equals(name, StringComparison.OrdinalIgnoreCase)
        || one.Name.Equals(name + "Button", StringComparison.OrdinalIgnoreCase)
        || one.Get<UISlot>() != null && one.Name.Contains(name, StringComparison.OrdinalIgnoreCase);
}
