/*
 * Checks the notices the client shows: the bar that rolls along the screen, the health warning,
 * and the popups for text, pictures and web pages. The first two journeys feed the notice manager
 * and follow the rolling bar through stages and windows, the third turns on the health notice by a
 * host entry, and the last opens each view directly and fills its data by hand. Bar finds the
 * rolling notice anew at each call, as it comes and goes with the stages. Times matter here: many
 * checks rest on how far a notice has rolled or when it may repeat.
 */
using Kiv.Client.Launch;
using Kiv.Client.Stages;
using Kiv.Client.Ui;
using Kiv.Common;
using Kiv.Engine.Drawing;
using Kiv.Engine.Input;
using Kiv.Engine.Scene;
using Kiv.Engine.Ui;
using Kiv.Journeys.Online;
using Kiv.Protocol;
using Kiv.Server;

namespace Kiv.Journeys.Launch;

internal static class NoticeJourneys
{
    /// <summary>
    /// Named without an extension, since it is loaded as a texture and also looked up as a .jpg
    /// file.
    /// </summary>
    private const string Picture = "ui/title/beach";

    [Journey("Notices")]
    private static void Notices_roll_on_from_stage_to_stage_and_come_back(Driver game)
    {
        game.ShootsNewScreens = false;
        game.LogIn();
        game.Run(1);
        string[] lines = ["Twice the coins until Sunday!", "  ", "The island rests tonight."];
        foreach (var (index, line) in lines.Index())
        {
            NoticeManager.Instance.AddOrUpdateNoticeData(ENoticeSceneType.kRollingBoard, new($"{index}")
            {
                MessageContent = line, MessageOrder = index, EndTime = ServerTime.UtcNow.AddDays(1), RepeatInterval = TimeSpan.FromSeconds(index == 0 ? 15 : 0),
            });
        }
        game.Run(3);
        // The ratio is taken before the stage changes. A bar that began again in the new stage
        // would fall below it.
        var progress = Bar()!.Tweener.GetProgressRatio();
        UISceneManager.MoveNext(StageEnum.kTrainingGround);
        game.UntilStage(StageEnum.kTrainingGround);
        game.Run(1);
        game.Check(Bar()!.Message == lines[0] && Bar()!.Tweener.GetProgressRatio() > progress, "the notice goes on where it was");
        game.Shot("rolling in a match");
        game.Until(() => Bar()!.Message == lines[2], atMost: 10);
        game.Until(static () => !Bar()!.ViewActivation, atMost: 10);
        game.Run(1);
        game.Check(!Bar()!.ViewActivation, "a repeat waits for its time");
        // Only the first line comes back, once its interval has passed.
        game.Until(() => Bar()!.ViewActivation && Bar()!.Message == lines[0], atMost: 15);
        // Asks the stage for its notices again, as a new stage would. All of them have had their
        // turn by now, so no bar may appear.
        GameStageContainer.Instance.CurrentStageComponent!.GetStageImpl<StageImplRollingNotice>()!.ShowNotice();
        game.Run(2);
        game.Check(Bar() == null, "the next stage repeats nothing");
    }

    [Journey("Notices")]
    private static void Notices_cover_no_control_and_begin_again_in_the_lobby(Driver game)
    {
        ServedMatch.LogIn(game, static account => account.AtLevel(10));
        // Events on the server give the manager something to announce, and the update below
        // fetches it without waiting.
        game.Server.Server.Options.HoldsEvents = true;
        NoticeManager.Instance.UpdateNotices();
        var (frames, shown, covered) = (0, new List<string>(), new List<Selectable>());
        // Watch runs at each step from here on, so the lobby, the windows, the shop, the profile
        // and the match are all checked for covered controls.
        game.Stepping += Watch;
        game.Until(IsRolling, atMost: 5);
        var first = Bar()!.Message.Value!;
        game.Run(2);
        game.Shot("in the lobby");
        game.Click("Lobby/EventOpen");
        game.Run(1);
        game.Shot("in a window");
        game.Check(IsRolling(), "windows leave it the lower edge");
        game.Key(Key.Escape);
        game.Click("Lobby/Shop");
        game.Run(2);
        game.Shot("in the shop");
        game.Key(Key.Escape);
        game.Click("TopUserInfo/Profile");
        game.Run(2);
        game.Shot("in the profile");
        game.Key(Key.Escape);
        game.Until(IsRolling, atMost: 5);
        new ServedMatch(game, GameMode.GM_21_STANDARD_2V2, seconds: 12).WaitForStart();
        NoticeManager.Instance.AddOrUpdateNoticeData(ENoticeSceneType.kRollingBoard, new("restart")
        {
            MessageContent = "The server restarts in five minutes.", EndTime = ServerTime.UtcNow.AddDays(1),
        });
        game.Until(IsRolling, atMost: 2);
        game.Run(2);
        game.Shot("in a match");
        game.Until(static () => ServedMatch.Shown == null, atMost: 60);
        // Emptied after the match, so that the check at the end counts only what is shown back in
        // the lobby.
        shown.Clear();
        ServedMatch.ReturnToLobby(game);
        game.Run(40);
        game.Check(shown.Contains(first), $"the notices begin again in the lobby: {string.Join(", ", shown)}");

        static bool IsRolling() => Bar() is { } bar && bar.ViewActivation;

        void Watch()
        {
            if (!IsRolling())
                return;
            // Adds a text only when it differs from the last, so a notice that rolls for many
            // frames is listed once.
            if (Bar()!.Message.Value is { } text && text != shown.LastOrDefault())
                shown.Add(text);
            // Counts only frames in which the bar rolls, and looks at two of every 20. At frame 20
            // the covered controls are noted; at frame 28 none of them may still be covered. A
            // control may thus lie under the bar briefly, but not at both looks.
            if (++frames % 20 is not (0 or 8))
                return;
            var place = Looks.AreaOf(Bar()!.Place.Object);
            var before = covered;
            // Leaves out the bar's own controls and those without a focus stop. What remains is
            // what a player could want to reach below the notice.
            covered = [.. game.Host.Root.FindAll<Selectable>().Where(control =>
                !control.Object.IsBelow(Bar()!.Object) && FocusStop.Of(control.Object) != null && Looks.AreaOf(control.Object).Overlaps(place))];
            // The notice moves away within a few frames after a control has appeared below it.
            game.Check(frames % 20 == 0 || !covered.Intersect(before).Any(), "no control is covered");
        }
    }

