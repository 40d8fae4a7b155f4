using System.Collections;
using System.Diagnostics;
using Kiv.Engine.Sound;
using Kiv.Tables.Paths;
using R3;
using Debug = Kiv.Common.Debug;

namespace Kiv.Client.Util;

/// <summary>Plays music, effects and voice lines by name. Nothing can be heard before <see cref="Initialize"/>.</summary>
public sealed class SoundClipController : DisposableSingleton<SoundClipController>, IDisposable
{
    /// <summary>The volume of the music during a jingle, which is ten decibels lower than usual.</summary>
    private const float UnderJingle = 0.316f;
    private const float ReturnSeconds = 0.6f, MusicFadeSeconds = 0.4f, JingleFadeSeconds = 0.2f;

    /// <summary>
    /// The pitch of sounds with several recordings varies by this many semitones. This makes repetitions less noticeable.
    /// </summary>
    private const float Wander = 0.4f;

    /// <summary>In seconds. Two equal sounds that start closer together than this are heard as one that is too loud.</summary>
    private const double TwinSeconds = 0.06;

    /// <summary>
    /// All jingles share this key, so that several at once lower the music only once. The keys of other multipliers begin at 1.
    /// </summary>
    private const int JingleKey = 0;

    private readonly HashSet<string> _missed = [];
    private readonly Dictionary<string, JOVSoundClip> _clips = [];
    private readonly List<string> _packages = [];
    private readonly Dictionary<string, AudioPlayInfo> _managedClips = [];
    private readonly Dictionary<string, NamedTrack> _namedTracks = [];

    /// <summary>For each file, when it was last started as an effect.</summary>
    private readonly Dictionary<string, (double Time, AudioPlayInfo Playing)> _started = [];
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
    private IDisposable? _update;

    /// <summary>The volume of all sounds together.</summary>
    public static float GlobalVolume
    {
        get => Host.Current.Sound.Volume;
        set => Host.Current.Sound.Volume = value;
    }

    public bool IsInitialized => _tracks != null;

    /// <summary>The name of the music that was started last.</summary>
    public string? BgmName { get; private set; }

    /// <summary>If set to false, the music is silent. If set to true again, it continues where it was.</summary>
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

    /// <summary>
    /// If set to false, effects stop. Repeating effects are only silent, and can be heard again when this is set to true.
    /// </summary>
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

    /// <summary>
    /// True while an online match has no connection. Endless effects are silent then, because nothing can end them: a trapped player stays
    /// trapped until the connection is back.
    /// </summary>
    public bool IsLineLost { get; set; }

    /// <summary>The names of all clips that can be played.</summary>
    public IEnumerable<string> ClipNames => _clips.Keys;

