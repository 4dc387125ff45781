namespace Orrin.Client.Units;

public partial class GameObjectUnit
{
    public FBXType fbxType;

    /// <summary>Whether it belongs to the group in which only some units get a model.</summary>
    public bool BelongTosPlayer() =>
        this is DynamicUnit { dynamicUnitType: DynamicUnitType.Player or DynamicUnitType.LowPlayer or DynamicUnitType.Partner };
}
