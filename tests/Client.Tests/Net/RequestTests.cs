/*
 * Tests how the client's session queues requests, and what becomes of them when they are
 * cancelled, the connection breaks, the server redirects or the session is closed. Ask sends a
 * coupon and notes its text and result in _heard when the reply comes; the handler Measure notes
 * the coupon at the server and answers with its length. Comparing the two lists shows what was
 * served and what was reported, in order. Events, filled by the base class, shows what the session
 * announced.
 */
using Kiv.Client.Models;
using Kiv.Client.Net;
using Kiv.Client.Platform;
using Kiv.Protocol;
using Kiv.Server;
using Kiv.Tables.Chat;
using Kiv.Wire;
using Xunit;
using static Kiv.Client.Net.ESessionEventType;
using static Kiv.Protocol.ErrorCode;

namespace Kiv.Client.Tests.Net;

public sealed class RequestTests : NetTest
{
    private readonly List<string> _heard = [];

    [Fact]
    public void One_request_is_in_flight_and_the_late_reply_of_a_cancelled_one_goes_to_nobody()
    {
        World.Network.Latency = TimeSpan.FromSeconds(0.1);
        var first = Ask("first");
        Ask("second");
        // Cancelled while it waits behind the first, this one is never sent.
        Ask("third").Dispose();
        Ask("fourth");
        Game.Run(3);
        Assert.Equal("sc_redeem_coupon", Facade.SummarizeExpectingReplies());
        // The first has been sent, so the server serves it all the same; its reply must not reach
        // the callback of the second.
        first.Dispose();
        Game.Run(60);

        Assert.Equal(["second:6", "fourth:6"], _heard);
        Assert.Equal(["first", "second", "fourth"], World.Server.Service<List<string>>());
        Assert.False(Facade.IsRequiredConnection);
    }

    [Fact]
    public void Requests_wait_through_a_lost_connection_and_are_served_once()
    {
        World.Network.Latency = TimeSpan.FromSeconds(0.1);
        Ask("one");
        Ask("other");
        // With this latency the server has served the first request while its reply is still on
        // the way, and the cut loses that reply. After the reconnect the client must get it
        // without a second entry at the server.
        Game.Until(() => World.Server.Service<List<string>>().Count == 1);
        World.Network.Cut();
        Game.Run(5);
        Assert.True(Facade.IsRequiredConnection);
        Connect();
        Game.Run(60);

        Assert.Equal(["one:3", "other:5"], _heard);
        Assert.Equal(["one", "other"], World.Server.Service<List<string>>());
        Assert.Equal([kStopped, kConnected], Events);
    }

    [Fact]
    public void A_close_drops_what_waits_concludes_the_batch_and_ends_the_login_at_the_server()
    {
        var batch = Facade.PostLoginRequestsAsyncResult();
        Facade.Request<SCRedeemCoupon>(new CSRedeemCoupon(), _ => _heard.Add("answered"), onDropped: () => _heard.Add("dropped"));
        // The event comes before the login is cleared: the handler still sees IsLoggedIn as True,
        // while the checks below find it false.
        Facade.OnSessionEvent += (type, id) => _heard.Add($"{type} {id.Length} {Facade.IsLoggedIn}");
        Game.Run();
        Assert.Equal(34, Facade.ExpectingReplies.Count);
        Assert.Throws<ArgumentException>(() => Facade.CloseSession(kStopped));

        Facade.CloseSession(kClosedByClient);
        Game.Run(5);

        Assert.Equal(["dropped", "kClosedByClient 36 True"], _heard);
        Assert.Equal((false, false), (batch.IsPending, batch.Result));
        Assert.Equal((false, false, false), (Facade.IsLoggedIn, Facade.IsSessionAvailable, Facade.IsRequiredConnection));
        Assert.Empty(World.Server.Online);
    }

    [Fact]
    public void A_dropped_request_can_close_the_session_itself()
    {
        // The callback runs inside the outer CloseSession and calls it again; the request must be
        // out of the queue by then, or it would be dropped a second time.
        Facade.Request<SCRedeemCoupon>(new CSRedeemCoupon(), _ => { }, onDropped: () =>
        {
            _heard.Add("dropped");
            Facade.CloseSession(kClosedByClient);
        });
        Facade.CloseSession(kClosedByClient);
        Assert.Equal(["dropped"], _heard);
    }

    [Fact]
    public void A_reply_that_cannot_be_read_fails_its_request_and_frees_the_queue()
    {
        Game.ExpectError("Handler:sc_redeem_coupon");
        // Measure answers this coupon with a body that cannot be read. The callback gets a reply
        // with EC_SERVER_ERROR instead, and the session stays open.
        Facade.SendCSSCRedeemCoupon(new CSRedeemCoupon { coupon = "garble" }, reply => _heard.Add($"{reply.result}"));
        Ask("next");
        Game.Run(10);

        Assert.Equal(["EC_SERVER_ERROR", "next:4"], _heard);
        Assert.Empty(Events);
    }

