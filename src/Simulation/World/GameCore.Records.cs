namespace Kiv.Simulation.World;

public abstract partial class GameCore
{
    /// <summary>The settings with which a host starts a match.</summary>
    public readonly record struct StInitializerConfigure(
        float GameDuration,
        float SuperSkillChargeSpeedRatio,
        float BasicSkillChargeSpeedRatio,
        EGameModeType GameType,
        GameMode CurrentGameMode,
        ScoringMatchType ScoringMatchType)
    {
        /// <summary>Hosts set the duration themselves.</summary>
        public static StInitializerConfigure Default { get; } =
            new(1, 1, 1, EGameModeType.kRevival, GameMode.GM_STANDARD, ScoringMatchType.SMT_INVALID);

        /// <summary>A ratio of 0 switches the skills of its class off.</summary>
        public bool IsSuperSkillActivated => !FloatUtil.EQ(SuperSkillChargeSpeedRatio, 0);

        public bool IsBasicSkillActivated => !FloatUtil.EQ(BasicSkillChargeSpeedRatio, 0);

        /// <summary>With the skill speeds that a custom room has chosen.</summary>
        public StInitializerConfigure Apply(int superSkillCoolTimeId, int skillCoolTimeId) => this with
        {
            SuperSkillChargeSpeedRatio = Ratio(CustomConfigTableExtension.EConfigType.kSuperSkillCoolTimeRatio, superSkillCoolTimeId),
            BasicSkillChargeSpeedRatio = Ratio(CustomConfigTableExtension.EConfigType.kSkillCoolTimeRatio, skillCoolTimeId),
        };

        private static float Ratio(CustomConfigTableExtension.EConfigType type, int id) =>
            (CustomConfigTableExtension.GetData(type, id) ?? CustomConfigTableExtension.GetData(type, CustomConfigTableExtension.DefaultBasicSkillCooltimeId))
                ?.Value.PerMilleToRatio() ?? 1;
    }

    /// <summary>The skills of a player. An id without a table row gives no skill.</summary>
    public sealed record StSkillConfig(int SuperSkillId, int BasicSkillId01, int BasicSkillId02, int CharacterSkillId)
    {
        private const float TrainingCooltime = 2;

        /// <summary>Uses made before, for a player who rejoins.</summary>
        public int SuperSkillUseCount { get; init; }

        public int BasicSkillId01UseCount { get; init; }

        public int BasicSkillId02UseCount { get; init; }

        public int CharacterSkillUseCount { get; init; }

        /// <summary>Whether the four lead times are given here; otherwise they come from the tables.</summary>
        public bool CooltimeSpecified { get; init; }

        public float BasicSkill1LeadtimeInSec { get; init; }

        public float BasicSkill2LeadtimeInSec { get; init; }

        public float SuperSkillLeadtimeInSec { get; init; }

        public float CharacterSkillLeadtimeInSec { get; init; }

        /// <summary>Above 0: cooldown and lead time of the super and basic skills in seconds, whatever the tables say.</summary>
        public float ForceCooltime { get; init; }

        public static StSkillConfig CreateTableBased(int super, int basic1, int basic2, int character) =>
            new(super, basic1, basic2, character);

        public static StSkillConfig CreateForTraining(int super, int basic1, int basic2, int character) =>
            CreateCustomizedCooltime(super, basic1, basic2, character, TrainingCooltime);

        public static StSkillConfig CreateCustomizedCooltime(
            int super, int basic1, int basic2, int character, float cooltime) =>
            new(super, basic1, basic2, character) { ForceCooltime = cooltime };
    }

    /// <summary>Bubbles that the map spits at a time of the match.</summary>
    /// <param name="TimePct">The share of the match that is left when they come, 0 to 1.</param>
    public sealed record StSpoutWaveData(float TimePct, IReadOnlyList<StSpoutWaveData.StWaveBubble> WaveBubbleList)
    {
        public readonly record struct StWaveBubble(
            int SkinId, int Power, int Col, int Row, int Delay, string Tag, int Layer);
    }

    /// <summary>The result of handing a player to another controller.</summary>
    public readonly record struct StPlayerMigrationResult(bool Result, Player? PlayerBefore, Player? PlayerAfter)
    {
        public override string ToString() =>
            $"[StPlayerMigrationResult: {Name(PlayerBefore)}->{Name(PlayerAfter)}]";

        private static string Name(Player? player) => player == null ? "(null)" : "UID" + player.UID;
    }
}
