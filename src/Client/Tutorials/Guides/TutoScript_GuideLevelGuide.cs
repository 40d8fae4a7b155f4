using System.Collections;
using Kiv.Client.Lobby;
using Kiv.Tables.Characters;
using Kiv.Tables.Menus;
using R3;

namespace Kiv.Client.Tutorials;

/// <summary>Shows the player where to collect the reward of level 4, which are the pieces of a second character.</summary>
[TutorialOrder(ETutorialType.kGuideLevelGuide, 0, StageEnum.kLobby)]
internal sealed class TutoScript_GuideLevelGuide : GuideScript
{
    private const int TargetLevel = 4, RewardQuest = 3004;

    protected override IEnumerator MainRoutine()
    {
        UICon.UnblockTouch();
        var quests = DataManager.Quest.CustomData.MainQuestContext.Value;
        if (!DataManager.Characters.IsAvailableCharacter((int)ECharacterIds.kVop) && quests.CanGetQuestReward(RewardQuest))
            yield return Guide();
        yield return ReportClear();
    }

    private IEnumerator Guide()
    {
        yield return Speak("GUIDE:MSG_GROWTH_CENTER_01");
        yield return UICon.Click("ButtonLevelGuide", new() { AllowOriginalLogic = false });
        Lobby.ExecuteLobbyCommand(ELobbyCommandType.kOpenLevelGuide, new LevelGuideCommandArgs(TargetLevel));
        yield return Speak("GUIDE:MSG_GROWTH_CENTER_02", "GUIDE:MSG_GROWTH_CENTER_03");
        Track("A11. Guide_GuideCenter");
        yield return TakeReward();
        yield return UICon.Prompt("GUIDE:MISSION_CHARACTER_01", ClickBack());
    }

    private IEnumerator TakeReward()
    {
        var server = KivGameServerManager.Instance;
        SCGetQuestReward? reply = null;
        using (Observable.FromEvent<SCGetQuestReward>(heard => server.OnSCGetQuestReward += heard, heard => server.OnSCGetQuestReward -= heard)
            .Subscribe(received => reply = received))
        {
            yield return UICon.Click($"CompleteReward_Lv_{TargetLevel}");
            yield return Await(() => reply != null);
        }
        if (reply is not { result: ErrorCode.EC_OK })
            yield break;
        Track("A12. Guide_CharacterPiece");
        yield return Pause(1);
        yield return UICon.Click("ReceiveSuccessOKButton", new() { BlockerAlpha = 0 });
    }
}