    [Fact]
    public void A_request_that_is_never_answered_holds_the_queue_until_it_is_cancelled()
    {
        var stuck = Facade.TestUnreply(new CSShowQuest(), _ => _heard.Add("stuck"));
        Facade.Request<SCMailList>(new CSMailList { mailbox_type = MailboxType.MBT_GIFT }, _ => _heard.Add("mail"));
        Game.Run(10);
        Assert.Empty(_heard);
        stuck.Dispose();
        Game.Run(10);
        Assert.Equal(["mail"], _heard);
    }

    [Fact]
    public void A_redirect_waits_for_the_reply_in_flight_keeps_the_models_and_holds_later_requests()
    {
        World.Network.Latency = TimeSpan.FromSeconds(0.1);
        Ask("before");
        Redirect("pvp");
        Game.Until(() => Facade.IsRedirecting);
        Ask("during");
        // The redirect begins only after the reply in flight, so "before" is already answered
        // here, while "during" is held until later.
        Assert.Equal(["before:6"], _heard);
        Game.Until(() => _heard.Count == 2);

        Assert.Equal([kRedirectNoticed, kRedirectStarted, kRedirectSucceeded], Events);
        Assert.Equal(("pvp", true, "Ann"), (Facade.Flavor, Facade.IsLoggedIn, DataManager.User.ServerData.Nickname.Value));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_notice_that_meets_a_lost_connection_makes_one_redirect(bool hasArrived)
    {
        World.Network.Latency = TimeSpan.FromSeconds(0.1);
        var busy = Facade.AppendExceptionalAsyncTask(_ => { });
        Redirect("pvp");
        // A run of 20 gives the notice time to arrive over the latency, a run of 1 does not, so
        // the cut comes after or before it. Both ways must end in one redirect.
        Game.Run(hasArrived ? 20 : 1);
        World.Network.Cut();
        Game.Run(5);
        busy.Dispose();
        Game.Run(5);
        Connect();
        Game.Run(200);

        Assert.Equal("pvp", Facade.Flavor);
        Assert.Single(Events, kRedirectStarted);
    }

    [Fact]
    public void What_one_server_is_shown_opens_the_account_on_no_other()
    {
        Facade.Restart(new HostSetting { PublicKey = Convert.ToHexString(KeyPair.Create().PublicKey) });
        var (login, signup) = (Facade.CreateCSLoginToken(Token, true), Facade.CreateCSSignupToken(Token, "Ann", Gender.GENDER_NONE));
        // The token value depends on the server's public key and is the same for login and signup.
        // World's server knows Ann by the value made with its own key, so it finds no user for
        // this one.
        Assert.Equal(login.authtoken[0].token_value, signup.authtoken[0].token_value);
        Assert.Equal(EC_USER_NO_EXIST, World.Connect().Ask<SCLogin>(login).result);

        // This is the same server, but with another name, and with its key in capital letters.
        Facade.Restart(new HostSetting { Address = "elsewhere", PublicKey = World.Address.PublicKey.ToUpperInvariant() });
        World.Connect().Succeed<SCLogin>(Facade.CreateCSLoginToken(Token, true));
    }

    [Fact]
    public void A_redirect_whose_server_is_never_named_ends_although_a_request_waits()
    {
        Push(new SCRedirectNotice());
        Game.Until(() => Facade.IsRedirecting);
        Ask("waiting");
        // No SCRedirect follows the notice, so the client must give up by itself; the condition
        // calls Connect, which keeps it trying.
        Game.Until(() => !Facade.Connect() && !Facade.IsRedirecting, atMost: 35);
        Assert.Equal(kRedirectTimeout, Events[^1]);
    }

    [Theory]
    [InlineData(ForceQuitReason.FQR_DUPLICATE, "", kDuplicateLogin)]
    [InlineData(ForceQuitReason.FQR_VERIFY_FAILURE, """{"code": 6000}""", kMatchBannedUser)]
    [InlineData(ForceQuitReason.FQR_VERIFY_FAILURE, """{"code": "5"}""", kFailedUserValidation)]
    [InlineData(ForceQuitReason.FQR_VERIFY_FAILURE, "{not json", kFailedUserValidation)]
    [InlineData((ForceQuitReason)9, "", kUndefinedForceQuit)]
    public void A_forced_end_closes_with_its_reason(ForceQuitReason reason, string data, ESessionEventType expected)
    {
        // A code of 6000 as a number selects kMatchBannedUser, while the quoted 5 and the text
        // that is no JSON both end as kFailedUserValidation. The reason 9 has no event of its own.
        Push(new SCForceQuit { reason = reason, data = data });
        Game.Run(5);
        Assert.Equal([expected], Events);
    }

    [Fact]
    public void Only_some_replies_close_the_session_for_an_unknown_user()
    {
        // An unknown user is an ordinary answer to the login of a player who has yet to sign up.
        // The mail list leaves the session alone as well, but the same result for the quests ends
        // it.
        Push(new SCMailList { result = EC_USER_NO_EXIST });
        Push(new SCLogin { result = EC_USER_NO_EXIST });
        Game.Run(5);
        Assert.Empty(Events);
        Push(new SCShowQuest { result = EC_USER_NO_EXIST });
        Game.Run(5);
        Assert.Equal([kClosedByClient], Events);
    }

    [Fact]
    public void The_login_and_the_batch_fill_the_models_and_a_failed_tutorial_log_leaves_them()
    {
        World.Server.Switches.ClosedContents.Add(MaintenanceContent.MC_MAIL);
        var batch = Facade.PostLoginRequestsAsyncResult();
        Game.Until(() => !batch.IsPending);
        Facade.Dispatch(new SCTutorialLog { tutorial_flags = { 3 } });
        Facade.Dispatch(new SCTutorialLog { result = EC_SERVER_ERROR });

        Assert.Equal([3], DataManager.User.ServerData.TutorialFlags.Value);
        Assert.Equal((500, 1), (DataManager.User.ServerData.Virir.Value, DataManager.Characters.GetCurrentCharacter()!.Characterid));
        Assert.Equal(30, DataManager.Inventory.GetSkillCount(DataManager.Inventory.CustomData.AccountEquippedSkill.Value.BasicSkill1));
        Assert.False(DataManager.Maintenance.IsAvailableContent(MaintenanceContent.MC_MAIL));
        Assert.Equal(ChatSettingsPresetTable.GetTableRow(1)!.Text, DataManager.Preferences.CustomData.ChatMacro.Value[2]);
    }

    [Fact]
    public void A_connection_is_required_for_as_long_as_it_was_asked_for()
    {
        Facade.SetConnectionEnsureUntil(16);
        Game.Run(10, 1);
        // The need shows only while the connection is missing: false before the cut, true after
        // it, and false again once Connect has succeeded.
        Assert.False(Facade.IsRequiredConnection);
        World.Network.Cut();
        Game.Run(20, 1);
        Assert.True(Facade.IsRequiredConnection);
        Connect();
        Game.Run();
        Assert.False(Facade.IsRequiredConnection);
    }

    [Fact]
    public void The_version_session_connects_by_itself_and_reports_a_close_once()
    {
        var version = KivVersionServerManager.Instance;
        Start(version, KivVersionServerManager.DefaultConfigure, World.Address);
        // With the network down, the check waits without an error and is answered once the network
        // is back. The later restart closes the session, which the second check must report
        // exactly once.
        World.Network.IsDown = true;
        Check();
        Game.Run(100);
        World.Network.IsDown = false;
        Game.Until(() => _heard.Count == 1);
        World.Restart();
        Check();
        Game.Run(200);

        Assert.Equal([nameof(SCVersion), nameof(SessionClosedException)], _heard);

        void Check() => version.SendCSSCVersion(reply => _heard.Add(reply.GetType().Name), error => _heard.Add(error.GetType().Name));
    }

    [Fact]
    public void After_a_refusal_the_known_packages_stay_and_the_lobby_asks_no_more()
    {
        DataManager.PackageShop.ServerData.PackageBoxData.Value = new() { running_package_info = { new() }, package_remain_sec = { 30 }, next_refresh_ts = 1 };
        Assert.Equal(1, DataManager.PackageShop.CustomData.NextUpdateRemainTimestamp.Value);
        Facade.SendCSSCPackageBoxData(new(), reply => _heard.Add($"{reply.result}"));
        Game.Until(() => _heard.Count == 1);
        // The refusal sets the next update to 0, which stops further questions, but keeps the one
        // known package.
        Assert.Equal(("EC_DBERROR", 0, 1), (_heard[0], DataManager.PackageShop.CustomData.NextUpdateRemainTimestamp.Value,
            DataManager.PackageShop.ServerData.PackageBoxData.Value.running_package_info.Count));
    }

    [Handler]
    private static SCPackageBoxData Refuse(Call call, CSPackageBoxData request) => throw new Refusal(EC_DBERROR);

    [Handler]
    private static SCRedeemCoupon? Measure(Call call, CSRedeemCoupon request)
    {
        call.Server.Service<List<string>>().Add(request.coupon);
        if (request.coupon != "garble")
            return new() { result_code = request.coupon.Length };
        // The envelope keeps its type, so the client matches it to the request and fails only at
        // the body. Returning null then adds no regular reply.
        call.Client.Session.Send(SessionEnvelope.Of(new SCRedeemCoupon()) with { Body = new byte[] { 0x1A, 0x7F } });
        return null;
    }

    /// <summary>
    /// Disposing the result cancels the request. A reply to "first" is noted as "first:5".
    /// </summary>
    private IDisposable Ask(string text) =>
        Facade.SendCSSCRedeemCoupon(new CSRedeemCoupon { coupon = text }, reply => _heard.Add($"{text}:{reply.result_code}"));
}
