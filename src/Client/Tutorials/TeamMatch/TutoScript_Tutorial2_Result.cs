/*
 * Leads from the end of the match to the reward in three scripts. TutoScript_Tutorial2_GotoResult
 * logs the time taken and returns to the lobby if no tutorial is due to start on the result stage.
 * TutoScript_Tutorial2_Result takes the stored match result, adds the gains in level and
 * experience and guides the player through the pages. TutoScript_Tutorial2_Reward then claims the
 * reward in the lobby. The first two read values that earlier scripts left in
 * Manager.StepOverStorage and remove them as they do.
 */
using System.Collections;
using Kiv.Client.Results;
using Kiv.Tables.Menus;
using static Kiv.Client.Tutorials.ETutorialType;
using static Kiv.Protocol.MatchResult.MatchResultType;

namespace Kiv.Client.Tutorials;

/// <summary>Reports to the server how long the tutorial has taken. The tutorial with the reward starts by itself afterwards.</summary>
[TutorialOrder(kTutorial2, 4, StageEnum.kGuideResult)]
internal sealed class TutoScript_Tutorial2_GotoResult : TutorialScript
{
    protected override bool StartsAtOnce => true;

    protected override IEnumerator MainRoutine()
    {
        // Remove also deletes the entry, so the time is logged once, and not at all if no start
        // was stored. The value is unboxed as float, the type the entry script stored; the cast to
        // int drops the fraction, so 95.8 seconds become 95.
        if (Manager.StepOverStorage.Remove(TutoScript_Tutorial2_Entry.StartedTimeKey, out var start))
            KivGameServerManager.Instance.SendCSSecondTutorialLog(new() { actural_time = (int)((float)Uptime.ElapsedSeconds - (float)start) });
        // Without the tutorial that shows the reward, this stage would be empty and the player couldn't leave it.
        if (Manager.GetTutorialIdsToAutorun(StageEnum.kGuideResult).Any())
            yield break;
        // A scene change that is still under way has to end before the next one is requested.
        yield return Wait.Until(static () => !HasStartedSceneMoving);
        UISceneManager.Rewind(StageEnum.kLobby);
    }
}

[TutorialOrder(kTutorial2Reward, 0, StageEnum.kGuideResult)]
internal sealed class TutoScript_Tutorial2_Result : GuideScript
{
    public const string ResultKey = "Tutorial2Result";

    protected override bool StartsAtOnce => true;

    private static GameStageGuideResult Stage => (GameStageGuideResult)GameStageContainer.GetScene(StageEnum.kGuideResult)!;

    protected override IEnumerator MainRoutine()
    {
        var user = DataManager.User.ServerData;
        // Without a stored level the present one is used, read before the clear is reported below.
        var levelBefore = Manager.StepOverStorage.Remove(TutoScript_Tutorial2_Entry.LevelBeforeKey, out var level) ? (int)level : user.Level.Value;
        // Comes before WithReward, which reads the user's level and experience, so that the pages
        // include what this report changes in them.
        if (!Manager.IsTutorialCleared(kTutorial2))
            yield return Manager.ReportCleared(kTutorial2);
        Manager.StepOverStorage.Remove(ResultKey, out var kept);
        // If nothing was stored, or something of another type, the cast gives null and the dummy
        // result takes its place.
        var pages = Stage.ApplyMatchResult(WithReward(kept as MatchResultData ?? CreateDummyResult(), levelBefore));
        UICon.UnblockTouch();
        // While a level-up window is visible, the player is directed to its confirm button. The
        // pages are closed only afterwards.
        using (new TargetRequest("kScoreResult_LevelUp/OnConfirm").Open())
            yield return Wait.Until(static () => !Stage.IsLevelupPopupVisible);
        yield return ClosePage(secondsToLook: 1.5f);
        yield return ClosePage(secondsToLook: 2);
        yield return Wait.Until(() => pages.IsDone);
    }

    /// <summary>Points to OK as soon as the player has had time to look at the page.</summary>
    private IEnumerator ClosePage(float secondsToLook)
    {
        yield return Pause(secondsToLook);
        yield return UICon.Click("OkayButton");
    }

    /// <summary>
    /// Changes the given result and returns the same object. MyPlayerInfo must be set already.
    /// </summary>
    private static MatchResultData WithReward(MatchResultData result, int levelBefore)
    {
        var (me, user) = (result.MyPlayerInfo, DataManager.User.ServerData);
        (me.PrevLevel, me.CurrentLevel, me.Level) = (levelBefore, user.Level, user.Level);
        me.CurExp = (int)user.Exp;
        // Works back from the present experience, with 80 if the table has no row. With a reward
        // of 80, 200 now means 120 before, while 50 gives 0 instead of a negative number.
        me.PrevExp = Math.Max(0, me.CurExp - (TutorialTable.GetTableRow((int)kTutorial2)?.RewardAmount ?? 80));
        me.ProfileBorderIndex = user.ProfileBorderImageIndex;
        me.ProfileImgIndex = user.ProfileImageIndex;
        (me.ProfilePicURL, me.UploadedPicURL) = (user.ProfileUrl, user.UploadedPictureUrl);
        result.ShowReward = true;
        return result;
    }

    /// <summary>Creates a result in which the user's team wins. It is used if the match has stored no result.</summary>
    private static MatchResultData CreateDummyResult()
    {
        var result = new MatchResultData();
        foreach (var slot in TutoScript_Tutorial2_MatchingData.CreateMatchingData())
        {
            var hasWon = slot.Team == TutoScript_Tutorial2_MatchingData.MY_TEAM;
            // The user gets 4 pops, each teammate 1 and each rival 0, so the totals of 7 to 0 fit
            // the win.
            var pops = slot.UID == 0 ? 4u : hasWon ? 1u : 0;
            result.PlayerInfos.Add(new()
            {
                UID = slot.UID, PlaceIndex = slot.UID, Team = slot.Team, CharacterID = slot.Character.Id, Parts = slot.Character.Parts, Level = slot.UserLevel,
                Nickname = slot.Nickname, PlatformID = slot.UID == 0 ? slot.PlatformId : $"{slot.Nickname}{slot.UID}",
                Kills = pops, Captures = pops, ModeScore = (int)pops, ResultType = hasWon ? MRT_WIN : MRT_LOSE,
            });
        }
        // Slot 0 is added first, so index 0 is the user.
        result.MyPlayerInfo = result.PlayerInfos[0];
        return result;
    }
}

[TutorialOrder(kTutorial2Reward, 1, StageEnum.kLobby)]
internal sealed class TutoScript_Tutorial2_Reward : GuideScript
{
    protected override IEnumerator MainRoutine()
    {
        // Starts as an error, so the popup gets a failed reply if the report ends without calling
        // back.
        var reply = new SCTutorialLog { result = ErrorCode.EC_SERVER_ERROR };
        Track("A04. Guide_TutoReward_Virir");
        yield return Manager.ReportCleared(kTutorial2Reward, received => reply = received);
        // The training of the same match is cleared as well.
        if (!Manager.IsTutorialCleared(kTraining2))
            yield return Manager.ReportCleared(kTraining2);
        UICon.UnblockTouch();
        yield return UICon.ShowRewardPopup(reply);
    }
}
