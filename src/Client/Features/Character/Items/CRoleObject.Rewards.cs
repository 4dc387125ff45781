using Orrin.Client.Features.Character;

namespace Orrin.Client.Role;

public partial class CRoleObject
{
    /// <summary>An award as "id:count,id:count", with the experience that the role's level earns.</summary>
    public string GetReward(Reward reward)
    {
        string experience = reward.Exp is "" or "0" ? "" : $",Exp:{UtilsProp.GetRewardExpFormula(reward.Exp, mLevel)}";
        return $"{reward.Capitals}{experience},{reward.Items}";
    }
}
