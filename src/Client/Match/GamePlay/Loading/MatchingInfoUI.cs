using System.Collections;
using System.Numerics;
using Kiv.Client.Figures;
using Kiv.Client.Rooms;
using Kiv.Client.Widgets;
using Kiv.Engine.Drawing;
using Kiv.Tables.Characters;
using Kiv.Tables.Config;
using Kiv.Tables.Match;
using Command = Kiv.Client.Ui.ProxyData.JOVRectTransformField.ERectTransformCommand;

namespace Kiv.Client.Match;

/// <param name="Slots">The players of the match.</param>
/// <param name="MyUID">Negative for a user who only watches.</param>
public sealed record MatchingInfoData(GameMode Mode, IReadOnlyList<PlayerSlotData> Slots, int MyUID, StTeamColorData Colors)
{
    /// <summary>True in a live match, where the server reports which players have finished loading.</summary>
    public bool WithLoadingInfo { get; init; }

    public string LoadingTip { get; init; } = "";
    public bool UseSuperSkill { get; init; } = true;
    public bool UserGameItem { get; init; } = true;
}

/// <summary>
/// The versus screen, which shows all players with their skills. Two teams face each other. More than two teams stand in rows, the user's
/// team first.
/// </summary>
public sealed class MatchingInfoUI(MatchingInfoData data) : IDisposable
{
    private const UISlotType Slot = UISlotType.kInGame_MatchingInfo_Front;
    private const float Seconds = 3, SecondsToHide = 0.55f, LargestCard = 1.3f;
    private const int Complete = 100;

    /// <summary>The card is higher than its content, so that tall hats of the lower row end below the skills of the upper one.</summary>
    private static readonly Vector2 Card = new(200, 316);
    private static readonly Vector2 Side = new(520, 500), Field = new(1220, 540), SideMiddle = new(350, -22), FieldMiddle = new(0, -6);

    private readonly Dictionary<int, ProxyData_MatchingInfoUI.CharacterPlace> _places = [];
    private ProxyData_MatchingInfoUI? _model;
    private double _until;

    /// <summary>The seconds until the screen can have disappeared, or 0 if players have had enough time to read it.</summary>
    public float SecondsLeft => _until > Now ? (float)(_until - Now) + SecondsToHide : 0;

    private static double Now => Host.Current.Clock.UnscaledTime;

    private GameModesTable.GameModesData? Mode => GameModesTable.GetTableRow((int)data.Mode);

    /// <summary>Shows the screen and ends after the time that players need to read it.</summary>
    public IEnumerator RoutineMatchingInfo()
    {
        var model = _model = KivUIs.Instance.Open<ProxyData_MatchingInfoUI>(Slot);
        model.LoadingTipActive.Value = data.LoadingTip.Length > 0;
        model.LoadingTip.Value = data.LoadingTip;
        ShowMode(model);
        var me = data.Slots.FirstOrDefault(slot => slot.UID == data.MyUID) ?? data.Slots.FirstOrDefault();
        List<PlayerSlotData> slots = [.. data.Slots.OrderBy(slot => (slot.Team != me?.Team, slot.Team, slot != me)).Take(model.CharacterPlaces.Length)];
        Arrange(model, slots);
        JOVAfterImageMeshStaticBatchedEffect.EnableGlobally = false;

        var configured = data.WithLoadingInfo ? 0 : ConfigGlobalTable.GetInt("Tutorial:MatchingInfoShowingTime");
        _until = Now + (configured > 0 ? configured.MsToSec() : Seconds);
        // PERF: creates one figure per frame.
        foreach (var slot in slots.TakeWhile(_ => _model != null))
        {
            ShowFigures(_places[slot.UID], slot, isLeft: !model.HasSides || slot.Team == me?.Team);
            yield return null;
        }
        yield return Wait.Until(() => Now >= _until);
    }

