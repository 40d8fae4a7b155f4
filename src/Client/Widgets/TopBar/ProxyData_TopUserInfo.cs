/*
 * Holds the state of the top bar as bindable fields, which screens write directly or through the
 * extension methods in ProxyData_TopUserInfoExtension. Setting a field's Value shows, hides or
 * fills a part of the bar, and the value stays until something else changes it. The money entries
 * sit in two arrays that are indexed by the number of their enum member. OnCreate connects what
 * works the same on all screens: the back key follows the back button, and holding a money button
 * opens the shared tooltip.
 */
using Kiv.Tables;
using Kiv.Tables.Items;

namespace Kiv.Client.Widgets;

/// <summary>
/// The bar at the top of all lobby screens. Each screen sets its own layout when it opens, and restores the lobby's layout when it closes.
/// </summary>
public sealed class ProxyData_TopUserInfo : ProxyData
{
    /// <summary>
    /// BackStageActive does more than show the back button: the back key's handler in OnCreate
    /// reads it too.
    /// </summary>
    public readonly BoolField BackStageActive = new(), TitleActive = new(), MinorTitleActive = new(), MinorTitleDividerActive = new(),
        InfoButtonActive = new(), MaskActive = new();
    /// <summary>
    /// BackgroundActive starts as true, so a screen has to turn the background off if it doesn't
    /// want it.
    /// </summary>
    public readonly BoolField BackgroundActive = new(true), TitlePlateActive = new();
    public readonly StringField Title = new(), MinorTitle = new();
    public readonly SpriteField MinorTitleDivider = new();
    public readonly ButtonField OnBackStage = new(), OnClickInfoPopup = new();

    // The player's profile.
    public readonly BoolField MyProfilActive = new(), ShowNewTagOnProfileImage = new(), HasNewFrame = new(), EnableInfoPopupOnProfile = new(),
        ProfileBlockedActive = new(), ActiveLeagueMark = new();
    public readonly StringField Level = new(), VipLv = new(), Nickname = new(), LadderRatingLabel = new();
    public readonly SliderField UserLvExpSlider = new();
    public readonly SpriteField ClassSprtite = new(), TierSprite = new();
    public readonly TextureField ProfileImage = new();
    public readonly AnimatedImageField ProfileBorderImage = new();
    public readonly ButtonField OnClickProfile = new(), OnClickInfoPopupOnProfile = new();
    public readonly OutlineField LeagueMarkOutline = new();

    // The player's profile in the Monster Mode.
    public readonly BoolField MMProfileActive = new(), MMTicketRemainTimeActive = new();
    public readonly StringField MMLevel = new(), MMExpSliderText = new(), MMTicketRemainTimeText = new();
    public readonly SliderField MMExpSlider = new();

    // The player's money.
    public readonly ButtonField ShowVirirShop = new(), ShowGoldShop = new(), ShowCashShop = new(), DiamondButton = new();
    public readonly BoolField EnableBlockMoneyShop = new();
    /// <summary>
    /// The position in the array is the enum value: GetMoneyInfo casts the type to an index, and
    /// OnCreate casts the index back. The enum's values must therefore match the positions.
    /// </summary>
    [FieldIndexer(typeof(EMoneyType))] public readonly MoneyProxyData[] MoneyInfoProxyDatas = Populate<MoneyProxyData, EMoneyType>();
    [FieldIndexer(typeof(EBingoDifficulty))] public readonly MoneyProxyData[] BingoInfoProxyDatas = Populate<MoneyProxyData, EBingoDifficulty>();

    // Mail, invitations, chat and the settings of a room.
    public readonly BoolField NewMarkMailBoxActive = new(), NewMarkInvitationCenterActive = new(), InvitationCenterButtonActive = new(),
        MailButtonActive = new(), ChatButtonActive = new(), GameSettingButtonActive = new(), ShowNewMessageFlag = new(), MailBlockedActive = new();
    public readonly StringField GameSetting = new();
    public readonly ButtonField OnClickChat = new(), ShowInvitationCenter = new(), ShowMail = new(), OnGameSettingButtonClicked = new();

    // The menu.
    public readonly BoolField MenuButtonActive = new(), ActiveMiniPopupMenu = new(), MenuPopupActive = new(), OptionButtonActive = new(),
        EncyclopediaButtonActive = new(), NoticeBoardButtonActive = new(), CafeButtonActive = new(), FaceBookButtonActive = new(), KivMTVButtonActive = new(),
        QuitButtonActive = new();
    public readonly ButtonField OnClickMenuButton = new(), OnClickOption = new(), OnClickEncyclopediaButton = new(),
        OnClickNoticeBoardButton = new(), OnClickCafeButton = new(), OnClickFaceBookButton = new(), OnClickKivMTVButton = new(), OnClickQuit = new();
    public readonly MiniPopupField MiniPopupMenu = new();
    public readonly StringField OptionLabel = new(), EncyclopediaLabel = new(), CafeLabel = new(), FaceBookLacel = new(), KivMTVLabel = new();

    // The button for the reward of the next level.
    public readonly ButtonField LevelGuideButton = new();
    public readonly BoolField NextRewardActive = new(), NextRewardRedDotActive = new(), ActiveNextReward = new();
    public readonly GameControlHolderField NextRewardControlHolder = new();

    protected override void OnCreate()
    {
        // While the back button is visible, the back key does the same.
        UISceneManager.EnabledBackBtn = (out behaviour) =>
        {
            // Read at each call rather than stored once, so an action that a screen sets later is
            // the one that runs. An out parameter must be assigned even when the result is false.
            behaviour = OnBackStage.Value;
            // The result is false while the bar is closed or its back button is hidden.
            return IsActive && BackStageActive;
        };
        foreach (var (type, money) in MoneyInfoProxyDatas.Index())
        {
            // The index becomes the money type again, and then its item id. Each pass of the loop
            // has its own variable, so each button keeps its own id. A money type whose item isn't
            // in the table opens nothing.
            money.Button.OnPointerHold = () => SharedTooltip.OpenItemTooltip(((EMoneyType)type).ToItemID(), 0);
            // All buttons share one tooltip slot, so closing it needs no id.
            money.Button.OnPointerRelease = SharedTooltip.CloseTooltip;
        }
    }

    /// <summary>
    /// One entry of either array above. Only the entries of MoneyInfoProxyDatas get their hold
    /// handlers in OnCreate.
    /// </summary>
    public sealed class MoneyProxyData
    {
        public readonly ButtonField Button = new();
        public readonly BoolField Active = new(), ActiveRedDot = new();
        public readonly StringField Text = new();
    }
}