    /// <summary>Reads the table of sounds and the player's settings. Only the first call has an effect.</summary>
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
        _update = Host.Current.On(FramePhase.LateUpdate, PauseEndlessEffects);
    }

    public void Dispose()
    {
        _update?.Dispose();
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

    /// <summary>
    /// Loads a set of clips. They stay in memory until the returned object is disposed and <see cref="FlushUnusedSoundClips"/> is called.
    /// </summary>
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
        Debug.Log($"[SoundClipController] Package Loaded - {package}, Time : {(int)Stopwatch.GetElapsedTime(start).TotalMilliseconds}ms");
        return Disposable.Create(() => UnloadSoundClipPackage(package));
    }

    public void UnloadSoundClipPackage(string package)
    {
        if (!_packages.Remove(package))
            return;
        foreach (var clip in _clips.Values.Where(clip => clip.Packages.Contains(package)))
            clip.UsageCount--;
    }

    /// <summary>Frees the clips that no loaded package contains.</summary>
    public void FlushUnusedSoundClips()
    {
        var start = Stopwatch.GetTimestamp();
        foreach (var clip in _clips.Values.Where(clip => clip.UsageCount < 1))
            clip.Unload();
        Debug.Log($"[SoundClipController] Unload time : {(int)Stopwatch.GetElapsedTime(start).TotalMilliseconds}ms");
    }

    /// <summary>
    /// Plays a clip of a loaded package as endless music. If the same piece is already playing, it continues. Any other piece fades out.
    /// </summary>
    public void PlayBGM(string clipName)
    {
        if (_bgm == null || !_clips.TryGetValue(clipName, out var clip) || !clip.IsLoaded)
            return;
        BgmName = clipName;
        // The volume is still low if the player left during FadeoutBGM.
        _bgm.Volume = BgmVolume;
        if (_bgm.IsPlaying && _piece == clip.Path)
        {
            _bgm.Resume();
            return;
        }
        StopBGM();
        (_bgm.Clip, _bgm.Loop, _bgm.Pitch, _piece) = (clip.NextTake(), true, 1, clip.Path);
        _bgm.Play();
    }

    /// <summary>Whether this effect is playing. For music, see <see cref="BgmName"/>.</summary>
    public bool IsPlaying(string clipName) => _tracks?.All.Any(track => track.Source.IsPlaying && track.Owner?.ClipName == clipName) == true
        || _loops.Exists(loop => loop.Source.IsPlaying && loop.Name == clipName);

    public void StopBGM(float fadeSeconds = MusicFadeSeconds) => _bgm?.Stop(fadeSeconds);

    public void PauseBGM() => _bgm?.Pause();

    public void UnPauseBGM() => _bgm?.Resume();

    /// <summary>
    /// Fades the music out, stops it, and then restores the volume. The duration is the time for a change from full volume to silence.
    /// </summary>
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

    /// <summary>
    /// Plays an effect as often or as long as the table says. For endless effects, use <see cref="PlayFXClipForever"/>. If the same file has
    /// just started, it doesn't start again, unless the new sound has a place, a delay or a volume of its own.
    /// </summary>
    /// <param name="isMustAlive">Whether newer effects must not interrupt this one.</param>
    /// <param name="overrideVolume">A volume that ignores the player's settings.</param>
    /// <param name="semitones">How much higher the effect is played than it was recorded.</param>
    /// <param name="place">Where the sound comes from, or null for sounds without a place, such as those of the interface.</param>
    public AudioPlayInfo PlayFXClip(
        string? clipName, float delay = 0, bool isMustAlive = false, float? overrideVolume = null, int semitones = 0, SoundPlace? place = null)
    {
        if (Find(clipName) is not { } clip || clip is { Duration: 0, LoopCount: 0 })
            return AudioPlayInfo.Empty;
        var now = Host.Current.Clock.UnscaledTime;
        if (delay == 0 && overrideVolume == null && place == null && !clip.IsJingle && _started.TryGetValue(clip.Path, out var last)
            && now - last.Time is >= 0 and < TwinSeconds && last.Playing is { IsPlaying: true, Track: { } same })
        {
            // The first one may come from far away.
            Put(same, SoundPlace.Near);
            return last.Playing;
        }
        if (TakeTrack(isMustAlive, place ?? SoundPlace.Near) is not { } track)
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
        _started[clip.Path] = (now + delay, playing);
        return playing;
    }

    public AudioPlayInfo PlayFXClipForever(string? clipName, float delay = 0) =>
        Find(clipName) is { } clip && TakeTrack(isMustAlive: true, SoundPlace.Near) is { } track
            ? new AudioPlayInfo(track, clip.NextTake(), clipName!, float.MaxValue).SetDelay(delay).PlayInfinite()
            : AudioPlayInfo.Empty;

    /// <summary>
    /// Plays a clip on a source of its own. Later changes of the volume don't affect it. If it repeats, the caller must stop it.
    /// </summary>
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

    /// <summary>Repeats a sound at the volume of the player's settings, which no multiplier lowers. The caller must stop it.</summary>
    public AudioSource? PlayAlarm(string clipName)
    {
        var source = PlayClipExceptionally(clipName, loop: true);
        source?.Volume = _effects.StoredVolume;
        return source;
    }

    /// <summary>Plays a clip on the track with this name. It replaces the clip that is playing there.</summary>
    public void PlayWithTrack(string clipName, string trackName, float crossFadeDuration)
    {
        if (Find(clipName) is { } clip)
            _namedTracks.GetOrAdd(trackName, () => new NamedTrack(() => CreateAudioSource()!)).Play(clip.NextTake(), EffectVolume, crossFadeDuration);
    }

    public void StopTrack(string trackName) => _namedTracks.GetOrDefault(trackName)?.Stop();

    /// <summary>Stores a sound under a key. An earlier sound with the same key stops.</summary>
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

    /// <summary>
    /// Creates a source for a single caller, at the volume of effects. Returns null before the controller is initialised.
    /// </summary>
    public AudioSource? CreateAudioSource()
    {
        var source = CreateDedicatedAudioSource();
        source?.Volume = EffectVolume;
        return source;
    }

    /// <summary>Creates a source whose volume the caller controls. Returns null before the controller is initialised.</summary>
    public AudioSource? CreateDedicatedAudioSource() => IsInitialized ? Host.Current.Sound.CreateSource() : null;

    /// <summary>Call this after the player has changed a volume in the settings. Sounds that are muffled stay muffled.</summary>
    public void ApplyVolumes()
    {
        (BgmVolume, EffectVolume) = (_music.Product(), _effects.Product());
        foreach (var (_, source) in _loops)
            source.Volume = _effects.StoredVolume;
    }

    /// <summary>Multiplies the volume by a factor, until the returned key is removed.</summary>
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

    /// <summary>
    /// Two pieces of music shouldn't play at full volume together. So this stops the last jingle, and lowers the music until the new one
    /// ends.
    /// </summary>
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

    /// <summary>
    /// Silences endless effects while the time stands still or the line is lost. An alarm would otherwise sound until that is over.
    /// </summary>
    private void PauseEndlessEffects()
    {
        var clock = Host.Current.Clock;
        var isPaused = clock.IsPaused || clock.Scale <= 0 || IsLineLost;
        foreach (var (_, source) in _loops)
            SetPaused(source);
        foreach (var track in _tracks!.All)
            if (track.Owner is { TotalPlayTime: float.MaxValue })
                SetPaused(track.Source);

        void SetPaused(AudioSource source)
        {
            if (isPaused)
                source.Pause();
            else
                source.Resume();
        }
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
        Put(track, place);
        return track;
    }

    private void Put(Track track, SoundPlace place)
    {
        track.Loudness = place.Loudness;
        (track.Source.Volume, track.Source.Pan) = (EffectVolume * place.Loudness, place.Pan);
    }

    /// <summary>Calculates a volume as the player's setting multiplied by all factors.</summary>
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

        public float Product() => _multipliers.Values.Aggregate(getStored(), static (volume, ratio) => volume * ratio);
    }
}
