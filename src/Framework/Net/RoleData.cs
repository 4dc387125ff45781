using Orrin.Framework.Net.Log;
using Orrin.Framework.Values;

namespace Orrin.Framework.Net;

/// <summary>A role of the account, as the login lists it.</summary>
public class RoleData
{
    public int RoleIndex { get; set; }

    public int SysFlags { get; set; }

    public string Name { get; set; } = "";

    /// <summary>Pairs of key and value joined by a comma, the pairs separated by semicolons.</summary>
    public string Para { get; set; } = "";

    public int Deleted { get; set; }

    public double DeleteTime { get; set; }

    /// <summary>Host, port and login text of the fight server on which the role is, separated by colons.</summary>
    [NotLogged] public string? Serverinfo { get; set; }

    /// <summary>
    /// All values of the entry. Not from the pool: the message and the windows may hold a role longer than the object model does.
    /// </summary>
    [NotLogged] public ValueList paraList { get; } = new();
}