    public void DoIdleMatchingInfoUI(SCMatchLoadingComplete? loading)
    {
        if (loading == null)
            return;
        // Players that the server doesn't wait for, such as computer players, count as ready.
        foreach (var (uid, place) in _places)
            place.ShowLoaded(!loading.pending_clients.Zip(loading.progress).Any(pending => pending.First == uid && pending.Second < Complete));
    }

    /// <summary>Ends when the screen has disappeared. It stays until players have had enough time to read it.</summary>
    public IEnumerator HideMatchingInfoUI()
    {
        yield return Wait.Until(() => Now >= _until);
        if (_model is not { } model)
            yield break;
        foreach (var place in _places.Values.Where(_ => data.WithLoadingInfo))
            place.ShowLoaded(true);
        var hasEnded = false;
        model.AnimatorControllers.OnReceive = condition => hasEnded |= condition == "End";
        model.AnimatorControllers.SendCondition("isCompleteLoading", true);
        yield return Wait.Until(() => hasEnded);
        Dispose();
    }

    /// <summary>Removes the screen. This also destroys the figures, which hang below it.</summary>
    public void Dispose()
    {
        if (_model == null)
            return;
        _model = null;
        _places.Clear();
        JOVAfterImageMeshStaticBatchedEffect.EnableGlobally = true;
        KivUIs.Instance.UnloadUI(Slot);
    }

    private void ShowMode(ProxyData_MatchingInfoUI model)
    {
        if (Mode is not { } mode)
            return;
        var isCustom = data.Mode.IsCustomType();
        model.ModeTypeLabel.Value = I18N.Get(!isCustom && mode.ModeType == 1 ? "COMMON:WORD_STANDARD" : "COMMON:WORD_ARCADE");
        model.ModeLabel.Value = I18N.Get(isCustom ? "COMMON:WORD_CUSTOMMATCH" : mode.DisplayMatchName);
        model.MatchModeSprite.Value = JOVResources.Load<Sprite>(mode.MatchIconSpritePath);
    }

    private void Arrange(ProxyData_MatchingInfoUI model, List<PlayerSlotData> slots)
    {
        List<PlayerSlotData[]> teams = [.. slots.GroupBy(static slot => slot.Team).Select(static team => team.ToArray())];
        model.HasSides.Value = teams.Count == 2;
        if (!model.HasSides)
        {
            Arrange(model, slots, FieldMiddle, Field);
            return;
        }
        foreach (var (index, team) in teams.Index())
        {
            var (info, color) = (model.TeamInfos[index], ColorOf(team[0]));
            info.TeamNameString.Value = GraphicConstant.Instance.GetTeamName(color);
            info.TeamBgSprite.ColorValue = Pictures.TeamColor(color);
            Arrange(model, team, SideMiddle with { X = index == 0 ? -SideMiddle.X : SideMiddle.X }, Side);
        }
    }

    /// <summary>Arranges the cards in the number of rows that makes them largest.</summary>
    private void Arrange(ProxyData_MatchingInfoUI model, IReadOnlyList<PlayerSlotData> slots, Vector2 middle, Vector2 room)
    {
        var rows = slots.Count > 1 && ScaleFor(2) > ScaleFor(1) ? 2 : 1;
        var size = Card * MathF.Min(LargestCard, ScaleFor(rows));
        var columns = (slots.Count + rows - 1) / rows;
        foreach (var (index, slot) in slots.Index())
        {
            var (row, column) = Math.DivRem(index, columns);
            var inRow = Math.Min(columns, slots.Count - row * columns);
            var step = new Vector2(MathF.Min(room.X / columns, size.X * 1.25f), size.Y);
            // Later places are drawn in front. The upper row takes them, so that tall hats of the lower row don't cover its skills.
            var place = _places[slot.UID] = model.CharacterPlaces[^(_places.Count + 1)];
            place.Rect.SetValue(Command.kSizeDelta, size);
            place.Rect.SetValue(Command.kAnchorPosition, middle + step * new Vector2(column - (inRow - 1) / 2f, (rows - 1) / 2f - row));
            ShowPlayer(place, slot);
            ShowSkills(place, slot);
        }

        float ScaleFor(int count) => MathF.Min(room.X / Card.X / ((slots.Count + count - 1) / count), room.Y / Card.Y / count);
    }

