/*
 * Holds one figure of the viewer together with its vehicle, its recent states and one copy beside
 * it. SetMesh replaces the figure and clears what belonged to the old one; States, Parts and
 * Switches then compute the possible choices from the present figure, and return nothing when the
 * place is empty. StartRuns hands two endless routines to the owner, which end by themselves once
 * Mesh is another figure.
 */
using System.Collections;
using System.Numerics;
using Kiv.Client.Figures;
using Kiv.Client.Match;
using Kiv.Client.Ui;
using Kiv.Engine.Drawing;
using Kiv.Engine.Scene;
using Kiv.Tables.Characters;
using Kiv.Tables.Items;
using Kiv.Tables.Match;
using static Kiv.Client.Figures.JOVMeshShaderProvider;
using static Kiv.Tables.Items.ItemTableEnums.ItemType3;

namespace Kiv.Journeys.Wardrobe;

/// <summary>One of the viewer's two places, with all actions for the figure in it.</summary>
internal sealed class TestMeshSceneSlot(ProxyData.ObjectAnchorField place)
{
    private const int History = 3;
    private const string Decals = "ENABLE_DECAL";

    /// <summary>
    /// The accessory put on last through Toggle, for the readout. SetMesh resets it to 0.
    /// </summary>
    private int _lastAccessory;
    /// <summary>
    /// Counts the rides and is not reset with the figure, so a new figure goes on with the next
    /// vehicle.
    /// </summary>
    private int _rides;
    private SceneObject? _copy;

    public JOVPartedMesh? Mesh { get; private set; }

    public Queue<Enum> Played { get; } = [];

    private JOVMeshCharacter? Character => Mesh as JOVMeshCharacter;

    /// <summary>
    /// The vehicle goes first, because only the living character can hand it over. A null mesh
    /// leaves the place empty. A new figure starts in kStand, so its state enum must have that
    /// name, or First throws.
    /// </summary>
    public void SetMesh(JOVPartedMesh? mesh)
    {
        Character?.GetOutVehicle()?.Object.Destroy();
        Mesh?.Object.Destroy();
        PutBeside(null);
        (Mesh, _lastAccessory) = (mesh, 0);
        Played.Clear();
        if (mesh == null)
            return;
        place.SetObject(mesh);
        Play(States().First(state => $"{state}" == "kStand"));
    }

    /// <summary>
    /// Finds the enum EState nested in the figure's own runtime type, so characters, monsters and
    /// vehicles offer different states. Skip(1) leaves out the first value.
    /// </summary>
    public IEnumerable<Enum> States() => Mesh == null ? [] : Enum.GetValues(Mesh.GetType().GetNestedType("EState")!).Cast<Enum>().Skip(1);

    /// <summary>
    /// Keeps the last three states, oldest first: after kStand, a, b and c, the queue holds a, b
    /// and c.
    /// </summary>
    public void Play(Enum state)
    {
        Mesh?.PlayAnimation(Convert.ToInt32(state, null));
        Played.Enqueue(state);
        if (Played.Count > History)
            Played.Dequeue();
    }

    /// <summary>The items that the character can wear. Those that only this character can wear come first.</summary>
    public IEnumerable<CharacterPartTable.CharacterPartData> Parts(string category) => Character is not { } character ? [] :
        from row in CharacterPartTable.Get()!.Rows
        let isOwn = row.Name.Contains(character.ModelName, StringComparison.Ordinal)
        let isShared = ItemTable.GetTableRow(row.ItemID) is { Type2: 0 } || row.PartType is not ("head" or "body")
        where (category == "all" || row.PartType == category) && (isOwn || isShared)
        orderby !isOwn, row.Name
        select row;

    public bool Wears(int itemId) => Character?.GetItemList().Contains(itemId) == true;

    public void Toggle(int itemId)
    {
        // An item is taken off by its part type, not by its ID. It becomes the last accessory only
        // if AddItem accepts it, so a refused item does not change the readout.
        var item = JOVMeshCreator.Instance.CreateItemResource(itemId)!;
        if (Wears(itemId))
            Character!.RemoveItem(item.PartType);
        else if (Character!.AddItem(item) && item.IsAccessory)
            _lastAccessory = itemId;
    }

    /// <summary>Returns the row of the placement table for the last accessory.</summary>
    public string Readout()
    {
        if (Character == null || !Wears(_lastAccessory))
            return "";
        // Passes the whole list of worn items to the search, not just the accessory. Without a
        // row, the text shows a neutral placement: no offset, no rotation and scale 1.
        var row = JOVMeshCreator.FindPlacement(Character.ModelID, _lastAccessory, Character.GetItemList());
        return $"ModelID : {Character.ModelID} / ItemID : {_lastAccessory} / Name: {CharacterPartTable.GetTableRow(_lastAccessory)!.Name}"
            + $" / Position {row?.Position ?? "0,0,0"} / Rotation {row?.Rotation ?? "0,0,0"} / Scale {row?.Scale ?? "1,1,1"}";
    }

