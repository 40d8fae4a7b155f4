using System.Globalization;
using Kiv.Engine.Sound;
using Kiv.Tables.Paths;

namespace Kiv.Client.Util;

/// <summary>A sound that can be played by name. Some have several takes, so that no two in a row are the same.</summary>
internal sealed class JOVSoundClip
{
    private AudioClip[] _takes = [];
    private int _lastTake = -1;

    private JOVSoundClip(string path, string[] packages)
    {
        Path = path;
        Packages = packages;
    }

    /// <summary>Names that share a file are the same piece.</summary>
    public string Path { get; }

    public string[] Packages { get; }

    /// <summary>Seconds for which it is repeated as an effect; 0 for none.</summary>
    public float Duration { get; private init; }

    /// <summary>How often it is played as an effect; 0 for none.</summary>
    public int LoopCount { get; private init; }

    /// <summary>How many packages in use hold it.</summary>
    public int UsageCount { get; set; }

    public bool IsLoaded { get; private set; }

    /// <summary>A short piece of music that is played as an effect.</summary>
    public bool IsJingle => !IsMusic && Path.StartsWith("Sounds/Music/", StringComparison.Ordinal);

    public bool HasTakes => _takes.Length > 1;

    private bool IsMusic { get; init; }

    /// <summary>The sound of a row, or null when the row can't be played.</summary>
    public static JOVSoundClip? Create(ResourcePathSoundClipsTable.ResourcePathSoundClipsData row)
    {
        var path = I18N.Locale == I18N.Localization.kSimplifiedChinese && row.ChineseFilePath.Length > 0 ? row.ChineseFilePath : row.FilePath;
        if (row.Packages.Length == 0 || !AudioClip.Exists(Host.Current.Resources, path))
            return null;
        return row.Time.Split('/') switch
        {
            ["BGM"] => new JOVSoundClip(path, row.Packages) { IsMusic = true },
            ["무한", "번"] => new JOVSoundClip(path, row.Packages),
            [var count, "번"] when count.ParseInt32OrDefault(0) is > 0 and var number => new JOVSoundClip(path, row.Packages) { LoopCount = number },
            [var time, "초"] when float.TryParse(time, CultureInfo.InvariantCulture, out var seconds) =>
                new JOVSoundClip(path, row.Packages) { Duration = seconds },
            _ => null,
        };
    }

    /// <summary>Begins to decode, off the main thread. Music is large and decoded as it plays, so its file waits until then.</summary>
    public void Load()
    {
        IsLoaded = true;
        if (!IsMusic)
            ReadTakes();
    }

    public void Unload()
    {
        foreach (var take in _takes)
            take.Unload();
        (_takes, IsLoaded) = ([], false);
    }

    public AudioClip NextTake()
    {
        ReadTakes();
        var drawn = _takes.Length == 1 ? 0 : GlobalRandom.Range(0, _lastTake < 0 ? _takes.Length : _takes.Length - 1);
        _lastTake = _lastTake >= 0 && drawn >= _lastTake && _takes.Length > 1 ? drawn + 1 : drawn;
        return _takes[_lastTake];
    }

    private void ReadTakes()
    {
        if (_takes.Length > 0)
            return;
        var takes = new List<AudioClip>();
        for (var path = Path; JOVResources.Load<AudioClip>(path) is { } take; path = $"{Path}_{takes.Count + 1}")
        {
            take.Load();
            takes.Add(take);
        }
        _takes = [.. takes];
        if (IsMusic && HasTakes)
            for (var i = 0; i < _takes.Length; i++)
                _takes[i].Next = _takes[(i + 1) % _takes.Length];
    }
}
