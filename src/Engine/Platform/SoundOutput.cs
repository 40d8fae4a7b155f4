using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Kiv.Engine.Platform;

/// <summary>
/// Fills the buffer with the next sound. Left and right samples alternate, and go from -1 to 1. The system calls this on a thread of its
/// own.
/// </summary>
public delegate void SoundFiller(Span<float> samples);

/// <summary>The system's default sound device. It follows when the player selects another one.</summary>
internal sealed unsafe class SoundOutput : IDisposable
{
    public const int Rate = 48000;

    private readonly SoundFiller _fill;
    private readonly float[] _samples = new float[4096];
    private GCHandle _self;
    private SDL_AudioStream* _stream;

    private SoundOutput(SoundFiller fill) => _fill = fill;

    /// <summary>Returns null if there is no sound device.</summary>
    public static SoundOutput? Open(SoundFiller fill)
    {
        if (!SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO))
            return null;
        var output = new SoundOutput(fill);
        output._self = GCHandle.Alloc(output);
        var spec = new SDL_AudioSpec { format = SDL_AUDIO_F32, channels = 2, freq = Rate };
        output._stream = SDL_OpenAudioDeviceStream(SDL_AUDIO_DEVICE_DEFAULT_PLAYBACK, &spec, &Fill, GCHandle.ToIntPtr(output._self));
        if (output._stream == null)
        {
            output.Dispose();
            return null;
        }
        SDL_ResumeAudioStreamDevice(output._stream);
        return output;
    }

    public void Dispose()
    {
        // If the callback is still running, this call waits until it has ended.
        if (_stream != null)
            SDL_DestroyAudioStream(_stream);
        _self.Free();
        SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO);
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static void Fill(nint self, SDL_AudioStream* stream, int needed, int total)
    {
        var output = (SoundOutput)GCHandle.FromIntPtr(self).Target!;
        for (var left = needed / sizeof(float); left > 0;)
        {
            var part = output._samples.AsSpan(0, Math.Min(left, output._samples.Length));
            output._fill(part);
            fixed (float* data = part)
                SDL_PutAudioStreamData(stream, (nint)data, part.Length * sizeof(float));
            left -= part.Length;
        }
    }
}
