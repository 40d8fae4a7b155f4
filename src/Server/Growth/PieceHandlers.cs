/*
 * Answers the requests for upgrading and grinding the pieces of characters and super skills, and
 * those for listing skills and replacing a super skill that is no longer available. Each upgrade
 * or grind looks up a growth plan for the piece and hands it to the account's shared Raise or
 * Grind, which take the pieces and the money. Replies are built after that, so they show the state
 * that the change has left.
 */
using Kiv.Tables.Characters;
using Kiv.Tables.Economy.Growth;
using Kiv.Tables.Skills;

namespace Kiv.Server;

/// <summary>The requests for upgrading characters and super skills.</summary>
internal static class PieceHandlers
{
    [Handler]
    private static SCCharacterUpgrade Upgrade(Call call, CSCharacterUpgrade request)
    {
        var id = GrowthPlan.OwnerOf(request.piece_id, EItemType1.kCharacterPiece);
        // An unknown id has no row, and a comparison with null is false, so it is refused just
        // like content newer than the server's. This happens before Raise takes anything.
        Refusal.Unless(CharacterTable.GetTableRow(id)?.ContentsVersion <= KivServer.ContentVersion, EC_INVALID_PIECE_ID);
        var money = call.Me.Raise(Known(GrowthPlan.OfCharacterPiece(request.piece_id)), EC_CHARACTER_GRADE_MAX, EC_NOT_ENOUGH_PIECE_COUNT);
        var pieces = call.Me.DescribePieces(request.piece_id);
        // The pieces were read after Raise, so this is the new grade. The character is described
        // only after its slots are opened.
        Dressing.OpenSlotsOfGrade(call.Me, id, pieces.grade);
        return new() { piece_info = pieces, money_result = money, character = call.Me.DescribeCharacter(id) };
    }

    [Handler]
    private static SCCharacterPieceGrind Grind(Call call, CSCharacterPieceGrind request)
    {
        var (money, dust) = call.Me.Grind(Known(GrowthPlan.OfCharacterPiece(request.piece_id)), request.piece_amount, EC_NOT_ENOUGH_PIECE_COUNT);
        return new() { piece_id = request.piece_id, piece_count = call.Me.Inventory.Count(request.piece_id), money_result = { money, dust } };
    }

    [Handler]
    private static SCSkillUpgrade Upgrade(Call call, CSSkillUpgrade request)
    {
        var id = GrowthPlan.OwnerOf(request.piece_id, EItemType1.kSkillPiece);
        Refusal.Unless(SkillTable.GetTableRow(id)?.ContentsVersion <= KivServer.ContentVersion, EC_INVALID_PIECE_ID);
        var money = call.Me.Raise(Known(GrowthPlan.OfSkillPiece(request.piece_id)), EC_SKILL_GRADE_MAX, EC_NOT_ENOUGH_PIECE_COUNT);
        return new() { piece_info = call.Me.DescribePieces(request.piece_id), money_result = money };
    }

    [Handler]
    private static SCSkillPieceGrind Grind(Call call, CSSkillPieceGrind request)
    {
        var (money, dust) = call.Me.Grind(Known(GrowthPlan.OfSkillPiece(request.piece_id)), request.piece_amount, EC_NOT_ENOUGH_PIECE_COUNT);
        return new() { piece_id = request.piece_id, piece_count = call.Me.Inventory.Count(request.piece_id), money_result = { money, dust } };
    }

    [Handler]
    private static SCSkillShow Show(Call call, CSSkillShow request) => new() { skills = call.Me.DescribeSkills() };

    /// <summary>
    /// Sent by a client whose super skill was lent by the rotation and isn't any more. The client repeats the request until the player has
    /// another skill.
    /// </summary>
    [Handler]
    private static void Reset(Call call, CSResetExpiredSkill request)
    {
        var loadout = call.Me.Get<Loadout>();
        if (!call.Me.SuperSkillLevels().ContainsKey(loadout.SuperSkill))
            loadout.SuperSkill = call.Me.ChooseOwnSuperSkill();
        // Pushed even if the loadout stayed the same, so a repeated request gets an answer too.
        call.Me.Push(new SCResetExpiredSkill { skills = call.Me.DescribeSkills() });
    }

    /// <summary>
    /// Runs while the arguments for Raise or Grind are built, so a piece without a plan is refused
    /// before anything is taken.
    /// </summary>
    private static GrowthPlan Known(GrowthPlan? plan) => plan ?? throw new Refusal(EC_INVALID_PIECE_ID);
}
