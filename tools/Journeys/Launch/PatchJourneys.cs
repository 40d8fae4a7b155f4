/*
 * Plays the start of the game against patches from a web folder. A journey writes content below
 * the "new" directory of the user folder, Publish packs that directory and points the host entry
 * at the resulting list, and then the driver launches, restarts or retries. The patch is proved by
 * reading a resource, table or screen back from the running client. Content therefore has to be
 * written before Publish, and the host entry before the start that reads it. A second Publish to
 * the same WebFolder plays the next patch.
 */
using System.Text.Json;
using Kiv.Client.Stages;
using Kiv.Client.Ui;
using Kiv.Client.Util;
using Kiv.Engine.Content;
using Kiv.Engine.Content.Packs;
using Kiv.Server;
using Kiv.Tables.Economy.Shops;
using Kiv.Tables.Texts;

namespace Kiv.Journeys.Launch;

internal static class PatchJourneys
{
    /// <summary>
    /// Large is 1 MiB and Size 6 MiB. Only the bundle with the noise exceeds Large, which lets
    /// Meddle spoil that one and leave the small answers whole.
    /// </summary>
    private const int Large = 1 << 20, Size = 6 * Large;
    private const string Ok = "COMMON:WORD_OK";

    /// <summary>
    /// Loaded afresh at each use, so it tells which patch is in force at that moment; null means
    /// that none has brought a greeting.
    /// </summary>
    private static string? Greeting => JOVResources.Load<TextResource>("News/Greeting")?.Text;

    [Journey("Launch")]
    private static void A_patch_that_is_cut_off_goes_on_where_it_stopped(Driver game)
    {
        var web = Publish(game, new WebFolder(game), "first");
        // Cuts the big body to its first 3 MiB, so the download stops halfway.
        web.Meddle = body => body.Length > Large ? body[..(Size / 2)] : body;
        game.Launch();
        game.Click(Ok);
        game.See("LAUNCHER:MSG_CONTINUE_DOWNLOAD");

        web.Meddle = body => body;
        game.Restart();
        game.See("LAUNCHER:MSG_CONTINUE_DOWNLOAD");
        game.Click(Ok);
        game.SignUp();
        game.Equal("first", Greeting);
        // Going on sends 3 MiB and then the missing 3 MiB, about 6 in all. Beginning again would
        // send 3 + 6 = 9 MiB and break the limit of 7.
        game.Check(web.BytesSent < Size + Large);

        game.Relaunch();
        game.Equal("first", Greeting);

        // Only the greeting is new. Fetching the large bundle again would add 6 MiB and break the
        // same limit.
        Publish(game, web, "second");
        game.Restart();
        game.Click(Ok);
        game.UntilStage(StageEnum.kLobby);
        game.Equal("second", Greeting);
        game.Check(web.BytesSent < Size + Large, "only the bundle that changed is fetched");
    }

    [Journey("Launch")]
    private static void A_damaged_download_is_thrown_away_and_fetched_again(Driver game)
    {
        var web = Publish(game, new WebFolder(game), "first");
        // Inverts the last byte, say 0x0F to 0xF0, and keeps the length, so only a check of the
        // content can notice the damage.
        web.Meddle = body => body.Length > Large ? [.. body[..^1], (byte)~body[^1]] : body;
        game.AllowError("The patch failed");
        game.Launch();
        game.Click(Ok);
        game.See("LAUNCHER_RETRY");
        // The small bundle wasn't damaged, but a patch counts only as a whole, so its greeting
        // mustn't be there either.
        game.Equal(null, Greeting);
        web.Meddle = body => body;
        game.Click("LAUNCHER_RETRY");
        game.Click(Ok);
        game.SignUp();
        game.Equal("first", Greeting);
    }

