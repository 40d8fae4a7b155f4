namespace Kiv.Tables.Skills;

public sealed class SkillBuffTable()
    : KeyedTable<SkillBuffTable, int, SkillBuffTable.SkillBuffData>("SkillBuff", "vk_skill_buff.json", row => row.ID)
{
    public sealed class SkillBuffData
    {
        public int ID { get; init; }
        /// <summary>EBuffType: which buff task runs the buff.</summary>
        public int BuffType { get; init; }
        /// <summary>Parameters whose meaning the buff type defines (for example the object index of a camouflage or a speed).</summary>
        public int[] Params { get; init; } = [];
        /// <summary>Particle started when the buff begins (on the target player, or on the cell for cell buffs).</summary>
        public int BeginParticleID { get; init; }
        /// <summary>Particles kept on the player while the buff lasts.</summary>
        public int[] MaintainParticleIDList { get; init; } = [];
        /// <summary>Player animation state that becomes the player's default while the buff lasts; 0 none.</summary>
        [RowOf<PlayerAnimStateTable>] public int AnimState { get; init; }
        /// <summary>Particle started when the buff ends.</summary>
        public int EndParticleID { get; init; }
        /// <summary>Icon name; empty means no icon.</summary>
        public string IconSpriteName { get; init; } = "";
        /// <summary>A good buff's icon is drawn on the player's view; the icons of the others are reported to the view's buff-information listeners.</summary>
        public bool IsGoodBuff { get; init; }
        /// <summary>The buff is ended when cancelable buffs are removed (a purifying effect).</summary>
        public bool Cancelable { get; init; }
        /// <summary>Priority of the buff among the player's buffs.</summary>
        public int Priority { get; init; }
        /// <summary>Sound clip played when the buff begins; empty means none.</summary>
        public string SoundClip { get; init; } = "";
        /// <summary>Who hears it: IBuffTask.EBuffSoundTarget kEveryone 0, kMyPlayer 1, kTeammate 2, kEnemy 3.</summary>
        public int SoundTarget { get; init; }
    }
}
