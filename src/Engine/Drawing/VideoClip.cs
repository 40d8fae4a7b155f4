using Kiv.Engine.Sound;

namespace Kiv.Engine.Drawing;

/// <summary>A video: a list of JPEG pictures, which are decoded one at a time, and the sound from the same path.</summary>
public sealed class VideoClip(int framesPerSecond, IReadOnlyList<byte[]> frames, AudioClip? sound = null)
{
    public const string Extension = ".video";

    public int FramesPerSecond => framesPerSecond;
    public int FrameCount => frames.Count;
    public AudioClip? Sound => sound;

    /// <summary>The file contains the frame rate, the number of pictures, and then the length and content of each picture.</summary>
    public static VideoClip Read(byte[] file, AudioClip? sound = null)
    {
        using var reader = new BinaryReader(new MemoryStream(file));
        return new VideoClip(reader.ReadInt32(), [.. Enumerable.Range(0, reader.ReadInt32()).Select(_ => reader.ReadBytes(reader.ReadInt32()))], sound);
    }

    public Picture? Decode(int frame) => Picture.Decode(frames[frame]);

    public void Write(Stream file)
    {
        using var writer = new BinaryWriter(file);
        writer.Write(framesPerSecond);
        writer.Write(frames.Count);
        foreach (var frame in frames)
        {
            writer.Write(frame.Length);
            writer.Write(frame);
        }
    }
}
