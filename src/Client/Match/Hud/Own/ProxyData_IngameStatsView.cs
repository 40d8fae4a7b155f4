namespace Kiv.Client.Match;

/// <summary>The portrait and the stats of the watched player.</summary>
public sealed class ProxyData_IngameStatsView : ProxyData
{
    public readonly SpriteField Frame = new();
    public readonly SpriteField Portrait = new();
    public readonly SpriteField TeamSign = new();

    [FieldIndexer(typeof(EStatType))]
    public readonly Stat[] Stats = Populate<Stat, EStatType>();

    /// <summary>The bad effects on the player and the seconds that each still lasts.</summary>
    [FieldCapacity(3)]
    public readonly Effect[] DebuffViews = Populate<Effect>(3);

    /// <summary>Abilities that the player got from items, in the order in which they got them.</summary>
    [FieldCapacity(2)]
    public readonly Ability[] Abilities = Populate<Ability>(2);

    public readonly BoolField PetShown = new();
    public readonly SpriteField PetIcon = new();

    [FieldCapacity(5)]
    public readonly Lamp[] PetSkills = Populate<Lamp>(5);

    public enum EStatType
    {
        kBubbleCount,
        kBubblePower,
        kSpeed,
    }

    public sealed class Effect
    {
        public readonly BoolField Shown = new();
        public readonly SpriteField Icon = new();
        public readonly StringField Seconds = new();
    }

    public sealed class Ability
    {
        public readonly BoolField Shown = new();
        public readonly SpriteField Icon = new();
        public readonly BoolField Locked = new();
    }

    public sealed class Stat
    {
        public readonly SpriteField Icon = new();
        public readonly BoolField IsMax = new();
        public readonly AnimatorField Animator = new();
        public readonly AnimatorField BuffAnimator = new();

        /// <summary>One lamp for each level that the stat can reach.</summary>
        [FieldCapacity(8)]
        public readonly Lamp[] Lamps = Populate<Lamp>(8);
    }

    public sealed class Lamp
    {
        public readonly BoolField Shown = new();
        public readonly BoolField Lit = new();
    }
}