    private void ShowPlayer(ProxyData_MatchingInfoUI.CharacterPlace place, PlayerSlotData slot)
    {
        (place.InfoGroupActive.Value, place.TagMeActive.Value) = (true, slot.UID == data.MyUID);
        place.NickNameString.Value = slot.Name;
        place.ClubTagLabel.Value = slot.ClubName ?? "";
        (place.NickNameString.ColorValue, place.NickNameString.OutlineColorValue) = Pictures.NameColors(ENicknameColorType.kTeamColor, ColorOf(slot));
        place.LvString.Value = Mode is { HideLevel: true } ? "" : I18N.Format("COMMON:WORD_LV", slot.UserLevel);
        place.LadderSpprite.Value = Mode is { HideLadderTier: true } ? null : UIResourceWrapper.LoadLadderSprite(slot.LadderTier);
        place.LadderActive.Value = place.LadderSpprite.Value != null;
        place.LadderRating.Value = Mode is { HideLadderRating: true } ? "" : $"{slot.LadderRating}";
        place.SkillGroupActive.Value = place.LoadingActive.Value = data.WithLoadingInfo;
    }

    private void ShowSkills(ProxyData_MatchingInfoUI.CharacterPlace place, PlayerSlotData slot)
    {
        var skill = slot.Skill;
        var isInRotation = DataManager.Match.CheckInRotation(slot.Skill.SuperSkill, slot.UserLevel);
        var isTrial = isInRotation && skill.SuperSkillLevel < 1 && slot.UID == data.MyUID;
        if (isTrial)
            slot.Skill.SuperSkillLevel = skill.SuperSkillLevel = 1;
        place.SuperSkillActive.Value = data.UseSuperSkill;
        foreach (var (icon, id, slotFeature) in place.Skills.Zip([skill.SuperSkill, skill.Slot1, skill.Slot2], PlayerLabels.SkillSlots))
        {
            icon.Locked.Value = id < 1 || !slotFeature.IsOpenAt(slot.UserLevel);
            // Where basic skills are switched off, their places stay empty.
            icon.Sprite.Value = icon.Locked || icon != place.Skills[0] && !data.UserGameItem ? null : UIResourceWrapper.LoadSkillSlotSprite(id);
        }
        place.SuperSkillRotationActive.Value = isInRotation;
        place.SuperSkillLevelActive.Value = skill is { SuperSkill: > 0, SuperSkillLevel: > 0 };
        UIResourceWrapper.GetSkillLevelDispAndLoadBgSprite(skill.SuperSkill, skill.SuperSkillLevel, isTrial, out var level, out var plate);
        (place.SuperSkillLevel.Value, place.SuperSkillLevelBgSprite.Value) = (level, plate);
    }

    private void ShowFigures(ProxyData_MatchingInfoUI.CharacterPlace place, PlayerSlotData slot, bool isLeft)
    {
        if (JOVMeshCreator.Instance.CreateCharacter(slot.Character.Id) is { } character)
        {
            JOVMeshCreator.Instance.MatchCharacterMeshByItemList(slot.Character.Parts, character);
            place.CharacterAnc.SetObject(character);
            character.PauseAnimationsOfAccessory();
            character.SetTeamColor(ColorOf(slot));
            character.PlayAnimation(isLeft ? JOVMeshCharacter.EState.kLoading : JOVMeshCharacter.EState.kLoadingRight);
        }
        if (slot.Character.PetID is not { } petId || PetTable.GetTableRow(petId) == null)
            return;
        var pet = JOVMeshCreator.Instance.CreatePet(petId);
        place.PetAnc.SetObject(pet);
        pet.PlayAnimation(isLeft ? JOVMeshPet.EState.kLoading : JOVMeshPet.EState.kLoadingRight);
    }

    private int ColorOf(PlayerSlotData slot) => data.Colors.ColorOf((uint)slot.UID, slot.Team);
}
