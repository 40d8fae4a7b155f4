using Kiv.Common;

namespace Kiv.Engine.Content;

/// <summary>
/// Loads content by its type and its path without extension, such as <c>Load&lt;Texture&gt;("Ingame/Map/forest/tile/floor")</c>. Upper and
/// lower case make no difference. Mounted files take precedence over the folders, and earlier folders over later ones. If the content is
/// missing, the result is null.
/// </summary>
public sealed class Resources : ITextSource
{
    // The files in the folders, by path. Only these can be loaded, so a path can't lead out of the folders.
    private readonly Dictionary<string, List<string>> _files = new(StringComparer.OrdinalIgnoreCase);
    private readonly Dictionary<(Type Type, string Path), object?> _loaded = new(new KeyComparer());
    private readonly Dictionary<(Type Type, string Path), WeakReference> _letGo = new(new KeyComparer());
    private readonly Dictionary<Type, Func<string, object?>> _loaders = [];

    // Replaced by a new object on each change, never edited, because other threads read it.
    private ILookup<string, PackedFile> _packed = Index([]);
    private Lazy<string[]> _paths;

    public Resources(params IEnumerable<string> folders)
    {
        foreach (var folder in folders)
            Index(folder);
        _paths = new(SortPaths);
        AddLoader(".txt .json .ui .csv .xml .xlsx .glsl", static bytes => new TextResource(bytes));
    }

    /// <summary>Raised after other files were mounted. Anything that was computed from the old files is out of date.</summary>
    public event Action? Changed;

    /// <summary>
    /// Returns the game's content: the part written by hand and the part made by the forge. It is beside the program, or in the source
    /// folder from which the program was built.
    /// </summary>
    public static Resources OfProgram()
    {
        for (var folder = new DirectoryInfo(AppContext.BaseDirectory); folder != null; folder = folder.Parent)
            if (Directory.Exists(Path.Combine(folder.FullName, "content", "tables")))
                return new Resources(Path.Combine(folder.FullName, "content"), Path.Combine(folder.FullName, "artifacts", "content"));
        throw new DirectoryNotFoundException($"No folder 'content/tables' in {AppContext.BaseDirectory} or above.");
    }

    /// <summary>Adds a function that creates a <typeparamref name="T"/> from a file. The extensions are separated by spaces.</summary>
    public void AddLoader<T>(string extensions, Func<byte[], T?> load) where T : class => AddLoader(extensions, (_, bytes) => load(bytes));

    /// <summary>The function also receives the path, so that it can load other content that belongs to the file.</summary>
    public void AddLoader<T>(string extensions, Func<string, byte[], T?> load) where T : class =>
        AddLoader(path => ReadFile(path, extensions.Split(' ')) is { } file ? load(path, file) : null);

    /// <summary>For content that is created from other content and has no file of its own.</summary>
    public void AddLoader<T>(Func<string, T?> make) where T : class => _loaders[typeof(T)] = make;

    /// <summary>Returns the same object at each call, until the object is unloaded.</summary>
    public T? Load<T>(string path) where T : class
    {
        var key = (typeof(T), path);
        if (_loaded.TryGetValue(key, out var known))
            return (T?)known;
        if (!_loaders.TryGetValue(typeof(T), out var loader))
            throw new InvalidOperationException($"Nothing loads a {typeof(T).Name}.");
        return (T?)(_loaded[key] = (_letGo.Remove(key, out var held) ? held.Target : null) ?? loader(path));
    }

    public void Unload<T>(string path) where T : class
    {
        _letGo.Remove((typeof(T), path));
        if (_loaded.Remove((typeof(T), path), out var old))
            (old as IDisposable)?.Dispose();
    }

    /// <summary>
    /// Lets the garbage collector free all unused content of a type. <see cref="Load"/> still finds the objects that are in use.
    /// </summary>
    public void UnloadUnused<T>() where T : class
    {
        foreach (var (key, content) in _loaded)
            if (content is T && _loaded.Remove(key))
                _letGo[key] = new WeakReference(content);
    }

