/*
 * Plays sessions without a sound device and turns their recordings into figures for loudness, the
 * player's own traps, breaks in the music and silence. Run records one long round and then each
 * journey, every one in its own SoundRecording, and the other methods read the recorded moments
 * and the loudness meter. Positions in time are counted in parts of that meter, and
 * LoudnessMeter.PartSeconds converts them to seconds. Several methods also print what they find to
 * the error stream, so that a figure can be traced to a place in the recording.
 */
using Kiv.Client.Stages;
using Kiv.Engine.Sound;
using Kiv.Forge.Sound;
using Kiv.Journeys.Driving;
using Kiv.Journeys.Online;
using Kiv.Protocol;
using Kiv.Server;
using static Kiv.Protocol.GameMode;

namespace Kiv.Bench.Sound;

/// <summary>
/// Records what a player hears on the way from the lobby through a room, a match and its result,
/// and in journeys with fanfares and Monster Mode.
/// </summary>
internal static class SoundBench
{
    /// <summary>
    /// Music that disappears at or below AudibleVolume isn't counted as cut, so a finished fade-out
    /// passes.
    /// </summary>
    private const float SilenceDecibels = -60, AudibleVolume = 0.03f;
    private const double TrapSeconds = 0.6, WorthTelling = 0.5, ShortestStay = 5;
    private const float MatchSeconds = 60;

    /// <summary>
    /// The last journey must be the one that reaches kMMInGame, because Run takes the loudness of
    /// that stage from the last recording.
    /// </summary>
    private static readonly string[] Journeys =
        ["Wins_a_team_match_and_a_level", "Second_tutorial_leads_through_room_match_and_result_to_its_reward", "Clears_the_first_chapter_and_is_paid"];

    private static readonly GameMode[] Modes = [GM_STANDARD, GM_21_STANDARD_2V2, GM_21_INDIV_SURVIVAL_16, GM_21_INDIV_EAT_DUMPLING, GM_21_ZOMBIE];

    [Bench("sound")]
    private static void Run(Report report)
    {
        var round = new SoundRecording();
        using (var game = new Driver(new DriverOptions { Window = round.OpenWindow }))
            PlayRound(game);
        // Also the reference for the fanfares below, so it is measured first.
        var match = LoudnessOf(round, StageEnum.kGamePlay);
        List<SoundRecording> all = [round];
        foreach (var name in Journeys)
        {
            var recording = new SoundRecording();
            // Single throws if a journey was renamed, so the benchmark can't silently skip it.
            Journey.All.Single(journey => journey.Name == name).Play(new DriverOptions { Window = recording.OpenWindow });
            all.Add(recording);
        }
        report.Add("sound.match_lufs", match, "LUFS");
        report.Add("sound.lobby_lufs", LoudnessOf(round, StageEnum.kLobby), "LUFS");
        report.Add("sound.room_lufs", LoudnessOf(round, StageEnum.kScoringMatchingRoom), "LUFS");
        report.Add("sound.result_lufs", LoudnessOf(round, StageEnum.kGameScoreResult), "LUFS");
        report.Add("sound.monster_lufs", LoudnessOf(all[^1], StageEnum.kMMInGame), "LUFS");
        // Takes the loudest fanfare of all sessions, but the match loudness of the first round. A
        // fanfare at -10 LUFS over a match at -16 LUFS gives 6.
        report.Add("sound.jingle_over_match_lu", all.SelectMany(Jingles).Max() - match, "LU");
        report.Add("sound.true_peak_db", all.Max(static one => one.TruePeak), "dBTP");
        // The minimum shows the trap that is hardest to hear, which an average would hide.
        report.Add("sound.own_trap_over_mix_db", OwnTraps(round).Min(), "dB");
        var music = all.ConvertAll(CountBreaks);
        report.Add("sound.music_restarts", music.Sum(static breaks => breaks.Restarts), "times");
        report.Add("sound.music_cuts", music.Sum(static breaks => breaks.Cuts), "times");
        report.Add("sound.longest_silence_s", all.Max(LongestSilence), "s");
    }

