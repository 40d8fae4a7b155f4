namespace Kiv.Client.Events;

public sealed class LobbyQuestScrollItemData : JOVScrollItemData
{
    public enum EQuestType { kDailyQuest, kMainQuest }

    public EQuestType QuestType { get; init; }
    public string Description { get; init; } = "";
    public string ProgressLabelText { get; init; } = "";
    public float ProgressRatio { get; init; }
    public Action? OpenViewDelegate { get; init; }
}

/// <summary>A quest as one small button in the lobby.</summary>
public sealed class LobbyQuestScrollItem : JOVScrollItem<LobbyQuestScrollItemData>
{
    public SceneObject MainQuest = null!, DailyQuest = null!;
    public JOVText Label = null!, ProgressLabel = null!;
    public JOVSlider ProgressGraphSlider = null!;
    public JOVButton Button = null!;

    public override void Init() => Button.Clicked += () => Data.OpenViewDelegate.SafeInvoke();

    protected override void Show(LobbyQuestScrollItemData data)
    {
        DailyQuest.ActiveSelf = !(MainQuest.ActiveSelf = data.QuestType == LobbyQuestScrollItemData.EQuestType.kMainQuest);
        Label.Text = data.Description;
        ProgressLabel.Text = data.ProgressLabelText;
        ProgressGraphSlider.Value = data.ProgressRatio;
    }
}
