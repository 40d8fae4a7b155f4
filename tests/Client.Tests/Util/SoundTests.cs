/*
 * Runs sound effects, alarms, music, emotes and voice lines in a test host and checks which of
 * them play and how loudly. The constructor writes short silent files and a clip table, and the
 * tests reach the controller through its shared instance. Effects are refused until Initialize has
 * run, so tests of the controller call it first. Time passes only through Run, which makes the
 * number of frames between two calls part of what is tested.
 */
using System.Text;
using Kiv.Client.Util;
using Kiv.Engine.Content;
using Kiv.Tables;
using Kiv.Tables.Paths;
using Xunit;

namespace Kiv.Client.Tests.Util;

/// <summary>
/// xunit doesn't run the classes of one collection in parallel, which matters here because the
/// tests change shared instances such as DevicePreferences.Instance.
/// </summary>
[Collection("Host")]
public sealed class SoundTests : IDisposable
{
    /// <summary>
    /// xunit makes a new instance of the class for a test, so no two tests share a folder.
    /// </summary>
    private readonly string _folder = Directory.CreateTempSubdirectory("kiv-sound").FullName;
    private readonly ClientHost _test;

    public SoundTests()
    {
        foreach (var name in new[] { "pop", "pop_2", "tune" })
            File.WriteAllBytes(Path.Combine(_folder, $"{name}.wav"), SilentWav(seconds: 0.5f));
        // The folders are in lower case while the table says Sounds/Music, so finding fanfare must
        // not depend on case.
        File.WriteAllBytes(Path.Combine(Directory.CreateDirectory(Path.Combine(_folder, "sounds", "music")).FullName, "fanfare.wav"), SilentWav(seconds: 0.5f));
        File.WriteAllText(Path.Combine(_folder, "notes.txt"), "no sound");
        _test = new ClientHost(new Resources(_folder));
        var table = new ResourcePathSoundClipsTable();
        // The time is a number of repeats (1/번, 3/번), a number of seconds (1.2/초), endless (무한/번)
        // or BGM for music. The rows text, loose, missing and odd each lack one thing: a sound
        // file, a package, an existing file and a readable time.
        table.LoadDataFromText("""
            [{"_clipName":"pop","_filePath":"pop","_packages":["GLOBAL"],"_time":"1/번"},
             {"_clipName":"pop3","_filePath":"pop","_packages":["GLOBAL"],"_time":"3/번"},
             {"_clipName":"rain","_filePath":"pop","_packages":["GLOBAL"],"_time":"1.2/초"},
             {"_clipName":"alarm","_filePath":"pop","_packages":["GLOBAL"],"_time":"무한/번"},
             {"_clipName":"bgm","_filePath":"tune","_packages":["MATCH"],"_time":"BGM"},
             {"_clipName":"same","_filePath":"tune","_packages":["MATCH"],"_time":"BGM"},
             {"_clipName":"other","_filePath":"pop","_packages":["MATCH"],"_time":"BGM"},
             {"_clipName":"text","_filePath":"notes","_packages":["GLOBAL"],"_time":"1/번"},
             {"_clipName":"fanfare","_filePath":"Sounds/Music/fanfare","_packages":["GLOBAL"],"_time":"1/번"},
             {"_clipName":"loose","_filePath":"pop","_packages":[],"_time":"1/번"},
             {"_clipName":"missing","_filePath":"nothing","_packages":["GLOBAL"],"_time":"1/번"},
             {"_clipName":"odd","_filePath":"pop","_packages":["GLOBAL"],"_time":"soon"}]
            """);
        DataTableLoader.Instance.SetTableData(table);
    }

    private static SoundClipController Sound => SoundClipController.Instance;

    public void Dispose()
    {
        // The host ends before the folder it takes its resources from is deleted.
        _test.Dispose();
        Directory.Delete(_folder, recursive: true);
    }