    private static void PlayRound(Driver game)
    {
        ServedMatch.LogIn(game, static account => account.AtLevel(9).WithTutorialsDone());
        game.Run(15);
        game.Click("Play");
        game.UntilStage(StageEnum.kScoringMatchingRoom);
        game.UntilStage(StageEnum.kGamePlay, atMost: 90);
        game.UntilStage(StageEnum.kGameScoreResult, atMost: 400);
        // Staying here gives LoudnessOf a visit to measure, since it drops those that don't last
        // longer than ShortestStay.
        game.Run(10);
        ServedMatch.ReturnToLobby(game);
        game.Run(10);
        foreach (var mode in Modes)
            new ServedMatch(game, mode, MatchSeconds).Finish();
    }

    /// <summary>The average loudness of all visits to this stage.</summary>
    private static double LoudnessOf(SoundRecording recording, StageEnum stage)
    {
        var (moments, stays, start) = (recording.Moments, new List<double>(), 0);
        // Goes one step past the last moment, so that the final visit is closed as well. For the
        // stages A, A, B, step 2 closes the visit 0 to 1 and step 3 closes the visit 2 to 2.
        for (var i = 1; i <= moments.Count; i++)
        {
            if (i < moments.Count && moments[i].Stage == moments[start].Stage)
                continue;
            // The visit runs from moment start to moment i - 1. Short visits are dropped.
            if (moments[start].Stage == stage && moments[i - 1].Part - moments[start].Part > ShortestStay / LoudnessMeter.PartSeconds)
            {
                stays.Add(recording.Loudness.Integrated(moments[start].Part..moments[i - 1].Part));
                Tell(recording, moments[start].Part, $"{stays[^1]:0.0} LUFS");
            }
            start = i;
        }
        // Each visit counts the same, however long it was. Average throws if the stage had no
        // visit that was long enough.
        return stays.Average();
    }

    /// <summary>The total loudness while each fanfare plays.</summary>
    private static IEnumerable<double> Jingles(SoundRecording recording) =>
        from sound in Sounds(recording)
        where IsMusic(sound.Clip) && !sound.Clip.IsStreamed
        select recording.Loudness.Integrated(sound.From..sound.Until);

    /// <summary>How much louder the sound of the player's own trap is than all other sounds at its beginning.</summary>
    private static IEnumerable<double> OwnTraps(SoundRecording recording)
    {
        var parts = (int)(TrapSeconds / LoudnessMeter.PartSeconds);
        foreach (var sound in Sounds(recording))
        {
            // Skips short sounds, since some players are freed or popped at once.
            if (!sound.Clip.Name.EndsWith("/held", StringComparison.OrdinalIgnoreCase) || sound.Until - sound.From < parts)
                continue;
            // The recording holds just the finished mix, so the clip is played again alone, at the
            // highest volume it had, to learn its share.
            var mixer = new Mixer();
            new AudioSource(mixer) { Clip = sound.Clip, Volume = sound.Volume }.Play();
            // Left and right samples alternate, so each moment of sound takes two floats.
            var samples = new float[2 * (int)(TrapSeconds * Mixer.Rate)];
            mixer.Mix(samples);
            var alone = new LoudnessMeter();
            for (var i = 0; i < samples.Length; i += 2)
                alone.Add(samples[i], samples[i + 1]);
            var own = alone.Power(..);
            var all = recording.Loudness.Power(sound.From..(sound.From + parts));
            // Powers can be subtracted, unlike decibels. If the trap has 0.02 of a total of 0.03,
            // the rest has 0.01 and the trap is about 3 dB louder. Math.Max keeps the rest from
            // becoming negative when the clip alone measures more than the mix.
            var over = LoudnessMeter.ToDecibels(own) - LoudnessMeter.ToDecibels(Math.Max(0, all - own));
            Tell(recording, sound.From, $"own trap {over:0.0} dB over the rest");
            yield return over;
        }
    }

    /// <summary>Prints a finding with its time in the recording, so that you can listen to it.</summary>
    private static void Tell(SoundRecording recording, int part, string what)
    {
        // Sounds places a beginning one part before the moment at which the sound was first seen.
        // Adding one finds that moment again, and with it the right stage.
        var stage = recording.Moments.FindLast(moment => moment.Part <= part + 1)?.Stage;
        Console.Error.WriteLine($"  {part * LoudnessMeter.PartSeconds:0.0} s, {stage}: {what}");
    }

