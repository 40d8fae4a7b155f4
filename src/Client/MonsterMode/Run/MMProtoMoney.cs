namespace Kiv.Client.MonsterMode;

/// <summary>The money for trials of the mode, which is stored on this device. An account's money is on the server.</summary>
public static class MMProtoMoney
{
    private const string Key = "MMProtoMoney";

    public static int Money
    {
        get => Host.Current.Preferences.GetInt(Key);
        set
        {
            Host.Current.Preferences.Set(Key, value);
            Host.Current.Preferences.Save();
        }
    }
}
