/*
 * Checks that what a player wears, feeds and blesses in the lobby reaches the next match. One
 * journey plays on through the lobby, the room and the match, and compares the judge's player on
 * the server with the one the client shows; events sent to the judge stage the trap, the kill and
 * the end. The other builds a ServedMatch directly and waits for the result screen. Both look for
 * the emoji balloon with SeeEmoji.
 */
using Kiv.Client.Growth;
using Kiv.Client.Match;
using Kiv.Client.Models;
using Kiv.Client.Ui;
using Kiv.Journeys.Lobby;
using Kiv.Journeys.Online;
using Kiv.Protocol;
using Kiv.Server;
using Kiv.Simulation.Events;
using Kiv.Simulation.Players;
using Kiv.Simulation.Skills;
using Kiv.Tables.Characters;

namespace Kiv.Journeys.Growth;

internal static class NextMatchJourneys
{
    private const int Tiko = 1, Nubi = 2, NubiPiece = 110002, KillEmoji = 124001, JoinEmoji = 124005, MvpEmoji = 124007;

    [Journey("Growth")]
    private static void Grade_emoji_and_a_fed_pet_show_in_the_match(Driver game)
    {
        game.EnterLobby(build: account =>
        {
            account.WithCharacter(Tiko, 3).With(KillEmoji).With(JoinEmoji).Inventory.Edit(NubiPiece).Grade = 10;
            account.Get<Loadout>().Outfits[Tiko] = new() { Worn = { [SlotType.ST_KILL_EMOJI] = KillEmoji, [SlotType.ST_JOIN_EMOJI] = JoinEmoji } };
            // Blessing 0 on the first skill and -1 for none on the others; the expected skill
            // below is computed from the same blessing and the grade of 10.
            account.Get<Pets>().Blessings[Nubi] = [0, -1, -1];
        });
        var view = game.Open<ProxyData_Pet_Main>("PetOpen", UISlotType.kPet_MainUI);
        game.Click("Pet_Main/Equip");
        game.Click("Pet_Main/Food");
        game.Click("MassPurchasePopup/Increase1Quantity");
        game.Shot("food");
        game.Click("MassPurchasePopup/Buy");
        game.See("SHOP:MSG_PURCHASE_SUCCESS");
        game.Equal("2", view.PetFoodCountString.Value);
        game.Leave();

        // The tuple is evaluated from left to right, so StartMatch has finished before MyPlayer is
        // read. judged is the server's player and shown the client's.
        var (judged, shown) = (game.StartMatch(inRoom: () => SeeEmoji(game, "greeting")), ServedMatch.Core.MyPlayer!);
        var judge = Matches.JudgeOf(game.Server.Server, DataManager.User.ServerData.LoginID)!.Core;
        game.Equal((2, 2), (judged.BubbleLeft, shown.BubbleLeft));
        game.Equal(PetTable.GetTableRow(Nubi)!.GetSkill(0, level: 10, blessing: 0), judged.PetSkills!.All[0]);

        game.Until(() => judge.PlayTime > PetTable.GetTableRow(Nubi)!.InitialCooltime / 1000f, atMost: 15);
        // Each trap triggers the pet's skill with a chance of four in ten.
        for (var traps = 0; shown.PetSkillCountLeft == shown.PetSkillCountMax; traps++)
        {
            // At four in ten, forty misses in a row have a chance of 0.6^40, about one in 750
            // million, so reaching the limit means that the skill doesn't work. It also ends the
            // loop.
            game.Check(traps < 40, "the pet helps");
            judge.Events.SendEvent(new PlayerEscapeEventData(judged));
            game.Run(1);
            var water = new ExplosionFromSkill(judge, judged.TargetCoord, judged, isPiercing: false, power: 0);
            judge.Events.SendEvent(new AdditionalExplosivesEventData(water, judge.CurrentTimestamp));
            game.Run(0.5f);
        }
        game.Shot("the pet helps");

        judge.Events.SendEvent(new PlayerEscapeEventData(judged));
        var rival = judge.Players.First(player => player.Team != judged.Team && player.State is not Player.PlayerDeadState);
        judge.ChangePlayerStateForcibly<Player.PlayerDeadState>(rival);
        judge.ReportDeath(rival, judged);
        game.Until(() => ServedMatch.Shown!.Presentation.View.Players.Find(shown.UID)!.Sign.Emoji.IsShown, atMost: 2);
        game.Run(0.3f);
        game.Shot("emoji in the match");

        game.ShootsNewScreens = false;
        judge.GameDuration = judge.CurrentTime;
        game.Until(static () => ServedMatch.Shown == null, atMost: 30);
        ServedMatch.ReturnToLobby(game);
        // Two foods were in stock before the match, so one is left when it has used one.
        game.Until(static () => DataManager.Pet.PetFoodCount == 1, atMost: 3);
    }

    [Journey("Growth")]
    private static void The_best_player_shows_their_emoji(Driver game)
    {
        ServedMatch.LogIn(game);
        var match = new ServedMatch(game, GameMode.GM_21_BOUNTY_4V4, seconds: 3);
        // The emoji's index is its slot number less one: if ST_MVP_EMOJI were 5, four entries of
        // -1 would put it at index 4.
        DataManager.Match.CustomData.Data.Value.MySlot!.Character.Parts = [.. Enumerable.Repeat(-1, (int)SlotType.ST_MVP_EMOJI - 1), MvpEmoji];
        match.WaitForStart();
        match.Pop(7, killer: 0);
        game.See(UISlotType.kScoreResult_MVP, atMost: 90);
        SeeEmoji(game, "the best");
    }

    private static void SeeEmoji(Driver game, string shot)
    {
        game.Until(() => game.IsShown("balloon_from_left") || game.IsShown("balloon_from_right"), atMost: 10);
        game.Run(0.5f);
        game.Shot(shot);
    }
}
