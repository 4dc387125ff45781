/*
 * Keeps the equipment pieces of the player's equipment container and announces when one is put on,
 * taken off or changed. Each event reads the object into a fresh item through ReadPiece, and
 * objects that are no equipment are passed over. Adding and removing are announced through the
 * static callbacks of RoleEquipmentInfo, changes through the listeners registered here.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Equipment;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Framework.Objects;

namespace Orrin.Client.Records;

/// <summary>What the player wears.</summary>
public sealed class RoleEquipDataView() : DataViewListener(DataViewRecordNameDefine.RoleEquipDataViewId)
{
    private Action<int, string>? equipchangecallback;

    /// <summary>The pieces by their place in the container, which is their slot.</summary>
    public readonly SortedDictionary<int, PackDataViewEquipmentItem> m_EquipDatas = [];

    /// <summary>Adds a listener that hears of the slot and the property of a piece that has changed.</summary>
    public void RegistEquipChange(Action<int, string> cb) => equipchangecallback += cb;

    public void UnRegistEquipChange(Action<int, string> cb) => equipchangecallback -= cb;

    /// <summary>
    /// Empties the dictionary without calling m_OnRemoveEquipment for the pieces that go.
    /// </summary>
    public override void on_create_view(IGameView view) => m_EquipDatas.Clear();

    public override void on_delete_view() => m_EquipDatas.Clear();

    public override void on_view_addObject(IGameObject obj, int index)
    {
        if (ReadPiece(obj) is not { } piece)
            return;
        m_EquipDatas[index] = piece;
        RoleEquipmentInfo.m_OnAddEquipment?.Invoke(index);
    }

    public override void on_view_removeObject(IGameObject obj, int index)
    {
        // Remove returns false for a place where no piece was stored, so its removal is not
        // announced.
        if (m_EquipDatas.Remove(index))
            RoleEquipmentInfo.m_OnRemoveEquipment?.Invoke(index);
    }

    protected override void on_view_object_prop_changed(IGameObject obj, int index, string strName)
    {
        if (!m_EquipDatas.ContainsKey(index) || ReadPiece(obj) is not { } piece)
            return;
        // A new item takes the place of the old one, so a reference fetched earlier keeps the old
        // values.
        m_EquipDatas[index] = piece;
        // Listeners get the position derived from the equipment type, not the container's index.
        equipchangecallback?.Invoke(piece.index, strName);
    }

    private static PackDataViewEquipmentItem? ReadPiece(IGameObject obj) => ContainerItems.ReadItemInfo(obj) is not EquipItemInfo equip ? null
        : new PackDataViewEquipmentItem
        {
            uniqueId = equip.uniqueId,
            stackNumber = obj.Int("Amount"),
            index = UtilsProp.GetEquipPosition(equip.strEquipType),
            itemInfo = equip,
            battleAbility = UtilsProp.GetSelfEquipBattleAbility(equip),
        };
}
