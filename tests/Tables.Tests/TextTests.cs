/*
 * Checks the texts, times, word filters, nicknames and tips that players see, against small tables
 * written in the tests. The constructor runs before each test, and Load puts tables into
 * DataTableLoader.Instance for the code under test. Locale, tables, server clock and word filter
 * are shared by the whole process, so a test must set what it depends on. Dispose leaves the
 * locale at Korean.
 */
using Kiv.Common;
using Kiv.Tables.Config;
using Kiv.Tables.Guides;
using Kiv.Tables.Texts;
using Xunit;

namespace Kiv.Tables.Tests;

/// <summary>
/// Tests in one collection don't run at the same time. Otherwise one could change the tables or the
/// locale while another reads them.
/// </summary>
[Collection("Loaded tables")]
public sealed class TextTests : IDisposable
{
    public TextTests()
    {
        I18N.Locale = I18N.Localization.kEnglish;
        // WORD_OK has an empty Thai text but no Vietnamese or Indonesian one, which tells "empty"
        // from "missing". After parsing, A:BROKEN holds a backslash and an n, not a line break.
        Load(new I18NAllTable(), """
            [{"Key":"COMMON:WORD_OK","English":"OK","Korean":"확인","Thai":""},
             {"Key":"COMMON:WORD_DAY","English":"{0} d"}, {"Key":"COMMON:WORD_HOUR","English":"{0} h"},
             {"Key":"COMMON:WORD_MINUTE","English":"{0} m"}, {"Key":"COMMON:WORD_SECOND","English":"{0} s"},
             {"Key":"TIME:WORD_DAY_HOUR","English":"{0}-{1}"}, {"Key":"TIME:WORD_PERIOD_YEAR_MONTH_DAY_HOUR_MINUTE","English":"{0:d HH:mm}-{1:d HH:mm}"},
             {"Key":"TIME:WORD_YEAR_MONTH_DAY","English":"on {0:%d}"}, {"Key":"TIME:WORD_PERIOD_YEAR_MONTH_DAY","English":"{0:%d}-{1:%d}"},
             {"Key":"A:BROKEN","English":"{1} of {0}\\nto go"}]
            """);
        Load(new I18NBootupTable(), """[{"Key":"COMMON:WORD_OK","Korean":"boot","Vietnamese":"Đồng ý"}]""");
    }

    public void Dispose() => I18N.Locale = I18N.Localization.kKorean;

    /// <summary>
    /// Korean is in both tables, and this one wins over "boot". Thai is empty but present, so
    /// nothing replaces it. Vietnamese is only in the boot texts. Indonesian is in neither, which
    /// leaves English.
    /// </summary>
    [Theory]
    [InlineData(I18N.Localization.kKorean, "확인")]
    [InlineData(I18N.Localization.kThai, "")]
    [InlineData(I18N.Localization.kVietnamese, "Đồng ý")]
    [InlineData(I18N.Localization.kIndonesian, "OK")]
    public void A_text_is_found_in_the_language_the_boot_texts_or_in_English(I18N.Localization locale, string expected) =>
        Assert.Equal(expected, I18N.Get("COMMON:WORD_OK", locale));

    [Fact]
    public void An_unknown_key_is_readable()
    {
        // The part up to the colon goes, and underscores become spaces.
        Assert.Equal("MSG NOT THERE", I18N.Get("COMMON:MSG_NOT_THERE"));
        Assert.False(I18N.TryGetValue("COMMON:MSG_NOT_THERE", out _));
    }

    [Fact]
    public void A_bad_placeholder_never_throws()
    {
        Assert.Equal("2 of 1\nto go", I18N.Format("A:BROKEN", 1, 2));
        // Nothing fills {1}, so the text stays as it is and the argument is put behind it.
        Assert.Equal("{1} of {0}\nto go 1", I18N.Format("A:BROKEN", 1));
    }

    [Fact]
    public void A_new_language_is_told_once()
    {
        var changes = 0;
        void Count() => changes++;
        I18N.LocaleChanged += Count;
        I18N.Locale = I18N.Localization.kThai;
        I18N.Locale = I18N.Localization.kThai;
        // The event is static and would go on calling Count after this test.
        I18N.LocaleChanged -= Count;
        Assert.Equal(1, changes);
    }

    [Theory]
    [InlineData("ko_KR.UTF-8", I18N.Localization.kKorean)]
    [InlineData("zh-Hant-TW", I18N.Localization.kTraditionalChinese)]
    [InlineData("zh_CN", I18N.Localization.kSimplifiedChinese)]
    [InlineData("de-DE", I18N.Localization.kEnglish)]
    public void The_system_tells_the_first_language(string system, I18N.Localization expected) =>
        Assert.Equal(expected, I18N.ToJOVType(system));

