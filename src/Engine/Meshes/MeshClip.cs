using System.Numerics;
using System.Runtime.InteropServices;
using System.Text;

namespace Kiv.Engine.Meshes;

/// <summary>The change of a bone compared with its resting pose. One clip can therefore move figures of any proportions.</summary>
public readonly record struct BoneMove(Vector3 Shift, Quaternion Turn, Vector3 Scale)
{
    public static readonly BoneMove None = new(Vector3.Zero, Quaternion.Identity, Vector3.One);

    public static BoneMove Lerp(in BoneMove from, in BoneMove to, float share) =>
        new(Vector3.Lerp(from.Shift, to.Shift, share), Quaternion.Slerp(from.Turn, to.Turn, share), Vector3.Lerp(from.Scale, to.Scale, share));
}

/// <summary>The changes of one bone, at equal intervals over the clip. The last one belongs to the clip's end.</summary>
public sealed record BoneTrack(string Bone, BoneMove[] Moves);

/// <summary>An animation of a figure.</summary>
/// <param name="Length">In seconds.</param>
public sealed record MeshClip(float Length, bool Loops, IReadOnlyList<BoneTrack> Tracks)
{
    /// <summary>The extension of clip files.</summary>
    public const string Extension = ".clip";

    private const int Format = 0x3143_564B; // "KVC1"

    /// <summary>Returns the changes of this bone. Null if the clip doesn't move it.</summary>
    public BoneTrack? Find(string bone)
    {
        for (var i = 0; i < Tracks.Count; i++)
            if (Tracks[i].Bone == bone)
                return Tracks[i];
        return null;
    }

    public static MeshClip Read(byte[] bytes)
    {
        using var reader = new BinaryReader(new MemoryStream(bytes), Encoding.UTF8);
        if (reader.ReadInt32() != Format)
            throw new InvalidDataException("This is no clip file, or one of another version; make it anew with tools/Forge.");
        var (length, loops) = (reader.ReadSingle(), reader.ReadBoolean());
        var tracks = new BoneTrack[reader.ReadInt32()];
        for (var i = 0; i < tracks.Length; i++)
        {
            tracks[i] = new(reader.ReadString(), new BoneMove[reader.ReadInt32()]);
            reader.BaseStream.ReadExactly(MemoryMarshal.AsBytes(tracks[i].Moves.AsSpan()));
        }
        return new MeshClip(length, loops, tracks);
    }

    public void Write(Stream stream)
    {
        using var writer = new BinaryWriter(stream, Encoding.UTF8, leaveOpen: true);
        writer.Write(Format);
        writer.Write(Length);
        writer.Write(Loops);
        writer.Write(Tracks.Count);
        foreach (var track in Tracks)
        {
            writer.Write(track.Bone);
            writer.Write(track.Moves.Length);
            writer.Write(MemoryMarshal.AsBytes(track.Moves.AsSpan()));
        }
    }
}
