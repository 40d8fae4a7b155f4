using System.Globalization;
using Kiv.Engine.Sound;
using Kiv.Tables.Paths;

namespace Kiv.Client.Util;

/// <summary>A sound with a name. Some sounds have several recordings, and the same one never plays twice in a row.</summary>
internal sealed class JOVSoundClip
{
    private AudioClip[] _takes = [];
    private int _lastTake = -1;

    private JOVSoundClip(string path, string[] packages)
    {
        Path = path;
        Packages = packages;
    }

    /// <summary>The path of the file. Two names with the same path are the same piece of music.</summary>
    public string Path { get; }

    public string[] Packages { get; }

    /// <summary>The time in seconds for which the effect is repeated, or 0 if <see cref="LoopCount"/> counts instead.</summary>
    public float Duration { get; private init; }

    /// <summary>How many times the effect is played, or 0 if <see cref="Duration"/> counts instead.</summary>
    public int LoopCount { get; private init; }

    /// <summary>The number of loaded packages that contain this clip.</summary>
    public int UsageCount { get; set; }

    public bool IsLoaded { get; private set; }

    /// <summary>Whether this is a short piece of music that is played as an effect.</summary>
    public bool IsJingle => !IsMusic && Path.StartsWith("Sounds/Music/", StringComparison.Ordinal);

    public bool HasTakes => _takes.Length > 1;

    private bool IsMusic { get; init; }

    /// <summary>Creates the sound for a row of the table, or returns null if it can't be played.</summary>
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

    /// <summary>Starts to decode the sound on another thread. Music is large, so it is only decoded while it plays.</summary>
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
