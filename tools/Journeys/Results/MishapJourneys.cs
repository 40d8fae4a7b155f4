using Kiv.Client.Models;
using Kiv.Client.Stages;
using Kiv.Client.Ui.Framework.Root;
using Kiv.Engine.Input;
using Kiv.Journeys.Online;
using Kiv.Journeys.Rooms;
using Kiv.Protocol;
using Kiv.Server.Rankings;
using Kiv.Server.Results;
using Kiv.Server.Testing;

namespace Kiv.Journeys.Results;

/// <summary>Results that bring bad news, and those in which something goes wrong.</summary>
internal static class MishapJourneys
{
    [Journey("Results")]
    private static void Loses_a_tier_and_saves_the_replay_at_the_second_try(Driver game)
    {
        var web = new FailingUploads(game);
        ServedMatch.LogIn(game, static account => account.AtLevel(4).Rated(RankingMode.RM_LADDER_REVIVAL, 1305));
        var match = new ServedMatch(game, (GameMode)2001, seconds: 3);
        match.WaitForStart();
        match.Pop(1, killer: 2);
        game.Until(() => game.IsShown("ButtonOK"), atMost: 90);
        game.See("LADDER:NAME_BRONZE_1");
        game.Shot("demoted");
        game.Click("ButtonOK");
        game.Click("OnConfirm");
        game.See("COMMON:WORD_LOSE");
        game.Key(Key.Escape);
        game.Click("Okay");
        game.Click("SaveReplay");
        game.See("COMMON:WORD_UPLOAD_FAIL");
        web.IsDown = false;
        game.Click("SaveReplay");
        game.See("REPLAY:MSG_SAVE_REPLAY_CONFIRM");
        game.Equal(1, game.WithAccount(static account => account.Get<SavedReplays>().Entries.Count));
    }

    [Journey("Results")]
    private static void Is_popped_in_a_survival_match(Driver game)
    {
        ServedMatch.LogIn(game);
        var match = new ServedMatch(game, (GameMode)601, seconds: 4);
        match.WaitForStart();
        game.Run(1.2f);
        match.Pop(0, killer: 1);
        game.Until(() => game.IsShown(UISlotType.kScoreResult_Survival_Main), atMost: 90);
        game.Run(1);
        game.See("COMMON:WORD_LOSE");
        game.Shot("survival-lost");
        var seconds = game.WithAccount(static account => account.Get<MatchRecords>().Statistics[0].survival_time);
        game.Check(seconds is >= 1 and < 4, "his time ended with him");
    }

    [Journey("Results")]
    private static void Is_sent_out_of_a_custom_room_at_its_result(Driver game)
    {
        ServedMatch.LogIn(game, static account => account.AtLevel(20));
        var ann = CustomRoomJourneys.AddOwner(game);
        ann.Succeed<SCMatchInvite>(new CSMatchInvite { invitee_id = DataManager.User.ServerData.LoginID });
        game.Click("InvitePartyPopup/Accept");
        game.Click("Button_Ready");
        game.See("ROOM:WORD_NOT_READY");
        ann.Ask<SCMatchStart>(new CSMatchStart());
        game.UntilStage(StageEnum.kGamePlay);
        ann.Succeed<SCMatchInitData>(new CSMatchInitData());
        ann.Send(new CSMatchLoadingComplete { progress = 100 });
        ann.Send(new CSMatchChangeUserController());
        game.UntilStage(StageEnum.kGameScoreResult, atMost: 300);
        ann.Succeed<SCStayInMatch>(new CSStayInMatch());
        ann.Succeed<SCMatchKickUser>(new CSMatchKickUser { slot = Visit.Room.PlayerIndex });
        ServedMatch.PassResult(game);
        game.UntilStage(StageEnum.kLobby);
        game.See("CUSTOMMATCH:MSG_KICKOUT");
    }

    private sealed class FailingUploads : DelegatingHandler
    {
        public FailingUploads(Driver game) : base(game.Http) => game.Http = this;

        public bool IsDown { get; set; } = true;

        protected override Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellationToken) =>
            IsDown && request.Method == HttpMethod.Put
                ? Task.FromResult(new HttpResponseMessage(System.Net.HttpStatusCode.ServiceUnavailable)) : base.SendAsync(request, cancellationToken);
    }
}
