namespace Kiv.Client.Tactics;

/// <summary>In the same order as the characters in the tables.</summary>
public enum CharacterType { CT_PEMMO, CT_VOP, CT_ZEVIZ, CT_LUMI, CT_ZEZEV, CT_RODOV, CT_VAZIV, CT_VEDIZ, CT_MOCHA, CT_DODU, CT_RORU, CT_BOSS, CT_MAX }

/// <summary>
/// The number of bubbles on the board at the same time, the reach of their water, the steps per turn, and action points, which have no
/// effect.
/// </summary>
public readonly record struct Stats(int Bubble, int Power, int Speed, int Action)
{
    /// <summary>Returns the stats after the item has raised one of them by 1, up to its limit.</summary>
    public Stats With(ObjectType item, Stats limit) => item switch
    {
        ObjectType.OT_BUBBLE => this with { Bubble = Math.Min(limit.Bubble, Bubble + 1) },
        ObjectType.OT_POWER => this with { Power = Math.Min(limit.Power, Power + 1) },
        ObjectType.OT_SPEED => this with { Speed = Math.Min(limit.Speed, Speed + 1) },
        ObjectType.OT_ACTION => this with { Action = Math.Min(limit.Action, Action + 1) },
        _ => this,
    };
}

/// <summary>The stats with which a character starts, and the limits up to which items can raise them.</summary>
public sealed record CharInitAttr(Stats Min, Stats Max)
{
    private static readonly CharInitAttr[] CharAttrs =
    [
        Row(bubble: (1, 5), speed: (5, 7), power: (1, 5)),
        Row(bubble: (1, 5), speed: (4, 7), power: (2, 6)),
        Row(bubble: (2, 6), speed: (4, 7), power: (1, 6)),
        Row(bubble: (1, 5), speed: (4, 6), power: (2, 7)),
        Row(bubble: (2, 5), speed: (4, 7), power: (1, 5)),
        Row(bubble: (1, 5), speed: (4, 6), power: (2, 7)),
        Row(bubble: (1, 6), speed: (5, 7), power: (1, 4)),
        Row(bubble: (1, 5), speed: (4, 7), power: (2, 6)),
        Row(bubble: (1, 5), speed: (4, 7), power: (2, 6)),
        Row(bubble: (1, 6), speed: (4, 7), power: (2, 5)),
        Row(bubble: (2, 5), speed: (5, 7), power: (1, 4)),
        Row(bubble: (1, 6), speed: (4, 6), power: (2, 6)),
    ];

    public static CharInitAttr Get(CharacterType type) => CharAttrs[(int)type];

    private static CharInitAttr Row((int Min, int Max) bubble, (int Min, int Max) speed, (int Min, int Max) power) =>
        new(new(bubble.Min, power.Min, speed.Min, Action: 1), new(bubble.Max, power.Max, speed.Max, Action: 3));
}
