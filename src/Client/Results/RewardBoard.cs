using static Kiv.Client.Ui.ProxyData;

namespace Kiv.Client.Results;

/// <summary>The rewards of a match: <c>use UI/Results/Parts/rewards</c>. <see cref="RewardActing"/> fills them in.</summary>
public sealed class RewardBoard
{
    public readonly Earning Exp = new(), Virir = new();
    public readonly StringField Level = new(), MapVirir = new(), ClubPoint = new(), DailyRatio = new(), ResetTime = new(), GiftCount = new();
    public readonly StringField WinsText = new(), WinsGain = new(), Rating = new();
    public readonly StringField FriendshipPoint = new(), FriendshipReset = new();
    public readonly SliderField ExpSlider = new(), ExpBonusSlider = new(), DailySlider = new(), WinsSlider = new(), WinsGainSlider = new();
    public readonly BoolField HasPartyBonus = new(), HasPartnerBonus = new(), HasMapVirir = new(), HasClubPoint = new(),
        DailyActive = new(), WinsActive = new(), GiftEffect = new(), GiftDescActive = new(), HasFriendship = new(), PaysCoins = new(), HasRating = new();
    public readonly SpriteField GiftImage = new(), Tier = new();
    public readonly ButtonField GiftButton = new();

    /// <summary>The amount of experience or coins, with marks for the bonuses that have raised it.</summary>
    public sealed class Earning
    {
        public readonly StringField Amount = new(), Message = new();
        public readonly BoolField HasBooster = new(), HasHotTime = new(), HasPetBonus = new();
        public readonly SpriteField Icon = new(), PetIcon = new();
        public readonly ButtonField BoostButton = new(), HotTimeButton = new(), PetButton = new();
    }
}
