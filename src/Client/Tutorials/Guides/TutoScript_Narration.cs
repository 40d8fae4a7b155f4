using System.Collections;
using Kiv.Client.Lobby;
using Kiv.Client.Results;
using Kiv.Tables.Economy;
using R3;
using static Kiv.Client.Tutorials.ETutorialType;

namespace Kiv.Client.Tutorials;

/// <summary>Announces the screen that a level has opened.</summary>
[TutorialOrder(kTutorialNarration1, 0, StageEnum.kLobby), TutorialOrder(kTutorialNarration2, 0, StageEnum.kLobby)]
[TutorialOrder(kTutorialNarration3, 0, StageEnum.kLobby)]
internal sealed class TutoScript_Narration_Entry : GuideScript
{
    protected override IEnumerator MainRoutine()
    {
        UICon.UnblockTouch();
        return TutorialType switch
        {
            kTutorialNarration1 => Announce(EUnlockIdForContents.kCharacter, UISlotType.kChangeCharacter_Main, Speak("GUIDE:MSG_NARATION_CHARACTER")),
            kTutorialNarration2 => Announce(EUnlockIdForContents.kSkill, UISlotType.kDetailedSkill_Main, Speak("GUIDE:MSG_NARATION_SKILL")),
            _ => Announce(EUnlockIdForContents.kCoreLaboratory, UISlotType.kCoreLaboratory, Speak("GUIDE:MSG_NARATION_CORE")),
        };
    }

    private IEnumerator Announce(EUnlockIdForContents feature, UISlotType screen, IEnumerator narration)
    {
        DataManager.User.CustomData.UnlockContentsIDToNotify.Value = 0;
        if (!LobbyTutorials.HasVisited(screen)
            && ContentsUnlockTable.GetDefault().GetContentsUnlock(ContentsUnlockTable.EContentType.kContents, (int)feature) is { } content)
        {
            var popup = new PopupImplNotifyUnlockedContents();
            using var shown = Disposable.Create(popup.CloseIfOpen);
            popup.Show(content, onClosed: static () => { });
            yield return UICon.Click("JOVButtonClose", new() { ShowArrowAfter = null, WithBlocker = false });
        }
        yield return narration;
    }
}

/// <summary>Hands out the gift that goes with the screen, and points to the button that leads there.</summary>
[TutorialOrder(kTutorialNarration1, 1, StageEnum.kLobby), TutorialOrder(kTutorialNarration2, 1, StageEnum.kLobby)]
[TutorialOrder(kTutorialNarration3, 1, StageEnum.kLobby)]
internal sealed class TutoScript_NarrationResult : GuideScript
{
    private const float PointSeconds = 3;

    protected override IEnumerator MainRoutine()
    {
        SCTutorialLog? reply = null;
        yield return Blocked(Manager.ReportCleared(TutorialType, received => reply = received));
        if (reply is not { result: ErrorCode.EC_OK })
            yield break;
        yield return UICon.ShowRewardPopup(reply);
        var button = TutorialType switch
        {
            kTutorialNarration1 => "Button_Character",
            kTutorialNarration2 => "Button_Skill",
            _ => "Button_CoreLaboratory",
        };
        // Nothing is asked of him: the whole lobby can be used, and the arrow goes with whatever he does.
        var end = Host.Clock.Time + PointSeconds;
        using (UICon.ShowGuideArrow(button))
            yield return Wait.Until(() => Host.Clock.Time >= end || UISceneManager.GetLastScene() != Lobby || Lobby.Matching.IsUnderWay);
    }
}
