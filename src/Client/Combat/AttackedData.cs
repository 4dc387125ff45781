namespace Orrin.Client.Combat;

/// <summary>A hit that the server has reported.</summary>
public sealed class AttackedData
{
    /// <summary>The attacker.</summary>
    public string objectId = "";

    public string targetObjId = "";
    public string hurt = "";
    public MessageDefine.EHIT_TYPE type;
}
