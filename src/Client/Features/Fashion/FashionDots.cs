using Orrin.Client.Features.Money;
using Orrin.Client.Quests;
using Orrin.Client.Reddot;
using Orrin.Client.Role;
using Kind = Orrin.Client.Reddot.RedPointTiperManager.RedPointTippperKind;

namespace Orrin.Client.Features.Fashion;

/// <summary>A fashion can be unlocked now, or the skin of a mount, which the wardrobe shows as well.</summary>
[RedDot(typeof(RoleRedPointTipper), 9)]
public sealed class FashionRedPointTipper() : RPTTreeNode(Kind.FashionRedPointTipper, FuncType.Fashion, addsPower: true)
{
    private const string Fabrics = "Item919";

    private Action<IReadOnlyList<FashionMainTpl>>? _show;

    /// <summary>The fashions that the player could unlock when the dot was last looked at.</summary>
    public List<FashionMainTpl> Unlockable { get; } = [];

    /// <param name="show">A window's way to show the fashions that can be unlocked; null ends it.</param>
    public void Show(Action<IReadOnlyList<FashionMainTpl>>? show)
    {
        _show = show;
        show?.Invoke(Unlockable);
    }

    protected override void SetListeners(CRoleObject role)
    {
        Follow(role.Get<Purse>().moneyData.Changed);
        Follow(role.Get<Wardrobe>().fashionUnLockRecordData.Changed);
        Follow(role.Get<Mounts>().SkinsChanged);
        FollowItems(static item => item.strID.StartsWith(Fabrics, StringComparison.Ordinal));
    }

    protected override bool HasWork(CRoleObject role)
    {
        Unlockable.Clear();
        Unlockable.AddRange((TemplateManager.GetTemplateData<FashionMainData>()?.GetAll() ?? [])
            .Where(fashion => CanUnlock(role, fashion)));
        _show?.Invoke(Unlockable);
        return Unlockable.Count > 0 || HasNewSkin(role.Get<Mounts>());
    }

    private static bool HasNewSkin(Mounts mounts) => mounts.CanHaveNewSkin() || mounts.CanHaveUnlockMount();

    private static bool CanUnlock(CRoleObject role, FashionMainTpl fashion)
    {
        Wardrobe wardrobe = role.Get<Wardrobe>();
        return fashion.OutputDesc.Length == 0 && wardrobe.CheckFashionIsSuit(fashion)
            && !wardrobe.fashionUnLockRecordData.CheckFashionActive(fashion.ConfigID)
            && (fashion.PreFashionID.Length == 0 || wardrobe.fashionUnLockRecordData.CheckFashionActive(fashion.PreFashionID))
            && FashionPrice.Of(fashion.UnlockItems) is { } whole
            && (Has(whole) || (FashionPrice.Of(fashion.TUnlockItems) is { } lent && Has(lent)))
            && CanPay(role, fashion.UnlockFee);
    }

    private static bool Has(FashionPrice price) => Items.GetPackItemCountByItemId(price.Item) >= price.Count;

    private static bool CanPay(CRoleObject role, string fee)
        => fee.Length == 0
            || (FashionPrice.Of(fee) is { } price && role.Get<Purse>().moneyData.SpendableOf(price.Currency) >= price.Count);
}
