using Kiv.Tables.Monster;

namespace Kiv.Simulation.MonsterMode;

/// <summary>The hero between two stages. Each stage and revival builds a new one from this.</summary>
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

    /// <summary>Costume parts.</summary>
    public List<int>? Decorations { get; init; }

    /// <summary>Free revivals.</summary>
    public int RevivalLife { get; init; }

    /// <summary>One entry for each time that an add-on was gained.</summary>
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
