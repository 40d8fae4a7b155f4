using Kiv.Tables.Chat;

namespace Kiv.Client.Net;

/// <summary>
/// Chooses a public chat channel for the player. Players come together in the first channels, and spread out when one gets crowded.
/// </summary>
public static class MulticastChannelLoadBalancer
{
    /// <param name="language">The three letters of the language.</param>
    public static string GetChannelId(string language, int number) => $"ch{language}{number:00000}";

    /// <summary>Returns false, and chooses no channel, if the client can't request the list now.</summary>
    public static bool RequestChooseChannel(string language, int channelNoEnd, Action<int> onChannelChosen) =>
        KivGameServerManager.Instance.RequestChannelList(list => onChannelChosen(Choose(list ?? [], language, channelNoEnd)));

    /// <summary>
    /// Returns the first channel with room. If that one is crowded, half of the players get the next one. If all are full, returns the
    /// default channel.
    /// </summary>
    public static int Choose(List<ChannelListMessage> channels, string language, int channelNoEnd)
    {
        var withRoom = (from number in Enumerable.Range(1, Math.Max(channelNoEnd, 0))
                        let members = channels.Find(channel => channel.channel_name == GetChannelId(language, number))?.num_members ?? 0
                        where members < Preference("MaxUsersInChannel")
                        select (Number: number, Members: members)).Take(2).ToList();
        if (withRoom.Count == 0)
            return Preference("DefaultChannel");
        var isSplit = withRoom[0].Members >= Preference("ChannelSplitStartCount") && GlobalRandom.Range(0, 2) == 1;
        return withRoom[isSplit ? ^1 : 0].Number;
    }

    private static int Preference(string key) => ChatChannelPreferencesTable.Get()?.GetDefault(key) ?? 0;
}
