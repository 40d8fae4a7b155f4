using System.Globalization;
using System.Numerics;
using Kiv.Engine.Drawing;
using Kiv.Tables.Characters;
using Kiv.Tables.Config;
using Kiv.Tables.Match;
using static Kiv.Client.Figures.JOVMeshCharacter;

namespace Kiv.Client.Figures;

/// <summary>Creates all characters, pets, vehicles and monsters from the tables and their models.</summary>
public sealed partial class JOVMeshCreator : Singleton<JOVMeshCreator>
{
    private const string Shadow = "Models/CV_00001/Characters/Shadows/shadow_ui";

    private static readonly int[] CrabSuit = [110023, 110022];

    private readonly Dictionary<int, IReadOnlyDictionary<int, JOVMeshAnimator.State>> _states = [];
    private IReadOnlyDictionary<int, IReadOnlyList<int>>? _characterPresets;
    private IReadOnlyDictionary<int, IReadOnlyList<int>>? _vehiclePresets;

    /// <summary>Clears the data that was read from the tables. Call this after the tables have changed.</summary>
    public void Initialize()
    {
        _states.Clear();
        _characterPresets = _vehiclePresets = null;
    }

    /// <summary>
    /// Creates a character with its own head and body. Non-player characters work too. Returns null if no table contains the id. A character
    /// whose model this copy of the game lacks looks like the first one.
    /// </summary>
    public JOVMeshCharacter? CreateCharacter(int characterId)
    {
        if (!GetCharacterData(characterId, out var modelId, out var colorId)
            || ModelsTable.GetTableRow(ChooseModel(modelId, CharacterTable.Get()?.Rows.Select(static row => row.ModelID))) is not { } model)
            return null;
        var color = ConfigColorsTable.GetTableRow(colorId)?.OwnerColorIndex ?? 0;
        var character = Create<JOVMeshCharacter>(model.Name, characterId, model, MeshKind.Character, color);
        foreach (var part in new[] { model.HeadID, model.BodyID })
            if (CreateItemResource(part) is { } item)
                character.SetDefaultMeshSegment(item);
        return character;
    }

    /// <summary>Creates the hunter in a game of tag: the character in a crab suit, with red stripes on its cheeks.</summary>
    public JOVMeshCharacter? CreateHunter(int characterId)
    {
        var hunter = CreateCrab(characterId);
        if (hunter != null && JOVResources.Load<Texture>($"Models/Characters/Hunters/{hunter.ModelName}") is { } painted)
            hunter.SetFaceTexture(painted);
        return hunter;
    }

    /// <summary>Creates the character in a crab suit that leaves its face visible.</summary>
    public JOVMeshCharacter? CreateCrab(int characterId)
    {
        var crab = CreateCharacter(characterId);
        foreach (var part in CrabSuit)
            crab?.SetDefaultMeshSegment(CreateItemResource(part)!);
        return crab;
    }

    /// <summary>A pet whose model this copy of the game lacks looks like the first one.</summary>
    public JOVMeshPet CreatePet(int petId)
    {
        var pet = PetTable.GetTableRow(petId) ?? throw new KeyNotFoundException($"[PetID: {petId}] table data is null");
        var model = ChooseModel(pet.ModelID, PetTable.Get()!.Rows.Select(static row => row.ModelID));
        return CreateCreature<JOVMeshPet>(pet.Name, petId, model, MeshKind.Pet, "PetModelID:");
    }

    public JOVMeshVehicle CreateVehicle(int vehicleId)
    {
        var vehicle = VehicleTable.GetTableRow(vehicleId) ?? throw new KeyNotFoundException($"[vehicleId: {vehicleId}] model data is null");
        return CreateCreature<JOVMeshVehicle>(vehicle.Name, vehicleId, vehicle.ModelID, MeshKind.Vehicle, "vehicle's modelID :");
    }

    public JOVMeshMonster CreateMonster(int modelId) =>
        CreateCreature<JOVMeshMonster>($"monster({modelId})", 0, modelId, MeshKind.Monster, "monster's modelID :");

    public static bool TryGetTeamColor(int teamIndex, out Color main, out Color overlay)
    {
        var colors = GraphicConstant.Instance.TeamCharacterMeshColors;
        var known = teamIndex >= 0 && teamIndex < colors.Length;
        (main, overlay) = known ? (colors[teamIndex].MainColor, colors[teamIndex].Overlay) : (Color.Black, Color.Black);
        return known;
    }

    /// <summary>Finds the model and the colour of a character, or of a non-player character with this id.</summary>
    public static bool GetCharacterData(int characterId, out int modelId, out int colorId)
    {
        (modelId, colorId) = CharacterTable.GetTableRow(characterId) is { } character ? (character.ModelID, character.DefaultColorID)
            : NPCsTable.GetTableRow(characterId) is { } person ? (person.ModelID, person.DefaultColorID) : (0, 0);
        return modelId != 0;
    }

    /// <summary>Reads a text such as "x,y,z". A part that isn't a number becomes 0. A text without three parts becomes zero.</summary>
    public static Vector3 ConvertStringToVector3(string text) =>
        text.Split(',') is [var x, var y, var z] ? new(ReadNumber(x), ReadNumber(y), ReadNumber(z)) : Vector3.Zero;

    /// <summary>Reads a text such as "x,y". A part that isn't a number becomes 0. A text without two parts becomes zero.</summary>
    public static Vector2 ConvertStringToVector2(string text) => text.Split(',') is [var x, var y] ? new(ReadNumber(x), ReadNumber(y)) : Vector2.Zero;

