using Orrin.Client.Objects;
using Orrin.Client.Role;
using Orrin.Client.Ui;
using Orrin.Framework.Objects;

namespace Orrin.Client.App.Inspector;

/// <summary>The inspector over a role with some properties.</summary>
public sealed class InspectorStage : PanelStage
{
    protected override void Open()
    {
        var data = new GameSceneObject();
        foreach (var (name, value) in ((string, int)[])[("Level", 12), ("Nation", 1), ("HP", 960), ("MaxHP", 1200), ("VipLevel", 2), ("TeamID", 0)])
            data.SetPropInt(name, value);
        data.SetPropFloat("MoveSpeed", 5);
        data.SetPropString("Resource", "vanguard_man");
        data.SetPropWideStr("Name", "Lin Wan");
        ObjectManager.mRole = new CRoleObject { mDataObject = data, Name = "Lin Wan", mstrModel = "vanguard_man" };
        UIManager.CreatePanel<InspectorPanel>(true, 0);
    }
}