    /// <summary>
    /// Makes these files take precedence over the folders. They replace the files that were mounted before. Objects that are already loaded
    /// don't change.
    /// </summary>
    public void Mount(IEnumerable<PackedFile> files)
    {
        var (before, now) = (_packed, _packed = Index(files));
        _paths = new(SortPaths);
        _letGo.Clear();
        foreach (var key in _loaded.Keys.Where(key => before.Contains(key.Path) || now.Contains(key.Path)).ToArray())
            _loaded.Remove(key);
        if (before.Count + now.Count > 0)
            Changed?.Invoke();
    }

    public bool Exists(string path) => _files.ContainsKey(path) || _packed.Contains(path);

    public bool Exists(string path, string extension) => FindPacked(path, extension) != null || FindFile(path, extension) != null;

    /// <summary>Returns all paths in a folder, such as "Tables/Json/", in alphabetical order.</summary>
    public IEnumerable<string> PathsBelow(string folder)
    {
        var paths = _paths.Value;
        var at = Array.BinarySearch(paths, folder, StringComparer.OrdinalIgnoreCase);
        return paths.Skip(at < 0 ? ~at : at).TakeWhile(path => path.StartsWith(folder, StringComparison.OrdinalIgnoreCase));
    }

    /// <summary>Reads the file with this path and one of the extensions. Nothing is cached.</summary>
    public byte[]? ReadFile(string path, params ReadOnlySpan<string> extensions) =>
        FindPacked(path, extensions)?.Read() ?? (FindFile(path, extensions) is { } file ? File.ReadAllBytes(file) : null);

    /// <summary>Returns the file's full name if one of the folders contains it.</summary>
    public string? FindFile(string path, params ReadOnlySpan<string> extensions) =>
        Find(_files.GetValueOrDefault(path) ?? [], static file => file, extensions);

    byte[]? ITextSource.Read(string path) => ReadFile(path, ".json", ".txt", ".ui", ".csv") is { } text ? ITextSource.WithoutMark(text) : null;

    private static ILookup<string, PackedFile> Index(IEnumerable<PackedFile> files) =>
        files.ToLookup(static file => Path.ChangeExtension(file.Name, null), StringComparer.OrdinalIgnoreCase);

    private static T? Find<T>(IEnumerable<T> files, Func<T, string> name, ReadOnlySpan<string> extensions) where T : class
    {
        foreach (var file in files)
            foreach (var extension in extensions)
                if (name(file).EndsWith(extension, StringComparison.OrdinalIgnoreCase))
                    return file;
        return null;
    }

    private string[] SortPaths() =>
        [.. _files.Keys.Union(_packed.Select(static files => files.Key), StringComparer.OrdinalIgnoreCase).Order(StringComparer.OrdinalIgnoreCase)];

    private PackedFile? FindPacked(string path, params ReadOnlySpan<string> extensions) => Find(_packed[path], static file => file.Name, extensions);

    private void Index(string folder)
    {
        if (!Directory.Exists(folder))
            return;
        foreach (var file in Directory.EnumerateFiles(folder, "*", SearchOption.AllDirectories).Order(StringComparer.Ordinal))
        {
            var path = Path.ChangeExtension(Path.GetRelativePath(folder, file), null).Replace('\\', '/');
            if (!_files.TryGetValue(path, out var files))
                _files[path] = files = [];
            files.Add(file);
        }
    }

    private sealed class KeyComparer : IEqualityComparer<(Type Type, string Path)>
    {
        public bool Equals((Type Type, string Path) a, (Type Type, string Path) b) =>
            a.Type == b.Type && string.Equals(a.Path, b.Path, StringComparison.OrdinalIgnoreCase);

        public int GetHashCode((Type Type, string Path) key) =>
            HashCode.Combine(key.Type, key.Path.GetHashCode(StringComparison.OrdinalIgnoreCase));
    }
}

/// <param name="Name">The path with its extension.</param>
/// <param name="Read">Can be called on any thread.</param>
public sealed record PackedFile(string Name, Func<byte[]> Read);

/// <summary>The content of a text file, as bytes and as a string.</summary>
public sealed class TextResource(byte[] bytes)
{
    private string? _text;

    public byte[] Bytes { get; } = bytes;
    public string Text => _text ??= new StreamReader(new MemoryStream(Bytes)).ReadToEnd();
}
