namespace Orrin.Client.Features.Equipment;

/// <summary>An attribute that refining has added to a piece of equipment.</summary>
public sealed class RefineData
{
    public EquipAddPackTpl refineClient = new();
    public int curNum;
}
