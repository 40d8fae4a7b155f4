using Kiv.Common;
using Kiv.Engine.Content;
using Kiv.Tables;

namespace Kiv.Check;

/// <summary>Collects the faults in the project's content, and gives the checks access to this content.</summary>
public sealed class Findings
{
    private readonly SortedSet<(string File, int Line, string Message)> _all = [];
    private readonly Dictionary<TableDataBase, Dictionary<object, (string Path, int Line)>> _places = [];

    public FolderTextSource Texts { get; init; } = FolderTextSource.OfProject();

    public Resources Resources { get; } = Resources.OfProgram();

    /// <summary>Whether the forge has made its content. Without it, most pictures are missing.</summary>
    public bool IsForged => Resources.PathsBelow("Ingame/Map/forest/tile/").Any();

    /// <summary>The folder of the project.</summary>
    public string Root { get; } = FindRoot();

    public bool IsStrict { get; init; }

    public int Untranslated { get; private set; }

    public int Count => _all.Count;

    public IEnumerable<string> Messages => _all.Select(finding => $"{finding.File}:{finding.Line}: {finding.Message}");

    /// <summary>
    /// Reports what is wrong in a text, and what would be right. Lines count from 1. A path with an extension is the path of a file.
    /// </summary>
    public void Add(string path, int line, string message) => _all.Add((ToFile(path), line, message));

    /// <summary>Reports what is wrong in a row, which must be one of the table's own objects.</summary>
    public void Add(TableDataBase table, object row, string message)
    {
        if (!_places.TryGetValue(table, out var places))
            _places[table] = places = FindPlaces(table);
        var (path, line) = places.GetValueOrDefault(row, (table.GetLocalDataPath(), 1));
        Add(path, line, message);
    }

    /// <summary>The texts of a table, which can be one file or a folder of them.</summary>
    public IEnumerable<string> PathsOf(TableDataBase table) =>
        Texts.FindFile(table.GetLocalDataPath()) != null ? [table.GetLocalDataPath()] : Texts.PathsBelow(table.GetLocalDataPath() + "/");

    private Dictionary<object, (string Path, int Line)> FindPlaces(TableDataBase table)
    {
        var places = PathsOf(table).SelectMany(path => LocatedJson.Parse(Texts.Read(path)).Items.Select(row => (path, row.Line)));
        return table.AllRows.Zip(places.Where((_, index) => !table.RepeatedRows.Contains(index))).ToDictionary(ReferenceEqualityComparer.Instance);
    }

    /// <summary>Counts a missing translation. It is reported as a finding only in a strict run.</summary>
    public void AddUntranslated(string path, int line, string key)
    {
        Untranslated++;
        if (IsStrict)
            Add(path, line, $"{key} has only its English text");
    }

    /// <summary>The hand-written source files in these folders.</summary>
    public IEnumerable<string> SourceFiles(params string[] folders) =>
        folders.SelectMany(folder => Directory.EnumerateFiles(Path.Combine(Root, folder), "*.cs", SearchOption.AllDirectories))
            .Where(file => !file.Contains($"{Path.DirectorySeparatorChar}obj{Path.DirectorySeparatorChar}"));

    /// <summary>Loads all tables, so that checks can look up rows.</summary>
    public void LoadTables() => GameTables.Load(Texts);

    // The file that contains this text. For a missing text, this is the file that should exist.
    private string ToFile(string path) =>
        Path.HasExtension(path) ? path
        : Texts.FindFile(path) is { } file ? Path.GetRelativePath(Root, file)
        : $"content/{path.ToLowerInvariant()}.json";

    private static string FindRoot()
    {
        var folder = new DirectoryInfo(AppContext.BaseDirectory);
        while (!Directory.Exists(Path.Combine(folder.FullName, "content")))
            folder = folder.Parent ?? throw new DirectoryNotFoundException("No folder \"content\" above the program.");
        return folder.FullName;
    }
}
