using Orrin.Data.Protocol;

namespace Orrin.Client.Role;

/// <summary>The errands of the day.</summary>
public partial class CRoleObject
{
    public int offerTakeTaskPro;

    private void OnOfferTakeTaskProChange()
    {
        int done = offerTakeTaskPro;
        Read(ObjPropDefine.PropOfferTakeTaskPro, ref offerTakeTaskPro);
        if (done != 0 && done != offerTakeTaskPro)
            ShowOfferReward(done + 1);
    }

    /// <summary>Shows what a number of errands has earned.</summary>
    private void ShowOfferReward(int number) => Unbuilt.Here();
}
