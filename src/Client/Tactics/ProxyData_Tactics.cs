namespace Kiv.Client.Tactics;

public sealed class ProxyData_Tactics : ProxyData
{
    public readonly BoolField BoardActive = new(), NextTurnActive = new();
    public readonly StringField LeftScoreText = new(), RightScoreText = new();
    public readonly ButtonField NextTurnButton = new(), ResetTurn = new(), FinishTurn = new();

    /// <summary>Ordered row by row, beginning with the top row.</summary>
    [FieldCapacity(TurnTacticsLogic.COLS * TurnTacticsLogic.ROWS)]
    public readonly CellView[] Cells = Populate<CellView>(TurnTacticsLogic.COLS * TurnTacticsLogic.ROWS);

    /// <summary>Ordered from the back to the front.</summary>
    [FieldCapacity(4)] public readonly PlayerView[] Pieces = Populate<PlayerView>(4);
    [FieldCapacity(4)] public readonly BoardPhasePanel[] Phases = Populate<BoardPhasePanel>(4);
    [FieldCapacity(4)] public readonly PlayerInfoPanel[] Infos = Populate<PlayerInfoPanel>(4);

    public readonly PlayerInfoPanel TurnPlayer = new();
    public readonly JOVRectTransformField TurnPlace = new();
    [FieldCapacity(6)] public readonly BubbleButton[] ExecuteBubbles = Populate<BubbleButton>(6);
    [FieldCapacity(TurnTacticsLogic.MAX_SKILL_DECK)] public readonly SkillDeck[] SkillDecks = Populate<SkillDeck>(TurnTacticsLogic.MAX_SKILL_DECK);

    public sealed class CellView
    {
        public readonly ButtonField Button = new();
        public readonly SpriteField Floor = new(), Glow = new(), Thing = new(), Bubble = new();
        public readonly StringField BubbleInfo = new();
        public readonly BoolField BlockActive = new(), ItemActive = new(), BubbleActive = new(), BurstActive = new();
    }

    public sealed class PlayerView
    {
        public readonly JOVRectTransformField Place = new();
        public readonly SpriteField Face = new();
        public readonly StringField Name = new();
        public readonly BoolField Shown = new(), InBubble = new();
    }

    public sealed class BoardPhasePanel
    {
        public readonly SpriteField Background = new();
        public readonly StringField PlayerName = new();
    }

    public sealed class PlayerInfoPanel
    {
        public readonly BoolField Shown = new(), InBubble = new();
        public readonly StringField PlayerName = new(), PlayerAttr = new();
        public readonly SpriteField PlayerIcon = new(), Background = new();
    }

    public sealed class BubbleButton
    {
        public readonly BoolField Shown = new();
        public readonly ButtonField Button = new();
    }

    public sealed class SkillDeck
    {
        public readonly BoolField Shown = new(), SpacingBefore = new();
        public readonly SpriteField SkillIcon = new();
    }
}

public sealed class ProxyData_TacticsSetup : ProxyData
{
    [FieldCapacity(4)] public readonly UserPanel[] UserPanels = Populate<UserPanel>(4);
    public readonly ButtonField StartButton = new();

    public sealed class UserPanel
    {
        public readonly SpriteField CharacterIcon = new();
        public readonly ButtonField PrevCharButton = new(), NextCharButton = new();
        public readonly InputField PlayerNameField = new();
        public readonly StringField CharacterDescText = new(), TeamText = new();
    }
}

public sealed class ProxyData_TacticsMessage : ProxyData
{
    public readonly StringField MessageText = new(), YesText = new(), NoText = new();
    public readonly ButtonField ButtonYes = new(), ButtonNo = new(), ButtonCancel = new();
    public readonly BoolField NoActive = new(), CancelActive = new();
}
