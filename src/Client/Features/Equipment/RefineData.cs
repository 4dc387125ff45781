namespace Orrin.Client.Features.Equipment;

/// <summary>An additional attribute of a piece of equipment, with its value.</summary>
public sealed class RefineData
{
    public EquipAddPackTpl refineClient = new();
    public int curNum;
}
