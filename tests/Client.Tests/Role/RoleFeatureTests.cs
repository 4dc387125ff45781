/*
 * Checks that a listener registered through Changes follows a property from on_add_object until
 * the role leaves. A second CRoleObject takes over the sample role's data, so that the listener is
 * in place before the role arrives.
 */
using Orrin.Client.Features;
using Orrin.Client.Objects;
using Orrin.Client.Role;
using Orrin.Client.Role.Stages;
using Orrin.Client.Tests.Objects;
using Orrin.Data.Protocol;
using Orrin.Framework.Objects;

namespace Orrin.Client.Tests.Role;

public sealed class RoleFeatureTests : IDisposable
{
    private readonly PopulatedScene _ground = new();

    public void Dispose() => _ground.Dispose();

    [Fact]
    public void FeaturesFollowAPropertyFromTheRolesArrivalUntilItLeaves()
    {
        CRoleObject previous = SampleRole.Enter();
        IGameSceneObject data = previous.mDataObject!;
        var levels = new List<int>();
        CRoleObject role = ObjectManager.mRole = new() { mDataObject = data, mstrIdent = previous.mstrIdent };
        role.Changes(ObjPropDefine.PropLevel).Add(role.Get<Mounts>(), _ => levels.Add(role.mLevel));
        data.SetDataListener(role);

        role.on_add_object();
        data.SetPropInt(ObjPropDefine.PropLevel, 47);
        SampleRole.Leave();
        // This change comes too late to be heard: 46 is reported on arrival, and 47 by the change
        // before.
        data.SetPropInt(ObjPropDefine.PropLevel, 48);
        Assert.Equal([46, 47], levels);
    }
}
