namespace Kiv.Client.Match;

/// <summary>The buttons that the interface shows over a match.</summary>
public sealed class ProxyData_GamePad : ProxyData
{
    public readonly BoolField Shown = new();
    public readonly BoolField BubbleShown = new();
    public readonly BoolField BubbleDark = new();
    public readonly ButtonField Bubble = new();
    public readonly StringField BubbleKey = new();
    public readonly BoolField BubbleReady = new();
    public readonly BoolField BubbleForbidden = new();
    public readonly SpriteField BubbleIcon = new();

    [FieldIndexer(typeof(ESkillButton))]
    public readonly SkillButton[] Skills = Populate<SkillButton, ESkillButton>();

    /// <summary>The button with which a trapped player calls for help.</summary>
    public readonly ButtonField Help = new();
    public readonly BoolField HelpShown = new();

    /// <summary>Opens the pause menu, as the Escape key does, for players who only use the mouse.</summary>
    public readonly ButtonField Menu = new();
    public readonly BoolField MenuShown = new();

    public readonly JOVRectTransformField StickHome = new();
    public readonly BoolField StickShown = new();

    /// <summary>Shows the stick faintly while no finger holds it.</summary>
    public readonly BoolField StickRests = new();
    public readonly JOVRectTransformField StickFrame = new();
    public readonly JOVRectTransformField StickThumb = new();

    public readonly BoolField ChargeShown = new();
    public readonly BoolField ChargeFull = new();
    public readonly SpriteField Charge = new();
    /// <summary>The last part of the charging bar, which has a colour of its own.</summary>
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

        /// <summary>The part of the cooldown that is still left.</summary>
        public readonly SpriteField Sweep = new();
        public readonly StringField Seconds = new();
        public readonly BoolField Forbidden = new();

        /// <summary>True while the player can't use the skill, although it is ready: trapped, just freed, stunned or on a vehicle, for example.</summary>
        public readonly BoolField Dark = new();
        public readonly AnimatorField Animator = new();
        public readonly BoolField Locked = new();

        /// <summary>A padlock, or a question mark for a super skill that the player has to find on the board.</summary>
        public readonly SpriteField LockIcon = new();
        public readonly BoolField Armed = new();

        /// <summary>True if the mode doesn't allow this kind of skill.</summary>
        public readonly BoolField Banned = new();

        /// <summary>The number of tickets that are left, or the price in money.</summary>
        public readonly StringField Cost = new();
        public readonly BoolField TicketShown = new();
        public readonly BoolField AlterShown = new();
        public readonly SpriteField AlterIcon = new();
        public readonly BoolField FreePassShown = new();
        public readonly SpriteField FreePassIcon = new();

        /// <summary>True for a short time after the super skill has become ready.</summary>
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
