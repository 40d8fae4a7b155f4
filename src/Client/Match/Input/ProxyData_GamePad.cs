namespace Kiv.Client.Match;

/// <summary>The buttons over the match.</summary>
public sealed class ProxyData_GamePad : ProxyData
{
    public readonly BoolField Shown = new();
    public readonly BoolField BubbleShown = new();
    public readonly BoolField BubbleLocked = new();
    public readonly ButtonField Bubble = new();
    public readonly StringField BubbleKey = new();
    public readonly BoolField BubbleReady = new();
    public readonly BoolField BubbleForbidden = new();
    public readonly SpriteField BubbleIcon = new();

    [FieldIndexer(typeof(ESkillButton))]
    public readonly SkillButton[] Skills = Populate<SkillButton, ESkillButton>();

    /// <summary>Calls for help out of a bubble.</summary>
    public readonly ButtonField Help = new();
    public readonly BoolField HelpShown = new();

    /// <summary>What Escape does, for players who have only a mouse.</summary>
    public readonly ButtonField Menu = new();
    public readonly BoolField MenuShown = new();

    public readonly JOVRectTransformField StickHome = new();
    public readonly BoolField StickShown = new();

    /// <summary>Shows faintly where a finger can take it.</summary>
    public readonly BoolField StickRests = new();
    public readonly JOVRectTransformField StickFrame = new();
    public readonly JOVRectTransformField StickThumb = new();

    public readonly BoolField ChargeShown = new();
    public readonly BoolField ChargeFull = new();
    public readonly SpriteField Charge = new();
    /// <summary>The last stretch, in its own colour.</summary>
    public readonly SpriteField ChargeLast = new();
    public readonly JOVRectTransformField ChargePlace = new();

    public sealed class SkillButton
    {
        public readonly BoolField Shown = new();
        public readonly ButtonField Press = new();
        public readonly JOVRectTransformField Place = new();
        public readonly SpriteField Icon = new();
        public readonly StringField Key = new();
        public readonly BoolField Ready = new();
        public readonly BoolField Cooling = new();

        /// <summary>The part of the cool time that is still to come.</summary>
        public readonly SpriteField Sweep = new();
        public readonly StringField Seconds = new();
        public readonly BoolField Forbidden = new();
        public readonly AnimatorField Animator = new();
        public readonly BoolField Locked = new();
        public readonly BoolField Armed = new();

        /// <summary>The mode doesn't allow skills of its kind.</summary>
        public readonly BoolField Banned = new();

        /// <summary>Tickets that are left, or the price beside the picture of its money.</summary>
        public readonly StringField Cost = new();
        public readonly BoolField CostShown = new();
        public readonly BoolField AlterShown = new();
        public readonly SpriteField AlterIcon = new();
        public readonly BoolField FreePassShown = new();
        public readonly SpriteField FreePassIcon = new();

        /// <summary>For a moment after the super skill has become ready.</summary>
        public readonly BoolField Called = new();

        public readonly BoolField TipShown = new();
        public readonly StringField TipName = new();
        public readonly StringField TipText = new();
    }
}

public enum ESkillButton
{
    kSuperSkill,
    kBasicSkill1,
    kBasicSkill2,
}
