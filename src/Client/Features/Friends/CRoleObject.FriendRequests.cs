namespace Orrin.Client.Role;

public partial class CRoleObject
{
    /// <summary>Asks a player to be a friend.</summary>
    public void AddFriend(string name) => Unbuilt.Here();

    /// <summary>Puts a player on the black list, after a question.</summary>
    public void AddBlackList(string name) => Unbuilt.Here();
}