    private static float ReadNumber(string text) => float.TryParse(text, CultureInfo.InvariantCulture, out var value) ? value : 0;

    /// <summary>Returns the model, or the first of the others if this copy of the game lacks it. A host can have added it.</summary>
    private static int ChooseModel(int id, IEnumerable<int>? others) =>
        (others ?? []).Prepend(id).FirstOrDefault(static model => ModelsTable.GetTableRow(model) != null, id);

    private T CreateCreature<T>(string name, int id, int modelId, MeshKind kind, string idLabel) where T : JOVCreatureMesh, new()
    {
        var model = ModelsTable.GetTableRow(modelId) ?? throw new KeyNotFoundException($"[{idLabel} {modelId}] model data is null");
        var creature = Create<T>(name, id, model, kind, 0);
        foreach (var part in new[] { model.SubData1, model.SubData2 })
            if (AnimationData.IsPresent(part) && MeshSegment.Load(kind.PartsOf(model.RootPath), part) is { } segment)
                creature.AddMeshSegment(segment);
        if (AnimationData.IsPresent(model.AdditionalObject))
            creature.AddAdditionalObject(MeshTemplates.Create<JOVAdditionalObject>(kind.TemplatesOf(model.RootPath) + model.AdditionalObject, creature.Object));
        return creature;
    }

    private T Create<T>(string name, int id, ModelsTable.ModelsData model, MeshKind kind, int color) where T : JOVPartedMesh, new()
    {
        var mesh = new SceneObject(name).Add<T>();
        mesh.Initialize(id, model, kind, CopyStates(model), PresetsOf(kind), color);
        mesh.AddShadow(JOVPartedMesh.EShadowType.kIngame, Shadow, model.IngameShadowPos, model.IngameShadowScale);
        if (kind == MeshKind.Character || kind == MeshKind.Pet)
            mesh.AddShadow(JOVPartedMesh.EShadowType.kUI, Shadow, model.UIShadowPos, model.UIShadowScale);
        return mesh;
    }

    /// <summary>Creates the states for one mesh. They are read from the tables once for each model and then copied.</summary>
    private Dictionary<int, JOVMeshAnimator.State> CopyStates(ModelsTable.ModelsData model)
    {
        if (!_states.TryGetValue(model.ModelID, out var states))
            _states[model.ModelID] = states = ReadStates(model);
        return states.ToDictionary(state => state.Key, state => state.Value.Copy());
    }

    private static Dictionary<int, JOVMeshAnimator.State> ReadStates(ModelsTable.ModelsData model)
    {
        var names = (ModelsTable.EStateType)model.StateType switch
        {
            ModelsTable.EStateType.kCharacter => typeof(EState),
            ModelsTable.EStateType.kVehicle => typeof(JOVMeshVehicle.EState),
            ModelsTable.EStateType.kGgomul => typeof(JOVMeshMonster.EGgomulState),
            ModelsTable.EStateType.kPet => typeof(JOVMeshPet.EState),
            ModelsTable.EStateType.kMonster => typeof(JOVMeshMonster.EState),
            _ => null,
        };
        if (names == null)
            return [];
        var faceSize = new Vector2(model.FaceTextureSizeX, model.FaceTextureSizeY);
        return model.AnimationTablePathDataList
            .Select(row => (row.StateID, Group: ClipGroup.Create(row, faceSize)))
            .Where(row => row.Group != null)
            .GroupBy(row => row.StateID, row => row.Group!)
            .ToDictionary(groups => groups.Key, groups => new JOVMeshAnimator.State(
                groups.Key, Enum.GetName(names, groups.Key)
                    ?? $"NotDefinedCharacterStateID:{groups.Key}", CharacterAnimationStatesTable.GetTableRow(groups.Key)?.Priority ?? 1, [.. groups]));
    }

    private IReadOnlyDictionary<int, IReadOnlyList<int>> PresetsOf(MeshKind kind) =>
        kind == MeshKind.Character ? _characterPresets ??= ReadCharacterPresets()
        : kind == MeshKind.Pet ? new Dictionary<int, IReadOnlyList<int>>()
        : _vehiclePresets ??= ReadVehiclePresets();

    private static Dictionary<int, IReadOnlyList<int>> ReadCharacterPresets()
    {
        var table = CharacterStatePresetsTable.Get();
        IReadOnlyList<int> States(Func<CharacterStatePresetsTable.CharacterStatePresetsData, string> column) =>
            [.. table?.GetStateList<EState>(column).Select(state => (int)state) ?? []];
        return new()
        {
            [(int)EAnimationPreset.kIngame] = States(row => row.Ingame),
            [(int)EAnimationPreset.kLobby] = States(row => row.Lobby),
            [(int)EAnimationPreset.kMatchingRoom] = States(row => row.MatchingRoom),
            [(int)EAnimationPreset.kResult] = States(row => row.Result),
            [(int)EAnimationPreset.kEmotion] = States(row => row.Emotion),
            [(int)EAnimationPreset.kLoading] = States(row => row.Loading),
            [(int)EAnimationPreset.kGettingCharacter] = States(row => row.GettingCharacter),
        };
    }

    private static Dictionary<int, IReadOnlyList<int>> ReadVehiclePresets() => new()
    {
        [(int)JOVMeshVehicle.EAnimationPreset.kIngame] =
            [.. VehicleStatePresetsTable.Get()?.GetStateList<JOVMeshVehicle.EState>().Select(state => (int)state) ?? []],
    };
}
