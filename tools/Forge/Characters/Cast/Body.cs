/*
 * Turns proportions and colours into the figure that each character's builder starts from. Build
 * sets the skeleton, then adds both arms and both legs, and the caller adds its own solids to the
 * figure it gets back. Left and right share the same code: side is 1 or -1, it mirrors x and the
 * turns, and the bone methods pick the matching bone. Figure.Start opens a part with its colour,
 * and the shapes after it belong to that part, so the order of these calls matters.
 */
using System.Numerics;
using Kiv.Forge.Characters.Solids;

namespace Kiv.Forge.Characters.Cast;

/// <summary>The proportions and colours of a character's arms and legs. The character's other solids lie over them.</summary>
public sealed record Body
{
    /// <summary>The sign of x for each side: first the figure's left, then its right.</summary>
    public static readonly int[] Sides = [1, -1];

    /// <summary>
    /// Hips, Shoulders and Neck are heights above the root at y = 0. ShoulderSide and LegSide are
    /// distances from the middle, which side mirrors.
    /// </summary>
    public float Hips { get; init; } = 0.165f;
    public float Shoulders { get; init; } = 0.305f;
    public float ShoulderSide { get; init; } = 0.105f;
    public float Neck { get; init; } = 0.36f;
    public float LegSide { get; init; } = 0.072f;
    public float ArmRadius { get; init; } = 0.036f;
    public float HandRadius { get; init; } = 0.050f;
    public float LegRadius { get; init; } = 0.056f;
    public Vector3 Foot { get; init; } = new(0.070f, 0.052f, 0.098f);

    public required Vector3 Arm { get; init; }
    public required Vector3 Hand { get; init; }
    public required Vector3 Leg { get; init; }
    public required Vector3 Shoe { get; init; }
    /// <summary>
    /// Null leaves the whole shoe in the colour of Shoe.
    /// </summary>
    public Vector3? Sole { get; init; }

    /// <summary>
    /// A positive side is the left one, as in Sides. The other bone methods follow the same rule.
    /// </summary>
    public static Bone Arms(int side) => side > 0 ? Bone.ArmLeft : Bone.ArmRight;

    public static Bone Forearms(int side) => side > 0 ? Bone.ForearmLeft : Bone.ForearmRight;

    public static Bone Legs(int side) => side > 0 ? Bone.LegLeft : Bone.LegRight;

    public static Bone Shins(int side) => side > 0 ? Bone.ShinLeft : Bone.ShinRight;

    public static Bone Ears(int side) => side > 0 ? Bone.EarLeft : Bone.EarRight;

    /// <summary>Creates the figure with its skeleton, arms and legs.</summary>
    public Figure Build(Hinge? tail = null)
    {
        var figure = new Figure { Skeleton = Skeleton(tail) };
        foreach (var side in Sides)
            AddArm(figure, side);
        foreach (var side in Sides)
            AddLeg(figure, side);
        return figure;
    }

    /// <summary>
    /// A hinge holds its parent and its place but not its own bone, so the order of this list
    /// matters: root, pelvis, chest, head, then each arm with its forearm, each leg with its shin,
    /// the tail, the hair and the ears. A caller's tail hinge replaces the default one behind the
    /// hips.
    /// </summary>
    private Hinge[] Skeleton(Hinge? tail)
    {
        // With the default sizes this is (0.155, 0.245, 0.01), close to the elbow that AddArm
        // draws at (0.157, 0.243, 0.008). Change both together, or the arm bends beside its elbow.
        var elbow = new Vector3(ShoulderSide + 0.05f, Shoulders - 0.06f, 0.01f);
        var ear = new Vector3(0.22f, Neck + 0.3f, 0);
        return
        [
            new(null, Vector3.Zero),
            new(Bone.Root, new(0, Hips, 0)),
            new(Bone.Pelvis, new(0, Hips + 0.05f, 0)),
            new(Bone.Chest, new(0, Neck, 0)),
            new(Bone.Chest, new(ShoulderSide, Shoulders, 0)),
            new(Bone.ArmLeft, elbow),
            new(Bone.Chest, new(-ShoulderSide, Shoulders, 0)),
            new(Bone.ArmRight, elbow with { X = -elbow.X }),
            new(Bone.Pelvis, new(LegSide, Hips - 0.02f, 0)),
            new(Bone.LegLeft, new(LegSide, Hips - 0.09f, 0)),
            new(Bone.Pelvis, new(-LegSide, Hips - 0.02f, 0)),
            new(Bone.LegRight, new(-LegSide, Hips - 0.09f, 0)),
            tail ?? new(Bone.Pelvis, new(0, Hips, -0.1f)),
            new(Bone.Head, new(0, Neck + 0.44f, 0)),
            new(Bone.Head, ear),
            new(Bone.Head, ear with { X = -ear.X }),
        ];
    }

    private void AddArm(Figure figure, int side)
    {
        var shoulder = new Vector3(side * ShoulderSide, Shoulders, 0);
        var elbow = shoulder + new Vector3(side * 0.052f, -0.062f, 0.008f);
        var wrist = shoulder + new Vector3(side * 0.092f, -0.112f, 0.022f);
        figure.Start("arm", Arm, gloss: 0.3f);
        figure.Cone(Arms(side), shoulder, elbow, ArmRadius, ArmRadius, 0.03f);
        figure.Cone(Forearms(side), elbow, wrist, ArmRadius, ArmRadius * 0.95f, 0.03f);
        // With equal colours no new part starts, so the hand belongs to the arm's part and shares
        // its gloss.
        if (Hand != Arm)
            figure.Start("hand", Hand);
        figure.Ball(Forearms(side), wrist + new Vector3(side * 0.012f, -0.022f, 0.004f), new Vector3(0.95f, 1.08f, 0.95f) * HandRadius, 0.03f,
            new(0, 0, side * 32));
        // A smaller ball on the inner front side of the hand, turned against the larger one.
        figure.Ball(Forearms(side), wrist + new Vector3(side * -0.018f, -0.012f, 0.045f), new Vector3(0.38f, 0.55f, 0.42f) * HandRadius, 0.025f,
            new(20, 0, side * -25));
    }

    private void AddLeg(Figure figure, int side)
    {
        // With the default Hips of 0.165 the knee is at 0.095. The thigh runs from the hips down
        // to it, and the shin goes on to 0.055, inside the shoe.
        var knee = new Vector3(side * LegSide, Hips - 0.07f, 0);
        figure.Start("leg", Leg, gloss: 0.3f);
        figure.Cone(Legs(side), knee with { Y = Hips }, knee, LegRadius, LegRadius, 0.03f);
        figure.Cone(Shins(side), knee, knee with { Y = 0.055f }, LegRadius, LegRadius * 0.95f, 0.03f);
        // The sole is no solid of its own: points of the shoe below 0.026 just take its colour.
        figure.Start("shoe", Shoe, gloss: 0.8f, paint: point => Sole is { } sole && point.Y < 0.026f ? sole : Shoe);
        figure.Ball(Shins(side), new(side * (LegSide + 0.006f), Foot.Y * 0.95f, 0.026f), Foot, 0.03f, new(0, side * 10, 0));
        // This ball sits at the ankle and covers the place where the shin enters the shoe.
        figure.Ball(Shins(side), new(side * LegSide, Foot.Y * 1.6f, -0.008f), new(LegRadius * 1.1f, 0.036f, LegRadius * 1.1f), 0.04f);
    }
}
