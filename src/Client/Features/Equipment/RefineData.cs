namespace Orrin.Client.Features.Equipment;

/// <summary>An attribute that refining gave to a piece of equipment.</summary>
public sealed class RefineData
{
    public EquipAddPackTpl refineClient = new();
    public int curNum;
}
