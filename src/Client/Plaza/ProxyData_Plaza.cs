/*
 * Holds the values that the plaza screen shows, and the data and widget for a row in a list of its
 * players. ProxyData_Plaza only declares fields and has no logic. PlazaPlayerScrollItemData wraps
 * one PbPlazaUser, and PlazaPlayerScrollItem copies that record to its card, image and leader mark
 * in Show. The row reads the same record again when OnProfile runs.
 */
using Kiv.Client.Profile;
using Kiv.Client.Widgets;

namespace Kiv.Client.Plaza;

public sealed class ProxyData_Plaza : ProxyData
{
    public readonly ButtonField PlazaExitButton = new(), PlazaPlayerListShowButton = new(), AddCharacterButton = new(), EnableShimmerButton = new(),
        DisableShimmerButton = new();
    public readonly BoolField PlazaPlayerListActive = new(), PlazaExitButtonActive = new(), DeveloperButtonsActive = new(), EnableShimmerButtonActive = new(),
        DisableShimmerButtonActive = new();
    public readonly ItemDataListField PlazaPlayerList = new();
    public readonly StringField DescLabel = new();

    /// <summary>True while the player stands at a piece of furniture.</summary>
    public readonly BoolField FixtureActive = new();

    // The panel for the cell of the game board on which the player stands.
    public readonly BoolField BoardActive = new(), IsCellEmpty = new(), IsCellTaken = new(), IsReversi = new();
    public readonly BoolField IsBlackNext = new(), IsWhiteNext = new();
    public readonly StringField CoordLabel = new(), BoardName = new(), BoardTurn = new(), BlackScore = new(), WhiteScore = new();
    public readonly ButtonField ClearButton = new(), BlackButton = new(), WhiteButton = new(), FlipButton = new();
}

public sealed class PlazaPlayerScrollItemData(PbPlazaUser player) : JOVScrollItemData
{
    public PbPlazaUser Player => player;
    /// <summary>
    /// Rows are told apart by open id, so two data objects made from separate records of one player
    /// give equal subjects.
    /// </summary>
    public override object? Subject => player.open_id;
}

public sealed class PlazaPlayerScrollItem : JOVScrollItem<PlazaPlayerScrollItemData>
{
    public PlayerCard Card = null!;
    public JOVImage CharacterImage = null!;
    public SceneObject LeaderMarkObject = null!;

    /// <summary>
    /// With no current stage component, the call does nothing.
    /// </summary>
    public void OnProfile() => GameStageContainer.Instance.CurrentStageComponent?.OpenMiniProfile(Data.Player.open_id);

    protected override void Show(PlazaPlayerScrollItemData data)
    {
        var user = data.Player;
        var picture = new PlayerPicture(user.profile_image_idx, user.profile_border, user.platform_picture, user.uploaded_picture_url);
        Card.Show(new PlayerCardInfo(user.nickname, user.level, picture) { IsComputer = ComputerAccount.Is(user.open_id) });
        // Assigned for true and false alike, so a mark left by an earlier Show disappears.
        LeaderMarkObject.ActiveSelf = user.owner;
        CharacterImage.Sprite = UIResourceWrapper.LoadCharacterSprite(user.char_id);
    }
}
