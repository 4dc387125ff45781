using Orrin.Client.Features.Character;
using Orrin.Client.Features.Character.Stages;
using EquipPanelTab = Orrin.Client.Features.Character.CharacterMainPanel.EquipPanelTab;

namespace Orrin.Client.Features.Equipment;

/// <summary>A page of the equipment part, for a piece that has much to show there.</summary>
public abstract class EquipPageStage(EquipPanelTab tab, int slot) : PanelStage
{
    protected override void Open()
    {
        SampleBag.Enter();
        UIManager.CreatePanel<CharacterMainPanel>(window => window.OnClickEquip(slot, (int)tab));
    }
}

public sealed class StrengthenStage() : EquipPageStage(EquipPanelTab.Strengthen, 1);
