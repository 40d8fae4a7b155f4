using Kiv.Tables.Economy.Quests;

namespace Kiv.Server;

/// <summary>Raised once for a new database, before anybody can connect.</summary>
public sealed record WorldCreated;

/// <summary>Raised at every start of the server, before anybody can connect.</summary>
public sealed record ServerStarted;

/// <summary>A player has signed up, or a neighbour was created. The account has its first items already.</summary>
public sealed record AccountCreated(Account Account);

/// <summary>A player has logged in or signed up. Each feature fills in its own fields of the record that the client gets.</summary>
public sealed record LoggedIn(Account Account, PbUser User);

/// <summary>A player has logged out, was disconnected by the server, or has lost the connection for five minutes.</summary>
/// <param name="IsReplaced">The same player logs in again in the same call.</param>
public sealed record LoggedOut(Account Account, bool IsReplaced = false);

/// <summary>
/// The client has sent nothing for ten seconds, or has begun to send again. The player stays logged in for five minutes.
/// </summary>
public sealed record LineChanged(Account Account, bool IsLost);

/// <summary>The client has arrived at the server of this flavor; see <see cref="Call.Redirect"/>.</summary>
public sealed record Moved(Account Account, string Flavor);

/// <summary>An item was granted. Listeners may change the record that the client gets.</summary>
public sealed record ItemGranted(Account Account, ItemTable.ItemData Row, PbAddedItem Added);

/// <summary>A player has done something that quests, achievements and the pass may count; see <see cref="Account.Report"/>.</summary>
/// <param name="Subject">The character, item or mode that was involved, for types that have one.</param>
public sealed record Deed(Account Account, EQuestType Type, long Amount, int Subject);
