using System.Collections;
using System.Diagnostics;
using Kiv.Engine.Sound;
using Kiv.Tables.Paths;
using R3;
using Debug = Kiv.Common.Debug;

namespace Kiv.Client.Util;

/// <summary>Plays music, effects and voice lines by name. Before <see cref="Initialize"/> it is silent.</summary>
public sealed class SoundClipController : DisposableSingleton<SoundClipController>, IDisposable
{
    /// <summary>What is left of the music under a jingle: ten decibels less.</summary>
    private const float UnderJingle = 0.316f;
    private const float ReturnSeconds = 0.6f, MusicFadeSeconds = 0.4f, JingleFadeSeconds = 0.2f;

    /// <summary>Semitones by which sounds with several takes wander, so that their few takes seem many.</summary>
    private const float Wander = 0.4f;

    /// <summary>Several jingles at once lower the music as far as one. Other multipliers have keys from 1 on.</summary>
    private const int JingleKey = 0;

    private readonly HashSet<string> _missed = [];
    private readonly Dictionary<string, JOVSoundClip> _clips = [];
    private readonly List<string> _packages = [];
    private readonly Dictionary<string, AudioPlayInfo> _managedClips = [];
    private readonly Dictionary<string, NamedTrack> _namedTracks = [];
    private readonly List<(string Name, AudioSource Source)> _loops = [];
    private readonly VolumeChannel _effects = new(() => DevicePreferences.Instance.SoundEffectVolume);
    private readonly VolumeChannel _music = new(() => DevicePreferences.Instance.SoundBgmVolume);
    private AudioSource? _bgm;
    private TrackPool? _tracks;
    private bool _isEffectEnabled = true;
    private bool _isBgmEnabled = true;
    private int _lastMultiplier;
    private string? _piece;
    private AudioPlayInfo _jingle = AudioPlayInfo.Empty;
    private Routine? _roomForJingle;

    /// <summary>The volume over all sounds.</summary>
    public static float GlobalVolume
    {
        get => Host.Current.Sound.Volume;
        set => Host.Current.Sound.Volume = value;
    }

    public bool IsInitialized => _tracks != null;

    /// <summary>The name of the music that was started last.</summary>
    public string? BgmName { get; private set; }

    /// <summary>Disabled music falls silent and goes on where it was.</summary>
    public bool BgmEnabled
    {
        get => _isBgmEnabled;
        set
        {
            _isBgmEnabled = value;
            if (_bgm != null)
                _bgm.Enabled = value;
        }
    }

    /// <summary>Disabled effects end, but for those that repeat: they fall silent until effects are enabled again.</summary>
    public bool EffectEnabled
    {
        get => _isEffectEnabled;
        set
        {
            _isEffectEnabled = value;
            foreach (var source in _tracks?.All.Select(static track => track.Source) ?? [])
            {
                source.Enabled = value;
                if (!value && !source.Loop)
                    source.Stop();
            }
            foreach (var (_, source) in _loops)
                source.Enabled = value;
        }
    }

    public float BgmVolume
    {
        get => _music.Volume;
        set
        {
            _music.Volume = value;
            if (_bgm != null)
                _bgm.Volume = value;
        }
    }

    public float EffectVolume
    {
        get => _effects.Volume;
        set
        {
            _effects.Volume = value;
            foreach (var track in _tracks?.All ?? [])
                track.Source.Volume = value * track.Loudness;
        }
    }

    public float BgmPitch
    {
        get => _bgm?.Pitch ?? 1;
        set
        {
            if (_bgm != null)
                _bgm.Pitch = value;
        }
    }

    /// <summary>All names that can be played.</summary>
    public IEnumerable<string> ClipNames => _clips.Keys;

    /// <summary>Reads the table of sounds and the player's settings, once.</summary>
    public void Initialize()
    {
        if (IsInitialized)
            return;
        foreach (var row in ResourcePathSoundClipsTable.Get()?.Rows ?? [])
            if (JOVSoundClip.Create(row) is { } clip)
                _clips.TryAdd(row.ClipName, clip);
        var sound = Host.Current.Sound;
        _bgm = sound.CreateSource();
        _tracks = new TrackPool(sound.CreateSource);
        var settings = DevicePreferences.Instance;
        (BgmEnabled, EffectEnabled) = (settings.SoundIsBgmOn, settings.SoundIsEffectOn);
        (BgmVolume, EffectVolume) = (settings.SoundBgmVolume, settings.SoundEffectVolume);
    }

    public void Dispose()
    {
        _bgm?.Stop();
        foreach (var track in _tracks?.All ?? [])
        {
            track.Source.Stop();
            track.Owner = null;
        }
        foreach (var track in _namedTracks.Values)
            track.Stop();
        _tracks = null;
        _bgm = null;
    }