    /// <summary>
    /// The two units are neighbours: 1 day and 5 minutes give "1d", because the hours are zero and
    /// the minutes come too late. A negative time counts as zero.
    /// </summary>
    [Theory]
    [InlineData(1, 0, 5, 0, "1d")]
    [InlineData(0, 2, 30, 0, "2h 30m")]
    [InlineData(0, 0, 0, 45, "45s")]
    [InlineData(0, 0, 0, -10, "0s")]
    public void Durations_show_their_two_largest_units(int days, int hours, int minutes, int seconds, string expected) =>
        Assert.Equal(expected, DateTimeUtility.TimeSpanToString(new TimeSpan(days, hours, minutes, seconds)));

    [Fact]
    public void Resets_follow_the_server_clock()
    {
        Load(new ConfigGlobalTable(),
            """[{"ID":"Time:ResetHourDaily","IntValue":6},{"ID":"Time:ResetHourWeekly","IntValue":6},{"ID":"Time:ResetWeekday","IntValue":9}]""");
        ServerTime.SetTimeZoneOffset(9 * 3600);

        // 20:00 UTC is 05:00 on the server, nine hours ahead, so the reset at 6 is one hour away.
        // The tolerance of 0.01 hours is 36 seconds.
        ServerTime.SetCurrentUtcServerTime(new DateTime(2026, 1, 5, 20, 0, 0));
        Assert.Equal(1, DateTimeUtility.GetDailyResetLeftTime().TotalHours, 0.01);
        // This is a Tuesday, one hour after the daily reset.
        ServerTime.SetCurrentUtcServerTime(new DateTime(2026, 1, 5, 22, 0, 0));
        // It is 07:00 for the server, and the next weekly reset is at 06:00 a week later: 7 days
        // less one hour.
        Assert.Equal(6 * 24 + 23, DateTimeUtility.GetWeeklyResetLeftTime().TotalHours, 0.01);
    }

    [Theory]
    [InlineData(I18N.Localization.kEnglish, "1,250.5 d")]
    [InlineData(I18N.Localization.kIndonesian, "1.250,5 d")]
    public void Numbers_are_written_as_in_the_players_language(I18N.Localization language, string expected)
    {
        I18N.Locale = language;
        Assert.Equal(expected, I18N.Format("COMMON:WORD_DAY", 1250.5.ToString("N1", I18N.Culture)));
    }

    [Fact]
    public void Times_are_shown_by_the_players_own_clock()
    {
        Assert.SkipWhen(OperatingSystem.IsWindows(), "The time zone can't be changed there.");
        Load(new ConfigGlobalTable(), """[{"ID":"Time:ResetHourDaily","IntValue":5}]""");
        ServerTime.SetTimeZoneOffset(9 * 3600);
        ServerTime.SetCurrentUtcServerTime(new DateTime(2026, 1, 5, 12, 0, 0));
        var zone = Environment.GetEnvironmentVariable("TZ");
        try
        {
            ChangeZone("America/Lima");
            // The arguments are UTC, and Lima is five hours behind. Midnight on the 5th is 19:00
            // on the 4th there, and 12:30 is 07:30.
            Assert.Equal("4 19:00-5 07:30", DateTimeUtility.PeriodWithTimeToString(new DateTime(2026, 1, 5), new DateTime(2026, 1, 5, 12, 30, 0)));
            Assert.Equal("4-5", DateTimeUtility.PeriodToString(new DateTime(2026, 1, 5), new DateTime(2026, 1, 5, 12, 30, 0)));
            Assert.Equal("on 5", DateTimeUtility.PeriodToString(new DateTime(2026, 1, 5, 12, 0, 0), new DateTime(2026, 1, 6)));
            Assert.Equal("on 5", DateTimeUtility.PeriodToLastDayString(new DateTime(2026, 1, 5, 10, 0, 0), new DateTime(2026, 1, 6, 10, 0, 0)));
            // 05:00 on the server is 20:00 UTC, which is 15:00 in Lima.
            Assert.Equal(15, DateTimeUtility.GetDailyResetTime().Hour);
        }
        finally
        {
            // The variable holds for the whole process, so it is put back even if an assertion
            // fails. Null removes it.
            ChangeZone(zone);
        }

        static void ChangeZone(string? zone)
        {
            Environment.SetEnvironmentVariable("TZ", zone);
            // TimeZoneInfo caches the local zone, so a new TZ could go unnoticed without this.
            TimeZoneInfo.ClearCachedData();
        }
    }

