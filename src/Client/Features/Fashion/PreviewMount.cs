using Orrin.Client.Role;
using Orrin.Client.Units;

namespace Orrin.Client.Features.Fashion;

/// <summary>Seats the player's role on a mount for a preview. A model that arrives after the preview isn't shown.</summary>
internal sealed class PreviewMount(CRoleObject role)
{
    private readonly AssembleRoleForCustom _preview = new() { mNeedAssemble = false, bRevertRole = true };

    public void GetOn(string skin)
    {
        (_preview.fbxObj, _preview.mountId) = (role.mFBX, skin);
        ModelLoader.AssembleMountModelForCustom(_preview);
    }

    public void GetOff() => (_preview.mountId, _preview.mountObject) = ("", null);
}
