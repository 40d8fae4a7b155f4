using System.Text.Json;
using Kiv.Tables.Skills;

namespace Kiv.Forge.SkillScenes;

/// <summary>
/// Calculates where a skill acts and on whom, for a caster who faces right. If the skill consists of several rows, the
/// last one that reaches beyond the caster counts.
/// </summary>
sealed class SkillReach
{
    public static readonly (int X, int Y) Caster = (-2, 0), Friend = (-4, 1);

    const int LongestChain = 4, Flight = 6, Magnet = 2010011;

    /// <summary>Buffs that trap a player, or touch one who is trapped. The numbers of all buffs that make water begin with 20.</summary>
    const int Trap = 90101, Touch = 90301, Water = 20;

    readonly EScopeType _scope;
    readonly int _range;
    readonly (int X, int Y) _middle;
    readonly ESkillEnemyType[] _meets;
    readonly bool _marks;

    public SkillReach(Dictionary<int, JsonElement> skills, int id)
    {
        var pulls = id == Magnet;
        var chain = new List<JsonElement>();
        for (; chain.Count < LongestChain && skills.TryGetValue(id, out var step); id = Math.Max(Read(step, "NextSkillId01"), Read(step, "NextSkillId02")))
            chain.Add(step);
        var row = chain.LastOrDefault(step => Read(step, "ScopeType") != (int)EScopeType.kSelf, chain[^1]);
        (_scope, _range) = ((EScopeType)Read(row, "ScopeType"), Read(row, "ScopeRange"));
        _meets = [(ESkillEnemyType)Read(row, "EnemyType01"), (ESkillEnemyType)Read(row, "EnemyType02")];
        int[] buffs = [Read(row, "BuffID01"), Read(row, "BuffID02")];
        (Touches, Traps) = (buffs.Contains(Touch), buffs.Any(buff => buff == Trap || buff / 1000 == Water));
        // The first step marks the nearest rival, and the last one acts around them.
        _marks = chain.Count > 1 && Read(chain[0], "EnemyType01") == (int)ESkillEnemyType.kClosestOtherTeamOne;
        var condition = (ESkillConditionType)Read(chain[0], "ConditionType");
        IsCasterTrapped = condition == ESkillConditionType.kSelfInBubble;
        var hop = Read(chain[0], "MoveToTarget") == (int)ESkillMoveToTargetType.kSpring ? Read(chain[0], "ConditionParam") : 0;
        Hurdles = [.. Enumerable.Range(Caster.X + 1, Math.Max(0, hop - 1)).Select(x => (x, Caster.Y))];
        _middle = hop > 0 ? (Caster.X + hop, Caster.Y)
            : _marks || Read(chain[0], "TargetType") == (int)ETargetType.kSelectedPos ? (2, 0) : Caster;
        var flies = Read(row, "ObjectDirection") != 0 && _range == 1;
        _range = flies ? Flight : _range;
        Leaves = Read(row, "ObjectID") == 0 || flies ? []
            : _scope == EScopeType.kForward ? [.. Enumerable.Range(Caster.X + 1, _range).Select(x => (x, Caster.Y))] : [_middle];
        CasterAfter = Read(chain[0], "MoveToTarget") != 0 ? _middle : Leaves.Contains(Caster) ? (Caster.X, -1)
            // The caster runs out of their own water.
            : Soaks(Caster) && !MeetsCaster ? (2, -1) : Caster;
        (int X, int Y)[] places = [(_middle.X + 4, 0), (_middle.X + 2, 0), (_middle.X + 1, 0), (_middle.X, 2)];
        Rival = _marks ? _middle : places.FirstOrDefault<(int X, int Y)>(place => place.X < 5 && Covers(place) && _meets.Any(IsRival), (4, 1));
        RivalAfter = pulls ? (Caster.X + 1, Caster.Y) : Rival;
        IsFriendTrapped = condition == ESkillConditionType.kMyTeamInBubble || Touches && Covers(Friend);
    }

    public (int X, int Y) Rival { get; }
    public (int X, int Y) RivalAfter { get; }
    public (int X, int Y) CasterAfter { get; }

    /// <summary>The boxes over which the caster jumps.</summary>
    public (int X, int Y)[] Hurdles { get; }

    /// <summary>The cells where the skill puts something down.</summary>
    public (int X, int Y)[] Leaves { get; }

    /// <summary>Whether the skill frees trapped friends and pops trapped rivals.</summary>
    public bool Touches { get; }

    /// <summary>Whether the skill traps the rivals whom it meets.</summary>
    public bool Traps { get; }

    /// <summary>Whether the caster can use the skill only while trapped.</summary>
    public bool IsCasterTrapped { get; }

    /// <summary>Whether the friend is trapped until the skill frees them.</summary>
    public bool IsFriendTrapped { get; }

    public bool MeetsCaster => !_marks && _meets.Any(meets => meets.IsSelfTarget());
    public bool MeetsFriend => _meets.Contains(ESkillEnemyType.kTeamWithoutSelf) && Covers(Friend);
    public bool MeetsRival => Covers(Rival) && _meets.Any(IsRival);

    /// <summary>Whether the skill traps everybody in this cell, friends too.</summary>
    public bool Soaks((int X, int Y) cell) => Traps && _meets.Contains(ESkillEnemyType.kAllScope) && Covers(cell);

    public bool Covers((int X, int Y) cell)
    {
        var (ahead, x, y) = (cell.X - _middle.X, Math.Abs(cell.X - _middle.X), Math.Abs(cell.Y - _middle.Y));
        return _scope switch
        {
            EScopeType.kNone => true,
            EScopeType.kCross or EScopeType.kFourWay => x * y == 0 && x + y <= _range,
            EScopeType.kSquare => Math.Max(x, y) <= _range,
            EScopeType.kDiamond or EScopeType.kBandage => x + y <= _range,
            EScopeType.kForward or EScopeType.kForwardWithCenter => y == 0 && ahead > 0 && ahead <= _range,
            EScopeType.kVertical => ahead > 0 && ahead <= _range && (y == 0 || y == ahead),
            EScopeType.kHorizontal => x == 0 && y <= _range,
            _ => x + y == 0,
        };
    }

    static bool IsRival(ESkillEnemyType meets) => meets.IsOtherEnemyTarget() || meets == ESkillEnemyType.kAllScope;

    /// <summary>Reads a number. If the column has a list, this is its first number.</summary>
    static int Read(JsonElement row, string column) => !row.TryGetProperty(column, out var value) ? 0
        : value.ValueKind == JsonValueKind.Array ? value.EnumerateArray().Select(number => number.GetInt32()).FirstOrDefault() : value.GetInt32();
}
