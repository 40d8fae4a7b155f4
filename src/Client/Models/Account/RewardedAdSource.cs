/*
 * Holds what an advertisement offer displays and the action to run on confirmation, kept in two
 * separate objects that are created with the source and never replaced. It only stores these
 * values; whoever fills them decides the state.
 */
namespace Kiv.Client.Models;

/// <summary>The state of an offer to watch an advertisement for a reward.</summary>
public sealed class RewardedAdSource(PromotionType type)
{
    public RewardedAdSource() : this(default)
    {
    }

    public PromotionType Type { get; } = type;
    public RewardedAdRenderSource RenderSource { get; } = new();
    public RewardedAdEventSource EventSource { get; } = new();

    public sealed class RewardedAdRenderSource
    {
        public bool ShowDimUI { get; set; }
        public bool ShowAdTimeUI { get; set; }
        public bool ShowNoMoreAdTimeUI { get; set; }
        public bool ShowRemainCount { get; set; }
        public int RemainCount { get; set; }
        public string RemainAdTimeText { get; set; } = "";
        /// <summary>
        /// Derived on each read: one of the three flags is enough to block the advertisement.
        /// </summary>
        public bool CanShowAd => !ShowDimUI && !ShowAdTimeUI && !ShowNoMoreAdTimeUI;
        public bool ShowNewTag => CanShowAd;
    }

    public sealed class RewardedAdEventSource
    {
        public Action? ConfirmEvent { get; set; }
    }
}
