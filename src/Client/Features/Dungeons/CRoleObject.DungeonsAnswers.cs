/*
 * Both handlers, for enemy challenges and for escorts, only call Unbuilt.Here and read none of
 * their arguments.
 */
using Orrin.Framework.Values;

namespace Orrin.Client.Role;

// Answers and news of the server.
public partial class CRoleObject
{
    public void OnReceiveEnemyChallengeMsg(int id, ValueList args, object? context) => Unbuilt.Here();

    public void OnEscortServerMsgReceive(int id, ValueList args, object? context) => Unbuilt.Here();
}