    [Journey("Launch")]
    private static void A_newer_client_may_be_passed_over(Driver game)
    {
        // The build names a version above the client's own, which brings the update question
        // before the one about the patch.
        Publish(game, new WebFolder(game), "first", new PatchBuild(LatestVersion: "999.0.0", Url: "https://example.com/kiv"));
        game.Launch();
        game.See("LAUNCHER:MSG_CLIENT_UPDATE_READY");
        game.Shot("newer");
        game.Click("LAUNCHER:WORD_BUTTON_NOT_NOW");
        game.Click(Ok);
        game.Check(game.IsShown("Gauge"));
        game.Shot("progress");
        game.SignUp();
    }

    [Journey("Launch")]
    private static void A_developer_sees_the_windows_of_a_patch(Driver game)
    {
        // Has to be in place before the launch. Nothing is published here; the buttons decide how
        // the test windows end, first with a failure and a retry, then with success.
        File.WriteAllText(Path.Combine(game.UserFolder, "developer.json"), """{"TestsPatchWindows": true}""");
        game.AllowError("The patch failed: End with fail chosen");
        game.Launch();
        game.Click("2");
        game.See("Back");
        game.Key(Engine.Input.Key.Escape);
        game.Click("End with Fail");
        game.Click("LAUNCHER_RETRY");
        game.Click("1");
        game.Click("Fore");
        game.Click("End with Success");
        game.SignUp();
    }

    [Journey("Launch")]
    private static void A_table_that_the_server_has_changed_comes_with_the_login(Driver game)
    {
        game.LogIn();
        var rows = ShopTable.Get()!.Rows.Count;
        game.Server.Server.Service<ServedTables>().Replace<ShopTable>("""[{"ID": 424242}]""");
        game.Restart();
        game.UntilStage(StageEnum.kLobby);
        // Single fails on a second row, so this also proves that the served table replaces the
        // client's rows instead of being merged into them.
        game.Equal(424242, ShopTable.Get()!.Rows.Single().ID);

        // After a restart, the server has its own table again.
        game.Relaunch();
        game.Equal(rows, ShopTable.Get()!.Rows.Count);
    }

    [Journey("Launch")]
    private static void A_patched_table_counts_at_once(Driver game)
    {
        const string key = "NEWS:MSG_GREETING";
        var texts = Directory.CreateDirectory(Path.Combine(game.UserFolder, "new", "tables", "json", "i18n_all"));
        File.WriteAllText(Path.Combine(texts.FullName, "news.json"), $$"""[{"Key": "{{key}}", "English": "Ahoy"}]""");
        // The colour is read here and again before the patch is accepted, so the constants are
        // already in use when the patch has to change them.
        var (old, configs) = (GraphicConstant.Instance.GetTeamColor(0), Directory.CreateDirectory(Path.Combine(game.UserFolder, "new", "configs")));
        var colours = JOVResources.Load<TextResource>("Configs/GraphicConstant")!.Text.Replace("#FF5A5F", "#00FF00");
        File.WriteAllText(Path.Combine(configs.FullName, "graphicconstant.json"), colours);
        var web = Publish(game, new WebFolder(game), "first");
        game.Launch();
        // As the hidden match behind the splash does.
        game.Equal(old, GraphicConstant.Instance.GetTeamColor(0));
        game.Click(Ok);
        game.SignUp();
        game.Equal("Ahoy", I18N.Get(key));
        game.Equal(Color.Parse("#00FF00"), GraphicConstant.Instance.GetTeamColor(0));

        // The start opens the last patch, but the player's server has none any more.
        File.WriteAllText(web.PathOf("hosts.json"), JsonSerializer.Serialize(new[] { ConnectionJourneys.Entry(game) }));
        // The entry now leads to a list of hosts on the web, and the entry in that list has no
        // PatchUrl, unlike the one that Publish wrote.
        ConnectionJourneys.WriteHosts(game, ConnectionJourneys.Entry(game) with { IsReqHostServer = true, Address = WebFolder.UrlOf("hosts.json") });
        game.Restart();
        game.UntilStage(StageEnum.kLobby);
        game.Check(!I18N.Contains(key));
    }

