using Kiv.Engine.Drawing;
using static Kiv.Client.Ui.ProxyData;

namespace Kiv.Client.Results;

/// <summary>The rewards of a match: <c>use UI/Results/Parts/rewards</c>. <see cref="RewardActing"/> fills them in.</summary>
public sealed class RewardBoard
{
    public readonly Earning Exp = new(), Virir = new(), Rating = new();
    public readonly StringField Level = new(), ClubPoint = new(), DailyRatio = new(), ResetTime = new(), GiftCount = new(), WinsLabel = new();
    public readonly StringField WinsText = new(), WinsGain = new();
    public readonly StringField FriendshipPoint = new(), FriendshipReset = new();
    public readonly SliderField ExpSlider = new(), ExpBonusSlider = new(), DailySlider = new(), WinsSlider = new(), WinsGainSlider = new();
    public readonly BoolField HasClubPoint = new(), DailyActive = new(), WinsActive = new(), GiftEffect = new(), GiftDescActive = new(),
        HasFriendship = new(), PaysCoins = new(), HasRating = new();

    /// <summary>If one card has a third line, all leave room for it. Otherwise their icons and numbers wouldn't be in one row.</summary>
    public readonly BoolField HasWhy = new();

    public readonly SpriteField GiftImage = new();
    public readonly ButtonField GiftButton = new();

    /// <summary>What the match has brought of one kind: <c>use UI/Results/Parts/earning</c>.</summary>
    public sealed class Earning
    {
        public readonly SpriteField Icon = new();
        public readonly StringField Amount = new(), Why = new();

        /// <param name="reasons">Say why it is more than usual, or which rating has changed. Empty texts are left out.</param>
        public void Show(Sprite? icon, int amount, params IEnumerable<string> reasons)
        {
            (Icon.Value, Amount.Value) = (icon, amount < 0 ? $"{amount}" : $"+{amount}");
            Why.Value = amount == 0 ? "" : string.Join(", ", reasons.Where(static reason => reason != ""));
        }
    }
}
