using Kiv.Common;

namespace Kiv.Engine.Content;

/// <summary>
/// Content by path without extension and by type, such as <c>Load&lt;Texture&gt;("Ingame/Map/forest/tile/floor")</c>.
/// Letter case is ignored. Earlier folders win over later ones. What is missing answers null.
/// </summary>
public sealed class Resources : ITextSource
{
    // Asked for by name, a file can only be one that was found here: no path leaves the folders.
    private readonly Dictionary<string, List<string>> _files = new(StringComparer.OrdinalIgnoreCase);
    private readonly Dictionary<(Type Type, string Path), object?> _loaded = new(new KeyComparer());
    private readonly Dictionary<Type, Loader> _loaders = [];

    public Resources(params IEnumerable<string> folders)
    {
        foreach (var folder in folders)
            Index(folder);
        AddLoader(".txt .json .ui .csv .xml .xlsx .glsl", static bytes => new TextResource(bytes));
    }

    /// <summary>Content written by hand and made by the forge: beside the program, or in the checkout it was built in.</summary>
    public static Resources OfProgram()
    {
        for (var folder = new DirectoryInfo(AppContext.BaseDirectory); folder != null; folder = folder.Parent)
            if (Directory.Exists(Path.Combine(folder.FullName, "content")))
                return new Resources(Path.Combine(folder.FullName, "content"), Path.Combine(folder.FullName, "artifacts", "content"));
        throw new DirectoryNotFoundException($"No folder 'content' in {AppContext.BaseDirectory} or above.");
    }

    /// <summary>Teaches how files with these extensions, separated by blanks, become a <typeparamref name="T"/>.</summary>
    public void AddLoader<T>(string extensions, Func<byte[], T?> load) where T : class => AddLoader(extensions, (_, bytes) => load(bytes));

    /// <summary>The loader also gets the path it was asked for, to load what belongs with it.</summary>
    public void AddLoader<T>(string extensions, Func<string, byte[], T?> load) where T : class =>
        _loaders[typeof(T)] = new Loader(extensions.Split(' '), load);

    /// <summary>The same object at each call, until it is unloaded.</summary>
    public T? Load<T>(string path) where T : class
    {
        var key = (typeof(T), path);
        if (_loaded.TryGetValue(key, out var known))
            return (T?)known;
        if (!_loaders.TryGetValue(typeof(T), out var loader))
            throw new InvalidOperationException($"Nothing loads a {typeof(T).Name}.");
        var file = FindFile(path, loader.Extensions);
        var loaded = file == null ? null : ((Func<string, byte[], T?>)loader.Load)(path, File.ReadAllBytes(file));
        _loaded[key] = loaded;
        return loaded;
    }

    public void Unload<T>(string path) where T : class
    {
        if (_loaded.Remove((typeof(T), path), out var old))
            (old as IDisposable)?.Dispose();
    }

    public bool Exists(string path) => _files.ContainsKey(path);

    /// <summary>All paths below a folder, such as "Tables/Json/", in alphabetical order.</summary>
    public IEnumerable<string> PathsBelow(string folder) =>
        _files.Keys.Where(path => path.StartsWith(folder, StringComparison.OrdinalIgnoreCase)).Order(StringComparer.OrdinalIgnoreCase);

    /// <summary>The file behind a path, for what is streamed.</summary>
    public string? FindFile(string path, params ReadOnlySpan<string> extensions)
    {
        if (!_files.TryGetValue(path, out var files))
            return null;
        foreach (var file in files)
            foreach (var extension in extensions)
                if (file.EndsWith(extension, StringComparison.OrdinalIgnoreCase))
                    return file;
        return null;
    }

    byte[]? ITextSource.Read(string path) => FindFile(path, ".json", ".txt", ".ui", ".csv") is { } file ? File.ReadAllBytes(file) : null;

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

    private sealed record Loader(string[] Extensions, Delegate Load);

    private sealed class KeyComparer : IEqualityComparer<(Type Type, string Path)>
    {
        public bool Equals((Type Type, string Path) a, (Type Type, string Path) b) =>
            a.Type == b.Type && string.Equals(a.Path, b.Path, StringComparison.OrdinalIgnoreCase);

        public int GetHashCode((Type Type, string Path) key) =>
            HashCode.Combine(key.Type, key.Path.GetHashCode(StringComparison.OrdinalIgnoreCase));
    }
}

/// <summary>A text file as its bytes and as a string.</summary>
public sealed class TextResource(byte[] bytes)
{
    private string? _text;

    public byte[] Bytes { get; } = bytes;
    public string Text => _text ??= new StreamReader(new MemoryStream(Bytes)).ReadToEnd();
}
