/*
 * Holds the role's gift histories and blessings in four records that OnEnter mirrors. The flower
 * total is kept in sumFlower, which SumFlowerChanged updates, while weekFlower is read from the
 * role at each use.
 */
using Orrin.Client.Role;

namespace Orrin.Client.Features.Friends;

/// <summary>What friends give each other.</summary>
public sealed class Gifts : RoleFeature
{
    public readonly GiftHistoryRecordData receiveGiftHistory = new(DataViewRecordNameDefine.ReceiveGift);
    public readonly GiftHistoryRecordData sendGiftHistory = new(DataViewRecordNameDefine.SendGift);
    public readonly SendBlessingRecordData sendBlessingRecordData = new();
    public readonly GetBlessingRecordData getbeBlessingRecordData = new();

    /// <summary>The flowers that the role ever got.</summary>
    public int sumFlower;

    /// <summary>The flowers that the role got this week.</summary>
    public int weekFlower => Role.IntOf(ObjPropDefine.PropWeekFlower, 0);

    public override void OnEnter()
    {
        Mirror(receiveGiftHistory);
        Mirror(sendGiftHistory);
        Mirror(sendBlessingRecordData);
        Mirror(getbeBlessingRecordData);
        Follow(ObjPropDefine.PropSumFlower, SumFlowerChanged);
    }

    private void SumFlowerChanged()
    {
        // sumFlower still holds the previous total here, so it must be assigned last. Going from 0
        // to 120 is silent; from 120 to 125 plays the effect.
        if (sumFlower != 0)
            UIManager.GetPanelScript<SystemText>()?.AddEffect("EUI_Gifts02", new(0, -183, 0));
        sumFlower = Role.IntOf(ObjPropDefine.PropSumFlower, 0);
    }
}
