using Kiv.Client.Models;
using Kiv.Client.Stages;
using Kiv.Client.Widgets;
using Kiv.Engine.Input;
using Kiv.Server;
using Kiv.Wire;

namespace Kiv.Journeys.Social;

internal static class SocialDriver
{
    public static string MyId => DataManager.User.ServerData.LoginID;

    /// <summary>Adds another person, who is online.</summary>
    public static ProtocolClient AddPerson(this Driver game, string name, Action<Account>? build = null, INetwork? line = null) =>
        game.Server.AddPlayer(name, new Action<Account>(static account => account.AtLevel(9)) + build, line);

    /// <summary>Adds a person who was the player's friend before the login.</summary>
    public static ProtocolClient AddFriend(this Driver game, string name, Action<Account>? build = null, INetwork? line = null)
    {
        var friend = game.AddPerson(name, build + (static account =>
        {
            account.Follow(account.Call.Find(MyId)!);
            account.Call.Find(MyId)!.Follow(account);
        }), line);
        game.Restart();
        game.UntilStage(StageEnum.kLobby);
        return friend;
    }

    public static void Confirm(this Driver game, string text)
    {
        game.See(text);
        game.Click("MessageBox/Confirm");
    }

    public static void GoBack(this Driver game) => game.Key(Key.Escape);

    /// <summary>Scrolls with the wheel until the list shows this text.</summary>
    public static void ScrollTo(this Driver game, string list, string text, float steps)
    {
        for (var turns = 0; !game.Find(list).Shows(text); turns++)
        {
            game.Check(turns < 60);
            game.Wheel(list, steps);
            game.Run(0.2f);
        }
    }

    /// <summary>Returns the first row in a list that shows this text.</summary>
    public static Place RowWith(this Driver game, string list, string text)
    {
        game.Until(() => game.Find(list).Shows(text), what: $"{text} in {list}");
        return Enumerable.Range(0, 20).Select(index => game.Row(index, list)).First(row => row.Shows(text));
    }
}
