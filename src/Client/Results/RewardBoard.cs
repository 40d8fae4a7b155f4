using static Kiv.Client.Ui.ProxyData;

namespace Kiv.Client.Results;

/// <summary>The rewards of a match: <c>use UI/Results/Parts/rewards</c>. <see cref="RewardActing"/> fills them in.</summary>
public sealed class RewardBoard
{
    public readonly Earning Exp = new(), Virir = new();
    public readonly StringField Level = new(), Coins = new(), ClubPoint = new(), DailyRatio = new(), ResetTime = new(), GiftCount = new();
    public readonly StringField WinsText = new();
    public readonly StringField FriendshipPoint = new(), FriendshipReset = new();
    public readonly SliderField ExpSlider = new(), ExpBonusSlider = new(), DailySlider = new(), WinsSlider = new();
    public readonly BoolField HasClubPoint = new(), DailyActive = new(), WinsActive = new(), GiftEffect = new(), GiftDescActive = new(),
        HasFriendship = new(), LevelupEffect = new();

    public readonly SpriteField GiftImage = new();
    public readonly ButtonField GiftButton = new();

    /// <summary>The marks for the bonuses that have raised the experience or the coins: <c>use UI/Results/Parts/earning</c>.</summary>
    public sealed class Earning
    {
        public readonly StringField Message = new();

        /// <summary>Coins that the player has picked up, and the people who have raised the pay.</summary>
        public readonly StringField Extra = new();

        public readonly BoolField HasBooster = new(), HasHotTime = new(), HasPetBonus = new();
        public readonly SpriteField BoostIcon = new(), PetIcon = new();
        public readonly ButtonField BoostButton = new(), HotTimeButton = new(), PetButton = new();
    }
}
