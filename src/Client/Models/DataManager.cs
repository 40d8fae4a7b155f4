/*
 * Gives the whole client static access to one shared set of models. Each property fetches its
 * model from the shared Registry, which holds one Manager per model. Registry is itself a
 * DataGroup, so the mechanism that resets the fields of a model also resets the models: Reset goes
 * from Registry to each Manager, and from there to its server and client groups unless the Manager
 * overrides it.
 */
namespace Kiv.Client.Models;

/// <summary>
/// The client's models. They and their fields exist as long as the program runs, so subscriptions stay valid after a reset.
/// </summary>
public static class DataManager
{
    /// <summary>
    /// A new model needs a property here and a public field in Registry. Without the public field,
    /// Reset wouldn't reach it.
    /// </summary>
    public static UserData.Manager User => Registry.Instance.User;
    public static InventoryData.Manager Inventory => Registry.Instance.Inventory;
    public static MatchData.Manager Match => Registry.Instance.Match;
    public static BoxCenterData.Manager BoxCenter => Registry.Instance.BoxCenter;
    public static QuestData.Manager Quest => Registry.Instance.Quest;
    public static PreferencesData.Manager Preferences => Registry.Instance.Preferences;
    public static CharacterData.Manager Characters => Registry.Instance.Characters;
    public static MailData.Manager Mail => Registry.Instance.Mail;
    public static InvitationData.Manager Invitations => Registry.Instance.Invitations;
    public static RankingData.Manager Ranking => Registry.Instance.Ranking;
    public static GamePlayData.Manager GamePlay => Registry.Instance.GamePlay;
    public static FriendsData.Manager Friend => Registry.Instance.Friend;
    public static ProfileData.Manager Profiles => Registry.Instance.Profiles;
    public static PackageShopData.Manager PackageShop => Registry.Instance.PackageShop;
    public static BubblePassData.Manager BubblePass => Registry.Instance.BubblePass;
    public static SeasonData.Manager Season => Registry.Instance.Season;
    public static PetData.Manager Pet => Registry.Instance.Pet;
    public static VersionData.Manager Version => Registry.Instance.Version;
    public static BillingData.Manager Billing => Registry.Instance.Billing;
    public static MaintenanceData.Manager Maintenance => Registry.Instance.Maintenance;
    public static WeeklyRankingData.Manager WeeklyRanking => Registry.Instance.WeeklyRanking;
    public static MMUserData.Manager MMUser => Registry.Instance.MMUser;
    public static MMInventoryDataManager.Manager MonsterModeInventory => Registry.Instance.MonsterModeInventory;
    public static MMIngameData.Manager MMIngame => Registry.Instance.MMIngame;

    /// <summary>Creates the models once on another thread before they are needed, because only the first creation is slow.</summary>
    public static void Rehearse() => _ = new Registry();

    /// <summary>
    /// Clears the account's data for a new session. Subscribers aren't notified, so screens show old values until the next assignment.
    /// </summary>
    public static void Reset() => Registry.Instance.Reset();

    /// <summary>
    /// DataGroup collects every public field that is IResettable, which includes the managers. Its
    /// constructor also calls Reset, so each Manager is reset once while the Registry is still
    /// being built. An override of Reset that reads DataManager would then ask for an instance that
    /// isn't finished.
    /// </summary>
    private sealed class Registry : DataGroup
    {
        /// <summary>
        /// DataGroup sorts by metadata token, which in practice follows the order of declaration.
        /// User is therefore reset first, and the Reset of a later model finds the account already
        /// cleared.
        /// </summary>
        public readonly UserData.Manager User = new();
        public readonly InventoryData.Manager Inventory = new();
        public readonly MatchData.Manager Match = new();
        public readonly BoxCenterData.Manager BoxCenter = new();
        public readonly QuestData.Manager Quest = new();
        public readonly PreferencesData.Manager Preferences = new();
        public readonly CharacterData.Manager Characters = new();
        public readonly MailData.Manager Mail = new();
        public readonly InvitationData.Manager Invitations = new();
        public readonly RankingData.Manager Ranking = new();
        public readonly GamePlayData.Manager GamePlay = new();
        public readonly FriendsData.Manager Friend = new();
        public readonly ProfileData.Manager Profiles = new();
        public readonly PackageShopData.Manager PackageShop = new();
        public readonly BubblePassData.Manager BubblePass = new();
        public readonly SeasonData.Manager Season = new();
        public readonly PetData.Manager Pet = new();
        /// <summary>
        /// Takes part in the reset like the others, but its override does nothing, so the content
        /// version and the queue's values outlive DataManager.Reset.
        /// </summary>
        public readonly VersionData.Manager Version = new();
        public readonly BillingData.Manager Billing = new();
        public readonly MaintenanceData.Manager Maintenance = new();
        public readonly WeeklyRankingData.Manager WeeklyRanking = new();
        public readonly MMUserData.Manager MMUser = new();
        public readonly MMInventoryDataManager.Manager MonsterModeInventory = new();
        public readonly MMIngameData.Manager MMIngame = new();

        /// <summary>
        /// The one set that the properties use. The Registry that Rehearse creates is a different
        /// object and is dropped at once.
        /// </summary>
        public static Registry Instance => Singleton<Registry>.Instance;
    }
}
