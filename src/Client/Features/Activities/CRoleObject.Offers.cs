using Orrin.Client.Features.Character;
using Orrin.Client.Quests;

namespace Orrin.Client.Role;

/// <summary>The errands of the day.</summary>
public partial class CRoleObject
{
    public int offerTakeTaskPro;

    /// <summary>Shows the award of a step that the player has just reached.</summary>
    private void OnOfferTakeTaskProChange()
    {
        int before = offerTakeTaskPro;
        Read(ObjPropDefine.PropOfferTakeTaskPro, ref offerTakeTaskPro);
        if (before != 0 && before != offerTakeTaskPro && TemplateManager.GetTemplateData<OfferRewardTaskRewardData>()?.Find(before + 1) is { } step)
            UIManager.CreatePanel<TaskAwardPanel>(true, AwardManager.ConvertToList(step.RewardData), TaskAwardPanel.AwardType.wanted, true);
    }
}
