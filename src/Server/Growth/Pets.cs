using Kiv.Tables.Characters;
using Kiv.Tables.Economy.Growth;

namespace Kiv.Server;

/// <summary>The blessings of a player's pets. The inventory holds the pets' levels and pieces.</summary>
[Stored("pets")]
public sealed class Pets
{
    public const int Food = 15010001;

    /// <summary>What a player gets for food that they have no room for: its price in the shop.</summary>
    public const int CoinsForFood = 10;

    private const int None = -1, FoodFromEgg = 20;

    /// <summary>The blessings by pet and skill. Each number is an index into the skill's possible blessings.</summary>
    public Dictionary<int, int[]> Blessings { get; set; } = [];

    /// <summary>
    /// New blessings that the player has paid for, until they choose between the old and the new one. Stored like <see cref="Blessings"/>.
    /// </summary>
    public Dictionary<int, int[]> Rolls { get; set; } = [];

    [Listener]
    private static void DescribeEquipped(Call call, LoggedIn login) => login.User.current_pet_id = login.Account.Get<Loadout>().Pet;

    [Handler]
    private static SCPetList List(Call call, CSPetList request)
    {
        var reply = new SCPetList();
        reply.pet_list.AddRange(call.Me.Inventory.OfType(EItemType1.kPetPiece).Select(pieces => Describe(call.Me, pieces.Row.Type2)));
        return reply;
    }

    [Handler]
    private static SCPetUpgrade Upgrade(Call call, CSPetUpgrade request)
    {
        var id = GrowthPlan.OwnerOf(request.piece_id, EItemType1.kPetPiece);
        var plan = PlanOf(id);
        Refusal.If(call.Me.Inventory.Virir < plan.PriceFrom(call.Me.Inventory.GradeOf(plan.PieceId)), EC_PET_NOT_ENOUGH_VIRIR);
        var reply = new SCPetUpgrade { money_result = call.Me.Raise(plan, EC_PET_LEVEL_MAX, EC_PET_NOT_ENOUGH_PIECE), pet_info = Describe(call.Me, id) };
        // A new pet brings food for its first matches.
        if (reply.pet_info.level == 1)
            reply.bonus_items.Add(call.Me.Inventory.Grant(Food, FoodFromEgg));
        return reply;
    }

    [Handler]
    private static SCGrindPet Grind(Call call, CSGrindPet request)
    {
        var (money, dust) = call.Me.Grind(PlanOf(request.pet_id), request.amount, EC_PET_NOT_ENOUGH_PIECE);
        return new() { money_info = money, powder_info = dust, pet_info = Describe(call.Me, request.pet_id) };
    }

    [Handler]
    private static SCPetBless Bless(Call call, CSPetBless request)
    {
        var outcomes = OutcomesOf(call.Me, request.pet_id, request.skill_index);
        var rolls = Of(call.Me.Get<Pets>().Rolls, request.pet_id);
        Refusal.Unless(Enum.IsDefined(request.blessing_option), EC_PET_INVALID_BLESSING_TYPE);
        Refusal.If(rolls[request.skill_index] != None, EC_PET_NEED_TO_SELECT_BLESSING);
        Refusal.If(Of(call.Me.Get<Pets>().Blessings, request.pet_id)[request.skill_index] == outcomes.Length - 1, EC_PET_INVALID_SKILL_INDEX);
        var (currency, price) = PetTableExtension.GetBlessingPrice(request.blessing_option);
        var money = call.Me.Inventory.Charge(currency, price);
        // The possible blessings are sorted from the weakest to the strongest.
        rolls[request.skill_index] = call.Random.Next(request.blessing_option == PetBlessingOption.PBO_PREMIUM ? outcomes.Length / 2 : 0, outcomes.Length);
        return new() { blessing_index = rolls[request.skill_index], money_result = money };
    }

    [Handler]
    private static SCPetBlessConfirm Confirm(Call call, CSPetBlessConfirm request)
    {
        OutcomesOf(call.Me, request.pet_id, request.skill_index);
        var pets = call.Me.Get<Pets>();
        var rolls = Of(pets.Rolls, request.pet_id);
        Refusal.If(rolls[request.skill_index] == None, EC_PET_INVALID_SKILL_INDEX);
        if (request.is_change)
            Of(pets.Blessings, request.pet_id)[request.skill_index] = rolls[request.skill_index];
        rolls[request.skill_index] = None;
        return new() { pet_info = Describe(call.Me, request.pet_id) };
    }

    /// <summary>Refuses a skill that the player's pet hasn't learnt or that can't be blessed.</summary>
    private static int[] OutcomesOf(Account account, int petId, int slot)
    {
        var level = account.Inventory.GradeOf(PlanOf(petId).PieceId);
        Refusal.If(level < 1, EC_PET_NOT_IN_POSSESSION);
        Refusal.Unless(slot is >= 0 and < PetTableExtension.SkillCount && level >= PetTableExtension.GetUnlockLevel(slot), EC_PET_INVALID_SKILL_INDEX);
        return PetTable.GetTableRow(petId)!.GetOutcomes(slot) is [_, ..] outcomes ? outcomes : throw new Refusal(EC_PET_INVALID_SKILL_INDEX);
    }

    private static GrowthPlan PlanOf(int petId) =>
        PetTable.GetTableRow(petId)?.ContentsVersion <= KivServer.ContentVersion ? GrowthPlan.OfPet(petId)! : throw new Refusal(EC_PET_NO_EXIST);

    private static int[] Of(Dictionary<int, int[]> byPet, int petId) => byPet[petId] = byPet.GetValueOrDefault(petId) ?? [None, None, None];

    private static PbPet Describe(Account account, int petId)
    {
        var pets = account.Get<Pets>();
        var pieces = account.DescribePieces(PetTable.GetTableRow(petId)!.PieceId);
        var pet = new PbPet { pet_id = petId, level = pieces.grade, piece_count = pieces.piece_count };
        pet.blessing.AddRange(Of(pets.Blessings, petId));
        pet.blessing_temp.AddRange(Of(pets.Rolls, petId));
        return pet;
    }
}
