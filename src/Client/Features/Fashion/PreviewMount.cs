using Orrin.Client.Role;
using Orrin.Client.Units;

namespace Orrin.Client.Features.Fashion;

/// <summary>Seats the player's role on a mount that he only looks at. One that comes when it is no longer wanted doesn't show.</summary>
internal sealed class PreviewMount(CRoleObject role)
{
    private readonly AssembleRoleForCustom _seat = new() { mNeedAssemble = false, bRevertRole = true };

    public void GetOn(string skin)
    {
        (_seat.fbxObj, _seat.mountId) = (role.mFBX, skin);
        ModelLoader.AssembleMountModelForCustom(_seat);
    }

    public void GetOff() => (_seat.mountId, _seat.mountObject) = ("", null);
}
