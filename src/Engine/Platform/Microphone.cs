using Kiv.Engine.Sound;
using SDL;
using static SDL.SDL3;

namespace Kiv.Engine.Platform;

/// <summary>A microphone that records until it is disposed.</summary>
public interface IMicrophone : IDisposable
{
    /// <summary>Adds the samples that were recorded since the last call, as one channel at <see cref="SpeechCodec.Rate"/>.</summary>
    void ReadInto(List<float> samples);
}

/// <summary>The system's default recording device.</summary>
internal sealed unsafe class Microphone(SDL_AudioStream* stream) : IMicrophone
{
    /// <summary>Works only after the sound output has started, because that also starts SDL's sound system.</summary>
    public static bool Exists()
    {
        using var devices = SDL_GetAudioRecordingDevices();
        return devices?.Count > 0;
    }

    public static Microphone? Open()
    {
        var spec = new SDL_AudioSpec { format = SDL_AUDIO_F32, channels = 1, freq = SpeechCodec.Rate };
        var opened = SDL_OpenAudioDeviceStream(SDL_AUDIO_DEVICE_DEFAULT_RECORDING, &spec, null, 0);
        if (opened == null)
            return null;
        SDL_ResumeAudioStreamDevice(opened);
        return new Microphone(opened);
    }

    public void ReadInto(List<float> samples)
    {
        const int Room = 1024;
        var part = stackalloc float[Room];
        while (SDL_GetAudioStreamData(stream, (nint)part, Room * sizeof(float)) is > 0 and var bytes)
            samples.AddRange(new ReadOnlySpan<float>(part, bytes / sizeof(float)));
    }

    public void Dispose() => SDL_DestroyAudioStream(stream);
}
