namespace Orrin.Client.Units;

public partial class GameObjectUnit
{
    /// <summary>How good its model may be.</summary>
    public FBXType fbxType;

    /// <summary>It counts among those of whom only some get a model.</summary>
    public bool BelongTosPlayer() =>
        this is DynamicUnit { dynamicUnitType: DynamicUnitType.Player or DynamicUnitType.LowPlayer or DynamicUnitType.Partner };
}
