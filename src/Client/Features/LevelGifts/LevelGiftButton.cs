using Orrin.Client.MainView;
using Orrin.Client.Role;

namespace Orrin.Client.Features.LevelGifts;

/// <summary>
/// The button that opens the gifts. It is visible while a gift for the role's level is left to buy, but not for players who have never
/// paid for anything.
/// </summary>
public sealed class LevelGiftButton : MainBlock
{
    protected internal override void OnInit() => BindButton(Need<Button>("LevelGift"), () => UIManager.CreatePanel<LevelGiftPanel>());

    protected internal override void OnReady(CRoleObject role)
    {
        LevelGiftRecordData bought = role.Get<GiftOffers>().levelGiftRecordData;
        bought.Changed.Add(this, _ => Show());
        Observe(role, ObjPropDefine.PropLevel, Show);
        Observe(role, ObjPropDefine.PropTotalPay, Show);

        void Show() => Need("LevelGift").Active = role.Get<Payments>().TotalPay > 0 && bought.CanBuyLevelGift(role.mLevel);
    }
}
