/*
 * Ties the help popup to the life of a stage and lets other code open it at a page. EnterStage
 * creates the popup object, Close closes it but keeps it, and ExitStage unloads it and drops the
 * reference. OpenEncyclopedia searches inactive objects too, so a set _popup is what marks the
 * stage that has been entered and not yet left.
 */
namespace Kiv.Client.Widgets;

/// <summary>The game's help. Its pages are written in the two encyclopedia tables. Each stage with help creates its own popup.</summary>
[ScreenOf(StageEnum.kLobby), ScreenOf(StageEnum.kMMLobby), ScreenOf(StageEnum.kMatchingRoom), ScreenOf(StageEnum.kCustomMatchingRoom)]
[ScreenOf(StageEnum.kScoringMatchingRoom), ScreenOf(StageEnum.kSurvivalMatchingRoom), ScreenOf(StageEnum.kGuideMatchingRoom)]
public sealed class StageImplEncyclopedia : StageImpl
{
    private PopupImplEncyclopedia? _popup;

    public enum EPage
    {
        /// <summary>
        /// As a page id this is 0, so it opens the title page.
        /// </summary>
        kNone = 0,
        /// <summary>
        /// The numbers are page ids and count up from 10001, so kCharacter is 10002 and kSuperSkill
        /// 10003. A member inserted in the middle would shift the ids of those after it.
        /// </summary>
        kHowToPlay = 10001, kCharacter, kSuperSkill, kGameItem, kCoreLab, kFieldItem, kStandardGame, kNormalMatch, kLadderMatch, kAIMatch, kCustomMatch,
        kTraining, kDumplingMatch, kZorevuro, kParty, kFriend, kDailyQuest, kPartner, kDelivery, kSurvivalMatch, kBubblePass, k1On1, kPet, kSocial,
        kPractice, kMonsterMode, kBingo, kFreeForAll, kLastTeamDry, kThreeLives, kBounty, kSandbars, kBallRun, kTag, kJuggernaut, kWormHunt,
    }

    /// <summary>Does nothing if the current stage has no help.</summary>
    public static void OpenEncyclopedia(EPage page)
    {
        if (Host.Current.Root.FindAll<StageImplEncyclopedia>(includeInactive: true).Find(help => help._popup != null) is { _popup: { } popup })
            popup.Open((int)page);
    }

    public override void EnterStage() => _popup = new PopupImplEncyclopedia();

    public override bool Close()
    {
        _popup?.CloseIfOpen();
        return base.Close();
    }

    public override void ExitStage(StageEnum targetStage)
    {
        _popup?.Unload();
        _popup = null;
        base.ExitStage(targetStage);
    }
}
