using System.Collections;
using Kiv.Client.Models;
using Kiv.Client.Results;
using Kiv.Client.Stages;
using Kiv.Engine.Scene;
using Kiv.Protocol;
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
            kTutorialNarration1 => Announce(EUnlockIdForContents.kCharacter, Speak("GUIDE:MSG_NARATION_CHARACTER")),
            kTutorialNarration2 => Announce(EUnlockIdForContents.kSkill, Speak("GUIDE:MSG_NARATION_SKILL")),
            _ => Announce(EUnlockIdForContents.kCoreLaboratory, Speak("GUIDE:MSG_NARATION_CORE")),
        };
    }

    private IEnumerator Announce(EUnlockIdForContents feature, IEnumerator narration)
    {
        DataManager.User.CustomData.UnlockContentsIDToNotify.Value = 0;
        if (ContentsUnlockTable.GetDefault().GetContentsUnlock(ContentsUnlockTable.EContentType.kContents, (int)feature) is { } content)
        {
            var popup = new PopupImplNotifyUnlockedContents();
            using var shown = Disposable.Create(popup.CloseIfOpen);
            popup.Show(content, onClosed: static () => { });
            yield return UICon.Click("JOVButtonClose", new() { ShowArrowAfter = null, WithBlocker = false });
        }
        yield return narration;
    }
}

/// <summary>Hands out the gift that goes with the screen, and shows where its button is.</summary>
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
        var onlyLit = new TargetOptions { AllowOriginalLogic = false, ShowArrowAfter = null, OnClick = UICon.BlockTouch };
        yield return TutorialType switch
        {
            kTutorialNarration1 => UICon.SetTargetButton("Button_Character", onlyLit),
            kTutorialNarration2 => UICon.SetTargetButton("Button_Skill", onlyLit),
            _ => UICon.SetTargetButton("Button_CoreLaboratory", onlyLit),
        };
        yield return Wait.Seconds(PointSeconds);
    }
}
