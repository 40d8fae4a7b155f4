using Kiv.Tables.Paths;

namespace Kiv.Tables.Skills;

public sealed class SkillBuffTable()
    : KeyedTable<SkillBuffTable, int, SkillBuffTable.SkillBuffData>("SkillBuff", "vk_skill_buff.json", row => row.ID)
{
    public sealed class SkillBuffData
    {
        public int ID { get; init; }
        /// <summary>The meaning of the parameters depends on this type.</summary>
        [ValueOf<EBuffType>] public int BuffType { get; init; }
        public int[] Params { get; init; } = [];
        /// <summary>Whether the water of the buff does nothing to the caster, who can then follow it.</summary>
        public bool SparesCaster { get; init; }
        [RowOf<ResourcePathParticlesTable>] public int BeginParticleID { get; init; }
        [RowOf<ResourcePathParticlesTable>] public int[] MaintainParticleIDList { get; init; } = [];
        /// <summary>The animation that the player shows while the buff lasts; 0 for no change.</summary>
        [RowOf<PlayerAnimStateTable>] public int AnimState { get; init; }
        [RowOf<ResourcePathParticlesTable>] public int EndParticleID { get; init; }
        public string IconSpriteName { get; init; } = "";
        /// <summary>Whether the buff is good for the player. The icons of good buffs are shown on the player.</summary>
        public bool IsGoodBuff { get; init; }
        /// <summary>Whether the buff ends when the player is trapped or gets out of the bubble.</summary>
        public bool Cancelable { get; init; }
        /// <summary>If a player has several buffs of one type, the one with the highest priority counts.</summary>
        public int Priority { get; init; }
        [RowOf<ResourcePathSoundClipsTable>] public string SoundClip { get; init; } = "";
        [ValueOf<EBuffSoundTarget>] public int SoundTarget { get; init; }
    }
}
