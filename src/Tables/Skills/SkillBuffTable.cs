using Kiv.Tables.Paths;

namespace Kiv.Tables.Skills;

public sealed class SkillBuffTable()
    : KeyedTable<SkillBuffTable, int, SkillBuffTable.SkillBuffData>("SkillBuff", "vk_skill_buff.json", row => row.ID)
{
    public sealed class SkillBuffData
    {
        public int ID { get; init; }
        /// <summary>An EBuffType, which also says what the parameters mean.</summary>
        public int BuffType { get; init; }
        public int[] Params { get; init; } = [];
        public int BeginParticleID { get; init; }
        public int[] MaintainParticleIDList { get; init; } = [];
        /// <summary>What the player does as long as the buff lasts; 0 for no change.</summary>
        [RowOf<PlayerAnimStateTable>] public int AnimState { get; init; }
        public int EndParticleID { get; init; }
        public string IconSpriteName { get; init; } = "";
        /// <summary>Good buffs show their icon on the player.</summary>
        public bool IsGoodBuff { get; init; }
        /// <summary>Whether purifying ends it.</summary>
        public bool Cancelable { get; init; }
        /// <summary>The highest of a player's buffs of one type counts.</summary>
        public int Priority { get; init; }
        [RowOf<ResourcePathSoundClipsTable>] public string SoundClip { get; init; } = "";
        /// <summary>Who hears the sound: 0 everybody, 1 the player, 2 friends, 3 rivals.</summary>
        public int SoundTarget { get; init; }
    }
}
