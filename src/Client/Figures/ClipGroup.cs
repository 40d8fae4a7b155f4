using System.Numerics;
using Kiv.Tables.Characters;

namespace Kiv.Client.Figures;

/// <summary>Chooses which clip of an animation state plays now and which one follows.</summary>
public abstract class ClipGroup(params AnimationData[] animations)
{
    /// <summary>The chance that a variant is played, in tenths.</summary>
    public const int RANDOM_PERCENTAGE = 2;

    public AnimationData CurAnimation { get; protected set; } = animations[0];

    public AnimationData[] Animations => animations;

    public abstract void Reset();

    /// <summary>Changes to the next clip when the current one has ended. Returns false if the state is over.</summary>
    public abstract bool NextClip();

    public ClipGroup Copy() => (ClipGroup)MemberwiseClone();

    public Vector2 GetFaceUV(float time) => CurAnimation.GetFaceUV(time);

    /// <summary>
    /// Creates the clips of a state from a table row. They play once, loop, or play once and then loop. Returns null if the row names no
    /// clips.
    /// </summary>
    public static ClipGroup? Create(ModelsTable.AnimationTablePathData row, Vector2 faceTextureSize)
    {
        var start = Read(row.Start, row.StartFaceUV, faceTextureSize);
        var loop = Read(row.Loop, row.LoopFaceUV, faceTextureSize);
        if (loop == null)
            return start == null ? null : new ClipGroupOnce(start);
        var variants = new[]
        {
            Read(row.Random0, row.Random0FaceUV, faceTextureSize), Read(row.Random1, row.Random1FaceUV, faceTextureSize),
            Read(row.Random2, row.Random2FaceUV, faceTextureSize), Read(row.Random3, row.Random3FaceUV, faceTextureSize),
            Read(row.Random4, row.Random4FaceUV, faceTextureSize), Read(row.Random5, row.Random5FaceUV, faceTextureSize),
        }.OfType<AnimationData>().ToArray();
        return start == null ? new ClipGroupLoop(loop, variants) : new ClipGroupSequence(start, loop, variants);
    }

    protected static bool DrawsVariant(AnimationData[] variants) => variants.Length > 0 && GlobalRandom.Range(0, 10) < RANDOM_PERCENTAGE;

    protected static AnimationData Pick(AnimationData[] variants) => variants[GlobalRandom.Range(0, variants.Length)];

    private static AnimationData? Read(string path, string faces, Vector2 faceTextureSize) =>
        AnimationData.IsPresent(path) ? new AnimationData(path, faces, faceTextureSize) : null;
}

public sealed class ClipGroupOnce(AnimationData once) : ClipGroup(once)
{
    public override void Reset() { }

    public override bool NextClip() => false;
}

public sealed class ClipGroupLoop(AnimationData loop, AnimationData[] variants) : ClipGroup([loop, .. variants])
{
    public override void Reset() => CurAnimation = loop;

    public override bool NextClip()
    {
        CurAnimation = DrawsVariant(variants) ? Pick(variants) : loop;
        return true;
    }
}

public sealed class ClipGroupSequence(AnimationData start, AnimationData loop, AnimationData[] variants) : ClipGroup([start, loop, .. variants])
{
    private Step _next = Step.Start;

    /// <summary>
    /// What the next call of <see cref="NextClip"/> does: leave the start clip, continue the loop or switch to a variant.
    /// </summary>
    private enum Step { Start, Loop, Variant }

    public override void Reset() => (CurAnimation, _next) = (start, Step.Start);

    public override bool NextClip()
    {
        if (_next == Step.Variant)
        {
            (CurAnimation, _next) = (Pick(variants), Step.Loop);
            return true;
        }
        var variantFollows = DrawsVariant(variants);
        // The current clip is played once more before a variant follows.
        if (_next == Step.Start || !variantFollows)
            CurAnimation = loop;
        _next = variantFollows ? Step.Variant : Step.Loop;
        return true;
    }
}
