
namespace Kiv.Client.Figures;

/// <summary>Keeps hidden meshes while the game changes to another stage, so that they don't have to be created again.</summary>
public sealed class MeshesStorage : JOVSingleton<MeshesStorage>
{
    private static MeshesStorage? _dummyStorage;
    private readonly Dictionary<string, JOVPartedMesh> _stored = [];
    private readonly List<(string Key, Action<JOVMeshCharacter?> OnReserved)> _reservations = [];

    /// <summary>A second storage for spare copies of players.</summary>
    public static MeshesStorage DummyStorage =>
        _dummyStorage.IsAlive() ? _dummyStorage : _dummyStorage = new SceneObject("DummyMeshesStorage").Add<MeshesStorage>();

    /// <summary>
    /// Stores a mesh. Returns false if the key is already in use. If a caller has reserved the key, that caller gets the character at once,
    /// and it isn't stored. For a pet or another mesh that isn't a character, the caller gets null.
    /// </summary>
    public bool StoreMesh(string key, JOVPartedMesh mesh)
    {
        if (IsStored(key))
            return false;
        var reservation = _reservations.FindIndex(one => one.Key == key);
        if (reservation >= 0)
        {
            var onReserved = _reservations[reservation].OnReserved;
            _reservations.RemoveAt(reservation);
            onReserved(mesh as JOVMeshCharacter);
            return true;
        }
        _stored[key] = mesh;
        mesh.SetParent(Object);
        mesh.SetActive(false);
        return true;
    }

    /// <summary>Removes a mesh from the storage and returns it. It is still hidden. Returns null if the key has no mesh.</summary>
    public JOVPartedMesh? PopMesh(string key)
    {
        if (!IsStored(key) || !_stored.Remove(key, out var mesh))
            return null;
        mesh.SetParent(null);
        return mesh;
    }

    public bool RemoveMesh(string key)
    {
        if (PopMesh(key) is not { } mesh)
            return false;
        mesh.Object.Destroy();
        return true;
    }

    /// <summary>Returns false if the mesh has been destroyed elsewhere.</summary>
    public bool IsStored(string key) => _stored.TryGetValue(key, out var mesh) && mesh.IsAlive();

    public void DestroyStoredMeshes()
    {
        foreach (var mesh in _stored.Values)
            if (mesh.IsAlive())
                mesh.Object.Destroy();
        _stored.Clear();
    }

    /// <summary>Calls back with the next character that is stored under this key.</summary>
    public void ReserveMesh(string key, Action<JOVMeshCharacter?> onReserved) => _reservations.Add((key, onReserved));
}
