using Kiv.Client.Widgets;

namespace Kiv.Client.Profile;

/// <summary>
/// The content of a tab in the profile window. It first requests its data, and shows its view when the reply has arrived.
/// </summary>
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

    /// <summary>Called when the window has received newer data of the player.</summary>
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
