using System.Collections;
using Kiv.Client.Lobby;
using static Kiv.Client.Tutorials.ETutorialType;

namespace Kiv.Client.Tutorials;

/// <summary>
/// Introduces a screen that is available from the player's new level on. A player who has already made something there only gets the gift.
/// </summary>
[TutorialOrder(kTutorialNarration1, 0, StageEnum.kLobby), TutorialOrder(kTutorialNarration2, 0, StageEnum.kLobby)]
[TutorialOrder(kTutorialNarration3, 0, StageEnum.kLobby)]
internal sealed class TutoScript_Narration_Entry : GuideScript
{
    protected override IEnumerator MainRoutine()
    {
        UICon.UnblockTouch();
        DataManager.User.CustomData.UnlockContentsIDToNotify.Value = 0;
        if (!LobbyTutorials.HasUsed(TutorialType))
            yield return Speak(TutorialType switch
            {
                kTutorialNarration1 => "GUIDE:MSG_NARATION_CHARACTER",
                kTutorialNarration2 => "GUIDE:MSG_NARATION_SKILL",
                _ => "GUIDE:MSG_NARATION_CORE",
            });
    }
}

/// <summary>Gives the player a gift for the new screen, and points to the button that opens it.</summary>
[TutorialOrder(kTutorialNarration1, 1, StageEnum.kLobby), TutorialOrder(kTutorialNarration2, 1, StageEnum.kLobby)]
[TutorialOrder(kTutorialNarration3, 1, StageEnum.kLobby)]
internal sealed class TutoScript_NarrationResult : GuideScript
{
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
        yield return UICon.ShowRewardPopup(reply, "GUIDE:WORD_GIFT");
        Lobby.StartRoutine(LobbyTutorials.PointTo(Lobby, TutorialController_UI.Find(button)!));
    }
}
