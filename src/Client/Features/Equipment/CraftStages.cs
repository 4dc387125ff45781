/*
 * Opens the forge, smelting choice and composing windows on sample data: each stage calls
 * SampleBag.Enter first, then sets any further values, and creates its panel last.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Character.Stages;
using Orrin.Client.Objects.Stages;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Equipment;

public sealed class ForgePanelStage : PanelStage
{
    protected override void Open()
    {
        CRoleObject role = SampleBag.Enter();
        SampleServer.Set(role, ObjPropDefine.PropSmeltLevel, 4);
        SampleServer.Set(role, ObjPropDefine.SmeltUpgradeExp, 340L);
        SampleServer.Set(role, ObjPropDefine.SmeltCurExp, 125L);
        // Set before the panel opens, so that a smelt request finds its answer. The reply is the
        // same whatever pieces were sent.
        SampleServer.Answer(CustomHeader.CLIENT_CUSTOMMSG_EQUIP_SMELT,
            _ => SampleServer.Send(CallbackDefine.SERVER_CUSTOMMSG_EQUIP_SMELT, 1, 1, "Item2020001", 1, 1));
        UIManager.CreatePanel<ForgePanel>();
    }
}

/// <summary>The choice of equipment to smelt.</summary>
public sealed class SmeltChoiceStage : PanelStage
{
    protected override void Open()
    {
        SampleBag.Enter();
        UIManager.CreatePanel<ForgePanel>(
            static forge => forge.Node.FindChild("SelectEquipPanel")!.GetComponent<SmeltChoice>()!.Open([], static _ => { }));
    }
}

public sealed class ComposePanelStage : PanelStage
{
    protected override void Open()
    {
        SampleBag.Enter();
        // ComposeEntry groups bag items by id and binding, so these two bound gems get their own
        // row.
        SampleServer.AddItem<PackageDataView>(60,
            ("Config", "Jewel20101"), ("Amount", 2), ("ColorLevel", 1), ("BindStatus", 1), ("UniqueID", "bound"));
        UIManager.CreatePanel<ComposePanel>();
    }
}
