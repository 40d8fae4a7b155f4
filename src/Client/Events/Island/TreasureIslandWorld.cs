using System.Numerics;
using Kiv.Engine.Ui;
using Kiv.Tables.Economy.Events;

namespace Kiv.Client.Events;

/// <summary>The board with its lands, its paths and the token. The player can drag and zoom the map.</summary>
public sealed class TreasureIslandWorld : Component, IBeginDrag, IDrag, IUpdate
{
    public const int LAND_ID_START = 1000;

    private const int LongestPath = 100;

    private SceneObject? _lastFocused;

    public SceneObject Content = null!, Token = null!, Facing = null!;

    public Dictionary<int, TreasureIslandLand> Map =>
        field ??= Object.FindAll<TreasureIslandLand>(includeInactive: true).DistinctBy(land => land.ID).ToDictionary(land => land.ID);

    public bool IsMapDraggable { get; set; }

    /// <summary>The point of the map that is shown in the middle of the view, as far as the map's edges allow.</summary>
    public Vector2 Focus { get; set; }

    public float Zoom { get; set; } = 1;

    public Vector2 TokenPosition
    {
        get => Token.Get<UiRect>()!.AnchoredPosition;
        set => Token.Get<UiRect>()!.AnchoredPosition = value;
    }

    /// <summary>The minimum zoom: below it the map would not fill the window.</summary>
    private float LeastZoom => Object.Get<UiRect>()!.Size / Content.Get<UiRect>()!.Size is var ratio ? Math.Max(ratio.X, ratio.Y) : 0;

    private Vector2 Reach => Vector2.Max(Vector2.Zero, (Content.Get<UiRect>()!.Size - Object.Get<UiRect>()!.Size / Math.Max(Zoom, LeastZoom)) / 2);

    /// <summary>
    /// The lands on the path between two lands; empty if there is no path. First looks for a path that takes a shortcut only at its first
    /// land, then for one that takes every shortcut.
    /// </summary>
    public List<TreasureIslandLand> GetPath(int from, int target) => new[] { false, true }
        .Select(takesAll => Ahead(from, step => takesAll || step == 0).Take(LongestPath).ToList())
        .Select(way => way[..(way.FindIndex(land => land.ID == target) + 1)]).FirstOrDefault(way => way.Count > 0, []);

    public List<TreasureIslandLand> GetPathByDelta(int from, int delta) => [.. (delta < 0 ? Behind(from) : Ahead(from, _ => false)).Take(Math.Abs(delta))];

    /// <summary>How far the land is along the board: 0 at the start, and just below 1 on the last land.</summary>
    public float GetProgress(int land) => 1 - (float)GetStepsToStart(land) / GetStepsToStart(LAND_ID_START);

    public void OnBeginDrag(PointerEvent pointer) => Focus = Vector2.Clamp(Focus, -Reach, Reach);

    public void OnDrag(PointerEvent pointer)
    {
        if (IsMapDraggable)
            Focus = Vector2.Clamp(Focus - pointer.Delta / Zoom, -Reach, Reach);
    }

    public void Update()
    {
        // If keys or a game pad have moved the focus to a land outside the view, scroll there.
        var focused = EventSystem.Current?.Selected;
        if (focused != _lastFocused && IsMapDraggable && focused?.FindAbove<TreasureIslandLand>() is { } land
            && !Object.Get<UiRect>()!.ContainsWorld(WorldOf(land)))
            Focus = land.LocalPosition;
        _lastFocused = focused;
        var zoom = Math.Max(Zoom, LeastZoom);
        Content.Transform.Scale = new Vector3(zoom, zoom, 1);
        Content.Get<UiRect>()!.AnchoredPosition = -Vector2.Clamp(Focus, -Reach, Reach) * zoom;
    }

    private static Vector2 WorldOf(TreasureIslandLand land) => land.Object.Get<UiRect>()!.WorldPosition.AsVector2();

    private int GetStepsToStart(int land) => 1 + Ahead(land, _ => false).Take(LongestPath).TakeWhile(next => next.ID != LAND_ID_START).Count();

    private IEnumerable<TreasureIslandLand> Ahead(int from, Func<int, bool> takesShortcutAt)
    {
        for (var (land, step) = (Map[from], 0); ; step++)
            yield return land = Map[land.MapData.Alternative != 0 && takesShortcutAt(step) ? land.MapData.Alternative : land.MapData.Next];
    }

    /// <summary>
    /// The lands behind this one, from the nearest on. Where a shortcut joins the main path again, follows the main path, whose lands come
    /// first in the table.
    /// </summary>
    private IEnumerable<TreasureIslandLand> Behind(int id)
    {
        while (true)
            yield return Map[id = TreasureIslandMapTable.Get()!.Rows.First(row => row.Next == id || row.Alternative == id).ID];
    }
}
