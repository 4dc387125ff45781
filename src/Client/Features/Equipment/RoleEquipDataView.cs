using Orrin.Client.Records;
using Orrin.Client.Features.Character;
using Orrin.Framework.Objects;

namespace Orrin.Client.Features.Equipment;

/// <summary>What the player wears.</summary>
public sealed class RoleEquipDataView() : DataViewListener(DataViewRecordNameDefine.RoleEquipDataViewId)
{
    private OnEquipPropChange? equipchangecallback;

    /// <summary>Hears of the slot and the property of a piece that has changed.</summary>
    public delegate void OnEquipPropChange(int equipIndex, string propName);

    /// <summary>The pieces by their place in the container, which is their slot.</summary>
    public readonly SortedDictionary<int, PackDataViewEquipmentItem> m_EquipDatas = [];

    public void RegistEquipChange(OnEquipPropChange cb) => equipchangecallback += cb;

    public void UnRegistEquipChange(OnEquipPropChange cb) => equipchangecallback -= cb;

    public override void on_create_view(IGameView view) => m_EquipDatas.Clear();

    public override void on_delete_view() => m_EquipDatas.Clear();

    public override void on_view_addObject(IGameObject obj, int index)
    {
        var piece = new PackDataViewEquipmentItem();
        if (!Read(piece, obj))
            return;
        m_EquipDatas[index] = piece;
        RoleEquipmentInfo.m_OnAddEquipment?.Invoke(index);
    }

    public override void on_view_removeObject(IGameObject obj, int index)
    {
        if (m_EquipDatas.Remove(index))
            RoleEquipmentInfo.m_OnRemoveEquipment?.Invoke(index);
    }

    protected override void on_view_object_prop_changed(IGameObject obj, int index, string strName)
    {
        if (m_EquipDatas.TryGetValue(index, out PackDataViewEquipmentItem? piece) && Read(piece, obj))
            equipchangecallback?.Invoke(piece.index, strName);
    }

    /// <summary>Windows keep the pieces that they show, so these change in place. False for what is no equipment.</summary>
    private static bool Read(PackDataViewEquipmentItem piece, IGameObject obj)
    {
        if (ContainerItems.ReadItemInfo(obj) is not EquipItemInfo equip)
            return false;
        piece.uniqueId = equip.uniqueId;
        piece.stackNumber = obj.Int("Amount");
        piece.index = UtilsProp.GetEquipPosition(equip.strEquipType);
        piece.itemInfo = equip;
        piece.battleAbility = UtilsProp.GetSelfEquipBattleAbility(equip);
        return true;
    }
}
