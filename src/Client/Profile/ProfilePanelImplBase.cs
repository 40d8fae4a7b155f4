using Kiv.Client.Widgets;

namespace Kiv.Client.Profile;

/// <summary>What a tab of the profile window shows. It asks the server first, and opens its slot when the answer is there.</summary>
public abstract class ProfilePanelImplBase(UISlotType slot) : PartialPanelImpl(slot)
{
    protected static KivGameServerManager Server => KivGameServerManager.Instance;

    protected StageImplProfileWindow Window { get; private set; } = null!;
    protected Lifetime Life { get; } = new();
    protected string LoginId => Window.LoginId;
    protected bool IsMyProfile => Window.IsMyProfile;

    public void Load(StageImplProfileWindow window)
    {
        Window = window;
        Begin();
    }

    /// <summary>The window has a newer record of the player.</summary>
    public virtual void OnProfileChanged() { }

    public override void Unload()
    {
        Life.Dispose();
        base.Unload();
    }

    protected static void ShowError(ErrorCode code) => Tell.Line(code);

    protected abstract void Begin();

    protected void WithGameData(Action<PbUserProfile.GameData> show) =>
        Life.Add(Server.SendRequestGameData(LoginId, profile => show(profile.game_data ?? new()), onError: ShowError));
}