    /// <summary>
    /// Yields labels with actions that run later, on a click. They hold the figure seen now, so the
    /// list must be built again after SetMesh, as the viewer's refresh does.
    /// </summary>
    public IEnumerable<(string Label, Action Apply)> Switches()
    {
        if (Mesh is not { } mesh)
            yield break;
        // Adds 45 degrees to the present rotation, so eight clicks make a full turn.
        yield return ("Turn", () => mesh.SetCharacterRotation(mesh.GetCharacterRotation() * Quaternion.CreateFromYawPitchRoll(MathF.PI / 4, 0, 0)));
        yield return ("Next team colour", () => mesh.SetTeamColor((mesh.CurrentTeamIndex + 1) % MatchArt.TeamCount));
        yield return ("Transparent", () => mesh.SetAlpha(mesh.Alpha < 1 ? 1 : 0.5f));
        foreach (var shader in Enum.GetValues<ShaderType>())
            yield return ($"Shader {shader}", () => mesh.SetShader(shader));
        yield return ("Tint", () => mesh.SetColor(ShaderProperty.kTintColor, Color.Parse("#FF304080")));
        yield return ("No tint", () => mesh.SetColor(ShaderProperty.kTintColor, Color.Clear));
        yield return ("Outline", () => mesh.DrawOutline(!mesh.IsDrawnOutline));
        if (Character is { } character)
        {
            yield return ("Bake", () => PutBeside(character.BakeMesh()));
            yield return ("Clone", () => Clone(character));
            yield return ("Ride the next", () => Ride(character));
            yield return ("Get off", () => character.GetOutVehicle()?.Object.Destroy());
            // Missing while no state is recorded, which happens after the user chooses a place.
            // The cast holds because SetMesh clears the queue, so its states come from this
            // figure's enum.
            if (Played.LastOrDefault() is { } last)
                yield return ($"Rest in {last}", () => character.SetDefaultAnimation((JOVMeshCharacter.EState)last, ignorePrevious: true));
            yield return ("Decals on", () => character.SetMaterialEnableKeyword(Decals));
            yield return ("Decals off", () => character.SetMaterialDisableKeyword(Decals));
            yield return ("Pause accessories", character.PauseAnimationsOfAccessory);
            yield return ("Restart accessories", character.RestartAniamtionsOfAccessory);
        }
        foreach (var shadow in Enum.GetValues<JOVPartedMesh.EShadowType>())
            yield return ($"Shadow {shadow}", () => mesh.SetShadow(shadow));
        yield return ("Destroy", () => SetMesh(null));
    }

    /// <summary>Puts on everything that only this character can wear, piece by piece, and plays all states.</summary>
    public void StartRuns(Component owner)
    {
        if (Character is not { } character)
            return;
        var own = from row in ItemTable.Get()!.Rows
                  where row.Type1 is 0 or 1 && row.Type2 == character.ID && row.Type3 != (int)EPartsEquipRegion.kBubble
                  let item = JOVMeshCreator.Instance.CreateItemResource(row.ID)
                  where item != null
                  select (Action)(() => character.AddItem(item));
        // Building the array creates the item resources once, before the run. The length must be
        // checked, since Repeat divides by it and would throw on an empty array.
        if (own.ToArray() is { Length: > 0 } steps)
            owner.StartRoutine(Repeat(character, 0.3f, steps));
        owner.StartRoutine(Repeat(character, 1.5f, [.. States().Select(state => (Action)(() => Play(state)))]));
    }

    /// <summary>
    /// Runs the first step at once and then one per interval, starting over at the end: three steps
    /// run as 0, 1, 2, 0. The comparison with Mesh stops the routine when the place gets another
    /// figure or none.
    /// </summary>
    private IEnumerator Repeat(JOVMeshCharacter character, float seconds, Action[] steps)
    {
        for (var i = 0; Mesh == character; i++)
        {
            steps[i % steps.Length]();
            yield return Wait.Seconds(seconds);
        }
    }

    private void Ride(JOVMeshCharacter character)
    {
        character.GetOutVehicle()?.Object.Destroy();
        var vehicles = VehicleTable.Get()!.Keys.ToList();
        // Takes the vehicles in table order and wraps around: with five of them, the sixth ride
        // uses the first again.
        var vehicle = JOVMeshCreator.Instance.CreateVehicle(vehicles[_rides++ % vehicles.Count]);
        vehicle.SetParent(character.Object);
        vehicle.SetLayerAll(Layers.Ui);
        // The vehicle takes the layer and the sort order of the figure, so that both are drawn at
        // the same depth of the interface.
        vehicle.SetSortingOrder(character.Object.Find<MeshRenderer>()!.SortOrder);
        character.GetIntoVehicle(vehicle);
    }

    private void Clone(JOVMeshCharacter character)
    {
        var clone = character.CloneCombined();
        clone.SetParent(character.Object.Parent);
        // Set after the parent, so that the twin ends up exactly where the figure stands before
        // PutBeside moves it.
        clone.Transform.SetWorld(character.Transform.World);
        clone.SetLayerAll(Layers.Ui);
        clone.SetSortingOrder(character.Object.Find<MeshRenderer>()!.SortOrder);
        PutBeside(clone.Object);
    }

    /// <summary>Shows a copy of the figure to its right, in place of the one before.</summary>
    private void PutBeside(SceneObject? copy)
    {
        // The place owns one copy at most, so a statue replaces a twin and the other way round.
        // Null just removes it.
        _copy?.Destroy();
        _copy = copy;
        // M11 carries the figure's horizontal scale, so the gap grows with its size: at a scale of
        // 200 the copy moves 160 units. Mesh must be set whenever a copy is passed.
        if (copy != null)
            copy.Transform.WorldPosition += new Vector3(Mesh!.Transform.World.M11 * 0.8f, 0, 0);
    }
}
