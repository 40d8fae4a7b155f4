/*
 * Finds what the pointer can hit at this moment, and names it so that presses can be counted
 * across turns. AllWithinReach takes the shown slots' objects that answer to the pointer, and
 * keeps those which a raycast reaches at one of the points in Aims. Targets go stale as the screen
 * changes, so callers collect them anew for each choice.
 */
using System.Numerics;
using Kiv.Client.Ui;
using Kiv.Engine.Scene;
using Kiv.Engine.Ui;
using Kiv.Journeys.Driving;

namespace Kiv.Bench.Monkey;

/// <summary>Something on the screen that can be pressed.</summary>
/// <param name="Kind">A name that stays the same whenever the screen opens, and is shared by all rows of a list.</param>
internal sealed record Target(SceneObject Object, UISlotType Slot, string Kind, int? Row, Vector2 Point)
{
    /// <summary>
    /// Offsets from the centre as parts of the size. At a width of 100, 0.4 is 40 from the centre
    /// and 10 from the edge, which helps when only the middle is covered.
    /// </summary>
    private static readonly Vector2[] Aims = [new(0, 0), new(-0.4f, 0.4f), new(0.4f, -0.4f)];

    public string Name { get; } = Row == null ? Kind : $"{Kind}[{Row}]";

    public bool IsClicked => Object.Get<Selectable>() != null || Object.Get<IPointerClick>() != null;

    public static List<Target> AllWithinReach(Driver game)
    {
        var (targets, hits) = (new List<Target>(), new List<Graphic>());
        foreach (var slot in game.ShownSlots)
            foreach (var one in slot.Object.FindAll<Component>().Where(Answers).Select(component => component.Object).Distinct())
                if (FindPoint(one, hits) is { } point)
                    targets.Add(Of(one, slot.SlotType, point));
        return targets;
    }

    private static bool Answers(Component component) =>
        component is IPointerClick or IPointerDown or IDrag && component is { IsActive: true } and not Selectable { Interactable: false };

    private static Vector2? FindPoint(SceneObject target, List<Graphic> hits)
    {
        if (target.Get<UiRect>() == null)
            return null;
        var area = Looks.AreaOf(target);
        foreach (var aim in Aims)
        {
            var point = area.Center + aim * (area.Max - area.Min);
            hits.Clear();
            EventSystem.Current?.RaycastAll(point, hits);
            if (hits.Count == 0 || !hits[0].Object.IsBelow(target) || !Looks.IsInView(point, target))
                continue;
            // A control may contain another one. If the hit belongs to the inner control, a press
            // there wouldn't reach this target, so the next aim is tried.
            if (target.Get<Selectable>() == null || hits[0].Object.FindAbove<Selectable>()!.Object == target)
                return point;
        }
        return null;
    }

    /// <summary>
    /// Rows of a list share a Kind and differ by DataIndex. Elsewhere the sibling indexes of parent
    /// and object, as in #2.0, tell apart objects with equal names.
    /// </summary>
    private static Target Of(SceneObject target, UISlotType slot, Vector2 point) => target.FindAbove<JOVScrollItem>() is { } row
        ? new(target, slot, $"{slot}/{row.GetType().Name}/{target.Name}", row.DataIndex, point)
        : new(target, slot, $"{slot}/{target.Name}#{target.Parent!.SiblingIndex}.{target.SiblingIndex}", null, point);
}
