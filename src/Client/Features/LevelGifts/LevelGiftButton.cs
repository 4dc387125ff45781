using Orrin.Client.MainView;
using Orrin.Client.Role;

namespace Orrin.Client.Features.LevelGifts;

/// <summary>Leads to the gifts while there is one for the role's level. Who has never paid for anything isn't bothered with them.</summary>
public sealed class LevelGiftButton : MainBlock
{
    protected internal override void OnInit() => BindButton(Need<Button>("LevelGift"), () => UIManager.CreatePanel<LevelGiftPanel>());

    protected internal override void OnReady(CRoleObject role)
    {
        LevelGiftRecordData bought = role.Get<GiftOffers>().levelGiftRecordData;
        bought.Changed.Add(this, _ => Show());
        Follow(role, ObjPropDefine.PropLevel, Show);
        Follow(role, ObjPropDefine.PropTotalPay, Show);

        void Show() => Need("LevelGift").Active = role.Get<Payments>().TotalPay > 0 && bought.CanBuyLevelGift(role.mLevel);
    }
}
