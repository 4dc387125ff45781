/*
 * Shows one attribute row of the refining page, with the signed difference between the unsaved
 * result and the current amount. The base class draws the amount, the bar and the lock, and calls
 * in here for the lock state, the number of locks and the request that sets one.
 */
using Orrin.Client.Messages;

namespace Orrin.Client.Features.Equipment;

/// <summary>An attribute to refine, with the change that the result would bring.</summary>
[Layout("CharacterMainPanel/AllPanel/Right/EquipPanel/RefineBottom/RefinePart/Mid/PropItem")]
public sealed class ExtraPropItem : LockableProperty
{
    protected override string VipRight => "baptise_vip_lock_num";

    protected override string LimitTip => "RefinePanel_LockTip1";

    protected override void ShowChange(RefineData current, RefineData? result)
    {
        Need<Text>("PropName").Content = NameOf(current);
        // From 61 to 69 this is 8, shown as a green +8. From 61 to 55 it is -6, in red with the
        // number's own sign. No change gives a green +0, and without a result the text stays
        // empty.
        int change = (result ?? current).curNum - current.curNum;
        Need<Text>("PropNewNum").Content = result is null ? ""
            : change < 0 ? LabelTool.RedString($"{change}")
            : LabelTool.GreenString($"+{change}");
    }

    protected override bool IsLocked(int slot, int index) =>
        ObjectManager.mRole?.Get<Forge>().GetRefineItemByEquipIndex(slot).GetRefineLockState(index) == true;

    protected override int CountLocked(int slot) => ObjectManager.mRole?.Get<Forge>().GetRefineItemByEquipIndex(slot).GetLockNum() ?? 0;

    protected override void SendLock(int slot, int property, int state) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_EQUIP_Refine_LOCK_Click, slot, property, state);
}
