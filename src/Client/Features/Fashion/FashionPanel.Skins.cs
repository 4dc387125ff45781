/*
 * Subscribes the window to the role's skin changes as it opens, passing each to SkinChangCallback;
 * without a role, nothing happens.
 */
using Orrin.Client.Features.Growth;

namespace Orrin.Client.Features.Fashion;

public sealed partial class FashionPanel
{
    protected override void OnOpen(params object?[] showParams) =>
        ObjectManager.mRole?.Get<Mounts>().SkinsChanged.Add(this, _ => SkinChangCallback());

    /// <summary>The player's skins for mounts have changed.</summary>
    public void SkinChangCallback() => Unbuilt.Here();
}
