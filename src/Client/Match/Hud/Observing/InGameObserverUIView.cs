using System.Numerics;
using Kiv.Client.Widgets;
using Kiv.Engine.Ui;
using Kiv.Simulation.Players;
using Kiv.Tables.Economy.Growth;
using Kiv.Tables.Items;
using Kiv.Tables.Match;
using Kiv.Tables.Skills;
using R3;
using Command = Kiv.Client.Ui.ProxyData.JOVRectTransformField.ERectTransformCommand;

namespace Kiv.Client.Match;

/// <summary>
/// The card of the watched player, which replaces the user's skill buttons. The watched player's stats appear in the panel that usually
/// shows the user's own.
/// </summary>
internal sealed class InGameObserverUIView
{
    private const float RowHeight = 54, ListFrame = 24;
    private const int MostRows = 8;

    private readonly HudToken _token;
    private readonly ENicknameColorType _nameColor;
    private readonly ProxyData_InGameObserver _model;
    private readonly Action<Player> _choose;
    private int? _color;

    public InGameObserverUIView(HudToken token, ENicknameColorType nameColor, bool hasList, bool canRevive, Choices choices)
    {
        _choose = choices.Choose;
        _token = token;
        _nameColor = nameColor;
        _model = token.Info.ObserverUIHolder.Open<ProxyData_InGameObserver>();
        _model.PlayerListButtonActive.Value = hasList;
        _model.ReviveButtonActivation.Value = canRevive;
        _model.LeaveButtonActive.Value = true;
        _model.CoreButton.Enable = token.View.Mode is { AcceptedBroughtCore: true };
        _model.SkillSlots[0].SlotActive.Value = _model.SkillSlots[1].SlotActive.Value = true;
        _model.SkillSlots[2].SlotActive.Value = token.Core.CurrentGameMode.IsSuperSkillEnabled();

        _model.ChangeSpectatePrevButton.Value = () => choices.Step(-1);
        _model.ChangeSpectateNextButton.Value = () => choices.Step(1);
        _model.LeaveButton.Value = choices.Leave;
        _model.ReviveButton.Value = static () => AfterDeath.Revive();
        _model.WatchQuitButton.Value = choices.Quit;
        _model.CoreButton.Value = () => (_model.CorePageActive.Value, _model.PlayerListActive.Value) = (!_model.CorePageActive, false);
        _model.PlayerListButton.Value = () => (_model.PlayerListActive.Value, _model.CorePageActive.Value) = (!_model.PlayerListActive, false);
        _model.CorePageMiniPopup.Value = () => _model.CorePageActive.Value &= InputHelper.IsCurrentInputIgnoreMiniPopup();
        _model.PlayerListMiniPopup.Value = () => _model.PlayerListActive.Value &= InputHelper.IsCurrentInputIgnoreMiniPopup();
    }

    /// <param name="Step">1 for the next player, -1 for the previous one.</param>
    /// <param name="Leave">Leaves the match for a player who is out.</param>
    /// <param name="Quit">Leaves the match for a user who never played in it.</param>
    public sealed record Choices(Action<int> Step, Action<Player> Choose, Action Leave, Action Quit);

    public bool IsShown => _model.Shown;

    /// <summary>Shows the card. The keys operate its buttons, because the user has no player to steer.</summary>
    public void Show()
    {
        (_model.ReviveCostLabel.Value, _model.Shown.Value) = ($"{AfterDeath.ReviveCost}", true);
        EventSystem.Current?.UsesKeys = true;
    }

    public void Hide()
    {
        if (IsShown)
            EventSystem.Current?.UsesKeys = false;
        _model.Shown.Value = false;
    }

    public void SetAsObserver(bool canQuit)
    {
        _model.LeaveButtonActive.Value = false;
        _model.ReviveButtonActivation.Value = false;
        _model.ActiveWatchQuitButton.Value = canQuit;
    }

    public void ShowTarget(Player? player)
    {
        _model.WatchingPlayerActive.Value = player != null;
        _model.CorePageActive.Value = false;
        if (player == null)
            return;
        _model.Name.Value = _token.GetName(player);
        _color = null;
        ShowCores(player);
        ShowValues(player);
    }

