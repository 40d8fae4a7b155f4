namespace Kiv.Server;

/// <summary>Statistics for the operator about what players use and how fast their connections are. They contain no player's name.</summary>
[Stored("usage")]
public sealed class Usage
{
    /// <summary>
    /// Clients send the names, so their number and length have limits. When the list is full, a new name replaces the rarest one.
    /// </summary>
    private const int MostNames = 300, LongestName = 60;

    private const int MostReportsAtOnce = 100, MostReportsADay = 1000, LongestStayInSec = 86_400, LongestDelayInMs = 60_000, MostLinesShown = 20;

    /// <summary>The seconds spent on each screen and tab, in free practice, and in the second tutorial.</summary>
    public Dictionary<string, Sum> Stays { get; set; } = [];

    /// <summary>How often players have chosen each option in a match.</summary>
    public Dictionary<string, Sum> Choices { get; set; } = [];

    /// <summary>
    /// How often players have reached each step of the first tutorials. A lower number than at the
    /// previous step shows how many players gave up there.
    /// </summary>
    public Dictionary<string, Sum> Steps { get; set; } = [];

    /// <summary>How many milliseconds the messages of matches took, measured for each minute of play.</summary>
    public Dictionary<string, Sum> Delays { get; set; } = [];

    public static string Describe(Call call)
    {
        var usage = call.Data.Get<Usage>();
        var lines = usage.Stays.OrderByDescending(stay => stay.Value.Total).Take(MostLinesShown)
            .Select(stay => $"{stay.Key}: {stay.Value.Count} visits of {stay.Value.Mean} s")
            .Concat(Count(usage.Choices)).Concat(Count(usage.Steps))
            .Concat(usage.Delays.Select(delay => $"{delay.Key}: {delay.Value.Mean} ms late, {delay.Value.Most} at worst"));
        return string.Join('\n', lines.DefaultIfEmpty("Nobody has reported anything yet."));

        static IEnumerable<string> Count(Dictionary<string, Sum> sums) =>
            sums.OrderBy(sum => sum.Key, StringComparer.Ordinal).Select(sum => $"{sum.Key}: {sum.Value.Count} times");
    }

    /// <summary>Stores the delays in a transaction of their own. Otherwise no player could leave a match while the server's disk is full.</summary>
    internal static void NoteDelays(Call call, List<PbLatencyStat> tcp, List<PbLatencyStat> udp)
    {
        // The transaction waits in a queue. Without a limit, one client could fill the server's memory with them.
        var (quota, share, now) = (call.Server.Service<Quotas>().Delays, call.Me.Share(), call.Server.Uptime);
        if (tcp.Count + udp.Count == 0 || quota.IsUsedUp(share, now))
            return;
        quota.Use(share, now);
        call.AfterCommit(() => call.Server.Post(own =>
        {
            Note(own, "TCP", tcp);
            Note(own, "UDP", udp);
        }));

        static void Note(Call call, string line, List<PbLatencyStat> minutes)
        {
            foreach (var minute in minutes.Take(MostReportsAtOnce))
                Add(call.Data.Get<Usage>().Delays, line, Math.Clamp(minute.avg_ms, 0, LongestDelayInMs), Math.Clamp(minute.max_ms, 0, LongestDelayInMs));
        }
    }

    [Handler]
    private static void NoteStays(Call call, CSLogUserBehavior request)
    {
        if (!call.Me.TryClaim("usage-report", call.Calendar.Day, MostReportsADay))
            return;
        var visits = request.feature_name.Zip(request.tab_name, request.stay_time_in_seconds).Take(MostReportsAtOnce);
        foreach (var (screen, tab, seconds) in visits)
            AddStay(call, tab.Length == 0 ? screen : $"{screen}/{tab}", seconds);
    }

    /// <summary>Clients send this at the beginning of free practice, and again at the end with the time spent there.</summary>
    [Handler]
    private static void NotePractice(Call call, CSLogTrialField request)
    {
        if (request.is_finish)
        {
            AddStay(call, "free practice", request.playtime);
            SoloActivity.End(call.Me);
        }
        else
        {
            SoloActivity.Begin(call.Me, PlayerStatus.PS_ON_TRIAL);
        }
    }

    [Handler]
    private static void NoteSecondTutorial(Call call, CSSecondTutorialLog request) => AddStay(call, "second tutorial", request.actural_time);

    /// <summary>Needs no login, because players do the first tutorial before they log in.</summary>
    [Handler(IsOpen = true)]
    private static void NoteStep(Call call, CSTutorialEventLog request) =>
        Add(call.Data.Get<Usage>().Steps, $"tutorial {request.tutorial_id}, step {request.tutorial_type}", 0, 0);

    [Handler]
    private static void NoteChoices(Call call, CSMatchUpdateUserPref request)
    {
        foreach (var choice in request.pref_info.Take(MostReportsAtOnce))
        {
            var name = (choice.pref_type, choice.pref_value) switch
            {
                (MatchPreferenceType.MPT_CRY, _) => "emoticon in a match",
                (MatchPreferenceType.MPT_CONTROLL, 0) => "joystick",
                (MatchPreferenceType.MPT_CONTROLL, 1) => "second joystick",
                (MatchPreferenceType.MPT_CONTROLL, 2) => "touch",
                _ => null,
            };
            if (name != null)
                Add(call.Data.Get<Usage>().Choices, name, 0, 0);
        }
    }

    private static void AddStay(Call call, string name, long seconds)
    {
        var stay = (int)Math.Clamp(seconds, 0, LongestStayInSec);
        Add(call.Data.Get<Usage>().Stays, name, stay, stay);
    }

    private static void Add(Dictionary<string, Sum> sums, string name, int value, int most)
    {
        if (!sums.TryGetValue(name, out var sum))
        {
            // Only harmless characters are allowed, since control characters could change the operator's terminal.
            if (name.Length > LongestName || !name.All(letter => char.IsAsciiLetterOrDigit(letter) || " _-/,".Contains(letter)))
                return;
            if (sums.Count >= MostNames)
                sums.Remove(sums.MinBy(sum => sum.Value.Count).Key);
            sums.Add(name, sum = new());
        }
        sum.Count++;
        sum.Total += value;
        sum.Most = Math.Max(sum.Most, most);
    }

    public sealed class Sum
    {
        public long Count { get; set; }
        public long Total { get; set; }
        public long Most { get; set; }

        public long Mean => Count == 0 ? 0 : Total / Count;
    }
}