    [Fact]
    public void Banned_words_are_masked_longest_first_and_literally()
    {
        BannedWordManager.Purge();
        Assert.Throws<ObjectNotInitializedException>(() => BannedWordManager.Instance.FindBannedWordIncluded("a"));
        Load(new KivmbannedWordsClientTable(), """[{"BannedWords":"Bad"},{"BannedWords":"BadWord"},{"BannedWords":"a.b"},{"BannedWords":""},{}]""");
        Load(new KivmreservedWordsClientTable(), """[{"ReservedWords":"Admin"}]""");
        BannedWordManager.Instance.Initialize();

        // Masking "Bad" first would leave "***Word". The dot in "a.b" stands for itself, so "axb"
        // stays. The empty and the missing word match nothing.
        Assert.Equal("******* and *** axb ***", BannedWordManager.Instance.ReplaceBannedWordToAsterisk("BadWord and bAd axb A.B"));
        Assert.Equal(["admin"], BannedWordManager.Instance.FindReservedWordIncluded("TheADMIN"));
        Assert.Empty(BannedWordManager.Instance.FindBannedWordIncluded(null));
    }

    /// <summary>
    /// The digits are 13 characters, one more than allowed. "line\n" is a case of its own because $
    /// in a pattern also matches before a last line break.
    /// </summary>
    [Theory]
    [InlineData("티코Tiko12", true)]
    [InlineData("", true)]
    [InlineData("ÀéỆЖไทย中", true)]
    [InlineData("Søren", true)]
    [InlineData("two words", false)]
    [InlineData("line\n", false)]
    [InlineData("1234567890123", false)]
    [InlineData("ㅏ", false)]
    public void Nicknames_hold_letters_and_digits(string name, bool isAllowed) =>
        Assert.Equal(isAllowed, StringUtility.GetRegexForNicknameValidation(12).IsMatch(name));

    [Fact]
    public void Names_and_sizes_are_short()
    {
        Load(new I18NAllTable(), """[{"Key":"COMMON:ELLIPSIS_SHORT","English":".."}]""");
        Assert.Equal("Alice(Bob)", StringUtility.GetCompleteNickname("Alice", "Bob", isMyPlatformFriend: true));
        Assert.Equal("1234567..", StringUtility.FinalPlatformNickname("Alice", "1234567890"));
        // The character after the 6 takes two chars. A cut after seven chars would halve it, so
        // only six stay.
        Assert.Equal("123456..", StringUtility.FinalPlatformNickname("Alice", "123456\U0001F9A6890"));
        Assert.Equal(["1023 Bytes", "1.50 MB"], [StringUtility.FormatFileSize(1023), StringUtility.FormatFileSize(1_572_864)]);
    }

    [Fact]
    public void Tips_follow_mode_and_weight()
    {
        var table = new LoadingTipsTable();
        table.LoadDataFromText("""
            [{"ID":1,"TipText":"A:ANY","GameMode":0,"Weight":0},{"ID":2,"TipText":"A:DUEL","GameMode":1,"Weight":3},
             {"ID":3,"TipText":"A:FRIENDS","GameMode":0,"Weight":999,"HasMates":true}]
            """);
        // Tip 1 has weight 0 and tip 3 is for players with mates, so neither comes, despite the
        // 999. One tip is left, and the result needs no luck.
        Assert.Equal("DUEL", table.GetTip(102));
        Assert.Equal("", table.GetTip(401));
        Assert.Equal("MSG WELCOME TO VUVIZOZA", table.GetTrainingTip());

        var growth = new GrowthGuideTipsTable();
        growth.LoadDataFromText("""
            [{"ID":1,"TipText":"A","Weight":1},{"ID":2,"TipText":"B","Weight":9},{"ID":3,"TipText":"C","Weight":0},{"ID":4,"TipText":"D","Weight":99,"UnlockContentID":7}]
            """);
        // C weighs 0 and the filter drops D, so only A and B can come. Both come once before one
        // repeats, whatever their weights.
        var first = growth.GetTip(static tip => tip.UnlockContentID == 0).Text;
        var second = growth.GetTip(static tip => tip.UnlockContentID == 0).Text;
        Assert.Equal(first, growth.GetTip(static tip => tip.UnlockContentID == 0).Text);
        Assert.Equal("AB", string.Concat(new[] { first, second }.Order()));
        // One of A and B was just used again, so the other one and D are left for these two calls.
        Assert.Contains("D", new[] { growth.GetTip(static _ => true).Text, growth.GetTip(static _ => true).Text });
    }

    private static void Load(TableDataBase table, string text)
    {
        Assert.True(table.LoadDataFromText(text), string.Join('\n', table.Faults));
        DataTableLoader.Instance.SetTableData(table);
    }
}
