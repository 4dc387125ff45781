namespace Orrin.Client.Features.Growth;

/// <summary>The player's mounts.</summary>
public sealed partial class MountPanel : PanelLogic
{
    protected override void OnOpen(params object?[] showParams)
    {
        Instance.Get<MountDataView>()!.Changed.Add(this, OnMountsChanged);
        ObjectManager.mRole?.Get<Mounts>().SkinsChanged.Add(this, _ => SkinChangCallback());
        ObjectManager.mRole?.Changes(ObjPropDefine.PropCurFeeding).Add(this, _ => MountChageCallback());
    }

    /// <summary>Shows the attributes of the mount in use.</summary>
    public void FreshPropPanel() => Unbuilt.Here();

    /// <summary>Shows the model of the mount in use.</summary>
    public void CallShowMain() => Unbuilt.Here();

    /// <summary>The mount was fed.</summary>
    public void MountChageCallback() => Unbuilt.Here();

    /// <summary>The player's skins have changed.</summary>
    public void SkinChangCallback() => Unbuilt.Here();

    private void OnMountsChanged(MountDataView mounts)
    {
        if (!IsShow())
            return;
        FreshPropPanel();
        CallShowMain();
    }
}
