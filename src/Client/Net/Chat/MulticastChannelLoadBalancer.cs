using Kiv.Tables.Chat;

namespace Kiv.Client.Net;

/// <summary>Keeps players together in the first chat channels, and spreads them once one gets crowded.</summary>
public static class MulticastChannelLoadBalancer
{
    /// <param name="language">Three letters.</param>
    public static string GetChannelId(string language, int number) => $"ch{language}{number:00000}";

    /// <summary>False, and no channel is chosen, when the list can't be asked for now.</summary>
    public static bool RequestChooseChannel(string language, int channelNoEnd, Action<int> onChannelChosen) =>
        KivGameServerManager.Instance.RequestChannelList(list => onChannelChosen(Choose(list ?? [], language, channelNoEnd)));

    /// <summary>The first channel with room; if that is crowded, every other player takes the next. The default one when all are full.</summary>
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
