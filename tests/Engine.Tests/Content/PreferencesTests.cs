using System.Text;
using Kiv.Engine.Content;
using Xunit;

namespace Kiv.Engine.Tests.Content;

public class PreferencesTests
{
    [Theory]
    [InlineData("{\"a\":")]
    [InlineData("{\"a\":1,\"a\":2}")]
    [InlineData("{\"a\":\"\\ud800\"}")]
    [InlineData("{\"\u00ff\":1}")]
    public void A_damaged_file_is_kept_aside_and_a_fresh_one_begun(string bytes)
    {
        var folder = Directory.CreateTempSubdirectory("kiv-preferences");
        var file = Path.Combine(folder.FullName, "preferences.json");
        File.WriteAllBytes(file, Encoding.Latin1.GetBytes(bytes));
        var preferences = new Preferences(file);
        Assert.False(preferences.Has("a"));
        preferences.Set("b", 2);
        preferences.Save();
        Assert.Equal((2, true), (new Preferences(file).GetInt("b"), File.Exists(file + ".damaged")));
        folder.Delete(recursive: true);
    }

    [Fact]
    public void Two_programs_on_one_file_keep_what_the_other_has_stored()
    {
        var folder = Directory.CreateTempSubdirectory("kiv-preferences");
        var file = Path.Combine(folder.FullName, "preferences.json");
        Store(new Preferences(file), ("old", 1), ("gone", 1));
        // As some editors on Windows write it.
        File.WriteAllText(file, File.ReadAllText(file), new UTF8Encoding(encoderShouldEmitUTF8Identifier: true));
        var (first, second) = (new Preferences(file), new Preferences(file));
        Store(first, ("secret", 1));
        second.Remove("gone");
        Store(second, ("sound", 2));
        var stored = new Preferences(file);
        Assert.Equal((1, 1, 2, false), (stored.GetInt("old"), stored.GetInt("secret"), stored.GetInt("sound"), stored.Has("gone")));

        // A full disk or a folder that can't be written costs nothing, if there is room again later.
        File.Delete(file);
        Directory.CreateDirectory(file + ".new");
        Store(second, ("late", 3));
        Assert.False(File.Exists(file));
        Directory.Delete(file + ".new");
        second.Save();
        Assert.Equal((1, 2, 3), (new Preferences(file).GetInt("old"), new Preferences(file).GetInt("sound"), new Preferences(file).GetInt("late")));
        folder.Delete(recursive: true);

        static void Store(Preferences preferences, params (string Key, int Value)[] values)
        {
            foreach (var (key, value) in values)
                preferences.Set(key, value);
            preferences.Save();
        }
    }
}
