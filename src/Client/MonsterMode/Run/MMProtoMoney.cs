namespace Kiv.Client.MonsterMode;

/// <summary>Money that this device keeps for trials of the mode. That of an account lies on the server.</summary>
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
