using Orrin.Client.Features.Character;
using Orrin.Client.Records;
using Orrin.Framework.Objects;

namespace Orrin.Client.Features.Equipment;

/// <summary>The player's worn equipment.</summary>
public sealed class RoleEquipDataView() : DataViewListener(DataViewRecordNameDefine.RoleEquipDataViewId)
{
    /// <summary>The pieces by slot.</summary>
    public readonly SortedDictionary<int, PackDataViewEquipmentItem> m_EquipDatas = [];

    /// <summary>Raised with the slot and the property of a changed piece.</summary>
    public Listeners<(int Slot, string Property)> equipchangecallback { get; } = new();

    /// <summary>Raised with a slot whose piece was added, removed or changed.</summary>
    public Listeners<int> Changed { get; } = new();

    public override void on_create_view(IGameView view) => m_EquipDatas.Clear();

    public override void on_delete_view() => m_EquipDatas.Clear();

    public override void on_view_addObject(IGameObject obj, int index)
    {
        var piece = new PackDataViewEquipmentItem();
        if (!Read(piece, obj))
            return;
        m_EquipDatas[index] = piece;
        RoleEquipmentInfo.m_OnAddEquipment.Raise(index);
        Changed.Raise(index);
    }

    public override void on_view_removeObject(IGameObject obj, int index)
    {
        if (!m_EquipDatas.Remove(index))
            return;
        RoleEquipmentInfo.m_OnRemoveEquipment.Raise(index);
        Changed.Raise(index);
    }

    protected override void on_view_object_prop_changed(IGameObject obj, int index, string strName)
    {
        if (!m_EquipDatas.TryGetValue(index, out PackDataViewEquipmentItem? piece) || !Read(piece, obj))
            return;
        equipchangecallback.Raise((piece.index, strName));
        Changed.Raise(piece.index);
    }

    /// <summary>Updates the piece in place, as windows keep references to it. False if the object isn't equipment.</summary>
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
