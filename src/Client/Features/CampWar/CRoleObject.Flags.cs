namespace Orrin.Client.Role;

public partial class CRoleObject
{
    /// <summary>The flags of the scene, by the server for which they stand.</summary>
    public Dictionary<int, CNpcObject> multiObjNpcDic { get; } = [];
}
