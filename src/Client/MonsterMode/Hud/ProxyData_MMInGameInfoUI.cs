/*
 * Holds the fields through which the run's code fills and listens to its in-game UI. MMInfoBar
 * writes the health, level, money and boss fields, and MMPlayerPadController works on the part in
 * Pad.
 */
namespace Kiv.Client.MonsterMode;

public sealed class ProxyData_MMInGameInfoUI : ProxyData
{
    public readonly ButtonField PauseButton = new();
    public readonly BoolField PauseButtonActivation = new(), ActiveLevelInfo = new(), ActiveBossInfo = new();
    public readonly StringField Virir = new(), ExpSliderLabel = new(), HpSliderLabel = new(), BossHpLabel = new();
    public readonly SpriteField PlayerImage = new(), BossImage = new();
    public readonly SliderField ExpSlider = new(), HpSlider = new(), BossHpSlider = new();
    public readonly PadButtons Pad = new();
    public readonly HintLine Hint = new();

    public sealed class HintLine
    {
        public readonly BoolField Shown = new(), HasKeys = new(), HasName = new();
        public readonly StringField Keys = new(), Name = new(), Text = new();
    }

    public sealed class PadButtons
    {
        public readonly ButtonField SkillButton = new();
        /// <summary>
        /// The controller sets only the fill amount of SkillButtonDim, which is the share of the
        /// cooldown that is left.
        /// </summary>
        public readonly SpriteField SkillIcon = new(), SkillButtonDim = new();
        public readonly StringField SkillCooltimeLeftText = new(), SkillKey = new();
        public readonly BoolField UsesKeys = new(), Cooling = new(), ItemsDark = new();
        public readonly SliderField ChargeGauge = new();
        /// <summary>
        /// The capacity and the argument of Populate agree. A skill with more than 3 charges still
        /// lights only 3 marks.
        /// </summary>
        [FieldCapacity(3)] public readonly BoolField[] AmmoGroup = Populate<BoolField>(3);
        /// <summary>
        /// Index 0 belongs to Item1 of the input and GameItem1 of the hero, index 1 to Item2 and
        /// GameItem2.
        /// </summary>
        [FieldCapacity(2)] public readonly ItemButton[] Items = Populate<ItemButton>(2);
    }

    public sealed class ItemButton
    {
        public readonly ButtonField Button = new();
        public readonly BoolField IsHeld = new();
        public readonly SpriteField Icon = new();
        public readonly StringField Name = new(), Key = new();
    }
}
