/*
 * Keeps a short log of gifts for each account and shows it to the owner or to visitors. A gift is
 * recorded twice, in the sender's log and in the receiver's, and each entry names the other side.
 * Show looks these people up again when asked, so names and pictures are current, and fills the
 * item part or the flower part of the reply depending on the type.
 */
using static Kiv.Protocol.GiftHistoryType;

namespace Kiv.Server;

/// <summary>The latest flowers and presents that an account has given and received, the oldest first.</summary>
[Stored("gift-history")]
public sealed class GiftHistory
{
    /// <summary>
    /// Applies to each type separately, so many flowers don't push out the presents.
    /// </summary>
    private const int MostKept = 50;

    /// <summary>
    /// A type has no key until its first gift, so readers must expect a missing list.
    /// </summary>
    public Dictionary<GiftHistoryType, List<GiftEntry>> Entries { get; set; } = [];

    /// <param name="minutes">How long the item lasts; 0 for good.</param>
    public static void RecordItem(Account sender, Account receiver, int itemId, int minutes)
    {
        Record(sender, GHT_ITEM_SENT, receiver, itemId, minutes);
        Record(receiver, GHT_ITEM_RECV, sender, itemId, minutes);
    }

    /// <summary>
    /// The number of flowers goes where RecordItem puts the minutes.
    /// </summary>
    internal static void RecordFlowers(Account sender, Account receiver, int count)
    {
        Record(sender, GHT_FLOWER_SENT, receiver, Flowers.ItemId, count);
        Record(receiver, GHT_FLOWER_RECV, sender, Flowers.ItemId, count);
    }

    private static void Record(Account owner, GiftHistoryType type, Account other, int itemId, int count)
    {
        var entries = owner.Get<GiftHistory>().Entries;
        // Appending before cutting drops the oldest entry: the 51st gift pushes out the first.
        entries[type] = [.. (entries.GetValueOrDefault(type) ?? []).Append(new GiftEntry(other.OpenId, itemId, count, owner.Call.Now)).TakeLast(MostKept)];
    }

    [Handler]
    private static SCGiftHistory Show(Call call, CSGiftHistory request)
    {
        // Without a target the caller sees their own history. For a target, Visit refuses unknown
        // accounts and private profiles.
        var owner = string.IsNullOrEmpty(request.target_open_id) ? call.Me : UserProfiles.Visit(call, request.target_open_id);
        // A visitor who looks at the same list must not clear the owner's mark.
        if (owner == call.Me && request.history_type == GHT_FLOWER_RECV)
            owner.Get<Flowers>().UnseenSince = null;
        var reply = new SCGiftHistory { history_type = request.history_type };
        foreach (var entry in Enumerable.Reverse(owner.Get<GiftHistory>().Entries.GetValueOrDefault(request.history_type) ?? []))
        {
            // Entries whose other account can't be found are skipped, so the reply may be shorter
            // than the log.
            if (call.Find(entry.OtherId)?.Profile is not { } other)
                continue;
            if (request.history_type is GHT_ITEM_SENT or GHT_ITEM_RECV)
            {
                reply.item_history.Add(new() { nickname = other.Nickname, item_id = entry.ItemId, expire_count = entry.Count, timestamp = entry.Time });
                continue;
            }
            reply.flower_history.Add(new()
            {
                open_id = entry.OtherId, nickname = other.Nickname, gender = other.Gender, profile_image_idx = other.Image, profile_border = other.Border,
                uploaded_picture_url = Album.AddressOf(call, other.PhotoId),
                score = entry.Count, updated_ts = (uint)entry.Time,
            });
        }
        return reply;
    }
}

/// <summary>
/// Count holds minutes for an item and the number of flowers for flowers; the type under which the
/// entry is filed tells which.
/// </summary>
public sealed record GiftEntry(string OtherId, int ItemId, int Count, long Time);
