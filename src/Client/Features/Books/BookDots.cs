/*
 * Lights a red dot while one of the books 1 to 5 has a level that the player can open but hasn't
 * reached. IsBookRedPoint compares two tables, so a change in either triggers a new check.
 */
using Orrin.Client.Reddot;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Books;

/// <summary>A page of a mystical book can be opened.</summary>
[RedDot(typeof(RoleRedPointTipper), 13)]
public sealed class MysticalBookRedPointTipper() : RPTTreeNode(RedPointTiperManager.RedPointTippperKind.MysticalBookTipper, addsPower: true)
{
    protected override void SetListeners(CRoleObject role)
    {
        UpdateOn(role.Get<MysticalBooks>().mysticalBookRecordData.Changed);
        UpdateOn(role.Get<MysticalBooks>().mysticalBookActiveData.Changed);
    }

    protected override bool ShouldShow(CRoleObject role) => role.Get<MysticalBooks>().mysticalBookActiveData.IsBookRedPoint();
}
