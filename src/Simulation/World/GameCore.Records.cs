namespace Kiv.Simulation.World;

public abstract partial class GameCore
{
    /// <summary>The settings with which a match starts.</summary>
    public readonly record struct StInitializerConfigure(
        float GameDuration,
        float SuperSkillChargeSpeedRatio,
        float BasicSkillChargeSpeedRatio,
        EGameModeType GameType,
        GameMode CurrentGameMode,
        ScoringMatchType ScoringMatchType)
    {
        /// <summary>The usual settings. They have no duration, which the caller has to add.</summary>
        public static StInitializerConfigure Default { get; } =
            new(1, 1, 1, EGameModeType.kRevival, GameMode.GM_STANDARD, ScoringMatchType.SMT_INVALID);

        /// <summary>With a ratio of 0, players can't use super skills.</summary>
        public bool IsSuperSkillActivated => !FloatUtil.EQ(SuperSkillChargeSpeedRatio, 0);

        public bool IsBasicSkillActivated => !FloatUtil.EQ(BasicSkillChargeSpeedRatio, 0);

        /// <summary>Returns these settings with the cooldown speeds that the players of a custom room have chosen.</summary>
        public StInitializerConfigure Apply(int superSkillCoolTimeId, int skillCoolTimeId) => this with
        {
            SuperSkillChargeSpeedRatio = Ratio(CustomConfigTableExtension.EConfigType.kSuperSkillCoolTimeRatio, superSkillCoolTimeId),
            BasicSkillChargeSpeedRatio = Ratio(CustomConfigTableExtension.EConfigType.kSkillCoolTimeRatio, skillCoolTimeId),
        };

        private static float Ratio(CustomConfigTableExtension.EConfigType type, int id) =>
            (CustomConfigTableExtension.GetData(type, id) ?? CustomConfigTableExtension.GetData(type, CustomConfigTableExtension.DefaultBasicSkillCooltimeId))
                ?.Value.PerMilleToRatio() ?? 1;
    }

    /// <summary>The skills of a player. An id without a row in the table means no skill.</summary>
    public sealed record StSkillConfig(int SuperSkillId, int BasicSkillId01, int BasicSkillId02, int CharacterSkillId)
    {
        private const float TrainingCooltime = 2;

        /// <summary>How often the player has already used the skill, if they come back into a running match.</summary>
        public int SuperSkillUseCount { get; init; }

        public int BasicSkillId01UseCount { get; init; }

        public int BasicSkillId02UseCount { get; init; }

        public int CharacterSkillUseCount { get; init; }

        /// <summary>Whether the four times below count. If not, the times of the tables do.</summary>
        public bool CooltimeSpecified { get; init; }

        public float BasicSkill1LeadtimeInSec { get; init; }

        public float BasicSkill2LeadtimeInSec { get; init; }

        public float SuperSkillLeadtimeInSec { get; init; }

        public float CharacterSkillLeadtimeInSec { get; init; }

        /// <summary>
        /// If this is above 0, it is the cooldown of super and basic skills in seconds, whatever the tables say. This
        /// also holds before their first use.
        /// </summary>
        public float ForceCooltime { get; init; }

        public static StSkillConfig CreateTableBased(int super, int basic1, int basic2, int character) =>
            new(super, basic1, basic2, character);

        public static StSkillConfig CreateForTraining(int super, int basic1, int basic2, int character) =>
            CreateCustomizedCooltime(super, basic1, basic2, character, TrainingCooltime);

        public static StSkillConfig CreateCustomizedCooltime(
            int super, int basic1, int basic2, int character, float cooltime) =>
            new(super, basic1, basic2, character) { ForceCooltime = cooltime };
    }

    /// <summary>A wave of bubbles from the map's spouts.</summary>
    /// <param name="TimePct">When the wave comes, as the share of the match that is left then, from 0 to 1.</param>
    public sealed record StSpoutWaveData(float TimePct, IReadOnlyList<StSpoutWaveData.StWaveBubble> WaveBubbleList)
    {
        public readonly record struct StWaveBubble(
            int SkinId, int Power, int Col, int Row, int Delay, string Tag, int Layer);
    }

    /// <summary>The result of giving a player another role.</summary>
    public readonly record struct StPlayerMigrationResult(bool Result, Player? PlayerBefore, Player? PlayerAfter)
    {
        public override string ToString() =>
            $"[StPlayerMigrationResult: {Name(PlayerBefore)}->{Name(PlayerAfter)}]";

        private static string Name(Player? player) => player == null ? "(null)" : "UID" + player.UID;
    }
}
