using Kiv.Tables.Monster;

namespace Kiv.Simulation.MonsterMode;

/// <summary>The hero between two stages. Each stage and each revival creates a new hero from it.</summary>
public sealed record MMPlayerData
{
    public int CharacterID { get; init; }
    public int Level { get; init; } = 1;
    public int Exp { get; init; }
    public int MaxHP { get; init; } = 500;
    public int HP { get; init; } = 500;
    public int BaseAD { get; init; } = 100;
    public float BaseDodge { get; init; }
    public float BaseMoveSpeed { get; init; } = 3;
    public int SkillID { get; init; }
    public float SkillCooltimeLeft { get; init; }
    public float FirstAttackDelay { get; init; }
    public float SkillChargeRatio { get; init; }
    public int SkillChargeCount { get; init; }
    public EGameItemType[] GameItemTypes { get; init; } = new EGameItemType[2];

    /// <summary>The parts of the hero's costume.</summary>
    public List<int>? Decorations { get; init; }

    /// <summary>How many revivals are free.</summary>
    public int RevivalLife { get; init; }

    /// <summary>The add-ons that the hero has gained. An id is listed once for each time.</summary>
    public int[] AddOnIDs { get; init; } = [];

    public static MMPlayerData? CreateFromTableData(int characterID, List<int>? decorations) =>
        MMPlayerCharacterTable.GetTableRow(characterID) is not { } row ? null : new()
        {
            CharacterID = characterID,
            MaxHP = row.BaseHP,
            HP = row.BaseHP,
            BaseAD = row.BaseAD,
            BaseDodge = row.BaseDodge * 0.001f,
            BaseMoveSpeed = row.BaseSpeed / 1000f,
            SkillID = row.SkillID,
            FirstAttackDelay = row.FirstAttackDelay / 1000f,
            Decorations = decorations,
        };
}
