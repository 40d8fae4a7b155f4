/*
 * Joins the map view, the palettes, the menu and the map folder into one tool, and starts trial
 * runs from it. Open creates the component and builds its parts; after that the menu and the
 * buttons drive it. New and Load both end in Edit, which shows a map under a name, while Save and
 * SaveAs both end in Write, which checks and stores it. Grid.Map is the only copy being edited,
 * and Filename says where Save will put it. Trials run as a routine that hides the tool and brings
 * it back when the run has a result.
 */
using System.Collections;
using Kiv.Client.Widgets;
using Kiv.Simulation.MonsterMode;
using Kiv.Simulation.World;
using Kiv.Tables.Monster;

namespace Kiv.Client.MonsterMode;

/// <summary>The tool in which developers build rooms and try them out. The game itself never opens it.</summary>
public sealed class MapEditor : Component, IUpdate
{
    private const string LoadingFailed = "MM_EDITOR:MSG_LOADING_FAILED", SavingFailed = "MM_EDITOR:MSG_SAVING_FAILED";

    /// <summary>The stage for maps whose names contain no stage number. It is an ordinary fight.</summary>
    private const int TrialStage = 2;

    /// <summary>
    /// Built once and kept, because Choose finds the chosen brush by comparison. Each brush has its
    /// own Paint function, so one built again from the same row would not be equal.
    /// </summary>
    private readonly Brush[] _floors = [.. Brush.Floors], _objects = [.. Brush.Objects], _monsters = [.. Brush.Monsters];
    private ProxyData_MapEditor _view = null!;
    private TopMenuPanel _menu = null!;

    public MapFolder Folder => field ??= new(Path.Combine(Host.UserFolder, "monstermode", "maps"), Host.Resources);
    public EditView Grid { get; private set; } = null!;

    /// <summary>The map's name without folder and extension; null until a map is loaded or created.</summary>
    public string? Filename { get; private set; }

    public static MapEditor Open()
    {
        var editor = new SceneObject("MapEditor").Add<MapEditor>();
        editor.Build();
        return editor;
    }

    public void Update() => _view.Help.Value = DeviceWords.Get("MM_EDITOR:MSG_HELP");

    public void New(string theme, int cols, int rows)
    {
        var map = new MMMapFile(cols, rows);
        var floors = new[] { FloorInfo.GetThemeFloor(theme, false), FloorInfo.GetThemeFloor(theme, true) };
        // Lays the theme's two groups of floors like a chessboard: cell (3, 4) has the sum 7 and
        // takes from the second group. Within a group the floor is random.
        foreach (var cell in map.Coords)
            map[cell] = new(floors[(cell.X + cell.Y) % 2].Shuffle().FirstOrDefault());
        var taken = Folder.Names.ToHashSet();
        // Free names sort before taken ones, and the sort keeps the shuffled order otherwise, so
        // the result is a random free name such as noname_07. Only if all hundred are taken does
        // it repeat one. Nothing is written until the map is saved.
        Edit(map, Enumerable.Range(0, 100).Shuffle().Select(number => $"noname_{number:00}").OrderBy(taken.Contains).First());
    }

    /// <summary>
    /// The file is read before Edit runs, so if reading fails, the current map and name stay as
    /// they are.
    /// </summary>
    public bool Load(string name) => Try(LoadingFailed, name, () => Edit(Folder.Load(name), name));

    /// <summary>
    /// Needs a loaded or new map, since Filename is null before that. It replaces the author's file
    /// without asking.
    /// </summary>
    public void Save() => Write(Filename!);

    public void SaveAs(string name)
    {
        // The name is checked first because it becomes part of a path. The question about
        // overwriting concerns only the author's folder; a map that comes with the game is not
        // replaced by one of the same name.
        if (!GameMapManager.IsMapName(name))
            Tell(I18N.Get("MM_EDITOR:MSG_NAME"));
        else if (Folder.HasOwn(name))
            SharedOkCancelMessagebox.Instance.Add("", I18N.Format("MM_EDITOR:MSG_OVERWRITE", Folder.PathOf(name)), () => Write(name),
                optionalParam: new()
                {
                    PrefersCancel = true, ConfirmButtonString = I18N.Get("TACTICS:WORD_YES"), CancelButtonString = I18N.Get("TACTICS:WORD_NO"),
                });
        else
            Write(name);
    }

    /// <summary>Starts a trial of the stage. If the author has changed one of its maps, the author's version is played.</summary>
    public void PlayStage(MMStagesTable.MMStagesData stage)
    {
        var own = stage.GetMaps().FirstOrDefault(Folder.HasOwn);
        MMMapFile? map = null;
        // Without an own map, the trial starts with Map as null. If the own map can't be read, Try
        // reports it and no trial starts.
        if (own == null || Try(LoadingFailed, own, () => map = Folder.Load(own)))
            StartRoutine(Play(_menu.Hero with { ChapterID = stage.ChapterID, StageID = stage.StageNo, Map = map }, _menu.Show));
    }

    private static MMStagesTable.MMStagesData? FindStage(string map) => MMStagesTable.Get()!.Rows.FirstOrDefault(row => row.GetMaps().Contains(map));

    /// <summary>
    /// The stage comes from the table row that lists this map, not from digits in the name. A map
    /// that no row lists gets TrialStage.
    /// </summary>
    private static int NumberOf(string map) => FindStage(map)?.StageNo ?? TrialStage;

    private static void Tell(string message) => SharedOkMessageBox.Instance.Add(message);

