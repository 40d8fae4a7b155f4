using System.Collections;
using Kiv.Client.Results;
using Kiv.Tables.Economy;
using R3;
using static Kiv.Client.Tutorials.ETutorialType;

namespace Kiv.Client.Tutorials;

/// <summary>Introduces a screen that is available from the player's new level on.</summary>
[TutorialOrder(kTutorialNarration1, 0, StageEnum.kLobby), TutorialOrder(kTutorialNarration2, 0, StageEnum.kLobby)]
[TutorialOrder(kTutorialNarration3, 0, StageEnum.kLobby)]
internal sealed class TutoScript_Narration_Entry : GuideScript
{
    protected override IEnumerator MainRoutine()
    {
        var (feature, line) = TutorialType switch
        {
            kTutorialNarration1 => (EUnlockIdForContents.kCharacter, "GUIDE:MSG_NARATION_CHARACTER"),
            kTutorialNarration2 => (EUnlockIdForContents.kSkill, "GUIDE:MSG_NARATION_SKILL"),
            _ => (EUnlockIdForContents.kCoreLaboratory, "GUIDE:MSG_NARATION_CORE"),
        };
        UICon.UnblockTouch();
        DataManager.User.CustomData.UnlockContentsIDToNotify.Value = 0;
        yield return Announce(feature);
        yield return Speak(line);
    }

    /// <summary>Shows the window with the picture, name and description of the screen until the player closes it.</summary>
    private IEnumerator Announce(EUnlockIdForContents feature)
    {
        var content = ContentsUnlockTable.GetDefault().GetContentsUnlock(ContentsUnlockTable.EContentType.kContents, (int)feature)!;
        var (window, isClosed) = (new PopupImplNotifyUnlockedContents(), false);
        window.Show(content, () => isClosed = true);
        Own(Disposable.Create(() =>
        {
            if (window.IsShowing)
                window.Unload();
        }));
        using (new TargetRequest("kUnlockedContents_Popup/OkButton").Open())
            yield return Wait.Until(() => isClosed);
    }
}

/// <summary>Gives the player a gift for the new screen, and lights the button that opens it for a moment.</summary>
[TutorialOrder(kTutorialNarration1, 1, StageEnum.kLobby), TutorialOrder(kTutorialNarration2, 1, StageEnum.kLobby)]
[TutorialOrder(kTutorialNarration3, 1, StageEnum.kLobby)]
internal sealed class TutoScript_NarrationResult : GuideScript
{
    private const float SecondsToShow = 3;

    protected override IEnumerator MainRoutine()
    {
        SCTutorialLog? reply = null;
        yield return Blocked(Manager.ReportCleared(TutorialType, received => reply = received));
        if (reply is not { result: ErrorCode.EC_OK })
            yield break;
        var (step, button) = TutorialType switch
        {
            kTutorialNarration1 => ("I11. Narration1", "CharacterChange"),
            kTutorialNarration2 => ("I12. Narration2", "SkillOpen"),
            _ => ("I13. Narration3", "CoreLabOpen"),
        };
        Track(step);
        yield return UICon.ShowRewardPopup(reply);
        Own(UICon.HighlightUI(button));
        yield return Wait.Seconds(SecondsToShow);
    }
}
