using Orrin.Client.Messages;

namespace Orrin.Client.Features.Equipment;

/// <summary>An attribute to recast: what it is, and beside that what it would become.</summary>
[Layout("CharacterMainPanel/AllPanel/Right/EquipPanel/RecastBottom/RecastPart/Mid/PropPanel/RecastItem")]
public sealed class RecastItem : LockableProperty
{
    protected override string Right => "recast_vip_lock_num";

    protected override string LimitTip => "RecastPanel_LockTip1";

    protected override void ShowChange(RefineData now, RefineData? result)
    {
        Need<Text>("PropName").Content = result is null ? NameOf(now) : $"{NameOf(now)} {now.curNum}";
        Need<Text>("PropNewName").Content = result is null ? "" : NameOf(result);
    }

    protected override bool IsLocked(int slot, int index) =>
        ObjectManager.mRole?.Get<Forge>().GetRecastItemByEquipIndex(slot).GetRecastLockState(index) == true;

    protected override int CountLocked(int slot) => ObjectManager.mRole?.Get<Forge>().GetRecastItemByEquipIndex(slot).GetLockNum() ?? 0;

    protected override void Request(int slot, int property, int state)
        => GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_EQUIP_RECAST,
            MessageDefine.C2S_RECAST_SUBMSG.C2S_RECAST_SUBMSG_LOCK, slot, property, state);
}