    [Fact]
    public void Only_complete_rows_can_be_played_and_nothing_before_the_start()
    {
        Assert.Same(AudioPlayInfo.Empty, Sound.PlayFXClip("pop"));
        Sound.Initialize();
        // Eight of the twelve rows remain. Those of MATCH are listed although that package hasn't
        // been loaded.
        Assert.Equal(["alarm", "bgm", "fanfare", "other", "pop", "pop3", "rain", "same"], Sound.ClipNames.Order());
        // An endless clip is refused here, since it would have no end; PlayFXClipForever is the
        // call for it.
        Assert.Same(AudioPlayInfo.Empty, Sound.PlayFXClip("alarm"));
        // The files last 0.5 seconds, so three repeats take 1.5, while a time in seconds is taken
        // as it is.
        Assert.Equal([0.5f, 1.5f, 1.2f], new[] { "pop", "pop3", "rain" }.Select(name => PlayLater(name).TotalPlayTime));
    }

    [Fact]
    public void An_eleventh_effect_cuts_off_the_oldest_that_may_be()
    {
        Sound.Initialize();
        // This one and the nine others make ten, so pop is the eleventh. The oldest is exempt
        // through isMustAlive, and the loss falls on others[0].
        var first = Sound.PlayFXClip("rain", isMustAlive: true);
        var others = Enumerable.Range(0, 9).Select(_ => PlayLater("rain")).ToList();
        Assert.True(PlayLater("pop").IsValid);
        Assert.Equal((true, false, true), (first.IsValid, others[0].IsValid, others[1].IsValid));

        // Ten endless alarms leave nothing that may be cut off, so the newcomer is refused
        // instead.
        for (var i = 0; i < 10; i++)
            Sound.PlayFXClipForever("alarm");
        Assert.Same(AudioPlayInfo.Empty, PlayLater("pop"));
    }

    [Fact]
    public void Equal_sounds_at_the_same_moment_are_played_once()
    {
        Sound.Initialize();
        var first = Sound.PlayFXClip("pop");
        _test.Run(2);
        // pop3 is another row with the same file, and two frames later it still counts as the same
        // sound. A different place or a wait of four frames makes it a new one.
        Assert.Same(first, Sound.PlayFXClip("pop3"));
        Assert.NotSame(first, Sound.PlayFXClip("pop", place: new SoundPlace(0.5f, 0)));
        Assert.NotSame(first, PlayLater("pop"));

        // The wait keeps the earlier sounds from being matched. The second pop then joins the one
        // that was begun at a place and lifts it to the full effect volume.
        _test.Run(4);
        var far = Sound.PlayFXClip("pop", place: new SoundPlace(0.2f, 1));
        Assert.Same(far, Sound.PlayFXClip("pop"));
        Assert.Equal(Sound.EffectVolume, far.Volume);

        // Switching effects off ends the running pop, so an equal one at the same moment must not
        // be answered with that dead entry.
        Sound.EffectEnabled = false;
        Sound.EffectEnabled = true;
        Assert.True(Sound.PlayFXClip("pop").IsPlaying);
    }

    [Fact]
    public void A_changed_volume_also_counts_for_alarms_and_stays_muffled()
    {
        Sound.Initialize();
        var muffled = Sound.AddEffectVolumeMultiplier(0.25f);
        var alarm = Sound.PlayAlarm("alarm")!;
        DevicePreferences.Instance.SoundEffectVolume = 0.8f;
        // The preference is changed behind the controller's back, and this call carries it over to
        // what is playing. The multiplier gives 0.8 * 0.25 = 0.2 for effects, but the alarm stays
        // at 0.8.
        Sound.ApplyVolumes();
        Assert.Equal((0.8f, 0.2f), (alarm.Volume, Sound.EffectVolume));
        Sound.RemoveEffectVolumeMultiplier(muffled);
        Assert.Equal(0.8f, Sound.EffectVolume);
    }

    [Fact]
    public void Effects_that_were_switched_off_are_not_finished_later()
    {
        Sound.Initialize();
        Sound.PlayFXClip("pop");
        Sound.PlayFXClipForever("alarm");
        Sound.EffectEnabled = false;
        Assert.Same(AudioPlayInfo.Empty, Sound.PlayFXClip("pop"));
        Sound.EffectEnabled = true;
        // The single effect is gone for good, while the endless one is there again once effects
        // are back on.
        Assert.Equal((false, true), (Sound.IsPlaying("pop"), Sound.IsPlaying("alarm")));
    }

