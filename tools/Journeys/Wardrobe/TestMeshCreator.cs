/*
 * Runs a lab screen with two places for figures and lists of choices that act on the chosen place.
 * Open creates the screen and Begin fills both places and the list of figures. A click on a row
 * runs its ViewerChoice, which changes a TestMeshSceneSlot or the selection and then calls Refresh
 * to rebuild the other lists and the readout from the slot's state. Update adds keys for automatic
 * runs, which change the slots without a refresh.
 */
using Kiv.Client.Figures;
using Kiv.Client.Ui;
using Kiv.Client.Util;
using Kiv.Engine.Input;
using Kiv.Engine.Scene;
using Kiv.Journeys.Widgets;
using Kiv.Tables.Characters;
using Kiv.Tables.Match;

namespace Kiv.Journeys.Wardrobe;

public sealed class ProxyData_LabViewer : ProxyData
{
    public readonly ItemDataListField Meshes = new();
    public readonly ItemDataListField Switches = new();
    public readonly ItemDataListField Categories = new();
    public readonly ItemDataListField Parts = new();
    public readonly ItemDataListField States = new();
    public readonly ObjectAnchorField Upper = new();
    public readonly ObjectAnchorField Lower = new();
    public readonly StringField Readout = new();
}

public sealed class ViewerChoice(string label, Action choose, bool isChosen = false) : JOVScrollItemData
{
    public string Label => label;
    public Action Choose => choose;
    public bool IsChosen => isChosen;
}

public sealed class ViewerRow : JOVScrollItem<ViewerChoice>
{
    public JOVButton Row = null!;
    public JOVText Label = null!;

    /// <summary>
    /// Data is read at the time of the click, so a row that has been given another choice runs the
    /// new one.
    /// </summary>
    public override void Init() => Row.Clicked += () => Data.Choose();

    protected override void Show(ViewerChoice choice) => Label.Text = choice.IsChosen ? $"• {choice.Label}" : choice.Label;
}

/// <summary>Shows any two figures from the tables side by side. You can dress them, move them and try their looks.</summary>
public sealed class TestMeshCreator : Component, IUpdate
{
    /// <summary>
    /// "all" switches the filter in Parts off. The other names are compared with a row's PartType,
    /// so they must match the table's spelling.
    /// </summary>
    private static readonly string[] Categories = ["all", "body", "head", "headtop", "headfront", "bodyrear", "effect", "props", "mmweapon"];

    private ProxyData_LabViewer _model = null!;
    private TestMeshSceneSlot[] _slots = [];
    /// <summary>
    /// The place that the lists act on. It is one of the two in _slots, and Begin must set it
    /// before the first Refresh.
    /// </summary>
    private TestMeshSceneSlot _slot = null!;
    private string _category = "all";

    public static void Open()
    {
        var model = Showcase.Open<ProxyData_LabViewer>("lab/viewer");
        model.Object.Add<TestMeshCreator>().Begin(model);
    }

    /// <summary>
    /// Handles the keys. A starts the automatic changes, S stops them, and D frees everything that no figure uses any more.
    /// </summary>
    public void Update()
    {
        if (Host.Input.WasPressed(Key.D))
            JOVResources.UnloadUnusedAssets();
        var starts = Host.Input.WasPressed(Key.A);
        if (starts || Host.Input.WasPressed(Key.S))
        {
            // A stops the old runs as well, so that pressing it twice does not leave two sets
            // running. The refresh then shows the states that the runs have played in the
            // meantime.
            StopRoutines();
            Refresh();
        }
        if (starts)
            foreach (var slot in _slots)
                slot.StartRuns(this);
    }

    private void Begin(ProxyData_LabViewer model)
    {
        var creator = JOVMeshCreator.Instance;
        (_model, _slots) = (model, [new(model.Upper), new(model.Lower)]);
        _slot = _slots[1];
        _slots[0].SetMesh(creator.CreateMonster(ModelsTable.Get()!.Rows.First(row => row.StateType == 5).ModelID));
        _slot.SetMesh(creator.CreateCharacter(CharacterTable.Get()!.Keys.First()));
        // The figures are created on a click, not here; the list holds only labels and functions.
        model.Meshes.Value =
        [
            .. CharacterTable.Get()!.Rows.Select(row => Mesh(row.ModelID, () => creator.CreateCharacter(row.ID))),
            .. NPCsTable.Get()!.Rows.Select(row => Mesh(row.ModelID, () => creator.CreateCharacter(row.ID))),
            .. VehicleTable.Get()!.Rows.Select(row => Mesh(row.ModelID, () => creator.CreateVehicle(row.ID))),
            .. PetTable.Get()!.Rows.Select(row => Mesh(row.ModelID, () => creator.CreatePet(row.ID))),
            .. ModelsTable.Get()!.Rows.Where(row => row.StateType is 3 or 5).Select(row => Mesh(row.ModelID, () => creator.CreateMonster(row.ModelID))),
        ];
        Refresh();
    }

    /// <summary>
    /// Reads _slot at the click, so the figure goes to the place chosen by then. A model without a
    /// row is labelled with its number, and a null from create empties the place.
    /// </summary>
    private ViewerChoice Mesh(int modelId, Func<JOVPartedMesh?> create) =>
        Choice(ModelsTable.GetTableRow(modelId)?.Name ?? $"{modelId}", () => _slot.SetMesh(create()));

    /// <summary>
    /// Adds a refresh after the action, because nearly any choice can change the marks, the
    /// switches or the readout.
    /// </summary>
    private ViewerChoice Choice(string label, Action choose, bool isChosen = false) => new(label, () =>
    {
        choose();
        Refresh();
    }, isChosen);

    private void Refresh()
    {
        // Choosing a place also clears its list of played states. The "Again" rows call the figure
        // directly instead of Play, so a repeat does not push another state out of that list.
        Fill(_model.Switches,
        [
            .. _slots.Select((slot, i) => Choice($"Place {i + 1}", () => (_slot = slot).Played.Clear(), slot == _slot)),
            .. _slot.Played.Select(state => Choice($"Again: {state}", () => _slot.Mesh!.PlayAnimation(Convert.ToInt32(state, null)))),
            .. _slot.Switches().Select(one => Choice(one.Label, one.Apply)),
        ]);
        Fill(_model.Categories, _slot.Mesh is JOVMeshCharacter ? Categories.Select(name => Choice(name, () => _category = name, name == _category)) : []);
        Fill(_model.Parts, _slot.Parts(_category).Select(row => Choice(row.Name, () => _slot.Toggle(row.ItemID), _slot.Wears(row.ItemID))));
        Fill(_model.States, _slot.States().Select(state => Choice($"{state}", () => _slot.Play(state))));
        _model.Readout.Value = _slot.Readout();
    }

    /// <summary>
    /// Keeps the list's position, since a refresh follows each choice and would otherwise move the
    /// list under the user.
    /// </summary>
    private static void Fill(ProxyData.ItemDataListField list, IEnumerable<ViewerChoice> choices) =>
        list.SetValueExtension([.. choices], new(KeepPosition: true));
}
