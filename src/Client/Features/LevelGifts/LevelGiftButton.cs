using Orrin.Client.MainView;
using Orrin.Client.Role;

namespace Orrin.Client.Features.LevelGifts;

/// <summary>Leads to the gifts while there is one for the role's level.</summary>
public sealed class LevelGiftButton : MainBlock
{
    protected internal override void OnInit() => BindButton(Need<Button>("LevelGift"), () => UIManager.CreatePanel<LevelGiftPanel>());

    protected internal override void OnReady(CRoleObject role)
    {
        LevelGiftRecordData bought = role.Get<GiftOffers>().levelGiftRecordData;
        bought.Changed.Add(this, _ => Show());
        Follow(role, ObjPropDefine.PropLevel, Show);

        void Show() => Need("LevelGift").Active = bought.CanBuyLevelGift(role.mLevel);
    }
}
