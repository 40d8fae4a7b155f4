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
}
