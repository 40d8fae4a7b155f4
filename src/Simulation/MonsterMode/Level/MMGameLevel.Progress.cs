using Kiv.Tables.Monster;

namespace Kiv.Simulation.MonsterMode;

// What happens after the last monster: loot, encounters and stairs. Death, revival and saving are here, too.
public sealed partial class MMGameLevel
{
    private const float RevivalInvincibility = 2;

    private bool _isAwaitingRevival;
    private (int, int, int, int, int, int, int, bool, EGameItemType, EGameItemType)? _saved;

    public enum EPhase { Fighting, Reporting, Looting, Encounters, StairOpen }

    /// <summary>Raised when the server has accepted that the stage is cleared.</summary>
    internal event Action? OnStageCleared;

    public EPhase Phase { get; private set; }

    /// <summary>How the stage has ended; null until the hero has lost or has taken the stairs.</summary>
    public EGameLevelResult? Result { get; private set; }

    /// <summary>Shows the error. The player can try again or give up.</summary>
    internal void OfferRetry(ErrorCode error, Action retry) =>
        Ask(new MMRefusalPrompt(error, canRetry: true), answer => (answer == 1 ? retry : Fail)());

    private void WatchProgress()
    {
        if (Result != null)
            return;
        if (!Player.IsAlive)
            OnPlayerDead();
        else if (Phase == EPhase.Fighting && _monsters.Count == 0)
            ReportClear();
        else if (Phase == EPhase.Looting && LootingSystem.DropObjectCount == 0)
        {
            Phase = EPhase.Encounters;
            _encounters.SpawnNPCs();
        }
        else if (Phase == EPhase.Encounters && !_things.Exists(thing => thing is MMNPC))
            (Phase, Board.HasOpenedStair) = (EPhase.StairOpen, true);
        else if (Phase == EPhase.StairOpen && Player.Position.X + MMPlayer.BodyRadius > Board.Width + 1)
        {
            Result = EGameLevelResult.kCleared;
            Save();
        }
    }

    private void ReportClear()
    {
        Phase = EPhase.Reporting;
        Player.ReleaseAttackTarget();
        // A hero who has won can't be killed by a late shot, or by what it has left on the floor.
        foreach (var thing in _things)
            if (thing is MMBullet { Traits.Owner: MMMonster } or MMZone { Weapon.Owner: MMMonster })
                thing.Remove();
        Save();
        var report = new CSMMClearStage
        {
            stage_id = Context.CurrentStageInfo.StageNumber,
            current_hp = Player.HP,
            hit_count = PlayerDamageCount,
            earned_exp = StageExp,
            hit_crumb = (uint)HitGoldGgomulCount,
        };
        report.monster_hash.AddRange(Run.Status.monster_hash);
        Run.Hooks.ClearStageRequest(report, OnClearReply);
    }

    private void OnClearReply(SCMMClearStage reply)
    {
        if (reply.result is not (ErrorCode.EC_OK or ErrorCode.EC_MM_ALREADY_CLEARED_STAGE))
        {
            OfferRetry(reply.result, ReportClear);
            return;
        }
        if (reply is { result: ErrorCode.EC_OK, in_game_status: { } status })
            Run.Status = status;
        Phase = EPhase.Looting;
        Save();
        OnStageCleared?.Invoke();
    }

    private void OnPlayerDead()
    {
        if (Player.RevivalLife > 0)
        {
            Player.RevivalLife--;
            RevivePlayer();
        }
        else if (Context.CashRevivalLeft < 1)
            Fail();
        else
            Ask(new MMRevivePrompt(Context.CashRevivalLeft), answer => (answer == 1 ? BuyRevival : (Action)Fail)());
    }

    private void BuyRevival()
    {
        _isAwaitingRevival = true;
        Run.Hooks.ReviveRequest(reply =>
        {
            _isAwaitingRevival = false;
            Context.CashRevivalLeft = reply.revive_left;
            if (reply.result == ErrorCode.EC_OK)
                RevivePlayer();
            else
                Ask(new MMRefusalPrompt(reply.result, canRetry: false), _ => Fail());
        });
    }

    private void RevivePlayer()
    {
        var fallen = Player;
        fallen.Remove();
        Player = Add(new MMPlayer(this, fallen.ExtractPlayerData() with { HP = fallen.MaxHP, SkillCooltimeLeft = 0 }, fallen.Position));
        Player.ApplyLastingEffects();
        Player.AddAbnormality(new(EAbnormalityType.kInvincible, RevivalInvincibility));
        PlaySound("respawn");
        Report(new MMEffect("revival", Player.Position, 1));
        Player.FireRevivalShot();
    }

    private void Fail()
    {
        _prompts.Clear();
        Result ??= EGameLevelResult.kFailed;
    }

    private void SaveIfChanged()
    {
        var hero = Player;
        var state = (hero.Exp, hero.Level, hero.HP, hero.MaxHP, hero.RevivalLife, hero.PlayerAddOns.Count, Context.RedVirir,
            hero.Skill?.CooltimeLeft > 0, hero.GameItem1, hero.GameItem2);
        if (_saved == state)
            return;
        _saved = state;
        Save();
    }

    private void Save()
    {
        Context.PlayerData = Player.ExtractPlayerData();
        // The room stays empty after a restart, so the save already contains the loot that is on its way to the hero.
        var isLootDue = Phase is EPhase.Reporting or EPhase.Looting;
        Context.RedVirirOnFloor = isLootDue ? LootingSystem.LeftVirir : 0;
        if (isLootDue)
            Context.PlayerData = Context.PlayerData with { Exp = Player.Exp + LootingSystem.LeftExp };
        Report(new MMSaveDue());
    }
}
