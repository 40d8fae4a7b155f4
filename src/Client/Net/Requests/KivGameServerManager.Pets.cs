/*
 * Sends the pet requests and writes the replies into Pets, which maps pet ids to pets, and into
 * the money and item models. ShowFailure goes along with each request as the last argument. A
 * blessing takes two steps: SendCSSCPetBless puts the draw into the pet's blessing_temp, and
 * SendCSSCPetBlessConfirm stores the pet that the server returns. Confirming and grinding both end
 * in StorePet.
 */
namespace Kiv.Client.Net;

// Pets. Error messages about refused requests are shown from here.
public sealed partial class KivGameServerManager
{
    private static DataField<Dictionary<int, PbPet>> Pets => DataManager.Pet.CustomData.PetById;

    public IDisposable SendCSSCPetList(Action<SCPetList>? onSucceed = null, Action<ErrorCode>? onFailed = null) =>
        Attempt(new CSPetList(), onSucceed, onFailed, HandleReplyCSSCPetList, ShowFailure);

    public IDisposable SendCSSCPetEquip(CSPetEquip request, Action<SCPetEquip>? onSucceed = null, Action<ErrorCode>? onFailed = null) =>
        Attempt(request, onSucceed, onFailed, reply =>
        {
            // The request to the party carries no pet id, so it can go out before the local
            // change.
            UpdateParty();
            SetEquippedPet(reply.pet_id);
        }, ShowFailure);

    public IDisposable SendCSSCPetUpgrade(CSPetUpgrade request, Action<SCPetUpgrade>? onReply = null) => Ask<SCPetUpgrade>(request, reply =>
    {
        onReply.SafeInvoke(reply);
        // The caller's callback is wrapped so that this announcement comes after it, when the
        // caller has already dealt with the reply.
        Pets.Announce();
    }, reply =>
    {
        if (reply.pet_info is { } pet)
            Pets.Value[pet.pet_id] = pet;
        Pets.Renotify();
        DataManager.User.UpdateMoney(reply.money_result);
        DataManager.Inventory.UpdateItems(reply.bonus_items);
    }, ShowFailure);

    /// <summary>Draws a new blessing. The pet changes only after the player has confirmed the blessing.</summary>
    public IDisposable SendCSSCPetBless(CSPetBless request, Action<SCPetBless>? onReply = null) =>
        Ask(request, onReply, reply =>
        {
            DataManager.User.UpdateMoney(reply.money_result);
            // If the pet is unknown or has no list, only the money is updated.
            if (Pets.Value.GetValueOrDefault(request.pet_id)?.blessing_temp is not { } rolls)
                return;
            // The list is still empty if the player has got the pet from pieces in this session.
            while (rolls.Count <= request.skill_index)
                rolls.Add(-1);
            // The padding above makes this index exist. With an empty list and skill_index 2, it
            // adds -1 three times, and the draw then replaces the last one.
            rolls[request.skill_index] = reply.blessing_index;
        }, ShowFailure);

    public IDisposable SendCSSCPetBlessConfirm(CSPetBlessConfirm request, Action<SCPetBlessConfirm>? onReply = null) =>
        Ask(request, onReply, reply => StorePet(request.pet_id, reply.pet_info), ShowFailure);

    public IDisposable SendCSSCGrindPet(CSGrindPet request, Action<SCGrindPet>? onSucceed = null, Action<ErrorCode>? onFailed = null) =>
        Attempt(request, onSucceed, onFailed, reply =>
        {
            DataManager.User.UpdateMoney(reply.money_info);
            DataManager.User.UpdateMoney(reply.powder_info);
            StorePet(request.pet_id, reply.pet_info);
        }, ShowFailure);

    /// <summary>
    /// Checks the result itself, so that a failed reply can't replace the list already held.
    /// </summary>
    public void HandleReplyCSSCPetList(SCPetList reply)
    {
        if (reply.result == ErrorCode.EC_OK)
            DataManager.Pet.ServerData.PetList.Value = reply.pet_list;
    }

    /// <param name="petId">0 means no pet.</param>
    private static void SetEquippedPet(long petId) => DataManager.Pet.CustomData.EquipedPetId.Value = petId == 0 ? null : (int)petId;

    /// <summary>
    /// Announces even if the reply had no pet, in which case the old entry stays.
    /// </summary>
    private static void StorePet(int petId, PbPet? pet)
    {
        if (pet != null)
            Pets.Value[petId] = pet;
        Pets.Announce();
    }
}
