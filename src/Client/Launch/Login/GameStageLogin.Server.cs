using System.Collections;
using Kiv.Client.Platform;
using Kiv.Client.Widgets;
using Kiv.Tables;
using Kiv.Tables.Match;

namespace Kiv.Client.Launch;

public sealed partial class GameStageLogin
{
    private const float MostSecondsForLobby = 8;

    private PopupImplSignup? _signupPopup;
    private bool _coversLobby;

    private void OnSCLoginReceived(SCLogin reply)
    {
        switch (reply.result)
        {
            case ErrorCode.EC_OK:
                if (AgreeOnLanguage(I18N.ToClientType(reply.user.language_type)))
                    LoginPostRequests();
                break;
            // The account is new, but its player isn't the first one on this computer. The first lesson comes before the sign-up, too.
            case ErrorCode.EC_USER_NO_EXIST when StageTutorials.AreDue(MyStage):
                StartRoutine(EntryRoutine());
                break;
            case ErrorCode.EC_USER_NO_EXIST:
                (_signupPopup ??= new PopupImplSignup(ShowLoginButtons, LoginPostRequests)).Open<ProxyData_Signup>();
                break;
            case ErrorCode.EC_USER_BANNED:
                PopupImplLoginRestriction.Open(new(reply.ban_reason, reply.banned_until_ts, () =>
                {
                    // Lets the next login choose another account, because other players may share this computer.
                    PlatformManager.Instance.Logout();
                    ShowLoginButtons(true);
                }));
                break;
            default:
                SharedOkMessageBox.Instance.Add(reply.result.ConvertToI18N(), () => ShowLoginButtons(true));
                break;
        }
    }

    /// <summary>
    /// Makes the account and this device use the same language. At the first login on this device, its language is used; later the
    /// account's. Returns false if the game must restart.
    /// </summary>
    private static bool AgreeOnLanguage(I18N.Localization ofAccount)
    {
        if (ofAccount == I18N.Locale)
            return true;
        var device = DevicePreferences.Instance;
        if (!device.HaveEverLogined || !GameLanguage.CanBeChosen(ofAccount))
        {
            Server.SendCSSCSetLanguageType(new CSSetLanguageType { language_type = I18N.ToServerType(I18N.Locale) }, null);
            return true;
        }
        I18N.Locale = device.Localization = ofAccount;
        SharedOkMessageBox.Instance.Add(I18N.Get("LANGUAGE:MSG_RE_START"), static () => Server.CloseSession(ESessionEventType.kClosedByClient));
        return false;
    }

    private void LoginPostRequests()
    {
        var platform = PlatformManager.Instance;
        DevicePreferences.Instance.HaveEverLogined = true;
        GuxPlatformManager.StoreName(DataManager.User.ServerData.Nickname);
        _disposables.Add(new Promise((accept, _) => Server.SendReliableMessageComplex(TablesOfHost(), accept))
            .Then((accept, _) => platform.UpdateFriendsInfo(friends =>
            {
                DataManager.Friend.ServerData.PlatformFriend.Value = friends;
                accept();
            }))
            .Done(() => _disposables.Add(Server.SendCSSCCheckMatchExists(new CSCheckMatchExist(), OnMatchChecked))));
    }

    /// <summary>
    /// The tables without which this copy of the game couldn't show what other players have, or would show other prices than they pay.
    /// Only those that differ are downloaded.
    /// </summary>
    private static RequestEntry[] TablesOfHost() =>
        [.. DataTableLoader.Instance.Tables.Where(static table => table.Served is { AtLogin: true }).Select(TableUpdate.Check)];

    private void OnMatchChecked(SCCheckMatchExist reply)
    {
        AddFinalizeTask(Server.PostLoginRequestsAsyncResult());
        if (reply.result == ErrorCode.EC_GAME_MATCH_NO_PREVIOUS_MATCH)
        {
            GoToLobbyStage();
            return;
        }
        // The server sends the room without a request. Keep the connection alive, because no request would restore it.
        NetworkUIView!.KeepAlive = true;
        _disposables.Add(new MatchRejoin(GoToGamePlayStage, GoToLobbyStage));
    }

    private void GoToLobbyStage()
    {
        UISceneManager.MoveNext(StageEnum.kLobby, new StageContext { PrevStage = MyStage });
        _coversLobby = true;
        Host.StartRoutine(LiftTitle());
    }

    /// <summary>Keeps the title above the lobby until the lobby has loaded its pictures and the list of current modes.</summary>
    private IEnumerator LiftTitle()
    {
        yield return Wait.Until(() => !IsMyStageEnabled());
        var end = Host.Clock.UnscaledTime + MostSecondsForLobby;
        // Check two frames in a row, because controls that appear in one frame request their pictures in the next.
        for (var complete = 0; complete < 2 && Host.Clock.UnscaledTime < end && GameStageContainer.Instance.CurrentStage == StageEnum.kLobby;
            complete = IsLobbyComplete() ? complete + 1 : 0)
            yield return Wait.FrameEnd;
        KivUIs.Instance.UnloadUI(UISlotType.kLogin_Main);
    }

    private bool IsLobbyComplete() => Host.Graphics.Renderer?.LacksPictures != true && DataManager.User.CustomData.MatchScheduleDataReceived;

    private void GoToGamePlayStage(RejoinedMatch match)
    {
        var info = new MatchingInfo { MatchId = match.MatchID, RoomRejoinedToken = match.Rejoined, PrevStage = MyStage };
        var hasMoved = match.HasStarted ? UISceneManager.MoveNext(StageEnum.kGamePlay, info, ignoreGlobalBackBtnVisibility: true)
            : match.Mode.IsCustomType() ? UISceneManager.MoveNext(StageEnum.kCustomMatchingRoom, info)
            : UISceneManager.MoveNext(StageEnum.kScoringMatchingRoom);
        if (!hasMoved)
            GoToLobbyStage();
    }
}
