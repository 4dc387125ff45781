/*
 * Shows one attribute row of the recasting page: the present attribute and the one that would
 * replace it. The base class supplies the bar and the lock button and asks here for recasting's
 * own lock data.
 */
using Orrin.Client.Messages;

namespace Orrin.Client.Features.Equipment;

/// <summary>An attribute to recast, with the one that would replace it.</summary>
[Layout("CharacterMainPanel/AllPanel/Right/EquipPanel/RecastBottom/RecastPart/Mid/PropPanel/RecastItem")]
public sealed class RecastItem : LockableProperty
{
    protected override string VipRight => "recast_vip_lock_num";

    protected override string LimitTip => "RecastPanel_LockTip1";

    protected override void ShowChange(RefineData current, RefineData? result)
    {
        // With a result, the base class shows the new amount in its number text, so the old amount
        // moves next to the old name.
        Need<Text>("PropName").Content = result is null ? NameOf(current) : $"{NameOf(current)} {current.curNum}";
        Need<Text>("PropNewName").Content = result is null ? "" : NameOf(result);
    }

    protected override bool IsLocked(int slot, int index) =>
        ObjectManager.mRole?.Get<Forge>().GetRecastItemByEquipIndex(slot).GetRecastLockState(index) == true;

    protected override int CountLocked(int slot) => ObjectManager.mRole?.Get<Forge>().GetRecastItemByEquipIndex(slot).GetLockNum() ?? 0;

    /// <summary>
    /// Goes out under the same header as recasting itself; the sub-message marks it as a lock.
    /// </summary>
    protected override void SendLock(int slot, int property, int state)
        => GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_EQUIP_RECAST,
            MessageDefine.C2S_RECAST_SUBMSG.C2S_RECAST_SUBMSG_LOCK, slot, property, state);
}