    /// <summary>The program keeps running, and the player is only sent back to the launcher.</summary>
    [Journey("Launch")]
    private static void A_screen_and_its_style_come_with_a_patch_while_the_game_runs(Driver game)
    {
        const UISlotType added = UISlotType.kGuide_HelpTextUI, ofLauncher = UISlotType.kDebugConsole;
        game.ShootsNewScreens = false;
        var web = Publish(game, new WebFolder(game), "first");
        game.Launch();
        game.Click(Ok);
        game.SignUp();
        game.Check(KivUIs.Instance.GetSlotFromAllBones(added) == null);

        Add("slots/news", $"{added} UI/News/board popup");
        Add("slots/developer", $"{ofLauncher} UI/News/board popup launcher layer=system");
        Add("styles/news", "newsboard color=#ff8800");
        Add("news/board", "template ProxyData_Loading\nimage newsboard #Board at=center 600x300\n");
        Publish(game, web, "second");
        NetworkUIComponent.ReturnToLauncher();
        game.Click(Ok);
        game.UntilStage(StageEnum.kLobby);
        game.Equal(added, KivUIs.Instance.GetSlotFromAllBones(added)?.SlotType);
        // Each slot is unloaded before the next is loaded, so a Board that is seen belongs to the
        // slot under test.
        foreach (var slot in new[] { added, ofLauncher })
        {
            KivUIs.Instance.LoadUI<ProxyData>(slot);
            game.Run(0.5f);
            game.Check(game.IsShown("Board"));
            KivUIs.Instance.UnloadUI(slot);
        }

        // Writes a source such as slots/news to new/ui/slots/news.ui. It packs nothing, so Publish
        // has to follow.
        void Add(string name, string text)
        {
            var file = Path.Combine(game.UserFolder, "new", "ui", name + ".ui");
            Directory.CreateDirectory(Path.GetDirectoryName(file)!);
            File.WriteAllText(file, text);
        }
    }

    [Journey("Launch")]
    private static void A_patch_for_another_version_of_the_game_says_so(Driver game)
    {
        game.AllowError("kNews_FromTheFuture");
        var slots = Path.Combine(game.UserFolder, "new", "ui", "slots");
        File.WriteAllText(Path.Combine(Directory.CreateDirectory(slots).FullName, "news.ui"), "kNews_FromTheFuture UI/News/board popup");
        var web = Publish(game, new WebFolder(game), "first");
        game.Launch();
        game.Click(Ok);
        game.See("LAUNCHER:MSG_PATCH_DOESNT_FIT");
        game.Shot("another version");
        game.Restart();
        game.See("LAUNCHER:MSG_PATCH_DOESNT_FIT");

        // Publish packs whatever lies in the directory, so the slot with the unknown name has to
        // go first, or the second patch would be refused as well.
        Directory.Delete(slots, recursive: true);
        Publish(game, web, "second");
        game.Click("LAUNCHER_RETRY");
        game.Click(Ok);
        game.SignUp();
    }

    /// <summary>Publishes two bundles: a small one with the greeting, and a large one that stays the same.</summary>
    private static WebFolder Publish(Driver game, WebFolder web, string greeting, PatchBuild? build = null)
    {
        var content = Path.Combine(game.UserFolder, "new");
        var noise = new byte[Size];
        // The fixed seed yields the same bytes at each call, so this bundle is unchanged from
        // patch to patch. Random bytes also hardly compress, which keeps it above Large.
        new Random(1).NextBytes(noise);
        File.WriteAllBytes(Path.Combine(Directory.CreateDirectory(Path.Combine(content, "large")).FullName, "noise.bin"), noise);
        File.WriteAllText(Path.Combine(Directory.CreateDirectory(Path.Combine(content, "news")).FullName, "greeting.txt"), greeting);
        PackWriter.Write(content, web.Folder, PatchSecret.Of(game.Host.Resources), build);
        // Gives the program real time in each frame, since the files are read on another thread.
        game.Stepping += static () => Thread.Sleep(1);
        ConnectionJourneys.WriteHosts(game, ConnectionJourneys.Entry(game) with { PatchUrl = WebFolder.UrlOf(PatchList.FileName) });
        return web;
    }
}
