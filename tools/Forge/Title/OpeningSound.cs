/*
 * Mixes the film's sound track in memory and writes it as one file. MixSound adds music and
 * effects at the times that Opening defines, so the sound follows the picture, and levels the sum
 * at the end.
 */
using Kiv.Forge.Sound;
using static Kiv.Forge.Title.Opening;

namespace Kiv.Forge.Title;

/// <summary>The film's sound: the title music until the logo appears, then the winner's jingle, and the game's own effects.</summary>
static class OpeningSound
{
    [Forge("openingsound", "tools/Forge/Sound")]
    static void Make(ForgeContext context)
    {
        using var file = context.Create("video/opening.ogg");
        SoundFiles.WriteOgg(file, MixSound());
    }

    static Mix MixSound()
    {
        var (instruments, effects) = (Recipe.Read(SoundArt.Text("instruments")), Recipe.Read(SoundArt.Text("effects")));
        var mix = new Mix(Length);
        Add(Music("title"), 0, LogoComes, .6f);
        Add(Music("jingle-win"), LogoComes, Length, 1.1f);
        foreach (var (name, time) in new[] { ("bubble-place", Placed), ("bubble-burst", Burst), ("trapped", Burst + .15f), ("freed", Freed) })
            Add(Renderer.Effect(effects[name], 0), time, Length, .6f);
        // Runs after the last Add, because only the full sum has the final peak. It can only lower
        // the volume: a peak of 1.2 gives a factor of about .74, a peak of .5 gives 1.
        mix.Scale(Math.Min(1, .89 / mix.TruePeak()));
        return mix;

        Mix Music(string name) => Renderer.Music(SoundArt.Scores().First(score => score.Name == name), instruments);

        void Add(Mix part, float from, float until, float gain)
        {
            var (start, end) = ((int)(from * Mix.Rate), Math.Min(mix.Samples, (int)(until * Mix.Rate)));
            for (var i = 0; i < part.Samples && start + i < end; i++)
            {
                // Fades the last .4 seconds before the end to silence, so the title music drops
                // from 7.0 to 7.4 seconds. A part that is shorter than its span just stops,
                // without repeating.
                var level = gain * Math.Min(1, (end - start - i) / (.4f * Mix.Rate));
                mix.Left[start + i] += part.Left[i] * level;
                mix.Right[start + i] += part.Right[i] * level;
            }
        }
    }
}