    /// <summary>Loads a set of clips. They stay until the result is disposed and unused clips are flushed.</summary>
    public IDisposable LoadSoundClipPackage(string package)
    {
        if (_packages.Contains(package))
            return Disposable.Empty;
        var start = Stopwatch.GetTimestamp();
        foreach (var clip in _clips.Values.Where(clip => clip.Packages.Contains(package)))
        {
            clip.Load();
            clip.UsageCount++;
        }
        _packages.Add(package);
        Debug.Log($"Sounds of {package} loaded in {Stopwatch.GetElapsedTime(start).TotalMilliseconds:0} ms");
        return Disposable.Create(() => UnloadSoundClipPackage(package));
    }

    public void UnloadSoundClipPackage(string package)
    {
        if (!_packages.Remove(package))
            return;
        foreach (var clip in _clips.Values.Where(clip => clip.Packages.Contains(package)))
            clip.UsageCount--;
    }

    /// <summary>Frees the clips that no package in use holds.</summary>
    public void FlushUnusedSoundClips()
    {
        foreach (var clip in _clips.Values.Where(clip => clip.UsageCount < 1))
            clip.Unload();
    }

    /// <summary>Plays a clip of a loaded package as music, without end. What plays already goes on; another piece fades out.</summary>
    /// <param name="delay">Seconds until it begins. The other piece ends at once.</param>
    public void PlayBGM(string clipName, float delay = 0)
    {
        if (_bgm == null || !_clips.TryGetValue(clipName, out var clip) || !clip.IsLoaded)
            return;
        BgmName = clipName;
        if (_bgm.IsPlaying && _piece == clip.Path)
        {
            _bgm.Resume();
            return;
        }
        StopBGM();
        (_bgm.Clip, _bgm.Loop, _bgm.Pitch, _piece) = (clip.NextTake(), true, 1, clip.Path);
        _bgm.Play(delay);
    }

    /// <summary>Whether that effect can be heard. Music has <see cref="BgmName"/>.</summary>
    public bool IsPlaying(string clipName) => _tracks?.All.Any(track => track.Source.IsPlaying && track.Owner?.ClipName == clipName) == true
        || _loops.Exists(loop => loop.Source.IsPlaying && loop.Name == clipName);

    public void StopBGM(float fadeSeconds = MusicFadeSeconds) => _bgm?.Stop(fadeSeconds);

    public void PauseBGM() => _bgm?.Pause();

    public void UnPauseBGM() => _bgm?.Resume();

    /// <summary>A routine that lowers the music by a whole volume in the given time, stops it and restores the volume.</summary>
    public IEnumerator FadeoutBGM(float duration = 2)
    {
        while (_bgm != null && _bgm.Volume > 0)
        {
            _bgm.Volume -= Host.Current.Clock.UnscaledDelta / duration;
            yield return null;
        }
        StopBGM();
        _bgm?.Volume = BgmVolume;
    }

    /// <summary>Plays an effect as often or as long as its row says. Endless ones need <see cref="PlayFXClipForever"/>.</summary>
    /// <param name="isMustAlive">Whether it may not be cut off for a newer one.</param>
    /// <param name="overrideVolume">A volume that doesn't follow the player's settings.</param>
    /// <param name="semitones">How much higher than recorded.</param>
    /// <param name="place">Null for what has no place, such as the interface.</param>
    public AudioPlayInfo PlayFXClip(
        string? clipName, float delay = 0, bool isMustAlive = false, float? overrideVolume = null, int semitones = 0, SoundPlace? place = null)
    {
        if (Find(clipName) is not { } clip || clip is { Duration: 0, LoopCount: 0 } || TakeTrack(isMustAlive, place ?? SoundPlace.Near) is not { } track)
            return AudioPlayInfo.Empty;
        var take = clip.NextTake();
        var length = clip.Duration > 0 ? clip.Duration : clip.LoopCount * take.Length;
        var playing = new AudioPlayInfo(track, take, clipName!, length).SetDelay(delay).SetPitch(semitones + WanderOf(clip));
        if (overrideVolume is { } volume)
            playing.SetVolume(volume);
        if (clip.Duration > 0)
            playing.PlayUntil(clip.Duration);
        else
            playing.PlayRepeat(clip.LoopCount);
        if (clip.IsJingle)
            MakeRoomFor(playing);
        return playing;
    }

    public AudioPlayInfo PlayFXClipForever(string? clipName, float delay = 0) =>
        Find(clipName) is { } clip && TakeTrack(isMustAlive: true, SoundPlace.Near) is { } track
            ? new AudioPlayInfo(track, clip.NextTake(), clipName!, float.MaxValue).SetDelay(delay).PlayInfinite()
            : AudioPlayInfo.Empty;

    /// <summary>Plays outside the shared sources, untouched by later changes of volume. The caller stops a loop.</summary>
    public AudioSource? PlayClipExceptionally(string clipName, float delay = 0, float volume = 1, bool loop = false, float pan = 0)
    {
        if (Find(clipName) is not { } clip || CreateAudioSource() is not { } source)
            return null;
        (source.Clip, source.Loop, source.Pan, source.Pitch) = (clip.NextTake(), loop, pan, AudioPlayInfo.ToPitch(WanderOf(clip)));
        source.Volume *= volume;
        source.Play(delay);
        if (loop)
        {
            _loops.RemoveAll(static old => !old.Source.IsPlaying);
            _loops.Add((clipName, source));
        }
        return source;
    }