    /// <summary>
    /// Compares the streamed music of neighbouring moments. A restart is a newly started sound
    /// while the same piece was already there, and a cut is an audible sound that is gone. If one
    /// take of a piece replaces another at volume 0.5, that adds one of each.
    /// </summary>
    private static (int Restarts, int Cuts) CountBreaks(SoundRecording recording)
    {
        var (restarts, cuts) = (0, 0);
        for (var i = 1; i < recording.Moments.Count; i++)
        {
            // Moment i is the first of a newly started program, and the one before belongs to the
            // previous program, so a change between them is no break.
            if (recording.Starts.Contains(i))
                continue;
            var (before, now) = (MusicOf(recording.Moments[i - 1]), MusicOf(recording.Moments[i]));
            foreach (var begun in now.Where(sound => !before.Exists(old => IsSame(old, sound))))
                restarts += before.Exists(old => PieceOf(old.Clip) == PieceOf(begun.Clip)) ? 1 : 0;
            cuts += before.Count(old => old.Volume > AudibleVolume && !now.Exists(sound => IsSame(old, sound)));
        }
        return (restarts, cuts);
    }

    /// <summary>The longest silence while a program runs, counted from its first sound.</summary>
    private static double LongestSilence(SoundRecording recording)
    {
        var (longest, silent, hasBegun) = (0, 0, false);
        for (var i = 1; i < recording.Moments.Count; i++)
        {
            // A new program must first make a sound again before its silence counts, so the quiet
            // while it starts is left out.
            if (recording.Starts.Contains(i))
                (silent, hasBegun) = (0, false);
            var (from, until) = (recording.Moments[i - 1].Part, recording.Moments[i].Part);
            // Several frames can fall into the same part, and then there is nothing new to
            // measure.
            if (until == from)
                continue;
            var isSilent = LoudnessMeter.ToDecibels(recording.Loudness.Power((from - 1)..(until - 1))) < SilenceDecibels;
            hasBegun |= !isSilent;
            // Tells of a silence when it ends. One that lasts to the end of the recording isn't
            // printed, but still counts for the result.
            if (!isSilent && silent * LoudnessMeter.PartSeconds > WorthTelling)
                Tell(recording, from, $"{silent * LoudnessMeter.PartSeconds:0.0} s of silence end");
            // Adds up parts: silent steps from part 10 to 11 and from 11 to 13 make 3, and the
            // next audible step sets it back to 0 while longest keeps the 3.
            silent = isSilent && hasBegun ? silent + until - from : 0;
            longest = Math.Max(longest, silent);
        }
        return longest * LoudnessMeter.PartSeconds;
    }

    /// <summary>Lists each sound once, with the time during which it played.</summary>
    private static IEnumerable<(AudioClip Clip, float Volume, int From, int Until)> Sounds(SoundRecording recording) =>
        from moment in recording.Moments
        from sound in moment.Playing
        group (moment.Part, sound.Volume) by (sound.Clip, sound.Started) into heard
        select (heard.Key.Clip, heard.Max(static at => at.Volume), heard.First().Part - 1, heard.Last().Part);

    /// <summary>
    /// Streamed clips are the continuous music. Music clips that aren't streamed count as fanfares
    /// in Jingles, so they don't appear as cuts when they end.
    /// </summary>
    private static List<PlayingSound> MusicOf(Moment moment) => [.. moment.Playing.Where(static sound => IsMusic(sound.Clip) && sound.Clip.IsStreamed)];

    /// <summary>
    /// The start is compared too, so a clip that begins anew counts as another sound.
    /// </summary>
    private static bool IsSame(PlayingSound one, PlayingSound other) => one.Clip == other.Clip && one.Started == other.Started;

    private static bool IsMusic(AudioClip clip) => clip.Name.Contains("/music/", StringComparison.OrdinalIgnoreCase);

    /// <summary>The name of the piece, without the number of its take.</summary>
    private static string PieceOf(AudioClip clip) => clip.Name.Split('_')[0];
}