    [Fact]
    public void Multipliers_start_from_the_stored_volume()
    {
        Sound.Initialize();
        DevicePreferences.Instance.SoundEffectVolume = 0.8f;
        // The new preference is picked up without ApplyVolumes: 0.8 * 0.25 * 0.5 = 0.1. Music
        // keeps its own 0.5 throughout.
        var first = Sound.AddEffectVolumeMultiplier(0.25f);
        var second = Sound.AddEffectVolumeMultiplier(0.5f);
        Assert.Equal(0.1f, Sound.EffectVolume, 0.0001f);
        Sound.RemoveEffectVolumeMultiplier(first);
        Sound.RemoveEffectVolumeMultiplier(second);
        Assert.Equal(0.8f, Sound.EffectVolume);
        Assert.Equal(0.5f, Sound.BgmVolume);
    }

    [Fact]
    public void Music_makes_room_for_jingles_once()
    {
        Sound.Initialize();
        var volume = Sound.BgmVolume;
        var first = Sound.PlayFXClip("fanfare");
        var second = Sound.PlayFXClip("fanfare");
        // A second jingle replaces the first instead of sounding over it.
        Assert.Equal((false, true), (first.IsPlaying, second.IsPlaying));
        _test.Run(10);
        // Two jingles were started, but the music is lowered once; twice would give about 0.1 of
        // its volume. After the jingle it is back at exactly the old value.
        Assert.Equal(0.316f * volume, Sound.BgmVolume, 0.001f);
        _test.Run(60);
        Assert.Equal(volume, Sound.BgmVolume);
    }

    [Fact]
    public void Music_goes_on_until_another_piece_is_wanted()
    {
        Sound.Initialize();
        Sound.LoadSoundClipPackage("MATCH");
        Sound.PlayBGM("bgm");
        _test.Run(2);
        var begun = Assert.Single(_test.Host.Sound.Playing);
        Sound.PlayBGM("same");
        _test.Run(2);
        // same and bgm share the file tune, so the running sound keeps its start and only the name
        // changes.
        Assert.Equal((begun.Started, "same"), (Assert.Single(_test.Host.Sound.Playing).Started, Sound.BgmName));
        Sound.PlayBGM("other");
        _test.Run(2);
        // Old and new music overlap while one fades into the other, and thirty frames later only
        // the new one is left.
        Assert.Equal(2, _test.Host.Sound.Playing.Count);
        _test.Run(30);
        // Only three letters are compared, so that pop_2 would be accepted as well as pop.
        Assert.Equal("pop", Assert.Single(_test.Host.Sound.Playing).Clip.Name[..3]);
    }

    [Fact]
    public void An_alarm_is_as_loud_in_a_bubble_and_silent_without_effects()
    {
        Sound.Initialize();
        Sound.AddEffectVolumeMultiplier(0.25f);
        var alarm = Sound.PlayAlarm("alarm")!;
        Assert.Equal(DevicePreferences.Instance.SoundEffectVolume, alarm.Volume);
        Sound.EffectEnabled = false;
        Assert.False(alarm.Enabled);
    }

    [Fact]
    public void Endless_effects_are_silent_in_a_pause()
    {
        Sound.Initialize();
        var alarm = Sound.PlayAlarm("alarm")!;
        var warning = Sound.PlayFXClipForever("alarm");
        var button = Sound.PlayFXClip("pop");
        using (_test.Host.Clock.Pause())
        {
            _test.Run(1);
            Assert.True(alarm.IsPaused);
            // The button is the one sound still heard. The warning is muted but goes on counting
            // as playing.
            Assert.Single(_test.Host.Sound.Playing, static sound => sound.Volume > 0);
            Assert.True(button.IsPlaying && warning.IsPlaying);
        }
        _test.Run(1);
        Assert.False(alarm.IsPaused);
        _test.Host.Clock.Scale = 0;
        _test.Run(1);
        Assert.True(alarm.IsPaused, "in a replay that stands still");
        (_test.Host.Clock.Scale, Sound.IsLineLost) = (1, true);
        _test.Run(1);
        Assert.True(alarm.IsPaused, "while the connection is lost");
    }

    [Fact]
    public void Each_line_of_a_voice_takes_the_volume_of_its_time()
    {
        // Both lines get the same source, so the volume of the second has to replace that of the
        // first.
        var source = _test.Host.Sound.CreateSource();
        var (track, line) = (new NamedTrack(() => source), _test.Host.Resources.Load<Engine.Sound.AudioClip>("pop")!);
        track.Play(line, volume: 1, crossFadeDuration: 0);
        track.Play(line, volume: 0.25f, crossFadeDuration: 0);
        Assert.Equal(0.25f, source.Volume);
    }

