/*
 * Turns the rows of the floor, object and monster tables into palette entries, and shows them as
 * items in a scrolling list. Each Brush carries a function that takes a cell and returns the
 * painted cell, so the map view can apply it without knowing its kind. A click on a BrushItem goes
 * through its BrushItemData to the callback that the editor supplied. The editor then builds new
 * item data, because the chosen mark of an item is fixed when it is made.
 */
using Kiv.Engine.Drawing;
using Kiv.Simulation.MonsterMode;
using Kiv.Tables.Characters;
using Kiv.Tables.Monster;

namespace Kiv.Client.MonsterMode;

/// <summary>A tile, object or monster in the palette. Painting with it changes one layer of a cell and keeps the others.</summary>
public sealed record Brush(string Name, string Picture, Func<MMMapCell, MMMapCell> Paint, float Turn = 0)
{
    private const string Rooms = "MonsterMode/Rooms/";

    public static IEnumerable<Brush> Floors => MMMapTilesTable.Get()!.Rows.Select(row => OfFloor(FloorInfo.Get(row.ID)));

    public static IEnumerable<Brush> Objects => MMMapObjectsTable.Get()!.Rows.Select(row => OfObject(ObjectInfo.Get(row.ID)));

    /// <summary>The tags and the monsters.</summary>
    public static IEnumerable<Brush> Monsters =>
        Enumerable.Range(1, MonsterInfo.MARKET_MONSTER_ID).Concat(MMMonsterTable.Get()!.Rows.Select(row => row.ID)).Select(OfMonster);

    /// <param name="id">The id of a monster or a tag. If the cell already contains it, the monster's angle stays as it is.</param>
    public static Brush OfMonster(int id)
    {
        // A tag may have no row here. It then takes its name from GetTag and the sign as its
        // picture; an id with neither tag nor row shows its number.
        var row = MMMonsterTable.GetTableRow(id);
        return new(MonsterInfo.GetTag(id) ?? (row == null ? $"{id}" : I18N.Get(row.NameKey)),
            row == null ? Rooms + "sign" : $"MonsterMode/Portraits/{ModelsTable.GetTableRow(row.ModelID)?.Name}",
            cell => cell.Monster == id ? cell : cell with { Monster = id, Angle = MMMapCell.DefaultAngle });
    }

    private static Brush OfFloor(FloorInfo floor) => new(floor.Desc,
        $"{RoomView.FolderOf(floor.Theme)}{(!floor.CanPass ? "pool" : floor.Type == 2 ? "bright_0" : "dark_0")}",
        cell => cell with { Floor = floor.ID });

    /// <summary>
    /// The picture turns to where the object pushes: a speed of (0, 1) gives 90 degrees. Atan2 of
    /// two zeros is 0, so an object that pushes nowhere stays upright.
    /// </summary>
    private static Brush OfObject(ObjectInfo thing) => new(thing.Desc, Rooms + (thing.CanPass ? "way_out" : $"f/{thing.Desc}"),
        cell => cell with { Object = thing.ID }, float.RadiansToDegrees(MathF.Atan2(thing.AddSpeed.Y, thing.AddSpeed.X)));
}

public sealed class BrushItemData(Brush brush, bool isChosen, Action<Brush> choose) : JOVScrollItemData
{
    public Brush Brush => brush;
    public bool IsChosen => isChosen;

    public void Choose() => choose(brush);
}

public sealed class BrushItem : JOVScrollItem<BrushItemData>
{
    private static readonly Color Chosen = Color.Parse("#7BE08A");

    public JOVButton Button = null!;
    public JOVImage Icon = null!, Plate = null!;
    public JOVText Name = null!;

    /// <summary>
    /// Data is read at the click and not here, so the one handler serves whatever the item shows at
    /// that time.
    /// </summary>
    public override void Init() => Button.Clicked += () => Data.Choose();

    protected override void Show(BrushItemData data)
    {
        Icon.Sprite = JOVResources.Load<Sprite>(data.Brush.Picture);
        Icon.Color = Plate.Color = data.IsChosen ? Chosen : Color.White;
        Icon.Transform.Angle = data.Brush.Turn;
        Name.Text = data.Brush.Name;
    }
}