    [Journey("Notices")]
    private static void A_host_entry_can_ask_for_health_notices(Driver game)
    {
        // Written before the launch, which reads it. The entry keeps the game's own server and
        // only adds the health notices.
        File.WriteAllText(Path.Combine(game.UserFolder, "host_runtime.json"), """[{"ID": 1, "IsOwnServer": true, "ShowsHealthNotices": true}]""");
        game.Launch();
        game.See("COMMON:MSG_HEALTH_WARNING");
        game.Run(0.5f);
        game.Shot("health");
        game.SignUp();
        game.Run(3);
        game.Check(!game.IsShown("COMMON:MSG_HEALTH_WARNING"), "it has gone");
        game.Shot("the mark stays");
    }

    /// <summary>
    /// Gives null when the slot has no such proxy. Callers that write Bar()! rely on a notice being
    /// loaded at that moment.
    /// </summary>
    private static ProxyData_NoticeRollingUI? Bar() => KivUIs.Instance.FindProxyBySlotType<ProxyData_NoticeRollingUI>(UISlotType.kNotice_RollingUI);

    [Journey("Notices")]
    private static void Each_kind_of_notice_has_its_view(Driver game)
    {
        game.ShootsNewScreens = false;
        game.LogIn();
        // Each view's button adds its own word, which proves at the end that every action ran once
        // and in order.
        var clicks = new List<string>();

        var text = KivUIs.Instance.Open<ProxyData_NoticeTextPopupUI>(UISlotType.kNotice_NoticeTextPopup);
        (text.Title.Value, text.OkayButton.Value) = ("The island rests tonight", () => clicks.Add("text"));
        // Nine paragraphs make the body long, so the shot shows how the view copes with much text.
        text.Body.Value = string.Join("\n\n", Enumerable.Repeat("From two to four the server is closed while we sweep the beach.", 9));
        Leave("text", "OkayButton", UISlotType.kNotice_NoticeTextPopup);

        var popup = KivUIs.Instance.Open<ProxyData_NoticePopupUI>(UISlotType.kNotice_NoticePopup);
        (popup.Title.Value, popup.Image.Value) = ("Summer is here", game.Host.Resources.Load<Texture>(Picture));
        popup.ImageButton.Value = () => clicks.Add("picture");
        // The picture and the three buttons are hidden unless their flags are set.
        foreach (var flag in new[] { popup.ImageActivation, popup.LeftButtonVisibility, popup.RightButtonVisibility, popup.CloseButtonVisibility })
            flag.Value = true;
        Leave("picture", "ImageButton", UISlotType.kNotice_NoticePopup);

        var page = KivUIs.Instance.Open<ProxyData_NoticePopupUI>(UISlotType.kNotice_NoticePopup);
        page.WebViewActivation.Value = page.CloseButtonVisibility.Value = true;
        (page.WebView.Value, page.CloseButton.Value) = ("https://example.com/news", () => clicks.Add("page"));
        game.Run(1);
        // Checked before the click on OpenPage, because the list of opened pages is not emptied in
        // between.
        game.Check(((HeadlessPlatform)game.Host.Platform).OpenedUrls.Count == 0, "no page opens by itself");
        game.Click("OpenPage");
        game.Equal("https://example.com/news", ((HeadlessPlatform)game.Host.Platform).OpenedUrls.Single());
        game.Shot("browser");
        // The same view is given a local picture wrapped as a page, in place of an address on the
        // web.
        page.WebView.Value = "file://" + JOVWebView.CreateTempImageWebview(game.Host.Resources.FindFile(Picture, ".jpg")!);
        Leave("page", "NoticePopup/CloseButton", UISlotType.kNotice_NoticePopup);

        var bar = KivUIs.Instance.Open<ProxyData_NoticeRollingUI>(UISlotType.kNotice_RollingUI);
        bar.ViewActivation.Value = bar.HasLink.Value = true;
        (bar.Message.Value, bar.ViewButton.Value) = ("Twice the coins until Sunday!", () => clicks.Add("bar"));
        game.Run();
        bar.Tweener.StartTween(0.4f);
        Leave("rolling", "ViewButton", UISlotType.kNotice_RollingUI);
        game.Equal("text picture page bar", string.Join(' ', clicks));

        // Unloads the slot itself and does not count on the click to close the view. The popup
        // slot is used twice above, and the second use has to begin without the values of the
        // first.
        void Leave(string shot, string button, UISlotType slot)
        {
            game.Run(1);
            game.Shot(shot);
            game.Click(button);
            KivUIs.Instance.UnloadUI(slot);
        }
    }
}
