using Orrin.Client.Features.Money;
using Orrin.Client.Quests;
using Orrin.Client.Reddot;
using Orrin.Client.Role;
using Kind = Orrin.Client.Reddot.RedPointTiperManager.RedPointTippperKind;

namespace Orrin.Client.Features.Fashion;

/// <summary>
/// Lit while a fashion on sale or a mount's skin can be unlocked, and while there is a skin that the player hasn't seen.
/// </summary>
[RedDot(typeof(RoleRedPointTipper), 9)]
public sealed class FashionRedPointTipper() : RPTTreeNode(Kind.FashionRedPointTipper, FuncType.Fashion, addsPower: true)
{
    /// <summary>The items that unlock fashions and mount skins.</summary>
    private static readonly string[] s_itemPrefixes = ["Item919", "Item886000"];

    private Action<IReadOnlyList<FashionMainTpl>>? _listener;

    /// <summary>The fashions on sale that the player could unlock at the last check.</summary>
    public List<FashionMainTpl> Unlockable { get; } = [];

    /// <param name="listener">Gets <see cref="Unlockable"/>, now and after each check; null ends this.</param>
    public void SetListener(Action<IReadOnlyList<FashionMainTpl>>? listener)
    {
        _listener = listener;
        listener?.Invoke(Unlockable);
    }

    protected override void SetListeners(CRoleObject role)
    {
        UpdateOn(role.Get<Purse>().moneyData.Changed);
        UpdateOn(role.Get<Wardrobe>().fashionUnLockRecordData.Changed);
        UpdateOn(role.Get<Mounts>().SkinsChanged);
        UpdateOnItems(static item => Array.Exists(s_itemPrefixes, prefix => item.strID.StartsWith(prefix, StringComparison.Ordinal)));
    }

    protected override bool ShouldShow(CRoleObject role)
    {
        Unlockable.Clear();
        Unlockable.AddRange((TemplateManager.GetTemplateData<FashionMainData>()?.GetAll() ?? [])
            .Where(fashion => CanUnlock(role, fashion)));
        _listener?.Invoke(Unlockable);
        return Unlockable.Count > 0 || HasNewSkin(role.Get<Mounts>());
    }

    private static bool HasNewSkin(Mounts mounts) => mounts.CanHaveNewSkin() || mounts.CanHaveUnlockMount();

    private static bool CanUnlock(CRoleObject role, FashionMainTpl fashion)
    {
        Wardrobe wardrobe = role.Get<Wardrobe>();
        return fashion.OutputDesc.Length == 0 && wardrobe.CheckFashionIsSuit(fashion)
            && !wardrobe.fashionUnLockRecordData.CheckFashionActive(fashion.ConfigID)
            && (fashion.PreFashionID.Length == 0 || wardrobe.fashionUnLockRecordData.CheckFashionActive(fashion.PreFashionID))
            && FashionPrice.Parse(fashion.UnlockItems) is { } price
            && (Has(price) || (FashionPrice.Parse(fashion.TUnlockItems) is { } rental && Has(rental)))
            && CanPay(role, fashion.UnlockFee);
    }

    private static bool Has(FashionPrice price) => Items.GetPackItemCountByItemId(price.Item) >= price.Count;

    private static bool CanPay(CRoleObject role, string fee)
        => fee.Length == 0
            || (FashionPrice.Parse(fee) is { } price && role.Get<Purse>().moneyData.SpendableOf(price.Currency) >= price.Count);
}
