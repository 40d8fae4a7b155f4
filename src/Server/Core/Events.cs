using Kiv.Tables.Economy.Quests;

namespace Kiv.Server;

/// <summary>A new database, once, before anybody can connect.</summary>
public sealed record WorldCreated;

/// <summary>Every start, before anybody can connect.</summary>
public sealed record ServerStarted;

/// <summary>A player has signed up, or a neighbour was made. It owns its first things already.</summary>
public sealed record AccountCreated(Account Account);

/// <summary>At login and sign-up. Each feature fills in its own fields of the record that the client gets.</summary>
public sealed record LoggedIn(Account Account, PbUser User);

/// <summary>A logout, a forced one, or a connection that has been lost for five minutes.</summary>
/// <param name="IsReplaced">A new login of the same player follows in the same call.</param>
public sealed record LoggedOut(Account Account, bool IsReplaced = false);

/// <summary>The client hasn't been heard for ten seconds, or is heard again. Its player stays logged in for five minutes.</summary>
public sealed record LineChanged(Account Account, bool IsLost);

/// <summary>The client has arrived at the server of that flavor; see <see cref="Call.Redirect"/>.</summary>
public sealed record Moved(Account Account, string Flavor);

/// <summary>After every grant. A listener may amend the record that the client gets.</summary>
public sealed record ItemGranted(Account Account, ItemTable.ItemData Row, PbAddedItem Added);

/// <summary>Something that quests, achievements and the pass may count; see <see cref="Account.Report"/>.</summary>
/// <param name="Subject">What it was done with or to, where the type has such a thing: a character, an item, a mode.</param>
public sealed record Deed(Account Account, EQuestType Type, long Amount, int Subject);
