namespace Kiv.Tables.Skills;

/// <summary>
/// Reads the numbers that explanations name, beside those of the previous level. It stays at the follow-up that a marker
/// led to: the next marker of the same text reads on from there.
/// </summary>
internal sealed class SkillNumberReader(SkillLevelTable.SkillLevelData level)
{
    private int _skillId = level.ApplySkillID;
    private int _previousSkillId = level.GetPrevLevelApplySkillId();

    /// <summary>Whether a number read so far differs from the previous level's.</summary>
    public bool IsChanged { get; private set; }

    /// <summary>The value at the end of a path such as "NextSkillId01->BuffTime01". Unknown names are skipped.</summary>
    public object Read(string path)
    {
        object value = "";
        foreach (var name in path.ToLowerInvariant().Split("->", StringSplitOptions.RemoveEmptyEntries))
            value = ReadStep(name) ?? value;
        return value;
    }

    private object? ReadStep(string name) => name switch
    {
        "bufftime01" => ReadNumber(row => row.BuffTime01, ms => ms * 0.001f),
        "bufftime02" => ReadNumber(row => row.BuffTime02, ms => ms * 0.001f),
        "objectrange" => ReadNumber(row => row.ObjectSpeed * row.ObjectHoldingTime, range => range * 0.001f),
        "scoperange" => ReadNumber(row => row.ScopeRange is [var first, ..] ? first : null, range => range),
        "nextskillid01" => Follow(row => row.NextSkillId01),
        "nextskillid02" => Follow(row => row.NextSkillId02),
        _ => null,
    };

    private object ReadNumber(Func<SkillTable.SkillData, int?> column, Func<int, object> convert)
    {
        if (SkillTable.GetTableRow(_skillId) is not { } row || column(row) is not { } value)
            return "";
        if (SkillTable.GetTableRow(_previousSkillId) is { } previousRow && column(previousRow) is { } previous)
            IsChanged |= previous != value;
        return convert(value);
    }

    private string Follow(Func<SkillTable.SkillData, int> column)
    {
        if (SkillTable.GetTableRow(_skillId) is { } row)
        {
            _previousSkillId = SkillTable.GetTableRow(_previousSkillId) is { } previous ? column(previous) : 0;
            _skillId = column(row);
        }
        return "";
    }
}
