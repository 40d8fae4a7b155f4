using Kiv.Common;

namespace Kiv.Engine.Content;

/// <summary>
/// Content by path without extension and by type, such as <c>Load&lt;Texture&gt;("Ingame/Map/forest/tile/floor")</c>.
/// Letter case is ignored. Mounted files win over the folders, earlier folders over later ones. Missing content gives null.
/// </summary>
public sealed class Resources : ITextSource
{
    // Only files found here can be loaded, so a path can't lead out of the folders.
    private readonly Dictionary<string, List<string>> _files = new(StringComparer.OrdinalIgnoreCase);
    private readonly Dictionary<(Type Type, string Path), object?> _loaded = new(new KeyComparer());
    private readonly Dictionary<(Type Type, string Path), WeakReference> _letGo = new(new KeyComparer());
    private readonly Dictionary<Type, Func<string, object?>> _loaders = [];

    // Replaced, never edited: other threads read texts.
    private ILookup<string, PackedFile> _packed = Index([]);
    private Lazy<string[]> _paths;

    public Resources(params IEnumerable<string> folders)
    {
        foreach (var folder in folders)
            Index(folder);
        _paths = new(SortPaths);
        AddLoader(".txt .json .ui .csv .xml .xlsx .glsl", static bytes => new TextResource(bytes));
    }

    /// <summary>Other files were mounted: what was worked out from the old ones is stale.</summary>
    public event Action? Changed;

    /// <summary>Content written by hand and made by the forge: beside the program, or in the checkout it was built in.</summary>
    public static Resources OfProgram()
    {
        for (var folder = new DirectoryInfo(AppContext.BaseDirectory); folder != null; folder = folder.Parent)
            if (Directory.Exists(Path.Combine(folder.FullName, "content", "tables")))
                return new Resources(Path.Combine(folder.FullName, "content"), Path.Combine(folder.FullName, "artifacts", "content"));
        throw new DirectoryNotFoundException($"No folder 'content/tables' in {AppContext.BaseDirectory} or above.");
    }

    /// <summary>Teaches how files with these extensions, separated by blanks, become a <typeparamref name="T"/>.</summary>
    public void AddLoader<T>(string extensions, Func<byte[], T?> load) where T : class => AddLoader(extensions, (_, bytes) => load(bytes));

    /// <summary>The loader also gets the path it was asked for, to load what belongs with it.</summary>
    public void AddLoader<T>(string extensions, Func<string, byte[], T?> load) where T : class =>
        AddLoader(path => ReadFile(path, extensions.Split(' ')) is { } file ? load(path, file) : null);

    /// <summary>For what is made of other content, and has no file of its own.</summary>
    public void AddLoader<T>(Func<string, T?> make) where T : class => _loaders[typeof(T)] = make;

    /// <summary>The same object at each call, until it is unloaded.</summary>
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

    /// <summary>Leaves all content of a type to the garbage collector. What somebody still holds is found again by <see cref="Load"/>.</summary>
    public void UnloadUnused<T>() where T : class
    {
        foreach (var (key, content) in _loaded)
            if (content is T && _loaded.Remove(key))
                _letGo[key] = new WeakReference(content);
    }

    /// <summary>Puts these files in front of the folders, in place of those put there before. What is loaded already doesn't change.</summary>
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

    /// <summary>All paths below a folder, such as "Tables/Json/", in alphabetical order.</summary>
    public IEnumerable<string> PathsBelow(string folder)
    {
        var paths = _paths.Value;
        var at = Array.BinarySearch(paths, folder, StringComparer.OrdinalIgnoreCase);
        return paths.Skip(at < 0 ? ~at : at).TakeWhile(path => path.StartsWith(folder, StringComparison.OrdinalIgnoreCase));
    }

    /// <summary>The bytes of the file of that path with one of the extensions, read anew at each call.</summary>
    public byte[]? ReadFile(string path, params ReadOnlySpan<string> extensions) =>
        FindPacked(path, extensions)?.Read() ?? (FindFile(path, extensions) is { } file ? File.ReadAllBytes(file) : null);

    /// <summary>The file behind a path in the folders.</summary>
    public string? FindFile(string path, params ReadOnlySpan<string> extensions) =>
        Find(_files.GetValueOrDefault(path) ?? [], static file => file, extensions);

    byte[]? ITextSource.Read(string path) => ReadFile(path, ".json", ".txt", ".ui", ".csv");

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

/// <param name="Name">Its path with the extension.</param>
/// <param name="Read">May be called on any thread.</param>
public sealed record PackedFile(string Name, Func<byte[]> Read);

/// <summary>A text file as its bytes and as a string.</summary>
public sealed class TextResource(byte[] bytes)
{
    private string? _text;

    public byte[] Bytes { get; } = bytes;
    public string Text => _text ??= new StreamReader(new MemoryStream(Bytes)).ReadToEnd();
}
