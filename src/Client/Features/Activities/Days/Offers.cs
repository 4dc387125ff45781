/*
 * Follows the role's bounty progress through an observed property and shows awards when it moves
 * on; the score is read afresh on each access.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Quests;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Activities;

/// <summary>The player's score and progress in bounty quests.</summary>
public sealed class Offers : RoleFeature
{
    public int offerTakeTaskPro;

    public int offerScore => Role.IntOf(ObjPropDefine.PropOfferScore, 0);

    public override void OnEnter() => Observe(ObjPropDefine.PropOfferTakeTaskPro, OnOfferTakeTaskProChange);

    private void OnOfferTakeTaskProChange()
    {
        int previous = offerTakeTaskPro;
        offerTakeTaskPro = Role.IntOf(ObjPropDefine.PropOfferTakeTaskPro, 0);
        // A change from 0 shows nothing, as 0 is also the value before the first update. A change
        // from 2 to 3 shows the awards of row 3.
        if (previous != 0 && previous != offerTakeTaskPro
            && TemplateManager.GetTemplateData<OfferRewardTaskRewardData>()?.Find(previous + 1) is { } step)
            TaskAwardPanel.Show(AwardManager.ConvertToList(step.RewardData), TaskAwardPanel.AwardType.wanted);
    }
}
