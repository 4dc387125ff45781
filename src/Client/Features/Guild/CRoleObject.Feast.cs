namespace Orrin.Client.Role;

/// <summary>The guild's feast.</summary>
public partial class CRoleObject
{
    /// <summary>The identity of the one who pours, how merry the feast is, and how many drink.</summary>
    public string curDrinkNpcUid = "";
    public int curDrinkLevel;
    public int curDrinkPlayerCount;
}
