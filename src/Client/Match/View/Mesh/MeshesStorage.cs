namespace Kiv.Client.Match;

/// <summary>Keeps meshes, hidden, from one stage to the next, so that they need not be made again.</summary>
public sealed class MeshesStorage : JOVSingleton<MeshesStorage>
{
    private static MeshesStorage? _dummyStorage;
    private readonly Dictionary<string, JOVPartedMesh> _stored = [];
    private readonly List<(string Key, Action<JOVMeshCharacter> OnReserved)> _reservations = [];

    /// <summary>A second one, for spare copies of players.</summary>
    public static MeshesStorage DummyStorage =>
        _dummyStorage.IsAlive() ? _dummyStorage : _dummyStorage = new SceneObject("DummyMeshesStorage").Add<MeshesStorage>();

    /// <summary>False when the key holds a mesh already. A caller who reserved the key first gets a character at once, in place of the storage.</summary>
    public bool StoreMesh(string key, JOVPartedMesh mesh)
    {
        if (IsStored(key))
            return false;
        var reservation = _reservations.FindIndex(one => one.Key == key);
        if (reservation >= 0 && mesh is JOVMeshCharacter character)
        {
            var onReserved = _reservations[reservation].OnReserved;
            _reservations.RemoveAt(reservation);
            onReserved(character);
            return true;
        }
        _stored[key] = mesh;
        mesh.SetParent(Object);
        mesh.SetActive(false);
        return true;
    }

    /// <summary>Hands the mesh over, still hidden; null when there is none.</summary>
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

    /// <summary>A mesh destroyed elsewhere counts as absent.</summary>
    public bool IsStored(string key) => _stored.TryGetValue(key, out var mesh) && mesh.IsAlive();

    public void DestroyStoredMeshes()
    {
        foreach (var mesh in _stored.Values)
            if (mesh.IsAlive())
                mesh.Object.Destroy();
        _stored.Clear();
    }

    /// <summary>Asks for the next character stored under the key.</summary>
    public void ReserveMesh(string key, Action<JOVMeshCharacter> onReserved) => _reservations.Add((key, onReserved));
}