    /// <summary>Call this once a frame.</summary>
    public void ShowValues(Player player)
    {
        // A player who becomes a hunter or the king changes colour.
        if (_token.GetColor(player) is var color && color != _color)
        {
            _color = color;
            (_model.Name.ColorValue, _model.Name.OutlineColorValue) = Pictures.NameColors(ENicknameColorType.kTeamColor, color);
            _model.Back.ColorValue = GraphicConstant.Instance.GetTeamColor(color);
            InGamePlayerScrollItem.ShowFace(_model.Portrait, _token.FindSlot(player), player, color);
        }
        _model.KillText.Value = $"{player.KillCount}";
        foreach (var (slot, input) in _model.SkillSlots.Zip(InGamePlayerScrollItem.SkillInputs))
        {
            var skill = player.GetSkillIdFromInputType(input);
            slot.Icon.Value = SkillDescriptionTable.GetTableRow(skill) == null ? null : Pictures.Skill(skill);
            slot.HasSkill.Value = slot.Icon.Value != null;
            slot.RotationFrameActive.Value = slot.HasSkill && DataManager.Inventory.CheckInRotation(skill);
            slot.Cooltime.SetFillAmount?.Invoke(slot.HasSkill && player.TryGetSkillAvailability(skill, out _, out var ratio) ? 1 - ratio : 0);
        }
    }

    public void ShowList(IReadOnlyList<Player> players, Player? watched)
    {
        _model.ChangeSpectateActive.Value = players.Count > 1;
        _model.PlayerListSheet.SetValue(Command.kSizeDelta, new Vector2(400, ListFrame + RowHeight * Math.Clamp(players.Count, 1, MostRows)));
        var rows = _model.PlayerList.Value!;
        if (rows.Count != players.Count)
        {
            _model.PlayerList.Value = [.. players.Select(CreateRow)];
            return;
        }
        for (var i = 0; i < rows.Count; i++)
            rows[i] = CreateRow(players[i]);
        _model.PlayerList.RefreshVisibleItemViews();

        InGamePlayerScrollItemData CreateRow(Player player) => new(player, _token, _nameColor, isSelected: player == watched, _choose);
    }

    private void ShowCores(Player player)
    {
        _model.EnableNoCores.Value = player.EquipedCoreDatas.Count == 0;
        foreach (var (index, slot) in _model.CoreSlotSets.Index())
        {
            var core = player.EquipedCoreDatas.ElementAtOrDefault(index);
            var (row, item) = (CoreTable.GetTableRow(core.CoreId), ItemTable.GetTableRow(core.CoreId));
            slot.Shown.Value = row != null && item != null;
            if (row == null || item == null)
                continue;
            slot.CoreImage.Value = UIResourceWrapper.LoadCoreSprite(core.CoreId);
            slot.AbilityDescription.Value = I18N.Get(item.Desc);
            slot.AbilityValue.Value = $"{row.AbilityValue.Take(Math.Max(1, core.CoreLevel)).LastOrDefault()}%";
        }
    }
}

public sealed class ProxyData_InGameObserver : ProxyData
{
    public readonly BoolField Shown = new(), WatchingPlayerActive = new(), ChangeSpectateActive = new();
    public readonly StringField Name = new(), KillText = new();
    public readonly SpriteField Back = new();
    public readonly ButtonField ChangeSpectatePrevButton = new(), ChangeSpectateNextButton = new();
    public Portrait Portrait = null!;

    /// <summary>The two basic skills first, then the super skill.</summary>
    [FieldCapacity(3)] public readonly SkillSlot[] SkillSlots = Populate<SkillSlot>(3);

    public readonly ButtonField CoreButton = new();
    public readonly BoolField CorePageActive = new(), EnableNoCores = new();
    public readonly MiniPopupField CorePageMiniPopup = new();
    [FieldCapacity(5)] public readonly CoreSlotSet[] CoreSlotSets = Populate<CoreSlotSet>(5);

    public readonly ButtonField PlayerListButton = new();
    public readonly BoolField PlayerListButtonActive = new(), PlayerListActive = new();
    public readonly JOVRectTransformField PlayerListSheet = new();
    public readonly ItemDataListField PlayerList = new();
    public readonly MiniPopupField PlayerListMiniPopup = new();

    public readonly ButtonField LeaveButton = new(), WatchQuitButton = new(), ReviveButton = new();
    public readonly BoolField LeaveButtonActive = new(), ActiveWatchQuitButton = new(), ReviveButtonActivation = new();
    public readonly StringField ReviveCostLabel = new();

    public sealed class SkillSlot
    {
        public readonly BoolField SlotActive = new(), HasSkill = new(), RotationFrameActive = new();
        public readonly SpriteField Icon = new(), Cooltime = new();
    }

    public sealed class CoreSlotSet
    {
        public readonly BoolField Shown = new();
        public readonly SpriteField CoreImage = new();
        public readonly StringField AbilityDescription = new(), AbilityValue = new();
    }
}