    private void Build()
    {
        // Starts inactive, because the view can't update or draw before it has a map.
        Grid = new SceneObject("Grid", Object, active: false).Add<EditView>();
        Grid.PictureAsked += TakePicture;
        _view = KivUIs.Instance.Open<ProxyData_MapEditor>(UISlotType.kMMEditor);
        // The board is part of the slot's interface, so the slot must be opened before the board
        // can be found.
        Grid.Serve(KivUIs.Instance.GetSlotFromAllBones(UISlotType.kMMEditor)!.Object.Find<MapBoard>()!);
        _menu = new TopMenuPanel(this);
        (_view.MenuButton.Value, _view.PlayButton.Value) = (_menu.Show, PlayMap);
        ShowGrid(false);
        _menu.Show();
    }

    private void Edit(MMMapFile map, string name)
    {
        Grid.Show(map, NumberOf(name));
        // Follows Grid.Show because the title reads the size of the new map.
        Rename(name);
        Choose(null);
        ShowGrid(true);
    }

    private void Rename(string name) => (Filename, _view.Title.Value) = (name, $"{name}  {Grid.Map.Cols}x{Grid.Map.Rows}");

    private void Choose(Brush? brush)
    {
        Grid.Brush = brush;
        // All three palettes are filled again, so that choosing in one clears the mark in the
        // others. With null, no brush is marked.
        foreach (var (palette, brushes) in (ReadOnlySpan<(ProxyData.ItemDataListField, Brush[])>)
            [(_view.FloorPalette, _floors), (_view.ObjectPalette, _objects), (_view.MonsterPalette, _monsters)])
            palette.Value = [.. brushes.Select(one => new BrushItemData(one, one == brush, Choose))];
    }

    private void ShowGrid(bool isShown)
    {
        // Assigns the state and tests it in one step, which keeps the view and its slot in line.
        if (Grid.Object.ActiveSelf = isShown)
            KivUIs.Instance.ActivateSlot(UISlotType.kMMEditor);
        else
            KivUIs.Instance.InactivateSlot(UISlotType.kMMEditor);
    }

    private bool IsValid(string name)
    {
        // Validate gives null for a valid map, which doesn't match the pattern; otherwise it gives
        // a text and its arguments.
        if (Grid.Map.Validate() is not var (text, args))
            return true;
        Tell(I18N.Format("MM_EDITOR:MSG_INVALID", Folder.PathOf(name), I18N.Format(text, args)));
        return false;
    }

    private void Write(string name)
    {
        // The name changes only after the map has passed the check and been stored, so a failed
        // SaveAs leaves the old Filename.
        if (!IsValid(name) || !Try(SavingFailed, name, () => Folder.Save(name, Grid.Map)))
            return;
        Rename(name);
        // The new name may belong to another stage, which changes the pictures.
        Grid.ShowAs(NumberOf(name));
        Tell(I18N.Format("MM_EDITOR:MSG_SAVED", name));
    }

    /// <summary>
    /// Reports faults of files and returns false. Any other exception passes through to the caller.
    /// </summary>
    private bool Try(string failure, string name, Action action)
    {
        try
        {
            action();
            return true;
        }
        catch (Exception error) when (MapFolder.IsFaultOfFile(error))
        {
            Tell(I18N.Format(failure, Folder.PathOf(name), error.Message));
            return false;
        }
    }

    private void PlayMap()
    {
        var stage = FindStage(Filename!);
        // Plays the map as it is now, including unsaved changes. If no stage lists it, the chapter
        // follows from the theme: a theme with the value 0 gives chapter 1.
        if (IsValid(Filename!))
            StartRoutine(Play(
                _menu.Hero with { ChapterID = stage?.ChapterID ?? (int)Grid.Theme + 1, StageID = stage?.StageNo ?? TrialStage, Map = Grid.Map }, null));
    }

    private IEnumerator Play(MMGameLauncher.StConfig config, Action? then)
    {
        TopMenuPanel.Hide();
        ShowGrid(false);
        var launcher = MMGameLauncher.Create(config);
        launcher.Begin();
        yield return Wait.Until(() => launcher.GameResult != null);
        launcher.Dispose();
        SoundClipController.Instance.StopBGM();
        // A trial can start from the menu before any map is open, and then there is no view to
        // return to.
        ShowGrid(Filename != null);
        then?.Invoke();
    }

    /// <summary>Hides the interface for one frame, and saves a picture of the map when the frame is complete.</summary>
    private void TakePicture()
    {
        if (Host.Graphics.Renderer == null)
            return;
        // Declared before the callbacks so that the second one can dispose of both, which makes
        // each run for a single frame.
        IDisposable? pose = null, read = null;
        KivUIs.Instance.InactivateSlot(UISlotType.kMMEditor);
        // Set to run ahead of the other drawing, after Update has framed the view as usual. The
        // next Update restores the player's view.
        pose = Host.On(FramePhase.Draw, Grid.Pose, int.MinValue);
        read = Host.On(FramePhase.End, () =>
        {
            // The callbacks end and the interface returns before the file is written, so a failed
            // save can't leave the editor hidden.
            pose.Dispose();
            read!.Dispose();
            KivUIs.Instance.ActivateSlot(UISlotType.kMMEditor);
            Try(SavingFailed, Filename!, () => Tell(I18N.Format("MM_EDITOR:MSG_SAVED", Folder.SavePicture(Filename!, Grid.Capture().ToPng()))));
        });
    }
}

public sealed class ProxyData_MapEditor : ProxyData
{
    public readonly StringField Title = new(), Help = new();
    public readonly ItemDataListField FloorPalette = new(), ObjectPalette = new(), MonsterPalette = new();
    public readonly ButtonField MenuButton = new(), PlayButton = new();
}
