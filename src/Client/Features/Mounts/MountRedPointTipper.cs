/*
 * Decides whether the red dot for mounts shows. SetListeners names the events that ask for a new
 * decision, and ShouldShow makes it from the current state of Mounts, so a new condition there
 * also needs its source of change among the listeners.
 */
using Orrin.Client.Features.Money;
using Orrin.Client.Quests;
using Orrin.Client.Reddot;
using Orrin.Client.Role;
using Kind = Orrin.Client.Reddot.RedPointTiperManager.RedPointTippperKind;

namespace Orrin.Client.Features;

/// <summary>The mount can be fed, a skill of it learned or raised, or there is a skin to unlock or to look at.</summary>
[RedDot(typeof(RoleRedPointTipper), 3)]
public sealed class MountRedPointTipper() : RPTTreeNode(Kind.MountRedPointTipper, FuncType.Mount, addsPower: true)
{
    private static readonly string[] s_mountItemPrefixes = ["Item886000", "Item311000", "Item312000"];

    protected override void SetListeners(CRoleObject role)
    {
        // Compares only the start of the item's ID, by ordinal, so one prefix covers a whole group
        // of items.
        UpdateOnItems(static item => Array.Exists(s_mountItemPrefixes, prefix => item.strID.StartsWith(prefix, StringComparison.Ordinal)));
        UpdateOn(Instance.Get<MountDataView>()!.Changed);
        UpdateOn(role.Get<Mounts>().SkinsChanged);
        UpdateOn(role.Get<Mounts>().rideFeedRecordData.Changed);
        UpdateOn(role.Get<Skills>().passiveSkillRecordData.mountSkillUpgrade);
        // Copper counts because raising a skill and unlocking a skin both check the player's
        // MCopper.
        UpdateOn(role.Get<Purse>().moneyData.Amounts(MoneyRecordData.CapitalType.CAPITAL_COPPER));
    }

    protected override bool ShouldShow(CRoleObject role)
    {
        var mounts = role.Get<Mounts>();
        // One true condition is enough, and the later ones are then not evaluated.
        return mounts.CanFeed() || mounts.CanUpgradeMountSkill() || mounts.CanHaveNewSkin() || mounts.CanHaveUnlockMount();
    }
}