    /// <summary>Repeats a sound that no multiplier lowers. The caller stops it.</summary>
    public AudioSource? PlayAlarm(string clipName)
    {
        var source = PlayClipExceptionally(clipName, loop: true);
        source?.Volume = _effects.StoredVolume;
        return source;
    }

    /// <summary>Plays on a track of that name, where a new clip takes over from the old one.</summary>
    public void PlayWithTrack(string clipName, string trackName, float crossFadeDuration)
    {
        if (Find(clipName) is { } clip)
            _namedTracks.GetOrAdd(trackName, () => new NamedTrack(() => CreateAudioSource()!)).Play(clip.NextTake(), EffectVolume, crossFadeDuration);
    }

    public void StopTrack(string trackName) => _namedTracks.GetOrDefault(trackName)?.Stop();

    /// <summary>Keeps a sound under a key, where it replaces and stops an earlier one.</summary>
    public void ManageClip(AudioPlayInfo playing, string key)
    {
        if (playing.TotalPlayTime == 0 || string.IsNullOrEmpty(key))
            return;
        _managedClips.GetOrDefault(key)?.Stop();
        _managedClips[key] = playing;
    }

    public void ClearManagedClips()
    {
        foreach (var playing in _managedClips.Values)
            playing.Dispose();
        _managedClips.Clear();
    }

    /// <summary>A source for one caller alone at the volume of effects; null before the controller is initialised.</summary>
    public AudioSource? CreateAudioSource()
    {
        var source = CreateDedicatedAudioSource();
        source?.Volume = EffectVolume;
        return source;
    }

    /// <summary>A source whose volume is the caller's business; null before the controller is initialised.</summary>
    public AudioSource? CreateDedicatedAudioSource() => IsInitialized ? Host.Current.Sound.CreateSource() : null;

    /// <summary>Multiplies the stored volume until the key is removed.</summary>
    public int AddEffectVolumeMultiplier(float ratio)
    {
        EffectVolume = _effects.Set(++_lastMultiplier, ratio);
        return _lastMultiplier;
    }

    public int AddBgmVolumeMultiplier(float ratio)
    {
        BgmVolume = _music.Set(++_lastMultiplier, ratio);
        return _lastMultiplier;
    }

    public void RemoveEffectVolumeMultiplier(int key) => EffectVolume = _effects.Remove(key);

    public void RemoveBgmVolumeMultiplier(int key) => BgmVolume = _music.Remove(key);

    private static float WanderOf(JOVSoundClip clip) => clip.HasTakes ? GlobalRandom.Range(-Wander, Wander) : 0;

    /// <summary>Two pieces of music at once would clash: the last jingle ends, and the music is lowered while this one plays.</summary>
    private void MakeRoomFor(AudioPlayInfo jingle)
    {
        _jingle.Stop(JingleFadeSeconds);
        _jingle = jingle;
        _roomForJingle?.Stop();
        _roomForJingle = Host.Current.StartRoutine(MuffleMusic());
    }

    private IEnumerator MuffleMusic()
    {
        BgmVolume = _music.Set(JingleKey, UnderJingle);
        yield return Wait.Until(() => !_jingle.IsPlaying);
        for (var passed = 0f; passed < ReturnSeconds; passed += Host.Current.Clock.UnscaledDelta)
        {
            BgmVolume = _music.Set(JingleKey, UnderJingle + (1 - UnderJingle) * passed / ReturnSeconds);
            yield return null;
        }
        RemoveBgmVolumeMultiplier(JingleKey);
    }

    private JOVSoundClip? Find(string? clipName)
    {
        if (!IsInitialized || !_isEffectEnabled || string.IsNullOrEmpty(clipName))
            return null;
        if (!_clips.TryGetValue(clipName, out var clip))
        {
            if (_missed.Add(clipName))
                Debug.LogWarning($"there is no sound '{clipName}'");
            return null;
        }
        clip.Load();
        return clip;
    }

    private Track? TakeTrack(bool isMustAlive, SoundPlace place)
    {
        if (_tracks?.Get(isMustAlive) is not { } track)
            return null;
        track.Loudness = place.Loudness;
        (track.Source.Volume, track.Source.Pan) = (EffectVolume * place.Loudness, place.Pan);
        return track;
    }

    /// <summary>The volume in force: what the player has set, times all multipliers.</summary>
    private sealed class VolumeChannel(Func<float> getStored)
    {
        private readonly Dictionary<int, float> _multipliers = [];

        public float StoredVolume => getStored();

        public float Volume { get; set; } = 1;

        public float Set(int key, float ratio)
        {
            _multipliers[key] = ratio;
            return Product();
        }

        public float Remove(int key)
        {
            _multipliers.Remove(key);
            return Product();
        }

        private float Product() => _multipliers.Values.Aggregate(getStored(), static (volume, ratio) => volume * ratio);
    }
}
