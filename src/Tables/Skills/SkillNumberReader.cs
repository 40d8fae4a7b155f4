namespace Kiv.Tables.Skills;

/// <summary>
/// Reads the numbers for the explanation of a skill, and compares them with those of the level before. If one number was in a skill that
/// follows, the next number of the same text is read from there, too.
/// </summary>
internal sealed class SkillNumberReader(SkillLevelTable.SkillLevelData level)
{
    private int _skillId = level.ApplySkillID;
    private int _previousSkillId = level.GetPrevLevelApplySkillId();

    /// <summary>Whether one of the numbers so far was different at the level before.</summary>
    public bool IsChanged { get; private set; }

    /// <summary>Returns the value at the end of a path such as "NextSkillId01->BuffTime01". Names that don't exist are skipped.</summary>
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
