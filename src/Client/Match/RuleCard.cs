using System.Collections;
using Kiv.Engine.Input;
using Kiv.Simulation.Events;
using Kiv.Tables.Skills;

namespace Kiv.Client.Match;

/// <summary>
/// A card that appears before the user's first match of each mode. It explains the goal, how to pop rivals and free friends, and the user's
/// own skills. It stays until the user presses a key.
/// </summary>
public static class RuleCard
{
    private static readonly EInputType[] Skills = [EInputType.kNormalSkill01Button, EInputType.kNormalSkill02Button, EInputType.kSuperSkillButton];

    private const int Twirla = 2;
    private const int Pebble = 4;
    private const int PictureSize = 22;

    /// <summary>Shows the card unless the user has seen it before. Only use this for matches that can wait for the user.</summary>
    public static IEnumerator ShowOnce(HudToken token)
    {
        var (host, goal) = (token.View.Host, new ModeGoal(token.Core));
        var seen = $"RulesSeen_{goal.Kind}";
        if (PlayerPreferences.Has(seen) || token.Core.MyPlayer == null)
            yield break;
        Fill(token.Info.RuleCardHolder.Open<ProxyData_RuleCard>(), token, goal);
        // While the pause menu is open, key presses belong to the menu. The press that closes the menu must not close the card either.
        for (var wasPaused = true; wasPaused || host.Clock.IsPaused || !host.Input.Events.Any(IsPress);)
        {
            wasPaused = host.Clock.IsPaused;
            yield return null;
        }
        PlayerPreferences.Set(seen, 1);
        token.Info.RuleCardHolder.Unload();
    }

    private static bool IsPress(InputEvent input) => input is KeyEvent { IsDown: true, IsRepeat: false, Key: not (Key.LeftAlt or Key.RightAlt) }
        or PadButtonEvent { IsDown: true } or PointerButtonEvent { IsDown: true } or TouchEvent { Phase: TouchPhase.Began };

    private static void Fill(ProxyData_RuleCard model, HudToken token, ModeGoal goal)
    {
        var me = token.Core.MyPlayer!;
        var keys = token.PadView?.Config.Keys ?? new();
        var device = SteeringDevice.Current;
        var hasPad = device == Device.Pad;
        model.Icon.Value = goal.Icon;
        model.Name.Value = goal.Name;
        model.How.Value = goal.How;
        model.End.Value = goal.GetEnd();
        // Until the first match, nobody knows whether a player with a mouse also steers with it. So they see both.
        var mouse = device == Device.Mouse ? $" {ButtonText.TagOf(GamepadComponentType.kLaunchBubble, PictureSize)}" : "";
        model.BubbleKey.Value = keys.NameOf(EInputType.kBubbleButton, hasPad) + mouse;
        // In tag and with a king, the sides form only after the start.
        model.HasFriends.Value = goal.Kind is "TAG" or "KING" || token.Core.Players.Exists(other => other != me && other.Team == me.Team);
        var rival = token.Core.Players.Find(other => other.Team != me.Team);
        model.HasRivals.Value = rival != null;
        model.Portrait.Value = Pictures.Head(me.CharacterType, token.GetColor(me));
        model.Frame.Value = Pictures.PortraitFrame(token.GetColor(me));
        // The examples wear the colours of this match, because only players in the user's colour are friends.
        model.Friend.Value = Pictures.Head(Twirla, token.GetColor(me));
        model.Rival.Value = rival == null ? null : Pictures.Head(Pebble, token.GetColor(rival));
        foreach (var (row, input) in model.Skills.Zip(Skills))
        {
            var skill = me.GetSkillIdFromInputType(input);
            if (SkillDescriptionTable.GetTableRow(SkillTable.GetTableRow(skill)?.SkillDescriptionID ?? 0) is not { } description)
                continue;
            row.Shown.Value = true;
            row.Key.Value = keys.NameOf(input, hasPad);
            row.Icon.Value = Pictures.Skill(skill);
            row.Name.Value = I18N.Get(description.Name);
            row.Text.Value = SteeringDevice.Describe(description);
        }
    }
}

public sealed class ProxyData_RuleCard : ProxyData
{
    public readonly SpriteField Icon = new();
    public readonly StringField Name = new();
    public readonly StringField How = new();
    public readonly StringField End = new();
    public readonly SpriteField Frame = new();
    public readonly SpriteField Portrait = new();
    public readonly SpriteField Friend = new();
    public readonly SpriteField Rival = new();
    public readonly StringField BubbleKey = new();
    public readonly BoolField HasFriends = new();
    public readonly BoolField HasRivals = new();

    [FieldCapacity(3)]
    public readonly Skill[] Skills = Populate<Skill>(3);

    public sealed class Skill
    {
        public readonly BoolField Shown = new();
        public readonly StringField Key = new();
        public readonly SpriteField Icon = new();
        public readonly StringField Name = new();
        public readonly StringField Text = new();
    }
}
