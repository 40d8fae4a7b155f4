using System.Numerics;

namespace Kiv.Client.Lobby;

/// <summary>The popup in which the player accepts a found match. Up to four players are shown in one line, and more in two lines.</summary>
public sealed class ProxyData_MatchingConfirm : ProxyData
{
    private const int MostInOneLine = 4, MemberWidth = 98, DoubleLineHeight = 212;

    public readonly BoolField SingleLinePlayersListLayoutActivation = new(), DoubleLinePlayersListLayoutActivation = new();
    public readonly ItemDataListField SingleLineMembers = new(), DoubleLineMembers = new();
    public readonly StringField PlayersJoiningStatusLabel = new(), TimeLeftLabel = new(), LazyConfirmButtonLabel = new();
    public readonly BoolField ConfirmButtonActivation = new(), LazyConfirmButtonActivation = new(), AwaitingView = new();
    public readonly ButtonField ConfirmButton = new(), LazyConfirmButton = new();
    public readonly SliderField ProgressView = new();
    public readonly JOVRectTransformField DoubleLineRect = new();

    public void SetMembers(IReadOnlyCollection<MatchConfirmProfileScrollItemData> members)
    {
        var isSingleLine = members.Count <= MostInOneLine;
        SingleLinePlayersListLayoutActivation.Value = isSingleLine;
        DoubleLinePlayersListLayoutActivation.Value = !isSingleLine;
        DoubleLineRect.SetValue(JOVRectTransformField.ERectTransformCommand.kSizeDelta, new Vector2((members.Count + 1) / 2 * MemberWidth, DoubleLineHeight));
        (isSingleLine ? SingleLineMembers : DoubleLineMembers).Value = [.. members];
    }
}

/// <summary>The small bar that shows a running search on every screen of the lobby.</summary>
public sealed class ProxyData_MatchReadyTimeUI : ProxyData
{
    public readonly SpriteField MatchIcon = new();
    public readonly StringField StateLabel = new(), TimeLabel = new(), TimeLeftBubbleLabel = new();
    public readonly BoolField RotatingDotsActivation = new(), TimeLeftBubbleActivation = new();
}