    [Fact]
    public void A_line_that_cuts_in_fades_into_the_last_one()
    {
        var sources = new List<Engine.Sound.AudioSource>();
        var track = new NamedTrack(() =>
        {
            sources.Add(_test.Host.Sound.CreateSource());
            return sources[^1];
        });
        var line = _test.Host.Resources.Load<Engine.Sound.AudioClip>("pop")!;
        track.Play(line, volume: 1, crossFadeDuration: 0.25f);
        track.Play(line, volume: 1, crossFadeDuration: 0.25f);
        // The first line has nothing to fade from and is at full volume at once, while the second
        // starts at 0 on a source of its own.
        Assert.Equal((1f, 0f), (sources[0].Volume, sources[1].Volume));
        _test.Run(20);
        Assert.Equal((false, true, 1f), (sources[0].IsPlaying, sources[1].IsPlaying, sources[1].Volume));
    }

    [Fact]
    public void Music_plays_from_loaded_packages_and_fades_out()
    {
        Sound.Initialize();
        // MATCH isn't loaded yet, so this call must do no harm to the one that follows the
        // loading.
        Sound.PlayBGM("bgm");
        Sound.LoadSoundClipPackage("MATCH");
        Sound.PlayBGM("bgm");
        var fade = _test.Host.StartRoutine(Sound.FadeoutBGM(duration: 1));
        _test.Run(20);
        Assert.False(fade.IsDone);
        _test.Run(10);
        Assert.True(fade.IsDone);
        // The fade ends the music without touching the volume that the user has set.
        Assert.Equal(0.5f, Sound.BgmVolume);
    }

    [Fact]
    public void Emotes_of_others_make_room_for_the_next()
    {
        Sound.Initialize();
        Sound.EffectVolume = 0.4f;
        var mine = EmoteSoundManager.Instance.Play(isMine: true, "rain");
        var other = EmoteSoundManager.Instance.Play(isMine: false, "rain");
        // Emotes of others have half the effect volume: 0.4 / 2 = 0.2.
        Assert.Equal((0.4f, 0.2f), (mine.Volume, other.Volume));
        EmoteSoundManager.Instance.Play(isMine: false, "rain");
        _test.Run(15);
        var fading = other.Volume;
        // This comes in the middle of the fade, which must not jump back to 0.2 and begin again.
        EmoteSoundManager.Instance.Play(isMine: false, "rain");
        _test.Run(1);
        Assert.True(other.Volume < fading, "goes on fading from where it was");
        _test.Run(30);
        // The fade stops at a tenth of the effect volume, 0.4 / 10 = 0.04, and the user's own
        // emote is left alone.
        Assert.Equal((0.4f, 0.04f), (mine.Volume, other.Volume));
    }

    /// <summary>Plays an effect after a pause, so that it doesn't count as the same sound as the last one.</summary>
    private AudioPlayInfo PlayLater(string name)
    {
        _test.Run(4);
        return Sound.PlayFXClip(name);
    }

    /// <summary>
    /// Writes 16-bit mono PCM, so a sample has two bytes: 0.5 seconds at 8000 samples a second make
    /// 4000 samples and 8000 bytes.
    /// </summary>
    private static byte[] SilentWav(float seconds)
    {
        const int Rate = 8000;
        var size = (int)(Rate * seconds) * 2;
        using var file = new MemoryStream();
        using var writer = new BinaryWriter(file, Encoding.ASCII);
        writer.Write("RIFF"u8);
        // The RIFF size leaves out the first eight bytes, so 36 bytes of header remain besides the
        // samples.
        writer.Write(36 + size);
        writer.Write("WAVEfmt "u8);
        writer.Write(16);
        // Two 16-bit fields in one little-endian number: format 1, which is PCM, and one channel.
        writer.Write(0x00010001);
        writer.Write(Rate);
        writer.Write(Rate * 2);
        // Again two fields: 2 bytes per sample frame, then 16 bits per sample.
        writer.Write(0x00100002);
        writer.Write("data"u8);
        writer.Write(size);
        writer.Write(new byte[size]);
        return file.ToArray();
    }
}
