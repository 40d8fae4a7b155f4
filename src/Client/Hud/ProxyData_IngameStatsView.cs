using Kiv.Client.Ui.Framework.Binding;

namespace Kiv.Client.Hud;

/// <summary>Portrait and values of the watched player.</summary>
public sealed class ProxyData_IngameStatsView : ProxyData
{
    public readonly SpriteField Frame = new();
    public readonly SpriteField Portrait = new();
    public readonly SpriteField TeamSign = new();

    [FieldIndexer(typeof(EStatType))]
    public readonly Stat[] Stats = Populate<Stat, EStatType>();

    public enum EStatType
    {
        kBubbleCount,
        kBubblePower,
        kSpeed,
    }

    public sealed class Stat
    {
        public readonly SpriteField Icon = new();
        public readonly StringField Value = new();
        public readonly AnimatorField Animator = new();
    }
}
