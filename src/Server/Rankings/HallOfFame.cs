/*
 * Keeps a snapshot of a past season's top players, one document per season and mode. Freeze stores
 * it and Show reads it; if none is stored, Show builds a list from NeighbourPlay for that reply
 * without saving it. The entries hold copied profile values, so deleting an account has to blank
 * them here too.
 */
namespace Kiv.Server;

/// <summary>The best players of one ranking in a past season, as they looked then.</summary>
[Stored("hall-of-fame")]
internal sealed class HallOfFame
{
    private const int Capacity = 20;

    public List<SCMatchRanking.Entry> Entries { get; set; } = [];

    public static void Freeze(Call call, int season, RankingMode mode, List<Placing> placings) => call.Data.Put(KeyOf(season, mode), Of(placings, mode));

    /// <summary>
    /// The placings must come best first, because only the first 20 are kept.
    /// </summary>
    private static HallOfFame Of(List<Placing> placings, RankingMode mode) =>
        new() { Entries = [.. placings.Take(Capacity).Select(one => one.Describe(mode))] };

    /// <summary>
    /// Stored documents are found by this key, so a new format would lose them.
    /// </summary>
    private static string KeyOf(int season, RankingMode mode) => $"{season}/{(int)mode}";

    /// <summary>Clears the entry of a deleted account but keeps its place, so that the others' places don't change.</summary>
    [Listener]
    private static void Forget(Call call, AccountDeleted deleted)
    {
        // One account can appear in several seasons and modes, so all halls are searched.
        foreach (var entry in call.Data.All<HallOfFame>().SelectMany(hall => hall.Document.Entries).Where(entry => entry.openid == deleted.Account.OpenId))
        {
            entry.nickname = AccountDeleted.FormerName;
            entry.gender = Gender.GENDER_NONE;
            entry.club_name = null;
            entry.uploaded_picture_url = "";
            entry.profile_image_idx = Profile.PlainImage;
            entry.profile_border = Profile.DefaultBorder;
        }
    }

    [Handler(MaintenanceContent.MC_RANKING)]
    private static SCPrevTopLadder Show(Call call, CSPrevTopLadder request)
    {
        // Must come before the check, which depends on the current season's number. In season 5,
        // only 1 to 4 can be shown.
        Seasons.CatchUp(call);
        var (season, mode) = (request.season, request.rank_mode);
        Refusal.Unless(season >= 1 && season < Seasons.Current(call).Number && Ladder.Modes.Contains(mode), EC_WRONG_ARGUMENT);
        var reply = new SCPrevTopLadder { season = season, rank_mode = mode };
        reply.ranks.AddRange((call.Data.Find<HallOfFame>(KeyOf(season, mode)) ?? Of(NeighbourPlay.Remember(call, season, mode), mode)).Entries);
        return reply;
    }
}
