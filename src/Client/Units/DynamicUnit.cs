namespace Orrin.Client.Units;

/// <summary>The body of an object that the server moves.</summary>
public partial class DynamicUnit : GameObjectUnit
{
    public DynamicUnit(int createID) : base(createID) => isStatic = false;
}
