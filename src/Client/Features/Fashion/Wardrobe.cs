using Orrin.Client.Messages;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Fashion;

/// <summary>The clothes that the player owns and wears.</summary>
public sealed class Wardrobe : RoleFeature
{
    public readonly FashionRecordData fashionRecordData = new();
    public readonly FashionUnLockRecordData fashionUnLockRecordData = new();

    public override void OnEnter()
    {
        Mirror(fashionRecordData);
        Mirror(fashionUnLockRecordData);
        Hear(CallbackDefine.SERVER_COSTOMMSG_FACADE, OnMsgFashionInfoCallBack);
    }

    /// <summary>Whether the role can try on clothes now.</summary>
    public bool CanOpenFashionPanel() => Unbuilt.Here(true);

    private void OnMsgFashionInfoCallBack(MessageValues read) => Unbuilt.Here();
}
