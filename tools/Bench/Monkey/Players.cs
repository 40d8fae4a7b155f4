/*
 * Sets the game's clock and brings the player into the game, once before the first turn. The seed
 * modulo 5 picks the kind: 0 launches as a new player, 1 gets a low level, and 2 to 4 are rich,
 * where 3 and 4 also own items and have friends, and 4 is in a club.
 */
using Kiv.Journeys.Driving;
using Kiv.Server;
using Kiv.Tables.Items;

namespace Kiv.Bench.Monkey;

/// <summary>Creates the monkey's account. The seed decides what kind it is: a new one, that of a beginner who hasn't seen the guides, or a rich one.</summary>
internal static class Players
{
    private static readonly EItemType1[] NotGiven = [EItemType1.kMoney, EItemType1.kBubblePass, EItemType1.kEtc];

    public static void Begin(Driver game, int seed, Random random)
    {
        (game.ShowsEvents, game.ShowsSeasons, game.ShowsModeGuides) = (true, true, true);
        game.Server.MoveClock(TimeSpan.FromHours(random.Next(24 * 365)));
        if (seed % 5 == 0)
        {
            game.ShowsTutorials = true;
            game.Launch(showsFilms: true);
        }
        else
        {
            game.LogIn(account => Build(account, seed % 5, random));
            // Switched on only after the login here, while a new player needs it before the
            // launch.
            game.ShowsTutorials = true;
            game.Host.Preferences.Set(Client.Tutorials.TutorialManager.ClearedKey(Client.Tutorials.ETutorialType.kTutorial1), "");
            game.Host.Preferences.Save();
        }
    }

    private static void Build(Account account, int kind, Random random)
    {
        if (kind == 1)
        {
            account.AtLevel(random.Next(3, 10));
            return;
        }
        account.AtLevel(random.Next(8, 40)).Rich().WithTutorialsDone();
        if (kind == 2)
            return;
        // Gives about half of the permitted items: 0, 600 or 1200 for expirable ones, 1 to 3 for
        // kMMItem, and 1 to 399 for others.
        foreach (var item in ItemTable.Get()!.Rows.Where(row => !NotGiven.Contains((EItemType1)row.Type1) && random.Next(2) == 0))
            account.With(item.ID, item.IsExpirable() ? random.Next(3) * 600 : random.Next(1, item.Type1 == (int)EItemType1.kMMItem ? 4 : 400));
        foreach (var other in account.Call.Accounts.Where(other => other.OpenId != account.OpenId).Take(4).ToList())
        {
            account.Follow(other);
            other.Follow(account);
        }
        if (kind == 4)
            account.InClub();
    }
}
